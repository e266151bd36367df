/** Rain on the windscreen as the driver sees it, and the wipers that keep up with it: one quad just inside the glass. */
import { BufferGeometry, Float32BufferAttribute, Mesh, ShaderMaterial, Vector2, Vector3 } from 'three';
import { damp, lerp } from '@/base/maths';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import { cabinLight } from '../materials/cabinLight';
import { RAIN_FRAGMENT, RAIN_VERTEX } from './rainShader';

const GLASS = { insideM: 0.006, overlapM: 0.02 } as const;
/** Approached by this share a second. */
const WETNESS = { perRain: 1.15, rises: 1.2, dries: 0.25, shownFrom: 0.01 } as const;
const WIPERS = {
  startAtRain: 0.12,
  startAtWetness: 0.2,
  restAngle: 0.06,
  fullAngle: 2.2,
  /** Above this much rain they go on without a pause. */
  nonStopRain: 0.4,
  pauseS: 2.2,
} as const;
const CYCLE_S = { calm: 1.8, heavy: 1.05, light: 1.35, heavyRain: 0.55 } as const;
/** Above this speed in m/s the drops run no faster. */
const FULL_SPEED = 45;

/**
 * The quad's UVs are in metres, and the pivots and lengths here are in the same measure. The last
 * three entries are the very objects of `cabinLight`, so a new value there reaches this material
 * without a copy.
 */
function glassUniforms(halfWidth: number, height: number) {
  // The tighter limit wins: a height of 0.6 and a half width of 0.7 give 0.552, from the height.
  const reach = Math.min(0.92 * height, 0.95 * halfWidth);
  return {
    /** How long the drops have run up the glass: the seconds count by the speed of their moment. */
    uTime: { value: 0 },
    uDensity: { value: 0 },
    uSpeed: { value: 0 },
    uCycles: { value: 0 },
    uPeriod: { value: 1.25 },
    uParked: { value: 30 },
    uWiping: { value: 0 },
    uAng: { value: WIPERS.restAngle as number },
    uPivA: { value: new Vector2(-0.62 * halfWidth, -0.03) },
    uPivB: { value: new Vector2(0.08 * halfWidth, -0.03) },
    uLenA: { value: new Vector2(0.07, reach) },
    uLenB: { value: new Vector2(0.07, 0.92 * reach) },
    uA0: { value: WIPERS.restAngle },
    uA1: { value: WIPERS.fullAngle },
    uFill: { value: 2.5 },
    uPass: cabinLight.uCkPass,
    uPassC: cabinLight.uCkPassC,
    uAmb: cabinLight.uCkAmb,
  };
}

function glassQuad({ wsBase, wsTop, halfZ, roofHalf, eye }: CabinFrame): {
  quad: BufferGeometry;
  halfWidth: number;
  height: number;
} {
  const base = new Vector3(0, wsBase.y, wsBase.z);
  const up = new Vector3(0, wsTop.y, wsTop.z).sub(base);
  // Square to the glass, but the sign depends on how it leans, so the eye decides which side is
  // inside.
  const inward = new Vector3(1, 0, 0).cross(up).normalize();
  if (inward.dot(eye.clone().sub(base)) < 0) inward.negate();
  const low = halfZ(wsBase.z) + GLASS.overlapM;
  // The top edge is no wider than the roof allows, and both edges reach 2 cm beyond the glass.
  const high = Math.min(halfZ(wsTop.z), roofHalf) + GLASS.overlapM;
  const height = up.length();
  const corners = [
    [-low, 0],
    [low, 0],
    [high, 1],
    [-high, 1],
  ].map(([x, share]) => base.clone().addScaledVector(up, share).addScaledVector(inward, GLASS.insideM).setX(x));
  // The corners run anticlockwise as seen from the driver's side, which makes that the front.
  const quad = new BufferGeometry().setFromPoints(corners).setIndex([0, 1, 2, 0, 2, 3]);
  // Metres along the glass, with u = 0 in the middle and v = 0 at the bottom edge, so patterns are
  // not stretched on a wider windscreen.
  quad.setAttribute('uv', new Float32BufferAttribute([-low, 0, low, 0, high, height, -high, height], 2));
  return { quad, halfWidth: low, height };
}

