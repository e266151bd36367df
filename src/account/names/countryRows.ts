/** The list of the flag picker, and the rule that a player changes country once a week at most. */
import { html, type Markup } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { tr } from '@/shell/text/texts';
import { validCountry } from './countryCodes';
import { countryList, countryName, flagImg } from './countryFlags';
import { guessCountry } from './countryGuess';
import { bareText } from './filter/wordKeys';

export interface Citizen {
  /** The two letters of the country whose flag is shown. */
  cc: string;
  /** The two letters of the home country. */
  ccLast: string;
  /** When the home country may change again, in epoch ms. */
  ccNext: number;
}

export interface CountryRow {
  /** The country's two letters. */
  cc: string;
  name: string;
  /** What the search looks in. */
  key: string;
}

/** "São Tomé" is found by "sao tome". */
const countrySearchKey = (text: string): string => bareText(text).trim();

export function countryRows(): CountryRow[] {
  return countryList().map((row) => ({ ...row, key: `${countrySearchKey(row.name)} ${row.cc.toLowerCase()}` }));
}

const homeOf = ({ cc, ccLast }: Citizen): string => validCountry(ccLast) || validCountry(cc);

export function daysUntil(time: number): number {
  return Math.max(0, Math.ceil((time - serverNow()) / DAY_MS));
}

/** Whether choosing it starts the wait. Hiding the flag does not, nor does coming home. */
export function locks(player: Citizen, code: string): boolean {
  return code !== '' && code !== homeOf(player);
}

export function isAllowed(player: Citizen, code: string): boolean {
  return !locks(player, code) || homeOf(player) === '' || daysUntil(player.ccNext) === 0;
}

/** The empty code gets an empty frame. */
export function flagOrNone(code: string): Markup {
  return code ? flagImg(code, { force: true }) : html`<i class="cc-flag cc-none"></i>`;
}

/** Without a search, the likely choices stand above all countries. */
export function countryListHtml(player: Citizen, rows: readonly CountryRow[], marked: string, search: string): Markup {
  const row = (place: string, code: string, name: string, tag = '') =>
    html`<button type="button" class="row cc-row${code === marked && ' is-on'}" role="option" aria-selected="${String(code === marked)}" data-act="choose" data-cc="${code}" data-key="${place}-${code}" ${!isAllowed(player, code) && 'disabled'}>${flagOrNone(code)}<span>${name}</span>${tag && html`<b class="tag">${tag}</b>`}</button>`;

  const wanted = countrySearchKey(search);
  const found = rows.filter(({ key }) => key.includes(wanted)).map(({ cc, name }) => row('all', cc, name));
  if (wanted) return found.length > 0 ? html`${found}` : html`<p class="nothing">${tr('pais.empty')}</p>`;

  const [home, guess] = [homeOf(player), guessCountry()];
  return html`${[
    home && row('top', home, countryName(home), player.cc ? tr('pais.now') : ''),
    guess && guess !== home && row('top', guess, countryName(guess), tr('pais.suggest')),
    row('top', '', tr('pais.none')),
    html`<p class="kicker" role="presentation">${tr('pais.all')}</p>`,
    found,
  ]}`;
}
