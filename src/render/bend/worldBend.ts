/**
 * The world is modelled straight, and curves and crests are added on the GPU from samples of the route ahead.
 * This module owns those samples, the other uniforms that all materials share, and the CPU twin of the displacement.
 */
import { type IUniform, type Material, MathUtils, Vector2, type Vector3, Vector4 } from 'three';

/** Shared with the shader text, so that the two displacements cannot drift apart. */
export const BEND = {
  samples: 16,
  spacingM: 30,
  subSteps: 3,
  /** Keeps the last spline segment inside the samples. */
  lastCoordinate: 14.999,
  /** Widening reaches no farther from the road centre than this. */
  widenReachM: 60,
  /** The bend fades out over this range, which leaves skyline, dome and moon where they are. */
  fadeFromM: 470,
  fadeToM: 560,
  fadeSideWeight: 1.35,
} as const;

export const WIDEN_MAX = 1.6;

/** How the world is bent. Every material is bound to these same objects, so one write reaches all shaders. */
export const BEND_UNIFORMS = {
  /** Sideways offset of the road centre at 0, 30, 60 … 450 m ahead. */
  uBendX: { value: new Float32Array(BEND.samples) },
  /** Height over the player's grade line at the same distances. */
  uBendY: { value: new Float32Array(BEND.samples) },
  /** Metres ahead where the split begins and ends, ramp length, half-separation (0: no fork). */
  uFork: { value: new Vector4(1e6, 2e6, 1, 0) },
  /** The player's side while inside the fork (else 0), and 1 / half-width of the median band. */
  uForkRef: { value: new Vector2(0, 1) },
  /** The player car's x and its side (0 when unset). */
  uForkCar: { value: new Vector2(0, 0) },
  /** Rise per metre at the player's position. */
  uGrade: { value: 0 },
};

/** Extra squared roughness under the moon light, which broadens its highlight; 0 outside the game scene. */
export const uMoonA: IUniform<number> = { value: 0 };

/** A property of the route by distance along it. */
export type RouteLookup = (distance: number) => number;

export interface BendOffset {
  x: number;
  y: number;
}

/** Integrates the route's curvature twice, from the player at `distance` to the last sample. */
export function sampleBend(
  curvatureAt: RouteLookup,
  hillAt: RouteLookup,
  distance: number,
  gradeAt: RouteLookup | null = null,
): void {
  const samplesX = BEND_UNIFORMS.uBendX.value;
  const samplesY = BEND_UNIFORMS.uBendY.value;
  const stepM = BEND.spacingM / BEND.subSteps;
  const gradeHere = gradeAt ? gradeAt(distance) : 0;
  BEND_UNIFORMS.uGrade.value = gradeHere;
  samplesX[0] = 0;
  samplesY[0] = 0;
  let x = 0;
  let y = 0;
  let slopeX = 0;
  let slopeY = 0;
  for (let sample = 1; sample < BEND.samples; sample++) {
    for (let step = 0; step < BEND.subSteps; step++) {
      const at = distance + BEND.spacingM * (sample - 1) + stepM * (step + 0.5);
      slopeX += curvatureAt(at) * stepM;
      slopeY += hillAt(at) * stepM;
      x += slopeX * stepM;
      y += slopeY * stepM;
      if (gradeAt) y += (gradeAt(at) - gradeHere) * stepM;
    }
    samplesX[sample] = x;
    samplesY[sample] = y;
  }
}

/** The uniform Catmull-Rom spline through the samples; at the ends a sample stands in for its missing neighbour. */
function splineAt(samples: Float32Array, coordinate: number): number {
  const i = Math.floor(coordinate);
  const f = coordinate - i;
  const p0 = samples[Math.max(i - 1, 0)];
  const p1 = samples[i];
  const p2 = samples[i + 1];
  const p3 = samples[Math.min(i + 2, BEND.samples - 1)];
  return p1 + 0.5 * f * (p2 - p0 + f * (2 * p0 - 5 * p1 + 4 * p2 - p3 + f * (3 * (p1 - p2) + p3 - p0)));
}

