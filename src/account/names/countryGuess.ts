/** A guess at the country that a device is in, for the flag picker to suggest. */
import { validCountry } from './countryCodes';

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
 * Captures the two-letter region and steps over a four-letter script: "pt-BR" gives BR and
 * "zh-Hant-TW" gives TW. "pt" and "es-419" give nothing. The word boundary keeps the first letters
 * of a longer part, like the "La" of "en-Latn", from passing as a country.
 */
const REGION_OF_LANGUAGE = /^[a-z]{2,3}[-_](?:[A-Za-z]{4}[-_])?([A-Za-z]{2})\b/;

/** "America/Argentina/Cordoba" counts as "America/Argentina". */
function countryOfZone(zone: string): string | undefined {
  // Names of two parts stay as they are. A third part is cut off, so "America/Indiana/Knox" is
  // looked up as "America/Indiana" and gives US.
  const wanted = zone.split('/', 2).join('/');
  // The rows are split at any white space because the long ones run over several lines. Whole
  // names are compared, so a zone has to stand in the table exactly; "UTC" gives undefined, which
  // lets guessCountry go on to the languages.
  return Object.keys(TZ_COUNTRY).find((code) => TZ_COUNTRY[code].split(/\s+/).includes(wanted));
}

/**
 * Answers with an empty text where the platform throws or reports no zone, so a guess never fails
 * for want of one.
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
  // The zone wins over the languages: a device in "Europe/Lisbon" set to "pt-BR" is taken for PT.
  // With the zone "UTC" and the languages "en" and "pt-BR", the first names no country and is
  // skipped, and the second gives BR. The regions pass through validCountry, so an unknown one is
  // skipped as well.
  return (
    countryOfZone(zone) ?? languages.map((tag) => validCountry(REGION_OF_LANGUAGE.exec(tag)?.[1])).find(Boolean) ?? ''
  );
}
