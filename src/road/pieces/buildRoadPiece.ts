/**
 * Records one piece of a biome stretch: its asphalt, its lines and the paint that warns of a narrowing shoulder, then
 * whatever its biome puts beside them.
 */
import { decoratePiece } from '@/road/biomes/decorators';
import { MID_Z } from '@/road/chunk/roadShapes';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { B3_BIOMES } from '@/road/route/biomeTable';
import { WARN } from '@/road/route/lanePlan';
import { type ChunkBuilder, TIER } from '@/scenery/chunk/ChunkBuilder';
import { boxFaces, FACES_X_TOP, FACES_Z_TOP } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { roadStrip } from '@/scenery/kit/kitGeometry';
import { LANE_DIVIDER_X } from '@/scenery/kit/roadsidePieces';
import { SIGN_CELL, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { CHUNK_LENGTH, onSide, SIDES, type Side } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';
import { type PieceConfig, PieceContext } from './pieceContext';
import {
  addDashes,
  addEdgeLine,
  addHatchMark,
  addLaneLine,
  addStuds,
  DASH,
  every,
  HATCHED_SHOULDER_M,
  STUD,
} from './roadFurniture';

const EDGE_STRIP = { offset: -0.1, width: 0.28, height: 0.1, y: 0.05 } as const;
/** Metres between warning bars, by code: they come faster as the narrowing nears. */
const BAR_SPACING: Readonly<Record<number, number>> = { [WARN.next]: 3, [WARN.soon]: 5, [WARN.ahead]: 8 };
/** The narrowest shoulder that still has room for each marking. */
const ROOM_FOR = { busLane: 2.2, arrow: 1.6, warningBar: 1.2, closingBar: 0.9, outerLane: -0.9 } as const;
const ARROW = { length: 4.2, turn: 0.38, barbLength: 1.5, barbSpread: 0.65, barbBack: 0.7 } as const;

/**
 * Only the `pista` part is paved, but every part is decorated, so a piece recorded in several
 * parts gets its road surface once.
 */
export function buildRoadPiece(b: ChunkBuilder, k: WorldMaterials, config: PieceConfig): void {
  const piece = new PieceContext(b, k, config);
  if (piece.part === 'pista') pave(piece);
  decoratePiece(piece);
}

function pave(piece: PieceContext): void {
  addAsphalt(piece);
  for (const side of SIDES) piece.rail(side, piece.k.concreteLight, EDGE_STRIP);
  // `tg-bloqueio` is the exception among pass pieces: it takes the highway's lines.
  if (piece.isPass && piece.c.piece !== 'tg-bloqueio') addPassLines(piece);
  else addHighwayLines(piece);
  for (const side of SIDES) addShoulderMarkings(piece, side);
}

function addAsphalt(piece: PieceContext): void {
  // Each slice reads the edge at both of its ends, so the asphalt follows a shoulder that widens
  // or narrows. `near` and `far` are fractions of the piece's length.
  piece.slices((near, far) => {
    const strip = roadStrip(
      piece.ex(-1, near),
      piece.ex(1, near),
      piece.ex(-1, far),
      piece.ex(1, far),
      0,
      -CHUNK_LENGTH * near,
      -CHUNK_LENGTH * far,
    );
    // The strip's corners already hold their place in the piece, hence the zero position.
    piece.b.add(strip, piece.k.asphalt, [0, 0, 0]);
  });
}

/** A two-way mountain road: a double yellow line, and outer lanes that end where the road narrows. */
function addPassLines(piece: PieceContext): void {
  const { b, k, K } = piece;
  for (const side of SIDES) {
    piece.rail(side, k.line, { offset: -0.4, width: 0.15, height: 0.02, y: 0.012 });
    // Each line is 0.11 m wide and centred 0.13 m from the middle, which leaves a gap of 0.15 m
    // between the two. A slice's centre is half of near + far along the piece, hence `MID_Z` times
    // their sum.
    piece.slices((near, far) =>
      b.box([0.11, 0.02, CHUNK_LENGTH * (far - near)], K.paintYellow, [0.13 * side, 0.013, MID_Z * (near + far)], {
        faces: FACES_X_TOP,
      }),
    );
  }
  b.atTier(TIER.mid, () => {
    addStuds(piece, k.amber, 0);
    const stud = boxFaces(...STUD.size, FACES_Z_TOP);
    for (const side of SIDES) {
      for (const z of STUD.zs) piece.onEdge(stud, k.amber, side, { z, offset: -0.6, y: STUD.y });
      for (const z of DASH.centresZ) {
        // Measured at the dash's far end, so a dash is dropped if the road has already closed in
        // there. A negative shoulder means an edge inside the normal road: −0.8 keeps the dash, −1
        // drops it.
        const shoulder = piece.plannedShoulder(side, piece.tOf(z - DASH.length / 2));
        if (shoulder > ROOM_FOR.outerLane) addLaneLine(piece, side * LANE_WIDTH, z, DASH.length);
      }
    }
  });
}

function addHighwayLines(piece: PieceContext): void {
  const { b, k, c } = piece;
  // These biomes paint their own left edge and set their own studs.
  const ownMarkings = B3_BIOMES.includes(c.biome);
  // Downhill curves and the covered part of a tunnel get solid dividers over the whole piece in
  // place of dashes.
  const noOvertaking = (c.biome === 'descida' && c.piece === 'curva') || (c.biome === 'tunel' && c.tunnel);
  const rightLaneLeaves = c.piece === 'saidaBR' && c.role !== '';
  for (const side of SIDES) if (side > 0 || !ownMarkings) addEdgeLine(piece, side);
  b.atTier(TIER.mid, () => {
    for (const side of SIDES) addStuds(piece, k.amber, side * STUD.edgeX);
    for (const x of LANE_DIVIDER_X) {
      // Where the right lane splits off, the divider beside it is left out together with its
      // studs.
      if (x > 0 && rightLaneLeaves) continue;
      if (noOvertaking) addLaneLine(piece, x, MID_Z, CHUNK_LENGTH);
      else addDashes(piece, x);
      if (!ownMarkings) addStuds(piece, k.bright, x);
    }
  });
}

/**
 * The paint depends on the warning first: closing bars where the shoulder ends, warning bars
 * before that, and hatching on a wide shoulder without a warning. A bus lane rules out the
 * hatching but not the bars.
 */
function addShoulderMarkings(piece: PieceContext, side: Side): void {
  const { b, c } = piece;
  const warn = onSide(c.warn, side);
  // Both ends are compared, so a marking chosen for the whole piece also fits its tighter end.
  const narrowest = Math.min(piece.shoulder(side, 0), piece.shoulder(side, 1));
  const isBusLane = side < 0 && c.biome === 'velmir' && c.piece === 'corredor' && narrowest >= ROOM_FOR.busLane;
  if (isBusLane) addBusLane(piece);
  b.atTier(TIER.mid, () => {
    if (warn === WARN.here) addClosingBars(piece, side);
    else if (warn !== WARN.none) addWarningBars(piece, side, warn);
    else if (!isBusLane && narrowest >= HATCHED_SHOULDER_M) {
      for (const z of every(8)) addHatchMark(piece, side, piece.shoulder(side, 0.5), z);
    }
  });
}

function addBusLane(piece: PieceContext): void {
  const { b, K } = piece;
  const inner = -(ROAD_HALF_WIDTH + 0.2);
  // Keeps 0.2 m clear of the road on one side and of the shoulder's edge on the other.
  b.add(roadStrip(piece.ex(-1, 0, -0.2), inner, piece.ex(-1, 1, -0.2), inner), K.busLane, [0, 0.008, 0]);
  // Cached under one key for every bus lane. `rotateX` changes a geometry in place, so the plane
  // is cloned before it is laid flat.
  const word = kitGeometry('busWord', () =>
    signAtlasPlane(SIGN_CELL.bus, 2.8, 0.7)
      .clone()
      .rotateX(-Math.PI / 2),
  );
  // Centred on the shoulder, but widths count up to 3.2 m: beyond that the word stays 1.65 m
  // outside the road's line.
  const x = -(ROAD_HALF_WIDTH + Math.min(piece.shoulder(-1, 0.5), 3.2) / 2 + 0.05);
  b.add(word, K.atlasDecal, [x, 0.014, -26]);
}

function addWarningBars(piece: PieceContext, side: Side, warn: number): void {
  for (const z of every(BAR_SPACING[warn], 2)) {
    const shoulder = piece.shoulder(side, piece.tOf(z));
    // The bar is 0.7 m shorter than the shoulder is wide, so this limit keeps it at least 0.5 m
    // long. A 2 m shoulder gets 1.3 m.
    if (shoulder < ROOM_FOR.warningBar) continue;
    const x = side * (ROAD_HALF_WIDTH + shoulder / 2);
    piece.b.box([shoulder - 0.7, 0.02, 0.45], piece.K.paintYellow, [x, 0.013, z], { faces: FACES_Z_TOP });
  }
  if (warn === WARN.next && piece.shoulder(side, 0.5) >= ROOM_FOR.arrow) addMergeArrow(piece, side);
}

/**
 * Like the warning bars but slanted, mirrored between the sides, and allowed on shoulders down to
 * 0.9 m, where 0.3 m of paint remains.
 */
function addClosingBars(piece: PieceContext, side: Side): void {
  for (const z of every(3)) {
    const shoulder = piece.shoulder(side, piece.tOf(z));
    if (shoulder < ROOM_FOR.closingBar) continue;
    const x = side * (ROAD_HALF_WIDTH + shoulder / 2);
    piece.b.box([shoulder - 0.6, 0.02, 0.4], piece.K.paintYellow, [x, 0.013, z], {
      faces: FACES_Z_TOP,
      yaw: 0.35 * side,
    });
  }
}

/** Points ahead and back into the lanes. */
function addMergeArrow(piece: PieceContext, side: Side): void {
  const { b, K } = piece;
  const x = side * (ROAD_HALF_WIDTH + piece.shoulder(side, 0.5) / 2 + 0.1);
  // A positive yaw turns −z towards −x, so multiplying by `side` makes the arrow lean to the lanes
  // on both sides.
  const heading = side * ARROW.turn;
  b.box([0.3, 0.02, ARROW.length], K.paintWhite, [x, 0.014, MID_Z], { yaw: heading });
  // On the right the tip lies about 0.78 m nearer the lanes and 1.95 m further ahead than the
  // middle of the shaft.
  const tipX = x - (ARROW.length / 2) * Math.sin(heading);
  const tipZ = MID_Z - (ARROW.length / 2) * Math.cos(heading);
  for (const yaw of [heading - ARROW.barbSpread, heading + ARROW.barbSpread]) {
    // The barb's centre is 0.7 m back from the tip and half its length is 0.75, so both barbs
    // overlap at the point and close it. They lie 0.001 m above the shaft.
    const barbX = tipX + ARROW.barbBack * Math.sin(yaw);
    const barbZ = tipZ + ARROW.barbBack * Math.cos(yaw);
    b.box([0.3, 0.02, ARROW.barbLength], K.paintWhite, [barbX, 0.015, barbZ], { yaw });
  }
}
