/*
 * Races the ghost beside a player who leans over, and checks that its distance grows on every
 * frame.
 */
import { expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import { GhostDriver } from './GhostDriver';

const STEP_S = 1 / 60;

test('a player beside it who leans into its lane does not throw the ghost back', () => {
  const ghost = new GhostDriver();
  ghost.appear(4.6);
  ghost.lane = 3;
  const player = { x: laneX(2), d: 100, speed: 46, cruise: 46 };
  ghost.start(player);
  // Two metres ahead counts as beside, so the lane is blocked and keepOff has no gap to correct.
  player.d += 2;
  for (let time = 0; time < 2; time += STEP_S) {
    player.d += player.speed * STEP_S;
    player.x = laneX(2) + Math.min(1.2, time);
    const before = ghost.d;
    ghost.race(STEP_S, player, [], time, time);
    expect(ghost.d).toBeGreaterThan(before);
  }
});
