// `npm run dev`: the game with hot reload, the back end and the workbench, all on one port.
import { createServer } from 'vite';
import { portTakenAdvice } from '../../server/listen';
import { openBackEnd } from '../../server/openBackEnd';
import { devRoutes } from '../build/devRoutes';

const { app, settings, sockets } = openBackEnd();
const { port } = settings;
const server = await createServer({ plugins: [devRoutes(app, sockets)], server: { port, strictPort: true } });
try {
  await server.listen();
} catch {
  console.error(portTakenAdvice(port));
  process.exit(1);
}
console.log(`The game:      http://localhost:${port}/\nThe workbench: http://localhost:${port}/workbench/`);
