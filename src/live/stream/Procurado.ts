/** The rules of a run in which the police want the streamer: three lives, and a meter that fills while a unit is close. */
import { clamp } from '@/base/maths';

const LIVES = 3;
/** Within so many metres a unit has the player in its hands; seconds until the arrest, and until the meter is empty. */
const METER = { nearM: 6, fillS: 12, drainS: 8 } as const;

export class Procurado {
  /** Seconds without crashes after a lost life. */
  readonly graceS = 3;
  /** What it makes of the police: their wait for a patrol, their number, and m/s on their top speed. */
  readonly tune = { spawnMul: 0.6, unitsCap: 3, liveBoost: 2 } as const;
  lives = LIVES;
  /** From 0 to 1, where the player is arrested. */
  meter = 0;
  /** How near the arrest is, by whichever way. The run writes it, for the HUD. */
  danger = 0;

  /** A crash. Nothing else costs a life. */
  hit(): 'lost' | 'out' {
    this.lives--;
    return this.lives > 0 ? 'lost' : 'out';
  }

  /** Each step of a running race. `nearestM` is infinite without a pursuit. */
  frame(dt: number, nearestM: number): 'free' | 'arrest' {
    const change = nearestM < METER.nearM ? dt / METER.fillS : -dt / METER.drainS;
    this.meter = clamp(this.meter + change, 0, 1);
    return this.meter < 1 ? 'free' : 'arrest';
  }
}
