/*
 * Checks planGrid against a table of card counts and fitting columns, comparing the whole plan
 * each time.
 */
import { expect, test } from 'vitest';
import { planGrid } from './gridBalance';

/**
 * Three columns need 3 * 208 - 8 = 616, which planGrid turns back into (616 + 8) / 208 = 3.
 */
const columnsThatFit = (columns: number) => ({ width: columns * 208 - 8, gap: 8, least: 200, mostColumns: 99 });

test.each([
  { cards: 4, fit: 3, columns: 2, packSpan: 1, lastFillsRow: false, single: false },
  { cards: 7, fit: 3, columns: 3, packSpan: 3, lastFillsRow: true, single: false },
  { cards: 5, fit: 4, columns: 3, packSpan: 2, lastFillsRow: false, single: false },
  { cards: 1, fit: 3, columns: 1, packSpan: 1, lastFillsRow: false, single: true },
])('$cards cards where $fit columns fit stand in $columns', ({ cards, fit, ...plan }) => {
  expect(planGrid(cards, columnsThatFit(fit))).toEqual(plan);
});
