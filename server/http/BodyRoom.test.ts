import { expect, test } from 'vitest';
import { BodyRoom, SentBody } from './BodyRoom';

const MB = 1024 * 1024;

test('whoever stalls with large bodies loses the oldest of them, and nobody else any', () => {
  const room = new BodyRoom();
  const ended: string[] = [];
  const begin = (name: string, address: string) => {
    const body = new SentBody(address, () => ended.push(name));
    room.add(body, new Uint8Array(3 * MB));
    return body;
  };
  const ana = begin('ana', '10.0.0.1');
  const done = begin('done', '10.0.0.2');
  room.remove(done);
  // Behind one customer's addresses, of which each is a network of its own.
  const stalled = Array.from({ length: 22 }, (_, nth) => begin(`stalled ${nth}`, `2001:db8:1:${nth}::`));
  expect([ended, stalled[0].pieces, ana.pieces.length]).toEqual([['stalled 0', 'stalled 1'], [], 1]);
});

test('a body that comes letter by letter fills the room long before its bytes do', () => {
  const room = new BodyRoom();
  let ended = 0;
  const body = new SentBody('10.0.0.1', () => ended++);
  for (let letter = 0; letter < MB && ended === 0; letter++) room.add(body, new Uint8Array(1));
  expect(ended).toBe(1);
});
