/**
 * The endless road as data, and the one source of what it is like at any distance. It grows a highway at a time;
 * two routes with the same options are the same road, in whatever steps they are asked for.
 */
import { clamp, lerp, smoothstep } from '@/base/maths';
import { type Random, seededRandom, withRandom } from '@/base/seededGenerators';
import type { FaseTrack } from '@/career/rules/phaseRecord';
import type { CircuitDef } from '@/track/circuits';
import {
  type BiomeId,
  CHUNK_LENGTH,
  type CurveSign,
  type ForkHold,
  type GradeProfile,
  type Highway,
  type HighwayTheme,
  type IslandSpan,
  type RouteSegment,
  type Squeeze,
  type Stretch,
  type TougePass,
  type UpcomingZone,
} from '@/track/routeModel';
import { generateHighway } from './generateHighway';
import { altAt, b3At, gradeAt, mistAt } from './gradeProfile';
import { CIRCUIT_THEMES, dressedTheme, HIGHWAY_THEMES, SOLO_THEME_ORDER, TAPER_TYPES } from './highwayThemes';
import { passHillAt, TOUGE_TUNING, type TougeRule } from './mountainPass';

export interface RouteOptions {
  /** Without one the route draws from the plain random source and cannot be repeated. */
  seed?: number;
  /** Biome inserts, and with them curve and shoulder signs. */
  biomes?: boolean;
  /** The theme order and lap names of a solo run. */
  solo?: boolean;
  /** The first highway is the tutorial's. A seeded road never is. */
  tutorial?: boolean;
  /** Mountain passes; a number names their spacing rule. */
  touge?: boolean | TougeRule;
  /** The snow biome. */
  neve?: boolean;
  /** The avenue comes with its motorway exit and its traffic islands. */
  velmirReal?: boolean;
  /** The descent, the deep tunnel and the bridge. */
  b3?: boolean;
  /** Laps of a closed circuit, in the place of everything else. */
  circuit?: CircuitDef | null;
  /** The first highway of a career fase. */
  plan?: FaseTrack;
  /** For a developer: the first highway has a pass, or this biome, as early as it fits. */
  showFirst?: 'touge' | BiomeId;
}

/** Each kind of insert draws from a source of its own, so that switching one on leaves the others' draws alone. */
const SOURCE_SALTS = { biome: 0x5bd1e995, pass: 0x2c1b3c6d, snow: 0x6e657665, special: 0x62336233 } as const;

/** In metres. */
const REACH = {
  atStart: 3000,
  /** Generated beyond the farthest distance asked for. */
  margin: 2500,
  curveBlend: 180,
  hillFade: 200,
  taper: 2 * CHUNK_LENGTH,
  /** A car's nose is in a taper this much before its middle is. */
  taperSlack: 2,
  beforeFork: 600,
  afterFork: 200,
  announce: 1400,
} as const;

const RAIN = { fadeM: 200, drizzleShare: TOUGE_TUNING.rainK } as const;
const SNOW = { leadM: 300, fadeM: 450 } as const;
const SNOW_WALL = { highM: 8.5, lowM: 6, sampleStepM: 15, samplesEachWay: 4, fadeM: 220 } as const;
const EPSILON = 1e-6;

/** No lookup generates road: call `ensure` first. Beyond the generated road the last segment answers. */
export class RouteGenerator {
  readonly seed: number | undefined;
  readonly biomes: boolean;
  readonly solo: boolean;
  readonly tutorial: boolean;
  readonly touge: boolean;
  readonly tougeRule: TougeRule;
  readonly neve: boolean;
  readonly velmirReal: boolean;
  readonly b3: boolean;
  readonly circuit: CircuitDef | null;
  readonly plan: FaseTrack | null;
  readonly showFirst: RouteOptions['showFirst'];

