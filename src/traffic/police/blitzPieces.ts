/**
 * What a roadblock is made of: cones, striped barriers, concrete blocks and the arrow sign, and how a piece flies
 * once it is hit. Every shape and material is shared, so putting up a roadblock creates nothing on the GPU.
 */
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  Color,
  ConeGeometry,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  RepeatWrapping,
  Sprite,
  SpriteMaterial,
  Vector3,
} from 'three';
import { once } from '@/base/loading/once';
import type { TrafficCar } from '@/cars/traffic/trafficCars';
import { fillPolygon, fillRect, type Point } from '@/render/textures/brush';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { glowTexture } from '@/render/textures/glowTextures';
import { signNow } from '@/scenery/signs/signCache';
import type { Side } from '@/track/routeModel';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';

export type BlitzPieceKind = 'barrier' | 'cone' | 'police' | 'block';

/** Something that can be thrown through the air. */
export class Tumbler {
  /** Height above the road. */
  y = 0;
  /** Speeds across, up and along the road. */
  vx = 0;
  vy = 0;
  vd = 0;
  readonly spin = new Vector3();

  constructor(
    readonly mesh: Group,
    /** Road distance in metres. */
    public dist: number,
    public x: number,
  ) {}
}

export class BlitzPiece extends Tumbler implements LaneObstacle {
  broken = false;
  /** Where it stands, seen from the player; far behind until the first step has placed it. */
  z = Number.POSITIVE_INFINITY;
  readonly speed = 0;
  /** The model of a police piece, with its siren. */
  car: TrafficCar | null = null;

  constructor(
    readonly kind: BlitzPieceKind,
    mesh: Group,
    dist: number,
    x: number,
    /** What can be hit. */
    readonly build: { readonly width: number; readonly length: number },
  ) {
    super(mesh, dist, x);
  }
}

export const BLITZ_MATERIALS = {
  cone: new MeshStandardMaterial({ color: 0xff6a1a, emissive: 0x401000 }),
  block: new MeshStandardMaterial({ color: 0x9a9ca2 }),
  dark: new MeshStandardMaterial({ color: 0x2c3038 }),
} as const;

export const BARRIER_WIDTH = 3.1;
const BARRIER = { upperBarY: 0.95, lowerBarY: 0.45, legX: 1.35, legY: 0.6 } as const;
const BLOCK = { height: 0.9, length: 1.2 } as const;
const GLOW = { red: 0xff2a2a, blue: 0x2a6bff, x: 0.45, y: 1.75, size: 3.2 } as const;
const FALL = { gravity: 18, bounceFrom: 2, bounce: 0.3, slideFade: 2.2, spinFade: 2.5 } as const;
/** Marks the parts of a barrier that come off when it is hit. */
const LOOSE = 'loose';

const shapes = once(() => ({
  cone: new ConeGeometry(0.22, 0.7, 10).translate(0, 0.35, 0),
  bar: new BoxGeometry(BARRIER_WIDTH, 0.32, 0.08),
  leg: new BoxGeometry(0.08, 1.2, 0.5),
  cube: new BoxGeometry(1, 1, 1),
  square: new PlaneGeometry(1, 1),
}));

// biome-ignore format: one outline a line
const OUTLINES = {
  stripe: [[0, 64], [32, 64], [64, 0], [32, 0]],
  chevron: [[0, 24], [40, 64], [0, 104], [18, 104], [58, 64], [18, 24]],
} as const satisfies Record<string, readonly Point[]>;

function* paintStripes() {
  const [canvas, context] = makeCanvas(256, 64);
  for (let k = -2; k <= 11; k++) {
    fillPolygon(context, k % 2 === 0 ? '#e8e8e8' : '#d0202a', OUTLINES.stripe, [32 * k, 0]);
  }
  yield;
  const map = atlasTexture(canvas);
  map.anisotropy = 4;
  return new MeshBasicMaterial({ map, color: new Color().setScalar(1.4) });
}

const stripesMaterial = () => signNow('stripes', paintStripes);

function paintArrow(direction: Side): MeshBasicMaterial {
  const [canvas, context] = makeCanvas(256, 128);
  fillRect(context, '#0b0b0b', 0, 0, 256, 128);
  for (let k = 0; k < 3; k++) fillPolygon(context, '#ffb21a', OUTLINES.chevron, [40 + 70 * k, 0]);
  const map = atlasTexture(canvas);
  map.wrapS = RepeatWrapping;
  map.repeat.x = direction;
  return new MeshBasicMaterial({ map, color: new Color().setScalar(2.2), fog: false });
}

const arrowMaterials = once(() => ({ left: paintArrow(-1), right: paintArrow(1) }));

