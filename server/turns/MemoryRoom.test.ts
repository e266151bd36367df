/*
 * Fills rooms until loads are given up, once with large bodies and once with many tiny pieces.
 */
import { expect, test } from 'vitest';
import { Load, MemoryRoom } from './MemoryRoom';

const MB = 1024 * 1024;

test('whoever stalls with large bodies loses the oldest of them, and nobody else any', () => {
  const room = new MemoryRoom();
  const ended: string[] = [];
  const begin = (name: string, address: string) => {
    const load = new Load(address, () => ended.push(name));
    room.hold(load, 3 * MB);
    return load;
  };
  begin('ana', '10.0.0.1');
  room.hold(begin('done', '10.0.0.2'), 0);
  // Behind one customer's addresses, of which each is a network of its own.
  for (let nth = 0; nth < 22; nth++) begin(`stalled ${nth}`, `2001:db8:1:${nth}::`);
  // Ana and 20 stalled bodies take a little over 63 MB; the 21st and the 22nd each pass 64 MB and
  // cost the oldest.
  expect(ended).toEqual(['stalled 0', 'stalled 1']);
});

test('what comes letter by letter fills the room long before its bytes do', () => {
  const room = new MemoryRoom(1);
  let ended = 0;
  const load = new Load('10.0.0.1', () => ended++);
  // At 401 bytes a letter, 1 MB is passed at letter 2615, well before the loop would end.
  for (let letters = 1; letters < MB / 100 && ended === 0; letters++) room.hold(load, letters, letters);
  expect(ended).toBe(1);
});
