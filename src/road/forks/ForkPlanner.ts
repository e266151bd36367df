/**
 * Decides where the highway splits in two. It draws no random numbers: a fork follows from hashes of its highway, so
 * every player of a room finds the same forks, whenever they are planned.
 */
import { forkHash } from '@/base/hashes';
import { smoothstep } from '@/base/maths';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import {
  CHUNK_LENGTH,
  type Highway,
  leadsOffHighway,
  opposite,
  type RouteSegment,
  type Side,
} from '@/track/routeModel';

/** In metres, unless named otherwise. Places across the road count from a carriageway's inner edge. */
export const FORK_TUNING = {
  /** The median is modelled this wide on each side of the centre, and the world bend stretches it open. */
  band: 0.12,
  wallIn: 0.14,
  wallOut: 0.49,
  lineX: 0.61,
  /** How near the player, and any other car, may come to the open median. */
  playerX: 1.5,
  carX: 1.45,
  approachChunks: 2,
  rampChunks: 6,
  /** Each carriageway moves out this far. */
  half: 13,
  /** Gantries announce it this far ahead. */
  signs: [520, 200],
  /** The percentage of highways with a fork. */
  pct: 25,
} as const;

export const FORK_RAMP_M = FORK_TUNING.rampChunks * CHUNK_LENGTH;

const ROOM = { firstAt: 2200, intoHighwayM: 640, leadChunks: 3, roadblockBeforeM: 720, roadblockAfterM: 300 } as const;
const STRAIGHT = { curve: 1 / 3000, stepM: 8 } as const;
/** Chunks at full opening: a long one varies by the hash, and the others are tried when it does not fit. */
const HOLD = { long: 12, longVariants: 3, fallbacks: [8, 5] } as const;

export interface RoadFork {
  /** The first chunk of the fork, its nose. */
  c0: number;
  /** The fork's length in chunks. */
  n: number;
  /** Where the median begins to open. */
  a: number;
  /** Where the median has closed again. */
  b: number;
  /** What the busy side runs through: a tunnel, or an unlit wood. */
  kind: 'tunel' | 'mata';
  busy: Side;
  /** The expressway. */
  open: Side;
  /** From here on the median is fully open. */
  ta: number;
  /** From here on the median closes. */
  tb: number;
  /** The expressway's speed radar. */
  radar: number | null;
}

export interface ForkRules {
  /** Only on straight road. */
  straight: boolean;
  pct: number;
  radar: boolean;
}

export class ForkPlanner {
  /** In route order. */
  readonly list: RoadFork[] = [];
  /** Highways planned. */
  private done = 0;
  /** Where the last lookup ended. */
  private cache = 0;

  constructor(
    readonly route: RouteGenerator,
    private readonly rules: ForkRules,
  ) {}

  /** Plans the highways generated since the last call. */
  update(): void {
    const { highways } = this.route;
    for (; this.done < highways.length; this.done++) {
      const fork = this.place(highways[this.done]);
      if (fork) this.file(fork);
    }
  }

  /** The fork that `d` lies in, counting `before` and `after` metres as part of it. */
  around(d: number, before: number, after: number): RoadFork | null {
    const { list } = this;
    while (this.cache > 0 && list[this.cache - 1].b + after >= d) this.cache--;
    while (this.cache < list.length && list[this.cache].b + after < d) this.cache++;
    return this.cache < list.length && list[this.cache].a - before <= d ? list[this.cache] : null;
  }

  /** The fork whose approach or length holds this chunk. */
  ofChunk(index: number): RoadFork | null {
    return this.around((index + 0.5) * CHUNK_LENGTH, FORK_TUNING.approachChunks * CHUNK_LENGTH, 0);
  }

  private place(highway: Highway): RoadFork | null {
    const firstChunk = highway.start / CHUNK_LENGTH;
    if (forkHash(highway.index * 104729 + firstChunk * 31 + 17) % 100 >= this.rules.pct) return null;
    const hash = forkHash(highway.index * 7919 + firstChunk);
    for (const hold of [HOLD.long + (hash % HOLD.longVariants), ...HOLD.fallbacks]) {
      const noses = this.nosesFor(highway, 2 * FORK_TUNING.rampChunks + hold);
      if (noses.length > 0) return this.forkAt(noses[(hash >>> 8) % noses.length], hold, hash);
    }
    return null;
  }

  /** Every chunk of the highway at which a fork of this many chunks could begin. */
  private nosesFor(highway: Highway, chunks: number): number[] {
    const earliest = Math.max(highway.start + ROOM.intoHighwayM, highway.index === 0 ? ROOM.firstAt : 0);
    const noses: number[] = [];
    for (let nose = Math.ceil(earliest / CHUNK_LENGTH); (nose + chunks + 1) * CHUNK_LENGTH <= highway.end; nose++) {
      if (this.fits(nose * CHUNK_LENGTH, (nose + chunks) * CHUNK_LENGTH)) noses.push(nose);
    }
    return noses;
  }

  private fits(a: number, b: number): boolean {
    const from = a - ROOM.leadChunks * CHUNK_LENGTH;
    const to = b + CHUNK_LENGTH;
    if (!this.segmentsOver(from, to).every(carriesFork)) return false;
    if (this.route.blitzes.some((d) => d > a - ROOM.roadblockBeforeM && d < b + ROOM.roadblockAfterM)) return false;
    return !this.rules.straight || this.flat(from, to);
  }

  private flat(from: number, to: number): boolean {
    for (let d = from; d <= to; d += STRAIGHT.stepM) {
      if (Math.abs(this.route.curvatureAt(d)) >= STRAIGHT.curve) return false;
    }
    return true;
  }

  private segmentsOver(from: number, to: number) {
    const { route } = this;
    return route.segments.slice(route.indexAt(from), route.indexAt(to - 1) + 1);
  }

  private forkAt(c0: number, hold: number, hash: number): RoadFork {
    const n = 2 * FORK_TUNING.rampChunks + hold;
    const a = c0 * CHUNK_LENGTH;
    const b = a + n * CHUNK_LENGTH;
    const busy = hash & (1 << 4) ? 1 : -1;
    const ta = a + FORK_RAMP_M;
    const radar = this.rules.radar ? ta + (Math.floor(hold / 2) + 0.5) * CHUNK_LENGTH : null;
    const kind = hash & (1 << 5) ? 'mata' : 'tunel';
    return { c0, n, a, b, kind, busy, open: opposite(busy), ta, tb: b - FORK_RAMP_M, radar };
  }

  /** The road keeps its widest shoulder from the approach to the tail, so that all the fork's chunks match. */
  private file(fork: RoadFork): void {
    const from = fork.a - FORK_TUNING.approachChunks * CHUNK_LENGTH;
    const sh = Math.max(...this.segmentsOver(from, fork.b).map(({ shoulder }) => shoulder));
    this.list.push(fork);
    this.route.forkHolds.push({ from, to: fork.b, sh });
  }
}

function carriesFork(seg: RouteSegment): boolean {
  return (seg.type === 'open' || seg.type === 'autobahn') && !leadsOffHighway(seg);
}

/** How far the median is open: 0 outside the fork, 1 between its ramps. */
export function forkEnvelope({ a, ta, tb, b }: RoadFork, d: number): number {
  return smoothstep(a, ta, d) * (1 - smoothstep(tb, b, d));
}
