/*
 * Plays one short round: once flood has paid 1, each name has one waiting, and flood stands
 * farthest from its turn.
 */
import { expect, test } from 'vitest';
import { FairLine } from './FairLine';

test('when all ask for as much, whoever has had turns is turned away before a newcomer', () => {
  const line = new FairLine<string>();
  for (const name of ['flood', 'bia', 'flood']) line.add([name], name);
  line.next()?.pay(1);
  line.add(['ana'], 'ana');
  expect([line.dropLast(), line.next()?.who]).toEqual(['flood', 'bia']);
});
