/** A number as a region writes it, or plain on a platform that refuses. */

/** Below it no language groups digits. */
const GROUPED_FROM = 1000;
/** Making a formatter is far slower than using one, and the HUD formats numbers all the time. */
const numberFormats = new Map<string, Intl.NumberFormat>();

export function writeNumber(value: number, tag: string, options?: Intl.NumberFormatOptions): string {
  // The first formatter of all holds up the start, and a new player's numbers are small.
  if (!options && Number.isInteger(value) && value >= 0 && value < GROUPED_FROM) return String(value);
  const key = options ? `${tag}|${JSON.stringify(options)}` : tag;
  try {
    const format = numberFormats.get(key) ?? new Intl.NumberFormat(tag, options);
    numberFormats.set(key, format);
    return format.format(value);
  } catch {
    return String(value);
  }
}
