/** Fireworks in the sky ahead: seven rockets, all drawn as one cloud of points. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  type Color,
  DynamicDrawUsage,
  Points,
  PointsMaterial,
} from 'three';
import { randPick, randRange } from '@/base/maths';
import { markRange } from '@/render/effects/particles';
import { a11yState } from '@/shell/a11y/a11yState';
import { NEON_COLORS, softDot, worldDensity } from './fxLook';

const ROCKETS = 7;
const SPARKS = 60;
const SPARK_SIZE = 4.4;
const GOLDEN_ANGLE = 2.39996;

/** Seconds. */
const LIFE = { risesFor: 0.75, burstsFor: 2.1 } as const;
/** Metres; z is negative ahead. The sky passes more slowly than the road. */
const SKY = { x: [-60, 60], y: [24, 46], z: [-210, -120], passes: 0.35 } as const;
/**
 * The drop grows with the square of the time: 1.4 m after one second, 5.6 m after two.
 */
const FALL = 1.4;
/**
 * An exponent: halfway through its life a burst has 0.5 ** 1.4, about 0.38, of its brightness.
 */
const FADE = 1.4;
/**
 * With reduced motion a rocket's own time runs at this rate, so a burst of 2.1 s lasts about 3.8
 * s. The wait between launches is not stretched.
 */
const CALM_SPEED = 0.55;
const LEAST_DENSITY = 0.4;

/** In the photosensitive form each burst is small, slow to open, dim and rare. */
const LOOK = {
  usual: { radius: 30, opens: 3.2, tail: 1.2, every: [0.45, 1.25] },
  soft: { radius: 18, opens: 1.6, tail: 0.5, every: [2.2, 3.4] },
} as const;
const SOFT_BURST = { riseRate: 2, bright: 0.55 } as const;
const TAIL_COLOR = [1.2, 1, 0.7] as const;

/**
 * A slot that is used again and again; its index fixes which 60 points of the cloud it draws.
 */
interface Rocket {
  x: number;
  y: number;
  z: number;
  /** Seconds since it burst; negative while it rises. */
  t: number;
  /** The sparks take them in turn. */
  colors: [Color, Color];
  on: boolean;
}

export class FireworkShow {
  readonly points: Points<BufferGeometry, PointsMaterial>;
  readonly rockets: Rocket[] = Array.from({ length: ROCKETS }, () => ({
    x: 0,
    y: 0,
    z: 0,
    t: 0,
    colors: [NEON_COLORS[0], NEON_COLORS[1]],
    on: false,
  }));
  /**
   * Rocket `i` owns the points from `i * SPARKS` on. All points stay in the cloud; a black one
   * adds nothing under additive blending, so hiding a spark means setting its colour to zero.
   */
  private readonly places = new BufferAttribute(new Float32Array(ROCKETS * SPARKS * 3), 3).setUsage(DynamicDrawUsage);
  private readonly colors = new BufferAttribute(new Float32Array(ROCKETS * SPARKS * 3), 3).setUsage(DynamicDrawUsage);
  /** Where each spark of a burst flies, evenly around. Its length is the spark's share of the speed. */
  private readonly directions = new Float32Array(SPARKS * 3);
  private launchIn = 0.4;

  constructor() {
    for (let j = 0; j < SPARKS; j++) {
      const speed = randRange(0.82, 1.08);
      // Runs evenly from 1 at the first spark to -1 at the last, while the golden angle turns each
      // spark away from the one before, which covers the sphere without visible rows.
      const y = 1 - (2 * j) / (SPARKS - 1);
      // Rounding could push the difference just below zero, and the root would then be NaN.
      const ring = Math.sqrt(Math.max(0, 1 - y * y));
      const angle = GOLDEN_ANGLE * j;
      this.directions.set([Math.cos(angle) * ring * speed, y * speed, Math.sin(angle) * ring * speed], j * 3);
    }
    const geometry = new BufferGeometry().setAttribute('position', this.places).setAttribute('color', this.colors);
    const material = new PointsMaterial({
      map: softDot(),
      size: SPARK_SIZE,
      vertexColors: true,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
      fog: false,
      toneMapped: false,
    });
    this.points = new Points(geometry, material);
    this.points.name = 'live-fireworks';
    // The points move all the time, but three.js computes the bounding sphere once and would cull
    // the cloud by an outdated one.
    this.points.frustumCulled = false;
  }

