// `npm start`: one process that serves the built game and the local back end.
import { spawnSync } from 'node:child_process';
import { listen, requirePort } from '../../server/listen';
import { openBackEnd } from '../../server/openBackEnd';
import { SetupFault } from '../../server/SetupFault';
import { readSettings } from '../../server/settings';
import { buildWhenChanged, DIST } from '../build/buildGame';
import { ROOT } from '../projectFiles';

/** For whoever reads the log later. Empty where the folder is no checkout. */
function commit(): string {
  const { stdout } = spawnSync('git', ['describe', '--always', '--dirty'], { cwd: ROOT, encoding: 'utf8' });
  return stdout ? ` ${stdout.trim()}` : '';
}

await requirePort(readSettings(process.env));
await buildWhenChanged();
const { app, settings, sockets } = openBackEnd(DIST);

const server = await listen(app, settings.port, settings.host, sockets);
if (!server.ok) throw new SetupFault(server.error);
console.log(`Corvena${commit()} is running at ${server.url}`);
