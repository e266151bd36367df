/** The cars of the street rivals: a random tuned look each, built ahead in idle time, with underglow and a name plate. */
import {
  AdditiveBlending,
  CanvasTexture,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
} from 'three';
import { once } from '@/base/loading/once';
import { runSliced } from '@/base/loading/slicedJobs';
import { clamp, randPick, shuffle } from '@/base/maths';
import { perfEvent } from '@/base/perfLog';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { otherCarDensity, otherCarLod } from '@/cars/build/carDetail';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { MODEL_IDS, RAINBOW_IDS } from '@/cars/catalogue/modelIds';
import { NEONS } from '@/cars/cosmetics/lights';
import { PAINTS } from '@/cars/cosmetics/paints';
import { WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import { drawNamePlate } from '@/cars/effects/namePlate';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { colorPaintMat } from '@/cars/paint/carMaterials';
import { GROUND_LIGHT_ORDER } from '@/render/effects/groundLights';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { glowTexture } from '@/render/textures/glowTextures';

// biome-ignore format: rows read better than one name a line
export const STREET_RIVAL_HANDLES: readonly string[] = [
  '@nando.turbo', '@bia_rebaixada', '@tuca.2step', '@duda_da_serra', '@gui.madrugada', '@leka_nitro', '@japa.do.giro',
  '@carol_300', '@vitinho.fixa', '@rafa_sem_freio', '@mari.aspirada', '@zeca_caracol', '@tati.noturna', '@beto_canela',
];

export const PLATE = { pixelsWide: 320, pixelsHigh: 72, width: 2.9, height: 0.65, y: 2.25 } as const;
/** Where plates show only from near, they fade out between these distances. */
const PLATE_FADE = { from: 40, to: 55 } as const;
const NEON = { width: 3.2, length: 6, y: 0.04, opacity: 0.5, brightness: 1.3 } as const;
const EXHAUST = { sides: 12, colors: ['blue', 'purple', 'green', 'orange'] } as const;
const SIGNATURE_CHANCE = 0.6;
/** An entry that stands twice is twice as likely. */
const TUNING_CHOICES = {
  wing: ['stock', 'stock', 'gt', 'none', 'duck'],
  bumperF: ['stock', 'stock', 'sport', 'track'],
  bumperR: ['stock', 'sport', 'track'],
  skirts: ['stock', 'sport'],
  hood: ['stock', 'stock', 'vents', 'scoop'],
  roofColor: ['stock', 'stock', 'carbon', 'black'],
  caliperColor: ['stock', 'red', 'yellow', 'blue'],
} as const;

const rivalPlateCanvases = new Map<string, HTMLCanvasElement>();
const neonShape = once(() => new PlaneGeometry(NEON.width, NEON.length).rotateX(-Math.PI / 2).translate(0, NEON.y, 0));

/** The driver's name over the roof. */
export function makePlate(tag: CanvasTexture): Sprite {
  const plate = new Sprite(new SpriteMaterial({ map: tag, depthWrite: false, fog: false }));
  plate.scale.set(PLATE.width, PLATE.height, 1);
  plate.position.y = PLATE.y;
  // After the haze on the horizon, at whose height the plate floats.
  plate.renderOrder = 10;
  return plate;
}

/** One pooled rival. It is its own entry in the lane rules and in the traffic's list of obstacles. */
export class StreetRival {
  name = '';
  active = false;
  /** The rival comes up from behind, races in front of the player, and pulls away. */
  mode: 'arrive' | 'race' | 'leave' = 'arrive';

  x = 0;
  z = 0;
  speed = 0;
  boosting = false;
  /** The speed that it arrived with. */
  cruise = 0;
  /** The lane that it heads for, and the seconds until it chooses again. */
  lane = 0;
  planTimer = 0;
  /** Seconds raced, and after how many it leaves. */
  raceTime = 0;
  raceLen = 0;
  /** The z that it holds while racing, and the seconds until it picks another. */
  zTarget = 0;
  zTimer = 0;

  /** Its lite materials are compiled, and the full ones that it has put aside while it wears those. */
  liteOk = false;
  readonly fullMaterials = new Map<Mesh, Material>();

  readonly group = new Group();
  readonly exhaust: ExhaustFx;
  readonly neon = new Mesh(
    neonShape(),
    new MeshBasicMaterial({
      map: glowTexture(),
      transparent: true,
      opacity: NEON.opacity,
      blending: AdditiveBlending,
      depthWrite: false,
    }),
  );
  readonly tag = new CanvasTexture(makeCanvas(PLATE.pixelsWide, PLATE.pixelsHigh)[0]);
  readonly plate = makePlate(this.tag);

  constructor(
    readonly modelId: string,
    readonly build: BuiltCar,
  ) {
    this.exhaust = new ExhaustFx(build.pipes, EXHAUST.sides);
    this.exhaust.others = true;
    this.exhaust.setNitroStyle(true, randPick(EXHAUST.colors));
    this.tag.colorSpace = SRGBColorSpace;
    this.neon.renderOrder = GROUND_LIGHT_ORDER;
    this.group.add(build.group, this.exhaust.group, this.neon, this.plate);
  }
}

function rivalPlateCanvas(handle: string): HTMLCanvasElement {
  const cached = rivalPlateCanvases.get(handle);
  if (cached) return cached;
  const startedAt = performance.now();
  const [image] = makeCanvas(PLATE.pixelsWide, PLATE.pixelsHigh);
  drawNamePlate({ image, needsUpdate: false }, handle);
  rivalPlateCanvases.set(handle, image);
  perfEvent('rivais', 'etiqueta', performance.now() - startedAt);
  return image;
}

function* paintPlates() {
  for (const handle of STREET_RIVAL_HANDLES) yield rivalPlateCanvas(handle);
}

/** Lettering is too slow for the frame in which a rival appears. */
export function prebuildRivalPlates(): void {
  runSliced(paintPlates());
}

/** The models that anybody could own, in a random order. */
export function rivalModelIds(): string[] {
  return shuffle(MODEL_IDS.filter((id) => id in CAR_SPECS && !exclusiveVariant(id) && !RAINBOW_IDS.includes(id)));
}

function signatureOr(signature: string | undefined, colors: readonly { id: string }[]): string {
  return signature && Math.random() < SIGNATURE_CHANCE ? signature : randPick(colors).id;
}

function randomLook(model: string): CarLook {
  const { signature } = CAR_SPECS[model];
  return lookFrom({
    model,
    paint: signatureOr(signature?.paint, PAINTS),
    wheels: signatureOr(signature?.wheels, WHEEL_COLORS),
    stance: randPick(['stock', 'low'] as const),
    neon: 'off',
    ...Object.fromEntries(Object.entries(TUNING_CHOICES).map(([part, choices]) => [part, randPick<string>(choices)])),
  });
}

export async function buildRival(modelId: string): Promise<StreetRival> {
  const tier = otherCarLod();
  const density = otherCarDensity(modelId);
  await preloadBody(modelId, tier, density);
  const steps = buildPlayerModelSteps(randomLook(modelId), tier, { far: true, density });
  const model = await new Promise<BuiltCar>((done, onError) => runSliced(steps, done, { onError }));
  return new StreetRival(modelId, model);
}

/** A new driver, paint and neon, so that three cars pass for many. */
export function restyleRival(rival: StreetRival): void {
  const name = randPick(STREET_RIVAL_HANDLES);
  if (name !== rival.name) {
    rival.name = name;
    rival.tag.image = rivalPlateCanvas(name);
    rival.tag.needsUpdate = true;
  }
  const paint = colorPaintMat(randPick(PAINTS).hex);
  for (const mesh of rival.build.paintMeshes) mesh.material = paint;
  const neon = randPick(NEONS.filter(({ id }) => id !== 'off'));
  rival.neon.material.color.setHex(neon.hex).multiplyScalar(NEON.brightness);
}

/** Plates show for `all` and `near`; rivals are nobody's friends. */
export type PlateMode = 'all' | 'near' | 'friends' | 'none';

export function fadePlate({ plate, z }: StreetRival, mode: PlateMode): void {
  const nearness = clamp((PLATE_FADE.to - Math.abs(z)) / (PLATE_FADE.to - PLATE_FADE.from), 0, 1);
  plate.material.opacity = mode === 'all' ? 1 : mode === 'near' ? nearness : 0;
  plate.visible = plate.material.opacity > 0;
}
