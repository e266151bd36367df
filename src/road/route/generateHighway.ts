/**
 * Lays one highway at the end of a route: its zones, weather, roadblock, overpasses, inserts and signs.
 * The order of the random draws here is a contract between players: a draw added, dropped or moved changes every
 * seeded road.
 */
import { randPick, randRange, shuffle } from '@/base/maths';
import type { CircuitDef } from '@/track/circuits';
import { CHUNK_LENGTH, type Highway, type PlainZone, type RouteSegment, SIDES, type Side } from '@/track/routeModel';
import { insertBiome, insertTouge } from './biomeInserts';
import { chance, drawCount } from './draws';
import { INTERCHANGE_PREFIX, TUNNEL_NAMES } from './highwayThemes';
import { isSqueeze } from './lanePlan';
import { isPlainZone, pushSegment, ZONES } from './plainZones';
import type { RouteGenerator } from './RouteGenerator';
import { layGentleStretches } from './tutorialHighway';

const HIGHWAY = {
  firstLengthM: 4800,
  lengthM: [5400, 7000],
  /** Open road is added until the highway is this close to its length. */
  closingM: 900,
  firstOpeningChunks: 10,
  openingChunks: 7,
  approachChunks: 10,
} as const;

const CIRCUIT_ROAD = { hillPeriod: 700, shoulder: 3.2 } as const;
const RAIN = { chance: 0.45, startM: [600, 1500], lengthM: [1600, 3200] } as const;
const ROADBLOCK = { firstAfterM: 2500, afterM: 800, minZoneM: 384, share: [0.45, 0.7] } as const;
const OVERPASS = { firstM: 144, clearOfEndM: 96, gapChunks: [9, 15] } as const;
/** Losing a narrower shoulder than this earns no warning. */
const SQUEEZE_MIN_SHOULDER_M = 2.5;
const CURVE_SIGNS = { minCurve: 1 / 420, atM: [40, 190], clearOfEndM: 40 } as const;

const ROADBLOCK_ZONES = new Set(['open', 'city', 'beach']);
const OVERPASS_ZONES = new Set(['open', 'city', 'interchange']);
const CURVE_SIGN_ZONES = new Set(['open', 'beach', 'interchange', 'autobahn']);
const LAP_SUFFIXES = ['', ' II', ' III', ' IV', ' V'];

export function generateHighway(route: RouteGenerator): void {
  if (route.circuit) {
    layLap(route, route.circuit);
    return;
  }
  const index = route.highways.length;
  // `end` stays 0 until `closeHighway` sets it.
  const highway = { index, theme: route.themeAt(index), name: highwayName(route, index), start: route.cursor, end: 0 };
  route.highways.push(highway);

  if (route.tutorial && index === 0) {
    layGentleStretches(route, highway);
    closeHighway(route, highway);
    return;
  }
  if (index > 0) placeRain(route, highway);
  const zones = layZones(route, highway);
  placeRoadblock(route, highway, zones);
  placeOverpasses(route, highway);
  insertBiome(route, highway);
  if (route.touge) insertTouge(route, highway);
  // These come after the inserts, because `markSqueezes` merges in the squeezes that a biome
  // brought and both passes read the segments as the inserts left them. Neither makes a draw.
  if (route.biomes) {
    markSqueezes(route, highway);
    placeCurveSigns(route, highway);
  }
}

/** All laps are one highway, which grows with them. */
function layLap(route: RouteGenerator, { name, segs }: CircuitDef): void {
  // The first lap makes the highway; later laps find it in the list and only move its `end`, while
  // the cursor runs on, so distances do not start over.
  const [highway = { index: 0, theme: route.themeAt(0), name, start: 0, end: 0 }] = route.highways;
  route.highways[0] = highway;
  for (const { len, k } of segs) {
    const start = route.cursor;
    route.cursor += len;
    route.segments.push({
      type: 'open',
      start,
      end: route.cursor,
      curve: k,
      hill: 0,
      label: name,
      highway: 0,
      ...CIRCUIT_ROAD,
    });
  }
  highway.end = route.cursor;
}

function highwayName(route: RouteGenerator, index: number): string {
  return route.themeAt(index).name + LAP_SUFFIXES[Math.min(route.lapOf(index), LAP_SUFFIXES.length - 1)];
}

/** Of the highway just laid. A road may have thousands before it. */
function segmentsOf({ segments }: RouteGenerator, { index }: Highway): RouteSegment[] {
  // Without an earlier highway `findLastIndex` answers -1 and the slice starts at 0. The segments
  // must lie in highway order. The result is a copy of the list, so a segment added later is not
  // in it.
  return segments.slice(segments.findLastIndex(({ highway }) => highway < index) + 1);
}

function placeRain(route: RouteGenerator, highway: Highway): void {
  if (!chance(RAIN.chance)) return;
  // Rain begins 600 to 1500 m in and is over by 4700 m at the latest. A dry highway makes one draw
  // here, a wet one three.
  const start = highway.start + randRange(...RAIN.startM);
  route.rains.push([start, start + randRange(...RAIN.lengthM)]);
}

