/** The countries whose flag a player may show, and a guess at where a device is. */
import { isRecord } from '@/base/fields';

/** The assigned two-letter codes of ISO 3166-1. */
export const COUNTRY_CODES: readonly string[] = Object.freeze(
  `AD AE AF AG AI AL AM AO AQ AR AS AT AU AW AX AZ BA BB BD BE BF BG BH BI BJ BL BM BN BO BQ BR BS BT BV BW BY BZ
  CA CC CD CF CG CH CI CK CL CM CN CO CR CU CV CW CX CY CZ DE DJ DK DM DO DZ EC EE EG EH ER ES ET FI FJ FK FM FO
  FR GA GB GD GE GF GG GH GI GL GM GN GP GQ GR GS GT GU GW GY HK HM HN HR HT HU ID IE IL IM IN IO IQ IR IS IT JE
  JM JO JP KE KG KH KI KM KN KP KR KW KY KZ LA LB LC LI LK LR LS LT LU LV LY MA MC MD ME MF MG MH MK ML MM MN MO
  MP MQ MR MS MT MU MV MW MX MY MZ NA NC NE NF NG NI NL NO NP NR NU NZ OM PA PE PF PG PH PK PL PM PN PR PS PT PW
  PY QA RE RO RS RU RW SA SB SC SD SE SG SH SI SJ SK SL SM SN SO SR SS ST SV SX SY SZ TC TD TF TG TH TJ TK TL TM
  TN TO TR TT TV TW TZ UA UG UM US UY UZ VA VC VE VG VI VN VU WF WS YE YT ZA ZM ZW`.split(/\s+/),
);

/**
 * A set, because guessCountry may look up one code for each language of the device. It holds
 * capitals only, so a code must be raised before it is looked up.
 */
const KNOWN = new Set(COUNTRY_CODES);

/** Each country's time zones. */
// biome-ignore format: a table reads better in rows
const TZ_COUNTRY: Readonly<Record<string, string>> = {
  BR: `America/Sao_Paulo America/Bahia America/Fortaleza America/Recife America/Maceio America/Belem America/Manaus
    America/Cuiaba America/Campo_Grande America/Porto_Velho America/Boa_Vista America/Rio_Branco
    America/Araguaina America/Santarem America/Noronha America/Eirunepe`,
  MX: `America/Mexico_City America/Cancun America/Monterrey America/Tijuana America/Merida America/Chihuahua
    America/Hermosillo America/Mazatlan America/Matamoros America/Bahia_Banderas`,
  US: `America/New_York America/Chicago America/Denver America/Los_Angeles America/Phoenix America/Anchorage
    America/Detroit America/Boise Pacific/Honolulu America/Indiana`,
  CA: `America/Toronto America/Vancouver America/Edmonton America/Winnipeg America/Halifax America/St_Johns
    America/Regina`,
  AU: 'Australia/Sydney Australia/Melbourne Australia/Brisbane Australia/Perth Australia/Adelaide',
  ES: 'Europe/Madrid Atlantic/Canary Africa/Ceuta',
  PT: 'Europe/Lisbon Atlantic/Azores Atlantic/Madeira',
  ID: 'Asia/Jakarta Asia/Makassar Asia/Jayapura',
  CL: 'America/Santiago America/Punta_Arenas', UA: 'Europe/Kiev Europe/Kyiv', IN: 'Asia/Kolkata Asia/Calcutta',
  VN: 'Asia/Ho_Chi_Minh Asia/Saigon', AR: 'America/Argentina', CO: 'America/Bogota', PE: 'America/Lima',
  VE: 'America/Caracas', EC: 'America/Guayaquil', BO: 'America/La_Paz', PY: 'America/Asuncion',
  UY: 'America/Montevideo', PA: 'America/Panama', CR: 'America/Costa_Rica', GT: 'America/Guatemala',
  SV: 'America/El_Salvador', HN: 'America/Tegucigalpa', NI: 'America/Managua', CU: 'America/Havana',
  DO: 'America/Santo_Domingo', PR: 'America/Puerto_Rico', JM: 'America/Jamaica', HT: 'America/Port-au-Prince',
  GB: 'Europe/London', IE: 'Europe/Dublin', FR: 'Europe/Paris', DE: 'Europe/Berlin', IT: 'Europe/Rome',
  NL: 'Europe/Amsterdam', BE: 'Europe/Brussels', CH: 'Europe/Zurich', AT: 'Europe/Vienna', PL: 'Europe/Warsaw',
  SE: 'Europe/Stockholm', NO: 'Europe/Oslo', DK: 'Europe/Copenhagen', FI: 'Europe/Helsinki', GR: 'Europe/Athens',
  TR: 'Europe/Istanbul', RU: 'Europe/Moscow', RO: 'Europe/Bucharest', CZ: 'Europe/Prague', HU: 'Europe/Budapest',
  PH: 'Asia/Manila', JP: 'Asia/Tokyo', KR: 'Asia/Seoul', CN: 'Asia/Shanghai', HK: 'Asia/Hong_Kong', TW: 'Asia/Taipei',
  SG: 'Asia/Singapore', MY: 'Asia/Kuala_Lumpur', TH: 'Asia/Bangkok', PK: 'Asia/Karachi', BD: 'Asia/Dhaka',
  AE: 'Asia/Dubai', SA: 'Asia/Riyadh', IL: 'Asia/Jerusalem', IR: 'Asia/Tehran', EG: 'Africa/Cairo',
  NG: 'Africa/Lagos', ZA: 'Africa/Johannesburg', KE: 'Africa/Nairobi', MA: 'Africa/Casablanca', AO: 'Africa/Luanda',
  MZ: 'Africa/Maputo', CV: 'Atlantic/Cape_Verde', GW: 'Africa/Bissau', ST: 'Africa/Sao_Tome', TL: 'Asia/Dili',
  NZ: 'Pacific/Auckland',
};

