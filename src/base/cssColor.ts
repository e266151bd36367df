/** A colour of the game's tables, 24-bit RGB, as the page and a canvas write it: `#rrggbb`. */
export function cssColor(hex: number): string {
  return `#${hex.toString(16).padStart(6, '0')}`;
}
