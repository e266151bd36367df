/** The tiles of the prize wheel: what each prize looks like, and those that only dress the reel. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { randPick } from '@/base/maths';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import {
  EXCLUSIVE_IDS,
  type ExclusiveTier,
  exclusiveTier,
  exclusiveVariant,
  isRankedOrPass,
  isSecretCar,
  SECRET_CAR_ID,
} from '@/cars/catalogue/exclusiveCars';
import { MODEL_IDS } from '@/cars/catalogue/modelIds';
import { TRAILS } from '@/cars/cosmetics/trails';
import { lookFrom } from '@/cars/owned/pageLooks';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import { thumbAttr } from '@/cars/thumbs/thumbKey';
import { COIN_ICON_HTML, fmtAmount } from '@/economy/currency';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr, trKnown } from '@/shell/text/texts';
import { rarityLabel, rarityLevel } from '../reveal/rarities';
import type { WheelPrize } from './spinRecords';
import type { WheelOdds } from './wheelPrizes';

const UNKNOWN = '???';

/**
 * `wheelTile` makes it from a prize. `tileHtml` draws everything but `label`, which is for text
 * outside the tile.
 */
export interface WheelTile {
  /** Its colour. */
  colour: string;
  picture: HtmlValue;
  text: string;
  /** What the colour says, in a word. */
  tag: string;
  /** The prize in a sentence. */
  label: string;
}

/** As the other tags are written. */
export const rarityTag = (rarity: string) => rarityLabel(rarity).toLocaleLowerCase();

const PLATE = html`<span class="plate"><b>ABC</b></span>`;
/**
 * A model that the catalogue lacks still gets a name, the general "Carro raro".
 */
const carName = (model: string) => CAR_SPECS[model]?.name ?? tr('giro.rareCar');
/**
 * `paint:chrome` is looked up as `giro.paint.chrome`; the general words for a special paint go
 * along for an item without a text of its own.
 */
const paintName = (item: string) => trKnown(`giro.${item.replace(':', '.')}`, tr('giro.odds.paint'));
const trailName = (id: string) => dataText(TRAILS.find((trail) => trail.id === id)?.name ?? tr('giro.trail'));

/** The picture of the car comes once the tile has won. */
function carPicture(model: string): Markup {
  // An unknown model makes this false, so no look is built and the plain car icon is all there is.
  // `model` comes after the spread so that it wins over a field of that name in the signature.
  const look = Object.hasOwn(CAR_SPECS, model) && lookFrom({ ...CAR_SPECS[model].signature, model });
  return html`<span class="wheel-car" ${look && thumbAttr(look)}>${icon('car')}</span>`;
}

function exclusiveTile(id: string, tier: ExclusiveTier): WheelTile {
  const colour = tierColour(tier);
  // Returns before the name is looked up, so neither the tile nor its sentence gives the secret
  // car away.
  if (tier === 'secret') return { colour, picture: UNKNOWN, text: UNKNOWN, tag: rarityTag('secreto'), label: UNKNOWN };
  const name = carName(id);
  const tag = tr(tier === 'hyper' ? 'giro.hyperTag' : 'giro.exclTag');
  return { colour, picture: carPicture(id), text: name, tag, label: tr('giro.exclLabel', { name }) };
}

const tierColour = (tier: ExclusiveTier) => `t-${tier}`;
/**
 * Gives a line of the odds the same class as its tile: the row `rubi` has the tier `red` and
 * becomes `t-red`, while a row without a tier takes the level of its rarity.
 */
export const oddsColour = ({ tier, rarity }: WheelOdds) => (tier ? tierColour(tier) : `r${rarityLevel(rarity)}`);

/**
 * `amount` is read as days for VIP and as gold in the default case. Exclusive cars ignore the
 * colour and tag worked out here, since theirs follow the tier of the car.
 */
