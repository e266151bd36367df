/** The markup of a duel's result: what it was, what it brought, and why it was over. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankTierLabel } from '@/account/ranking/rankTierLabel';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { gemsHtml, goldHtml } from '@/economy/currency';
import { fmtInt } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { endRewardsLabel } from '../hub/hubView';
import type { RankedMsg, RankedOutcome, RankedReason, RankedView } from '../rankedRecords';
import { type TierStep, tierAt, tierBarPct } from '../tierSteps';
import './resultTexts';
import './result.lazy.css';

export type DuelResult = Extract<RankedMsg, { a: 'res' }>;

/** While a player has driven so few duels, a defeat comes with a word of comfort. */
const BEGINNER_GAMES = 10;
export const EMBLEM_PX = 84;

/** @param T players a side */
export function resultHtml({ me, flags = {}, why, team }: DuelResult, view: RankedView | null, T: number): Markup {
  if (!me) return html``;
  const tiers = view?.tiers ?? [];
  const shown: Pick<TierStep, 'tier' | 'div'> = me.promo || me.demo ? tierAt(tiers, me.before) : me;
  const isFault = Boolean(flags.left || flags.afk || flags.cheat);
  const reason = !me.void && !isFault && why ? whyLine(why, team === why.team, me.won, T) : '';
  const isBeginner = (view?.me?.games ?? Number.POSITIVE_INFINITY) <= BEGINNER_GAMES;
  const comforts = !me.won && !me.void && !isFault && isBeginner;
  return html`<div class="rk-res-emb">${rankEmblemSvg(shown.tier, shown.div, EMBLEM_PX)}</div>
    <div class="rk-res-text">
      <p class="kicker">${tr('rk.res.kicker', { label: outcomeLabel(me, flags) })}</p>
      <p class="rk-res-delta"><b class="num">${me.delta < 0 ? '−' : '+'}0</b> ${tr('rk.pr')}</p>
      <p class="rk-res-now"><span class="rk-res-tier">${rankTierLabel(shown.tier, shown.div)}</span> · <b class="num rk-res-pr">${fmtInt(Math.round(me.before))}</b> ${tr('rk.pr')}</p>
      <div class="bar"><i style="--v:${tierBarPct(tiers, me.before).toFixed(1)}%"></i></div>
      ${stepHtml(me)}
    </div>
    <ul class="rk-chips">${chipsHtml(me, view)}</ul>
    ${reason && html`<p class="rk-why">${reason}</p>`}
    ${comforts && html`<p class="rk-why">${tr('rk.res.tip')}</p>`}`;
}

export function outcomeLabel(me: RankedOutcome, { left, afk, cheat }: NonNullable<DuelResult['flags']>): string {
  if (me.void) return tr('rk.res.void');
  if (me.won) return tr(me.wo ? 'rk.res.wo' : 'rk.res.win');
  return tr(left ? 'rk.res.left' : afk ? 'rk.res.afk' : cheat ? 'rk.res.cheat' : 'rk.res.loss');
}

function stepHtml({ promo, demo, tier, div, shields }: RankedOutcome): HtmlValue {
  const name = rankTierLabel(tier, div);
  if (promo) {
    const won = shields ? tr('rk.res.promoShields', { n: shields }) : '';
    return html`<p class="rk-res-step is-up">${trHtml('rk.res.promo', { tier: name })}${won}</p>`;
  }
  return demo && html`<p class="rk-res-step is-down">${tr('rk.res.demo', { tier: name })}</p>`;
}

function chipsHtml(me: RankedOutcome, view: RankedView | null): Markup {
  const chip = (text: HtmlValue, look = ''): Markup => html`<li class="${look}">${text}</li>`;
  const { sq, gold, reward } = me;
  return html`${[
    me.void && chip(tr('rk.c.void'), 'is-bad'),
    me.quick && me.delta === 0 && chip(tr('rk.c.quick'), 'is-bad'),
    me.mvp && chip('MVP +15%'),
    sq && sq.add > 0 && chip(tr('rk.c.sq', { n: sq.add, why: bonusReasons(sq) })),
    me.standout && chip(tr('rk.c.standout')),
    me.shield && chip(tr('rk.c.shield')),
    me.strike && chip(tr('rk.c.strike'), 'is-bad'),
    gold && chip(html`+${goldHtml(gold)}${me.firstWin && tr('rk.c.first')}`, 'is-gold'),
    me.winBoard && chip(tr('rk.c.winBoard')),
    me.tier === 'challenger' && view?.endRewards && chip(tr('rk.c.chEnd', { end: endRewardsLabel(view) })),
    reward && chip(trHtml('rk.c.reward', { tier: rankTierLabel(reward.tier), list: rewardList(reward) }), 'is-gold'),
  ]}`;
}

function bonusReasons(bonus: NonNullable<RankedOutcome['sq']>): string {
  const reasons = (['alive', 'group', 'clan'] as const).filter((reason) => bonus[reason]);
  return reasons.length > 0 ? ` (${reasons.map((reason) => tr(`rk.sq.${reason}`)).join(', ')})` : '';
}

function rewardList({ gems, gold, items }: NonNullable<RankedOutcome['reward']>): Markup {
  const parts = [
    gems ? html`+${gemsHtml(gems)}` : null,
    gold ? html`+${goldHtml(gold)}` : null,
    items ? html`${tr('rk.c.items', { n: items })}` : null,
  ].filter((part) => part !== null);
  return html`${parts.map((part, index) => html`${index > 0 && ' · '}${part}`)}`;
}

/** Only said to the side whose doing it was: a win is our own, a defeat the other side's. */
export function whyLine({ k, gap, d }: RankedReason, isOurs: boolean, won: boolean, T: number): string {
  if (isOurs !== won) return '';
  const params = { gap: gap ? `${fmtInt(Math.round(gap))} m ` : '', d: fmtInt(Math.round(d ?? 0)) };
  return tr(`rk.why.${k}${isOurs ? 'Me' : 'Them'}${T > 1 ? 'T' : '1'}`, params);
}
