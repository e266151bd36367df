/** Colour-vision correction: the differences that a player cannot see are moved into channels that they can. */
import type { A11ySettings } from '@/shell/settings/preferences';

export type CvdKind = Exclude<A11ySettings['cvd'], 'off'>;

/** What is seen of a colour, row by row (Machado, Oliveira and Fernandes, 2009, at full severity). */
// biome-ignore format: matrices stand in rows
const SIMULATION = {
  protan: [0.152286, 1.052583, -0.204868,   0.114503, 0.786281, 0.099216,   -0.003882, -0.048116, 1.051998],
  deutan: [0.367322, 0.860646, -0.227968,   0.280085, 0.672501, 0.047413,   -0.01182, 0.04294, 0.968881],
  tritan: [1.255528, -0.076749, -0.178779,   -0.078411, 0.930809, 0.147602,   0.004733, 0.691367, 0.3039],
} as const;

const RED_TO_GREEN_AND_BLUE = [0, 0, 0, 0.7, 1, 0, 0.7, 0, 1] as const;
const BLUE_TO_RED_AND_GREEN = [1, 0, 0.7, 0, 1, 0.7, 0, 0, 0] as const;
const IDENTITY = [1, 0, 0, 0, 1, 0, 0, 0, 1] as const;

const FILTER_ID = 'a11y-cvd';
const SVG = 'http://www.w3.org/2000/svg';

/** identity + strength × shift × (identity − simulation), row by row. */
export function correctionMatrix(kind: CvdKind, strength: number): number[] {
  const shift = kind === 'tritan' ? BLUE_TO_RED_AND_GREEN : RED_TO_GREEN_AND_BLUE;
  const lost = IDENTITY.map((one, cell) => one - SIMULATION[kind][cell]);
  return IDENTITY.map((one, cell) => {
    const column = cell % 3;
    const rowStart = cell - column;
    let moved = 0;
    for (let k = 0; k < 3; k++) moved += shift[rowStart + k] * lost[k * 3 + column];
    return one + strength * moved;
  });
}

/** Puts the matrix into the page's filter, which style sheets use as `url(#a11y-cvd)`. */
export function setColourFilter(matrix: readonly number[]): void {
  const colourRows = [0, 3, 6].flatMap((start) => [...matrix.slice(start, start + 3), 0, 0]);
  const element = document.getElementById(FILTER_ID)?.firstElementChild ?? addFilter();
  element.setAttribute('values', [...colourRows, 0, 0, 0, 1, 0].join(' '));
}

function addFilter(): Element {
  const svg = document.createElementNS(SVG, 'svg');
  svg.setAttribute('aria-hidden', 'true');
  // Not `display: none`: some browsers drop the filters of an element that is not rendered.
  svg.setAttribute('style', 'position:absolute;width:0;height:0;overflow:hidden');
  const filter = svg.appendChild(document.createElementNS(SVG, 'filter'));
  filter.id = FILTER_ID;
  filter.setAttribute('color-interpolation-filters', 'sRGB');
  document.body.append(svg);
  return filter.appendChild(document.createElementNS(SVG, 'feColorMatrix'));
}
