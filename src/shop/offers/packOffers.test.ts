import { expect, test } from 'vitest';
import { packOffer } from './packOffers';

const HOUR = 3_600_000;

test.each([
  // hours after the first offer, what the account owns, the pack, and the hours that it still lasts
  [0, [], 'starter', 24],
  [24, [], undefined, undefined],
  [72, [], undefined, undefined],
  [80, [], 'comeback', 16],
  [80, ['comeback'], undefined, undefined],
  [80, ['starter'], undefined, undefined],
  [96, [], undefined, undefined],
])('after %d h with %j', (hours, owned, item, left) => {
  const now = hours * HOUR;
  const offer = packOffer(0, owned, now);
  expect([offer?.item, offer && (offer.ends - now) / HOUR]).toEqual([item, left ?? null]);
});
