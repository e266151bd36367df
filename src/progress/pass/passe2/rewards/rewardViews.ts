/** What a reward of the second pass is called, and the picture that stands for it. */
import { isHexColour } from '@/base/cssColor';
import { html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { prizeName } from '@/cars/cosmetics/prizeName';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import { amountLabel, gemsHtml, goldHtml } from '@/economy/currency';
import { spinWord } from '@/economy/luckGate';
import { carModelOf, carThumbAttr, itemShotLook } from '@/garage/icons/itemPictures';
import { tr, trData } from '@/shell/text/texts';
import type { PassReward } from '../../passRecords';
import type { Passe2State, Passe2Tag } from '../passe2Records';
import { hasIcon, rewardIcon } from './rewardIcons';
import { exclusiveBase } from './rewardLook';
import '../passe2Texts';

/**
 * The keys are also the names of the colour fields in a tag's record, since tagChip uses one name
 * to look in both.
 */
const NO_COLOURS = { from: '#ffffff', to: '#888888', ink: '#000000' } as const;

/** The tag's own record, when it is one of this season's two. */
function tagOf(id: string, { tag, tagMax }: Passe2State): Passe2Tag | undefined {
  // Undefined for a tag that is not of this season. The label then rests on the id in capitals and
  // the chip on the neutral colours.
  return [tag, tagMax].find((known) => known?.id === id);
}

export const tagLabelOf = (id: string, state: Passe2State) =>
  trData(`tags.${id}`, tagOf(id, state)?.label ?? id.toUpperCase());

export function spinsText(n: number): string {
  return tr('p2.spins', { n, spins: spinWord(n) || tr('luck.spins') });
}

export const kitText = ([stage, days]: readonly [number, number]) =>
  `${tr('p2.kit', { s: stage })} ${tr('p2.kitDays', { n: days })}`;

/**
 * A car goes by its name in the catalogue. Any other item goes through prizeName, with the
 * season's own name for it if the state has one, or else with the raw item.
 */
function itemText(item: string, { names = {} }: Passe2State): string {
  const model = carModelOf(item);
  if (model) return CAR_SPECS[model].name;
  return prizeName(item, Object.hasOwn(names, item) ? names[item] : item);
}

/** A pack may hold a voucher, a kit and amounts beside each other: each is told as a reward of its own. */
export function unpacked({ vale, kit, item, pack, gold, gems, tickets }: PassReward): PassReward {
  const parts = [
    vale && { vale },
    kit && { kit },
    item && { item, pack },
    (gold || gems || tickets) && { gold, gems, tickets },
  ];
  // A part that is absent or 0 has come out of the && above as no object and drops out here.
  const held = parts.filter((part) => typeof part === 'object');
  // { vale: 2, gold: 500 } becomes a multi of two. Gold and gems together are one part, so they
  // come back as a plain reward. With nothing held the result is an empty multi, which rewardKind
  // and rewardPicture treat like no multi.
  return held.length === 1 ? held[0] : { multi: held };
}

/**
 * The first field that matches names the reward, so amounts are told just when there is no tag,
 * voucher, kit or item. Several parts are named one by one through the same method and joined with
 * a plus.
 */
export function rewardName(reward: PassReward, state: Passe2State): string {
  const { multi, pending, tag, vale, kit, item, gold = 0, gems = 0, tickets = 0 } = reward;
  if (multi) return multi.map((one) => rewardName(one, state)).join(' + ');
  if (pending) return tr('p2.soon');
  if (tag) return tr('p2.tag', { tag: tagLabelOf(tag, state) });
  if (vale) return tr('p2.vales', { n: vale });
  if (kit) return kitText(kit);
  if (item) return itemText(item, state);
  const amounts = [
    gold > 0 && amountLabel('gold', gold),
    gems > 0 && amountLabel('gems', gems),
    tickets > 0 && spinsText(tickets),
  ];
  return amounts.filter(Boolean).join(' + ');
}

/**
 * The result is a key for rewardIcon. "gem" and "gold" have no icon there and come out as the
 * star; rewardPicture shows such amounts as money before it gets that far.
 */
export function rewardKind(reward: PassReward): string {
  const { multi, tag, vale, kit, item = '', excl, pack, gems, gold, tickets } = reward;
  if (multi?.length) return rewardKind(multi[0]);
  if (tag) return 'tag';
  if (vale) return 'vale';
  if (kit) return 'kit';
  const kind = item.split(':')[0];
  // Cars come before the test for an icon, so a pack or an exclusive is a car whatever the prefix
  // of its item.
  if (kind === 'x' || kind === 'car' || excl || pack) return 'car';
  if (hasIcon(kind)) return kind;
  return gems ? 'gem' : gold ? 'gold' : tickets ? 'ticket' : 'star';
}

/** Of several rewards, the one that stands for all. */
export const headlineOf = (reward: PassReward): PassReward =>
  reward.multi?.find(({ excl }) => excl) ?? reward.multi?.[0] ?? reward;

function tagChip(id: string, state: Passe2State): Markup {
  const record = tagOf(id, state);
  // Each colour is checked by itself before it enters the style, so one bad value falls back alone
  // and the other two stay.
  const colour = (part: keyof typeof NO_COLOURS) =>
    record && isHexColour(record[part]) ? record[part] : NO_COLOURS[part];
  const style = `--tg-a:${colour('from')};--tg-b:${colour('to')};--tg-ink:${colour('ink')}`;
  return html`<span class="name-tag" translate="no" style="${style}">${tagLabelOf(id, state)}</span>`;
}

function shortMark({ vale, kit, tickets }: PassReward): string {
  // Two vouchers read "+2" and three tickets "x3". The voucher goes first, and plate leaves out
  // the days of a kit in the same case.
  if (vale) return `+${vale}`;
  if (kit) return tr('p2.kitMark', { s: kit[0] });
  return tickets ? `x${tickets}` : '';
}

/** The icon of its kind with a short mark, for what has no picture. */
function plate(reward: PassReward): Markup {
  const mark = shortMark(reward);
  return html`<span class="p2-plate">${rewardIcon(rewardKind(reward))}${mark && html`<b>${mark}</b>`}${
    reward.kit && !reward.vale && html`<small>${tr('p2.kitDays', { n: reward.kit[1] })}</small>`
  }</span>`;
}

/** Marks its elements for `scanThumbs`. */
export function rewardPicture(reward: PassReward, state: Passe2State): Markup {
  const { multi, pending, tag, item, gold = 0, gems = 0 } = reward;
  if (multi?.length) {
    // Three rewards in one show the picture of the headline and "+2".
    const more = multi.length - 1;
    return html`${rewardPicture(headlineOf(reward), state)}${more > 0 && html`<span class="p2-more">+${more}</span>`}`;
  }
  // Amounts beside an item do not count here: the item gives the picture. A pending reward goes on
  // to the plate as well, unless it has a tag or is a car.
  if ((gold > 0 || gems > 0) && !item && !pending) {
    return html`<span class="p2-money">${gold > 0 && goldHtml(gold)}${gems > 0 && gemsHtml(gems)}</span>`;
  }
  if (tag) return tagChip(tag, state);
  const model = item && carModelOf(item);
  if (model) return thumbHtml(carThumbAttr(model), 'p2-shot');
  // The item is shown on a black car, the one under the season's exclusive when that is known.
  const look = item && !pending && itemShotLook(item, { model: exclusiveBase(state) ?? undefined, paint: 'black' });
  if (look) {
    return html`${thumbHtml(thumbAttr(look), 'p2-shot')}<span class="p2-kind">${rewardIcon(rewardKind(reward))}</span>`;
  }
  return plate(reward);
}
