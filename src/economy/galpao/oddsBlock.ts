/** The fold with the week's rules; and, where offers are drawn for each player, with their odds. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { localizeBrtPhrases } from '@/shell/text/brasiliaTime';
import { dataText } from '@/shell/text/dataTexts';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { rarityColor, rarityLabel } from '../reveal/rarities';
import type { GalpaoInfo, GalpaoOddsRow } from './galpaoState';
import { clockText } from './galpaoTexts';
import '@/shell/look/fold.lazy.css';
import './offers.lazy.css';

/** The strip speaks of crates where the screen speaks of places. */
export type OddsPlace = 'screen' | 'strip';

/**
 * Used in the sentence about the odds when the info names no number of slots.
 */
const DEFAULT_SLOTS = 6;
/**
 * The least width of a bar, so that a tiny chance can still be seen. A `pct` of 0.5 draws a bar of
 * 2% while the text beside it still says 0.5%.
 */
const LEAST_BAR_PERCENT = 2;
/**
 * `list` names the field of the info and `title` the end of the text key. The order here is the
 * order on the page.
 */
const LISTS = [
  { list: 'regular', title: 'oddsRegular' },
  { list: 'car', title: 'oddsCar' },
  { list: 'high', title: 'oddsHigh' },
] as const;

/**
 * Only names that have a wording under both prefixes may come in; the type limits them to the rule
 * and the titles of LISTS.
 */
const words = (place: OddsPlace, name: 'rMine2' | (typeof LISTS)[number]['title']): string =>
  tr(place === 'strip' ? `galpao.s.${name}` : `galpao.${name}`);
const rarityHtml = (rarity: string) => html`<b style="--rv:${rarityColor(rarity)}">${rarityLabel(rarity)}</b>`;

function oddsRowHtml({ r, pct, lim, note }: GalpaoOddsRow): Markup {
  // The exact figure, without the minimum that the bar has. With `lim` it is worded as an upper
  // bound, so 5 becomes "até 5%".
  const value = `${fmtNumber(pct)}%`;
  return html`<li>${rarityHtml(r)}
    <span class="gp-share" style="--rv:${rarityColor(r)};--v:${Math.max(LEAST_BAR_PERCENT, pct)}%"></span>
    <span>${lim ? tr('galpao.upTo', { v: value }) : value}</span>${note && html`<small>${dataText(note)}</small>`}</li>`;
}

function oddsHtml(info: GalpaoInfo, place: OddsPlace): HtmlValue {
  return [
    html`<p>${trHtml('galpao.sure', { slots: info.slots ?? DEFAULT_SLOTS })}</p>`,
    LISTS.map(({ list, title }) => {
      // A list that is missing or empty loses its heading too.
      const rows = info[list] ?? [];
      return (
        rows.length > 0 && html`<h3>${words(place, title)}</h3><ul class="gp-odds-rows">${rows.map(oddsRowHtml)}</ul>`
      );
    }),
  ];
}

function bandsHtml({ bands = [] }: GalpaoInfo): HtmlValue {
  const rows = bands.map(({ r, label }) => html`<li>${rarityHtml(r)}<span>${dataText(label)}</span></li>`);
  return rows.length > 0 && html`<h3>${tr('galpao.bandsH')}</h3><ul class="gp-odds-rows is-bands">${rows}</ul>`;
}

export function rulesHtml(info: GalpaoInfo | undefined, fixed: boolean, place: OddsPlace = 'screen'): Markup {
  const own = fixed
    ? [clockText('galpao.rFixed1'), tr('galpao.rFixed2')]
    : [clockText('galpao.rMine1'), words(place, 'rMine2')];
  // The server's rules replace both of ours together. This hangs on the field being there, so an
  // empty list from the server shows no rules rather than our own.
  const rules = info?.rules?.map((rule) => localizeBrtPhrases(dataText(rule))) ?? own;
  return html`<ul class="gp-rules">${rules.map((rule) => html`<li>${rule}</li>`)}</ul>`;
}

/** Without `info` there are only the rules, for whoever has not signed in. */
export function oddsBlock(info: GalpaoInfo | undefined, fixed: boolean, open: boolean, place: OddsPlace): Markup {
  // Fixed offers have no odds to show, so the hint to sign in appears only for drawn offers
  // without info.
  const loginNote = !info && !fixed && html`<p>${tr('galpao.s.loginOdds')}</p>`;
  return html`<details class="fold gp-odds" ${open && html`open`}>
    <summary>${tr(fixed ? 'galpao.seeRules' : 'galpao.seeOdds')}</summary>
    ${info && !fixed && oddsHtml(info, place)}${info && bandsHtml(info)}${loginNote}${rulesHtml(info, fixed, place)}
  </details>`;
}
