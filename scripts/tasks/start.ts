// `npm start`: one process that serves the built game and the local back end.
import { listen, portTakenAdvice } from '../../server/listen';
import { openBackEnd } from '../../server/openBackEnd';
import { buildWhenChanged, DIST } from '../build/buildGame';

await buildWhenChanged();
const { app, settings, sockets } = openBackEnd(DIST);

const server = await listen(app, settings.port, settings.host, sockets);
if (server.ok) {
  console.log(`Corvena is running at ${server.url}`);
} else {
  console.error(server.portTaken ? portTakenAdvice(settings.port) : server.error);
  process.exit(1);
}
