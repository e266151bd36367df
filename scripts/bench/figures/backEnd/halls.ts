// The relay with a tournament's phase of 200 drivers, and with the eight rooms of the meet: how long a ping takes
// meanwhile, what that is of a core, and whether every result arrives.
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import { MEET_RULES } from '@/group/meet/meetRecords';
import { accountByName } from '../../../../server/account/accounts';
import { scriptedAccount } from '../../../../server/admin/scriptedAccount';
import { bestsOf } from '../../../../server/group/meet/meetBests';
import { ROOMS } from '../../../../server/group/meet/meetRules';
import { addEntry, addTournament, entriesOf } from '../../../../server/group/tournaments/tournaments';
import { listen } from '../../../../server/listen';
import type { ClientFrame } from '../../../../server/online/frames/clientFrames';
import { TestServer } from '../../../../server/testing/TestServer';
import { CrowdProcess, coreShare } from '../../CrowdProcess';
import type { Figure, Measure } from '../../figure';
import type { HallWork } from '../../hallCrowd';

const DRIVERS = 200;
const SECONDS = { phase: 20, meet: 75 } as const;
/** From the order to start to the moment when all drive, and from the last crash to the result. */
const MARGIN_MS = { start: 9000, result: 6000 } as const;
const PING_BUDGET_MS = 50;
/** A Thursday at the petrol station. */
const EVENING = '2026-10-22 20:00';
const CFG = {
  mode: 'survival',
  goal: 0,
  traffic: 'normal',
  police: 'sem',
  heli: false,
  sky: '',
  biome: 'sem',
} as const;

const gather = (url: string) => CrowdProcess.gather<HallWork>('./hallCrowd.ts', url);

/**
 * Server and measurement share this process, while the 200 drivers live in another, so the share
 * of a core leaves out what the drivers themselves cost.
 */
async function phaseOfTournament({ backEnd }: TestServer, url: string): Promise<Figure[]> {
  const creator = scriptedAccount(backEnd, 'Criador');
  // `scriptedAccount` gives the token to sign in with. The tournament and its entries need the
  // account's id, which is looked up by name.
  const accountId = accountByName(backEnd, 'Criador')?.id ?? 0;
  const now = backEnd.clock.now();
  // The planned start is ten minutes off, far beyond the measurement. The creator's order below is
  // what starts the phase.
  const times = { at: now + 600_000, openAt: now };
  const form = { title: 'Copa', max: DRIVERS, pub: true, passwordHash: null, cfg: CFG, car: 'cars:br' };
  const id = addTournament(backEnd, { accountId, ...times, ...form });
  const names = Array.from({ length: DRIVERS }, (_, index) => `Piloto ${index}`);
  const tokens = names.map((name) => scriptedAccount(backEnd, name));
  // The entries go straight into the back end, before the crowd joins with the tokens of the same
  // accounts.
  for (const name of names) addEntry(backEnd, id, accountByName(backEnd, name)?.id ?? 0, '');

  const path = `/torneio?id=${id}`;
  const crowd = await gather(url);
  await crowd.ask('join', { path, tokens });
  // The creator has a connection of their own beside the 200 drivers, and it stays open until the
  // results are counted.
  const watcher = new WebSocket(url.replace('http', 'ws') + path);
  await once(watcher, 'open');
  const orders: ClientFrame[] = [
    { t: 'tn', act: 'join', token: creator },
    { t: 'tn', act: 'start' },
  ];
  // The order matters: the first frame says by its token who is speaking, and the second gives the
  // order to start.
  for (const order of orders) watcher.send(JSON.stringify(order));
  await wait(MARGIN_MS.start);
  // This answer is thrown away. The figures come from the tally asked for after the measured
  // seconds.
  await crowd.ask('tally', null);
  // This process only waits meanwhile, so the processor time is the server's: 2 s of it within
  // these 20 s would make 10 %.
  const share = await coreShare(wait(SECONDS.phase * 1000));
  const { pingMs } = await crowd.ask('tally', null);
  await crowd.ask('crash', null);
  await wait(MARGIN_MS.result);
  // An entry has its result once it has a place. With 197 of 200 placed, three results count as
  // lost.
  const placed = entriesOf(backEnd, id).filter(({ place }) => place !== null).length;
  crowd.end();
  watcher.close();
  return [
    { name: 'a phase of 200 drivers: pings, 99 %', value: pingMs, unit: 'ms', budget: PING_BUDGET_MS },
    { name: 'the same: of one core', value: share, unit: '%' },
    { name: 'the same: results lost', value: DRIVERS - placed, unit: '', budget: 0 },
  ];
}

async function eveningOfTheMeet(server: TestServer, url: string): Promise<Figure[]> {
  const { backEnd } = server;
  // The clock is set before anybody joins. The day by which the stored bests are read further down
  // is cut from the same string, so the two must stay together.
  server.setTime(EVENING);
  const crowd = await gather(url);
  for (let room = 1; room <= ROOMS; room++) {
    const names = Array.from({ length: MEET_RULES.sala }, (_, index) => `Sala ${room} n${index}`);
    const tokens = names.map((name) => scriptedAccount(backEnd, name));
    // Rooms are filled one after the other, because `ask` can't tell the answers to two orders
    // apart. The room's number in the names keeps the accounts of different rooms distinct.
    await crowd.ask('join', { path: `/quinta?s=${room}`, tokens });
  }
  await crowd.ask('tally', null);
  const share = await coreShare(wait(SECONDS.meet * 1000));
  const { pingMs, heats, results } = await crowd.ask('tally', null);
  const stored = bestsOf(backEnd, { day: EVENING.slice(0, 10) }, 'postinho').length;
  // Those who are still on the road have none yet.
  const onTheRoad = ROOMS * 3;
  crowd.end();
  // Results can go missing in two ways, and the worse one counts: heats without a result, beyond
  // three a room, or results told but not stored. With 500 heats, 470 results and 468 stored,
  // eight rooms give max(0, 6, 2) = 6.
  return [
    { name: 'eight rooms of 30 at the meet: pings, 99 %', value: pingMs, unit: 'ms', budget: PING_BUDGET_MS },
    { name: 'the same: of one core', value: share, unit: '%' },
    { name: 'the same: results told', value: results, unit: '' },
    {
      name: 'the same: results lost',
      value: Math.max(0, heats - results - onTheRoad, results - stored),
      unit: '',
      budget: 0,
    },
  ];
}

export default (async () => {
  const server = new TestServer({ realTime: Date.now });
  const listening = await listen(server.app, 0, undefined, server.sockets);
  if (!listening.ok) throw new Error(listening.error);
  try {
    // The tournament is over before the meet begins, as the array is filled from left to right.
    // Side by side, each would count the other's processor time, and the meet would move the clock
    // under the tournament.
    return [...(await phaseOfTournament(server, listening.url)), ...(await eveningOfTheMeet(server, listening.url))];
  } finally {
    listening.close();
    server.close();
  }
}) satisfies Measure;
