/** The career's parts: those that the player has, and those that are sold for gold. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { amountLabel, goldHtml, walletChipHtml } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trKnown } from '@/shell/text/texts';
import type { CarreiraEstado, CarreiraOferta, CarreiraPosse, WornPart } from '../../careerRecords';
import type { PartSlot } from '../../rules/phaseRecord';
import { partName, slotName } from '../careerNames';
import { closeButton, sheetHead } from './sheetHead';

registerTexts({
  'carreira.partsKicker': 'Só na carreira · gastam com o uso',
  'carreira.partsTitle': 'Peças da carreira',
  'carreira.partsText':
    'Cada corrida que largar com a peça gasta 1 uso, vencendo ou não. Não valem no online, na Ranqueada nem nos recordes.',
  'carreira.yourParts': 'Suas peças',
  'carreira.noParts': 'Nenhuma ainda. Ganhe vencendo fases ou compre com ouro.',
  'carreira.runsLeft': '{a}/{b} corridas',
  'carreira.equipped': 'equipada',
  'carreira.unequip': 'Tirar',
  'carreira.equip': 'Equipar',
  'carreira.spent1': '{n} esgotada ({list})',
  'carreira.spentN': '{n} esgotadas ({list})',
  'carreira.shop': 'Loja (ouro)',
  'carreira.lasts': 'dura {n} corridas',
  'carreira.fx.drain': 'nitro dura',
  'carreira.fx.nitroGain': 'raspão enche',
  'carreira.fx.cruise': 'cruzeiro',
  'carreira.fx.boostAccel': 'arrancada no nitro',
  'carreira.back': 'Voltar',
});

export interface PartsView {
  /** Only the parts for this slot are listed. */
  readonly slot?: PartSlot;
  /** The fase to whose sheet the way back leads. */
  readonly backTo: string;
  /**
   * What went wrong, for the player; if there is any text, it stands as an alert above the parts.
   */
  readonly error: string;
}

/** One mark for each use of a new part. */
export function usesHtml({ left, max }: Pick<WornPart, 'left' | 'max'>): Markup {
  // With left 2 and max 3 the first two marks are lit and the third is not. The marks are hidden
  // from screen readers because the sheets that use them also write the uses as text.
  const marks = Array.from({ length: max }, (_, i) => html`<i class="${i < left && 'on'}"></i>`);
  return html`<span class="cr-uses" aria-hidden="true">${marks}</span>`;
}

export function partsSheetHtml(
  { pecas, eq, catalogo }: CarreiraEstado,
  { slot, backTo, error }: PartsView,
  wallet: Parameters<typeof walletChipHtml>[0],
): Markup {
  // The slot narrows down just the player's own parts; the shop further down goes through the
  // whole catalogue whatever the slot is.
  const own = pecas.filter((part) => !slot || part.slot === slot);
  // Spent parts get no row and so no button to equip them; spentHtml sums them up in one line. A
  // player whose parts are all spent therefore still reads that there are none yet, followed by
  // that line.
  const usable = own.filter(({ st }) => st !== 'gasta');
  const spent = own.filter(({ st }) => st === 'gasta');
  // With a fase to return to, the head has the way back in place of the close button.
  return html`${sheetHead(tr('carreira.partsKicker'), tr('carreira.partsTitle'), backTo ? backButton(backTo) : closeButton())}
    <div class="cr-body">
      <p>${tr('carreira.partsText')}</p>
      ${error && html`<p class="cr-error" role="alert">${error}</p>`}
      <h3>${tr('carreira.yourParts')}</h3>
      ${usable.length > 0 ? usable.map((part) => ownedHtml(part, eq[part.slot] === part.id)) : html`<p class="cr-note">${tr('carreira.noParts')}</p>`}
      ${spentHtml(spent)}
      <h3>${tr('carreira.shop')}</h3>
      ${catalogo.map(offerHtml)}
    </div>
    <footer><span class="wallet-chip" id="cr-parts-wallet">${walletChipHtml(wallet)}</span></footer>`;
}

const backButton = (fase: string): Markup =>
  html`<button type="button" class="ico-btn" id="cr-sheet-back" data-act="fase" data-fase="${fase}" aria-label="${tr('carreira.back')}">${icon('left')}</button>`;

/**
 * The caller decides whether the part is fitted, by comparing its id with the one that eq holds
 * for its slot. Two parts of the same kind are thus told apart, and just the one that is worn
 * offers to be taken off.
 */
function ownedHtml(part: CarreiraPosse, isFitted: boolean): Markup {
  const uses = tr('carreira.runsLeft', { a: part.left, b: part.max });
  const action = tr(isFitted ? 'carreira.unequip' : 'carreira.equip');
  // The same act serves both ways: the button carries the part's id only while the part is not
  // fitted, and otherwise names just the slot to be cleared. The aria-label adds the part's name,
  // since the visible word is the same in every row.
  return html`<div class="row">
    <span>${partName(part.t)}<small>${slotName(part.slot)} · ${uses}${isFitted && ` · ${tr('carreira.equipped')}`}</small>${usesHtml(part)}</span>
    <button type="button" class="btn" id="cr-part-${part.id}" data-act="equip" data-slot="${part.slot}" data-id="${isFitted ? '' : part.id}" aria-label="${action}: ${partName(part.t)}">${action}</button>
  </div>`;
}

function spentHtml(spent: readonly CarreiraPosse[]): HtmlValue {
  if (spent.length === 0) return null;
  // Parts of the same kind are not merged, so two spent ones are named twice and the list agrees
  // with the count in front of it.
  const list = spent.map(({ t }) => partName(t)).join(', ');
  const key = spent.length === 1 ? 'carreira.spent1' : 'carreira.spentN';
  return html`<small class="cr-fine">${tr(key, { n: spent.length, list })}</small>`;
}

function offerHtml({ t, slot, usos, preco, efeito }: CarreiraOferta): Markup {
  // Each share is a fraction whose sign is dropped, because some effects may lower a figure to the
  // player's advantage: 0.15 and -0.15 both read "+15%".
  const effects = Object.entries(efeito).map(([effect, share]) => {
    const label = trKnown(`carreira.fx.${effect}`, effect);
    return `${label} +${Math.round(Math.abs(share) * 100)}%`;
  });
  // The button shows nothing but the price, so its aria-label also says which part is bought.
  return html`<div class="row">
    <span>${partName(t)}<small>${slotName(slot)} · ${tr('carreira.lasts', { n: usos })}</small><small>${effects.join(' · ')}</small></span>
    <button type="button" class="btn" data-act="buy" data-part="${t}" aria-label="${partName(t)}: ${amountLabel('gold', preco)}">${goldHtml(preco)}</button>
  </div>`;
}