const glowMaterials = once(() =>
  [GLOW.red, GLOW.blue].map(
    (color) =>
      new SpriteMaterial({ map: glowTexture(), color, blending: AdditiveBlending, depthWrite: false, fog: false }),
  ),
);

function part(shape: BufferGeometry, material: Material, x = 0, y = 0, name = ''): Mesh {
  const mesh = new Mesh(shape, material);
  mesh.position.set(x, y, 0);
  mesh.name = name;
  return mesh;
}

function box(material: Material, width: number, height: number, length: number, y: number): Mesh {
  const mesh = part(shapes().cube, material, 0, y);
  mesh.scale.set(width, height, length);
  return mesh;
}

export function makeCone(): Group {
  return new Group().add(part(shapes().cone, BLITZ_MATERIALS.cone));
}

export function makeBarrier(): Group {
  const { bar, leg } = shapes();
  const { upperBarY, lowerBarY, legX, legY } = BARRIER;
  return new Group().add(
    part(bar, stripesMaterial(), 0, lowerBarY),
    part(bar, stripesMaterial(), 0, upperBarY, LOOSE),
    part(leg, BLITZ_MATERIALS.dark, -legX, legY, LOOSE),
    part(leg, BLITZ_MATERIALS.dark, legX, legY, LOOSE),
  );
}

/** Takes the top bar and the legs off a barrier. Each becomes a body of its own, at the place where it stood. */
export function breakApart(barrier: BlitzPiece): Tumbler[] {
  const looseParts = barrier.mesh.children.filter((child): child is Mesh => child.name === LOOSE);
  return looseParts.map((loose) => {
    const own = new Mesh(loose.geometry, loose.material);
    loose.visible = false;
    const shard = new Tumbler(new Group().add(own), barrier.dist, barrier.x + loose.position.x);
    shard.y = loose.position.y;
    return shard;
  });
}

export function makeBlock(width: number): Group {
  return new Group().add(box(BLITZ_MATERIALS.block, width, BLOCK.height, BLOCK.length, BLOCK.height / 2));
}

/** `arrow` is the lit face, which the owner blinks. */
export function makeArrowSign(direction: Side): { sign: Group; arrow: Mesh } {
  const { dark } = BLITZ_MATERIALS;
  const arrow = new Mesh(shapes().square, arrowMaterials()[direction > 0 ? 'right' : 'left']);
  arrow.scale.set(2.4, 1.1, 1);
  arrow.position.set(0, 2.2, 0.07);
  return { sign: new Group().add(box(dark, 2.6, 1.3, 0.12, 2.2), box(dark, 0.12, 1.6, 0.12, 0.8), arrow), arrow };
}

/** A red and a blue glow for a police car's roof that carry through the mountain's fog. */
export function makeFogGlows(): Sprite[] {
  return glowMaterials().map((material, index) => {
    const sprite = new Sprite(material);
    sprite.position.set(index === 0 ? -GLOW.x : GLOW.x, GLOW.y, 0);
    sprite.scale.setScalar(GLOW.size);
    return sprite;
  });
}

/** One step of flight; on the road it bounces and slides to a stop. */
export function tumble(body: Tumbler, dt: number): void {
  body.vy -= FALL.gravity * dt;
  body.y = Math.max(0, body.y + body.vy * dt);
  if (body.y === 0 && body.vy < 0) {
    body.vy = body.vy < -FALL.bounceFrom ? -FALL.bounce * body.vy : 0;
    const slide = Math.exp(-FALL.slideFade * dt);
    body.vx *= slide;
    body.vd *= slide;
    body.spin.multiplyScalar(Math.exp(-FALL.spinFade * dt));
  }
  body.x += body.vx * dt;
  body.dist += body.vd * dt;
  const { rotation } = body.mesh;
  rotation.set(rotation.x + body.spin.x * dt, rotation.y + body.spin.y * dt, rotation.z + body.spin.z * dt);
}

/** One of each piece that the traffic's batches draw, to open those batches before the first roadblock. */
export function blitzBatchSample(): Group {
  const sample = makeBarrier().add(makeCone());
  sample.position.set(0, -40, -40);
  return sample;
}

/** Every material of a roadblock on a speck of a plane, for compiling their shaders. */
export function blitzWarmGroup(): Group {
  const materials = [...Object.values(arrowMaterials()), stripesMaterial(), ...Object.values(BLITZ_MATERIALS)];
  const group = new Group().add(...materials.map((material) => new Mesh(shapes().square, material)), ...makeFogGlows());
  for (const speck of group.children) speck.scale.setScalar(0.01);
  return group;
}
