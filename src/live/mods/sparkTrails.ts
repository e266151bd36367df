/** The sparks that live modifiers and crowns leave behind cars: one pool, drawn as one cloud of points. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  DynamicDrawUsage,
  Points,
  PointsMaterial,
} from 'three';
import { randRange } from '@/base/maths';
import { markRange, particleLevel } from '@/render/effects/particles';
import { a11yState } from '@/shell/a11y/a11yState';
import { eventShare } from './worldFx/fxLook';

const SPARK_POOL = 420;
/** Sparks a second behind one car. */
const RATES = { low: 14, medium: 26, high: 40 } as const;
const CALM_SHARE = 0.5;
const SOFT_LIGHT = 0.55;
/** The life that a spark loses in a second. */
const FADES = 1.5;
const LEFT_BEHIND_M = 60;
const BANDS_PER_M = 0.8;
const TOY_GLOW = 1.4;

const RAINBOW_BANDS = ['#ff3d6e', '#ff8a3d', '#ffd23a', '#6dff7a', '#3dd6ff', '#b47bff'].map(
  (colour) => new Color(colour),
);
const TOY_SPARK_COLORS = ['#ff7ad9', '#7af0ff', '#fff27a', '#9dff7a', '#ffffff', '#f3c552', '#1fd17a'].map((colour) =>
  new Color(colour).multiplyScalar(TOY_GLOW),
);

/** `rainbow` takes its colour from its place on the road. */
export type SparkKind = 'rainbow' | 'toy';
const RAINBOW = -1;

interface Spark {
  /** Where it is on the road, in metres along it and across. */
  d: number;
  x: number;
  y: number;
  /** The spark rises by so many metres a second. */
  vy: number;
  /** From 1 to 0. */
  life: number;
  /** Its colour among the toy ones, or `RAINBOW`. */
  ci: number;
}

export class SparkTrails {
  readonly sparks: Spark[] = Array.from({ length: SPARK_POOL }, () => ({ d: 0, x: 0, y: 0, vy: 0, life: 0, ci: 0 }));
  /** Those alive are always the first ones. */
  sparkN = 0;
  readonly sparkPts: Points<BufferGeometry, PointsMaterial>;
  private readonly sparkPos = new BufferAttribute(new Float32Array(SPARK_POOL * 3), 3).setUsage(DynamicDrawUsage);
  private readonly sparkCol = new BufferAttribute(new Float32Array(SPARK_POOL * 3), 3).setUsage(DynamicDrawUsage);

  constructor() {
    const geometry = new BufferGeometry().setAttribute('position', this.sparkPos).setAttribute('color', this.sparkCol);
    geometry.setDrawRange(0, 0);
    const material = new PointsMaterial({
      size: 0.2,
      vertexColors: true,
      transparent: true,
      opacity: 0.8,
      blending: AdditiveBlending,
      depthWrite: false,
      fog: false,
    });
    this.sparkPts = new Points(geometry, material);
    this.sparkPts.name = 'live-sparks';
    this.sparkPts.frustumCulled = false;
    this.sparkPts.visible = false;
  }

  /** Leaves what a car at this place sheds in `dt`. A full pool sheds no more. */
  emitRainbow(d: number, x: number, dt: number, kind: SparkKind = 'rainbow', rate = 1): void {
    const calm = a11yState.reduceMotion ? CALM_SHARE : 1;
    const due = dt * RATES[particleLevel()] * eventShare() * rate * calm;
    const count = Math.floor(due) + (Math.random() < due % 1 ? 1 : 0);
    const last = Math.min(SPARK_POOL, this.sparkN + count);
    while (this.sparkN < last) {
      const spark = this.sparks[this.sparkN++];
      spark.d = d - randRange(0, 0.6);
      spark.x = x + randRange(-0.45, 0.45);
      spark.y = randRange(0.2, 0.5);
      spark.vy = (kind === 'toy' ? 0.5 : 0.1) + randRange(0, 0.35);
      spark.life = 1;
      spark.ci = kind === 'toy' ? Math.floor(Math.random() * TOY_SPARK_COLORS.length) : RAINBOW;
    }
  }

  updateSparks(dt: number, distance: number): void {
    this.sparkPts.visible = this.sparkN > 0;
    if (this.sparkN === 0) return;
    this.age(dt, distance);
    const light = a11yState.photo ? SOFT_LIGHT : 1;
    for (let i = 0; i < this.sparkN; i++) {
      const { d, x, y, life, ci } = this.sparks[i];
      const band = Math.floor(Math.abs(d) * BANDS_PER_M) % RAINBOW_BANDS.length;
      const { r, g, b } = ci === RAINBOW ? RAINBOW_BANDS[band] : TOY_SPARK_COLORS[ci];
      const bright = life * light;
      this.sparkPos.setXYZ(i, x, y, distance - d);
      this.sparkCol.setXYZ(i, r * bright, g * bright, b * bright);
    }
    markRange(this.sparkPos, 0, this.sparkN * 3);
    markRange(this.sparkCol, 0, this.sparkN * 3);
    this.sparkPts.geometry.setDrawRange(0, this.sparkN);
  }

  private age(dt: number, distance: number): void {
    const { sparks } = this;
    let i = 0;
    while (i < this.sparkN) {
      const spark = sparks[i];
      spark.life -= FADES * dt;
      spark.y += spark.vy * dt;
      if (spark.life > 0 && distance - spark.d < LEFT_BEHIND_M) {
        i++;
        continue;
      }
      sparks[i] = sparks[--this.sparkN];
      sparks[this.sparkN] = spark;
    }
  }

  clear(): void {
    this.sparkN = 0;
    this.sparkPts.geometry.setDrawRange(0, 0);
    this.sparkPts.visible = false;
  }
}
