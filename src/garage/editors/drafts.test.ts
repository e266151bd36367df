/*
 * Runs the sticker draft and the stripe draft without a page: each case puts a draft in a known
 * state, edits it through its methods and compares the outcome with plain values. The sticker
 * cases begin with one fresh sticker from a shared helper, so nothing carries over between them.
 * The last cases check which stripe kinds a model is offered and how step numbers become
 * read-outs.
 */
import { expect, test } from 'vitest';
import { BANNER, stripeDefaults } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { DecalDraft } from './stickers/DecalDraft';
import { readOuts } from './stripes/faixasLabels';
import { StripeDraft } from './stripes/StripeDraft';

function oneSticker(): DecalDraft {
  const draft = new DecalDraft();
  draft.begin('tovan01', null);
  draft.add('L');
  return draft;
}

// Growing from 38 cm takes the fine step to 40, and from 40 the coarse one to 44. Shrinking at 5
// stays at the limit, and 180° plus 5° wraps to −175°.
test.each([
  ['resize', 1, { s: 38 }, { s: 40 }],
  ['resize', 1, { s: 40 }, { s: 44 }],
  ['resize', -1, { s: 40 }, { s: 36 }],
  ['resize', -1, { s: 5 }, { s: 5 }],
  ['rotate', 1, { r: 180 }, { r: -175 }],
  ['rotate', -1, { r: -180 }, { r: 175 }],
] as const)('a sticker: %s by %i from %o', (step, way, before, after) => {
  const draft = oneSticker();
  draft.edit(() => before);
  draft[step](way);
  expect(draft.sticker).toMatchObject(after);
});

test('copies go to the other flank until there are four, and off and on again brings the same four back', () => {
  const draft = oneSticker();
  draft.edit(() => ({ x: 30, r: 20 }));
  // The fifth press must change nothing, and the second "off" below must not overwrite the
  // remembered set with null.
  for (let copy = 0; copy < 5; copy++) draft.duplicate();
  draft.turn(false);
  draft.turn(false);
  draft.turn(true);
  expect(draft.set?.stickers.map(({ f, x, r }) => `${f} ${x} ${r}`)).toEqual([
    'l 30 20',
    'r -30 -20',
    'l 30 20',
    'r -30 -20',
  ]);
  for (let left = 4; left > 0; left--) draft.remove();
  expect(draft.set).toBeNull();
});

test('a layer keeps its last part, and only its colours when its kind changes; a new one is an unused kind', () => {
  const draft = new StripeDraft();
  draft.setType('d');
  draft.togglePart(1);
  expect(draft.layer?.parts).toBe(1);
  draft.step('w', 1);
  draft.setType('a');
  expect(draft.layer).toEqual({ ...stripeDefaults('a'), c1: 'e11d48', c2: 'f3efe6' });

  const owned = ['fx:dupla', 'fx:numero'];
  // Three presses add only two layers to the first.
  for (let press = 0; press < 3; press++) draft.add(owned);
  expect([draft.layers.map(({ m }) => m), draft.firstLocked(owned)?.code]).toEqual([['a', 'g', 'b'], 'b']);
});

test.each([
  ['aero', true],
  ['besouro', false],
])('on the windscreen of %s there is a banner: %s', (model, offered) => {
  const draft = new StripeDraft();
  draft.begin(lookFrom({ model }));
  expect(draft.types.some(({ code }) => code === BANNER)).toBe(offered);
});

test('steps are read as centimetres and as a distance from the middle', () => {
  // Positions count from 17, so 10 reads as −7.
  expect(readOuts({ ...stripeDefaults('d'), w: 35, p: 10, o: 3 })).toMatchObject({ w: '90 cm', p: '−7', o: '1,5 cm' });
  expect(readOuts({ ...stripeDefaults('b'), w: 0, p: 17, o: 0 })).toMatchObject({ w: '3 cm', p: 'meio', o: 'sem' });
});
