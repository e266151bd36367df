// Puts the back end on a port.
import type { Server } from 'node:http';
import { serve } from '@hono/node-server';
import type { Hono } from 'hono';
import type { ServeSockets } from './sockets/serveSockets';

type Listening = { ok: true; url: string; close(): void } | { ok: false; error: string; portTaken: boolean };

export function portTakenAdvice(port: number): string {
  return `Port ${port} is taken: stop the program that uses it, or choose another, as in PORT=${port + 1} npm start`;
}

/** Port 0 takes any free port. Unless a host is given, only this machine can reach it. */
export function listen(app: Hono, port: number, hostname = '127.0.0.1', sockets?: ServeSockets): Promise<Listening> {
  return new Promise((resolve) => {
    const close = () => {
      endSockets?.();
      server.close().closeAllConnections();
    };
    const server = serve({ fetch: app.fetch, port, hostname, overrideGlobalObjects: false }, (address) =>
      resolve({ ok: true, url: `http://localhost:${address.port}`, close }),
    ) as Server;
    const endSockets = sockets?.(server);
    server.once('error', (error: NodeJS.ErrnoException) =>
      resolve({ ok: false, error: error.message, portTaken: error.code === 'EADDRINUSE' }),
    );
  });
}
