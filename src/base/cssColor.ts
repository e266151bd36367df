/** Colours of the game's tables, 24-bit RGB: how a style writes them, how bright they look, and lighter and darker ones. */
import { clamp } from './maths';

const HEX_COLOUR = /^#[0-9a-f]{6}$/i;

/** Whether a value from outside is a colour written as `#rrggbb`, which alone is let into a style. */
export function isHexColour(value: unknown): value is `#${string}` {
  return typeof value === 'string' && HEX_COLOUR.test(value);
}

/** As the page and a canvas write it: `#rrggbb`. */
export function cssColor(hex: number): string {
  return `#${hex.toString(16).padStart(6, '0')}`;
}

/** The colour with each channel multiplied by `k`. */
export function scaleColour(colour: number, k: number): number {
  const channel = (shift: number) => clamp(Math.round(((colour >> shift) & 0xff) * k), 0, 0xff) << shift;
  return channel(16) | channel(8) | channel(0);
}

/** How bright a colour looks to the eye, on the scale of its channels. */
export function luminance({ r, g, b }: Readonly<Record<'r' | 'g' | 'b', number>>): number {
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}
