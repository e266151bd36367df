/**
 * Says what a chunk holds and names it with a key. Chunks with one key share one baked template, so a key carries
 * exactly what changes the content, with measures rounded to keep the number of keys small.
 */
import { forkHash } from '@/base/hashes';
import type { ForkPlanner } from '@/road/forks/ForkPlanner';
import { forkChunkKey, forkChunkOf } from '@/road/forks/forkChunkRecord';
import type { AvenueSlot, PieceConfig } from '@/road/pieces/pieceContext';
import { CLEAR_OVERPASS, type EdgeTag, type RoadRecord } from '@/road/pieces/zones/zoneContext';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { biomas3Ready } from '@/road/stretches/biomeModels';
import { b3Model, HILLSIDE } from '@/road/stretches/stretchMolds';
import { ambienteSignature } from '@/scenery/ambiente';
import { DEFAULT_SLICE } from '@/scenery/chunk/ChunkBuilder';
import { type BiomeId, CHUNK_LENGTH, type RouteSegment, type SidePair } from '@/track/routeModel';
import { biomeSplitPlan, type ChunkPlace, type Recording, roadSplitPlan, type SplitPlan } from './splitPlans';

/** The sides (`CLEAR_SIDE`) that plain scenery leaves free in the chunk that starts at `d`. */
export type ClearSides = (d: number) => number;

/** All that the content of chunks depends on. The streamer is one. */
export interface ChunkSource {
  readonly route: RouteGenerator;
  readonly lowScenery: boolean;
  readonly forks?: ForkPlanner | null;
  readonly clearSides?: ClearSides | null;
}

export interface TemplateInfo {
  key: string;
  /** The segment at the middle of the chunk. */
  seg: RouteSegment;
  /** The chunk as one recording. */
  whole: Recording;
  /** Its two cached halves, which take the place of `whole`. */
  plan: SplitPlan | null;
}

/** The most that a straight slice may stray from the true curve, in metres. */
const SLICE_TOLERANCE = 0.05;
const SLICE_STEPS = [16, 8, 4] as const;
const BEND_SAMPLE_STEP_M = 8;
/** Open road is lit this far around an overpass or a change of zone. */
const LIT_MARGIN = CHUNK_LENGTH;
/** So is the way out of town, where every race begins. */
const LIT_FROM_START = 20 * CHUNK_LENGTH;
const HALF_CHUNK = CHUNK_LENGTH / 2;
const VARIANTS = 3;
const SNOW_STEP = 1 / 8;
const SNOW_WALL_STEP_M = 0.5;
const SPAN_STEP_M = 0.25;

export function templateInfo(source: ChunkSource, index: number): TemplateInfo {
  const { route, lowScenery } = source;
  const seg = route.segmentAt(index * CHUNK_LENGTH + HALF_CHUNK);
  const suffix = `|e${ambienteSignature()}${lowScenery ? '|l' : ''}`;
  const fork = source.forks && forkChunkOf(source.forks, index, lowScenery);
  // The median opens on straight road too, so a fork is always sliced finely.
  if (fork)
    return { key: forkChunkKey(fork), seg, whole: wholeOf({ fork }, { index, zs: DEFAULT_SLICE, suffix }), plan: null };
  const place = { index, zs: zStepAt(route, index * CHUNK_LENGTH), suffix };
  return isBiomeSegment(seg) ? biomeInfo(source, seg, place) : plainInfo(source, seg, place);
}

/** The longest slice that follows the bend of the chunk that starts at `d`; infinite where it needs none. */
export function zStepAt(route: RouteGenerator, d: number): number {
  let bend = 0;
  for (let at = d; at <= d + CHUNK_LENGTH; at += BEND_SAMPLE_STEP_M) {
    bend = Math.max(bend, Math.abs(route.curvatureAt(at)), Math.abs(route.hillAt(at)));
  }
  const longest = Math.sqrt((8 * SLICE_TOLERANCE) / bend);
  if (longest >= CHUNK_LENGTH) return Number.POSITIVE_INFINITY;
  return SLICE_STEPS.find((step) => longest >= step) ?? Math.min(...SLICE_STEPS);
}