export class WindscreenRain {
  readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;
  readonly mat: ShaderMaterial;
  /**
   * The same object that the material holds: writing a `value` is enough to reach the shader.
   */
  readonly u: ReturnType<typeof glassUniforms>;
  /** How wet the glass is, from 0 to 1. */
  private density = 0;
  /** Of the wipers, out and back; the fraction is where they are. */
  private cycles = 0;
  /**
   * Seconds since the last sweep ended. It starts high, as if the wipers had long been still.
   */
  private parked = 30;
  /**
   * What is left of the rest between two sweeps, in seconds. At 0 the first frame that wants the
   * wipers starts them.
   */
  private pause = 0;
  private wiping = false;

  constructor(layout: CabinFrame) {
    const { quad, halfWidth, height } = glassQuad(layout);
    this.u = glassUniforms(halfWidth, height);
    this.mat = new ShaderMaterial({
      name: 'interior:chuva-vidro',
      uniforms: this.u,
      vertexShader: RAIN_VERTEX,
      fragmentShader: RAIN_FRAGMENT,
      transparent: true,
      depthWrite: false,
      fog: false,
    });
    this.mesh = new Mesh(quad, this.mat);
    this.mesh.name = this.mat.name;
    this.mesh.position.y = layout.dy;
    this.mesh.renderOrder = 3;
    this.mesh.frustumCulled = false;
    this.mesh.visible = false;
  }

  update(dt: number, rain: number, speed: number, reduceMotion: boolean): void {
    // The glass counts as fully wet from a rain of about 0.87.
    const wet = Math.min(1, WETNESS.perRain * rain);
    // It wets faster than it dries, so it stays wet for a while after the rain has ended.
    this.density = damp(this.density, wet, wet > this.density ? WETNESS.rises : WETNESS.dries, dt);
    // The wipers add up shares of a cycle, so a change of period in the middle of a sweep alters
    // their pace without a jump.
    let period: number = rain > CYCLE_S.heavyRain ? CYCLE_S.heavy : CYCLE_S.light;
    if (reduceMotion) period = CYCLE_S.calm;
    // Needs this frame's wetness, and must come before the uniforms are written, or they would
    // show the wipers one frame late.
    this.moveWipers(dt, period, rain);

    const { u } = this;
    u.uDensity.value = this.density;
    u.uSpeed.value = reduceMotion ? 0 : Math.min(1, speed / FULL_SPEED);
    // A running sum, not time multiplied by speed: otherwise braking would pull the drops back
    // down the glass.
    u.uTime.value += dt * u.uSpeed.value;
    u.uCycles.value = this.cycles;
    u.uPeriod.value = period;
    u.uParked.value = this.wiping ? 0 : this.parked;
    u.uWiping.value = this.wiping ? 1 : 0;
    // Eases out and back within one cycle: 0.06 at a fraction of 0, 1.13 at a quarter, 2.2 at a
    // half, and 0.06 again at the whole.
    u.uAng.value = lerp(WIPERS.restAngle, WIPERS.fullAngle, 0.5 - 0.5 * Math.cos(2 * Math.PI * this.cycles));
    // Falls from 4 without rain to 1.2 at a rain of 1 or more; half rain gives 2.6.
    u.uFill.value = 1.2 + 2.8 * (1 - Math.min(1, rain));
    // A sweep that is under way keeps the quad visible even when the glass is already dry.
    this.mesh.visible = this.wiping || this.density > WETNESS.shownFrom;
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mat.dispose();
  }

  /** The wipers always come back to rest before they stop. */
  private moveWipers(dt: number, period: number, rain: number): void {
    // Wet glass alone is reason enough, so the wipers go on for a while after the rain.
    const wanted = rain > WIPERS.startAtRain || this.density > WIPERS.startAtWetness;
    if (!this.wiping) {
      this.parked += dt;
      // Runs down even while no wiping is wanted, so after a long dry spell new rain starts the
      // wipers at once.
      this.pause -= dt;
      this.wiping = wanted && this.pause <= 0;
      return;
    }
    // The end of the current cycle, taken before the step: from 3.4 it is 4, and from exactly 3 it
    // is also 4. Taken afterwards, the end would move on with the wipers and never be reached.
    const done = Math.floor(this.cycles) + 1;
    this.cycles += dt / period;
    const pause = rain > WIPERS.nonStopRain ? 0 : WIPERS.pauseS;
    // Between sweeps without a pause the overshoot is kept, so the rhythm stays even.
    if (this.cycles < done || (wanted && pause === 0)) return;
    // Drops the overshoot: at a whole number the angle is exactly the rest angle.
    this.cycles = done;
    this.wiping = false;
    this.parked = 0;
    this.pause = pause;
  }
}
