/**
 * Hangs a tag under each car of the squad so that none covers another: first one row lower, then with short names, and
 * at last above the car. Only what has changed is measured.
 */
import type { Camera } from 'three';
import { elById, isLaidOut } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import type { FreeArea } from '@/lobby/layout/freeArea';
import { menuTopbarBottom } from '@/lobby/layout/lobbyLayout';
import type { SeatPoints, SquadScene } from '../scene/SquadScene';

/** In page pixels, as everything here. */
export interface FreeBox {
  /** Its left edge. */
  L: number;
  /** Its right edge. */
  R: number;
  /** Its top edge. */
  T: number;
  /** Its bottom edge. */
  B: number;
}

/** A seat's element, which holds a member's tag or the button that invites somebody. */
export class SeatSlot {
  /** Nobody has the seat. */
  isPlus = true;
  hasCrown = false;
  /** In the party; 0 without one. */
  memberId = 0;
  voiceButton: HTMLElement | null = null;
  /** The line under the tag, if it has one. */
  status: HTMLElement | null = null;
  readonly points: SeatPoints = { x: 0, y: 0, px: 0, py: 0, ty: 0, on: false };
  /** 0 until it is measured anew. */
  w = 0;
  h = 0;
  statusW = 0;
  /** The widths with the whole name and with the short one; 0 while not known. */
  wFull = 0;
  wShort = 0;
  /** Where the tag goes, and whether that is under the car (0), a row lower (1) or above it (−1). */
  tagAt = 0;
  tagYAt = 0;
  row = 0;
  private shownX = Number.NaN;
  private shownY = Number.NaN;

  constructor(readonly root: HTMLElement) {}

  forget(): void {
    this.w = this.h = this.statusW = 0;
  }

  /** Forgets all measures, for a tag that holds something else now. */
  renew(): void {
    this.forget();
    this.wFull = this.wShort = 0;
    this.shownX = Number.NaN;
  }

  measure(): void {
    if (this.w > 0) return;
    this.w = this.root.offsetWidth;
    this.h = this.root.offsetHeight;
    this.statusW = this.status?.offsetWidth ?? 0;
  }

  move(x: number, y: number): void {
    if (Math.abs(x - this.shownX) < LEAST_MOVE && Math.abs(y - this.shownY) < LEAST_MOVE) return;
    this.shownX = x;
    this.shownY = y;
    this.root.style.transform = `translate(${x}px, ${y}px) translate(-50%, ${this.isPlus ? '-50%' : '0'})`;
  }
}

const LEAST_MOVE = 0.5;
const EDGE = { side: 16, top: 8, bottom: 8, fromPanel: 16 } as const;
const LEAST_BETWEEN_PANELS = 160;
const BELOW_TOP = 40;
/** What stays free for the tags under the cars, and the share of the height that it may take. */
const TAG_ROOM = { px: 58, share: 0.3 } as const;
const TAG = { width: 90, height: 34, margin: 4, crown: 18, status: 24, below: 4, betweenRows: 8, overRoof: 4 } as const;
const PLUS = { share: 0.36, least: 34, most: 84, width: 50, height: 80, label: 18 } as const;
const PLATE = { besides: 56, least: 0.6 } as const;

interface Taken {
  l: number;
  r: number;
  t: number;
  b: number;
}

const taken: Taken[] = Array.from({ length: 8 }, () => ({ l: 0, r: 0, t: 0, b: 0 }));
let takenCount = 0;

function take(l: number, r: number, t: number, b: number): void {
  const box = taken[takenCount++];
  box.l = l;
  box.r = r;
  box.t = t;
  box.b = b;
}

function isFree(l: number, r: number, t: number, b: number): boolean {
  for (let i = 0; i < takenCount; i++) {
    const box = taken[i];
    if (l < box.r && r > box.l && t < box.b && b > box.t) return false;
  }
  return true;
}

/** Answers whether all tags fit. The player's own has the first choice. */
export function placeTags(
  slots: readonly SeatSlot[],
  free: Readonly<FreeBox>,
  compact: boolean,
  plusPx: number,
  mayRise: boolean,
): boolean {
  takenCount = 0;
  for (let i = 0; i < slots.length; i++) if (slots[i].isPlus) takePlus(slots[i], plusPx);
  let allFit = true;
  for (let i = 0; i < slots.length; i++) {
    if (!slots[i].isPlus && !placeTag(slots[i], free, compact, mayRise)) allFit = false;
  }
  return allFit;
}

