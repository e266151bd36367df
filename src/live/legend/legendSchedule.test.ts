/*
 * Pins down the schedule that game and server must work out alike: the hash, the hours, the
 * spacing of stretches, the form of a ticket and the places of gems. Fixed seeds and times make
 * each result repeatable, so a changed hash or key text shows up here.
 */
import { expect, test } from 'vitest';
import { gemSpot, LENDA_TUNING, lendaHash, parseRunTicket, planTerror } from './legendSchedule';

const SEED = '0123456789abcdef';
/** 20 October 2026, at that Brasília time. */
const at = (time: string) => Date.parse(`2026-10-20T${time}-03:00`);

test('the hash is the same on every device', () => {
  expect(lendaHash('abc')).toBe(0.5401471871882677);
});

// The first minute counts and the last does not: 01:44:59 is minute 104, below 105, and 05:00:00
// is minute 300, already outside.
test.each([
  ['01:44:59', false],
  ['01:45:00', true],
  ['04:59:59', true],
  ['05:00:00', false],
])('a run that starts at %s is haunted: %s', (time, isHaunted) => {
  expect(planTerror(SEED, at(time), 2e6, false).length > 0).toBe(isHaunted);
});

test('stretches begin early in their blocks, leave ordinary road between them, and come more often at Halloween', () => {
  const { block, offMin, offSpan, length } = LENDA_TUNING.terror;
  const [usual, halloween] = [false, true].map((event) => planTerror(SEED, at('03:00:00'), 2e6, event));
  for (const stretches of [usual, halloween]) {
    stretches.forEach(({ start, end }, i) => {
      expect(end - start).toBe(length);
      expect(start % block).toBeGreaterThanOrEqual(offMin);
      expect(start % block).toBeLessThan(offMin + offSpan);
      expect(start - (stretches[i - 1]?.end ?? 0)).toBeGreaterThanOrEqual(1500);
    });
  }
  // The chance is three times as high, but the gap rule drops stretches that follow too closely,
  // so less than triple is asked for.
  expect(halloween.length).toBeGreaterThan(1.5 * usual.length);
});

test.each([
  [`1792000000000.7.${SEED}.sign`, { rand: SEED, at: 1792000000000 }],
  [`1792000000000.${SEED}.sign`, null],
  [`1792000000000.7.${SEED}0.sign`, null],
  [`1792000000000.7.${SEED.toUpperCase()}.sign`, null],
  [`0.7.${SEED}.sign`, null],
  [null, null],
])('the ticket %j gives %j', (ticket, parsed) => {
  expect(parseRunTicket(ticket)).toEqual(parsed);
});

test('gems lie in rows of eight, the last one 3,105 m into the zone', () => {
  const zone = { k: 4, start: 41_500 };
  const lanes = Array.from({ length: LENDA_TUNING.glitch.gems }, (_, i) => gemSpot(zone, i).lane);
  // 120 + 15 × 199 = 3105, which stays inside the zone's 3200 m.
  expect(gemSpot(zone, 199).d - zone.start).toBe(3105);
  expect(new Set(lanes)).toEqual(new Set([0, 1, 2, 3]));
  // `i - (i % 8)` is the first gem of the row: gem 13 is compared with gem 8.
  lanes.forEach((lane, i) => void expect(lane).toBe(lanes[i - (i % 8)]));
});