  /** In order, without gap or overlap, from 0 to `cursor`. */
  readonly segments: RouteSegment[] = [];
  readonly highways: Highway[] = [];
  /** Where police roadblocks stand: chunk centres, one per highway at most. */
  readonly blitzes: number[] = [];
  readonly overpasses: number[] = [];
  readonly rains: Stretch[] = [];
  readonly drizzles: Stretch[] = [];
  /** Snow stretches. */
  readonly neves: Stretch[] = [];
  readonly squeezes: Squeeze[] = [];
  readonly curveSigns: CurveSign[] = [];
  readonly forkHolds: ForkHold[] = [];
  /** The avenue's traffic islands. */
  readonly ilhas: IslandSpan[] = [];
  /** Mountain passes. */
  readonly touges: TougePass[] = [];
  /** The altitude curves of descents, deep tunnels and bridges, in order. */
  readonly b3Blocks: GradeProfile[] = [];

  /** The end of the generated road. */
  cursor = 0;
  /** The segment that the last lookup found; the next one is nearly always there or next door. */
  cache = 0;
  /** The highway before got a biome, so the next one gets none. */
  lastBiome = false;
  /** The next pass may start from here; −1 until the first gap is drawn. */
  tougeNext = -1;
  readonly sources: Readonly<Record<keyof typeof SOURCE_SALTS, Random>>;

  private readonly random: (() => number) | undefined;
  /** The plan's first highway. */
  private readonly planTheme: HighwayTheme | null;
  private readonly upcomingZone: UpcomingZone = { label: '', distance: 0, kind: 'open' };

  constructor(options: RouteOptions = {}) {
    const { seed } = options;
    this.seed = seed;
    this.biomes = options.biomes ?? false;
    this.solo = options.solo ?? false;
    this.tutorial = options.tutorial === true && seed === undefined;
    this.circuit = options.circuit ?? null;
    const isOpenRoad = this.circuit === null;
    this.touge = isOpenRoad && Boolean(options.touge);
    this.plan = isOpenRoad && !options.tutorial ? (options.plan ?? null) : null;
    this.tougeRule = options.touge === 1 || this.plan?.touge ? 1 : 2;
    this.neve = isOpenRoad && (options.neve ?? false);
    this.velmirReal = isOpenRoad && (options.velmirReal ?? false);
    this.b3 = isOpenRoad && (options.b3 ?? false);
    this.showFirst = options.showFirst;
    this.planTheme = this.plan && dressedTheme(this.plan);
    this.sources = insertSources(seed ?? Math.floor(Math.random() * 2 ** 31));
    this.random = seed === undefined ? undefined : seededRandom(seed);
    this.ensure(REACH.atStart);
  }

  ensure(d: number): void {
    while (this.cursor < d + REACH.margin) this.grow();
  }

  themeAt(highwayIndex: number): HighwayTheme {
    if (this.circuit) return CIRCUIT_THEMES[this.circuit.id];
    if (this.plan && this.planTheme) {
      return highwayIndex === 0
        ? this.planTheme
        : HIGHWAY_THEMES[(this.plan.rodovia + highwayIndex) % HIGHWAY_THEMES.length];
    }
    const turn = this.solo ? SOLO_THEME_ORDER[highwayIndex % SOLO_THEME_ORDER.length] : highwayIndex;
    return HIGHWAY_THEMES[turn % HIGHWAY_THEMES.length];
  }

  /** How many earlier highways had the same theme. */
  lapOf(highwayIndex: number): number {
    if (this.plan) return 0;
    let lap = 0;
    for (let i = 0; i < highwayIndex; i++) if (this.themeAt(i) === this.themeAt(highwayIndex)) lap++;
    return lap;
  }

  indexAt(d: number): number {
    const { segments } = this;
    let index = Math.min(this.cache, segments.length - 1);
    while (index > 0 && d < segments[index].start) index--;
    while (index < segments.length - 1 && d >= segments[index].end) index++;
    this.cache = index;
    return index;
  }

  segmentAt(d: number): RouteSegment {
    return this.segments[this.indexAt(d)];
  }

  highwayAt(d: number): Highway {
    let index = this.highways.length - 1;
    while (index > 0 && this.highways[index].start > d) index--;
    return this.highways[index];
  }

