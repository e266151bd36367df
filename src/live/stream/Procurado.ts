/** The rules of a run in which the police want the streamer: three lives, and a meter that fills while a unit is close. */
import { clamp } from '@/base/maths';
import type { StreamProc } from './StreamerMode';

const LIVES = 3;
/** Within so many metres a unit has the player in its hands; seconds until the arrest, and until the meter is empty. */
const METER = { nearM: 6, fillS: 12, drainS: 8 } as const;

export class Procurado implements StreamProc {
  readonly graceS = 3;
  readonly tune = { spawnMul: 0.6, unitsCap: 3, liveBoost: 2 } as const;
  lives = LIVES;
  meter = 0;
  danger = 0;

  hit(): 'lost' | 'out' {
    this.lives--;
    return this.lives > 0 ? 'lost' : 'out';
  }

  frame(dt: number, nearestM: number): 'free' | 'arrest' {
    const change = nearestM < METER.nearM ? dt / METER.fillS : -dt / METER.drainS;
    this.meter = clamp(this.meter + change, 0, 1);
    return this.meter < 1 ? 'free' : 'arrest';
  }
}
