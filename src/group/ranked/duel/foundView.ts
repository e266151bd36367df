/** The view of the hub when a duel has been found: who drives against whom. */
import { flagImg } from '@/account/names/countryFlags';
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankPointsText, rankTierLabel } from '@/account/ranking/rankTierLabel';
import { mean } from '@/base/collections/samples';
import { html, type Markup } from '@/base/dom/html';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { fmtInt } from '@/shell/text/formats';
import { type TextKey, tr } from '@/shell/text/texts';
import type { RankedMatch, RankStanding } from '../rankedRecords';
import './searchTexts';

const EMBLEM_PX = 40;
/** Of whoever the relay knows nothing about. */
const NEWCOMER: RankStanding = { tier: 'asfalto', div: 0, pr: 1000 };

export function foundHtml(match: MatchRecord, duel: RankedMatch): Markup {
  const { T, team, teams } = duel;
  const ours = T > 1 ? 'rk.f.yourTeam' : 'rk.f.you';
  const theirs = T > 1 ? 'rk.f.opps' : 'rk.f.opp';
  return html`<p class="kicker">${tr('rk.f.kicker', { T, m: fmtInt(match.goal) })}</p>
    <h2>${tr('rk.f.title')}</h2>
    <div class="rk-sides">${sideHtml(match, duel, teams[team], ours)}<b class="rk-vs" aria-hidden="true">VS</b>${sideHtml(match, duel, teams[1 - team], theirs)}</div>
    <p class="rk-note">${tr('rk.f.note')}</p>`;
}

function sideHtml(match: MatchRecord, { pr }: RankedMatch, ids: readonly number[], title: TextKey): Markup {
  const average = ids.length > 0 ? mean(ids.map((id) => (pr[id] ?? NEWCOMER).pr)) : 0;
  return html`<section>
    <h3>${tr(title)}<small class="num">${rankPointsText(average)}</small></h3>
    <ul>${ids.map((id) => driverHtml(match, id, pr[id] ?? NEWCOMER))}</ul>
  </section>`;
}

function driverHtml({ id: me, players }: MatchRecord, id: number, { tier, div, pr }: RankStanding): Markup {
  const player = players.find((one) => one.id === id);
  const isMe = id === me;
  return html`<li class="row ${isMe && 'me'}">${rankEmblemSvg(tier, div, EMBLEM_PX)}
    <span><b translate="no">${player?.name ?? tr('race.pilot')}</b>${isMe && tr('rk.f.youTag')}
    <small>${flagImg(player?.cc)}${rankTierLabel(tier, div)} · ${rankPointsText(pr)}</small></span></li>`;
}
