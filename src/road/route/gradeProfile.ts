/** The altitude of the road through a descent, a deep tunnel or a bridge: a monotone cubic through its pieces' grades. */
import { smoothstep } from '@/base/maths';
import { lastAtOrBefore } from '@/road/hazards/bumpRide';
import type { BiomeId, GradeProfile } from '@/track/routeModel';
import { BIOMES } from './biomeTable';
import type { RouteGenerator } from './RouteGenerator';

const MIST = { fadeM: 300, thinsBy: 0.8, minDropM: 1 } as const;

/** Files the profile of the insert that lies between two distances. */
export function b3Block(route: RouteGenerator, id: BiomeId, start: number, end: number): void {
  // The knots of the curve: `t` holds distances and `h` altitudes relative to the start. The loop
  // takes segments in list order, so `t` rises only if they are sorted.
  const t = [start];
  const h = [0];
  for (const seg of route.segments) {
    if (seg.start < start || seg.start >= end || !seg.piece) continue;
    const { grade = 0, close } = BIOMES[id].pieces[seg.piece];
    h.push(close ? 0 : h[h.length - 1] + grade * (seg.end - seg.start));
    t.push(seg.end);
  }
  const secant = (k: number) => (h[k + 1] - h[k]) / (t[k + 1] - t[k]);
  // The tangent is 0 at both ends, so the road starts and ends level.
  const m = t.map((_, k) => (k === 0 || k === t.length - 1 ? 0 : tangentBetween(secant(k - 1), secant(k))));
  route.b3Blocks.push({ id, a: start, b: end, t, h, m });
  route.b3Blocks.sort((first, second) => first.a - second.a);
}

/** The harmonic mean, which never lets the curve overshoot a knot. */
function tangentBetween(before: number, after: number): number {
  // Zero where the slope changes sign or is flat, which also avoids a division by 0. Grades of
  // -0.09 and -0.075 give about -0.082.
  return before * after <= 0 ? 0 : (2 * before * after) / (before + after);
}

export function b3At(profiles: readonly GradeProfile[], d: number, margin: number): GradeProfile | null {
  for (const profile of profiles) if (d >= profile.a - margin && d < profile.b + margin) return profile;
  return null;
}

export function altAt(profiles: readonly GradeProfile[], d: number): number {
  for (const profile of profiles) if (d >= profile.a && d <= profile.b) return profileHeight(profile, d);
  return 0;
}

export function gradeAt(profiles: readonly GradeProfile[], d: number): number {
  const profile = b3At(profiles, d, 0);
  return profile ? profileSlope(profile, d) : 0;
}

export function mistAt(profiles: readonly GradeProfile[], d: number): number {
  const profile = b3At(profiles, d, MIST.fadeM);
  return profile?.id === 'descida' ? downhillMist(profile, d) : 0;
}

function profileHeight({ a, b, t, h, m }: GradeProfile, d: number): number {
  // `mistAt` also asks up to 300 m outside the profile, where the end altitudes hold.
  if (d <= a) return h[0];
  if (d >= b) return h[h.length - 1];
  const k = lastAtOrBefore(t, d);
  const length = t[k + 1] - t[k];
  const x = (d - t[k]) / length;
  return h[k] + (h[k + 1] - h[k]) * x * x * (3 - 2 * x) + length * x * (x - 1) * ((x - 1) * m[k] + x * m[k + 1]);
}

function profileSlope({ t, h, m }: GradeProfile, d: number): number {
  // Needs `d` below the last knot, as there is no `t[k + 1]` after it. `gradeAt` sees to this,
  // since `b3At` with a margin of 0 leaves out the end itself.
  const k = lastAtOrBefore(t, d);
  const length = t[k + 1] - t[k];
  const x = (d - t[k]) / length;
  return (6 * x * (1 - x) * (h[k + 1] - h[k])) / length + (3 * x - 1) * (x - 1) * m[k] + x * (3 * x - 2) * m[k + 1];
}

/** Thickest at the top of a descent; it thins as the road drops. */
function downhillMist(profile: GradeProfile, d: number): number {
  const [top] = profile.h;
  let lowest = top;
  for (const height of profile.h) lowest = Math.min(lowest, height);
  // A drop of 1 m or less counts as none, which keeps the division away from 0.
  const fallen = top - lowest > MIST.minDropM ? (top - profileHeight(profile, d)) / (top - lowest) : 0;
  // Full between the ends and fading over 300 m outside them: 150 m before the start it is 0.5.
  const fade = smoothstep(-MIST.fadeM, 0, Math.min(d - profile.a, profile.b - d));
  // At the lowest point 1 - 0.8 = 0.2 of the mist is left.
  return fade * (1 - MIST.thinsBy * fallen);
}
