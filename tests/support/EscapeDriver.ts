import { POLICE_TUNING } from '@/track/tuning';
import { CareerDriver } from './CareerDriver';

export class EscapeDriver extends CareerDriver {
  static style = 'E';
  private sprints = false;

  protected override mayBoost(): boolean {
    return this.wantsBoost() && super.mayBoost();
  }

  private wantsBoost(): boolean {
    const { status, cruiser, units } = this.game.police;
    const { boost, boosting, speed } = this.game.player;
    if (status === 'cruising' && cruiser) {
      if (EscapeDriver.style === 'F') return cruiser.z > -130;
      return cruiser.z < -140 && boost > (boosting ? 0.8 : 0.97);
    }
    if (status !== 'pursuit') return false;
    if (EscapeDriver.style === 'F') return true;
    const z = Math.min(...units.map(({ car }) => car.z));
    const gain = Math.min(...units.map(({ car }) => speed - car.speed));
    const age = Math.min(...units.map((unit) => unit.age));
    if (this.sprints) this.sprints = z > 35 || gain > 0;
    else this.sprints = age > 6 && z > 3 && (gain > 12 || z > 60);
    return this.sprints || boost > (boosting ? 0.85 : 0.98);
  }

  protected override appealOf(x: number): number {
    const { status, cruiser } = this.game.police;
    const isPrey = status === 'cruising' && cruiser !== null && cruiser.z > -250 && cruiser.z < 0;
    if (!isPrey) return 0;
    const reach = this.game.player.speed > 52 ? POLICE_TUNING.radarDistance : POLICE_TUNING.triggerDistance;
    return Math.abs(cruiser.x - x) < reach - 0.6 ? 150 : 0;
  }
}
