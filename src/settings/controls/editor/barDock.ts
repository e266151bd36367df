/** Where the editor's tool bar is least in the way. */
import type { CtlBox } from '@/hud/touch/layoutFit';
import { boxOf, type DraftControl, type LayoutDraft } from './layoutDraft';

const GAP_PX = 10;
/** Covering the control that is being edited is far worse than covering any other. */
const SELECTED_WEIGHT = 100;

const topOf = ({ cy, h }: CtlBox): number => cy - h / 2;
const bottomOf = ({ cy, h }: CtlBox): number => cy + h / 2;

/** At an edge of the screen, or with its top at so many px when both edges are taken and the middle is free. */
export function dock(draft: LayoutDraft, selected: DraftControl | null, barHeight: number): 'top' | 'bottom' | number {
  const { height, safe } = draft.screen;
  const covered = (from: number, to: number): number =>
    draft.controls.reduce((sum, control) => {
      const box = boxOf(draft, control);
      const area = box.w * Math.max(0, Math.min(to, bottomOf(box)) - Math.max(from, topOf(box)));
      return sum + area * (control === selected ? SELECTED_WEIGHT : 1);
    }, 0);
  const atTop = covered(0, safe.t + GAP_PX + barHeight);
  const atBottom = covered(height - safe.b - GAP_PX - barHeight, height);

  if (atTop > 0 && atBottom > 0) {
    const boxes = [...draft.controls.map((control) => boxOf(draft, control)), ...draft.obstacles];
    const from = Math.max(safe.t, ...boxes.filter((box) => topOf(box) < height / 2).map(bottomOf)) + GAP_PX;
    const to = Math.min(height - safe.b, ...boxes.map(topOf).filter((top) => top >= height / 2)) - GAP_PX;
    if (to - from >= barHeight) return from;
  }
  return atBottom < atTop ? 'bottom' : 'top';
}
