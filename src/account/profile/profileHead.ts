/** The head of a player's profile: who this is, with all that stands around the name. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { fmtInt, fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { rankEmblemSvg } from '../ranking/rankEmblem';
import { rankTierLabel } from '../ranking/rankTierLabel';
import type { NameLine } from '../tags/nameLine';
import { playerNameHtml } from '../tags/playerName';
import { goldenCardHtml } from './goldenCard';
import './profileTexts';
import './profileHead.lazy.css';

const WHOLE_KM_FROM_M = 10_000;
const EMBLEM_PX = 30;

/** Where a player stands in ranked play. */
interface RankedStanding {
  /** The tier. */
  t: string;
  /** The tier's division, or 0. */
  d: number;
  /** The points. */
  pr: number;
}

export interface ProfileHead extends NameLine {
  name: string;
  /** When the golden ticket was given, in ms. */
  gtSince?: number;
  /** The account's level. */
  lv?: number;
  /** Where the player stands in ranked play. */
  rk?: RankedStanding;
}

interface HeadOptions {
  kicker: string;
  /** The id of the name's heading. */
  nameId: string;
  /** The level leads to the trail of levels. */
  levelOpens?: boolean;
}

export function profileHeadHtml(player: ProfileHead, { kicker, nameId, levelOpens }: HeadOptions): Markup {
  const { name, gt, gtSince, title, lv, rk } = player;
  return html`<p class="kicker">${kicker}</p>
    <h3 class="pf-name" id="${nameId}">${playerNameHtml(name, player)}</h3>
    ${gt && goldenCardHtml(gtSince)}
    ${title && html`<p class="pf-title" translate="no">${title}</p>`}
    ${lv !== undefined && lv > 0 && levelChipHtml(lv, levelOpens)}
    ${rk && rankedChipHtml(rk)}`;
}

function levelChipHtml(level: number, opens = false): Markup {
  const content = html`<small>${trHtml(opens ? 'pf.lvSelf' : 'pf.lv', { n: html`<b>${fmtInt(level)}</b>` })}</small>`;
  return opens
    ? html`<button type="button" class="pf-level" data-pf="lv">${content}</button>`
    : html`<p class="pf-level">${content}</p>`;
}

function rankedChipHtml({ t, d, pr: points }: RankedStanding): Markup {
  const label = rankTierLabel(t, d);
  const pr = fmtInt(points);
  return html`<p class="pf-rank" role="img" aria-label="${tr('pf.rkAria', { label, pr })}">
    ${rankEmblemSvg(t, d, EMBLEM_PX)}<span><b>${label}</b><small>${tr('pf.rkLine', { pr })}</small></span>
  </p>`;
}

export function statCellHtml(value: HtmlValue, label: string, marks = ''): Markup {
  return html`<li class="${marks}"><b>${value}</b><small>${label}</small></li>`;
}

/** Kilometres without their unit, cut and never rounded up: "9,9", "123.456". */
export function kmText(metres: number): string {
  const tenths = Math.floor(Math.max(0, metres) / 100);
  return metres < WHOLE_KM_FROM_M ? fmtNumber(tenths / 10) : fmtInt(Math.floor(tenths / 10));
}
