/** A number as a region writes it, or plain on a platform that refuses. */

/** "-1234.5": what has more decimals would be rounded. */
const SHORT_NUMBER = /^(-?\d+)(\.\d{1,3})?$/;
const THOUSANDS = /\B(?=(?:\d{3})+$)/g;
/** What stands between thousands, and before decimals. */
const MARKS: Readonly<Record<string, readonly [thousands: string, decimals: string]>> = {
  'pt-BR': ['.', ','],
  'en-US': [',', '.'],
};
/** Up to here no language groups digits. */
const UNGROUPED_DIGITS = 3;
/** Making a formatter is far slower than using one, and the HUD formats numbers all the time. */
const numberFormats = new Map<string, Intl.NumberFormat>();

export function writeNumber(value: number, tag: string, options?: Intl.NumberFormatOptions): string {
  return (!options && writeUnaided(value, tag)) || formatNumber(value, tag, options);
}

/** The first formatter of all holds up the start, so the numbers that are told there do without. Empty if it takes one. */
function writeUnaided(value: number, tag: string): string {
  const [, whole = '', decimals = ''] = SHORT_NUMBER.exec(String(value)) ?? [];
  const marks = MARKS[tag];
  if (marks) return whole.replace(THOUSANDS, marks[0]) + decimals.replace('.', marks[1]);
  return decimals || whole.length > UNGROUPED_DIGITS ? '' : whole;
}

function formatNumber(value: number, tag: string, options?: Intl.NumberFormatOptions): string {
  const key = options ? `${tag}|${JSON.stringify(options)}` : tag;
  try {
    const format = numberFormats.get(key) ?? new Intl.NumberFormat(tag, options);
    numberFormats.set(key, format);
    return format.format(value);
  } catch {
    return String(value);
  }
}
