/** One saved look in the list: its picture, what it is made of, what the player lacks for it, and its buttons. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import type { CarLook } from '@/cars/look/carLook';
import { lookLockReasons, lookModelLocked } from '@/cars/owned/lookLocks';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import { drawnIcon, icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { lookPictureHtml, lookSummary } from './lookPicture';
import { PRESET_NAME_LENGTH, type SavedLook } from './savedLooks';

registerTexts({
  'gar.pre.newName': 'Novo nome',
  'gar.pre.carExcl': 'Carro exclusivo (Vitrine Corvena)',
  'gar.pre.carRainbow': 'Carro RAINBOW · S1 (edição limitada)',
  'gar.pre.carPack': 'Carro de pacote (Loja)',
  'gar.pre.locked1': '1 item trancado',
  'gar.pre.lockedN': '{n} itens trancados',
  'gar.pre.fromMarket': 'Do Mercado · {name}',
  'gar.pre.use': 'Usar',
  'gar.pre.moreAria': 'Mais opções de {name}',
  'gar.pre.missing': '<b>Falta liberar:</b> {list}. Ao usar, essas partes voltam ao original até você liberar.',
  'gar.pre.rename': 'Renomear',
  'gar.pre.overwrite': 'Salvar o carro de agora aqui',
  'gar.pre.sell': 'Vender no Mercado',
  'gar.pre.delConfirm': 'Toque de novo para apagar',
  'gar.pre.delete': 'Apagar',
});

export type CardAct = 'apply' | 'more' | 'rename' | 'rename-ok' | 'overwrite' | 'sell' | 'delete';

/** The ids of the cards whose actions show, whose name is being edited, and whose deletion waits for a second press. */
export interface CardStates {
  open: string;
  renaming: string;
  confirmDel: string;
}

interface Owner {
  vip: boolean;
  owned: OwnedList;
}

const DOTS = drawnIcon(html`<path d="M5 12h.1M12 12h.1M19 12h.1" stroke-width="3"/>`);

const button = (act: CardAct, classes: string, label: HtmlValue, more?: Markup) =>
  html`<button type="button" class="${classes}" data-act="${act}" ${more}>${label}</button>`;

function missingFor(look: CarLook, { vip, owned }: Owner): string[] {
  const items = lookLockReasons(look, vip, owned);
  if (!lookModelLocked(look, vip, owned)) return items;
  if (exclusiveVariant(look.model)) return [tr('gar.pre.carExcl'), ...items];
  return [isRainbowCar(look.model) ? tr('gar.pre.carRainbow') : tr('gar.pre.carPack'), ...items];
}

function picture(look: CarLook, locked: number): Markup {
  const badge = locked === 1 ? tr('gar.pre.locked1') : tr('gar.pre.lockedN', { n: locked });
  return lookPictureHtml(look, locked > 0 && html`<span class="preset-lock">${icon('lock')}${badge}</span>`);
}

function nameEditor(name: string): Markup {
  return html`<div class="preset-line">
    <input class="field preset-rename" maxlength="${PRESET_NAME_LENGTH}" value="${name}" aria-label="${tr('gar.pre.newName')}">
    ${button('rename-ok', 'btn', 'OK')}
  </div>`;
}

function actions(missing: readonly string[], confirming: boolean): Markup {
  return html`<div class="preset-more">
    ${missing.length > 0 && html`<p class="preset-missing">${trHtml('gar.pre.missing', { list: missing.join(', ') })}</p>`}
    ${button('rename', 'chip', tr('gar.pre.rename'))}
    ${button('overwrite', 'chip', tr('gar.pre.overwrite'))}
    ${button('sell', 'chip', tr('gar.pre.sell'))}
    ${confirming ? button('delete', 'chip danger confirm', tr('gar.pre.delConfirm')) : button('delete', 'chip danger', tr('gar.pre.delete'))}
  </div>`;
}

export function presetCard({ id, name, look, from }: SavedLook, owner: Owner, states: CardStates): Markup {
  const missing = missingFor(look, owner);
  const open = states.open === id;
  const more = html`aria-label="${tr('gar.pre.moreAria', { name })}" aria-expanded="${String(open)}"`;
  const about = html`<div class="preset-text">
      <b translate="no">${name}</b><small>${lookSummary(look)}</small>
      ${from && html`<small>${tr('gar.pre.fromMarket', { name: from })}</small>`}
    </div>
    ${button('apply', 'btn', tr('gar.pre.use'))}${button('more', 'ico-btn', DOTS, more)}`;
  return html`<li class="preset ${open && 'open'} ${missing.length > 0 && 'has-lock'}" data-id="${id}">
    ${picture(look, missing.length)}
    ${states.renaming === id ? nameEditor(name) : about}
    ${open && actions(missing, states.confirmDel === id)}
  </li>`;
}
