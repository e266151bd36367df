import { expect, test } from 'vitest';
import { goalDestination } from './goalDestination';

test('only the beginning of a mission id counts, and any other mission is driven in a record run', () => {
  const ids = ['chase3', 'escape_10', 'online1', 'dailyRun', 'kmDaily', 'noescape', ''];
  expect(ids.map((id) => goalDestination(id).to).join()).toBe('chase,chase,online,daily,record,record,record');
});
