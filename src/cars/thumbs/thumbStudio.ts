/** A small hidden studio in which the game's own renderer pictures one car at a time, and leaves no trace of it. */
import {
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  type WebGLRenderer,
} from 'three';
import { gateTurn, warmTimed } from '@/base/loading/warmGate';
import { lerp, smoothstep } from '@/base/maths';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadLookModules } from '@/cars/build/lookModules';
import type { CarLook } from '@/cars/look/carLook';
import { headMat } from '@/cars/paint/lampMaterials';
import { withFlatWorld } from '@/render/bend/worldBend';
import type { GameRenderer } from '@/render/GameRenderer';
import { bakeEnv, LOW_ENV_TEXELS } from '@/render/surfaces/envMaps';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { settledWithin } from '@/render/warmup/timeLimit';
import { disposeSample, makeCarShaderSample } from './shaderSamples';
import { PICTURE, ThumbFilm } from './ThumbFilm';
import type { NoPicture, ThumbJob } from './ThumbJob';
import { fitCamera } from './thumbCamera';
import { listedPaintHex } from './thumbKey';
import { thumbRoom } from './thumbRoom';
import { isPicture } from './thumbStore';

const CAR_TIER = 'low';
const WAIT_MS = { stickers: 3000, shaders: 3000 } as const;
const ROOM = { texels: 256, blur: 0.04, intensity: 0.55 } as const;
/** A dark paint is mostly what it mirrors, so the room is dimmed for it, or black would come out grey. */
const DARK_PAINT = { dimmedTo: 0.1, fromLightness: 0.08, toLightness: 0.3 } as const;
const LENS = { fov: 30, near: 0.1, far: 100 } as const;
const HOLDER_TURN = -0.1;
const SKY_LIGHT = { sky: 0x9aa6c8, ground: 0x08060c, intensity: 0.35 } as const;
/** Key, fill and rim. */
const LAMPS = [
  { colour: 0xf2f0ff, intensity: 2.2, at: [5, 6, -6] },
  { colour: 0x8b3dff, intensity: 3.2, at: [-6, 3, 7] },
  { colour: 0xff3d8e, intensity: 0.7, at: [7, 1.2, 5] },
] as const;
const SHADOW = { texels: 64, y: 0.005, widths: 1.5, lengths: 1.25 } as const;
/** Darkness by distance from the middle. */
const SHADOW_STOPS = [
  [0, 0.85],
  [0.55, 0.45],
  [1, 0],
] as const;

export type ThumbRenderer = Pick<GameRenderer, 'renderer' | 'quality'>;

export interface ThumbStudio {
  readonly engine: WebGLRenderer;
  readonly scene: Scene;
  readonly camera: PerspectiveCamera;
  /** Holds the shadow, and the car while it is pictured. */
  readonly holder: Group;
  readonly shadow: Mesh;
  readonly film: ThumbFilm;
}

function contactShadow(): Mesh {
  const [canvas, brush] = makeCanvas(SHADOW.texels, SHADOW.texels);
  const middle = SHADOW.texels / 2;
  const fade = brush.createRadialGradient(middle, middle, 0, middle, middle, middle);
  for (const [at, alpha] of SHADOW_STOPS) fade.addColorStop(at, `rgba(0,0,0,${alpha})`);
  brush.fillStyle = fade;
  brush.fillRect(0, 0, SHADOW.texels, SHADOW.texels);
  const material = new MeshBasicMaterial({ map: atlasTexture(canvas), transparent: true, depthWrite: false });
  const shadow = new Mesh(new PlaneGeometry().rotateX(-Math.PI / 2), material);
  shadow.position.y = SHADOW.y;
  return shadow;
}

function litScene({ renderer: engine, quality }: ThumbRenderer): Scene {
  const scene = new Scene().add(new HemisphereLight(SKY_LIGHT.sky, SKY_LIGHT.ground, SKY_LIGHT.intensity));
  for (const { colour, intensity, at } of LAMPS) {
    const lamp = new DirectionalLight(colour, intensity);
    lamp.position.fromArray(at);
    scene.add(lamp);
  }
  const texels = quality === 'low' ? LOW_ENV_TEXELS : ROOM.texels;
  scene.environment = bakeEnv(engine, thumbRoom(), texels, undefined, ROOM.blur);
  scene.environmentIntensity = ROOM.intensity;
  return scene;
}