/** Lays the whole highway; answers the zones between its opening stretch and the approach to its interchange. */
function layZones(route: RouteGenerator, highway: Highway): RouteSegment[] {
  const isFirst = highway.index === 0;
  // The first highway has a fixed length and skips this draw.
  const length = isFirst ? HIGHWAY.firstLengthM : randRange(...HIGHWAY.lengthM);
  const zones: RouteSegment[] = [];
  const pushZone = (type: PlainZone, label?: string) =>
    zones.push(pushSegment(route, type, drawCount(ZONES[type].chunks), highway, label));

  pushSegment(route, 'open', isFirst ? HIGHWAY.firstOpeningChunks : HIGHWAY.openingChunks, highway);
  const zoneTypes = highway.theme.features.filter(isPlainZone);
  // A stretch with endless nitro would upset the times of a planned race.
  for (const type of shuffle(route.plan ? zoneTypes.filter((zone) => zone !== 'autobahn') : zoneTypes)) {
    // The tunnel's name is drawn before its length, since the argument is evaluated before the
    // call.
    pushZone(type, type === 'tunnel' ? `Túnel ${randPick(TUNNEL_NAMES)}` : '');
    pushZone('open');
  }
  // A drawn length of 6000 m is filled to at least 5100 m; the last stretch may run past that, and
  // nothing is added when the zones already reach it. The approach and the interchange come on
  // top.
  while (route.cursor - highway.start < length - HIGHWAY.closingM) pushZone('open');
  closeHighway(route, highway);
  return zones;
}

function closeHighway(route: RouteGenerator, highway: Highway): void {
  const nextName = highwayName(route, highway.index + 1);
  pushSegment(route, 'open', HIGHWAY.approachChunks, highway, `Retorno para ${nextName}`);
  // Takes the shortest interchange, without a draw.
  pushSegment(route, 'interchange', ZONES.interchange.chunks[0], highway, INTERCHANGE_PREFIX + nextName);
  highway.end = route.cursor;
}

function placeRoadblock(route: RouteGenerator, highway: Highway, zones: RouteSegment[]): void {
  // On the first highway the 2500 m count from the start of the route.
  const earliest = highway.index === 0 ? ROADBLOCK.firstAfterM : highway.start + ROADBLOCK.afterM;
  const candidates = zones.filter(
    ({ type, start, end }) => ROADBLOCK_ZONES.has(type) && start > earliest && end - start >= ROADBLOCK.minZoneM,
  );
  // Without a candidate there is no roadblock, and the two draws below are not made either.
  if (candidates.length === 0) return;
  const { start, end } = randPick(candidates);
  const d = start + (end - start) * randRange(...ROADBLOCK.share);
  // Moves the roadblock to the middle of a chunk: 10.4 chunks becomes 10.5, and 10.6 becomes 11.5.
  route.blitzes.push((Math.round(d / CHUNK_LENGTH) + 0.5) * CHUNK_LENGTH);
}

function placeOverpasses(route: RouteGenerator, highway: Highway): void {
  for (const { type, start, end } of segmentsOf(route, highway)) {
    if (!OVERPASS_ZONES.has(type)) continue;
    // A zone of 240 m or less gets no overpass: 144 m lie before the first and 96 m are kept clear
    // at the end.
    let d = start + OVERPASS.firstM;
    while (d < end - OVERPASS.clearOfEndM) {
      route.overpasses.push(d + CHUNK_LENGTH / 2);
      // Drawn after each overpass, the last one included, so a zone's length affects how many
      // draws it makes.
      d += drawCount(OVERPASS.gapChunks) * CHUNK_LENGTH;
    }
  }
}

function markSqueezes(route: RouteGenerator, highway: Highway): void {
  const segments = segmentsOf(route, highway);
  // Its biome has brought some, and those before it are in order.
  const marks = route.squeezes.splice(route.squeezes.findLastIndex(({ d }) => d < highway.start) + 1);
  // Starts at the second segment, so the seam with the previous highway is not compared.
  for (let i = 1; i < segments.length; i++) {
    const wide = segments[i - 1];
    const narrow = segments[i];
    if (wide.prof || narrow.prof || wide.shoulder < SQUEEZE_MIN_SHOULDER_M) continue;
    if (!isSqueeze(wide.shoulder, narrow.shoulder)) continue;
    for (const side of SIDES) marks.push({ d: wide.end - CHUNK_LENGTH, side, old: true });
  }
  // The biome's marks were taken out above and go back sorted with the new ones, which keeps the
  // list in order of distance for the next highway's search.
  route.squeezes.push(...marks.sort((a, b) => a.d - b.d));
}

function placeCurveSigns(route: RouteGenerator, highway: Highway): void {
  for (const { type, prof, biomeGap, curve, start, end } of segmentsOf(route, highway)) {
    if (!CURVE_SIGN_ZONES.has(type) || prof || biomeGap || Math.abs(curve) < CURVE_SIGNS.minCurve) continue;
    // A positive curve turns to side 1, and the sign stands on the other, outer side.
    const [turn, outside]: Side[] = curve > 0 ? [1, -1] : [-1, 1];
    for (const offset of CURVE_SIGNS.atM) {
      const d = start + offset;
      // Signs stand 40 and 190 m into the bend, so it needs more than 80 m for the first and more
      // than 230 m for both.
      if (d < end - CURVE_SIGNS.clearOfEndM) route.curveSigns.push({ d, side: outside, turn });
    }
  }
}
