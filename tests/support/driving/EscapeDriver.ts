// A good human on the run from the police, who knows what the game's own guide tells: a pursuit ends when the police
// give up or lose sight of the car. Where the road is long enough for it, it keeps them company until they give up;
// else it runs, as soon as traffic holds them up.
import { POLICE_TUNING } from '@/track/tuning';
import { slowSpeed } from '@/traffic/police/PoliceManager';
import { CareerDriver } from './CareerDriver';

const CRUISER = { temptsFromM: 250, marginM: 0.6, worthM: 150, savesNitroFromM: 140 } as const;
/** Metres that it needs for each second of holding out, and how many seconds a pursuit usually takes. */
const HOLD_OUT = { perSecondM: 16, usualS: (POLICE_TUNING.pursuitMin + POLICE_TUNING.pursuitMax) / 2 } as const;
/** With the police beside it, it crawls until the bust meter stands here, and then drives until the meter is empty. */
const METER = { crawlsTo: 0.6, drivesTo: 0.02, speedOver: 3, boostUnder: 1 } as const;
const BESIDE = { aheadM: 7, behindM: 15, across: 4.6 } as const;
/** A sprint begins with a good bottle and police that fall back, and lasts while it gains. */
const SPRINT = { boost: 0.7, afterS: 6, gain: 8, fromZ: 3, lostZ: 80, caughtZ: 35 } as const;
/** A bottle this full would waste the next graze. */
const SPILLS = { above: 0.98, until: 0.8 } as const;

export class EscapeDriver extends CareerDriver {
  private isHurried = false;
  private isSprinting = false;

  protected override mayBoost(): boolean {
    return this.wantsBoost() && super.mayBoost();
  }

  /** A cruiser that is passed too far aside stays calm. */
  protected override appealOf(x: number): number {
    const { cruiser } = this.game.police;
    if (!cruiser || cruiser.z > 0 || cruiser.z < -CRUISER.temptsFromM) return 0;
    const { triggerDistance, radarDistance, radarSpeed } = POLICE_TUNING;
    const reach = this.game.player.speed > radarSpeed ? radarDistance : triggerDistance;
    return Math.abs(cruiser.x - x) < reach - CRUISER.marginM ? CRUISER.worthM : 0;
  }

  protected override mayRoll(): boolean {
    const { police, player, tick } = this.game;
    if (police.status !== 'pursuit' || !this.canHoldOut(police.remaining)) return true;
    if (!this.isBoxedIn() || police.bust < METER.drivesTo) this.isHurried = false;
    else if (police.bust > METER.crawlsTo) this.isHurried = true;
    return this.isHurried && player.speed < slowSpeed(tick.cruise) + METER.speedOver;
  }

  private wantsBoost(): boolean {
    const { police, player, tick } = this.game;
    if (police.status === 'pursuit') {
      if (!this.canHoldOut(police.remaining)) return this.sprints() || this.spills();
      return this.isHurried && player.speed < slowSpeed(tick.cruise) - METER.boostUnder;
    }
    this.isSprinting = false;
    if (!police.cruiser) return false;
    return this.canHoldOut(HOLD_OUT.usualS) || (police.cruiser.z < -CRUISER.savesNitroFromM && this.spills());
  }

  private canHoldOut(seconds: number): boolean {
    const { police, run } = this.game;
    const withBackup = seconds + (police.backupCalled ? 0 : POLICE_TUNING.backupExtraTime);
    return this.fase.meta - run.distance > HOLD_OUT.perSecondM * withBackup;
  }

  private isBoxedIn(): boolean {
    const { police, player } = this.game;
    return police.units.some(
      ({ car }) => car.z > -BESIDE.aheadM && car.z < BESIDE.behindM && Math.abs(car.x - player.x) < BESIDE.across,
    );
  }

  private sprints(): boolean {
    const { police, player } = this.game;
    const nearest = Math.min(...police.units.map(({ car }) => car.z));
    const gain = player.speed - Math.max(...police.units.map(({ car }) => car.speed));
    if (nearest > SPRINT.lostZ) this.isSprinting = true;
    else if (this.isSprinting) this.isSprinting = nearest > SPRINT.caughtZ || gain > 0;
    else {
      const isReady = player.boost > SPRINT.boost && police.units.every(({ age }) => age > SPRINT.afterS);
      this.isSprinting = isReady && nearest > SPRINT.fromZ && gain > SPRINT.gain;
    }
    return this.isSprinting;
  }

  private spills(): boolean {
    const { boost, boosting } = this.game.player;
    return boost > (boosting ? SPILLS.until : SPILLS.above);
  }
}
