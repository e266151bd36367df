// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { dualPriceHtml, fmtAmount, fmtBRL, gemsHtml, missingText, noGoldPrice, updateWalletChip } from './currency';

// Amounts are cut and not rounded, so 2.9 gives 2; what is missing or not a number counts as 0.
test('amounts are whole, never negative, and agree with their words', () => {
  expect([-5, 2.9, undefined, Number.NaN, 1500].map((amount) => fmtAmount(amount))).toEqual([
    '0',
    '2',
    '0',
    '0',
    '1.500',
  ]);
  expect([missingText('gems', 1), missingText('gems', 3), missingText('gold', 1)]).toEqual([
    'Falta 1 diamante',
    'Faltam 3 diamantes',
    'Falta 1 de ouro',
  ]);
  expect(String(gemsHtml(12))).toContain('aria-label="12 diamantes"');
});

// In the second row the older field `coins` counts as gems: 50 equals the former 50, so nothing is
// struck through.
test.each([
  [{ gold: 0, gems: 50 }, { gems: 80 }, '<s>80</s>50'],
  [{ gold: 1000, coins: 50 }, { gold: 1000, gems: 50 }, '1.000ou50'],
  [{}, undefined, ''],
])('the price %o, formerly %o, reads %j', (price, oldPrice, text) => {
  // Strips every tag except `<s>` and `</s>`, so that the struck price can still be told from the
  // new one.
  expect(String(dualPriceHtml(price, oldPrice)).replace(/<(?!\/?s>)[^>]*>/g, '')).toBe(text);
});

test('prices in reais keep their cents, and a price without gold is told apart', () => {
  expect(fmtBRL(4.9)).toMatch(/^R\$\s4,90$/);
  expect([{ gems: 5 }, { gold: 1 }, null].map(noGoldPrice)).toEqual([true, false, true]);
});

// The same chip goes through all three updates. The first one fills it, note included, and must
// then replace that note instead of adding another; 0 takes it away.
test('a wallet notes pending gems once, for as long as there are any', () => {
  const chip = document.createElement('div');
  const texts = [25, 1500, 0].map((gemsPending) => {
    updateWalletChip(chip, { coins: 12, gemsPending });
    return chip.querySelector('.w-gems')?.textContent;
  });
  expect(texts).toEqual(['12+25 a liberar', '12+1.500 a liberar', '12']);
});
