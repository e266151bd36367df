/*
 * Drives a headless game into a crash, replays the end of the run and compares what the road shows
 * with what it showed before. Pictures of the scene, taken step by step while driving, are matched
 * to the replay through the recorder's clock. The first test also checks that the summary and the
 * next run are left undisturbed, the second that a replay can be cut short by the menu, and the
 * third that a thing standing by its place on the road keeps it. They share one game, which goes
 * back to the menu before each test.
 */
import type { Mesh, Object3D } from 'three';
import { beforeEach, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { spawnAt } from '@/traffic/trafficSpawning';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { layLenda } from '../../../workbench/game/legendRoad';
import { setReplaySpeed, startReplay } from './instantReplayFlow';

const headless = useHeadlessGame();

/** What a camera would see: where everybody is, in tenths of a metre, and what the traffic wears. */
function picture({ traffic, rivals, player, worldDistance }: Game) {
  const at = ({ position }: Object3D) => [position.x, position.z];
  const look = ({ material }: Mesh) => (Array.isArray(material) ? 0 : material.id);
  const onTheRoad = [...traffic.group.children, ...rivals.active.map(({ group }) => group)];
  const cars = onTheRoad.filter(({ visible }) => visible);
  // Covers the pool's hidden cars too, so a replay that leaves the wrong paint on a car not in
  // view is noticed.
  const dress = new Map(
    traffic.cars.map(({ build }) => [build.group.id, [build.paintMeshes[0], build.glow].map(look)]),
  );
  return {
    road: [worldDistance, player.x, player.speed, player.visual.rotation.y],
    places: new Map(cars.map((car) => [car.id, at(car)])),
    dress,
  };
}

type Picture = ReturnType<typeof picture>;

/** Farther off, cars come and go between two frames of the recorder. */
const NEAR = { aheadM: 90, behindM: 50 } as const;

/**
 * Compares the cars that are near in either picture. One that is missing from the other yields
 * NaN, which `Math.max` passes on and `toBeLessThan` rejects. The tolerance holds for speed and
 * rotation as well as for metres.
 */
function expectSame(shown: Picture, then: Picture, toleranceM: number): void {
  // Ahead is negative z: a car at −89 counts, one at −91 does not.
  const isNear = ([, [, z]]: [number, number[]]) => -NEAR.aheadM < z && z < NEAR.behindM;
  const nearCars = ({ places }: Picture) => [...places].filter(isNear).map(([id]) => id);
  const cars = [...new Set([shown, then].flatMap(nearCars))];
  const valuesOf = ({ road, places }: Picture) => [...road, ...cars.flatMap((id) => places.get(id) ?? [NaN, NaN])];
  const before = valuesOf(then);
  const offBy = valuesOf(shown).map((value, index) => Math.abs(value - before[index]));
  expect(cars.length).toBeGreaterThan(0);
  expect(Math.max(...offBy)).toBeLessThan(toleranceM);
}

beforeEach(() => headless().game.commands.toMenu());

test('shows the end of the run as it was, and leaves everything as it found it', async () => {
  const drive = headless();
  const { game } = drive;
  const { instant } = game.replay;
  game.commands.startMode('chase');
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = game.player.x;

  const seen: Picture[] = [];
  const times: number[] = [];
  // `seen[i]` is the road before step i and `times[i]` the recorder's clock after it, so one index
  // serves both.
  const watch = async (frames: number) => {
    for (; frames > 0; frames--) {
      seen.push(picture(game));
      await drive.frame();
      // What a step records is how the step before has left the road.
      times.push(instant.time);
    }
  };
  await watch(14 * 60);
  const victim = spawnAt(game.traffic, 'sedan', game.player.x + 1, -4, game.player.speed);
  game.commands.crash(victim);
  await watch(60);
  await drive.until(({ state }) => state === 'gameover');
  const summary = picture(game);

  // The second round shows that a playback uses up neither the frames nor the cast.
  for (const playing of ['the first time', 'and again']) {
    elById('btn-replay').click();
    await drive.until(({ state }) => state === 'replay');
    expect([playing, isUnhidden(elById('replay-ui'))]).toEqual([playing, true]);
    // The steps add up: about 0.1, 4.1 and 9.1 seconds in, short of the 12 that a replay plays at
    // most.
    for (const seconds of [0.1, 4, 5]) {
      await drive.advance(seconds);
      expectSame(picture(game), seen[times.findLastIndex((time) => time <= instant.t)], 1);
    }
    await drive.until(({ state }) => state === 'gameover');
    // Much stricter than during playback: `leaveStage` puts back one sample without blending, so
    // only the rounding to 32-bit floats is left.
    expectSame(picture(game), summary, 0.001);
    expect(picture(game).dress).toEqual(summary.dress);
  }

  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  // Visible objects in the traffic's group that belong to no pooled car, such as a prop that the
  // replay brought back and did not take away.
  const strangers = game.traffic.group.children.filter(
    (object) => object.visible && !game.traffic.cars.some(({ build }) => build.group === object),
  );
  expect([strangers, instant.hasData, game.rig.override]).toEqual([[], false, null]);
});

test('whoever is called away from a replay finds the menu in its own view and at its own pitch', async () => {
  const drive = headless();
  const { game } = drive;
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = game.player.x;
  await drive.advance(3);
  game.commands.crash({ x: game.player.x + 1, z: -3 });
  await drive.until(({ state }) => state === 'gameover');
  await startReplay(game);
  setReplaySpeed(game, 0.5);
  await drive.frame();
  // Called in mid-replay and at half speed, so the playback does not reach its own end.
  game.commands.toMenu();
  expect([game.state, game.replay.instant.playing, game.rig.override, game.audio.timeWarp]).toEqual([
    'menu',
    false,
    null,
    1,
  ]);
});

test('what haunts the road stands where it does when the wreck slides on, and in the replay', async () => {
  const drive = headless();
  const { game } = drive;
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  await drive.clock.runUntil(game.lenda.warm());
  drive.keepClearAt = game.player.x;
  const { stage } = layLenda(game, 'terror', game.run.distance + 300);
  await drive.until(() => stage.standing[0]?.prop?.group.visible);
  // Driving on raises z and the world distance alike, so the difference stays: −300 at distance
  // 1000 and −250 at 1050 both give −1300.
  const place = () => (stage.standing[0].prop?.group.position.z ?? 0) - game.worldDistance;
  const driven = place();
  await drive.advance(3);
  game.commands.crash({ x: game.player.x + 1, z: -3 });
  await drive.until(({ state }) => state === 'gameover');
  const atRest = place();
  await startReplay(game);
  await drive.advance(2);
  expect(game.state).toBe('replay');
  // `toBeCloseTo` allows less than 0.005 here, so a prop that lags behind the road by a single
  // step would fail.
  for (const seen of [atRest, place()]) expect(seen).toBeCloseTo(driven);
});
