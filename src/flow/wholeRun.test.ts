/*
 * These tests drive runs in a headless game, from warm-up and countdown through pauses, crashes,
 * police and immunity to the summary. They move time with `until` and `advance`, and put cars in
 * the way with `placeCar`. `driveOff` keeps other cars off until a test sets `keepClearAt` to null
 * for a collision of its own. Looks, settings and the best distance can outlast a test, so each
 * starts from the menu, and those that change a look or a setting put it back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { readText } from '@/base/storage';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { lookFrom } from '@/cars/owned/pageLooks';
import { putUpRoadblock } from '@/core/race/police/roadblocks';
import { backOnRoad } from '@/core/run/backOnRoad';
import { soloRouteOptions } from '@/core/run/routeReset';
import { takeLook } from '@/garage/look/applyLook';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { setA11y } from '@/shell/a11y/a11yState';
import { tr } from '@/shell/text/texts';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { pause, resume } from './run/pause';
import { toMenu } from './run/returnToMenu';
import { startMode } from './run/runStart';
import { warmup } from './start/warmup';

const headless = useHeadlessGame();

const shown = (id: string): boolean => elById(id).closest('.hidden, [hidden]') === null;

/** A run on a road where the car meets only what the test puts there. */
async function driveOff() {
  const drive = headless();
  startMode(drive.game, 'classic');
  await drive.until(({ state }) => state === 'running');
  // Noted once the race is running, from where the car then is.
  drive.keepClearAt = drive.game.player.x;
  return drive;
}

beforeEach(() => {
  headless().keepClearAt = null;
  toMenu(headless().game);
});

test('the game starts although its reflections and its scene cannot be prepared', async () => {
  const { game, clock } = headless();
  // Two preparations fail, the scene's first traversal and the reflections. Each may cost one
  // warning, but `warmup` must still resolve.
  const told = vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(game.scene, 'traverse').mockImplementationOnce(() => {
    throw new Error('No memory');
  });
  game.warm.envReady = Promise.reject(new Error('No memory'));
  await clock.runUntil(warmup(game));
  expect(told).toHaveBeenCalledTimes(2);
  vi.restoreAllMocks();
});

test('a run that starts while the road is showing its samples has met them all before it begins', async () => {
  const drive = headless();
  const { world, batches, commands } = drive.game;
  world.warm.sampled = 'none';
  await drive.until(() => world.warm.samples);
  // Listed while the samples still stand, since they are gone by the time of the check. Each must
  // have a slot in the world's batches by then.
  const samples = meshesUnder(world.warm.samples ?? world.group);
  commands.startMode('classic');
  await drive.until(() => !world.warm.samples);
  expect(samples.filter((sample) => !batches.world.slots.has(sample)).length).toBe(0);
});

test('a pause holds the countdown, which then goes on from where it stood', async () => {
  const drive = headless();
  const { game } = drive;
  startMode(game, 'classic');
  await drive.until(({ run }) => run.countdown < 2);
  pause(game);
  const { countdown } = game.run;
  await drive.advance(5);
  resume(game);
  // Five seconds would have ended the countdown, had the pause not held it. It stands just below
  // 2, which the display rounds up to "2". After 1.5 s about half a second is left, and one more
  // second starts the race.
  expect([game.state, game.run.countdown, elById('countdown').textContent]).toEqual(['countdown', countdown, '2']);
  await drive.advance(1.5);
  expect([game.state, game.run.distance]).toEqual(['countdown', 0]);
  await drive.advance(1);
  expect(game.state).toBe('running');
});

test('a thumb that stays on its button drives on after a pause and after a revive', async () => {
  const { game } = await driveOff();
  const { input } = game;
  const button = elById('controls').querySelector('[data-action="right"]');
  if (!button) throw new Error('No button to steer with.');
  // The button gets a box of 80 by 80, so that a touch at 40, 40 lands in its middle.
  vi.spyOn(button, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 80, 80));
  const touch = { clientX: 40, clientY: 40, pointerId: 7, bubbles: true };
  button.dispatchEvent(new PointerEvent('pointerdown', touch));
  const steering = () => input.actions.held.has('right');

  const states = [steering()];
  pause(game);
  states.push(steering());
  resume(game);
  states.push(steering());
  game.commands.crash({ x: game.player.x + 2, z: -1 });
  states.push(steering());
  backOnRoad(game);
  states.push(steering());
  // The finger goes down once and is not lifted in between. Pause and crash let go of the
  // steering, while resuming and reviving must take it up again without a new touch.
  expect(states).toEqual([true, false, true, false, true]);
  button.dispatchEvent(new PointerEvent('pointerup', touch));
  vi.restoreAllMocks();
});