  curvatureAt(d: number): number {
    const index = this.indexAt(d);
    const { start, curve } = this.segments[index];
    if (index === 0) return curve;
    return lerp(this.segments[index - 1].curve, curve, smoothstep(start, start + REACH.curveBlend, d));
  }

  /** The vertical bend; it fades to nothing at both ends of a segment. */
  hillAt(d: number): number {
    const { start, end, hill, hillPeriod, tg } = this.segmentAt(d);
    if (tg !== undefined) return passHillAt(this.touges[tg], d);
    if (hill === 0) return 0;
    const fade = smoothstep(start, start + REACH.hillFade, d) * (1 - smoothstep(end - REACH.hillFade, end, d));
    return hill * fade * Math.sin((2 * Math.PI * (d - start)) / hillPeriod);
  }

  /** The descent, deep tunnel or bridge within `margin` metres. */
  b3At(d: number, margin = 0): GradeProfile | null {
    return b3At(this.b3Blocks, d, margin);
  }

  /** Metres above the start of the descent, tunnel or bridge at `d`; 0 elsewhere. */
  altAt(d: number): number {
    return altAt(this.b3Blocks, d);
  }

  /** The slope, positive uphill. */
  gradeAt(d: number): number {
    return gradeAt(this.b3Blocks, d);
  }

  /** Mountain mist, from 0 to 1. */
  mistAt(d: number): number {
    return mistAt(this.b3Blocks, d);
  }

  shoulderAt(d: number, side: number): number {
    const index = this.indexAt(d);
    const seg = this.segments[index];
    if (!seg.prof) return this.plainW(seg, index, d);
    const chunks = clamp((d - seg.start) / CHUNK_LENGTH, 0, (seg.end - seg.start) / CHUNK_LENGTH - EPSILON);
    const at = 2 * Math.floor(chunks) + (side < 0 ? 0 : 1);
    return lerp(seg.prof[at], seg.prof[at + 2], chunks % 1);
  }

  /** The narrower shoulder that a segment tapers into, or −1. */
  taperTo(seg: RouteSegment, index: number): number {
    const next = this.segments.at(index + 1);
    if (seg.prof || !TAPER_TYPES.has(seg.type) || !next || next.prof) return -1;
    return next.shoulder < seg.shoulder ? next.shoulder : -1;
  }

  /** The shoulder of a segment without a profile, forks left aside. */
  baseW(seg: RouteSegment, index: number, d: number): number {
    const target = this.taperTo(seg, index);
    if (target < 0) return seg.shoulder;
    return lerp(seg.shoulder, target, clamp((d - (seg.end - REACH.taper)) / REACH.taper, 0, 1));
  }

  /** The shoulder of a segment without a profile: held around a fork, then tapering back. */
  plainW(seg: RouteSegment, index: number, d: number): number {
    let width = this.baseW(seg, index, d);
    for (const hold of this.forkHolds) {
      if (d < hold.from || d >= hold.to + REACH.taper) continue;
      if (d < hold.to) return hold.sh;
      const after = this.widthBeyond(hold, seg, index);
      if (hold.sh > after) width = Math.max(width, lerp(hold.sh, after, (d - hold.to) / REACH.taper));
    }
    return width;
  }

  /** The shoulder at both ends of the chunk that starts at `d`, when it is not simply the segment's own. */
  taperChunk(seg: RouteSegment, d: number): [start: number, end: number] | null {
    if (seg.prof) return null;
    const index = this.indexAt(seg.start);
    const start = this.plainW(seg, index, d + EPSILON);
    const end = this.plainW(seg, index, Math.min(d + CHUNK_LENGTH, seg.end - EPSILON));
    return Math.max(Math.abs(start - seg.shoulder), Math.abs(end - seg.shoulder)) > EPSILON ? [start, end] : null;
  }

  inFork(d: number): boolean {
    for (const { from, to } of this.forkHolds) {
      if (d >= from - REACH.beforeFork && d < to + REACH.afterFork) return true;
    }
    return false;
  }

