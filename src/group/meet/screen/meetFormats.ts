/** How the meet writes times, points, places and names. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { MEET_RULES, type MeetPlace, type MeetRules, type MeetTrial } from '@/group/meet/meetRecords';
import { TRIAL_RULES } from '@/group/meet/meetTrials';
import { DAY_MONTH, fmtDate, fmtInt, fmtNumber, fmtTimeOfDay, tnCountdown } from '@/shell/text/formats';
import { type TextEnd, tr, trHtml } from '@/shell/text/texts';
import './meetTexts';

/**
 * Minimum and maximum together keep the width steady: 61.2 is written with three decimals, as
 * 61.235 is.
 */
const THREE_DECIMALS = { minimumFractionDigits: 3, maximumFractionDigits: 3 } as const;
const DAY = { weekday: 'long', ...DAY_MONTH } as const;

/** "61,235" */
export function fmtClock(seconds: number): string {
  // Rounded to whole thousandths before formatting: 61.2349 becomes 61235 / 1000, so 61.235.
  return fmtNumber(Math.round(seconds * 1000) / 1000, THREE_DECIMALS);
}

export const fmtSecs = (seconds: number): string => `${fmtClock(seconds)} s`;
export const fmtPts = (points: number): string => `${fmtInt(Math.round(points))} pts`;
export const ordinal = (place: number): string => tr('quinta.ord', { n: place });
export const fmtWhen = (timeMs: number): string => `${fmtDate(timeMs, DAY)}, ${fmtTimeOfDay(timeMs)}`;

/**
 * Without a trial the text is empty, which `MeetCall.show` takes as the sign to use its general
 * title.
 */
export const trialText = (prova: MeetTrial | undefined): string => (prova ? tr(`quinta.prova.${prova}`) : '');
export const placeText = (local: MeetPlace): string => tr(`quinta.local.${local}`);

/** The time left until `until`, by the server's clock. The screen's timer goes on writing it. */
export function untilHtml(until: number, now: number): Markup {
  // The attribute keeps the end itself in milliseconds, not the time left. The timer in `QuintaUi`
  // finds it by `data-until` and writes the text with the same `tnCountdown`, so the clock runs on
  // without a redraw.
  return html`<b class="num" data-until="${until}">${tnCountdown(until - now)}</b>`;
}

/** What there is to say, with a dot between. */
export function dotted(parts: readonly HtmlValue[]): Markup {
  // Filtered before the dots are set, so that `index` counts only what is said: [false, time]
  // gives the time with no dot before it. A number 0 would stay, as it is none of the four values
  // dropped.
  const said = parts.filter((part) => part !== false && part !== '' && part !== null && part !== undefined);
  return html`${said.map((part, index) => html`${index > 0 && ' · '}${part}`)}`;
}

export function rulesHtml(local: MeetPlace, rules: MeetRules | undefined): Markup {
  // The rules are taken whole from one source or the other, never mixed. `premios` is split off
  // because it is a list and the texts need it joined.
  const { premios, ...numbers } = rules ?? MEET_RULES;
  const params = { ...numbers, premios: premios.join(' / '), time: tnCountdown(TRIAL_RULES.drift.dur) };
  return html`<ul class="qn-rules">${ruleKeys(local).map((key) => html`<li>${trHtml(`quinta.rules.${key}`, params)}</li>`)}</ul>`;
}

/**
 * The order here is the order on the page. The return type ties each ending to an existing text
 * under 'quinta.rules.', and `as const` keeps the shared ones narrow enough for that check.
 */
function ruleKeys(local: MeetPlace): TextEnd<'quinta.rules.'>[] {
  const shared = ['queue', 'leave', 'cars'] as const;
  if (local === 'arena') return ['drag', 'drift', ...shared, 'prizeDrag'];
  if (local === 'kartodromo') return ['kart1', 'kart2', ...shared, 'prize'];
  return ['post1', 'post2', ...shared, 'prize'];
}
