/*
 * Two callers leave their long answers unread on a real server while a third reads its own, with
 * countUnread holding them against one MemoryRoom. The answer that was asked for first is cut off,
 * and the other two arrive whole.
 */
import { once } from 'node:events';
import { createServer, get, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { expect, onTestFinished, test } from 'vitest';
import { MemoryRoom } from '../turns/MemoryRoom';
import { countUnread } from './unreadAnswer';

/** More than the system takes from the server for a caller who does not read. */
const LONG = 'x'.repeat(24 * 1024 * 1024);

test.each(['whole', 'in pieces'])('of answers %s, one that is never read ends for others that are', async (how) => {
  const room = new MemoryRoom(50);
  const server = createServer((request, response) => {
    countUnread(room, request.url ?? '', response);
    if (how === 'in pieces') response.write(LONG);
    response.end(how === 'whole' ? LONG : '');
  }).listen(0);
  onTestFinished(() => void server.close().closeAllConnections());
  await once(server, 'listening');
  const ask = async (path: string): Promise<IncomingMessage> => {
    const { port } = server.address() as AddressInfo;
    const [answer] = await once(get({ port, path, agent: false }), 'response');
    return answer;
  };
  // The response event comes with the headers, so both bodies are still unread when the third
  // request is made.
  const deaf = [await ask('/deaf'), await ask('/deaf')];
  expect(await text(await ask('/ana'))).toHaveLength(LONG.length);
  await expect(text(deaf[0])).rejects.toThrow('aborted');
  expect(await text(deaf[1])).toHaveLength(LONG.length);
});
