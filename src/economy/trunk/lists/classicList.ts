/** The trunk's classic list: a grid of body parts under the first tab, and rows of what is owned under the others. */
import { badgeChipsHtml } from '@/account/tags/playerName';
import { cssColor } from '@/base/cssColor';
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { containersOn, luckHidden, mercadoOn } from '@/economy/luckGate';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { type TrunkIcon, trunkIcon } from '../trunkIcons';
import type { TrunkTab } from '../trunkStuff';
import type { OwnedPart } from './ownedParts';
import { sectionItems, type TrunkInventory, type TrunkItem, type TrunkSection } from './trunkInventory';

registerTexts({
  'cx.tk.tab.pecas': 'Peças',
  'cx.tk.tab.visual': 'Visual',
  'cx.tk.tab.carros': 'Carros',
  'cx.tk.tab.extras': 'Extras',
  'cx.tk.noParts':
    'Nenhuma peça ganha ainda. Aerofólios, para-choques, escapamentos e outras peças da Loja, dos pacotes e do VIP aparecem aqui, com foto, para você escolher em qual carro colocar.',
  'cx.tk.partsNote': 'Toque numa peça para escolher em qual carro colocar. Cada peça serve em todos os seus carros.',
  'cx.tk.onCarTag': 'No carro',
  'cx.tk.onNow': 'no carro de agora',
  'cx.tk.pickCar': 'Escolher em qual carro colocar',
  'cx.tk.inUse': 'Em uso',
  'cx.tk.use': 'Usar',
  'cx.tk.market': 'Ver no Mercado',
  'cx.tk.closed': 'Fechado',
  'cx.tk.soon': 'Em breve',
});

/** The sections under each tab, in the order of the tabs. The first one has the parts instead. */
export const TAB_SECTIONS: Readonly<Record<TrunkTab, readonly string[]>> = {
  pecas: [],
  visual: ['paints', 'rims', 'neons', 'trails', 'laser', 'plates'],
  carros: ['cars', 'perf'],
  extras: ['tags', 'events'],
};
/**
 * The tab chips are drawn in this order, which is the order in which the keys stand above.
 */
export const TRUNK_TABS = keysOf(TAB_SECTIONS);

/**
 * What both drawing functions get. The parts must be in the same order as the controller's own
 * list, because a card carries just its position and openPick looks the part up by it.
 */
export interface ClassicContents {
  readonly inv: TrunkInventory;
  readonly parts: readonly OwnedPart[];
  readonly tab: TrunkTab;
}

/**
 * Draws one chip for each tab with its count. Only the chosen chip has tabindex 0, so the Tab key
 * stops once at the whole row of chips.
 */
export function tabsHtml({ inv, parts, tab: chosen }: ClassicContents): Markup {
  // The first tab counts the part cards, not the inventory's "parts" section. The others add up
  // their sections: three tags and two events make 5 under "extras". Closed containers shown there
  // are not counted.
  const countOf = (tab: TrunkTab) =>
    tab === 'pecas'
      ? parts.length
      : TAB_SECTIONS[tab].reduce((sum, section) => sum + sectionItems(inv, section).length, 0);
  const chip = (tab: TrunkTab) => {
    const on = tab === chosen;
    return html`<button type="button" role="tab" class="${on && 'active'}" data-tab="${tab}" aria-selected="${String(on)}"
      tabindex="${on ? 0 : -1}">${tr(`cx.tk.tab.${tab}`)} <b>${countOf(tab)}</b></button>`;
  };
  return html`${TRUNK_TABS.map(chip)}`;
}

export function classicHtml({ inv, parts, tab }: ClassicContents): Markup {
  if (tab === 'pecas') return partsHtml(parts);
  // The sections come out in the inventory's order; TAB_SECTIONS merely picks which of them belong
  // to the tab. Reordering the ids there would not move anything on the screen.
  const sections = inv.sections.filter(({ id }) => TAB_SECTIONS[tab].includes(id));
  return html`${sections.map(sectionHtml)}${tab === 'extras' && closedContainersHtml(inv)}`;
}

