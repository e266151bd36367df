// The relay with full rooms of free roam, whose players are other processes: how late the states of the others come,
// what that takes of a core, how many rooms it bears, and whether it forgets those who have gone.
import { setTimeout as wait } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { listen } from '../../../../server/listen';
import { TestServer } from '../../../../server/testing/TestServer';
import { CrowdProcess, coreShare } from '../../CrowdProcess';
import type { Figure, Measure } from '../../figure';
import type { CrowdWork } from '../../relayCrowd';

const ROOMS = 10;
/** Sixteen places, of which the room's drivers have two. */
const PLAYERS_IN_ROOM = 14;
const SECONDS = { first: 20, eachMore: 5 } as const;
const MOST_CROWDS = 8;
const VISITS = { before: 500, counted: 2000 } as const;
/** What is still held for a player who may come back. */
const FORGOTTEN_AFTER_S = 61;
const BUDGET = { lateMs: 50, lost: 0, gainedMb: 3 } as const;

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

type Crowd = CrowdProcess<CrowdWork>;
const gather = (url: string): Promise<Crowd> => CrowdProcess.gather('./relayCrowd.ts', url);

async function tenRooms(crowd: Crowd): Promise<Figure[]> {
  await crowd.ask('join', { players: ROOMS * PLAYERS_IN_ROOM });
  await wait(1000);
  await crowd.ask('tally', null);
  const share = await coreShare(wait(SECONDS.first * 1000));
  const { lateMs, lost, came } = await crowd.ask('tally', null);
  return [
    { name: `ten full rooms: states passed on, 99 %`, value: lateMs, unit: 'ms', budget: BUDGET.lateMs },
    { name: 'the same: states lost', value: lost, unit: '', budget: BUDGET.lost },
    { name: 'the same: states passed on', value: came / SECONDS.first, unit: 'a second' },
    { name: 'the same: of one core', value: share, unit: '%' },
  ];
}

/** Ten more rooms at a time, each ten with a process of their own, until the states come late. */
async function mostRooms(url: string, crowds: Crowd[]): Promise<number> {
  while (crowds.length < MOST_CROWDS) {
    const crowd = await gather(url);
    crowds.push(crowd);
    await crowd.ask('join', { players: ROOMS * PLAYERS_IN_ROOM });
    await Promise.all(crowds.map((each) => each.ask('tally', null)));
    await wait(SECONDS.eachMore * 1000);
    const tallies = await Promise.all(crowds.map((each) => each.ask('tally', null)));
    const isTooMuch = tallies.some(({ lateMs, lost }) => lateMs > BUDGET.lateMs || lost > 0);
    if (isTooMuch) return (crowds.length - 1) * ROOMS;
  }
  return crowds.length * ROOMS;
}

/** What the relay keeps of players who have come and gone. */
async function visits(server: TestServer, crowd: Crowd): Promise<Figure[]> {
  async function held(): Promise<number> {
    await wait(1000);
    // Their places are held for a minute, which need not be waited for.
    server.advance(FORGOTTEN_AFTER_S * 1000);
    await wait(1000);
    collectGarbage();
    return process.memoryUsage().heapUsed / 2 ** 20;
  }
  await crowd.ask('visit', VISITS.before);
  const before = await held();
  await crowd.ask('visit', VISITS.counted);
  const gained = (await held()) - before;
  return [
    { name: '2,000 joins and leaves: memory gained', value: gained, unit: 'MB', budget: BUDGET.gainedMb },
    { name: 'the same: rooms left', value: server.backEnd.relay.rooms.size, unit: '', budget: 0 },
  ];
}

export default (async () => {
  const server = new TestServer({ realTime: Date.now });
  const listening = await listen(server.app, 0, undefined, server.sockets);
  if (!listening.ok) throw new Error(listening.error);
  const { url } = listening;
  const crowds = [await gather(url)];
  const visitors = await gather(url);
  try {
    const figures = await tenRooms(crowds[0]);
    const rooms = await mostRooms(url, crowds);
    for (const crowd of crowds) crowd.end();
    const kept = await visits(server, visitors);
    return [...figures, { name: 'rooms until they come late', value: rooms, unit: '' }, ...kept];
  } finally {
    for (const crowd of [...crowds, visitors]) crowd.end();
    listening.close();
    server.close();
  }
}) satisfies Measure;
