/** The small numeric functions that the whole game shares: clamping, easing toward a target, picking at random. */

const KMH_PER_MS = 3.6;

/** Keeps a value within `lo`..`hi`. NaN passes through unchanged. */
export function clamp(value: number, lo: number, hi: number): number {
  return value < lo ? lo : Math.min(value, hi);
}

/** Blends from `a` to `b`; `t` is not clamped. */
export function lerp(a: number, b: number, t: number): number {
  return a + (b - a) * t;
}

/** Moves `a` exponentially toward `b`, by the same amount whatever the frame rate. */
export function damp(a: number, b: number, rate: number, dt: number): number {
  return lerp(a, b, 1 - Math.exp(-rate * dt));
}

/** Moves `a` toward `b` by at most `step`, landing exactly on it. */
export function approach(a: number, b: number, step: number): number {
  return Math.abs(b - a) <= step ? b : a + Math.sign(b - a) * step;
}

/** 0 at `edge0`, 1 at `edge1`, with flat ends. */
export function smoothstep(edge0: number, edge1: number, x: number): number {
  const t = clamp((x - edge0) / (edge1 - edge0), 0, 1);
  return t * t * (3 - 2 * t);
}

export function roundTo(value: number, digits: number): number {
  return Math.round(value * 10 ** digits) / 10 ** digits;
}

/** The first element of an ascending list that is greater than `x`. */
export function firstAbove(ascending: readonly number[], x: number): number | undefined {
  for (let i = 0; i < ascending.length; i++) {
    if (ascending[i] > x) return ascending[i];
  }
  return undefined;
}

/** A number in [a, b) from the global random source, so it follows `withRandom`. */
export function randRange(a: number, b: number): number {
  return a + Math.random() * (b - a);
}

/** One element, drawn from the global random source. Like indexing, an empty list gives `undefined`. */
export function randPick<T>(list: readonly T[]): T {
  return list[Math.floor(Math.random() * list.length)];
}

/** Shuffles in place from the global random source and answers the same list. */
export function shuffle<T>(list: T[]): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(Math.random() * (i + 1));
    const held = list[i];
    list[i] = list[j];
    list[j] = held;
  }
  return list;
}

export function msToKmh(metresPerSecond: number): number {
  return metresPerSecond * KMH_PER_MS;
}

export function kmhToMs(kmh: number): number {
  return kmh / KMH_PER_MS;
}

/** "999 m" or "1,23 km". Always cut, never rounded up: the counter must not show a distance before it is driven. */
export function distText(metres: number): string {
  if (metres < 1000) return `${Math.floor(metres)} m`;
  return `${(Math.floor(metres / 10) / 100).toFixed(2).replace('.', ',')} km`;
}

/** "07" */
export function twoDigits(count: number): string {
  return String(count).padStart(2, '0');
}

/** "1:05"; a time of an hour and more stays in minutes. */
export function clockText(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}
