/**
 * Decides which highways get a biome or a mountain pass, and splices it into the highway just laid. Every decision
 * draws from the source of its kind, so the plain road around an insert is the same with it and without.
 */
import { type Random, withRandom } from '@/base/seededGenerators';
import {
  type BiomeId,
  CHUNK_LENGTH,
  type Highway,
  leadsOffHighway,
  type Range,
  type Stretch,
  type TougePass,
} from '@/track/routeModel';
import { pushBiome } from './biomeBlock';
import { B3_BIOMES, BIOMES, SHOULDER_WIDTHS } from './biomeTable';
import { drawCount } from './draws';
import { b3Block } from './gradeProfile';
import { HIGHWAY_THEMES } from './highwayThemes';
import { firstTougeAt, TOUGE_TUNING, tougeBiome, tougeGap, tougePassName, tougeSetup } from './mountainPass';
import { isPlainZone, pushSegment } from './plainZones';
import type { RouteGenerator } from './RouteGenerator';

/** For each highway that may have one. */
const CHANCE = { biome: 0.5, snow: 0.11, special: 0.22 } as const;
const CLOSING_CHUNKS: Range = [6, 9];
const SNOW = { clearOfRainM: 400, shortestRainM: 300 } as const;
const PASS = { blockIntoPieceM: 72, drizzleLeadM: 300, noRoadblockBeforeM: 900, noRoadblockAfterM: 1500 } as const;

/** By theme, in the order of the theme table: the first row whose limit lies above the draw wins. */
const SPECIAL_STRETCHES: readonly (readonly (readonly [below: number, biome: BiomeId])[])[] = [
  [
    [0.4, 'descida'],
    [0.7, 'tunel'],
    [1, 'ponte'],
  ],
  [
    [0.7, 'ponte'],
    [1, 'tunel'],
  ],
  [
    [0.5, 'ponte'],
    [1, 'tunel'],
  ],
  [
    [0.65, 'descida'],
    [1, 'tunel'],
  ],
];

export function insertBiome(route: RouteGenerator, highway: Highway): void {
  const { sources } = route;
  const planned = highway.index === 0 ? route.plan?.bioma : undefined;
  const snow = route.neve && highway.index > 0 && !route.lastBiome && sources.snow() < CHANCE.snow;
  if (!planned && !snow && !route.biomes && !route.b3) return;
  const shown = highway.index === 0 && route.showFirst !== 'touge' ? route.showFirst : undefined;
  const forced = planned ?? shown;
  const id = forced ?? (snow ? 'neve' : chooseBiome(route, highway));
  // After a planned biome the next highway may have one too, but not after snow.
  route.lastBiome = id !== undefined && (!planned || planned === 'neve');
  const slots = insertionSlots(route, highway);
  if (!id || slots.length === 0) return;

  const isSpecial = B3_BIOMES.includes(id);
  const source = isSpecial ? sources.special : sources.biome;
  const slot = forced ? slots[0] : pickWith(source, slots);
  const { start } = route.segments[slot];
  const end = spliceBlock(route, slot, highway, source, () => pushBiome(route, BIOMES[id], highway));

  if (id === 'neve') snowBlock(route, start, end);
  if (isSpecial) b3Block(route, id, start, end);
  if (id === 'serra' && route.touge && sources.pass() < TOUGE_TUNING.rainChance) addDrizzle(route, [start, end]);
}

export function insertTouge(route: RouteGenerator, highway: Highway): void {
  const source = route.sources.pass;
  if (route.tougeNext < 0) route.tougeNext = firstPassFrom(route);
  const slot = insertionSlots(route, highway).find((index) => route.segments[index].start >= route.tougeNext);
  if (slot === undefined) return;

  const name = withRandom(source, tougePassName);
  spliceBlock(route, slot, highway, source, () => pushBiome(route, tougeBiome(name), highway, route.touges.length));
  const layout = passLayout(route, route.touges.length);
  const pass: TougePass = { name, ...layout, ...withRandom(source, () => tougeSetup(layout)) };
  route.touges.push(pass);

  if (pass.rain) addDrizzle(route, [pass.a - PASS.drizzleLeadM, pass.end]);
  const apart = route.blitzes.filter(
    (d) => d <= pass.a - PASS.noRoadblockBeforeM || d >= pass.end + PASS.noRoadblockAfterM,
  );
  route.blitzes.splice(0, route.blitzes.length, ...apart);
  route.tougeNext = pass.a + tougeGap(source, route.tougeRule);
}

function firstPassFrom({ plan, showFirst, sources, tougeRule }: RouteGenerator): number {
  if (plan?.touge) return TOUGE_TUNING.plannedMin;
  return showFirst === 'touge' ? 0 : firstTougeAt(sources.pass, tougeRule);
}

