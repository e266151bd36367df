/** The gems that staff leave on a room's road: how one is made, how it floats, and how it bursts when it is taken. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  Color,
  DoubleSide,
  DynamicDrawUsage,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Points,
  PointsMaterial,
  RingGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { once } from '@/base/loading/once';
import { markRange, PARK_Y } from '@/render/effects/particles';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { a11yState } from '@/shell/a11y/a11yState';
import { softDot } from '../worldFx/fxLook';

const SIDES = 8;
/** Metres. */
const CUT = { table: 0.3, top: 0.26, girdle: 0.55, middle: 0.04, tip: -0.66 } as const;
const LIGHT_FROM = new Vector3(-0.4, 0.8, 0.45).normalize();
const FACE = {
  dark: new Color('#0b38c8'),
  blue: new Color('#29a6ff'),
  white: new Color('#dcfbff'),
  lit: 0.6,
  shine: 0.85,
} as const;

const FLOAT = { y: 1, bob: 0.14, bobRate: 2.6, turn: 1.8 } as const;
const STAR = {
  x: 0.22,
  y: 0.22,
  z: 0.1,
  still: 0.8,
  least: 0.7,
  grows: 0.5,
  rate: 1.7,
  phase: 2.3,
  turn: 0.6,
} as const;

function corner(turn: number, radius: number, y: number): Vector3 {
  const angle = (turn / SIDES) * 2 * Math.PI;
  return new Vector3(Math.cos(angle) * radius, y, Math.sin(angle) * radius);
}

/** The triangles of one side, each with how bright it is by itself. */
function sideFaces(k: number): [Vector3, Vector3, Vector3, number][] {
  const [top, tip] = [new Vector3(0, CUT.top, 0), new Vector3(0, CUT.tip, 0)];
  const [table, nextTable] = [corner(k + 0.5, CUT.table, CUT.top), corner(k + 1.5, CUT.table, CUT.top)];
  const [girdle, nextGirdle] = [corner(k, CUT.girdle, CUT.middle), corner(k + 1, CUT.girdle, CUT.middle)];
  const middle = corner(k + 0.5, CUT.girdle, CUT.middle);
  const odd = k % 2;
  return [
    [top, nextTable, table, 0.95],
    [table, nextTable, middle, 0.55 + 0.2 * odd],
    [table, middle, girdle, 0.35],
    [nextTable, nextGirdle, middle, 0.45],
    [girdle, middle, tip, 0.1 + 0.25 * odd],
    [middle, nextGirdle, tip, 0.2],
  ];
}

function faceColor(a: Vector3, b: Vector3, c: Vector3, shade: number): Color {
  const normal = b.clone().sub(a).cross(c.clone().sub(a)).normalize();
  const lit = Math.max(0, normal.dot(LIGHT_FROM));
  return FACE.dark
    .clone()
    .lerp(FACE.blue, Math.min(1, shade + FACE.lit * lit))
    .lerp(FACE.white, FACE.shine * lit ** 3);
}

