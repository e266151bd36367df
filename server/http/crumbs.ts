// A body may come in chunks, and one of a single byte takes as long to read as a packet: a few lines could keep the thread
// busy with them. No game and no proxy sends many so small, so a line that does is ended.
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';

const CRUMB_BYTES = 64;
const MOST_CRUMBS = 100;
/** Node takes sixteen times as much from a line at once, and what has been taken is read to its end. */
const READ_BYTES = 4096;

/** To be called with every new connection. */
export function readLittleAtOnce(socket: Socket): void {
  const push = socket.push.bind(socket);
  socket.push = (bytes: Buffer | null) => {
    if (!bytes || bytes.length <= READ_BYTES) return push(bytes);
    push(bytes.subarray(0, READ_BYTES));
    return !socket.destroyed && socket.push(bytes.subarray(READ_BYTES));
  };
  // Node's parser goes past all this until somebody else listens too.
  const listen = () => {};
  socket.on('data', listen).off('data', listen);
}

/** To be called with every request as soon as it is there. */
export function endIfCrumbled(request: IncomingMessage, response: ServerResponse): void {
  if (request.headers['transfer-encoding'] === undefined) return;
  // What comes after the answer is not counted.
  response.shouldKeepAlive = false;
  const push = request.push.bind(request);
  let crumbs = 0;
  request.push = (chunk: Buffer | null) => {
    if (chunk && chunk.length < CRUMB_BYTES && ++crumbs > MOST_CRUMBS) request.destroy();
    return push(chunk);
  };
}
