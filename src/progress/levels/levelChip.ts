/** The account's level in the lobby's top bar, beside the wallet. It leads to the trail. */
import { levelPercent } from '@/account/accountLevel';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { eventNow } from '@/shell/launch/currentEvent';
import { tr } from '@/shell/text/texts';
import type { LevelState } from './levelRecords';
import './levelTexts';
import './levelChip.lazy.css';

const ID = 'menu-level';
/** The server's highest. The trail knows it better, but the chip does not wait for that. */
const HIGHEST_LEVEL = 999;

/** Null takes it away. */
export function paintLevelChip(level: LevelState | null, open: () => void): void {
  const wallet = document.getElementById('menu-wallet');
  const chip = document.getElementById(ID);
  if (level && wallet) drawChip(chip ?? addChip(wallet, open), level);
  else chip?.remove();
}

function addChip(wallet: Element, open: () => void): HTMLElement {
  const chip = document.createElement('button');
  chip.type = 'button';
  chip.id = ID;
  chip.className = 'nvl-chip';
  chip.ariaHasPopup = 'dialog';
  chip.addEventListener('click', open);
  wallet.after(chip);
  return chip;
}

function drawChip(chip: HTMLElement, level: LevelState): void {
  const { n, x2u, x2n } = level;
  const isHighest = n >= HIGHEST_LEVEL;
  const pct = levelPercent(level, isHighest);
  const isBoosted = x2u > eventNow();
  const place = isHighest ? tr('nivel.chip.max', { n }) : tr('nivel.chip.pct', { n, pct, next: n + 1 });
  chip.ariaLabel = place + (isBoosted ? tr('nivel.chip.x2') : '') + tr('nivel.chip.open');
  redraw(chip, chipHtml(n, pct, isBoosted ? 'is-on' : x2n > 0 && 'is-kept'));
}

function chipHtml(level: number, pct: number, boost: string | false): Markup {
  return html`<span><small>${tr('nivel.short')}</small> <b>${level}</b>${boost && html`<em class="${boost}">2x</em>`}</span>
    <span class="bar" style="--v:${pct}%"><i></i></span>`;
}