/**
 * A language, perhaps a script of four letters, then the region: "pt-BR" gives BR and "zh-Hant-TW"
 * gives TW. The closing word boundary keeps "en-Latn" from being read as the region "La". Tags
 * such as "en" or "es-419" give nothing.
 */
const REGION_OF_LANGUAGE = /^[a-z]{2,3}[-_](?:[A-Za-z]{4}[-_])?([A-Za-z]{2})\b/;

/** The code in capitals, or the empty text for anything that is not a country's. */
export function validCountry(value: unknown): string {
  // Anything but a string becomes the empty text, including the undefined of a tag without a
  // region. Spaces are not trimmed, so " br" is refused while "br" becomes BR.
  const code = typeof value === 'string' ? value.toUpperCase() : '';
  // Two letters are not enough: "UK" has no entry in the list, where the code is GB, and gives the
  // empty text.
  return KNOWN.has(code) ? code : '';
}

/** The country of any record of a player. */
export function countryOf(player: unknown): string {
  // Takes unknown, so callers may hand over null or a bare string and get the empty text.
  return isRecord(player) ? validCountry(player.cc) : '';
}

/** "America/Argentina/Cordoba" counts as "America/Argentina". */
function countryOfZone(zone: string): string | undefined {
  // Keeps the first two parts, which is why the table lists "America/Indiana" without a city. A
  // zone with a single part, such as "UTC", stays as it is and finds no row.
  const wanted = zone.split('/', 2).join('/');
  // Splitting on any whitespace lets a row run over several lines. Whole names are compared, so
  // the start of a longer name does not match. A row must not begin or end with a space, or it
  // would hold an empty entry and claim the empty zone.
  return Object.keys(TZ_COUNTRY).find((code) => TZ_COUNTRY[code].split(/\s+/).includes(wanted));
}

/**
 * The empty text stands for an unknown zone. It matches no row, so guessCountry moves on to the
 * languages.
 */
function deviceZone(): string {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';
  } catch {
    return '';
  }
}

/** By the time zone, else by the first language that names a country; the empty text when neither tells. */
export function guessCountry(
  zone = deviceZone(),
  languages: readonly string[] = globalThis.navigator?.languages ?? [globalThis.navigator?.language ?? ''],
): string {
  // The zone wins: "Europe/Lisbon" with the language "pt-BR" gives PT. countryOfZone answers
  // undefined for an unknown zone, and an empty text there would stop the chain at the first step.
  // For an unknown zone with "en" and "pt-BR", the languages map to an empty text and BR, and find
  // skips the first.
  return (
    countryOfZone(zone) ?? languages.map((tag) => validCountry(REGION_OF_LANGUAGE.exec(tag)?.[1])).find(Boolean) ?? ''
  );
}
