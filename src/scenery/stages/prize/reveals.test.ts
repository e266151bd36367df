// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { closeDialogs } from '@/base/dom/dialogs';
import { html } from '@/base/dom/html';
import { type StageSpec, vaultFor } from '../rewardStage';
import { hideStageHold, holdStage } from '../stageHold';
import * as inSpace from './prizeReveal';
import { chargeGlow, openingClock, prizeTiming } from './prizeTimeline';
import * as asPicture from './stillReveal';

/**
 * The title and the item hold what looks like markup, so the tests can see that it is shown as
 * text. The model is of the highest tier, with the longest shake and charge.
 */
const SPEC: StageSpec = {
  model: 'cofre_l',
  color: 0x00ff7f,
  title: '<b>Ana</b>',
  items: [{ icon: html`<i></i>`, big: html`${'<img src=x>'}`, small: '1 < 2' }],
  quality: 'high',
  calm: false,
  photo: false,
};

const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const stages = () => document.querySelectorAll('.st3-stage').length;
/**
 * Goes to the window, where the overlay listens for Enter.
 */
const press = (key: string) => dispatchEvent(new KeyboardEvent('keydown', { key }));

// The clock is faked along with the timers, which `until` relies on. The line of reveals lives in
// its module and outlasts a test, so a reveal left open would hold back those of later tests.
beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="app"><button id="behind"></button></div>';
});

// The amounts lie on both sides of a limit, as 219 and 220 do, and a negative one gets the
// smallest vault.
test.each([
  [-5, 'cofre_p', 5, 0x5fe3ff],
  [219, 'cofre_p', 5, 0x5fe3ff],
  [220, 'cofre_p', 8, 0x5fe3ff],
  [1300, 'cofre_m', 14, 0x5fe3ff],
  [13_899, 'cofre_g', 20, 0x5fe3ff],
  [13_900, 'cofre_l', 23, 0xffb02e],
])('%i gems come in %s', (amount, model, gems, color) => expect(vaultFor(amount)).toEqual({ model, gems, color }));

// The shorter hold asked for first must not end the longer one: the cover is still there at 900 ms
// and gone by 1300.
test('the page is dark once, for as long as was asked for last', async () => {
  holdStage(100);
  holdStage(1000);
  await vi.advanceTimersByTimeAsync(900);
  expect(document.querySelectorAll('.st3-hold')).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(400);
  expect(document.querySelectorAll('.st3-hold')).toHaveLength(0);
  hideStageHold();
});

// There is no GPU here, so the stage in space has only its card to show.
test.each([
  ['a picture', asPicture, 1620],
  ['a stage without a GPU', inSpace, 0],
])('%s: two prizes come one after the other, and each closes with a key', async (_, { playStage }, cardMs) => {
  const closed: number[] = [];
  void playStage(SPEC).then(() => closed.push(1));
  void playStage({ ...SPEC, title: 'Bia', button: 'Fechar' }).then(() => closed.push(2));
  // The picture's card comes after 520 ms of arrival and 1.1 s of shaking, hence 1620; without a
  // GPU it comes at once.
  await vi.advanceTimersByTimeAsync(cardMs + 20);
  expect([stages(), find('.st3-stage.shown h2')?.textContent]).toEqual([1, '<b>Ana</b>']);
  expect([find('.st3-item b')?.textContent, find('.st3-go')?.textContent]).toEqual(['<img src=x>', 'Continuar']);
  expect(find('#behind')?.hasAttribute('inert')).toBe(true);

  press('Enter');
  // Long enough for either kind to leave, which takes 240 or 260 ms, and for the second prize to
  // open.
  await vi.advanceTimersByTimeAsync(300);
  expect([closed, find('.st3-stage h2')?.textContent]).toEqual([[1], 'Bia']);
  // A click beside the button brings the picture's card early. On the other stage the card is
  // already there, and the click must not close it.
  find('.st3-stage')?.click();
  expect(find('.st3-stage.shown .st3-go')?.textContent).toBe('Fechar');
  find('.st3-go')?.click();
  await vi.advanceTimersByTimeAsync(300);
  expect([closed, stages(), find('#behind')?.hasAttribute('inert')]).toEqual([[1, 2], 0, false]);
});

// No time passes after `closeDialogs`, so the promise has to resolve from the dialog's going and
// not from a leaving timer. The picture's card has not even come by then.
test.each([asPicture, inSpace])('a race that begins closes it, and the next prize does not wait', async (kind) => {
  const closed = kind.playStage(SPEC);
  await vi.advanceTimersByTimeAsync(20);
  closeDialogs();
  await closed;
  expect(stages()).toBe(0);
});

test('an opening over a sheet hands its rows over, unless it would come too late', async () => {
  const animate = vi.fn();
  // All three share one `animate`, so its count covers the panel and the row together.
  const [sheet, panel, row] = ['div', 'div', 'li'].map((tag) =>
    Object.assign(document.createElement(tag), { animate }),
  );
  const introUntil = (ms: number) => ({
    ...SPEC,
    items: [],
    intro: { sheet, panel, rows: [row], until: Date.now() + ms },
  });
  // One millisecond below the shortest intro, so no overlay opens.
  await inSpace.playStage(introUntil(599));
  expect(stages()).toBe(0);

  const closed = inSpace.playStage(introUntil(2000));
  await vi.advanceTimersByTimeAsync(10);
  // Without a GPU the hand-over starts at once instead of after 1240 ms.
  expect([stages(), sheet.className, animate.mock.calls.length]).toEqual([1, 'st3-handoff st3-clear', 2]);
  // One row needs 540 ms, and the overlay another 320 to go: 860 in all.
  await vi.advanceTimersByTimeAsync(900);
  await closed;
  expect([stages(), sheet.className]).toEqual([0, '']);
});

test('the opening waits while the prize charges, and there is no charge with reduced motion or on a weak device', () => {
  const timing = prizeTiming(SPEC);
  // The charge runs from 0.35 s for 1.35 s, so the clock stands until 1.7; at 2 s it reads 2 -
  // 1.35 = 0.65.
  expect([0.2, 0.35, 1, 1.7, 2].map((s) => openingClock(timing, s))).toEqual([
    0.2,
    0.35,
    0.35,
    0.35,
    expect.closeTo(0.65),
  ]);
  // No glow before the charge, the full glow at its end, and none once 0.45 s more have passed.
  expect([chargeGlow(timing, 0.3), chargeGlow(timing, 1.7), chargeGlow(timing, 3)]).toEqual([0, expect.closeTo(1), 0]);
  const weaker = [prizeTiming({ ...SPEC, calm: true }), prizeTiming({ ...SPEC, quality: 'low' })];
  expect(weaker.map(({ chargeS, sparks }) => [chargeS, sparks])).toEqual([
    [0, false],
    [0, false],
  ]);
});
