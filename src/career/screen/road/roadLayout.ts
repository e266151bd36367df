/** Where everything lies on the drawn road, which climbs from the first fase at its foot to the last one. */
import { clamp } from '@/base/maths';
import { type CareerRegion, regionOf } from '../../rules/mapRegions';
import type { CarreiraCapitulo } from '../../rules/phaseRecord';
import type { RoadChapter, RoadNode } from './roadNodes';

const STEP = { perView: 3.4, least: 76, most: 104 } as const;
const MARGIN = { bottom: 150, top: 120 } as const;
/**
 * The height has to stay the sum of toFirst and afterLast, here 60 + 90 = 150, because layoutRoad
 * adds the one to the total and takes the other two off while it climbs.
 */
const CHAPTER = { height: 150, headingBelow: 40, toFirst: 60, afterLast: 90 } as const;
const FUTURE = { height: 170, blockAbove: 140 } as const;
const SWING = { rate: 0.95, phase: 0.4, share: 0.26, mostPx: 150 } as const;
const LEAST_WIDTH = 280;
const BAND_REACH = { node: 0.5, heading: 0.6 } as const;
/** The road begins so many steps below the first fase. */
const LEAD_IN = 0.7;

export interface PlacedNode {
  readonly node: RoadNode;
  readonly x: number;
  readonly y: number;
}

export interface RoadLayout {
  readonly width: number;
  readonly height: number;
  readonly step: number;
  readonly nodes: readonly PlacedNode[];
  readonly headings: readonly { readonly capitulo: CarreiraCapitulo; readonly y: number; readonly isFuture: boolean }[];
  readonly bands: readonly { readonly region: CareerRegion; readonly top: number; readonly bottom: number }[];
}

export function layoutRoad(chapters: readonly RoadChapter[], viewWidth: number, viewHeight: number): RoadLayout {
  const width = Math.max(LEAST_WIDTH, viewWidth);
  // A view 300 px high gives 300 / 3.4 = 88.2, so a step of 88. Below about 258 px the step stays
  // at 76, and above about 354 px at 104.
  const step = Math.round(clamp(viewHeight / STEP.perView, STEP.least, STEP.most));
  const open = chapters.filter(({ nodes }) => nodes.length > 0);
  const fases = open.reduce((sum, { nodes }) => sum + nodes.length, 0);
  const future = (chapters.length - open.length) * FUTURE.height;
  // Adds up exactly what the loop below subtracts from y, so that after the last chapter y has
  // come to MARGIN.top.
  const height = MARGIN.bottom + fases * step + open.length * CHAPTER.height + future + MARGIN.top;

  const swing = Math.min(SWING.share * width, SWING.mostPx);
  const placed: PlacedNode[] = [];
  const headings: RoadLayout['headings'][number][] = [];
  const bands: RoadLayout['bands'][number][] = [];
  let y = height - MARGIN.bottom;
  for (const { capitulo, nodes } of chapters) {
    const isFuture = nodes.length === 0;
    // Here y is still the foot of the chapter's block. An open chapter has its heading below that,
    // under its first fase; an announced one has it inside its own empty block.
    headings.push({ capitulo, isFuture, y: isFuture ? y - FUTURE.blockAbove : y + CHAPTER.headingBelow });
    if (isFuture) {
      y -= FUTURE.height;
      continue;
    }
    y -= CHAPTER.toFirst;
    const first = placed.length;
    const chapterBottom = y + BAND_REACH.heading * step;
    for (const node of nodes) {
      // The index counts through the whole career, so the swing runs on from one chapter into the
      // next. A width of 400 swings 104 px to each side; from about 577 px on it stays at 150.
      const x = width / 2 + Math.sin(SWING.rate * node.index + SWING.phase) * swing;
      placed.push({ node, x, y });
      y -= step;
    }
    bands.push(...bandsOf(placed.slice(first), step, chapterBottom));
    y -= CHAPTER.afterLast;
  }
  return { width, height, step, nodes: placed, headings, bands };
}

/** One for each run of fases in the same region. */
function bandsOf(nodes: readonly PlacedNode[], step: number, chapterBottom: number): RoadLayout['bands'][number][] {
  const bands: { region: CareerRegion; top: number; bottom: number }[] = [];
  for (const { node, y } of nodes) {
    const region = regionOf(node.fase);
    const last = bands.at(-1);
    const top = y - BAND_REACH.node * step;
    // The nodes come from the foot upwards, so a longer run only moves its top. A new band starts
    // where the last one ended: with a step of 80 and fases at 500 and 420, both edges lie at 460.
    if (last?.region.id === region.id) last.top = top;
    else bands.push({ region, top, bottom: last ? y + BAND_REACH.node * step : chapterBottom });
  }
  return bands;
}

/** A smooth line through the first `count` fases. */
export function roadPath({ nodes, step }: RoadLayout, count = nodes.length): string {
  if (count < 2) return '';
  const text = (x: number, y: number) => `${x.toFixed(1)} ${y.toFixed(1)}`;
  // Past either end the outermost fase stands in for the missing neighbour.
  const at = (i: number) => nodes[clamp(i, 0, nodes.length - 1)];
  // The slice starts at the second fase, so i is the index of the fase that the curve leaves. Each
  // control point lies a sixth of the way between the neighbours on both sides, which makes the
  // curves meet without a corner. The neighbours come from all nodes, not just the first `count`,
  // so a shorter path lies exactly on the full one.
  const curves = nodes.slice(1, count).map((to, i) => {
    const [before, from, after] = [at(i - 1), at(i), at(i + 2)];
    const leaving = text(from.x + (to.x - before.x) / 6, from.y + (to.y - before.y) / 6);
    const arriving = text(to.x - (after.x - from.x) / 6, to.y - (after.y - from.y) / 6);
    return `C${leaving} ${arriving} ${text(to.x, to.y)}`;
  });
  const [first] = nodes;
  return `M${text(first.x, first.y + LEAD_IN * step)}L${text(first.x, first.y)}${curves.join('')}`;
}
