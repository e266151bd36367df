// `npm start`: one process that serves the built game and the local back end.
import { createApp } from '../../server/app';
import { listen, portFromEnvironment, portTakenAdvice } from '../../server/listen';
import { buildWhenChanged, DIST } from '../build/buildGame';

const port = portFromEnvironment();
await buildWhenChanged();

const server = await listen(createApp({ siteFolder: DIST }), port);
if (server.ok) {
  console.log(`Corvena is running at ${server.url}`);
} else {
  console.error(server.portTaken ? portTakenAdvice(port) : server.error);
  process.exit(1);
}
