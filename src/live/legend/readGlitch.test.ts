/*
 * Runs frames through the reader: a sound zone comes back as it was, a `win` with gaps gets
 * defaults, and wrong types, order, length, keys or kinds give null.
 */
import { expect, test } from 'vitest';
import { readGlitchNews } from './readGlitch';

const ZONE = { a: 'on', k: '7-1', signs: 30_000, start: 31_500, end: 34_700, by: 'Ana' } as const;

test.each([
  [ZONE, ZONE],
  [{ ...ZONE, end: ZONE.start + 20_000 }, null],
  [{ ...ZONE, signs: 32_000 }, null],
  [{ ...ZONE, start: '31500' }, null],
  [{ ...ZONE, k: '' }, null],
  [
    { a: 'win', k: '7-1', name: 'Ana', gems: 'abc' },
    { a: 'win', k: '7-1', name: 'Ana', gems: 0, me: false, tag: false },
  ],
  [
    { a: 'off', k: '7-1', more: 1 },
    { a: 'off', k: '7-1' },
  ],
  [{ a: 'end', k: '7-1' }, null],
])('the frame %j is read as %j', (frame, news) => {
  expect(readGlitchNews(frame)).toEqual(news);
});