/** How much wider the road must be drawn where it runs across the frame, to keep its true width. */
function wideningAt(samples: Float32Array, coordinate: number): number {
  const between = MathUtils.clamp(coordinate - 0.5, 0, BEND.samples - 2);
  const j = Math.min(Math.floor(between), BEND.samples - 3);
  const slope =
    MathUtils.lerp(samples[j + 1] - samples[j], samples[j + 2] - samples[j + 1], between - j) / BEND.spacingM;
  return Math.min(Math.sqrt(1 + slope * slope), WIDEN_MAX) - 1;
}

function forkShiftAt(x: number, z: number): number {
  const fork = BEND_UNIFORMS.uFork.value;
  if (fork.w <= 0) return 0;
  const reference = BEND_UNIFORMS.uForkRef.value;
  const aheadM = Math.max(-z, 0);
  const opened = MathUtils.smoothstep(aheadM, fork.x, fork.x + fork.z);
  const closed = MathUtils.smoothstep(aheadM, fork.y - fork.z, fork.y);
  return (MathUtils.clamp(x * reference.y, -1, 1) - reference.x) * fork.w * opened * (1 - closed);
}

/** Writes into `out` what the shader adds to the flat point (x, z), for cameras, culling and look-at points. */
export function bendOffset<Out extends BendOffset>(x: number, z: number, out: Out): Out {
  const { uBendX, uBendY, uGrade } = BEND_UNIFORMS;
  const coordinate = MathUtils.clamp(-z / BEND.spacingM, 0, BEND.lastCoordinate);
  const reachM = Math.max(Math.abs(x) * BEND.fadeSideWeight, -z);
  const keep = 1 - MathUtils.smoothstep(reachM, BEND.fadeFromM, BEND.fadeToM);
  const widening = MathUtils.clamp(x, -BEND.widenReachM, BEND.widenReachM) * wideningAt(uBendX.value, coordinate);
  out.x = (widening + splineAt(uBendX.value, coordinate) + forkShiftAt(x, z)) * keep;
  out.y = (splineAt(uBendY.value, coordinate) - uGrade.value * z) * keep;
  return out;
}

const bend: BendOffset = { x: 0, y: 0 };

/** Moves a camera, or what it looks at, from the straight road on which it was laid out onto the bent one. */
export function bendWithRoad(point: Vector3): void {
  bendOffset(point.x, point.z, bend);
  point.x += bend.x;
  point.y += bend.y;
}

export function bendOffsetOf(x: number, z: number): BendOffset {
  return bendOffset(x, z, { x: 0, y: 0 });
}

/** Takes curves, crests and forks out of the picture, until the road is sampled again. */
export function flattenWorld(): void {
  const { uBendX, uBendY, uFork, uGrade } = BEND_UNIFORMS;
  uBendX.value.fill(0);
  uBendY.value.fill(0);
  uFork.value.w = 0;
  uGrade.value = 0;
}

/** Draws something that is not the road. The uniforms are global, so every other scene would bend with it. */
export function withFlatWorld<Result>(draw: () => Result): Result {
  const { uBendX, uBendY, uFork, uGrade } = BEND_UNIFORMS;
  const saved = { x: uBendX.value.slice(), y: uBendY.value.slice(), half: uFork.value.w, grade: uGrade.value };
  flattenWorld();
  try {
    return draw();
  } finally {
    uBendX.value.set(saved.x);
    uBendY.value.set(saved.y);
    uFork.value.w = saved.half;
    uGrade.value = saved.grade;
  }
}

const fogFactors = new WeakMap<Material, number>();
const fogUniforms = new WeakMap<Material, Readonly<IUniform<number>>>();

/** Multiplies the fog density for one material; null gives it the scene's fog again. Needs no recompile. */
export function setFogFactor(material: Material, factor: number | null): void {
  if (factor === null) fogFactors.delete(material);
  else fogFactors.set(material, factor);
}

export function fogFactorOf(material: Material): number | null {
  return fogFactors.get(material) ?? null;
}

/** The material's `uFogKN`: a live view of its fog factor. */
export function fogUniformOf(material: Material): Readonly<IUniform<number>> {
  let uniform = fogUniforms.get(material);
  if (!uniform) {
    uniform = {
      get value() {
        return fogFactors.get(material) ?? 1;
      },
    };
    fogUniforms.set(material, uniform);
  }
  return uniform;
}
