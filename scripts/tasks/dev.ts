// `npm run dev`: the game with hot reload, the back end and the workbench, all on one port.
import { createServer } from 'vite';
import { requirePort } from '../../server/listen';
import { openBackEnd } from '../../server/openBackEnd';
import { readSettings } from '../../server/settings';
import { devRoutes } from '../build/devRoutes';

await requirePort(readSettings(process.env));
const { app, settings, sockets } = openBackEnd();
const { port } = settings;
const server = await createServer({ plugins: [devRoutes(app, sockets)], server: { port, strictPort: true } });
await server.listen();
console.log(`The game:      http://localhost:${port}/\nThe workbench: http://localhost:${port}/workbench/`);
