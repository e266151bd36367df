/** Spreads the cards of a grid evenly: four cards where three columns fit stand two by two. */
import type { ShopUi } from '../ShopUi';

export interface GridRoom {
  /** In layout pixels. */
  width: number;
  gap: number;
  /** The least width of a card. */
  least: number;
  mostColumns: number;
}

export interface GridPlan {
  columns: number;
  /** How many columns the card that fills up the last row takes; 1 for none. */
  packSpan: number;
  lastFillsRow: boolean;
  /** One card where several would fit. */
  single: boolean;
}

const ASSUMED = { least: 180, mostColumns: 99, gap: 8 } as const;

export function planGrid(count: number, { width, gap, least, mostColumns }: GridRoom): GridPlan {
  const fitting = Math.max(1, Math.min(mostColumns, Math.floor((width + gap) / (least + gap))));
  const rows = Math.ceil(count / fitting);
  const columns = Math.ceil(count / rows);
  const over = count % columns;
  const uneven = columns > 1 && over > 0;
  return {
    columns,
    packSpan: uneven ? Math.min(columns, columns - over + 1) : 1,
    lastFillsRow: uneven && over === 1,
    single: count === 1 && fitting > 1,
  };
}

function roomOf(grid: Element): GridRoom {
  const style = getComputedStyle(grid);
  const number = (name: string, assumed: number) => Number.parseFloat(style.getPropertyValue(name)) || assumed;
  return {
    width: grid.clientWidth,
    gap: number('column-gap', ASSUMED.gap),
    least: number('--card-least', ASSUMED.least),
    mostColumns: number('--most-columns', ASSUMED.mostColumns),
  };
}

function balance(grid: HTMLElement): void {
  const cards = [...grid.children].filter((card): card is HTMLElement => !(card as HTMLElement).hidden);
  const room = roomOf(grid);
  if (room.width === 0 || cards.length === 0) return;
  const { columns, packSpan, lastFillsRow, single } = planGrid(cards.length, room);
  grid.style.setProperty('--columns', String(columns));
  grid.classList.toggle('is-single', single);
  for (const card of cards) card.style.gridColumn = '';
  const pack = cards.find((card) => card.matches('.is-pack'));
  if (pack && packSpan > 1) pack.style.gridColumn = `span ${packSpan}`;
  else if (lastFillsRow && !grid.matches('.gem-packs')) cards[cards.length - 1].style.gridColumn = '1 / -1';
}

/** The grids of the pane that is shown. */
export function balanceGrids({ root }: Pick<ShopUi, 'root'>): void {
  for (const grid of root.querySelectorAll<HTMLElement>('[data-pane]:not([hidden]) .shop-grid')) balance(grid);
}