function variantOf(index: number): { variant: number; even: boolean } {
  return { variant: forkHash(index) % VARIANTS, even: (index & 1) === 0 };
}

function wholeOf(content: Recording['content'], { index, zs }: ChunkPlace): Recording {
  const { variant, even } = variantOf(index);
  return { content, options: { zStep: zs, ambSalt: (variant + Number(even)) & 1 } };
}

function toStep(step: number, value: number): number {
  return Math.round(value / step) * step;
}

function plainInfo(source: ChunkSource, seg: RouteSegment, place: ChunkPlace): TemplateInfo {
  const { route, lowScenery, clearSides } = source;
  const d = place.index * CHUNK_LENGTH;
  const isCrossed =
    (seg.type === 'open' || seg.type === 'interchange') &&
    route.overpasses.some((at) => at >= d && at < d + CHUNK_LENGTH);
  const road: RoadRecord = {
    seg,
    ...variantOf(place.index),
    edgeTag: edgeTagOf(route, seg, d),
    tp: route.taperChunk(seg, d),
    clr: (clearSides?.(d) ?? 0) | (isCrossed ? CLEAR_OVERPASS : 0),
    sn: seg.type === 'open' ? toStep(SNOW_STEP, route.neveAt(d + HALF_CHUNK)) : 0,
    first: d > 0 && route.segmentAt(d - HALF_CHUNK).type !== seg.type,
  };
  const key = `${plainKey(road)}|z${place.zs}`;
  const plan = roadSplitPlan(road, key, place, lowScenery);
  return { key: plan?.key ?? key, seg, whole: wholeOf({ road }, place), plan };
}

function plainKey({ seg, variant, even, edgeTag, tp, clr, sn, first }: RoadRecord): string {
  const parts: (string | number)[] = [seg.type, seg.shoulder, variant, even ? 0 : 1, edgeTag];
  if (tp) parts.push(`tp${tp[0].toFixed(3)}>${tp[1].toFixed(3)}`);
  if (clr) parts.push(`c${clr}`);
  if (sn) parts.push(`sn${sn}`);
  if (first) parts.push('f');
  return parts.join('|');
}

function edgeTagOf(route: RouteGenerator, seg: RouteSegment, d: number): EdgeTag {
  if (seg.type === 'viaduct') return d <= seg.start ? 'in' : d + CHUNK_LENGTH >= seg.end ? 'out' : '';
  // A circuit has floodlights of its own.
  if (route.circuit || !isOpenRoad(seg)) return '';
  return d < LIT_FROM_START || litNear(route, d) ? 'L' : '';
}

function isOpenRoad({ type, biome }: RouteSegment): boolean {
  return !biome && (type === 'open' || type === 'autobahn');
}

/** Whether the chunk that starts at `d` is near an overpass, or near where open road begins or ends. */
function litNear(route: RouteGenerator, d: number): boolean {
  const from = d - LIT_MARGIN;
  const to = d + CHUNK_LENGTH + LIT_MARGIN;
  if (route.overpasses.some((at) => at >= from && at <= to)) return true;
  const last = route.indexAt(to);
  for (let index = route.indexAt(from - 1) + 1; index <= last; index++) {
    if (isOpenRoad(route.segments[index]) !== isOpenRoad(route.segments[index - 1])) return true;
  }
  return false;
}

type BiomeSegment = RouteSegment & { biome: BiomeId; prof: number[]; warn: number[] };

function isBiomeSegment(seg: RouteSegment): seg is BiomeSegment {
  return Boolean(seg.biome && seg.prof && seg.warn);
}

function biomeInfo(source: ChunkSource, seg: BiomeSegment, place: ChunkPlace): TemplateInfo {
  const piece = pieceConfigOf(source, seg, place.index);
  const keyOf = (variant: number | '-', even: boolean | '-') => `${biomeKey(piece, variant, even)}|z${place.zs}`;
  const plan = stretchPlan(source.route, piece, place) ?? biomeSplitPlan(piece, keyOf, place);
  return { key: plan?.key ?? keyOf(piece.variant, piece.even), seg, whole: wholeOf({ piece }, place), plan };
}

