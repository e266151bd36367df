import { beforeAll, expect, test, vi } from 'vitest';
import { clear } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { toMenu } from '@/flow/run/returnToMenu';
import { eventState } from '@/shell/launch/currentEvent';
import { logRun, type Run } from '../../../server/runs/runLog';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsAt } from '../../../tests/support/game/pageWords';
import { refreshEvents } from './eventsClient';

/** The client looks at the clock every 15 s. */
const A_LOOK_S = 16;
const ANSWERED_S = 0.5;

const headless = useHeadlessGame({ account: 'Ana', params: { date: 'server' } });

const rootClass = () => document.documentElement.className;
const toasts = () => [...document.querySelectorAll('.toast-item')].map(({ textContent }) => textContent?.trim());

/** Just before this minute of Brasília ends. */
async function setTimeNearEnd(minute: string): Promise<void> {
  const { backEnd, clock, game } = headless();
  backEnd.setTime(minute);
  backEnd.advance(59_900);
  // An answer that is on its way tells of the time before.
  for (let n = 0; n < 2; n++) await clock.runUntil(refreshEvents(game.events));
}

async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    elById(selector).click();
    await headless().advance(ANSWERED_S);
  }
}

function drive(run: Partial<Run>): void {
  const { backEnd, game } = headless();
  const accountId = backEnd.backEnd.store.get<{ id: number }>`SELECT id FROM accounts WHERE name = 'Ana'`?.id;
  const startedAt = backEnd.backEnd.clock.now();
  const usual = { mode: 'classic', distance: 0, seconds: 60, nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 };
  logRun(backEnd.backEnd, { ...usual, model: game.look.model, startedAt, accountId, ...run } as Run, 0);
}

beforeAll(async () => {
  const { backEnd, clock, game } = headless();
  vi.spyOn(Date, 'now').mockImplementation(() => backEnd.backEnd.clock.now());
  await clock.runUntil(game.screens.events.warm());
});

test('an announced event begins on an open page and dresses it; the switch takes off the look alone', async () => {
  await setTimeNearEnd('2026-10-22 23:59');
  expect(wordsAt('#ev-banner b')).toContain('Em breve: Halloween');
  await headless().advance(A_LOOK_S);
  const { season } = headless().game;
  expect([wordsAt('#ev-banner .evb-short'), wordsAt('#ev-banner small')]).toEqual([
    'Halloween',
    '0/8 missões · termina em 9d 23h',
  ]);
  expect([rootClass(), season.skyKey !== '', isUnhidden(elById('ev-vis'))]).toEqual([
    expect.stringContaining('ev-on ev-t-halloween'),
    true,
    true,
  ]);
  await press('ev-vis');
  expect([rootClass().includes('ev-'), season.skyKey, isUnhidden(elById('ev-banner'))]).toEqual([false, '', true]);
  await press('ev-vis');
});

test('a question that found no server is put again soon', async () => {
  const { game, clock } = headless();
  const network = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'));
  await clock.runUntil(refreshEvents(game.events));
  network.mockRestore();
  const known = eventState()?.at;
  await headless().advance(3 * A_LOOK_S);
  expect(eventState()?.at).toBeGreaterThan(known ?? Infinity);
});

test('a mission that runs have filled is claimed once, and the shop sells for gold', async () => {
  const { game, backEnd } = headless();
  drive({ distance: 12_390, nearMisses: 130 });
  toMenu(game);
  await headless().advance(ANSWERED_S);
  expect(wordsAt('#ev-banner .evb-go')).toBe('1 prêmio');
  await press('ev-banner');
  expect(wordsAt('.ev-missions .num')).toBe('12,3 / 25 km');
  await press('ev-claim-near120');
  expect([game.account.owned.includes('paint:hw26_abobora'), toasts().at(-1)]).toEqual([
    true,
    'Pintura Abóbora Neon · é seu para sempre (Garagem)',
  ]);
  await press('ev-buy-neon:hw26_fantasma');
  expect([game.account.owned.includes('neon:hw26_fantasma'), toasts().at(-1)]).toEqual([
    false,
    'Ouro insuficiente: falta juntar 2.000.',
  ]);
  backEnd.give('Ana', { gold: 3000 });
  await press('ev-buy-neon:hw26_fantasma');
  expect(game.account.owned).toContain('neon:hw26_fantasma');
  await press('ev-close');
});

test('after the end the prizes are left over, and another player sees none of them', async () => {
  const { game } = headless();
  drive({ distance: 20_000 });
  await setTimeNearEnd('2026-11-01 23:59');
  await headless().advance(A_LOOK_S);
  expect([wordsAt('#ev-banner .evb-short'), rootClass().includes('ev-')]).toEqual(['Prêmios do Halloween', false]);
  await press('ev-banner', 'ev-claim-distance25');
  expect(game.account.owned).toContain('neon:hw26_abobora');
  drive({});
  clear(game.account);
  expect(eventState()?.leftover).toBeNull();
  await headless().advance(ANSWERED_S);
  expect([isUnhidden(elById('ev-banner')), isUnhidden(elById('ev-panel'))]).toEqual([false, false]);
});