export function wheelTile({ kind, id, amount, rarity }: WheelPrize): WheelTile {
  const colour = `r${rarityLevel(rarity)}`;
  const tag = rarityTag(rarity);
  switch (kind) {
    case 'vip':
      return { colour, picture: icon('star'), text: 'VIP', tag, label: tr('giro.vip', { n: amount }) };
    case 'plate':
      return { colour, picture: PLATE, text: tr('giro.plate'), tag, label: tr('giro.odds.plate') };
    case 'paint':
      return { colour, picture: icon('drop'), text: tr('giro.paint'), tag, label: paintName(id) };
    case 'car':
      return { colour, picture: carPicture(id), text: carName(id), tag, label: carName(id) };
    case 'trail': {
      const name = trailName(id);
      return {
        colour,
        picture: icon('spark'),
        text: name,
        tag: `${tag} · ${tr('giro.trailTag')}`,
        label: tr('giro.trailLabel', { name }),
      };
    }
    case 'excl':
      // An id without a known tier is drawn as a red one, so the reel still gets a tile.
      return exclusiveTile(id, exclusiveTier(id) ?? 'red');
    default: {
      const gold = fmtAmount(amount);
      return { colour, picture: COIN_ICON_HTML, text: gold, tag, label: tr('giro.gold', { gold }) };
    }
  }
}

/**
 * `nth` reaches the stylesheet as `--i`, the tile's place in a row.
 */
export function tileHtml({ colour, picture, text, tag }: Omit<WheelTile, 'label'>, nth = 0): Markup {
  return html`<li class="tile wheel-tile ${colour}" style="--i:${nth}"><span class="band">${tag}</span>
    <span class="pic">${picture}</span><b class="name">${text}</b></li>`;
}

// What only dresses the reel. The server alone decides what is won.

const PACK_AND_FREE_CARS = MODEL_IDS.filter((id) => !exclusiveVariant(id) && !isRainbowCar(id));
/**
 * The secret car is left out because it has a filler row of its own.
 */
const SHOWN_EXCLUSIVES = EXCLUSIVE_IDS.filter((id) => !isSecretCar(id) && !isRankedOrPass(id));

/**
 * Both ends can come up: for 10 and 30 the random part runs from 0 to 20. Without the `+ 1` the
 * highest would be missing.
 */
const between = (least: number, most: number) => least + Math.floor(Math.random() * (most - least + 1));

const prize = (kind: WheelPrize['kind'], rarity: WheelPrize['rarity'], id = '', amount = 0) => ({
  kind,
  rarity,
  amount,
  id,
});

/** In per cent. */
const FILLERS: readonly (readonly [share: number, make: () => WheelPrize])[] = [
  [40, () => prize('gold', 'comum', '', between(10, 30))],
  [18, () => prize('gold', 'incomum', '', between(50, 100))],
  [10, () => prize('vip', 'raro', '', 1)],
  [7, () => prize('gold', 'raro', '', 300)],
  [4, () => prize('trail', 'raro', randPick(TRAILS).id)],
  [2, () => prize('plate', 'épico')],
  [6, () => prize('paint', 'épico', 'paint:chrome')],
  [6, () => prize('car', 'lendário', randPick(PACK_AND_FREE_CARS))],
  [6.2, () => prize('excl', 'mítico', randPick(SHOWN_EXCLUSIVES))],
  [0.8, () => prize('excl', 'secreto', SECRET_CAR_ID)],
];

/**
 * Takes the shares off a number below 100 until it turns negative: 45 leaves 5 after the first row
 * and -13 after the second, so the second is drawn. The shares add up to 100 and are separate from
 * `WHEEL_ODDS`, so a change to one table leaves the other as it was.
 */
export function fillerPrize(): WheelPrize {
  let left = Math.random() * 100;
  const drawn = FILLERS.find(([share]) => {
    left -= share;
    return left < 0;
  });
  // Rounding could leave a tiny rest after the last row, and then the first one serves. Only the
  // chosen row makes its prize.
  return (drawn ?? FILLERS[0])[1]();
}
