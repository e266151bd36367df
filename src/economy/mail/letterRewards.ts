/** What letters bring, added up, and the three ways to tell it: as chips, in words, and on the prize stage. */
import type { Letter } from '@/account/api/money/mail';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { prizeName } from '@/cars/cosmetics/prizeName';
import type { StageItem } from '@/scenery/stages/rewardStage';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { tagLabel } from '@/social/tags/tagLabels';
import { amountLabel, COIN_ICON_HTML, fmtAmount, GEM_ICON_HTML, gemsHtml, goldHtml } from '../currency';
import { spinCountText } from '../luckGate';

registerTexts({
  'soc.mail.goldBig': '+{qtd} <em>de ouro</em>',
  'soc.mail.gemsBig': '+{qtd} <em>diamantes</em>',
  'soc.mail.vipDays': { one: 'VIP {n} dia', other: 'VIP {n} dias' },
  'soc.mail.item': 'Item',
  'soc.mail.newInAcc': 'Novo na sua conta',
});

const TAG_ITEM = 'tag:';

export type LetterReward = NonNullable<Letter['reward']>;

export interface Haul {
  gold: number;
  gems: number;
  tickets: number;
  vipDays: number;
  /** Of the things: items and name tags. */
  names: string[];
}

/** What rewards and gifts are revealed in. */
export const PARCEL = { model: 'presente', color: 0xb46cff } as const;
export const GIFT_ICON = icon('gift');
/** The gift icon drawn out: on the stage's badge it is a picture of its own, which knows none of the page's symbols. */
export const GIFT_DRAWING = html`<svg viewBox="0 0 24 24" width="24" height="24" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"><path d="M3.5 8h17v4h-17zM5 12v8h14v-8M12 8v12M12 8C9 8 7 6.8 7 5.2S10.5 3 12 8c1.5-5 5-4.4 5-2.8S15 8 12 8z"/></svg>`;

export function haulOf(rewards: readonly LetterReward[]): Haul {
  const sum = (member: 'gold' | 'gems' | 'tickets' | 'vipDays') =>
    rewards.reduce((total, reward) => total + (reward[member] ?? 0), 0);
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

const vipText = (days: number) => days > 0 && tr('soc.mail.vipDays', { n: days });

export function chipsHtml({ gold, gems, tickets, vipDays, names }: Haul): Markup {
  const chips: HtmlValue[] = [
    gold > 0 && goldHtml(gold),
    gems > 0 && gemsHtml(gems),
    spinCountText(tickets),
    vipText(vipDays),
    ...names,
  ];
  return html`<ul class="ml-chips">${chips.filter(Boolean).map((chip) => html`<li>${chip}</li>`)}</ul>`;
}

/** "1.000 de ouro · 20 diamantes". */
export function haulText({ gold, gems, tickets, vipDays, names }: Haul): string {
  const amounts = [gold > 0 && amountLabel('gold', gold), gems > 0 && amountLabel('gems', gems)];
  return [...amounts, spinCountText(tickets), vipText(vipDays), ...names].filter(Boolean).join(' · ');
}

export function stageItemsOf({ gold, gems, tickets, vipDays, names }: Haul): StageItem[] {
  const thing = (big: string, small?: string) => ({ icon: GIFT_ICON, big: html`${big}`, small, kind: 'item' });
  const spins = spinCountText(tickets);
  const vip = vipText(vipDays);
  return [
    ...(gold > 0
      ? [{ icon: COIN_ICON_HTML, big: trHtml('soc.mail.goldBig', { qtd: fmtAmount(gold) }), kind: 'gold' }]
      : []),
    ...(gems > 0
      ? [{ icon: GEM_ICON_HTML, big: trHtml('soc.mail.gemsBig', { qtd: fmtAmount(gems) }), kind: 'gems' }]
      : []),
    ...(spins ? [thing(spins)] : []),
    ...(vip ? [thing(vip)] : []),
    ...names.map((name) => thing(name, tr('soc.mail.newInAcc'))),
  ];
}
