// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { writeText } from '@/base/storage';
import roomChat from '@/online/people/roomChat/roomChat.lazy.html?raw';
import '@/player/input/keyNames';
import { installPage } from '../../../tests/support/game/page';
import { hudScaleNow, setHudScale } from './hudScale';
import { type CtlBox, ctlOverlap, fitCtlLayout } from './layoutFit';
import {
  CTL_BUTTONS,
  type CtlId,
  type CtlLayout,
  ctlButtonEl,
  ctlLabel,
  loadCtlLayouts,
  saveCtlLayouts,
} from './layoutStore';

/**
 * The bottom and left insets differ from zero and from each other, so mixing up the sides changes
 * the expected centres.
 */
const SCREEN = { width: 800, height: 400, safe: { t: 0, r: 0, b: 20, l: 40 }, hudScale: 1 };
/**
 * The steering buttons stand 20 px apart, so a moderate growth already makes them overlap. The
 * gear pad is not square, so its shorter and longer sides give different size limits.
 */
const USUAL = new Map<CtlId, CtlBox>([
  ['left', { cx: 100, cy: 300, w: 80, h: 80 }],
  ['right', { cx: 200, cy: 300, w: 80, h: 80 }],
  ['gear', { cx: 600, cy: 200, w: 50, h: 100 }],
]);

function fitted(layout: Partial<CtlLayout>, screen = SCREEN) {
  return Object.fromEntries(fitCtlLayout(USUAL, { scale: 1, opacity: 1, btn: {}, ...layout }, screen));
}

// The left button asks for 0.4 but stops at 48 px, a factor of 0.6. Its centre then keeps 4 + 24
// px from the safe edges: 40 + 28 = 68 across and 400 - 20 - 28 = 352 down. With a HUD scale of
// 0.6 the floor drops to 40 px. An inset of 900 leaves no room at all, so the centre falls back to
// half the width.
test('a control stays inside the safe area and within its sizes', () => {
  const btn = { left: { x: 0, y: 1, s: 0.4 }, right: { x: 0.5, y: 0, s: 3 } };
  expect(fitted({ btn })).toMatchObject({ left: { cx: 68, cy: 352, w: 48 }, right: { cx: 400, cy: 89, w: 170 } });
  expect(fitted({ btn }, { ...SCREEN, hudScale: 0.6 }).left.w).toBe(40);
  expect(fitted({}, { ...SCREEN, safe: { ...SCREEN.safe, l: 900 } }).gear.cx).toBe(400);
});

test('controls that overlap shrink together, and gear buttons that nobody placed step aside', () => {
  // At 1.6 the buttons are 128 px wide with centres 100 px apart. Each attempt takes 5% off, and
  // the sixth is the first without overlap: 128 × 0.75 = 96.
  expect(fitted({ scale: 1.6 }).left.w).toBeCloseTo(96);
  // The left button lands at 608, on top of the gear pad, which has no stored place and so is the
  // one to move. The rings grow by 8 px, and the first free spot is 56 px to the left. Nothing
  // overlaps after that, so the left button keeps its 80 px.
  const { left, gear } = fitted({ btn: { left: { x: 0.76, y: 0.5, s: 1 } } });
  expect([left.w, ctlOverlap(left, gear), Math.round(Math.hypot(gear.cx - 600, gear.cy - 200))]).toEqual([80, 0, 56]);
});

// Numbers out of range are clamped, and a field that is no number takes its default. An entry
// without a usable x or y is dropped, as are unknown controls and a layout that is an array.
// Saving an empty set removes the key itself.
test('stored layouts are read field by field, and junk is no layout', () => {
  const btn = { left: { x: 7, y: 'low', s: 9 }, right: { x: null }, horn: { x: 0, y: 0 } };
  writeText('corvena.ctlLayout', JSON.stringify({ 'portrait.auto': { scale: 'big', btn }, 'portrait.manual': [] }));
  saveCtlLayouts(loadCtlLayouts());
  expect(loadCtlLayouts()).toEqual({
    'portrait.auto': { scale: 1, opacity: 1, btn: { left: { x: 1, y: 0.5, s: 3 } } },
  });
  saveCtlLayouts({});
  expect(localStorage.length).toBe(0);
});

test('every control is on the page and has a name', () => {
  installPage();
  mountMarkup(roomChat);
  // Text keys contain a dot, so a label with one is taken for a key that has no text.
  expect(CTL_BUTTONS.filter((id) => !ctlButtonEl(id) || ctlLabel(id).includes('.'))).toEqual([]);
});

// On 390 px the room is 390 / 340 = 1.147, but the controls side by side get only 390 / 375 =
// 1.04. A narrow screen does not push the scale below 1; only the player's wish does, and the
// controls then stop at 0.68.
test.each([
  [320, 568, 1.3, 1, '1'],
  [320, 568, 0.6, 0.6, '0.68'],
  [390, 844, 1.3, 1.147, '1.04'],
  [844, 390, Number.NaN, 1, '1'],
])('on %i×%i a HUD scale of %f', (innerWidth, innerHeight, wanted, applied, controls) => {
  // The window size has to be set first, because `setHudScale` measures it at once.
  Object.assign(globalThis, { innerWidth, innerHeight });
  setHudScale(wanted);
  expect([hudScaleNow(), document.documentElement.style.getPropertyValue('--hud-kc')]).toEqual([applied, controls]);
});