  /**
   * Takes the first free slot. While all seven are in use, nothing is launched.
   */
  launch(): void {
    for (const rocket of this.rockets) {
      if (rocket.on) continue;
      rocket.colors[0] = randPick(NEON_COLORS);
      rocket.colors[1] = randPick(NEON_COLORS);
      rocket.x = randRange(SKY.x[0], SKY.x[1]);
      rocket.y = randRange(SKY.y[0], SKY.y[1]);
      rocket.z = randRange(SKY.z[0], SKY.z[1]);
      rocket.t = -LIFE.risesFor;
      rocket.on = true;
      return;
    }
  }

  /** Answers whether a rocket has burst. */
  update(dt: number, delta: number): boolean {
    const { every } = a11yState.photo ? LOOK.soft : LOOK.usual;
    this.launchIn -= dt;
    if (this.launchIn <= 0) {
      this.launch();
      // A thinner world waits longer, but at most 2.5 times as long: the floor of 0.4 turns 0.45
      // to 1.25 s into about 1.1 to 3.1 s, and also prevents a division by zero.
      this.launchIn = randRange(every[0], every[1]) / Math.max(LEAST_DENSITY, worldDensity());
    }
    const passes = dt * (a11yState.reduceMotion ? CALM_SPEED : 1);
    let hasBurst = false;
    for (let i = 0; i < ROCKETS; i++) {
      const rocket = this.rockets[i];
      if (!rocket.on) continue;
      // Read before the time moves on, so that each rocket reports its burst in one update only.
      const wasRising = rocket.t < 0;
      rocket.t += passes;
      rocket.z += SKY.passes * delta;
      if (wasRising && rocket.t >= 0) hasBurst = true;
      if (rocket.t < 0) this.drawTail(i, rocket);
      else if (rocket.t > LIFE.burstsFor) this.putOut(i, rocket);
      else this.drawBurst(i, rocket);
    }
    markRange(this.places, 0, this.places.array.length);
    markRange(this.colors, 0, this.colors.array.length);
    return hasBurst;
  }

  private putOut(i: number, rocket: Rocket): void {
    rocket.on = false;
    // Blanks all 60 points, so that the next rocket in this slot rises with nothing but its tail
    // lit.
    this.colors.array.fill(0, i * SPARKS * 3, (i + 1) * SPARKS * 3);
  }

  /**
   * Only the slot's first point is drawn; the others are still black. The height grows evenly from
   * 0 to `y`: for a `y` of 40, it is 20 halfway up, at `t` = -0.375.
   */
  private drawTail(i: number, { x, y, z, t }: Rocket): void {
    const { tail } = a11yState.photo ? LOOK.soft : LOOK.usual;
    const first = i * SPARKS;
    this.places.setXYZ(first, x, y * (1 + t / LIFE.risesFor), z);
    this.colors.setXYZ(first, TAIL_COLOR[0] * tail, TAIL_COLOR[1] * tail, TAIL_COLOR[2] * tail);
  }

  private drawBurst(i: number, { x, y, z, t, colors }: Rocket): void {
    const { radius, opens } = a11yState.photo ? LOOK.soft : LOOK.usual;
    // Fast at first, then slowing towards the radius: in the usual form about 24 of 30 m are
    // reached after half a second.
    const spread = radius * (1 - Math.exp(-opens * t));
    const fall = FALL * t * t;
    let bright = Math.max(0, 1 - t / LIFE.burstsFor) ** FADE;
    // The soft form starts from black and takes half a second to brighten, so no flash marks the
    // burst.
    if (a11yState.photo) bright *= Math.min(1, SOFT_BURST.riseRate * t) * SOFT_BURST.bright;
    const { directions } = this;
    for (let j = 0; j < SPARKS; j++) {
      const color = colors[j % 2];
      const at = i * SPARKS + j;
      this.places.setXYZ(
        at,
        x + directions[j * 3] * spread,
        y + directions[j * 3 + 1] * spread - fall,
        z + directions[j * 3 + 2] * spread,
      );
      this.colors.setXYZ(at, color.r * bright, color.g * bright, color.b * bright);
    }
  }

  /**
   * Puts everything out at once. Places may stay as they are, since black points do not show.
   */
  clear(): void {
    for (const rocket of this.rockets) rocket.on = false;
    this.colors.array.fill(0);
    markRange(this.colors, 0, this.colors.array.length);
  }
}
