/*
 * Drives a run in a headless game, crashes it, and watches its instant replay twice. Before every
 * frame of the run a picture of the road is kept, and beside it the time that the recorder then
 * shows. During playback the replay's own time finds the picture to compare with. After each
 * playback the road must again match the picture taken on the summary.
 */
import type { Mesh, Object3D } from 'three';
import { beforeEach, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { spawnAt } from '@/traffic/trafficSpawning';
import { useHeadlessGame } from '../../tests/support/headlessGame';
import { REPLAY_MAX_FRAMES } from './InstantReplay';

const headless = useHeadlessGame();

/** What a camera would see: where everybody is, in tenths of a metre, and what the traffic wears. */
function picture({ traffic, rivals, player, worldDistance }: Game) {
  const at = ({ position }: Object3D) => [position.x, position.z];
  const look = ({ material }: Mesh) => (Array.isArray(material) ? 0 : material.id);
  const cars = traffic.group.children.filter(({ visible }) => visible);
  // Keyed by the car's group, with the ids of its paint and glow materials. `expectSame` leaves
  // this out; it is compared only once a playback is over.
  const dress = new Map(traffic.cars.map(({ build }) => [build.group.id, [build.paintMeshes[0], build.glow].map(look)]));
  return {
    road: [worldDistance, player.x, player.speed, player.visual.rotation.y],
    places: new Map([...cars, ...rivals.active.map(({ group }) => group)].map((car) => [car.id, at(car)])),
    dress,
  };
}

type Picture = ReturnType<typeof picture>;

function expectSame(shown: Picture, then: Picture, toleranceM: number): void {
  const near = (value: number, wanted: number) => expect(Math.abs(value - wanted)).toBeLessThan(toleranceM);
  then.road.forEach((value, index) => near(shown.road[index], value));
  expect([...shown.places.keys()].sort()).toEqual([...then.places.keys()].sort());
  // A car that is missing from the shown picture yields NaN, which is less than nothing, so the
  // check fails.
  for (const [id, place] of then.places) place.forEach((value, axis) => near(shown.places.get(id)?.[axis] ?? NaN, value));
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
  const watch = async (frames: number) => {
    for (; frames > 0; frames--) {
      seen.push(picture(game));
      await drive.frame();
      // What a step records is how the step before has left the road.
      times.push(instant.time);
    }
  };
  // 840 frames of driving, and 60 more after the crash, so that the crash is among the pictures
  // too.
  await watch(14 * 60);
  const victim = spawnAt(game.traffic, 'sedan', game.player.x + 1, -4, game.player.speed);
  game.commands.crash(victim);
  await watch(60);
  await drive.until(({ state }) => state === 'gameover');
  const summary = picture(game);

  // The second round would fail if the first had altered the recording or what it restores from.
  for (const playing of ['the first time', 'and again']) {
    elById('btn-replay').click();
    await drive.until(({ state }) => state === 'replay');
    expect([playing, isUnhidden(elById('replay-ui'))]).toEqual([playing, true]);
    // These add up: the looks are 0.1, 4.1 and 9.1 seconds after the start.
    for (const seconds of [0.1, 4, 5]) {
      await drive.advance(seconds);
      // The last picture not later than the replay's time. It may be slightly older than what is
      // shown, and a tolerance of 1 covers that.
      expectSame(picture(game), seen[times.findLastIndex((time) => time <= instant.t)], 1);
    }
    // Nobody presses anything here: the playback has to end by itself.
    await drive.until(({ state }) => state === 'gameover');
    expectSame(picture(game), summary, 0.001);
    expect(picture(game).dress).toEqual(summary.dress);
  }
});

test.todo(`${REPLAY_MAX_FRAMES}`);
