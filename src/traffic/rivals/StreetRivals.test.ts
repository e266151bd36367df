/*
 * Plays the life of a street rival on a road with a test driver: its arrival, the race, its
 * withdrawal and its way through a roadblock. Each scene updates the traffic before the rivals, as
 * `updateRivals` expects, and draws from one seeded generator across its runs. A final long drive
 * on a crowded road checks that nobody gets stuck or lost.
 */
import { expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { laneX } from '@/track/tuning';
import { BlitzRoadblock, spawnRoadblock, updateRoadblock } from '@/traffic/police/BlitzRoadblock';
import { TrafficManager, updateTraffic } from '@/traffic/TrafficManager';
import { driveCrowdedRoad, testRivals } from '../../../tests/support/driving/crowdedRoad';
import { testDriver } from '../../../tests/support/driving/highway';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { holdRivals, resetRivals, updateRivals } from './StreetRivals';

const DT = 1 / 30;

installCanvas();

/** An empty road with a rival due at once. */
function scene(speed = 50) {
  const rivals = Object.assign(testRivals(), { next: 0 });
  const traffic = new TrafficManager();
  const player = testDriver({ x: laneX(1), speed });
  const random = seededRandom(5);
  const run = (seconds: number, eachTick?: () => void) =>
    withRandom(random, () => {
      for (let time = 0; time < seconds; time += DT) {
        updateTraffic(traffic, DT, player, 0, false);
        updateRivals(rivals, DT, player, traffic, true);
        eachTick?.();
      }
    });
  return { rivals, traffic, player, run };
}

test('a rival is announced, passes, races in front for about a minute and leaves', () => {
  const { rivals, run } = scene();
  const story: string[] = [];
  // Half a step still runs one tick, enough for the due rival to appear.
  run(DT / 2);
  const [rival] = rivals.active;
  // Longer than the 120 s that follow, so no second rival can mix into the story.
  holdRivals(rivals, 200);
  let racedFor = 0;
  run(120, () => {
    const line = rivals.approaching
      ? 'announced'
      : rivals.passed.length > 0
        ? 'passed'
        : rival.active
          ? rival.mode
          : 'gone';
    // Only changes are noted. `arrive` is left out because it also shows before and after the
    // stretch in which the rival is announced.
    if (line !== story.at(-1) && line !== 'arrive') story.push(line);
    if (rival.mode === 'race' && rival.z < -3 && rival.z > -36) racedFor += DT;
  });
  expect(story).toEqual(['announced', 'passed', 'race', 'leave', 'gone']);
  expect(racedFor).toBeGreaterThan(48);
  expect(racedFor).toBeLessThan(71);
});

test.each([
  ['the player is slow', 19, () => {}],
  ['they are switched off', 50, (rivals) => Object.assign(rivals, { enabled: false })],
  ['they are held', 50, (rivals) => holdRivals(rivals, 4)],
  ['a run has just begun', 50, resetRivals],
] satisfies [string, number, typeof resetRivals][])('none comes while %s', (_, speed, arrange) => {
  const { rivals, run } = scene(speed);
  arrange(rivals);
  // Just under the 4 s hold; a reset waits at least 10 s. Otherwise a rival would be due in the
  // first tick.
  run(3.9);
  expect(rivals.active).toEqual([]);
});

test('it keeps its speed with the player in its wake, and withdraws when told to', () => {
  const { rivals, player, run } = scene();
  run(15);
  const [rival] = rivals.active;
  const { speed } = rival;
  player.x = rival.x;
  player.speed = speed;
  // Compared exactly: a player close behind must not make it speed up or brake at all.
  run(20, () => expect(rival.speed).toBe(speed));
  rivals.fading = true;
  player.x = rival.x > 0 ? laneX(0) : laneX(3);
  run(8);
  expect(rivals.active).toEqual([]);
});

test('it breaks through a barrier of a roadblock, not through a cruiser', () => {
  for (let seed = 1; seed <= 8; seed++) {
    const { rivals, traffic, player, run } = scene();
    const blitz = new BlitzRoadblock();
    traffic.roadblocks = [blitz];
    player.x = laneX(seed % 4);
    run(15);
    withRandom(seededRandom(seed), () => spawnRoadblock(blitz, 400, 3));
    let distance = 0;
    // 240 ticks at 50 m/s bring the player 400 m on, up to the roadblock, which the rival in front
    // has then passed.
    run(7.98, () => {
      distance += player.speed * DT;
      updateRoadblock(blitz, DT, distance, player, false);
    });
    expect(blitz.barrierXs).toContain(rivals.active[0].x);
    expect(blitz.objs.filter(({ kind, broken }) => kind === 'barrier' && broken)).toHaveLength(1);
  }
});

test.each([1, 2, 3])('twenty crowded kilometres, seed %i: the road stays open and nobody is lost', (seed) => {
  const tally = withRandom(seededRandom(seed), () => driveCrowdedRoad(20_000, 1 + seed / 6, true));
  expect(tally).toMatchObject({ leftBehind: 0, nowhere: 0 });
  expect(tally.closedLongest).toBeLessThan(6);
  expect(tally.rivalRaces).toBeGreaterThan(2);
  // A pair that did not overlap may have no entry, which counts as zero.
  expect(tally.overlaps['traffic with traffic'] ?? 0).toBeLessThan(3);
});
