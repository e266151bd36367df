// Drives the runs of `perfBenchHost` through the player's own steering: it keeps to a lane, and changes it when a car
// is in the way.
import { dodgeLane, steerToward } from '@/coach/coachAssist';
import type { Game } from '@/core/Game';
import { laneX } from '@/track/tuning';

export class BenchBot {
  private lane: number | null = null;

  /** Before each frame. */
  steer({ treino, player, traffic, input }: Game): void {
    if (treino.perfBot) {
      this.lane = dodgeLane({ px: player.x, cars: traffic.cars }, this.lane);
      input.analog = steerToward(player.x, laneX(this.lane));
    } else if (this.lane !== null) {
      this.lane = null;
      input.analog = 0;
    }
  }
}
