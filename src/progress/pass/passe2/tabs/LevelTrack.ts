/**
 * The track of a hundred levels. Only the columns in view and a few beside them are in the page; the rest is two spacers.
 * It keeps its place however often the screen is drawn anew.
 */
import { html, type Markup, setHtml } from '@/base/dom/html';
import { oncePerFrame } from '@/base/frames';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Passe2Cell, Passe2State } from '@/progress/pass/passe2/passe2Records';
import { rewardIcon } from '@/progress/pass/passe2/rewards/rewardIcons';
import type { Selection } from '@/progress/pass/passe2/rewards/rewardLook';
import { rewardName, rewardPicture } from '@/progress/pass/passe2/rewards/rewardViews';
import { motionCalm } from '@/shell/menu/motionGates';
import { tr } from '@/shell/text/texts';
import { isSelected, sideName, stateOf, tierOf } from './levelsTab';

const COLUMN = { width: 72, gap: 2 } as const;
const BESIDE = { before: 6, extra: 12 } as const;

/** Which columns are in the page, for a list scrolled to `left`. */
export function columnRange(left: number, width: number, pitch: number, count: number): [first: number, end: number] {
  const first = Math.max(0, Math.floor(left / pitch) - BESIDE.before);
  return [first, Math.min(count, first + Math.ceil(width / pitch) + BESIDE.extra)];
}

export class LevelTrack {
  /** Where it was, for the next drawing; −1 when it is to show the current level. */
  trackX = -1;
  private list: HTMLElement | null = null;
  private state: Passe2State = { on: false };
  private sel: Selection | null = null;
  /** From one column to the next, in pixels. */
  private colW: number = COLUMN.width + COLUMN.gap;
  private shown: [number, number] = [-1, -1];
  private readonly fillSoon = oncePerFrame(() => this.fill());

  /** Before the page that holds the list is drawn anew. */
  remember(): void {
    if (this.list?.isConnected) this.trackX = this.list.scrollLeft;
  }

  /** A list that was hidden may have lost its place. */
  restore(): void {
    if (this.list && this.trackX >= 0) this.list.scrollLeft = this.trackX;
  }

  /** The next drawing shows the current level. */
  forget(): void {
    this.trackX = -1;
    this.list = null;
  }

  mount(list: HTMLElement, state: Passe2State, sel: Selection | null): void {
    const { cells = [] } = state;
    this.list = list;
    this.state = state;
    this.sel = sel;
    if (cells.length === 0) return;
    setHtml(list, this.column(cells[0]));
    this.colW = ((list.firstElementChild as HTMLElement).offsetWidth || COLUMN.width) + COLUMN.gap;
    setHtml(list, spacer((cells.length - 1) * this.colW));
    if (this.trackX >= 0) list.scrollLeft = this.trackX;
    else this.centre(Math.max(1, tierOf(state)), 'instant');
    this.shown = [-1, -1];
    this.fill();
    list.addEventListener('scroll', this.fillSoon, { passive: true });
  }

  select(sel: Selection): void {
    this.sel = sel;
  }

  centre(t: number, behavior: 'smooth' | 'instant'): void {
    const { list, colW } = this;
    if (!list) return;
    const left = Math.max(0, (t - 1) * colW - list.clientWidth / 2 + colW / 2);
    list.scrollTo({ left, behavior: motionCalm() ? 'instant' : behavior });
  }

  private fill(): void {
    const { list, colW, shown } = this;
    const { cells = [] } = this.state;
    if (!list?.isConnected) return;
    const { scrollLeft } = list;
    const [first, end] = columnRange(scrollLeft, list.clientWidth, colW, cells.length);
    if (first === shown[0] && end === shown[1]) return;
    this.shown = [first, end];
    const columns = cells.slice(first, end).map((cell) => this.column(cell));
    const [before, after] = [first * colW - COLUMN.gap, (cells.length - end) * colW - COLUMN.gap];
    setHtml(list, html`${first > 0 && spacer(before)}${columns}${end < cells.length && spacer(after)}`);
    if (list.scrollLeft !== scrollLeft) list.scrollLeft = scrollLeft;
    scanThumbs(list);
  }

  private column(cell: Passe2Cell): Markup {
    const { t } = cell;
    const tier = tierOf(this.state);
    const classes = [t <= tier && 'reached', t === tier && 'now', this.state.milestones?.includes(t) && 'ms'];
    return html`<li class="p2-col ${classes.filter(Boolean).join(' ')}" data-t="${t}">${this.cell(cell, 'prem')}<b class="p2-n">${t}</b>${this.cell(cell, 'free')}</li>`;
  }

  private cell(cell: Passe2Cell, side: Selection['side']): Markup {
    const { state, sel } = this;
    const { t } = cell;
    const status = stateOf(cell, side);
    const label = `${tr('p2.cell', { t, side: sideName(side) })}: ${rewardName(cell[side], state)}`;
    const mark = status === 'claimed' ? 'check' : status === 'locked' && 'lock';
    return html`<button type="button" class="p2-cell ${side} st-${status} ${isSelected(sel, t, side) && 'on'}" data-p2sel="${t}" data-side="${side}" aria-label="${label}">${rewardPicture(cell[side], state)}${mark && html`<i class="p2-mark">${rewardIcon(mark)}</i>`}</button>`;
  }
}

const spacer = (width: number) => html`<li class="p2-space" aria-hidden="true" style="width:${width}px"></li>`;
