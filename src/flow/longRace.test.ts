import { expect, test } from 'vitest';
import type { Game } from '@/core/Game';
import { changeState } from '@/core/stateChange';
import { resetCar } from '@/player/carPhysics';
import { laneX, NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { dodge, testDriver } from '../../tests/support/driving/highway';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { startMode } from './run/runStart';

const FRAMES_A_MINUTE = 3600;
/** On the middle of a lane nobody is grazed, so the driver wanders across it as a player does. */
const WANDER = { metres: 1, radPerSecond: 0.3 } as const;

const headless = useHeadlessGame();
/** Picks the lane; the real car then has to get there. */
const scout = testDriver();
const keysDown = new Set<string>();

function holdKey(code: string, down: boolean): void {
  if (down === keysDown.has(code)) return;
  keysDown[down ? 'add' : 'delete'](code);
  dispatchEvent(new KeyboardEvent(down ? 'keydown' : 'keyup', { code }));
}

function steer({ player, traffic, tick, time }: Game): void {
  Object.assign(scout, { x: player.x, speed: player.speed });
  dodge(scout, traffic.cars, tick.cruise + PLAYER_CAR_TUNING.boostExtra, 1 / 60);
  const offM = laneX(scout.lane) + WANDER.metres * Math.sin(WANDER.radPerSecond * time) - player.x;
  const brakes = scout.speed < player.speed;
  holdKey('ArrowLeft', offM < -0.4);
  holdKey('ArrowRight', offM > 0.4);
  holdKey('ArrowDown', brakes);
  holdKey('Space', !brakes && (player.boosting || player.boost > NITRO_TUNING.start));
}

/** A new run would clear the road, and hide whatever piles up on it. */
function putBackOnTheRoad(game: Game): void {
  if (game.state === 'busted') resetPolice(game.police);
  resetCar(game.player);
  game.player.speed = PLAYER_CAR_TUNING.cruiseStart;
  changeState(game, 'running');
  for (const code of [...keysDown]) holdKey(code, false);
}

test('half an hour of racing: every number stays a number, the car on the road, and no list keeps growing', async () => {
  const drive = headless();
  const { game } = drive;
  const { player, traffic, police } = game;
  startMode(game, 'classic');
  await drive.until(({ state }) => state === 'running');
  const carsKept: number[] = [];
  let strays = 0;
  let pursuits = 0;
  for (let minute = 0; minute < 30; minute++) {
    for (let frame = 0; frame < FRAMES_A_MINUTE; frame++) {
      steer(game);
      await drive.frame();
      if (game.state !== 'running') putBackOnTheRoad(game);
      else if (police.events.triggered) pursuits++;
      const sum = traffic.cars.reduce((total, car) => total + car.x + car.z + car.speed, police.bust + player.boost);
      if (!Number.isFinite(sum + player.speed) || !(Math.abs(player.x) < 12)) strays++;
    }
    carsKept.push(traffic.cars.length + [...traffic.pool.values()].flat().length);
  }

  expect(strays).toBe(0);
  expect(game.run.distance).toBeGreaterThan(40_000);
  expect(pursuits).toBeGreaterThan(3);
  expect(carsKept[29]).toBeLessThan(1.5 * carsKept[9]);
  // The route remembers the road behind, a few segments to the kilometre, and is never far ahead.
  expect(game.route.cursor - game.worldDistance).toBeLessThan(40_000);
});