export function buildThumbStudio(renderer: ThumbRenderer): ThumbStudio {
  const shadow = contactShadow();
  const holder = new Group().add(shadow).rotateY(HOLDER_TURN);
  const scene = litScene(renderer).add(holder);
  const camera = new PerspectiveCamera(LENS.fov, PICTURE.width / PICTURE.height, LENS.near, LENS.far);
  const studio = { engine: renderer.renderer, scene, camera, holder, shadow, film: new ThumbFilm() };
  void warmShaders(studio);
  return studio;
}

/** Runs `work` with the film bound, and then gives the renderer back as it was. */
function onFilm<Result>({ engine, film }: ThumbStudio, work: () => Result): Result {
  const { autoClear, localClippingEnabled } = engine;
  const target = engine.getRenderTarget();
  const clearColour = engine.getClearColor(new Color());
  const clearAlpha = engine.getClearAlpha();
  try {
    engine.setRenderTarget(film.target);
    // An open trunk clips materials that the pictured car wears too.
    engine.localClippingEnabled = false;
    return work();
  } finally {
    engine.setRenderTarget(target);
    engine.setClearColor(clearColour, clearAlpha);
    engine.autoClear = autoClear;
    engine.localClippingEnabled = localClippingEnabled;
  }
}

/** What cannot be compiled ahead is compiled when it is drawn. */
async function compile(studio: ThumbStudio, meshes: readonly Object3D[]): Promise<void> {
  const { engine, camera, scene } = studio;
  const start = async (mesh: Object3D) => onFilm(studio, () => engine.compileAsync(mesh, camera, scene));
  await Promise.allSettled(meshes.map(start));
}

/** One material at each opening of the warm gate. */
async function warmShaders(studio: ThumbStudio): Promise<void> {
  const sample = makeCarShaderSample();
  for (const speck of sample.children) {
    await gateTurn(2);
    void warmTimed(() => compile(studio, [speck]));
  }
  disposeSample(sample);
}

export function roomIntensityFor(look: CarLook): number {
  const hex = listedPaintHex(look);
  if (hex === undefined) return ROOM.intensity;
  const { l: lightness } = new Color(hex).getHSL({ h: 0, s: 0, l: 0 });
  const light = smoothstep(DARK_PAINT.fromLightness, DARK_PAINT.toLightness, lightness);
  return ROOM.intensity * lerp(DARK_PAINT.dimmedTo, 1, light);
}

function pose({ holder, shadow, camera }: ThumbStudio, car: BuiltCar): void {
  car.reflection.visible = false;
  for (const lamp of car.headLights) lamp.material = headMat;
  holder.add(car.group);
  shadow.scale.set(car.width * SHADOW.widths, 1, car.length * SHADOW.lengths);
  fitCamera(camera, car.group, [car.glow, car.reflection, ...car.headLights]);
}

function visibleMeshes(root: Object3D): Object3D[] {
  const meshes: Object3D[] = [];
  root.traverseVisible((node) => node instanceof Mesh && meshes.push(node));
  return meshes;
}

function expose(studio: ThumbStudio, look: CarLook): void {
  const { engine, scene, camera } = studio;
  scene.environmentIntensity = roomIntensityFor(look);
  onFilm(studio, () => {
    engine.autoClear = true;
    engine.setClearColor(0x000000, 0);
    withFlatWorld(() => engine.render(scene, camera));
  });
}

export async function renderThumb(
  studio: ThumbStudio,
  look: CarLook,
  job: ThumbJob,
): Promise<{ url: string } | NoPicture> {
  // Without its factory parts or its livery the car would be stored as a stock one for good.
  const [whole] = await Promise.all([loadLookModules(look), preloadBody(look.model, CAR_TIER)]);
  if (!whole) return 'unavailable';
  const car = await job.build(buildPlayerModelSteps(look, CAR_TIER));
  if (typeof car === 'string') return car;
  try {
    if (car.decals) await settledWithin(car.decals.ready, WAIT_MS.stickers);
    if (!job.allowed()) return 'later';
    pose(studio, car);
    await settledWithin(compile(studio, visibleMeshes(studio.holder)), WAIT_MS.shaders);
    expose(studio, look);
    const url = await studio.film.develop(studio.engine);
    // A lost context reads as an empty picture.
    return isPicture(url) && !studio.engine.getContext().isContextLost() ? { url } : 'unavailable';
  } finally {
    car.group.removeFromParent();
    disposeCarModel(car);
  }
}
