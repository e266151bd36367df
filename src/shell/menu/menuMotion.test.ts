// @vitest-environment happy-dom
import { beforeAll, expect, test, vi } from 'vitest';
import { elById, setShown } from '@/base/dom/elements';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { installPage } from '../../../tests/support/game/page';
import { installScrollMemory } from './backNavigation';
import { installMenuMotion } from './menuMotion';
import { installVisClasses, watchPauseExtras } from './visClasses';

const animate = vi.fn(() => Object.assign(new EventTarget(), { cancel() {} }));
/**
 * Reading empties the record, so each check sees just the elements animated since the last one, in
 * the order of the calls.
 */
const animated = () => animate.mock.contexts.splice(0).map((element) => (element as Element).id);
/**
 * The button of such an event defaults to 0, and a press needs that to sink its control.
 */
const fire = (id: string, type: string) => elById(id).dispatchEvent(new PointerEvent(type, { bubbles: true }));

/** Waits for the observers, and for the frame after them. */
async function show(id: string, shown = true): Promise<void> {
  setShown(elById(id), shown);
  await sleep(0);
  await new Promise(requestAnimationFrame);
}

beforeAll(() => {
  installPage();
  // List items enter only if elements can animate and have some width in view. This page works out
  // no layout, so both are supplied here.
  Object.assign(Element.prototype, { animate, getBoundingClientRect: () => new DOMRect(0, 0, 100, 40) });
  installVisClasses();
  watchPauseExtras();
  installMenuMotion(() => {});
  installScrollMemory();
  // Mounted after the watcher has noted which screens already show, so "settings" still counts as
  // never opened.
  mountMarkup(`<section class="screen hidden" id="settings"><button id="late-back"></button>
    <div class="set-column" id="pane"><p id="one"></p><p id="two"></p></div></section>`);
});

test('a screen that came late enters its list once, and says which way the player went', async () => {
  await show('settings');
  expect([animated(), document.documentElement.dataset.mNav]).toEqual([['one', 'two'], 'fwd']);
  expect(elById('app').classList).toContain('vis-settings');
  await show('settings', false);
  // An id that ends in "-back" stamps the time of a way back, and the screen that opens within 400
  // ms of it is marked "back". Its id is among the seen ones by now, so its items stay still.
  elById('late-back').click();
  await show('settings');
  expect([animated(), document.documentElement.dataset.mNav]).toEqual([[], 'back']);
});

test.each([
  [300, 0],
  [120, 120],
])('a pane left at 300 and found at %i reopens at %i', async (found, reopened) => {
  const pane = elById('pane');
  pane.scrollTop = 300;
  fire('pane', 'scroll');
  await show('settings', false);
  // Set while the pane is hidden: at an unchanged 300 it reopens at the top, while 120 is kept.
  pane.scrollTop = found;
  await show('settings');
  expect(pane.scrollTop).toBe(reopened);
});

test('a control sinks and springs back, also when a second finger comes; in a race none does', async () => {
  for (const id of ['btn-start', 'btn-ranking']) fire(id, 'pointerdown');
  fire('btn-ranking', 'pointerup');
  // The second pointerdown releases "btn-start" before it sinks "btn-ranking", which the pointerup
  // then releases. That makes two animations for each.
  expect(animated()).toEqual(['btn-start', 'btn-start', 'btn-ranking', 'btn-ranking']);
  await show('hud');
  fire('btn-start', 'pointerdown');
  expect(animated()).toEqual([]);
});

test('the pause makes room only for extras that show', async () => {
  const extras = document.querySelector('.pause-extra') ?? expect.unreachable();
  const panel = extras.parentElement ?? expect.unreachable();
  extras.innerHTML = '<p id="bug" class="pause-bug hidden"></p><p id="code" class="hidden"></p>';
  await show('bug');
  // The whole class name is compared, so this also proves that "pe-more" is absent while "code" is
  // hidden.
  expect(panel.className).toBe('panel pe-on');
  await show('code');
  expect(panel.className).toBe('panel pe-on pe-more');
});
