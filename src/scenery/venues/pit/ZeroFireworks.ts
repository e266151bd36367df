/** Rockets over players who spin donuts together: four at a time, in one cloud of points. */
import {
  AdditiveBlending,
  BufferGeometry,
  Color,
  DynamicDrawUsage,
  Float32BufferAttribute,
  Points,
  PointsMaterial,
} from 'three';
import { radialTexture } from '@/render/textures/GradTex';

const ROCKETS = 4;
const SPARKS = 36;
/**
 * The first point of a slot is the climbing head and the other 36 are its sparks, so slot 2 owns
 * points 74 to 110.
 */
const POINTS_EACH = SPARKS + 1;
const COLOURS = [0xffc65a, 0x6fe3ff, 0xff6ad5, 0x9dff7a].map((hex) => new Color(hex));
/**
 * The climb and the fade add up to the end, 0.9 + 1.6 = 2.5, so a rocket is already dark when its
 * slot is switched off.
 */
const TIMES = { climbS: 0.9, fadeS: 1.6, endS: 2.5 } as const;
const CLIMB = { from: 1.2, speed: 22, slowing: 4.5, colour: [1.6, 1.2, 0.6] } as const;
/**
 * `y` is where the climb ends: 1.2 + 22 * 0.9 - 4.5 * 0.81 = 17.355. Change the climb and this
 * must follow, or the burst opens away from the head.
 */
const BURST = { y: 17.355, radius: 9, calmRadius: 6, openRate: 3, fall: 2.25 } as const;
const LOOK = { usual: { brightness: 1.4, size: 0.55 }, gentle: { brightness: 0.45, size: 0.45 } } as const;
/**
 * The whole cloud is drawn at once, so points without a use are sunk far below the scene.
 */
const HIDDEN_Y = -1000;
const SPARK = {
  pixels: 32,
  stops: [
    [0, '#fff'],
    [0.75, '#fff'],
    [1, 'rgba(255,255,255,0)'],
  ],
} as const;
const GOLDEN_ANGLE = 2.39996;

/** Unit directions, evenly over a ball. */
const DIRECTIONS = Float32Array.from({ length: 3 * SPARKS }, (_, at) => {
  const spark = Math.floor(at / 3);
  // The half step keeps sparks off the poles: heights run from 0.972 down to -0.972 in equal
  // steps.
  const y = 1 - (2 * (spark + 0.5)) / SPARKS;
  const across = Math.sqrt(1 - y * y);
  return [Math.cos(GOLDEN_ANGLE * spark) * across, y, Math.sin(GOLDEN_ANGLE * spark) * across][at % 3];
});

interface Rocket {
  on: boolean;
  /** Seconds since the launch. */
  t: number;
  d: number;
  x: number;
}

export class ZeroFireworks {
  /** For the caller's scene. */
  readonly points: Points<BufferGeometry, PointsMaterial>;
  private readonly places = new Float32BufferAttribute(new Float32Array(3 * ROCKETS * POINTS_EACH), 3);
  private readonly colours = new Float32BufferAttribute(new Float32Array(3 * ROCKETS * POINTS_EACH), 3);
  private readonly rockets: readonly Rocket[] = Array.from({ length: ROCKETS }, () => ({
    on: false,
    t: 0,
    d: 0,
    x: 0,
  }));
  private next = 0;

  constructor() {
    const geometry = new BufferGeometry()
      .setAttribute('position', this.places.setUsage(DynamicDrawUsage))
      .setAttribute('color', this.colours.setUsage(DynamicDrawUsage));
    const material = new PointsMaterial({
      size: LOOK.usual.size,
      map: radialTexture(SPARK.pixels, SPARK.stops),
      vertexColors: true,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
      fog: false,
    });
    this.points = new Points(geometry, material);
    this.points.name = 'quinta-fogos';
    // The points move every frame, and a bounding sphere computed once would soon be wrong and
    // cull them.
    this.points.frustumCulled = false;
    this.clear();
  }

  /** Something was to be seen at the last update. */
  get busy(): boolean {
    // A launch alone does not change this; it turns true at the next `update`.
    return this.points.visible;
  }

