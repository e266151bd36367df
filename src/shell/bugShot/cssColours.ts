/** Reads the colours and gradients of computed styles, as far as a picture of the page needs them. */

export interface ColourStop {
  colour: string;
  /** Along the gradient's line, from 0 to 1. */
  at: number;
}

interface Gradient {
  /** Drawn as a gradient. All others are filled with the mean of their colours. */
  isPlainLinear: boolean;
  /** The first argument, when it is none of the colours. */
  direction: string;
  stops: string[];
}

const FAINTEST_ALPHA = 0.01;
const RGB = /^rgba?\(([^)]*)\)$/i;
const GRADIENT = /^(repeating-)?(linear|radial|conic)-gradient\((.*)\)$/is;
/** An angle, a side, a shape, a size or a place. */
const NO_COLOUR = /^(?:(?:to|from|at|in|circle|ellipse|closest|farthest)\b|[-+.\d])/i;
const STOP = /^((?:rgba?|hsla?|color|oklch|oklab|lch|lab)\([^)]*\)|#[\da-f]{3,8}|[a-z]+)\s*(.*)$/is;
const FULL_TURN = { deg: 360, grad: 400, rad: 2 * Math.PI, turn: 1 } as const;
const SIDES: Readonly<Record<string, number>> = { top: 0, right: 90, bottom: 180, left: 270 };
const DOWN = 180;

function rgbaOf(colour: string): number[] | null {
  const parts = colour
    .match(RGB)?.[1]
    .split(/[\s,/]+/)
    .filter(Boolean);
  if (!parts) return null;
  const [red, green, blue, alpha = '1'] = parts;
  const opacity = Number.parseFloat(alpha) / (alpha.endsWith('%') ? 100 : 1);
  return [...[red, green, blue].map(Number.parseFloat), opacity];
}

/** A colour in any notation other than rgb counts as visible. */
export function isVisibleColour(colour: string): boolean {
  if (colour === '' || colour === 'transparent' || colour === 'none') return false;
  return (rgbaOf(colour)?.[3] ?? 1) > FAINTEST_ALPHA;
}

/** Splits at the commas that stand outside all brackets. */
export function splitList(list: string): string[] {
  const parts = [''];
  let depth = 0;
  for (const character of list) {
    if (character === '(') depth++;
    else if (character === ')') depth--;
    if (character === ',' && depth === 0) parts.push('');
    else parts[parts.length - 1] += character;
  }
  return parts.map((part) => part.trim()).filter(Boolean);
}

/** Null for a background layer that is no gradient. */
export function readGradient(layer: string): Gradient | null {
  const [, repeating, kind, list] = layer.match(GRADIENT) ?? [];
  if (!kind) return null;
  const [first = '', ...rest] = splitList(list);
  const hasDirection = NO_COLOUR.test(first);
  return {
    isPlainLinear: !repeating && kind.toLowerCase() === 'linear',
    direction: hasDirection ? first : '',
    stops: hasDirection ? rest : [first, ...rest],
  };
}

/** In degrees, clockwise from straight up. Towards a corner it depends on the box's proportions. */
export function gradientAngle(direction: string, width: number, height: number): number {
  const [, size, unit] = direction.match(/^([-+.\de]+)(deg|grad|rad|turn)$/i) ?? [];
  if (unit) return (Number(size) * 360) / FULL_TURN[unit.toLowerCase() as keyof typeof FULL_TURN];
  const sides = direction.toLowerCase().split(/\s+/).slice(1);
  if (sides.length < 2) return SIDES[sides[0]] ?? DOWN;
  const slant = (Math.atan2(height, width) * 180) / Math.PI;
  if (sides.includes('top')) return sides.includes('right') ? slant : 360 - slant;
  return sides.includes('right') ? DOWN - slant : DOWN + slant;
}

/** @param length of the gradient's line, in pixels */
export function parseStops(list: readonly string[], length: number): ColourStop[] {
  const stops = list.flatMap((text): { colour: string; at: number | null }[] => {
    const [, colour, places = ''] = text.match(STOP) ?? [];
    if (!colour) return [];
    const given = places.split(/\s+/).flatMap((place) => placeOf(place, length) ?? []);
    return given.length > 0 ? given.map((at) => ({ colour, at })) : [{ colour, at: null }];
  });
  if (stops.length === 0) return [];
  stops[0].at ??= 0;
  stops[stops.length - 1].at ??= 1;
  return spreadStops(stops);
}

function placeOf(place: string, length: number): number | null {
  const value = Number.parseFloat(place);
  if (Number.isNaN(value)) return null;
  return place.endsWith('%') ? value / 100 : value / Math.max(1, length);
}

/** No stop lies before another that comes first; those without a place share the room between their neighbours. */
function spreadStops(stops: readonly { colour: string; at: number | null }[]): ColourStop[] {
  const placed: ColourStop[] = [];
  for (const [index, { colour, at }] of stops.entries()) {
    const before = placed.at(-1)?.at ?? Number.NEGATIVE_INFINITY;
    if (at !== null) {
      placed.push({ colour, at: Math.max(at, before) });
      continue;
    }
    const ahead = stops.findIndex((stop, later) => later > index && stop.at !== null);
    const end = Math.max(stops[ahead].at ?? 1, before);
    placed.push({ colour, at: before + (end - before) / (ahead - index + 1) });
  }
  return placed;
}

/** Each colour counts by how much of the line it takes. Empty when none of them can be reckoned with. */
export function averageColour(stops: readonly ColourStop[]): string {
  const known = stops.flatMap(({ colour, at }) => {
    const rgba = rgbaOf(colour);
    return rgba ? [{ rgba, at: Math.min(1, Math.max(0, at)) }] : [];
  });
  if (known.length === 0) return '';
  const sum = [0, 0, 0, 0];
  for (const [index, { rgba, at }] of known.entries()) {
    const from = index === 0 ? -at : known[index - 1].at;
    const to = index === known.length - 1 ? 2 - at : known[index + 1].at;
    for (const part of sum.keys()) sum[part] += (rgba[part] * (to - from)) / 2;
  }
  const [red, green, blue] = sum.map(Math.round);
  return `rgba(${red}, ${green}, ${blue}, ${Number(sum[3].toFixed(3))})`;
}
