// chase=1: the run starts again in the chase mode. chase=heat: after a first crash. chase=caught: after the second.
// chase=summary: the screen after that.
import { chaseHit } from '@/core/race/police/chaseMode';
import { spawnAt } from '@/traffic/trafficSpawning';
import type { Drive } from '../Drive';
import { enterRace, type Setup } from '../race';

const SETTLES_S = 4;
const SUMMARY_S = 5;

function hitACar({ game }: Drive): void {
  chaseHit(game, spawnAt(game.traffic, 'sedan', game.player.x + 2.5, -4, 20));
}

export default (async (drive, params) => {
  const moment = params.text('chase', '1');
  drive.game.runMode = 'chase';
  await enterRace(drive, params);
  if (moment === '1') return;
  await drive.advance(SETTLES_S);
  hitACar(drive);
  if (moment === 'heat') return;
  await drive.advance(SETTLES_S);
  hitACar(drive);
  if (moment === 'summary') await drive.advance(SUMMARY_S);
}) satisfies Setup;
