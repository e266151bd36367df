// Puts the back end on a port of this machine alone.
import type { Server } from 'node:http';
import { serve } from '@hono/node-server';
import type { Hono } from 'hono';

const DEFAULT_PORT = 8787;

type Listening = { ok: true; url: string; close(): void } | { ok: false; error: string; portTaken: boolean };

export function portFromEnvironment(): number {
  const port = Number.parseInt(process.env.PORT ?? '', 10);
  return port >= 0 && port <= 0xffff ? port : DEFAULT_PORT;
}

export function portTakenAdvice(port: number): string {
  return `Port ${port} is taken: stop the program that uses it, or choose another, as in PORT=${port + 1} npm start`;
}

/** Port 0 takes any free port. */
export function listen(app: Hono, port: number): Promise<Listening> {
  return new Promise((resolve) => {
    const close = () => server.close().closeAllConnections();
    const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, (address) =>
      resolve({ ok: true, url: `http://localhost:${address.port}`, close }),
    ) as Server;
    server.once('error', (error: NodeJS.ErrnoException) =>
      resolve({ ok: false, error: error.message, portTaken: error.code === 'EADDRINUSE' }),
    );
  });
}
