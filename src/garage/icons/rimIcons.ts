/** Small drawings of the rims and their sizes, in the colour of the text around them. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import { icon3dImg, registerIconFallback } from './icon3d';
import './icons.lazy.css';

/**
 * The index is the size step. The largest, with half of its ring's width of 1.8, reaches 20.1 and
 * so stays inside the face of 22.2 that rimSizeSvg draws.
 */
const RIM_RADII = [11.5, 13.5, 15.5, 17.5, 19.2] as const;

/** Angle 0 points up, and angles grow clockwise. */
function polarPoint(radius: number, angle: number): [x: string, y: string] {
  // The cosine is negated because y grows downwards in an SVG: radius 10 at angle 0 gives 0.00 and
  // -10.00, the point straight up.
  return [(radius * Math.sin(angle)).toFixed(2), (-radius * Math.cos(angle)).toFixed(2)];
}

const at = (radius: number, angle: number): string => polarPoint(radius, angle).join(' ');

/**
 * Spreads the copies evenly over a full turn, in radians. Five copies are 72 degrees apart, and
 * `first` turns the whole set.
 */
function repeatAround(count: number, draw: (angle: number) => HtmlValue, first = 0): HtmlValue {
  return Array.from({ length: count }, (_, index) => draw(first + (index * 2 * Math.PI) / count));
}

const stroke = (path: string, width: number) => html`<path d="${path}" stroke-width="${width}"/>`;
const ring = (r: number, width: number, opacity = 1) =>
  html`<circle r="${r}" stroke-width="${width}" opacity="${opacity}"/>`;
const disc = (r: number, opacity = 1) => html`<circle class="solid" r="${r}" opacity="${opacity}"/>`;

/** `turns` has one entry for each spoke of a bundle: how far its inner and its outer end are turned. */
function spokes(count: number, inner: number, outer: number, width: number, turns = [[0, 0]]): HtmlValue {
  return repeatAround(count, (a) =>
    turns.map(([from, to]) => stroke(`M${at(inner, a + from)}L${at(outer, a + to)}`, width)),
  );
}

/**
 * Two spokes that mirror each other. `pair(0, 0.28)` starts both at one point of the hub and
 * spreads their outer ends to 0.28 on either side, which makes a V.
 */
const pair = (from: number, to: number) => [
  [-from, -to],
  [from, to],
];

/**
 * Spokes as solid faces that start at radius 4. The spreads are half widths in radians: five
 * wedges with 0.55 at the hub take up 5.5 of the 6.28 of a turn, so gaps remain between them.
 */
function wedges(count: number, hubSpread: number, outer: number, tipSpread: number, first = 0): HtmlValue {
  // The corners follow the edge, from hub to tip and back to the hub. In another order the sides
  // would cross.
  const corners = (a: number) => [
    at(4, a - hubSpread),
    at(outer, a - tipSpread),
    at(outer, a + tipSpread),
    at(4, a + hubSpread),
  ];
  return repeatAround(count, (a) => html`<path class="solid" d="M${corners(a).join('L')}Z"/>`, first);
}

/**
 * The eight holes of `steelie` start at an eighth of pi, half the distance between two of them, so
 * that none stands straight up.
 */
function holes(count: number, radius: number, size: number, first = 0): HtmlValue {
  const hole = ([x, y]: string[]) => html`<circle class="dark" cx="${x}" cy="${y}" r="${size}"/>`;
  return repeatAround(count, (a) => hole(polarPoint(radius, a)), first);
}

// biome-ignore format: a table
const RIM_DESIGNS = new Map<string, () => HtmlValue>([
  ['multi',   () => spokes(12, 4, 15, 1.6)],
  ['twin',    () => spokes(5, 4, 15, 1.8, pair(0, 0.28))],
  ['yspoke',  () => [spokes(10, 4, 10, 1.6), spokes(10, 10, 15.5, 1.2, pair(0, 0.16))]],
  ['rally',   () => [spokes(5, 4, 15, 5), ring(16, 1, 0.6)]],
  ['mesh',    () => spokes(14, 7, 15.5, 1.1, [[0, 0.9]])],
  ['turbine', () => [disc(15.5, 0.25), spokes(16, 8, 14.5, 1.3, [[0, 0.35]])]],
  ['hubcap',  () => [disc(15.5, 0.22), ring(13, 2), disc(6)]],
  ['star5',   () => [ring(17.3, 4.5, 0.9), wedges(5, 0.55, 13, 0.13)]],
  ['split10', () => spokes(5, 4.5, 15.5, 1.5, pair(0.1, 0.2))],
  ['mesh3',   () => [ring(17, 3.2, 0.9), spokes(10, 4, 13.5, 1.1, pair(0, 0.3)), holes(16, 17, 0.8)]],
  ['blade',   () => repeatAround(7, (a) => stroke(`M${at(4, a)}Q${at(11, a + 0.15)} ${at(15.5, a + 0.7)}`, 2.6))],
  ['steelie', () => [disc(15.5, 0.35), ring(7.5, 1.6), holes(8, 11, 2, Math.PI / 8)]],
  ['deep3',   () => [ring(17, 5.5, 0.95), wedges(3, 0.6, 12.5, 0.2, Math.PI / 6)]],
]);

const STOCK_MARK = html`<circle r="11" stroke-width="1.4" stroke-dasharray="2.5"/><text y="3.2">ORIG</text>`;

/**
 * The view box puts 0,0 in the middle of the wheel. The polar points, rings and discs all count on
 * that.
 */
function wheel(className: string, face: HtmlValue): Markup {
  return html`<svg class="${className}" viewBox="-24 -24 48 48" aria-hidden="true"><circle class="dark" r="23"/>${face}</svg>`;
}

function rimSvg(rim: string): Markup {
  const design = RIM_DESIGNS.get(rim)?.() ?? STOCK_MARK;
  // The hub disc is painted last, over the design. The stock mark goes without it, since it would
  // cover the text in the middle.
  return wheel('rim-ico', [html`<circle class="face" r="20"/>`, design, rim !== 'stock' && disc(3)]);
}

/**
 * The step must be an index of RIM_RADII. For step 0 the spokes end at 9.9, just short of the
 * ring's inner edge at 10.6.
 */
function rimSizeSvg(step: number): Markup {
  const radius = RIM_RADII[step];
  const rim = html`${ring(radius, 1.8)}<g opacity="0.75">${spokes(5, 3.5, radius - 1.6, 2.2)}</g>`;
  return wheel('rim-ico rimsize-ico', [html`<circle class="face" r="22.2"/>`, rim, disc(2.6)]);
}

registerIconFallback('rim', rimSvg);
// The step comes back as the string that rimSizeIcon passed on.
registerIconFallback('rimsize', (step) => rimSizeSvg(Number(step)));

export function rimIcon(rim: string): Markup {
  return icon3dImg(`rim-${rim}`, 'rim-ico', 'rim', rim) ?? rimSvg(rim);
}

export function rimSizeIcon(size: number): Markup {
  // Any size is brought to a step that exists: 2.5 becomes 3, 9 becomes 4 and -1 becomes 0.
  const step = clamp(Math.round(size), 0, RIM_RADII.length - 1);
  return icon3dImg(`rimsize-${step}`, 'rim-ico rimsize-ico', 'rimsize', String(step)) ?? rimSizeSvg(step);
}
