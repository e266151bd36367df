/** Colours as a style writes them. */
const HEX_COLOUR = /^#[0-9a-f]{6}$/i;

/** Whether a value from outside is a colour written as `#rrggbb`, which alone is let into a style. */
export function isHexColour(value: unknown): value is `#${string}` {
  return typeof value === 'string' && HEX_COLOUR.test(value);
}

/** A colour of the game's tables, 24-bit RGB, as the page and a canvas write it: `#rrggbb`. */
export function cssColor(hex: number): string {
  return `#${hex.toString(16).padStart(6, '0')}`;
}
