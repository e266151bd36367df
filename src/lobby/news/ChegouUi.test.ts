// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { pressAt } from '../../../tests/support/game/pageWords';
import { type ChegouRecord, countdownText } from './arrivalBoxes';
import { ChegouUi } from './ChegouUi';
import { openNews } from './newsButton';

// The mock is hoisted above the imports, so ChegouUi gets this stub and no real notes open.
vi.mock('./newsButton', () => ({ openNews: vi.fn() }));

/**
 * The two items lie on either side of the limit: 150 letters stay whole, 151 become 147 and three
 * dots. The tag in the channel's name must come out as text.
 */
const RELEASE = { canal: '<i>', versao: '2.0', data: 'hoje', titulo: 'Oi', itens: ['a'.repeat(150), 'b'.repeat(151)] };
/**
 * The time left is 1 h 1 min 5 s; the spare seconds keep the minute unchanged through the 4 s that
 * the test lets pass.
 */
const WEEK = { logged: true, open: true, left: 3_665_000, opensIn: 0, off: 50, slots: 6 };

const texts = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);

const open = (record: ChegouRecord) => new ChegouUi({ audio: { graph: null } } as Game).open(record);

beforeEach(() => {
  vi.useFakeTimers();
  document.body.replaceChildren();
});

test('a release opens after its charge, shortened and escaped, and leads to the notes', async () => {
  open({ release: RELEASE, shop: { deals: [], fresh: [] } });
  // A single box takes the singular hint and has no button to open all.
  expect([texts('.ch-hint'), texts('[data-a="all"]')]).toEqual([['Toque na caixa para abrir.'], []]);
  pressAt('.ch-face');
  // The content must not show while the box still charges; 20 ms later it is there.
  await vi.advanceTimersByTimeAsync(410);
  expect(texts('.ch-content')).toEqual([]);
  await vi.advanceTimersByTimeAsync(20);
  expect(texts('.ch-content small')).toEqual(['<i> 2.0 · hoje']);
  expect(texts('.news-items li')).toEqual(['a'.repeat(150), `${'b'.repeat(147)}...`]);
  pressAt('[data-a="news"]');
  expect(openNews).toHaveBeenCalledOnce();
  // No wait is needed, since leaving for another screen skips the closing delay.
  expect(texts('#chegou')).toEqual([]);
});

test('"Abrir tudo" opens what is still sealed, each box once, and then goes', async () => {
  const shop = { deals: [], fresh: [{ id: 'a', name: '<b>Cromo' }] };
  open({ release: RELEASE, shop, galpao: { ...WEEK, stamp: Date.now() } });
  // This box is already opening when all are asked for, so just the other two are left to the
  // loop.
  pressAt('[data-k="shop"] .ch-face');
  pressAt('[data-a="all"]');
  await vi.advanceTimersByTimeAsync(4000);
  expect(texts('.ch-content .btn')).toEqual(['Ver todas as novidades', 'Ir para a loja', 'Abrir o Galpão']);
  expect(texts('[data-k="shop"] p')).toEqual(['Chegou na loja: <b>Cromo']);
  expect([texts('.ch-left'), texts('[data-a="all"]')]).toEqual([['1 h 01 min'], []]);
});

test('without anything new there is no box', () => {
  open({ release: null, shop: { deals: [], fresh: [] } });
  expect(texts('#chegou')).toEqual([]);
});

test('countdowns', () => {
  // 90,061 s are 1 d 1 h 1 min 1 s, and from a day on the minutes are dropped. Begun minutes do
  // not count, and a time that has passed shows as zero.
  expect([90_061_000, 60_000, 59_000, -5].map(countdownText)).toEqual(['1 d 1 h', '1 min', '0 min', '0 min']);
});
