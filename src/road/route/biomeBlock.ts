/** Lays the pieces of one biome at the route's cursor, a segment each, joined to the road before and after. */
import { randPick, randRange } from '@/base/maths';
import { ISLAND_SETTINGS } from '@/road/hazards/islandRide';
import { CHUNK_LENGTH, type Highway, type RouteSegment, SIDES, type Side, type SidePair } from '@/track/routeModel';
import { BIOME_TUNNEL_NAMES, type BiomeDef, type BiomePiece, type PieceTurn, SHOULDER_WIDTHS } from './biomeTable';
import { drawCount } from './draws';
import { boundaryWidths, narrowsAcross, warnCodes } from './lanePlan';
import { HILL_PERIOD_M } from './plainZones';
import type { RouteGenerator } from './RouteGenerator';

/** An insert opens with this many chunks at the width of the road before it, and closes with as many at the usual. */
const SEAM_CHUNKS = 2;
/** Its ramp merges into the road, so it warns of no narrowing. */
const MOTORWAY_EXIT = 'saidaBR';

interface LaidPiece {
  id: string;
  piece: BiomePiece;
  sign: Side;
  /** One of each for every chunk, the seams included. */
  rows: SidePair[];
  roles: string[];
}

/** `passIndex` makes it a mountain pass. */
export function pushBiome(route: RouteGenerator, def: BiomeDef, highway: Highway, passIndex?: number): void {
  const isPass = passIndex !== undefined;
  const isRealAvenue = def.id === 'velmir' && route.velmirReal;
  const before = route.segments[route.segments.length - 1];
  const incoming = before.prof?.at(-1) ?? before.shoulder;

  const turns = def.sequence(route.touge);
  if (isRealAvenue) turns.unshift([MOTORWAY_EXIT, 1]);
  const pieces = layPieces(def, turns, incoming);
  const boundaries = boundaryWidths(
    pieces.flatMap(({ rows }) => rows),
    incoming,
    SHOULDER_WIDTHS.std,
  );
  const labelOf = labeller(def);

  let firstChunk = 0;
  for (const { id, piece, sign, rows, roles } of pieces) {
    const start = route.cursor;
    const prof = boundaries.slice(firstChunk, firstChunk + rows.length + 1).flat();
    const chunks = rows.map((_, k) => firstChunk + k);
    const warns = id !== MOTORWAY_EXIT;
    if (warns && !isPass) markSqueezes(route, boundaries, chunks);
    if (isRealAvenue) placeIsland(route, roles);

    const label = isPass ? def.name : labelOf(piece);
    const segment: RouteSegment = {
      type: piece.tunnel ? 'tunnel' : 'biome',
      start,
      end: start + rows.length * CHUNK_LENGTH,
      curve: piece.curve ? sign * randRange(...piece.curve) : 0,
      hill: piece.hill ?? 0,
      hillPeriod: randRange(...HILL_PERIOD_M),
      shoulder: Math.min(...prof),
      label,
      highway: highway.index,
      biome: def.id,
      piece: id,
      prof,
      warn: chunks.flatMap((chunk) => (warns ? warnCodes(boundaries, chunk) : [0, 0])),
      roles,
      sign,
      traffic: piece.traffic,
      trucks: piece.trucks,
      tg: passIndex,
    };
    route.segments.push(segment);
    route.cursor = segment.end;
    firstChunk += rows.length;
  }
}

function layPieces(def: BiomeDef, turns: readonly PieceTurn[], incoming: number): LaidPiece[] {
  const pieces = turns.map(([id, sign]): LaidPiece => {
    const piece = def.pieces[id];
    const rows = piece.plan(piece.fixed ? piece.chunks[0] : drawCount(piece.chunks), sign);
    return { id, piece, sign, rows, roles: rows.map((_, k) => piece.role?.(k, rows.length, sign) ?? '') };
  });
  const first = pieces[0];
  const last = pieces[pieces.length - 1];
  for (let k = 0; k < SEAM_CHUNKS; k++) {
    first.rows.unshift([incoming, incoming]);
    first.roles.unshift('');
    last.rows.push([SHOULDER_WIDTHS.std, SHOULDER_WIDTHS.std]);
    last.roles.push('');
  }
  return pieces;
}

/** Names the pieces of one insert. A tunnel's name is drawn when its piece is reached, not before. */
function labeller({ name, tunnelNames }: BiomeDef): (piece: BiomePiece) => string {
  let sharedTunnelName: string | undefined;
  return (piece) => {
    if (!piece.tunnel) return `${name} · ${piece.label}`;
    if (!tunnelNames) return `Túnel ${randPick(BIOME_TUNNEL_NAMES)}`;
    sharedTunnelName ??= randPick(tunnelNames);
    return sharedTunnelName;
  };
}

/** For the piece that starts at the cursor, whose chunks have these numbers within the insert. */
function markSqueezes(route: RouteGenerator, boundaries: readonly SidePair[], chunks: readonly number[]): void {
  chunks.forEach((chunk, k) => {
    for (const side of SIDES) {
      if (narrowsAcross(boundaries, chunk, side)) route.squeezes.push({ d: route.cursor + k * CHUNK_LENGTH, side });
    }
  });
}

/** The chunk before the avenue's viaduct gets an island in its right lane. */
function placeIsland(route: RouteGenerator, roles: string[]): void {
  const k = roles.indexOf('approach');
  if (k < 0) return;
  roles[k] = 'ilha';
  const start = route.cursor + k * CHUNK_LENGTH;
  const { fromM, toM, x0, x1 } = ISLAND_SETTINGS;
  route.ilhas.push({ a: start + fromM, b: start + toM, x0, x1 });
}
