/** What a cell of the pass holds: an amount, or the picture of an item with its name. */
import { html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import { packOf } from '@/cars/catalogue/modelIds';
import { isS2Car, S2_NAMES } from '@/cars/catalogue/passS2Cars';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { carThumbAttr } from '@/garage/icons/itemPictures';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { shopImageUrl } from '@/shop/shopImageUrl';
import type { PassReward } from '../passRecords';

/**
 * The cell's layout for an item: the picture first, its name beneath.
 */
const captioned = (picture: Markup, name: string) => html`${picture}<small class="cell-name">${name}</small>`;

/** Null when the item is no car that the game can picture. */
function carHtml(item: string): Markup | null {
  // "car:abc" gives kind "car" and model "abc"; an id without a colon leaves the model empty.
  const [kind, model = ''] = item.split(':');
  // The own-property check keeps inherited names such as "toString" from passing as a model.
  const spec = Object.hasOwn(CAR_SPECS, model) ? CAR_SPECS[model] : null;
  if (!spec) return null;
  const signature = thumbHtml(carThumbAttr(model), 'cell-car');
  // This case goes first because it has its own names. With the switch off, the item falls through
  // to the cases below.
  if (isS2Car(item) && lookSwitches().s2Cars) return captioned(signature, S2_NAMES[model as keyof typeof S2_NAMES]);
  if (kind === 'x' && exclusiveVariant(model)) {
    return captioned(thumbHtml(thumbAttr({ model }), 'cell-car'), spec.name);
  }
  return kind === 'car' && packOf(model) ? captioned(signature, spec.name) : null;
}

export function rewardHtml({ gold = 0, gems = 0, item }: PassReward, catalog: readonly ShopEntry[]): Markup {
  // An amount wins over an item, and a reward with neither gives a cell without content.
  if (gold || gems || !item) return html`${gold > 0 && goldHtml(gold)}${gems > 0 && gemsHtml(gems)}`;
  const name = catalog.find(({ id }) => id === item)?.name;
  const picture = html`<img src="${shopImageUrl(item)}" alt="" loading="lazy" decoding="async" draggable="false">`;
  // The shop picture stands in when `carHtml` answers null; an item that the catalogue does not
  // list gets the general caption.
  return carHtml(item) ?? captioned(picture, name ? dataText(name) : tr('passe.item'));
}