function chooseBiome(
  { biomes, b3, lastBiome, sources }: RouteGenerator,
  { index, theme }: Highway,
): BiomeId | undefined {
  if (lastBiome) return undefined;
  const candidates = theme.features.filter((feature): feature is BiomeId => !isPlainZone(feature));
  if (biomes && candidates.length > 0 && sources.biome() < CHANCE.biome) return pickWith(sources.biome, candidates);
  if (!b3 || index === 0 || sources.special() >= CHANCE.special) return undefined;
  return specialStretchFor(HIGHWAY_THEMES.indexOf(theme), sources.special());
}

function specialStretchFor(themeIndex: number, draw: number): BiomeId | undefined {
  return (SPECIAL_STRETCHES[themeIndex] ?? SPECIAL_STRETCHES[0]).find(([below]) => draw < below)?.[1];
}

function pickWith<T>(source: Random, list: readonly T[]): T {
  return list[Math.floor(source() * list.length)];
}

/** The indices of the segments of a highway that an insert may go in front of: those that follow open road. */
function insertionSlots({ segments }: RouteGenerator, highway: Highway): number[] {
  const slots: number[] = [];
  for (let index = segments.length - 1; segments[index].start > highway.start; index--) {
    if (segments[index - 1].type === 'open' && !leadsOffHighway(segments[index])) slots.unshift(index);
  }
  return slots;
}

/** Builds a block in front of a segment, closes it with plain road and moves the rest back. Answers the block's end. */
function spliceBlock(
  route: RouteGenerator,
  index: number,
  highway: Highway,
  source: Random,
  build: () => void,
): number {
  const tail = route.segments.splice(index);
  const at = tail[0].start;
  const oldCursor = route.cursor;
  // The block adds marks and islands of its own, which are already where they belong.
  const squeezes = route.squeezes.filter(({ d }) => d >= at);
  const islands = route.ilhas.filter(({ a }) => a >= at);

  route.cursor = at;
  const end = withRandom(source, () => {
    build();
    const closing = pushSegment(route, 'open', drawCount(CLOSING_CHUNKS), highway);
    closing.shoulder = SHOULDER_WIDTHS.std;
    closing.curve = 0;
    closing.biomeGap = true;
    return closing.start;
  });

  const shift = route.cursor - at;
  for (const segment of tail) {
    segment.start += shift;
    segment.end += shift;
    route.segments.push(segment);
  }
  for (const mark of squeezes) mark.d += shift;
  for (const island of islands) {
    island.a += shift;
    island.b += shift;
  }
  shiftFeatures(route, at, shift);
  highway.end += shift;
  route.cursor = oldCursor + shift;
  route.cache = 0;
  return end;
}

function shiftFeatures(route: RouteGenerator, from: number, shift: number): void {
  const shiftEach = (distances: number[]) => {
    for (let i = 0; i < distances.length; i++) if (distances[i] >= from) distances[i] += shift;
  };
  [route.blitzes, route.overpasses, ...route.rains, ...route.drizzles].forEach(shiftEach);
  route.neves.filter(([start]) => start >= from).forEach(shiftEach);
  for (const profile of route.b3Blocks.filter(({ a }) => a >= from)) {
    profile.a += shift;
    profile.b += shift;
    shiftEach(profile.t);
  }
}

/** Files a snow stretch and cuts the rain away around it. */
function snowBlock({ neves, rains }: RouteGenerator, start: number, end: number): void {
  neves.push([start, end]);
  const dryFrom = start - SNOW.clearOfRainM;
  const dryTo = end + SNOW.clearOfRainM;
  const left = rains.flatMap(([from, to]): Stretch[] => {
    if (to <= dryFrom || from >= dryTo) return [[from, to]];
    const remains: Stretch[] = [
      [from, dryFrom],
      [dryTo, to],
    ];
    return remains.filter(([a, b]) => b - a >= SNOW.shortestRainM);
  });
  rains.splice(0, rains.length, ...left.sort(byStart));
}

function addDrizzle({ drizzles }: RouteGenerator, stretch: Stretch): void {
  drizzles.push(stretch);
  drizzles.sort(byStart);
}

function byStart(a: Stretch, b: Stretch): number {
  return a[0] - b[0];
}

/** A pass opens with its funnel, and closes with its exit and the piece that holds the roadblock. */
function passLayout(route: RouteGenerator, index: number) {
  const pieces = route.segments.filter(({ tg }) => tg === index);
  const [funnel] = pieces;
  const [exit, roadblock] = pieces.slice(-2);
  return {
    index,
    a: funnel.start,
    end: roadblock.end,
    narrowFrom: funnel.end - CHUNK_LENGTH,
    narrowTo: exit.start,
    open: exit.end,
    block: roadblock.start + PASS.blockIntoPieceM,
  };
}
