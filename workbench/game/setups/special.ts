// special=tunnelFork@300: the race has come that many metres past (or before) one of the road's specials.
import type { Game } from '@/core/Game';
import { snapRig } from '@/player/camera/CameraRig';
import { GANTRY_INTO_CHUNK_M } from '@/road/signs/speedGantry';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { clearTraffic, populate } from '@/traffic/trafficSpawning';
import type { Setup } from '../race';

/** Driven, not jumped: cars and roadblocks are sent out as the player comes near. */
const RUN_UP_M = 280;
const SEARCHED_M = 1_500_000;

/**
 * The kind is fixed once, but the list is read anew at each call, because it grows with the road.
 * While there are no forks yet, the result is empty.
 */
const forksOf = (kind: string) => (game: Game) =>
  (game.world.forks?.list ?? []).filter((fork) => fork.kind === kind).map(({ a }) => a);

/** Where each kind stands on the road generated so far. */
const PLACES: Readonly<Record<string, (game: Game) => number[]>> = {
  tunnelFork: forksOf('tunel'),
  woodFork: forksOf('mata'),
  pass: ({ route }) => route.touges.map(({ a }) => a),
  drifters: ({ route }) => route.touges.map(({ drift }) => drift),
  passBlock: ({ route }) => route.touges.map(({ block }) => block),
  island: ({ route }) => route.ilhas.map(({ a }) => a),
  shoulderSign: ({ route }) => route.squeezes.map(({ d }) => d - 150),
  bump: ({ world }) => world.bumps?.list ?? [],
  gantry: ({ route }) =>
    route.b3Blocks.filter(({ id }) => id === 'descida').map(({ a }) => a + 2 * CHUNK_LENGTH + GANTRY_INTO_CHUNK_M),
};

export default (async (drive, params) => {
  const { game } = drive;
  const { route, world, traffic } = game;
  const [kind, into = 0] = params.text('special', 'tunnelFork').split('@');
  const nth = params.number('nth', 0);
  // `nth` counts from zero, so nth=1 goes on until two places are known. Forks and bumps are
  // updated in each round too, as their lists are kept by the world and not by the route.
  while (PLACES[kind](game).length <= nth) {
    if (route.cursor > SEARCHED_M) throw new Error(`This road has no such ${kind}: try another seed.`);
    route.ensure(route.cursor);
    world.forks?.update();
    world.bumps?.update();
  }
  // `into` may be negative: with the place at 4000, `tunnelFork@-50` makes the goal 3950, and the
  // car is set down at 3670.
  const goal = PLACES[kind](game)[nth] + Number(into);
  game.worldDistance = game.run.distance = goal - RUN_UP_M;
  clearTraffic(traffic);
  // New cars are put in at once only where the segment has no `tg`.
  if (route.segmentAt(game.worldDistance).tg === undefined) populate(traffic, 0);
  snapRig(game.rig, game.player);
  // A run that ends before the goal stops the wait as well, which would otherwise never finish.
  await drive.until(({ worldDistance, state }) => worldDistance >= goal || state !== 'running');
}) satisfies Setup;
