/** A layout of the touch controls while it is being edited, and the rules that keep its controls apart. Pure. */
import { clamp } from '@/base/maths';
import {
  type CtlBox,
  type CtlScreen,
  clampToSafe,
  ctlOverlap,
  ctlScaleMax,
  ctlScaleMin,
  placeAll,
} from '@/hud/touch/layoutFit';
import { CTL_BUTTONS, CTL_EXTRAS, type CtlId, type CtlLayout } from '@/hud/touch/layoutStore';

const PX = { tolerance: 2, snap: 7, pushMargin: 4, sameSpot: 0.5, arrow: 80 } as const;
const SETTLE = { pushes: 12, passes: 3 } as const;
const OWN_SIZE = { least: 0.5, most: 2 } as const;
const STEERING: readonly CtlId[] = ['left', 'right', 'wheel'];
const PLAIN_LAYOUT: CtlLayout = { scale: 1, opacity: 1, btn: {} };

/** A control's centre, and its own size factor. */
export interface Placing {
  cx: number;
  cy: number;
  s: number;
}

interface PlacedControl extends Placing {
  readonly id: CtlId;
}

export interface DraftControl extends PlacedControl {
  /** Where the style sheet puts it. */
  readonly usual: CtlBox;
}

export class LayoutDraft {
  readonly controls: DraftControl[];
  /** Those that only another way of steering, or another gearbox, shows. They have been placed all the same. */
  readonly absent: PlacedControl[];
  /** The size factor of all controls together. */
  scale: number;
  opacity: number;
  /** Nothing has been changed from the style sheet's layout. */
  isDefault: boolean;

  /** `obstacles` are the HUD's fixed buttons, which no control may cover. */
  constructor(
    usual: ReadonlyMap<CtlId, CtlBox>,
    layout: CtlLayout | null,
    readonly obstacles: readonly CtlBox[],
    readonly screen: CtlScreen,
  ) {
    const start = layout ?? PLAIN_LAYOUT;
    const placed = placeAll(usual, start, start.scale, screen);
    this.scale = start.scale;
    this.opacity = start.opacity;
    this.isDefault = layout === null;
    this.controls = [...usual].map(([id, box]) => {
      const { cx, cy } = placed.get(id) ?? box;
      return { id, usual: box, cx, cy, s: start.btn[id]?.s ?? 1 };
    });
    this.absent = CTL_BUTTONS.flatMap((id) => {
      const place = usual.has(id) ? undefined : start.btn[id];
      return place ? { id, cx: place.x * screen.width, cy: place.y * screen.height, s: place.s } : [];
    });
  }
}

export const placingOf = ({ cx, cy, s }: Placing): Placing => ({ cx, cy, s });

/** How much larger than usual the control is drawn. */
export function factorOf({ scale }: LayoutDraft, { usual, s }: DraftControl): number {
  return clamp(s * scale, ctlScaleMin(usual), ctlScaleMax(usual));
}

export function boxOf(draft: LayoutDraft, control: DraftControl): CtlBox {
  const factor = factorOf(draft, control);
  return { cx: control.cx, cy: control.cy, w: control.usual.w * factor, h: control.usual.h * factor };
}

function neighbours(draft: LayoutDraft, control: DraftControl): CtlBox[] {
  return draft.controls.filter((other) => other !== control).map((other) => boxOf(draft, other));
}

/** The first control or obstacle that this one lies on. */
export function firstHit(draft: LayoutDraft, control: DraftControl): CtlBox | undefined {
  const box = boxOf(draft, control);
  return [...neighbours(draft, control), ...draft.obstacles].find(
    (other) =>
      (box.w + other.w) / 2 - Math.abs(box.cx - other.cx) > PX.tolerance &&
      (box.h + other.h) / 2 - Math.abs(box.cy - other.cy) > PX.tolerance,
  );
}

function keepInside(draft: LayoutDraft, control: DraftControl): void {
  const { cx, cy } = clampToSafe(boxOf(draft, control), draft.screen);
  control.cx = cx;
  control.cy = cy;
}

function snapped(value: number, lines: number[]): number {
  const near = lines.filter((line) => Math.abs(line - value) < PX.snap);
  return near.sort((a, b) => Math.abs(a - value) - Math.abs(b - value))[0] ?? value;
}

/** Moves a control. It snaps into another one's column, or into its row by the middle, the top or the bottom. */
export function moveControl(draft: LayoutDraft, control: DraftControl, cx: number, cy: number): void {
  const { h } = boxOf(draft, control);
  const others = neighbours(draft, control);
  const columns = others.map((other) => other.cx);
  const rows = others.flatMap((other) => [other.cy, other.cy + (other.h - h) / 2, other.cy - (other.h - h) / 2]);
  control.cx = snapped(cx, columns);
  control.cy = snapped(cy, rows);
  keepInside(draft, control);
  draft.isDefault = false;
}

