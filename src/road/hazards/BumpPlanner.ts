/** Finds places for speed bumps along the avenue, where nothing else already asks for the driver's attention. */
import { bumpHash } from '@/base/hashes';
import { clamp } from '@/base/maths';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { CHUNK_LENGTH } from '@/track/routeModel';

const BUMPY_PIECES = new Set<string | undefined>(['reta', 'comercio']);

/** The metres that a bump keeps from a piece's ends, roadblocks and radars, narrowings, and so on. */
const CLEARANCE = { edge: 60, far: 320, squeeze: 80, overpass: 30, gap: 150, inChunk: 8 } as const;
const STRAIGHT = { curve: 1 / 700, reachM: 90, stepM: 30 } as const;
const ROOM_M = { forOne: 100, forTwo: 380 } as const;
const JITTER = { mostM: 60, shareOfRoom: 0.4, steps: 1000 } as const;

export class BumpPlanner {
  /** Distances of the bumps' centres, ascending. */
  list: number[] = [];
  /** How many of the route's segments and fork holds have been looked at. */
  private seg = 0;
  private holds = 0;

  constructor(
    readonly route: RouteGenerator,
    private readonly radars: readonly number[] = [],
  ) {}

  /** Catches up with the route. Call it before reading `list`. */
  update(): void {
    const { segments, forkHolds } = this.route;
    for (; this.seg < segments.length; this.seg++) {
      const { biome, piece, start, end } = segments[this.seg];
      if (biome === 'velmir' && BUMPY_PIECES.has(piece)) this.place(start, end);
    }
    if (forkHolds.length !== this.holds) this.dropNearForks();
  }

  private dropNearForks(): void {
    this.holds = this.route.forkHolds.length;
    this.list = this.list.filter((d) => !this.route.inFork(d));
  }

  private place(start: number, end: number): void {
    const room = end - start - 2 * CLEARANCE.edge;
    const count = Number(room >= ROOM_M.forOne) + Number(room >= ROOM_M.forTwo);
    for (let k = 0; k < count; k++) {
      const spread = Math.min(JITTER.mostM, (room / count) * JITTER.shareOfRoom);
      const jitter = ((bumpHash(start, k) % JITTER.steps) / JITTER.steps - 0.5) * spread;
      const wanted = start + CLEARANCE.edge + (room * (k + 0.5)) / count + jitter;
      const chunkStart = Math.floor(wanted / CHUNK_LENGTH) * CHUNK_LENGTH;
      const inChunk = clamp(wanted - chunkStart, CLEARANCE.inChunk, CHUNK_LENGTH - CLEARANCE.inChunk);
      const d = Math.round((chunkStart + inChunk) * 10) / 10;
      if (this.ok(d)) this.list.push(d);
    }
  }

  private ok(d: number): boolean {
    const { route } = this;
    const anyWithin = (places: readonly number[], reach: number) => places.some((at) => Math.abs(at - d) < reach);
    if (anyWithin(this.list.slice(-1), CLEARANCE.gap) || route.inFork(d)) return false;
    if (anyWithin(route.blitzes, CLEARANCE.far) || anyWithin(this.radars, CLEARANCE.far)) return false;
    if (route.squeezes.some((mark) => Math.abs(mark.d + CHUNK_LENGTH / 2 - d) < CLEARANCE.squeeze)) return false;
    if (anyWithin(route.overpasses, CLEARANCE.overpass)) return false;
    for (let at = d - STRAIGHT.reachM; at <= d + STRAIGHT.reachM; at += STRAIGHT.stepM) {
      if (Math.abs(route.curvatureAt(at)) >= STRAIGHT.curve) return false;
    }
    return true;
  }
}