function takePlus({ points, w, h }: SeatSlot, plusPx: number): void {
  const halfW = (w || plusPx || PLUS.width) / 2;
  const halfH = (h || plusPx + PLUS.label) / 2;
  take(points.px - halfW, points.px + halfW, points.py - halfH, points.py + halfH);
}

/** Under the car, else a row lower, else over its roof. Where none is free it stays under the car, and does not fit. */
function placeTag(slot: SeatSlot, { L, R, T, B }: Readonly<FreeBox>, compact: boolean, mayRise: boolean): boolean {
  const { points } = slot;
  const margin = compact ? 0 : TAG.margin;
  const width = (compact ? slot.wShort : slot.wFull) || slot.w || TAG.width;
  const height = slot.h || TAG.height;
  const above = slot.hasCrown ? TAG.crown : 0;
  const below = height + (slot.status ? TAG.status : 0);
  const half = Math.max(width, slot.statusW) / 2;
  const x = clamp(points.px, L + half, Math.max(L + half, R - half));
  const underCar = Math.min(B - TAG.below - below, points.y);
  slot.tagAt = x;
  slot.tagYAt = underCar;
  slot.row = 0;
  let fits = false;
  for (let option = 0; option < (mayRise ? 3 : 2) && !fits; option++) {
    const row = option === 2 ? -1 : option;
    const y = row < 0 ? points.ty - TAG.overRoof - below : underCar + (row === 1 ? below + TAG.betweenRows : 0);
    const top = y - above - margin / 2;
    const bottom = y + TAG.below + below + margin / 2;
    fits = top >= T && bottom <= B + margin && isFree(x - half - margin, x + half + margin, top, bottom);
    if (!fits) continue;
    slot.tagYAt = y;
    slot.row = row;
  }
  const y = slot.tagYAt;
  take(x - half - margin, x + half + margin, y - above - margin / 2, y + TAG.below + below + margin / 2);
  return fits;
}

export class SeatTagLayout {
  readonly box: FreeBox = { L: 0, R: 0, T: 0, B: 0 };
  /** The names are short. */
  private compact = false;
  /** The buttons that invite somebody are small. */
  private tight = false;
  private plateCol = 0;
  private plusPx = 0;

  constructor(
    private readonly root: HTMLElement,
    readonly slots: readonly SeatSlot[],
  ) {}

  /** Measures what the menu leaves free for the cars, and keeps the room for their tags out of it. */
  measureFree(out: FreeArea): FreeArea {
    const { box } = this;
    const { L, R } = box;
    const width = Math.max(1, innerWidth);
    const height = Math.max(1, innerHeight);
    box.T = Math.round(menuTopbarBottom() + EDGE.top);
    if (width < height) this.measureUpright(width, height);
    else this.measureLying(width, height);
    if (L !== box.L || R !== box.R) this.uncompact();
    const tagsFrom = box.B - Math.min(TAG_ROOM.px, Math.max(0, TAG_ROOM.share * (box.B - box.T)));
    out.cx = (box.L + box.R) / 2 / width;
    out.w = Math.max(0.1, (box.R - box.L) / width);
    out.cy = (box.T + tagsFrom) / 2 / height;
    out.h = Math.max(0.1, (tagsFrom - box.T) / height);
    return out;
  }

  /** One pass. */
  place(scene: SquadScene, camera: Camera): void {
    const { slots, box } = this;
    for (let seat = 0; seat < slots.length; seat++) scene.slotScreen(seat, camera, slots[seat].points);
    this.fitPlates();
    this.sizePlus();
    for (let i = 0; i < slots.length; i++) {
      const slot = slots[i];
      slot.measure();
      if (this.compact) slot.wShort = slot.w;
      else slot.wFull = slot.w;
    }
    const fitsWhole = placeTags(slots, box, false, this.plusPx, false);
    this.setCompact(!fitsWhole && this.knowsWholeNames());
    if (!placeTags(slots, box, this.compact, this.plusPx, false)) {
      placeTags(slots, box, this.compact, this.plusPx, true);
    }
    this.setTight();
    this.moveSeats();
  }