  inTaper(d: number): boolean {
    const index = this.indexAt(d);
    const seg = this.segments[index];
    if (this.taperTo(seg, index) >= 0 && d + REACH.taperSlack >= seg.end - REACH.taper) return true;
    for (const { from, to } of this.forkHolds) {
      if (d + REACH.taperSlack >= from && d - REACH.taperSlack < to + REACH.taper) return true;
    }
    return false;
  }

  /** The next end of a shoulder within `range` metres, on one side or (0) on either. */
  nextSqueeze(d: number, range: number, side = 0): Squeeze | null {
    for (const mark of this.squeezes) {
      if (mark.d + CHUNK_LENGTH >= d && (side === 0 || mark.side === side)) return mark.d - d <= range ? mark : null;
    }
    return null;
  }

  /** The next zone that is not open road. The record is reused by the next call. */
  upcoming(d: number): UpcomingZone | null {
    const index = this.indexAt(d);
    const currentPass = this.segments[index].tg;
    for (let i = index + 1; i < this.segments.length; i++) {
      const seg = this.segments[i];
      if (seg.start - d > REACH.announce) break;
      if (seg.type === 'open' || (currentPass !== undefined && seg.tg === currentPass)) continue;
      this.upcomingZone.label = seg.label;
      this.upcomingZone.distance = seg.start - d;
      this.upcomingZone.kind = seg.type;
      return this.upcomingZone;
    }
    return null;
  }

  /** From 0 to 1. */
  rainAt(d: number): number {
    const rain = stretchAround(this.rains, d, 1);
    const stretch = rain ?? stretchAround(this.drizzles, d, 1);
    if (!stretch) return 0;
    return clamp(depthInto(stretch, d) / RAIN.fadeM, 0, 1) * (rain ? 1 : RAIN.drizzleShare);
  }

  /** Snow, from 0 to 1. */
  neveAt(d: number): number {
    const stretch = stretchAround(this.neves, d, SNOW.leadM);
    return stretch ? smoothstep(0, SNOW.fadeM, depthInto(stretch, d) + SNOW.leadM) : 0;
  }

  /** Height of the snow wall beside the road in metres, averaged so that it has no steps between pieces. */
  snowWallAt(d: number, side: number): number {
    const stretch = stretchAround(this.neves, d, 0);
    if (!stretch) return 0;
    let sum = 0;
    for (let k = -SNOW_WALL.samplesEachWay; k <= SNOW_WALL.samplesEachWay; k++) {
      const { biome, piece, sign } = this.segmentAt(clamp(d + k * SNOW_WALL.sampleStepM, stretch[0], stretch[1] - 1));
      if (piece === 'corredor') sum += SNOW_WALL.highM;
      else if (piece === 'curva') sum += biome === 'neve' && sign === side ? SNOW_WALL.highM : SNOW_WALL.lowM;
    }
    return (sum / (2 * SNOW_WALL.samplesEachWay + 1)) * clamp(depthInto(stretch, d) / SNOW_WALL.fadeM, 0, 1);
  }

  private grow(): void {
    withRandom(this.random, () => generateHighway(this));
  }

  /** The width that the road has returned to once the taper after a fork is over. */
  private widthBeyond(hold: ForkHold, seg: RouteSegment, index: number): number {
    const d = hold.to + REACH.taper;
    if (d >= this.cursor) return this.baseW(seg, index, d);
    const there = this.indexAt(d);
    return this.baseW(this.segments[there], there, d);
  }
}

function insertSources(seed: number): RouteGenerator['sources'] {
  const salted = (salt: number) => seededRandom((seed ^ salt) >>> 0 || 1);
  const { biome, pass, snow, special } = SOURCE_SALTS;
  return { biome: salted(biome), pass: salted(pass), snow: salted(snow), special: salted(special) };
}

function stretchAround(stretches: readonly Stretch[], d: number, margin: number): Stretch | null {
  for (let nth = 0; nth < stretches.length; nth++) if (depthInto(stretches[nth], d) >= -margin) return stretches[nth];
  return null;
}

/** Metres from the nearer end of a stretch; negative outside it. */
function depthInto(stretch: Stretch, d: number): number {
  return Math.min(d - stretch[0], stretch[1] - d);
}