export function setSize(draft: LayoutDraft, control: DraftControl, s: number): void {
  const wanted = clamp(s, OWN_SIZE.least, OWN_SIZE.most);
  control.s = clamp(wanted, ctlScaleMin(control.usual) / draft.scale, ctlScaleMax(control.usual) / draft.scale);
  keepInside(draft, control);
  draft.isDefault = false;
}

/** Pushes the control off whatever it lies on, each time the shortest way. Answers whether it came free. */
export function settle(draft: LayoutDraft, control: DraftControl): boolean {
  keepInside(draft, control);
  for (let push = 0; push < SETTLE.pushes; push++) {
    const other = firstHit(draft, control);
    if (!other) return true;
    const spot = nearestSpotBeside(boxOf(draft, control), other, draft.screen);
    if (!spot) return false;
    control.cx = spot.cx;
    control.cy = spot.cy;
  }
  return !firstHit(draft, control);
}

function nearestSpotBeside(box: CtlBox, other: CtlBox, screen: CtlScreen): CtlBox | undefined {
  const across = (box.w + other.w) / 2 + PX.pushMargin;
  const down = (box.h + other.h) / 2 + PX.pushMargin;
  const between = (a: CtlBox, b: CtlBox): number => Math.hypot(a.cx - b.cx, a.cy - b.cy);
  return [{ cx: other.cx - across }, { cx: other.cx + across }, { cy: other.cy - down }, { cy: other.cy + down }]
    .map((move) => ({ ...box, ...move }))
    .sort((a, b) => between(a, box) - between(b, box))
    .find((spot) => between(spot, clampToSafe(spot, screen)) <= PX.sameSpot);
}

/** When the control finds no room it goes back to `before`, and the answer is false. */
export function settleOrReturn(draft: LayoutDraft, control: DraftControl, before: Placing): boolean {
  if (settle(draft, control)) return true;
  settle(draft, Object.assign(control, before));
  return false;
}

export function settleAll(draft: LayoutDraft): boolean {
  for (let pass = 0; pass < SETTLE.passes; pass++) {
    if (draft.controls.filter((control) => !settle(draft, control)).length === 0) return true;
  }
  return false;
}

/** The controls grow out of their corners. A size at which they do not fit changes nothing, and the answer is false. */
export function setScale(draft: LayoutDraft, scale: number): boolean {
  const { width, height, safe } = draft.screen;
  const before = { scale: draft.scale, places: draft.controls.map(placingOf) };
  const grown = (centre: number, corner: number): number => corner + ((centre - corner) * scale) / before.scale;
  draft.scale = scale;
  for (const control of draft.controls) {
    control.cx = grown(control.cx, control.cx < width / 2 ? safe.l : width - safe.r);
    control.cy = grown(control.cy, control.cy < height / 2 ? safe.t : height - safe.b);
  }
  if (settleAll(draft)) {
    draft.isDefault = false;
    return true;
  }
  draft.scale = before.scale;
  for (const [index, control] of draft.controls.entries()) Object.assign(control, before.places[index]);
  return false;
}

/** For the other hand. The HUD's own buttons stay, and the left arrow stays left of the right one. */
export function mirror(draft: LayoutDraft): void {
  const { screen } = draft;
  const controls = [...draft.controls, ...draft.absent];
  for (const control of controls) if (!CTL_EXTRAS.includes(control.id)) control.cx = screen.width - control.cx;
  const [left, right] = ['left', 'right'].map((side) => controls.find(({ id }) => id === side));
  if (left && right) {
    const wasLeft = placingOf(left);
    Object.assign(left, placingOf(right));
    Object.assign(right, wasLeft);
  }
  draft.isDefault = false;
  settleAll(draft);
}

/** Something has been moved to where an absent control will show again. The wheel and the arrows never meet. */
function isCovered(draft: LayoutDraft, { id, cx, cy }: PlacedControl): boolean {
  const spot = { cx, cy, w: PX.arrow, h: PX.arrow };
  return draft.controls.some((control) => {
    const meet = !STEERING.includes(id) || !STEERING.includes(control.id);
    return meet && ctlOverlap(spot, boxOf(draft, control)) > 0;
  });
}

/** Null while the style sheet's layout holds. */
export function toLayout(draft: LayoutDraft): CtlLayout | null {
  const { controls, absent, screen, scale, opacity, isDefault } = draft;
  if (isDefault) return null;
  // The two arrows belong together: without room for one, both look for a new place.
  const kept = absent.some((control) => isCovered(draft, control)) ? [] : absent;
  const rounded = (value: number, decimals: number): number => Number(value.toFixed(decimals));
  const btn: CtlLayout['btn'] = {};
  for (const { id, cx, cy, s } of [...controls, ...kept]) {
    btn[id] = { x: rounded(cx / screen.width, 4), y: rounded(cy / screen.height, 4), s: rounded(s, 3) };
  }
  return { scale: rounded(scale, 3), opacity: rounded(opacity, 3), btn };
}
