/*
 * Plays one show evening through the headless game, with the server's clock set by hand, and reads
 * the page for what a player would see. The first test builds on the time set before all tests and
 * moves it past the show's end; the last one needs the banner of the next show that this leaves
 * behind. The tests between them check the formatting of times and colours without the page.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { setActiveLang } from '@/shell/text/texts';
import { drive } from '../../server/testing/testRuns';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { wordsAt } from '../../tests/support/game/pageWords';
import { refreshLive } from './liveClient';
import { fmtCountdown, fmtEventTime, liveThemeColors } from './liveShow';

const STEP_S = 0.25;

const headless = useHeadlessGame({ account: 'Ana', params: { date: 'server' } });

/** To a moment of Brasília, which the game then learns of. */
async function setTime(minute: string, seconds = 0): Promise<void> {
  const { backEnd, clock } = headless();
  backEnd.setTime(minute);
  backEnd.advance(seconds * 1000);
  // A poll already on its way is shared and may have begun before the new time was set, so the
  // second call is the one sure to ask afresh.
  for (let n = 0; n < 2; n++) await clock.runUntil(refreshLive(true));
  await headless().advance(0.2);
}

/** The device's clock stands still in tests, unless it is told to go on. */
async function pass(seconds: number): Promise<void> {
  for (let step = 0; step < seconds; step += STEP_S) {
    // The device's clock and the game's go on in equal small steps, so that timers and the time
    // left stay together.
    vi.setSystemTime(Date.now() + STEP_S * 1000);
    await headless().advance(STEP_S);
  }
}

beforeAll(async () => {
  // Forty seconds before the start; the five looks below use up 25 of them, which is why the
  // banner then reads 00:1x.
  await setTime('2026-10-16 19:59', 20);
  // Nothing of the show is seen over the lobby's own popup, which the new day may bring again.
  for (let look = 0; look < 5; look++) {
    await pass(5);
    for (const later of document.querySelectorAll<HTMLElement>('#daily:not(.hidden) #daily-later')) later.click();
  }
});

test('a show is announced, counted down, greeted once, and ends with what it has brought', async () => {
  const { backEnd, game } = headless();
  expect(elById('lvs-banner').parentElement).toBe(elById('menu-list').parentElement);
  expect(wordsAt('#lvs-banner')).toMatch(/começa em Sexta em Dobro00:1\d OURO x2 🌃Noite do Neon$/);

  // A count stays 1.1 s and is looked for every half second, so each number is met, often twice.
  // The set drops repeats but keeps their order.
  const counted = new Set<string | undefined>();
  for (let half = 0; half < 40 && !document.querySelector('#lvs-layer > .lvs-splash'); half++) {
    await pass(0.5);
    counted.add(wordsAt('#lvs-layer > .lvs-count b'));
  }
  expect([...counted].filter(Boolean)).toEqual(['10', '9', '8', '7', '6', '5', '4', '3', '2', '1']);
  expect(wordsAt('#lvs-layer > .lvs-splash')).toBe(
    'Começou! Todas as salas Sexta em Dobro Ouro x2 · 60 min de caos 🟡Ouro x2🌃Noite do Neon',
  );
  expect(wordsAt('#lvs-banner')).toContain('Ao vivo agora');

  await pass(5);
  // One minute in is still within the two minutes for a splash, so its absence shows that the show
  // was marked as seen.
  await setTime('2026-10-16 20:01');
  expect(document.querySelector('#lvs-layer > .lvs-splash')).toBeNull();

  const ana = backEnd.withToken(game.account.token ?? '');
  await ana.ok('POST /api/progress/run', await drive(backEnd, ana, 6000));
  // Stands in for an open dialog, which holds back the end card.
  const dialog = document.createElement('div');
  dialog.className = 'support';
  document.body.append(dialog);
  await setTime('2026-10-16 21:00', 1);
  await pass(1.5);
  expect(document.querySelector('#lvs-layer > .lvs-end')).toBeNull();
  dialog.remove();
  // With no show near, it is looked for only now and then.
  for (let second = 0; second < 31 && !document.querySelector('#lvs-layer > .lvs-end'); second++) await pass(1);
  expect(wordsAt('#lvs-layer > .lvs-end')).toMatch(/Você ganhou 120 de ouro no evento Próxima: Sexta em Dobro/);
  // Longer than the 6.5 s that the card stays.
  await pass(8);
  expect(document.querySelector('#lvs-layer > .lvs-end')).toBeNull();
});

// Time left is rounded up: 3,599,001 ms become 3600 s and so "1h00". A full day gives an empty
// text, and time below zero counts as none.
test.each([
  [-5, '00:00'],
  [59_000, '00:59'],
  [3_599_001, '1h00'],
  [86_399_000, '23h59'],
  [86_400_000, ''],
])('%i ms are written as "%s"', (ms, text) => expect(fmtCountdown(ms)).toBe(text));

test('a time within the week has its weekday, a later one its date; a host has colours of their own', () => {
  const DAY_MS = 86_400_000;
  expect(fmtEventTime(Date.now() + 5 * DAY_MS)).toMatch(/^[a-zá]{3} \d\d:\d\d$/);
  expect(fmtEventTime(Date.now() + 7 * DAY_MS)).toMatch(/^\d\d\/\d\d \d\d:\d\d$/);
  // The host's hue wins over the theme, and the second colour wraps round the circle: 330 + 50 -
  // 360 = 20. Without a hue, "constructor", which every plain object inherits, must not pass for a
  // theme.
  expect(liveThemeColors('constructor', 330)).toEqual(['hsl(330 95% 58%)', 'hsl(20 100% 70%)']);
  expect(liveThemeColors('constructor')).toEqual(liveThemeColors('abuso'));
});

test('the banner follows a change of language at once', () => {
  // Nothing is awaited here: the change of language has to repaint within the call itself.
  setActiveLang('en', { 'show.startsIn': 'starts in', 'dado.txt.Noite do Neon': 'Neon Night' });
  expect(wordsAt('#lvs-banner')).toMatch(/starts in .* OURO x2 🌃Neon Night$/);
});
