/** A row of tiles, each with the picture of what is chosen now, over the one option that the player is changing. */
import { isUnhidden, markActive, setShown } from '@/base/dom/elements';
import { autoFitTexts } from '@/base/dom/fitTexts';
import { hScroller, type Scroller } from '@/base/dom/hScroller';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { tr } from '@/shell/text/texts';
import type { GaragePanel } from './GaragePanel';
import type { GarageView, PanelOption, PanelPart } from './panelPart';

export interface StripTile {
  readonly key: string;
  readonly name: string;
  /** While its root is hidden, so is the tile. */
  readonly option: PanelOption;
  preview(view: GarageView): Markup;
  /** The camera's pose; the key itself when absent. */
  focus?(view: GarageView): string | null;
  /** Whether the tile makes sense on this car. */
  offered?(view: GarageView): boolean;
  /** Nothing of it is the player's. */
  locked?(view: GarageView): boolean;
}

/** What is chosen may have a long name. */
const VALUE_LEAST_PX = 9;

interface Entry {
  readonly tile: StripTile;
  readonly button: HTMLElement;
}

export class OptionStrip implements PanelPart {
  private readonly entries: readonly Entry[];
  private readonly scroller: Scroller;
  private current: Entry;

  /** @param label what a screen reader says of the row */
  constructor(pane: HTMLElement, panel: GaragePanel, label: string, tiles: readonly StripTile[]) {
    const row = mountMarkup(html`<nav class="gsel" aria-label="${label}"></nav>`, pane);
    this.scroller = hScroller(row);
    this.entries = tiles.map((tile) => ({ tile, button: mountMarkup(tileMarkup(tile), row) }));
    this.current = this.entries[0];
    autoFitTexts(row, '.xs-val', VALUE_LEAST_PX);
    for (const entry of this.entries) {
      pane.append(entry.tile.option.root);
      entry.button.addEventListener('click', () => {
        const { view } = panel;
        this.current = entry;
        this.paint(view);
        this.scroller.reveal(entry.button, 'smooth');
        panel.focus(this.focus(view));
      });
    }
  }

  focus(view: GarageView): string | null {
    const { tile } = this.current;
    return tile.focus ? tile.focus(view) : tile.key;
  }

  paint(view: GarageView): void {
    for (const entry of this.entries) paintEntry(entry, view);
    if (!isUnhidden(this.current.button)) {
      this.current = this.entries.find(({ button }) => isUnhidden(button)) ?? this.current;
    }
    for (const entry of this.entries) {
      markActive(entry.button, entry === this.current);
      entry.tile.option.root.classList.toggle('xs-hide', entry !== this.current);
    }
  }

  close(): void {
    for (const { tile } of this.entries) tile.option.close?.();
  }
}

function tileMarkup({ key, name }: StripTile): Markup {
  return html`<button type="button" class="gsel-tile" data-sub="${key}" title="${name}">
    <span class="gsel-prev"></span><span class="gsel-name">${name}</span><small class="xs-val"></small></button>`;
}

function paintEntry({ tile, button }: Entry, view: GarageView): void {
  const { root } = tile.option;
  const [picture, , caption] = button.children;
  tile.option.paint(view);
  const offered = isUnhidden(root) && (tile.offered?.(view) ?? true);
  setShown(button, offered);
  root.classList.toggle('not-offered', !offered);

  const locked = tile.locked?.(view) ?? false;
  const value = root.querySelector('.opt-label em')?.textContent ?? '';
  redraw(picture, tile.preview(view));
  setText(caption, value);
  button.classList.toggle('locked', locked);
  button.ariaLabel = [tile.name, locked ? tr('xg.st.lockAria') : value].filter(Boolean).join(', ');
}
