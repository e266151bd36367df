/** Fingers on the editor's stage: one drags a control or pulls its handle, two pinch it. */
import {
  type DraftControl,
  type LayoutDraft,
  moveControl,
  type Placing,
  placingOf,
  setSize,
  settleOrReturn,
} from './layoutDraft';

/** Distances count as at least this, or a size would leap when they start near zero. */
const LEAST_PX = { pinch: 20, resize: 10 } as const;

/** In px of the stage. */
export interface Point {
  x: number;
  y: number;
}

export class EditorGestures {
  selected: DraftControl | null = null;
  mode: 'none' | 'drag' | 'pinch' | 'resize' = 'none';
  private readonly pointers = new Map<number, Point>();
  /** From the control's centre to the finger, and the size and distance that a pinch or a pull is measured against. */
  private readonly grab = { dx: 0, dy: 0, s: 1, dist: 1 };
  /** Where the control was when the gesture began. */
  private before: Placing = { cx: 0, cy: 0, s: 1 };

  constructor(readonly draft: LayoutDraft) {}

  /** `control` is the one under the finger, if any. */
  press(pointer: number, at: Point, control: DraftControl | null, onHandle: boolean): void {
    this.pointers.set(pointer, at);
    if (this.pointers.size > 2) return;
    if (this.pointers.size === 1) this.selected = control;
    if (!this.selected) return;
    if (this.mode === 'none') this.before = placingOf(this.selected);
    this.begin(this.selected, this.pointers.size === 2 ? 'pinch' : onHandle ? 'resize' : 'drag');
  }

  /** Answers whether the control has changed. */
  move(pointer: number, at: Point): boolean {
    const { draft, selected, grab, mode } = this;
    if (!this.pointers.has(pointer)) return false;
    this.pointers.set(pointer, at);
    if (!selected || mode === 'none') return false;
    if (mode === 'drag') moveControl(draft, selected, at.x - grab.dx, at.y - grab.dy);
    else setSize(draft, selected, (grab.s * this.reach(selected)) / grab.dist);
    return true;
  }

  /** Answers false when the control was let go where it has no room, and has gone back. */
  release(pointer: number): boolean {
    if (!this.pointers.delete(pointer)) return true;
    if (this.pointers.size === 0) return this.finish();
    if (this.selected && this.mode === 'pinch') this.begin(this.selected, this.pointers.size > 1 ? 'pinch' : 'drag');
    return true;
  }

  /** Ends the gesture, whatever fingers are still down. */
  finish(): boolean {
    const held = this.mode === 'none' ? null : this.selected;
    this.mode = 'none';
    this.pointers.clear();
    return !held || settleOrReturn(this.draft, held, this.before);
  }

  private begin(control: DraftControl, mode: EditorGestures['mode']): void {
    const [{ x, y }] = this.pointers.values();
    this.mode = mode;
    this.grab.dx = x - control.cx;
    this.grab.dy = y - control.cy;
    this.grab.s = control.s;
    this.grab.dist = this.reach(control);
  }

  /** Between the two fingers of a pinch, or from the control's centre to the one finger. */
  private reach({ cx, cy }: DraftControl): number {
    const [first, second] = this.pointers.values();
    if (this.mode === 'pinch') return Math.max(LEAST_PX.pinch, Math.hypot(first.x - second.x, first.y - second.y));
    return Math.max(LEAST_PX.resize, Math.hypot(first.x - cx, first.y - cy));
  }
}