test('nitro that a tap has switched on does not burn on after a revive', async () => {
  const drive = await driveOff();
  const { game } = drive;
  setA11y('nitroToggle', true);
  // A press and a release make one tap. With the toggle on, the nitro burns on after the release,
  // which is the state that the revive has to end.
  for (const type of ['keydown', 'keyup']) dispatchEvent(new KeyboardEvent(type, { code: 'Space' }));
  await drive.until(({ player }) => player.boosting, 1);
  game.commands.crash({ x: game.player.x + 2, z: -1 });
  backOnRoad(game);
  await drive.advance(0.2);
  expect([game.state, game.player.boosting]).toEqual(['running', false]);
  setA11y('nitroToggle', false);
});

test('near misses in quick succession are a combo, and a late one starts anew', async () => {
  const drive = await driveOff();
  const { game } = drive;
  // Puts a sedan beside the car's path, waits until the count of near misses rises, and answers
  // the combo at that moment.
  const graze = async () => {
    const before = game.run.nearMisses;
    drive.placeCar('sedan', 2.5);
    await drive.until(({ run }) => run.nearMisses > before, 3);
    return game.run.combo;
  };
  const emptyRoad = async (seconds: number) => {
    const until = game.run.raceTime + seconds;
    // The condition runs again and again while the game goes on, so it also serves to act on the
    // game, here to remove all traffic before it can be grazed.
    await drive.until(({ run, traffic }) => {
      clearTraffic(traffic);
      return run.raceTime > until;
    });
  };
  await emptyRoad(5);
  expect([await graze(), await graze(), await graze()]).toEqual([1, 2, 3]);
  await emptyRoad(3);
  // Three empty seconds end the combo: the fourth near miss counts as 1 again, while the best
  // stays 3 and the total goes on to 4.
  expect([await graze(), game.run.bestCombo, game.run.nearMisses]).toEqual([1, 3, 4]);
});

test.each([
  { how: 'outlasting the police', outlasts: true, nitro: 0.6, title: 'race.cop.escaped' },
  { how: 'shaking them off', outlasts: false, nitro: 0.35, title: 'race.cop.lost' },
] as const)('$how pays $nitro of a bottle', async ({ outlasts, nitro, title }) => {
  const drive = await driveOff();
  const { game } = drive;
  drive.placeCar('police', 3.6);
  await drive.until(({ police }) => police.status === 'pursuit', 10);
  await drive.until(({ police, player, run }) => {
    // Asked before the boost is emptied, or the reward would be wiped out too. With the bottle
    // emptied on each pass until then, what it holds at the end is the reward.
    if (run.escapes > 0) return true;
    player.boost = 0;
    if (outlasts) police.pursuitTime = police.pursuitLength;
    // Moved out of sight, and not passed, which would pay as well.
    else for (const { car } of police.units) Object.assign(car, { z: Math.max(car.z, 150), alongside: false });
    return false;
  }, 30);
  // One decimal place allows a difference of less than 0.05, enough to tell 0.6 from 0.35.
  expect(game.player.boost).toBeCloseTo(nitro, 1);
  expect(elById('hud').textContent).toContain(tr(title));
});

test('the phantom saves its one pass while nothing can hurt the car', async () => {
  takeLook(headless().game, lookFrom({ model: 'fantasma' }));
  const drive = await driveOff();
  const { game } = drive;
  drive.keepClearAt = null;
  const driveThroughACar = async (immuneS: number) => {
    game.run.ghost = immuneS;
    drive.placeCar('sedan', 0);
    await drive.advance(2);
    return [game.state, game.powers.phaseCd > 0];
  };
  // Three seconds of immunity outlast the two of driving, so the power must remain unused. Without
  // immunity the same sedan costs the pass, and `phaseCd` starts to run.
  expect(await driveThroughACar(3)).toEqual(['running', false]);
  expect(await driveThroughACar(0)).toEqual(['running', true]);
  takeLook(game, lookFrom({}));
});

