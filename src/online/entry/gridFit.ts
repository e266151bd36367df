/** Fits the cars of a starting grid into a window of any shape, without scrolling. In px. */
import { clamp } from '@/base/maths';

export interface GridFit {
  columns: number;
  width: number;
  rowHeight: number;
  gap: number;
  /** What there is no room for. */
  withCars: boolean;
  withTags: boolean;
  dense: boolean;
}

const LYING_FROM_ASPECT = 1.05;
const EDGE = 16;
const WIDEST = { upright: 560, twoColumns: 960, fourColumns: 1600 } as const;
const BETWEEN_COLUMNS = 12;
/** A single column zigzags, and of several every other one stands half a row lower, as on the road. */
const ZIGZAG = { shift: 28, rows: 0.5 } as const;
const GAP = { oneColumn: 6, more: 10 } as const;
const ROW = { least: 40, most: 68, mostWithRoom: 84, dense: 52 } as const;
const CAR_FROM_WIDTH = 200;
const TAGS_FROM_WIDTH = 330;

/** Window heights from which there is room for more, and the width of a large window. */
const WINDOW = { medium: 500, high: 700, large: { width: 1200, height: 900 } } as const;
const HEAD = { low: 70, medium: 96, high: 120 } as const;
const FOOT = { low: 52, more: 80 } as const;
const MARGINS = 24;
/** With more players the columns are twice as many. */
const FEW_PLAYERS = { upright: 8, lying: 4 } as const;

function headHeight(height: number): number {
  if (height < WINDOW.medium) return HEAD.low;
  return height < WINDOW.high ? HEAD.medium : HEAD.high;
}

function columnsFor(players: number, lying: boolean): number {
  if (lying) return players <= FEW_PLAYERS.lying ? 2 : 4;
  return players <= FEW_PLAYERS.upright ? 1 : 2;
}

export function fitGrid(players: number, windowWidth: number, windowHeight: number): GridFit {
  const lying = windowWidth > LYING_FROM_ASPECT * windowHeight;
  const columns = columnsFor(players, lying);
  const rows = Math.ceil(players / columns);
  const single = columns === 1;
  const widest = !lying ? WIDEST.upright : columns === 4 ? WIDEST.fourColumns : WIDEST.twoColumns;
  const width = Math.min(windowWidth - 2 * EDGE, widest);
  const columnWidth = (width - (columns - 1) * BETWEEN_COLUMNS - (single ? ZIGZAG.shift : 0)) / columns;

  const gap = single ? GAP.oneColumn : GAP.more;
  const footHeight = windowHeight < WINDOW.medium ? FOOT.low : FOOT.more;
  const free = windowHeight - headHeight(windowHeight) - footHeight - MARGINS;
  const isLarge = windowHeight >= WINDOW.large.height && windowWidth >= WINDOW.large.width;
  const hasRoom = isLarge || (windowHeight >= WINDOW.high && rows <= 2);
  const share = Math.floor(free / (rows + (single ? 0 : ZIGZAG.rows))) - gap;
  const rowHeight = clamp(share, ROW.least, hasRoom ? ROW.mostWithRoom : ROW.most);
  return {
    columns,
    width,
    rowHeight,
    gap,
    withCars: columnWidth >= CAR_FROM_WIDTH,
    withTags: columnWidth >= TAGS_FROM_WIDTH,
    dense: rowHeight < ROW.dense,
  };
}
