// The server of the rush, in a process of its own and on the settings of the environment, as `npm start` runs it.
import { setTimeout as wait } from 'node:timers/promises';
import { listen } from '../../server/listen';
import { openBackEnd } from '../../server/openBackEnd';
import { coreShare, serveTasks } from './CrowdProcess';

export type ServerWork = {
  address(_: null): Promise<string>;
  /** The share of a core that it takes for so long, in per cent. */
  load(seconds: number): Promise<number>;
};

const { app, settings, sockets } = openBackEnd();
const server = await listen(app, settings.port, settings.host, sockets);
if (!server.ok) throw new Error(server.error);

serveTasks({
  address: async () => server.url,
  load: (seconds) => coreShare(wait(seconds * 1000)),
} satisfies ServerWork);
