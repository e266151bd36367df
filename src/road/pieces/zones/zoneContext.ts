/** What the recorders of a plain zone know about the chunk that they are recording. */
import { lerp } from '@/base/maths';
import type { Site } from '@/road/pieces/roadFurniture';
import { CHUNK_LENGTH, type RouteSegment, type Side } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

/** The first or last chunk of a viaduct, or (`L`) open road that has street lamps. */
export type EdgeTag = '' | 'in' | 'out' | 'L';

/** The bits of `clr`: something of its own stands on that side, or an overpass crosses the chunk. */
export const CLEAR_SIDE = { right: 1, left: 2 } as const;
export const CLEAR_OVERPASS = 4;

/** One chunk of a plain zone. */
export interface RoadRecord {
  seg: Pick<RouteSegment, 'type' | 'shoulder'>;
  /** 0, 1 or 2. */
  variant: number;
  /** The chunk's index is even: things that alternate go by this. */
  even: boolean;
  edgeTag: EdgeTag;
  /** The shoulder at both ends, where it tapers. */
  tp: readonly [start: number, end: number] | null;
  /** Bits for what the scenery must keep clear of. */
  clr: number;
  /** Snow cover, 0 to 1. */
  sn: number;
  /** The first chunk of its zone. */
  first: boolean;
  /** A fixed shoulder, for scenery that is fitted to the real one later. */
  sh?: number;
}

export class ZoneContext implements Site {
  readonly b: Site['b'];
  readonly k: Site['k'];
  readonly shoulder: number;
  /** From the road centre to the end of the asphalt, at the start of the chunk. */
  readonly edge: number;
  /** How much closer the edge is at the end of the chunk. */
  readonly narrowing: number;
  /** The yaw of the right edge. */
  readonly slant: number;
  /** Left on even chunks, right on odd ones. */
  readonly alternateSide: Side;

  constructor(
    { b, k }: Site,
    readonly road: RoadRecord,
    /** Low scenery. */
    readonly low: boolean,
  ) {
    this.b = b;
    this.k = k;
    this.shoulder = road.sh ?? road.tp?.[0] ?? road.seg.shoulder;
    this.edge = ROAD_HALF_WIDTH + this.shoulder;
    this.narrowing = road.tp ? road.tp[0] - road.tp[1] : 0;
    this.slant = Math.atan2(this.narrowing, CHUNK_LENGTH);
    this.alternateSide = road.even ? -1 : 1;
  }

  /** The roadside there belongs to somebody else. */
  isCleared(side: Side): boolean {
    return (this.road.clr & (side > 0 ? CLEAR_SIDE.right : CLEAR_SIDE.left)) !== 0;
  }

  edgeAt(z: number): number {
    return lerp(this.edge, this.edge - this.narrowing, -z / CHUNK_LENGTH);
  }
}
