// Three hostile lines at once, and what a racer notices of them: what a change to the API or its files costs races at worst.
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import { sum } from '@/base/collections/samples';
import { IN_MEMORY } from '../../../../server/store/Store';
import { CrowdProcess } from '../../CrowdProcess';
import { type Figure, type Measure, percentile } from '../../figure';
import type { Flood, FloodWork } from '../../floodCrowd';
import type { ServerWork } from '../../rushServer';

/**
 * One crowd process is started for each of these, and its requests are sent as coming from that
 * line, so the length of the list sets how many flood at once.
 */
const LINES = ['192.0.2.1', '192.0.2.2', '192.0.2.3'];
const SECONDS = 8;
const PING_EVERY_MS = 50;
const BUDGET_MS = { median: 20, late: 150 } as const;

const FLOODS: Readonly<Record<string, Flood>> = {
  'the quickest answer': { path: '/ping' },
  'the longest answer': { path: '/api/shop' },
  'bodies of thousands of things': { path: '/api/stat', body: `{"e":"share","x":[${'{},'.repeat(20_000)}0]}` },
};

/** How long a driver's pings take until the work is done, in ms. */
async function pingsDuring(socket: WebSocket, work: Promise<unknown>): Promise<number[]> {
  // The ping carries its sending time as `c`, and the pong brings it back, so both ends of a
  // sample are read from this process's clock: sent at 1000 and back at 1012.5 makes 12.5 ms.
  const samples: number[] = [];
  const note = (frame: Buffer) => {
    const { t, c } = JSON.parse(String(frame));
    if (t === 'pong') samples.push(performance.now() - c);
  };
  socket.on('message', note);
  // Pings go out by the clock and don't wait for the last pong, so a slow server has several to
  // answer at once. Eight seconds give about 160 samples, of which the 99 % figure is the second
  // longest.
  const pinging = setInterval(() => socket.send(JSON.stringify({ t: 'ping', c: performance.now() })), PING_EVERY_MS);
  await work;
  clearInterval(pinging);
  // One more interval lets the pongs to the last pings come in. Later ones are not counted.
  await wait(PING_EVERY_MS);
  socket.off('message', note);
  return samples;
}

export default (async () => {
  const settings = { DATABASE: IN_MEMORY, PORT: '0', HOST: '', STAND_INS: '', BEHIND_PROXY: '1' };
  const server = await CrowdProcess.gather<ServerWork>('./rushServer.ts', '', settings);
  const url = await server.ask('address', null);
  const crowds = await Promise.all(LINES.map(() => CrowdProcess.gather<FloodWork>('./floodCrowd.ts', url)));
  const socket = new WebSocket(`${url.replace('http', 'ws')}/?m=free&s=8`);
  // A `ws` socket throws when it is told to send before it is open.
  await new Promise((resolve) => socket.once('open', resolve));
  const figures: Figure[] = [];
  try {
    for (const [name, asked] of Object.entries(FLOODS)) {
      // The floods are not awaited here, so that the pings run beside them. `pingsDuring` ends
      // only after all three are done, which also keeps a crowd from getting a second order before
      // its first answer: `ask` takes the next message for its own.
      const flood = crowds.map((crowd, line) => crowd.ask('flood', { ...asked, from: LINES[line], seconds: SECONDS }));
      const pings = await pingsDuring(socket, Promise.all(flood));
      figures.push(
        {
          name: `${name}: a driver's ping, median`,
          value: percentile(pings, 0.5),
          unit: 'ms',
          budget: BUDGET_MS.median,
        },
        { name: 'the same, 99 %', value: percentile(pings, 0.99), unit: 'ms', budget: BUDGET_MS.late },
        { name: 'the flood is answered', value: sum(await Promise.all(flood)) / SECONDS, unit: 'a second' },
      );
    }
    return figures;
  } finally {
    for (const process of [server, ...crowds]) process.end();
  }
}) satisfies Measure;
