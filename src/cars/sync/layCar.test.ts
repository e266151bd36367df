/*
 * Pins down how a player's picks are laid over a look that has changed elsewhere in the meantime.
 * Each row gives `layLook` the present look, the one before the picks and the one sent, and names
 * the look that must come out. A separate test does the same for `layCar`, which handles a car's
 * `look` and `own` together.
 */
import { expect, test } from 'vitest';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { layCar, layLook } from './layCar';

const RED = { model: 'kaze', paint: 'red' };

test.each<[string, Record<'now' | 'was' | 'sent' | 'laid', Partial<CarLook>>]>([
  [
    'one pick leaves the rest as another device has made it',
    {
      now: { ...RED, neon: 'green', tint: 'limo' },
      was: RED,
      sent: { ...RED, wheels: 'gold' },
      laid: { ...RED, neon: 'green', tint: 'limo', wheels: 'gold' },
    },
  ],
  [
    'without a pick even another model stands',
    { now: { model: 'ryu' }, was: RED, sent: { ...RED, dk: '' }, laid: { model: 'ryu' } },
  ],
  [
    'a car of another model is chosen whole',
    { now: { ...RED, neon: 'green' }, was: RED, sent: { model: 'ryu' }, laid: { model: 'ryu' } },
  ],
  [
    'so is one that was changed while another device has gone over to the next',
    { now: { model: 'ryu' }, was: RED, sent: { ...RED, wheels: 'gold' }, laid: { ...RED, wheels: 'gold' } },
  ],
  [
    'a design of two stripes is not mixed with one of three',
    {
      now: { ...RED, fa1: 'x', fa2: 'y', fa3: 'z' },
      was: { ...RED, fa1: 'a' },
      sent: { ...RED, fa1: 'a', fa2: 'b' },
      laid: { ...RED, fa1: 'a', fa2: 'b' },
    },
  ],
])('%s', (_, { now, was, sent, laid }) => {
  // Fills each row up with the default look, so that a row names only the fields that matter while
  // the comparison still covers the whole look.
  const whole = (look: Partial<CarLook>): CarLook => ({ ...lookFrom({}), ...look });
  expect(layLook(whole(now), whole(was), whole(sent))).toEqual(whole(laid));
});

test('a pick counts too for the car that is there once a lent paint has gone back', () => {
  const [look, own] = [lookFrom({ ...RED, paint: 'blue' }), lookFrom({ ...RED, neon: 'green' })];
  // Only the first argument has an `own`; the tint from the third must reach both looks, while
  // each keeps its own paint.
  const picked = layCar({ look, own }, { look: lookFrom(RED) }, { look: lookFrom({ ...RED, tint: 'limo' }) });
  expect(picked).toMatchObject({
    look: { paint: 'blue', tint: 'limo' },
    own: { paint: 'red', neon: 'green', tint: 'limo' },
  });
});