function partsHtml(parts: readonly OwnedPart[]): Markup {
  if (parts.length === 0) return html`<p class="nothing">${trunkIcon('part')}${tr('cx.tk.noParts')}</p>`;
  return html`<p class="tk-note">${tr('cx.tk.partsNote')}</p><div class="tk-grid">${parts.map(partCard)}</div>`;
}

/**
 * The index is the part's place in the whole list and goes into data-part, so the cards must not
 * be filtered or sorted before they are drawn. The label joins group, name, the note for a part
 * already on the car, and what a press does.
 */
function partCard({ group, name, picture, on, vipOnly }: OwnedPart, index: number): Markup {
  const label = `${group} ${name}${on ? `, ${tr('cx.tk.onNow')}` : ''}. ${tr('cx.tk.pickCar')}`;
  return html`<button type="button" class="tile${on && ' active is-owned'}" data-part="${index}" aria-label="${label}">
    <span class="band">${group}${vipOnly && html`<span>VIP</span>`}</span>
    <span class="pic"><img src="${shopImageUrl(picture)}" alt="" loading="lazy"></span>
    <span class="name">${name}</span><span class="foot">${on && tr('cx.tk.onCarTag')}</span>
  </button>`;
}

/**
 * Also used by the view of container pieces, so a change here shows in both lists.
 */
export function headHtml(icon: TrunkIcon, title: string, count: number): Markup {
  return html`<h2 class="tk-head">${trunkIcon(icon)}${title} <b>${count}</b></h2>`;
}

function sectionHtml({ id, icon, title, items, note, empty }: TrunkSection): Markup {
  // Row numbers follow the section's items one to one. useRow takes the section id and that number
  // and reads the same item again, so a filter or another order here would make a press act on the
  // wrong row.
  const rows = items.map((item, index) => rowHtml(id, item, index));
  return html`<section data-sec-id="${id}">${headHtml(icon, title, items.length)}
    ${note && html`<p class="tk-note">${note}</p>`}
    ${items.length > 0 ? html`<ul>${rows}</ul>` : html`<p class="tk-note">${empty}</p>`}
    ${id === 'cars' && mercadoOn() && html`<button type="button" class="cv-sec" data-market>${tr('cx.tk.market')}</button>`}
  </section>`;
}

function rowHtml(section: string, { name, hex, sub, tag, on, useLabel }: TrunkItem, index: number): Markup {
  // Compared with undefined and not tested for truth, because black is the number 0 and must still
  // get its dot.
  const dot = hex !== undefined && html`<i class="tk-dot" style="--c:${cssColor(hex)}"></i>`;
  // A tag is drawn as its chip in place of the name; the button's aria-label below goes on using
  // the plain name.
  const title = tag ? badgeChipsHtml([tag]) : name;
  const label = useLabel ?? tr('cx.tk.use');
  // A row in use shows a state instead of a button, so there is nothing to press on what is
  // already worn.
  const action = on
    ? html`<span class="tk-state">${tr('cx.tk.inUse')}</span>`
    : html`<button type="button" class="btn" data-sec="${section}" data-use="${index}" aria-label="${`${label}: ${name}`}">${label}</button>`;
  return html`<li class="row">${dot}<span>${title}${sub && html`<small>${sub}</small>`}</span>${action}</li>`;
}

/** While containers are switched off, those already held wait in sight. */
function closedContainersHtml({ containers }: TrunkInventory): Markup | false {
  // All three must hold for the section to appear: containers are switched off, luck features are
  // not hidden, and at least one container is held.
  if (containersOn() || luckHidden() || containers.length === 0) return false;
  const rows = containers.map(({ name, from }) => {
    // The line tells where the container came from after the word for closed; without such a text
    // that word stands alone.
    const line = from ? `${tr('cx.tk.closed')} · ${dataText(from)}` : tr('cx.tk.closed');
    return html`<li class="row">${trunkIcon('box')}<span>${name}<small>${line}</small></span><span class="tag">${tr('cx.tk.soon')}</span></li>`;
  });
  return html`<section data-sec-id="containers">${headHtml('box', tr('cx.tk.containers'), containers.length)}
    <ul>${rows}</ul></section>`;
}
