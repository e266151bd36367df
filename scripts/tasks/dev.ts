// `npm run dev`: the game with hot reload, the back end and the workbench, all on one port.
import { createServer } from 'vite';
import { portFromEnvironment, portTakenAdvice } from '../../server/listen';

const port = portFromEnvironment();
const server = await createServer({ server: { port, strictPort: true } });
try {
  await server.listen();
} catch {
  console.error(portTakenAdvice(port));
  process.exit(1);
}
console.log(`The game:      http://localhost:${port}/\nThe workbench: http://localhost:${port}/workbench/`);