  /** From a road distance and a place across the road. A fifth one takes the place of the oldest. */
  launch(d: number, x: number): void {
    Object.assign(this.rockets[this.next], { on: true, t: 0, d, x });
    // Slots are taken in turn, and since the burst's colour belongs to the slot, successive
    // rockets go through the four colours.
    this.next = (this.next + 1) % ROCKETS;
  }

  update(dt: number, cameraD: number, photosensitive: boolean, reducedMotion: boolean): void {
    const { points, rockets } = this;
    let live = 0;
    for (let slot = 0; slot < ROCKETS; slot++) {
      const rocket = rockets[slot];
      if (rocket.on) rocket.t += dt;
      if (rocket.t > TIMES.endS) rocket.on = false;
      // Hiding comes before drawing, also for slots that are off. Otherwise the head would hang in
      // the air after the burst, and so would the sparks that reduced motion skips.
      this.hide(slot);
      if (!rocket.on) continue;
      live++;
      // The camera is at zero and the road ahead runs to negative z: a rocket 50 m ahead gets -50.
      const z = cameraD - rocket.d;
      if (rocket.t < TIMES.climbS) this.drawClimb(slot, z, photosensitive);
      else this.drawBurst(slot, z, photosensitive, reducedMotion);
    }
    points.visible = live > 0;
    if (live === 0) return;
    this.places.needsUpdate = true;
    this.colours.needsUpdate = true;
    points.material.size = lookOf(photosensitive).size;
  }

  clear(): void {
    // The old points keep their places in the buffer, but the next `update` sinks them before
    // anything is shown again.
    for (const rocket of this.rockets) rocket.on = false;
    this.points.visible = false;
  }

  dispose(): void {
    const { geometry, material } = this.points;
    this.points.removeFromParent();
    geometry.dispose();
    // Disposing a material does not free its texture.
    material.map?.dispose();
    material.dispose();
  }

  private hide(slot: number): void {
    for (let point = slot * POINTS_EACH; point < (slot + 1) * POINTS_EACH; point++) this.places.setY(point, HIDDEN_Y);
  }

  private drawClimb(slot: number, z: number, photosensitive: boolean): void {
    const { t, x } = this.rockets[slot];
    const { brightness } = lookOf(photosensitive);
    const [r, g, b] = CLIMB.colour;
    const head = slot * POINTS_EACH;
    this.places.setXYZ(head, x, CLIMB.from + CLIMB.speed * t - CLIMB.slowing * t * t, z);
    this.colours.setXYZ(head, r * brightness, g * brightness, b * brightness);
  }

  private drawBurst(slot: number, z: number, photosensitive: boolean, reducedMotion: boolean): void {
    const { t, x } = this.rockets[slot];
    const { r, g, b } = COLOURS[slot];
    const open = t - TIMES.climbS;
    // Blending is additive, so a colour that falls to black disappears. Halfway, at 0.8 s, the
    // square leaves a quarter of the brightness: 0.35 of the usual 1.4.
    const fade = Math.max(0, 1 - open / TIMES.fadeS) ** 2 * lookOf(photosensitive).brightness;
    // Opens fast and then slows: from 0 at the burst to about 8.9 of the 9 m after 1.6 s.
    const radius = (reducedMotion ? BURST.calmRadius : BURST.radius) * (1 - Math.exp(-BURST.openRate * open));
    const middleY = BURST.y - BURST.fall * open * open;
    for (let spark = 0; spark < SPARKS; spark += reducedMotion ? 2 : 1) {
      const point = slot * POINTS_EACH + 1 + spark;
      const at = 3 * spark;
      // Each spark flickers between half and full light, out of step with its neighbours. In the
      // photosensitive mode the light only fades.
      const light = fade * (photosensitive ? 1 : 0.75 + 0.25 * Math.sin(31 * open + 1.7 * spark));
      this.places.setXYZ(
        point,
        x + radius * DIRECTIONS[at],
        middleY + radius * DIRECTIONS[at + 1],
        z + radius * DIRECTIONS[at + 2],
      );
      this.colours.setXYZ(point, r * light, g * light, b * light);
    }
  }
}

function lookOf(photosensitive: boolean) {
  return photosensitive ? LOOK.gentle : LOOK.usual;
}