test('nor does the oncoming traffic of a mountain pass hurt an immune car', async () => {
  const drive = headless();
  const { game } = drive;
  game.warm.nextSolo = new RouteGenerator({ ...soloRouteOptions(), showFirst: 'touge' });
  startMode(game, 'classic');
  await drive.until(({ state }) => state === 'running');
  const [{ drift, narrowTo }] = game.route.touges;
  // Jumps to 350 before the drift, so that the pass need not be driven to from the start.
  game.worldDistance = drift - 350;
  let hits = 0;
  await drive.until(({ player, run, specials, worldDistance }) => {
    // Counts that the oncoming cars did strike. Without it the test would also pass on a road
    // where nothing came. The immunity is renewed on every pass, and so never runs out.
    if (specials.touge.events.crash) hits++;
    player.x = -2.3;
    run.ghost = 1;
    return worldDistance > narrowTo;
  }, 60);
  expect([hits > 0, game.state]).toEqual([true, 'running']);
});

test('nor does a parked cruiser, and the immunity never ends inside another car', async () => {
  const drive = await driveOff();
  const { game } = drive;
  drive.keepClearAt = null;
  putUpRoadblock(game, game.worldDistance + 200);
  const [cruiser] = game.blitz.solids;
  await drive.until(({ player, run, blitz, traffic }) => {
    clearTraffic(traffic);
    // Steers straight at the cruiser, with the immunity renewed, until the roadblock lies behind.
    player.x = cruiser.x;
    run.ghost = 1;
    return blitz.z > 10;
  }, 10);
  expect(game.state).toBe('running');

  drive.placeCar('sedan', 0);
  const [car] = game.traffic.cars;
  let clear = 0;
  await drive.until(({ run, player }) => {
    // It keeps the player company for two seconds, and then it falls behind.
    clear += 1 / 60;
    // Keeps the sedan inside the player's car for longer than the immunity has left, which is at
    // most one second. It therefore has to hold on past 2 s, until the sedan has dropped back.
    if (clear < 2) Object.assign(car, { x: player.x, z: 0, speed: player.speed, cruise: player.speed });
    else car.cruise = 0;
    return run.ghost <= 0;
  }, 10);
  // One more second without immunity shows that it did not end in a crash.
  await drive.advance(1);
  expect([game.state, clear > 2]).toEqual(['running', true]);
});

test('with the police on its tail, the second crash is the arrest', async () => {
  const drive = headless();
  const { game } = drive;
  startMode(game, 'chase');
  await drive.until(({ state }) => state === 'running');
  const states = [];
  for (const crash of ['first', 'second']) {
    // The first crash opens a time of grace. The next sedan is placed only when that is over, so
    // that its crash counts as the second.
    await drive.until(({ chase }) => chase.grace === 0);
    drive.placeCar('sedan', 0);
    await drive.until(({ chase, state }) => chase.grace > 0 || state !== 'running', 10);
    states.push([crash, game.state]);
  }
  await drive.until(({ state }) => state === 'gameover', 10);
  expect([states, game.chase.active, shown('pursuit')]).toEqual([
    [
      ['first', 'running'],
      ['second', 'busted'],
    ],
    false,
    false,
  ]);
});

test('from the countdown to the summary: only a longer run is a record, and it is kept', async () => {
  const crashAfter = async (metres: number) => {
    const drive = await driveOff();
    const { game } = drive;
    await drive.until(({ run }) => run.distance > metres);
    drive.keepClearAt = null;
    drive.placeCar('sedan', 0);
    await drive.until(({ state }) => state === 'gameover', 20);
    const { distance, recordShown } = game.run;
    const told = { inRace: recordShown, onSummary: shown('go-record') };
    return { metres: Math.floor(distance), told, kept: [game.bests.best, Number(readText('tavexo.best'))] };
  };
  // Earlier tests may have left a best in the same game, so the first run goes 400 m beyond
  // whatever stands there.
  const first = await crashAfter(headless().game.bests.best + 400);
  expect(first).toMatchObject({ told: { onSummary: true }, kept: [first.metres, first.metres] });
  expect(await crashAfter(100)).toMatchObject({ told: { inRace: false, onSummary: false }, kept: first.kept });
  // Twenty metres more than the first run are enough for the record to be shown during the race
  // too. The whole metres must then match both the best in memory and the one in storage.
  const longer = await crashAfter(first.metres + 20);
  expect(longer).toMatchObject({ told: { inRace: true, onSummary: true }, kept: [longer.metres, longer.metres] });
});