  /** Other names may fit as they are. */
  uncompact(): void {
    this.compact = false;
    this.root.classList.remove('compact');
    for (const slot of this.slots) if (!slot.isPlus) slot.renew();
  }

  private measureUpright(width: number, height: number): void {
    const { box } = this;
    box.L = EDGE.side;
    box.R = width - EDGE.side;
    let bottom = height;
    for (const panel of [...elById('lobby-side').children, elById('sq-dock')]) {
      const { top, width: w, height: h } = screenBox(panel);
      if (Math.min(w, h) > 2 && top > box.T + BELOW_TOP) bottom = Math.min(bottom, top);
    }
    box.B = Math.round(Math.min(height, bottom) - EDGE.bottom);
  }

  private measureLying(width: number, height: number): void {
    const { box } = this;
    const rail = elById('lobby-rail');
    const side = elById('lobby-side');
    const dock = elById('sq-dock');
    box.L = isLaidOut(rail) ? Math.round(screenBox(rail).right + EDGE.fromPanel) : EDGE.side;
    const sideFrom = isLaidOut(side) ? screenBox(side).left : 0;
    box.R = sideFrom > box.L + LEAST_BETWEEN_PANELS ? Math.round(sideFrom - EDGE.fromPanel) : width - EDGE.side;
    box.B = isLaidOut(dock) ? Math.round(screenBox(dock).top - EDGE.bottom) : height - EDGE.bottom;
  }

  /** A plate takes its quarter of the row, as long as it can be read. */
  private fitPlates(): void {
    const column = Math.round((this.box.R - this.box.L) / this.slots.length);
    if (Math.abs(column - this.plateCol) <= 1) return;
    this.plateCol = column;
    for (const plate of this.root.querySelectorAll<HTMLCanvasElement>('.sq-plate')) this.fitPlate(plate);
    this.uncompact();
  }

  fitPlate(plate: HTMLCanvasElement): void {
    const width = Number(plate.dataset.w);
    const height = Number(plate.dataset.h);
    const scale = this.plateCol > 0 ? clamp((this.plateCol - PLATE.besides) / width, PLATE.least, 1) : 1;
    plate.style.width = `${Math.round(scale * width)}px`;
    plate.style.height = `${Math.round(scale * height)}px`;
  }

  private knowsWholeNames(): boolean {
    for (let i = 0; i < this.slots.length; i++) if (!this.slots[i].isPlus && this.slots[i].wFull > 0) return true;
    return false;
  }

  private setCompact(compact: boolean): void {
    if (compact === this.compact) return;
    this.compact = compact;
    this.root.classList.toggle('compact', compact);
    for (const slot of this.slots) {
      if (slot.isPlus) continue;
      slot.forget();
      slot.measure();
      if (compact) slot.wShort = slot.w;
    }
  }

  private setTight(): void {
    let tight = false;
    for (let i = 0; i < this.slots.length; i++) tight ||= !this.slots[i].isPlus && this.slots[i].row !== 0;
    if (tight === this.tight) return;
    this.tight = tight;
    this.root.classList.toggle('tight', tight);
    this.forgetPlus();
  }

  /** The buttons grow with the space between two cars. */
  private sizePlus(): void {
    const apart = Math.abs(this.slots[1].points.px - this.slots[0].points.px);
    const px = Math.round(clamp(PLUS.share * apart, PLUS.least, PLUS.most));
    if (px === this.plusPx) return;
    this.plusPx = px;
    this.root.style.setProperty('--sq-pd', `${px}px`);
    this.forgetPlus();
  }

  private forgetPlus(): void {
    for (const slot of this.slots) if (slot.isPlus) slot.forget();
  }

  private moveSeats(): void {
    const { L, R, T, B } = this.box;
    for (let i = 0; i < this.slots.length; i++) {
      const slot = this.slots[i];
      slot.measure();
      const { isPlus, points, root } = slot;
      const half = (slot.w || TAG.width) / 2;
      const x = Math.round(clamp(isPlus ? points.px : slot.tagAt, L + half, Math.max(L + half, R - half)));
      const y = Math.round(isPlus ? Math.max(T + (slot.h || PLUS.height) / 2, points.py) : slot.tagYAt);
      root.classList.toggle('off-screen', !points.on || y <= T || y >= B + 2);
      slot.move(x, y);
    }
  }
}