/** The halves of a chunk of a descent, a deep tunnel or a bridge. */
function stretchPlan(route: RouteGenerator, config: PieceConfig, place: ChunkPlace): SplitPlan | null {
  const d = place.index * CHUNK_LENGTH;
  const block = route.b3At(d + HALF_CHUNK);
  if (!block) return null;
  const hasHillside = (at: number) =>
    block.id === 'descida' && route.b3At(at) === block && route.segmentAt(at).piece !== 'viaduto';
  const ends =
    (hasHillside(d - HALF_CHUNK) ? 0 : HILLSIDE.begins) +
    (hasHillside(d + CHUNK_LENGTH + HALF_CHUNK) ? 0 : HILLSIDE.ends);
  const piece: PieceConfig = {
    ...config,
    span: [toStep(SPAN_STEP_M, Math.max(...block.h)), toStep(SPAN_STEP_M, Math.min(...block.h))],
    b3ends: ends && hasHillside(d + HALF_CHUNK) ? ends : undefined,
  };
  const suffix = (biomas3Ready() ? '|g' : '') + place.suffix;
  // A changing grade bends the road as a hill does: an unsliced chunk would bury its own paint.
  const zs = route.gradeAt(d) === route.gradeAt(d + CHUNK_LENGTH) ? place.zs : Math.min(place.zs, CHUNK_LENGTH);
  return b3Model(piece, { ...place, zs, suffix }, [route.altAt(d), route.altAt(d + CHUNK_LENGTH)], block);
}

function pieceConfigOf({ route, lowScenery }: ChunkSource, seg: BiomeSegment, index: number): PieceConfig {
  const d = index * CHUNK_LENGTH;
  const nth = Math.round((d - seg.start) / CHUNK_LENGTH);
  const pairAt = (list: number[], n: number): SidePair => [list[2 * n], list[2 * n + 1]];
  const config: PieceConfig = {
    biome: seg.biome,
    piece: seg.piece ?? '',
    role: seg.roles?.[nth] ?? '',
    sign: seg.sign ?? 1,
    sh0: pairAt(seg.prof, nth),
    sh1: pairAt(seg.prof, nth + 1),
    warn: pairAt(seg.warn, nth),
    ...variantOf(index),
    low: lowScenery,
    tunnel: seg.type === 'tunnel',
    first: route.segmentAt(d - HALF_CHUNK).biome !== seg.biome,
  };
  if (seg.biome === 'velmir') config.mark = citySlotPick(route, seg, nth);
  if (seg.biome === 'neve') {
    const end = d + CHUNK_LENGTH;
    const wallAt = (at: number, side: number) => toStep(SNOW_WALL_STEP_M, route.snowWallAt(at, side));
    config.snow = [toStep(SNOW_STEP, route.neveAt(d)), toStep(SNOW_STEP, route.neveAt(end))];
    config.wall = [wallAt(d, -1), wallAt(end, -1), wallAt(d, 1), wallAt(end, 1)];
  }
  return config;
}

function biomeKey(config: PieceConfig, variant: number | '-', even: boolean | '-'): string {
  const { biome, piece, role, sign, sh0, sh1, warn, snow, wall, first, mark } = config;
  const parts = ['b', biome, piece, role, sign, sh0, sh1, warn, variant, even];
  if (snow) parts.push(`s${snow}`, `w${wall}`);
  if (first) parts.push('f');
  if (mark) parts.push(`m${mark}`);
  return parts.join('|');
}

/** The landmark, or the lot kept empty beside one, in the n-th chunk of an avenue piece. */
function citySlotPick(route: RouteGenerator, seg: RouteSegment, nth: number): AvenueSlot | undefined {
  const before = route.segmentAt(seg.start - HALF_CHUNK);
  const opening = before.biome !== 'velmir';
  if (opening && nth >= 1 && nth <= 5) return nth === 3 ? 'teatro' : 'vazioE';
  if (seg.piece === 'reta' && before.piece !== 'corredor') {
    const station = opening ? 8 : 3;
    if (nth === station) return 'posto';
    if (nth === station - 1) return 'vazioD';
  }
  if (seg.piece === 'corredor' && nth >= 1 && nth <= 3) return nth === 2 ? 'shopping' : 'vazioD';
  return undefined;
}
