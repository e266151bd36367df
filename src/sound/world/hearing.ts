/** How another car is heard from the player's seat: fainter with distance, to one side, and shifted by its approach. */
import { clamp, lerp } from '@/base/maths';

const FALL_OFF = { halfAtM: 11, power: 1.6 } as const;
const PAN = { nearM: 5, widest: 0.9 } as const;
const DOPPLER = { soundSpeed: 343, fastest: 90, lowest: 0.75, highest: 1.35, followRate: 6 } as const;

/** What a voice remembers of the car that it plays. */
export interface Approach {
  lastDist: number;
  /** Factor on every pitch. */
  doppler: number;
}

export function distanceLevel(distanceM: number): number {
  return 1 / (1 + (distanceM / FALL_OFF.halfAtM) ** FALL_OFF.power);
}

/** `x` across the road and `z` along it, from the player. */
export function panOf(x: number, z: number): number {
  return clamp(x / (Math.abs(z) + PAN.nearM), -PAN.widest, PAN.widest);
}

export function followDoppler(approach: Approach, distanceM: number, dt: number): void {
  const { soundSpeed, fastest, lowest, highest, followRate } = DOPPLER;
  const closing = dt > 0 ? clamp((approach.lastDist - distanceM) / dt, -fastest, fastest) : 0;
  const shift = clamp(soundSpeed / (soundSpeed - closing), lowest, highest);
  approach.lastDist = distanceM;
  approach.doppler = lerp(approach.doppler, shift, Math.min(1, followRate * dt));
}

/** Picks the few nearest of many cars anew every frame, without allocating. */
export class NearestCars<Car> {
  count = 0;
  /** Nearest first. Only the first `count` are valid. */
  readonly cars: Car[] = [];
  readonly distances: Float64Array;

  constructor(private readonly most: number) {
    this.distances = new Float64Array(most);
  }

  /** Of two cars equally far, the one offered first ranks first. */
  offer(car: Car, distanceM: number): void {
    let rank = this.count;
    while (rank > 0 && distanceM < this.distances[rank - 1]) rank--;
    if (rank >= this.most) return;
    this.count = Math.min(this.most, this.count + 1);
    for (let i = this.count - 1; i > rank; i--) {
      this.cars[i] = this.cars[i - 1];
      this.distances[i] = this.distances[i - 1];
    }
    this.cars[rank] = car;
    this.distances[rank] = distanceM;
  }
}

/** The voice that plays the car with this key, or with null a free one. */
export function voiceWithKey<Voice extends { key: string | null }>(
  voices: readonly Voice[],
  key: string | null,
): Voice | null {
  for (let i = 0; i < voices.length; i++) {
    if (voices[i].key === key) return voices[i];
  }
  return null;
}

/** Frees every voice whose car is no longer among the nearest. */
export function freeVoices(voices: readonly { key: string | null }[], near: NearestCars<{ key: string }>): void {
  for (let i = 0; i < voices.length; i++) {
    let kept = false;
    for (let rank = 0; rank < near.count; rank++) kept ||= near.cars[rank].key === voices[i].key;
    if (!kept) voices[i].key = null;
  }
}
