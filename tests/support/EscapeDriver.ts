// A good human on the run from the police, who knows what the game's own guide tells: a pursuit ends when the police lose
// sight of the car, or give up. Where the road is long enough for it, it waits for that; else it tries to get away.
import { POLICE_TUNING } from '@/track/tuning';
import { slowSpeed } from '@/traffic/police/PoliceManager';
import { CareerDriver } from './CareerDriver';

const CRUISER = { temptsFromM: 250, reachM: 0.6, worthM: 150, runUpM: 130 } as const;
/** Metres for each second that it holds out, and the seconds that backup adds. */
const HOLD_OUT = { perSecondM: 19, usualS: (POLICE_TUNING.pursuitMin + POLICE_TUNING.pursuitMax) / 2 } as const;
/** It drives slowly until the bust meter stands here, and then faster until it is empty. */
const METER = { full: 0.38, empty: 0.05, speedOver: 1 } as const;
/** Where a cruiser is about to count as beside the car. */
const BESIDE = { aheadM: 7, behindM: 15, across: 4.5 } as const;

export class EscapeDriver extends CareerDriver {
  private isHurried = false;

  protected override mayBoost(): boolean {
    return this.wantsBoost() && super.mayBoost();
  }

  /** A cruiser that is passed too far aside stays calm. */
  protected override appealOf(x: number): number {
    const { cruiser } = this.game.police;
    if (!cruiser || cruiser.z > 0 || cruiser.z < -CRUISER.temptsFromM) return 0;
    const { triggerDistance, radarDistance, radarSpeed } = POLICE_TUNING;
    const reach = this.game.player.speed > radarSpeed + 2 ? radarDistance : triggerDistance;
    return Math.abs(cruiser.x - x) < reach - CRUISER.reachM ? CRUISER.worthM : 0;
  }

  protected override mayRoll(): boolean {
    const { police, player, tick } = this.game;
    if (police.status !== 'pursuit' || !this.canHoldOut(police.remaining)) return true;
    if (police.bust > METER.full) this.isHurried = true;
    else if (police.bust < METER.empty) this.isHurried = false;
    const isBoxedIn = police.units.some(
      ({ car }) => car.z > -BESIDE.aheadM && car.z < BESIDE.behindM && Math.abs(car.x - player.x) < BESIDE.across,
    );
    return isBoxedIn && this.isHurried && player.speed < slowSpeed(tick.cruise) + METER.speedOver;
  }

  private wantsBoost(): boolean {
    const { status, cruiser, remaining } = this.game.police;
    if (status === 'pursuit') return !this.canHoldOut(remaining);
    return cruiser !== null && (cruiser.z > -CRUISER.runUpM || this.canHoldOut(HOLD_OUT.usualS));
  }

  private canHoldOut(seconds: number): boolean {
    const { police, run } = this.game;
    const withBackup = seconds + (police.backupCalled ? 0 : POLICE_TUNING.backupExtraTime);
    return this.fase.meta - run.distance > HOLD_OUT.perSecondM * withBackup;
  }
}
