/** The pieces won in containers: those that wait for a car as cards, those installed as rows. */
import { getOrMake } from '@/base/collections/getOrMake';
import { html, type Markup } from '@/base/dom/html';
import { carName } from '@/cars/catalogue/carCatalogue';
import type { TrunkPiece } from '@/cars/owned/ownedItems';
import { cxItemIcon } from '@/economy/containers/containerIcons';
import { containersOn } from '@/economy/luckGate';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trKnown } from '@/shell/text/texts';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { trunkIcon } from '../trunkIcons';
import { headHtml } from './classicList';

registerTexts({
  'cx.tk2.title': 'Peças dos containers',
  'cx.tk2.step1': 'Toque na peça',
  'cx.tk2.step2': 'Escolha 1 carro',
  'cx.tk2.tapInstall': 'Instalar',
  'cx.tk2.cardAria': '{name}. Toque para escolher em qual carro instalar',
  'cx.tk2.cardAriaN': '{name}, {count} iguais. Toque para escolher em qual carro instalar uma',
  'cx.tk2.noneWaiting': 'Nenhuma peça esperando',
  'cx.tk2.empty': 'Nenhuma peça ainda',
  'cx.tk2.openCx': 'Abrir containers',
  'cx.tk2.installed': 'Instaladas',
  'cx.tk2.installedOn': 'Instalada no {car}',
  'cx.tk2.cat.rim': 'Roda',
  'cx.tk2.cat.trail': 'Rastro',
  'cx.tk2.cat.paint': 'Pintura',
  'cx.tk2.cat.paintrgb': 'Pintura RGB',
  'cx.tk2.cat.plate': 'Placa',
  'cx.tk2.cat.neon': 'Neon',
  'cx.tk2.cat.laser': 'Laser no farol',
  'cx.tk2.cat.charm': 'Enfeite',
  'cx.tk2.cat.horn': 'Buzina',
  'cx.tk2.cat.other': 'Peça',
});

export const pieceName = ({ name }: TrunkPiece) => dataText(name);
/**
 * A kind without a text of its own is called "Peça", so a new kind from the server still gets a
 * readable name.
 */
export const catName = (cat: string) => trKnown(`cx.tk2.cat.${cat}`, tr('cx.tk2.cat.other'));

/** Trails have no picture of their own in the shop. */
export function pieceArt({ cat, item }: TrunkPiece): Markup {
  // An item without a colon has no shop picture asked for it either, and gets the icon of its
  // kind, or the paint icon if the kind is empty.
  if (cat === 'trail' || !item.includes(':')) return html`<span class="pic">${cxItemIcon(cat || 'paint')}</span>`;
  return html`<span class="pic"><img src="${shopImageUrl(item)}" alt="" loading="lazy"></span>`;
}

/** Copies of one thing together, the newest first, as are the groups. */
export function groupBy(pieces: readonly TrunkPiece[], keyOf: (piece: TrunkPiece) => string): TrunkPiece[][] {
  // A Map keeps the order in which its keys were first added. As the pieces go in newest first,
  // both the groups and the copies in them come out that way: A at 5, B at 4 and A at 3 give [A5,
  // A3], [B4].
  const groups = new Map<string, TrunkPiece[]>();
  // Sorts a copy, because sort works in place and the caller's list must keep its order.
  for (const piece of [...pieces].sort((a, b) => b.at - a.at)) {
    getOrMake(groups, keyOf(piece), () => []).push(piece);
  }
  return [...groups.values()];
}

/**
 * A single piece gets no quantity; two copies show "x2".
 */
const qty = (count: number) => count > 1 && html` <b class="tk-qty">x${count}</b>`;

export function piecesHtml(pieces: readonly TrunkPiece[]): Markup {
  // A piece with a car is installed, and one without still waits. Waiting copies are grouped by
  // item alone, as they have no car to tell them apart.
  const installed = pieces.filter(({ car }) => car);
  const waiting = groupBy(
    pieces.filter(({ car }) => !car),
    ({ item }) => item,
  );
  const steps = html`<p class="tk-steps"><b>1</b> ${tr('cx.tk2.step1')} <i aria-hidden="true">›</i> <b>2</b> ${tr('cx.tk2.step2')}</p>`;
  // The two steps are explained only while there is a piece to press; otherwise the place of the
  // grid is taken by the empty notice.
  return html`<header class="tk-title"><h2>${tr('cx.tk2.title')}</h2>${waiting.length > 0 && steps}</header>
    ${waiting.length > 0 ? html`<div class="tk-grid">${waiting.map(waitingCard)}</div>` : nothingWaiting(pieces.length)}
    ${installed.length > 0 && installedHtml(installed)}`;
}

/**
 * One card stands for all copies of an item. It carries the id of the newest copy, so one pass
 * through the install dialog uses up a single piece and the rest keep waiting. A group has at
 * least one piece, because groupBy makes it just before adding to it.
 */
function waitingCard(group: TrunkPiece[]): Markup {
  const [piece] = group;
  const name = pieceName(piece);
  const count = group.length;
  const label = tr(count > 1 ? 'cx.tk2.cardAriaN' : 'cx.tk2.cardAria', { name, count });
  return html`<button type="button" class="tile" data-piece="${piece.id}" aria-label="${label}">
    <span class="band">${catName(piece.cat)}</span>${pieceArt(piece)}
    <span class="name">${name}${qty(count)}</span><span class="foot">${tr('cx.tk2.tapInstall')}</span></button>`;
}

/**
 * Called when nothing waits, so a number above 0 means that every piece is installed already, and
 * 0 that there has not been one yet. The button to open containers is left out while they are
 * switched off.
 */
function nothingWaiting(held: number): Markup {
  const open = html`<button type="button" class="primary" data-open-cx>${tr('cx.tk2.openCx')}</button>`;
  return html`<div class="nothing">${trunkIcon('box')}<b>${tr(held > 0 ? 'cx.tk2.noneWaiting' : 'cx.tk2.empty')}</b>
    ${containersOn() && open}</div>`;
}

function installedHtml(installed: readonly TrunkPiece[]): Markup {
  // Grouped by item and car together: the same rim on two cars makes two rows, and two copies on
  // one car make one row with "x2".
  const rows = groupBy(installed, ({ item, car }) => `${item} ${car}`).map((group) => {
    const [piece] = group;
    const where = tr('cx.tk2.installedOn', { car: carName(piece.car) });
    return html`<li class="row">${pieceArt(piece)}<span>${pieceName(piece)}${qty(group.length)}<small>${where}</small></span></li>`;
  });
  // The heading counts pieces and not rows, so three copies spread over two rows show 3.
  return html`<section>${headHtml('car', tr('cx.tk2.installed'), installed.length)}
    <ul>${rows}</ul></section>`;
}
