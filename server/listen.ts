// Puts the back end on a port.
import { createServer, type RequestListener, type Server } from 'node:http';
import type { Socket } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { endIfCrumbled, readLittleAtOnce } from './http/crumbs';
import { SetupFault } from './SetupFault';
import type { Settings } from './settings';
import type { ServeSockets } from './sockets/serveSockets';

type Listening = { ok: true; url: string; close(): void } | { ok: false; error: string };

/** Connections that wait to be met: after a restart all players come back at once. */
const MOST_UNMET = 4096;
/** A line on which nothing moves for so long is dead, or its download is never read. No request is held as long. */
const STALLED_MS = 60_000;
/** A browser and a proxy send some thirty together. What goes beyond this is not read. */
const MOST_HEADERS = 100;

function adviceOn({ code, message }: NodeJS.ErrnoException, port: number): string {
  if (code !== 'EADDRINUSE') return message;
  return `Port ${port} is taken: stop the program that uses it, or choose another, as in PORT=${port + 1} npm start`;
}

/** Asked before anything is changed that a server on the same port may be using, such as its tables. */
export async function requirePort({ port, host }: Settings): Promise<void> {
  const trial = await listen(new Hono(), port, host);
  if (!trial.ok) throw new SetupFault(trial.error);
  trial.close();
}

/**
 * The next request of a line may come a moment before the answer to the last one has ended, and waits for that. More than
 * one no browser and no proxy sends, and a thousand would all be answered at once.
 */
function oneAtATime(answer: RequestListener): RequestListener {
  const waiting = new WeakSet<Socket>();
  return (request, response) => {
    const { socket } = request;
    endIfCrumbled(request, response);
    const begin = () => {
      waiting.delete(socket);
      answer(request, response);
    };
    if (response.socket) begin();
    else if (waiting.has(socket)) socket.destroy();
    else {
      waiting.add(socket);
      response.once('socket', begin);
    }
  };
}

/** Port 0 takes any free port. Unless a host is given, only this machine can reach it. */
export function listen(app: Hono, port: number, hostname = '127.0.0.1', sockets?: ServeSockets): Promise<Listening> {
  return new Promise((resolve) => {
    const close = () => {
      endSockets?.();
      server.close().closeAllConnections();
    };
    const server: Server = createServer(oneAtATime(getRequestListener(app.fetch)));
    server.timeout = STALLED_MS;
    server.maxHeadersCount = MOST_HEADERS;
    server.on('connection', readLittleAtOnce);
    const endSockets = sockets?.(server);
    server.once('error', (error) => resolve({ ok: false, error: adviceOn(error, port) }));
    server.listen({ port, host: hostname, backlog: MOST_UNMET }, () => {
      const address = server.address();
      resolve({ ok: true, url: `http://localhost:${typeof address === 'object' && address?.port}`, close });
    });
  });
}
