/** Flags and the names of their countries. The pictures are files of the site, fetched when one comes into view. */
import { html, type Markup } from '@/base/dom/html';
import { asRecord, type RawRecord, textOr } from '@/base/fields';
import { localeTag } from '@/shell/text/formats';
import { activeLang, langsEnabled } from '@/shell/text/texts';
import { COUNTRY_CODES, validCountry } from './countryCodes';

const FOLDER = './flags';
const MAX_NAME_LENGTH = 80;

const names = {
  locale: '',
  ofPlatform: null as Intl.DisplayNames | null,
  /** Names by language, for a platform that has none. Asked for once. */
  ofFile: null as RawRecord | null,
  fileAsked: false,
};

/** A game that speaks only Portuguese has no use for flags. */
export function flagsOn(): boolean {
  return langsEnabled();
}

function platformName(code: string): string | undefined {
  if (names.locale !== localeTag()) {
    names.locale = localeTag();
    try {
      names.ofPlatform = new Intl.DisplayNames([names.locale], { type: 'region', fallback: 'none' });
    } catch {
      names.ofPlatform = null;
    }
  }
  return names.ofPlatform?.of(code);
}

async function fetchNames(): Promise<void> {
  names.fileAsked = true;
  try {
    const answer = await fetch(`${FOLDER}/nomes.json`);
    if (answer.ok) names.ofFile = asRecord(await answer.json());
  } catch {
    // The codes stand in for the names.
  }
}

/** In the player's language; the code itself while no name is at hand. */
export function countryName(code: string): string {
  const name = platformName(code) ?? textOr(asRecord(names.ofFile?.[activeLang()])[code], MAX_NAME_LENGTH, '');
  if (!name && !names.fileAsked) void fetchNames();
  return name || code;
}

/** Nothing for an unknown code, and nothing while flags are off, unless it is forced. */
export function flagImg(value: unknown, { force = false, cls = '' } = {}): Markup {
  const code = validCountry(value);
  if (!code || !(force || flagsOn())) return html``;
  const name = countryName(code);
  return html`<img class="cc-flag ${cls}" src="${FOLDER}/${code.toLowerCase()}.svg" alt="${name}" title="${name}" width="16" height="11" loading="lazy" decoding="async" draggable="false">`;
}

/** Every country, in the order of the player's alphabet. */
export function countryList(): { cc: string; name: string }[] {
  const { compare } = new Intl.Collator(localeTag(), { sensitivity: 'base' });
  return COUNTRY_CODES.map((cc) => ({ cc, name: countryName(cc) })).sort((a, b) => compare(a.name, b.name));
}
