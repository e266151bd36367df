// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { setActiveLang } from '@/shell/text/texts';
import { alertsWithoutRow } from '../../../tests/support/game/alertRows';
import { installPage } from '../../../tests/support/game/page';
import { Hud, showScreen } from '../Hud';
import { bigPopup, nearMiss, showToast } from '../race/Notices';
import { setDetector, setPursuit, setRearAlert, setTicker } from '../race/RaceWidgets';
import { setRadioAlertMode } from './alertModes';
import { setHudStyle } from './alertStrip';

let hud: Hud;

/** The cards that are on after the next tick, with their numbers. */
function cards(): Record<string, string | null> {
  // One strip tick is exactly 125 ms, so the faked clock fires it once and the cards show what was
  // set just before. A card that is switched off stays in the page with `hs-off`, which is why it
  // has to be filtered out.
  vi.advanceTimersByTime(125);
  const on = [...document.querySelectorAll<HTMLElement>('.hs-card:not(.hs-off)')];
  return Object.fromEntries(on.map((card) => [card.dataset.k, card.textContent]));
}

// The clock is faked before `setHudStyle` starts its interval; an interval started on the real
// clock would not move with `advanceTimersByTime`.
beforeEach(() => {
  vi.useFakeTimers();
  installPage();
  hud = new Hud();
  showScreen(hud, 'race');
  setRadioAlertMode('all');
  setHudStyle('simple');
});
// The strip and its timer live in module variables and outlast a test. Going back to the default
// style stops the timer and drops the cards while the faked clock still stands.
afterEach(() => {
  setHudStyle('default');
  setActiveLang('pt-BR', null);
  vi.useRealTimers();
});

// With `key`, the ticker's filter and the check in `shownPopup` take away `next` and `combo`, but
// the toast stays. With `min`, the rear alert counts only while it is both police and urgent, so
// `40` comes back in the last row.
test.each([
  ['all', false, { police: '40', chase: '0:42', radar: '3', next: '1230', combo: '3', toast: '' }],
  ['key', false, { police: '40', chase: '0:42', radar: '3', toast: '' }],
  ['min', false, { radar: '3' }],
  ['min', true, { police: '40', radar: '3' }],
] as const)('with %s alerts and the police urgent=%s, the strip shows %j', (mode, urgent, expected) => {
  setRadioAlertMode(mode);
  setRearAlert(hud, 'POLÍCIA · 40 m', 'police', urgent);
  setPursuit(hud, 0.3, 42);
  setDetector(hud, true, 'Ka', 0.5);
  setTicker(hud, 'Ponte', 1230);
  nearMiss(hud, 3);
  showToast(hud, 'Oi');
  expect(cards()).toEqual(expected);
});

// `escape`, `cop` and `combo` all read the one popup, so the second popup swaps one card for
// another. The last `cards()` call is there for its tick: without it the strip would not have read
// the new values, and the comparison would prove nothing.
test('a card follows its alert, and nothing is written while that stands still', () => {
  bigPopup(hud, 'Escapou!', '', 'escape');
  expect(cards()).toEqual({ escape: '' });
  bigPopup(hud, 'Reforço!', '', 'police');
  setPursuit(hud, 0.3, 42);
  expect(cards()).toEqual({ cop: '', chase: '0:42' });
  const before = elById('hs-strip').outerHTML;
  setPursuit(hud, 0.31, 41.5);
  cards();
  expect(elById('hs-strip').outerHTML).toBe(before);
});

test('in another language the cards are renamed', () => {
  nearMiss(hud, 1);
  expect(cards()).toEqual({ combo: '1' });
  setActiveLang('en', { 'race.hs.combo': 'Near miss' });
  expect(cards()).toEqual({ combo: '1' });
  expect(document.querySelector<HTMLElement>('.hs-card')?.title).toBe('Near miss');
});

// Two rows are listed and `+6` stands for the rest, so the total is 2 + 6 = 8.
test("a room's board gives the place among all its players, listed or not", () => {
  const rows = '<p class="row"></p><p class="row me"><i class="pos">2</i></p><p class="row more">+6</p>';
  mountMarkup(`<div id="mp-board">${rows}</div>`, elById('hud-lcol'));
  expect(cards()).toEqual({ room: '2/8' });
});

test("whatever the page has among the HUD's alerts is a row of their table", () => {
  expect(alertsWithoutRow()).toEqual([]);
});
