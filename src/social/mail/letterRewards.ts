/** What letters bring, added up, and the three ways to tell it: as chips, in words, and on the prize stage. */
import type { Letter } from '@/account/api/money/mail';
import { tagLabel } from '@/account/tags/tagLabels';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { prizeName } from '@/cars/cosmetics/prizeName';
import { amountLabel, COIN_ICON_HTML, fmtAmount, GEM_ICON_HTML, gemsHtml, goldHtml } from '@/economy/currency';
import { spinCountText } from '@/economy/luckGate';
import type { StageItem } from '@/scenery/stages/rewardStage';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';

registerTexts({
  'soc.mail.goldBig': '+{qtd} <em>de ouro</em>',
  'soc.mail.gemsBig': '+{qtd} <em>diamantes</em>',
  'soc.mail.vipDays': { one: 'VIP {n} dia', other: 'VIP {n} dias' },
  'soc.mail.item': 'Item',
  'soc.mail.newInAcc': 'Novo na sua conta',
});

const TAG_ITEM = 'tag:';

type LetterReward = NonNullable<Letter['reward']>;
/** What a reward has a number of. */
type Amount = Exclude<keyof LetterReward, 'goods' | 'tag'>;

export interface Haul extends Record<Amount, number> {
  /** Of the things: items and name tags. */
  names: string[];
}

/** What rewards and gifts are revealed in. */
export const PARCEL = { model: 'presente', color: 0xb46cff } as const;
export const GIFT_ICON = icon('gift');
/** The gift icon drawn out: on the stage's badge it is a picture of its own, which knows none of the page's symbols. */
export const GIFT_DRAWING = html`<svg viewBox="0 0 24 24" width="24" height="24" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"><path d="M3.5 8h17v4h-17zM5 12v8h14v-8M12 8v12M12 8C9 8 7 6.8 7 5.2S10.5 3 12 8c1.5-5 5-4.4 5-2.8S15 8 12 8z"/></svg>`;

/** An amount or a thing, told in each of the ways. What this player is not to see has no words. */
interface Told {
  chip: HtmlValue;
  text: string;
  stage: StageItem;
}

const inWords = (text: string, small?: string): Told => ({
  chip: text,
  text,
  stage: { icon: GIFT_ICON, big: html`${text}`, small, kind: 'item' },
});

/** In the order in which they are told. */
const AMOUNTS: Readonly<Record<Amount, (n: number) => Told>> = {
  gold: (n) => ({
    chip: goldHtml(n),
    text: amountLabel('gold', n),
    stage: { icon: COIN_ICON_HTML, big: trHtml('soc.mail.goldBig', { qtd: fmtAmount(n) }), kind: 'gold' },
  }),
  gems: (n) => ({
    chip: gemsHtml(n),
    text: amountLabel('gems', n),
    stage: { icon: GEM_ICON_HTML, big: trHtml('soc.mail.gemsBig', { qtd: fmtAmount(n) }), kind: 'gems' },
  }),
  tickets: (n) => inWords(spinCountText(n)),
  vipDays: (n) => inWords(tr('soc.mail.vipDays', { n })),
};

export function haulOf(rewards: readonly LetterReward[]): Haul {
  const sum = (amount: Amount) => rewards.reduce((total, reward) => total + (reward[amount] ?? 0), 0);
  const names = rewards.flatMap(({ goods, tag }) => [
    ...goods.map(({ id, name }) => goodName(id, name)),
    ...(tag ? [tagLabel(tag)] : []),
  ]);
  return {
    gold: sum('gold'),
    gems: sum('gems'),
    tickets: sum('tickets'),
    vipDays: sum('vipDays'),
    names: [...new Set(names)],
  };
}

/** A tag comes by itself, or among the things of a season. */
function goodName(id: string, name: string): string {
  return id.startsWith(TAG_ITEM) ? tagLabel(id.slice(TAG_ITEM.length)) : prizeName(id, name || tr('soc.mail.item'));
}

function toldOf(haul: Haul): Told[] {
  const amounts = keysOf(AMOUNTS).filter((amount) => haul[amount] > 0);
  const things = haul.names.map((name) => inWords(name, tr('soc.mail.newInAcc')));
  return [...amounts.map((amount) => AMOUNTS[amount](haul[amount])), ...things].filter(({ text }) => text !== '');
}

export const chipsHtml = (haul: Haul): Markup =>
  html`<ul class="ml-chips">${toldOf(haul).map(({ chip }) => html`<li>${chip}</li>`)}</ul>`;

/** "1.000 de ouro · 20 diamantes". */
export const haulText = (haul: Haul): string =>
  toldOf(haul)
    .map(({ text }) => text)
    .join(' · ');

export const stageItemsOf = (haul: Haul): StageItem[] => toldOf(haul).map(({ stage }) => stage);
