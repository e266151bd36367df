/*
 * Checks the rules of the layout draft, the finger gestures and the docking of the bar on plain
 * boxes, without building any elements. `newDraft` gives each test its own draft, because moving
 * and sizing change the controls in place. Gestures and direct edits go into that draft, and the
 * tests read back placings, boxes or the layout to be stored. Many expected numbers follow from
 * the boxes and the screen below, so a change there means working them out again.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { type CtlBox, ctlOverlap, fitCtlLayout } from '@/hud/touch/layoutFit';
import type { CtlId, CtlLayout } from '@/hud/touch/layoutStore';
import { dock } from './barDock';
import { EditorGestures } from './EditorGestures';
import { boxOf, firstHit, LayoutDraft, mirror, moveControl, placingOf, setScale, toLayout } from './layoutDraft';

const square = (cx: number, cy: number, side: number): CtlBox => ({ cx, cy, w: side, h: side });
/**
 * The order counts: `newDraft` names the controls by position, `slice(2)` leaves out the arrows
 * and `slice(0, 4)` the lights.
 */
const USUAL = new Map<CtlId, CtlBox>([
  ['left', square(51, 760, 78)],
  ['right', square(140, 760, 78)],
  ['brake', square(250, 765, 68)],
  ['boost', square(336, 757, 84)],
  ['lights', square(356, 106, 44)],
]);
const SCREEN = { width: 390, height: 844, safe: { t: 20, r: 0, b: 34, l: 0 }, hudScale: 1 };

/**
 * The obstacle spans 32 to 76 px from the top, just above the lights, which begin at 84.
 */
function newDraft(screen = SCREEN, usual = USUAL) {
  const draft = new LayoutDraft(usual, null, [square(356, 54, 44)], screen);
  const [left, right, brake, boost, lights] = draft.controls;
  return { draft, gestures: new EditorGestures(draft), left, right, brake, boost, lights };
}

test('whatever is dragged or pulled where, no control ends on another or outside the safe area', () => {
  const gesture = fc.tuple(
    fc.nat(4),
    fc.boolean(),
    fc.integer({ min: -50, max: 440 }),
    fc.integer({ min: -50, max: 900 }),
  );
  // Targets reach past the screen on all sides, and a refused drop is as good as an accepted one:
  // the control then goes back to a free place.
  fc.assert(
    fc.property(fc.array(gesture, { maxLength: 25 }), (moves) => {
      const { draft, gestures } = newDraft();
      for (const [index, onHandle, x, y] of moves) {
        const control = draft.controls[index];
        gestures.press(1, { x: control.cx + 20, y: control.cy + 20 }, control, onHandle);
        gestures.move(1, { x, y });
        gestures.release(1);
      }
      for (const control of draft.controls) {
        const { cx, cy, w, h } = boxOf(draft, control);
        expect(firstHit(draft, control)).toBeUndefined();
        // The smallest distance to the four edges of the safe area. Its top is at 20 and its
        // bottom at 844 - 34 = 810.
        expect(Math.min(cx - w / 2, 390 - cx - w / 2, cy - h / 2 - 20, 810 - cy - h / 2)).toBeGreaterThan(3);
      }
    }),
  );
});

// The drag leaves the centre at 200, 400. The fingers are then 40 px apart, and 60 after the move,
// so the size is 60 / 40 = 1.5. When the first finger lifts, the other is 60 px right of the
// centre; that offset is kept, and 270 gives 210.
test('a pinch sizes the selected control, and goes on as a drag without a jump when a finger lifts', () => {
  const { gestures, brake } = newDraft();
  gestures.press(1, { x: 250, y: 765 }, brake, false);
  gestures.move(1, { x: 200, y: 400 });
  gestures.press(2, { x: 240, y: 400 }, null, false);
  gestures.move(2, { x: 260, y: 400 });
  gestures.release(1);
  gestures.move(2, { x: 270, y: 400 });
  expect(placingOf(brake)).toEqual({ cx: 210, cy: 400, s: 1.5 });
});

test('a control snaps into line with its neighbours', () => {
  const { draft, brake } = newDraft();
  moveControl(draft, brake, 145, 300);
  expect([brake.cx, brake.cy]).toEqual([140, 300]);
  // The brake is 24 px taller than the lights, so their tops align with its centre at 106 + 12 =
  // 118, which is 3 px from 121 and within reach of the snap.
  moveControl(draft, brake, 240, 121);
  expect(brake.cy - 68 / 2, 'top to top with the lights').toBe(106 - 44 / 2);
});

test('mirroring keeps left on the left, and the lights where they are', () => {
  const { draft, left, right, boost, lights } = newDraft();
  mirror(draft);
  // On 390 px the arrows go from 51 and 140 to 339 and 250, and then trade places.
  expect([left.cx, right.cx, boost.cx, lights.cx]).toEqual([250, 339, 54, 356]);
});

test('the arrows keep their places through an edit without them, unless something has taken one', () => {
  const { draft, left, right, brake, boost } = newDraft();
  const spots = [left, right, brake, boost].map((control, index) => ({ control, x: 60 + 90 * index }));
  for (const { control, x } of spots.reverse()) moveControl(draft, control, x, 620);
  const own = toLayout(draft) as CtlLayout;

  const withWheel = new Map<CtlId, CtlBox>([['wheel', square(95, 730, 150)], ...[...USUAL].slice(2)]);
  const second = new LayoutDraft(withWheel, own, [], SCREEN);
  const [wheel, secondBrake] = second.controls;
  // The wheel now lies over both arrows' places, yet these are kept, as the wheel and the arrows
  // are never shown together.
  moveControl(second, wheel, 100, 620);
  expect(toLayout(second)?.btn).toMatchObject(own.btn);

  // The brake takes the left arrow's place, so the layout drops both arrows and the fitting must
  // find them new ones.
  moveControl(second, secondBrake, 60, 620);
  for (const layout of [own, toLayout(second) as CtlLayout]) {
    const boxes = [...fitCtlLayout(USUAL, layout, SCREEN).values()];
    expect(boxes.flatMap((a, index) => boxes.slice(0, index).filter((b) => ctlOverlap(a, b) > 0))).toEqual([]);
  }
});

test('an overall size that does not fit changes nothing', () => {
  // At 1.4 the four widths, 308 px in all, would need about 431 of the 390, and 130 px of height
  // leaves no second row.
  const row = new Map([...USUAL].slice(0, 4).map(([id, box]) => [id, { ...box, cy: 65 }]));
  const { draft } = newDraft({ ...SCREEN, height: 130, safe: { t: 0, r: 0, b: 0, l: 0 } }, row);
  const before = draft.controls.map(placingOf);
  expect(setScale(draft, 1.4)).toBe(false);
  expect([draft.controls.map(placingOf), toLayout(draft)]).toEqual([before, null]);
});

test('the tool bar takes the gap between the controls, or else the edge away from the selected one', () => {
  const { draft, lights, boost } = newDraft();
  // The gap runs from 128 + 10 = 138 to 715 - 10 = 705. Its 567 px hold a bar of 280 but not one
  // of 600, which goes to the edge where the selected control is not.
  expect([dock(draft, null, 280), dock(draft, lights, 600), dock(draft, boost, 600)]).toEqual([138, 'bottom', 'top']);
});