/** Every face has a colour of its own, so the gem sparkles without a light. */
const gemGeometry = once(() => {
  const places: number[] = [];
  const colors: number[] = [];
  for (let k = 0; k < SIDES; k++) {
    for (const [a, b, c, shade] of sideFaces(k)) {
      const color = faceColor(a, b, c, shade).toArray();
      places.push(...a.toArray(), ...b.toArray(), ...c.toArray());
      colors.push(...color, ...color, ...color);
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(places, 3))
    .setAttribute('color', new Float32BufferAttribute(colors, 3));
});

function starTexture(): CanvasTexture {
  const size = 64;
  const middle = size / 2;
  const [canvas, context] = makeCanvas(size, size);
  const core = context.createRadialGradient(middle, middle, 0, middle, middle, 0.18 * size);
  core.addColorStop(0, 'rgba(255,255,255,1)');
  core.addColorStop(1, 'rgba(255,255,255,0)');
  context.fillStyle = core;
  context.fillRect(0, 0, size, size);
  context.globalCompositeOperation = 'lighter';
  for (const [endX, endY] of [
    [size, 0],
    [0, size],
  ]) {
    const beam = context.createLinearGradient(0, 0, endX, endY);
    beam.addColorStop(0, 'rgba(255,255,255,0)');
    beam.addColorStop(0.5, 'rgba(255,255,255,0.95)');
    beam.addColorStop(1, 'rgba(255,255,255,0)');
    context.fillStyle = beam;
    context.fillRect(endX ? 0 : middle - 1.5, endX ? middle - 1.5 : 0, endX || 3, endY || 3);
  }
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

const ADDED_LIGHT = { transparent: true, depthWrite: false, blending: AdditiveBlending } as const;

const gemMaterials = once(() => {
  const gem = new MeshBasicMaterial({ vertexColors: true });
  gem.color.setRGB(1.05, 1.15, 1.3);
  return {
    gem,
    ringShape: new RingGeometry(0.55, 1.05, 24).rotateX(-Math.PI / 2),
    ring: new MeshBasicMaterial({ ...ADDED_LIGHT, color: '#3fc8ff', opacity: 0.4, side: DoubleSide }),
    glow: new SpriteMaterial({ ...ADDED_LIGHT, map: softDot(), color: '#5fd8ff', opacity: 0.55 }),
    star: new SpriteMaterial({ ...ADDED_LIGHT, map: starTexture() }),
  };
});

/** A gem on its ring of light. Its parts are shared by all gems. */
export class GemItem extends Group {
  readonly glow = new Sprite(gemMaterials().glow);
  readonly gem = new Mesh(gemGeometry(), gemMaterials().gem);
  readonly star = new Sprite(gemMaterials().star);

  constructor() {
    super();
    const ring = new Mesh(gemMaterials().ringShape, gemMaterials().ring);
    ring.position.y = 0.04;
    ring.renderOrder = -1;
    this.glow.scale.setScalar(2.6);
    this.gem.scale.setScalar(1.25);
    this.star.scale.setScalar(1.3);
    this.add(ring, this.glow, this.gem, this.star);
  }
}

/** `phase` keeps the gems of a trail from moving as one. */
export function animateGem({ gem, glow, star }: GemItem, clock: number, phase: number, dt: number): void {
  const isCalm = a11yState.reduceMotion;
  const y = isCalm ? FLOAT.y : FLOAT.y + FLOAT.bob * Math.sin(FLOAT.bobRate * clock + phase);
  gem.position.y = glow.position.y = y;
  if (!isCalm) gem.rotation.y += FLOAT.turn * dt;
  star.position.set(STAR.x, y + STAR.y, STAR.z);
  const twinkle = STAR.least + STAR.grows * Math.max(0, Math.sin(STAR.rate * clock + STAR.phase * phase));
  star.scale.setScalar(isCalm || a11yState.photo ? STAR.still : twinkle);
  star.material.rotation = isCalm ? 0 : STAR.turn * clock;
}

const POPS = 12;
const POP = { lasts: 0.7, shrinks: 0.45, grownAt: 0.3, rises: 1.6, sparksY: 1.1, fall: 4.5 } as const;
const POP_SPARKS = { most: 18, others: 10, out: 2.6, up: 2, lift: 2.4 } as const;

interface Pop {
  item: Object3D | null;
  t: number;
  x: number;
  z: number;
  sparks: number;
}

/** The gems that are being taken. Their sparks are one cloud of points. */
export class GemPops {
  private readonly pops: Pop[] = Array.from({ length: POPS }, () => ({ item: null, t: 0, x: 0, z: 0, sparks: 0 }));
  private readonly places = new BufferAttribute(new Float32Array(POPS * POP_SPARKS.most * 3), 3);
  readonly cloud: Points<BufferGeometry, PointsMaterial>;

  constructor(private readonly root: Group) {
    const look = new PointsMaterial({ ...ADDED_LIGHT, map: softDot(), color: '#9feaff', size: 0.45 });
    this.places.setUsage(DynamicDrawUsage);
    this.cloud = new Points(new BufferGeometry().setAttribute('position', this.places), look);
    this.cloud.frustumCulled = false;
    this.cloud.visible = false;
    root.add(this.cloud);
  }

  /** The gem goes away by itself. `mine`: the player has taken it. */
  start(item: Object3D, mine: boolean): void {
    const pop = this.pops.find((free) => !free.item);
    if (!pop) {
      item.removeFromParent();
      return;
    }
    this.root.add(item);
    pop.item = item;
    pop.t = 0;
    pop.x = item.position.x;
    pop.z = item.position.z;
    pop.sparks = a11yState.reduceMotion ? 0 : mine ? POP_SPARKS.most : POP_SPARKS.others;
  }

  /** `delta` is how far the player has driven in the step. */
  update(dt: number, delta: number): void {
    let alive = false;
    for (let i = 0; i < POPS; i++) {
      const pop = this.pops[i];
      if (!pop.item) continue;
      pop.t += dt;
      pop.z += delta;
      if (pop.t >= POP.lasts) this.end(pop);
      else {
        alive = true;
        shrink(pop.item, pop);
      }
      this.placeSparks(i, pop);
    }
    this.cloud.visible = alive;
    if (alive) markRange(this.places, 0, this.places.array.length);
  }

  private placeSparks(i: number, { item, t, x, z, sparks }: Pop): void {
    const first = i * POP_SPARKS.most;
    for (let j = 0; j < POP_SPARKS.most; j++) {
      if (!item || j >= sparks) {
        this.places.setXYZ(first + j, 0, PARK_Y, 0);
        continue;
      }
      const angle = (2 * Math.PI * j) / sparks + 0.3 * (j % 3);
      const up = POP_SPARKS.up + POP_SPARKS.lift * (0.4 + ((37 * j) % 10) / 10);
      const out = POP_SPARKS.out * t;
      const y = POP.sparksY + up * t - POP.fall * t * t;
      this.places.setXYZ(first + j, x + Math.cos(angle) * out, y, z + Math.sin(angle) * out);
    }
  }

  private end(pop: Pop): void {
    pop.item?.removeFromParent();
    pop.item = null;
  }

  clear(): void {
    for (const pop of this.pops) this.end(pop);
    for (let i = 0; i < this.places.count; i++) this.places.setY(i, PARK_Y);
    this.cloud.visible = false;
  }
}

/** The item rises and swells, and then shrinks to nothing. */
function shrink(item: Object3D, { t, x, z }: Pop): void {
  const k = Math.min(1, t / POP.shrinks);
  item.position.set(x, POP.rises * k, z);
  const size = k < POP.grownAt ? 1 + 1.6 * k : 1.48 * (1 - (k - POP.grownAt) / (1 - POP.grownAt));
  item.scale.setScalar(Math.max(0.001, size));
}
