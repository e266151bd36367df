/** The levels as the page shows them: a record for each column of the track, read afresh at every redraw of it. */
import { Vector3 } from 'three';
import type { PassTrack } from '../passRecords';

export type CellLight = 'none' | 'ready' | 'claimed' | 'locked' | 'future' | 'open';

const LIGHT_CLASSES = [
  ['is-empty', 'none'],
  ['is-ready', 'ready'],
  ['is-claimed', 'claimed'],
  ['is-locked', 'locked'],
  ['is-future', 'future'],
] as const;

/** One of the two cells, with the sign that stands behind it. */
export class RoadCell {
  readonly light: CellLight;
  /** The cell was claimed in the flash that is playing. */
  flashed = false;
  /** Where its sign stands. */
  readonly at = new Vector3();
  /** Its places in the layers; −1 for none. */
  sign = -1;
  halo = -1;

  constructor(readonly el: Element | null) {
    this.light = lightOf(el);
  }
}

export class RoadCol {
  readonly tier: number;
  readonly node: Element;
  readonly cells: Readonly<Record<PassTrack, RoadCell>>;
  readonly reached: boolean;
  readonly now: boolean;
  /** Its centre, in pixels from the corner of the canvas. */
  cx = 0;
  cy = 0;
  shown = false;
  /** How far its lights have come on, and when the last flash began. */
  lit = 0;
  flash = 0;

  post = -1;
  edge = -1;
  pool = -1;

  constructor(readonly el: HTMLElement) {
    this.tier = Number(el.dataset.tier);
    this.node = el.querySelector('.node b') ?? el;
    this.cells = {
      premium: new RoadCell(el.querySelector('.cell.premium')),
      free: new RoadCell(el.querySelector('.cell.free')),
    };
    this.reached = el.classList.contains('reached');
    this.now = el.classList.contains('now');
  }

  /** A redraw of the screen must not put the lights out. */
  adopt({ lit, flash, cells }: RoadCol): void {
    this.lit = lit;
    this.flash = flash;
    this.cells.premium.flashed = cells.premium.flashed;
    this.cells.free.flashed = cells.free.flashed;
  }

  endFlash(): void {
    this.flash = 0;
    this.cells.premium.flashed = this.cells.free.flashed = false;
  }

  /** Something of this level can be collected. */
  get isReady(): boolean {
    return this.cells.premium.light === 'ready' || this.cells.free.light === 'ready';
  }
}

function lightOf(cell: Element | null): CellLight {
  if (!cell) return 'none';
  return LIGHT_CLASSES.find(([name]) => cell.classList.contains(name))?.[1] ?? 'open';
}

export function readColumns(track: Element, before: readonly RoadCol[]): RoadCol[] {
  const known = new Map(before.map((col) => [col.tier, col]));
  return [...track.querySelectorAll<HTMLElement>('.col[data-tier]')].map((element) => {
    const col = new RoadCol(element);
    const old = known.get(col.tier);
    if (old) col.adopt(old);
    return col;
  });
}
