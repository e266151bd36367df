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

const headHeight = (height: number): number => (height < 500 ? 70 : height < 700 ? 96 : 120);
const footHeight = (height: number): number => (height < 500 ? 52 : 80);
const MARGINS = 24;

function columnsFor(players: number, lying: boolean): number {
  if (lying) return players <= 4 ? 2 : 4;
  return players <= 8 ? 1 : 2;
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
  const free = windowHeight - headHeight(windowHeight) - footHeight(windowHeight) - MARGINS;
  const hasRoom = (windowHeight >= 900 && windowWidth >= 1200) || (windowHeight >= 700 && rows <= 2);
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
