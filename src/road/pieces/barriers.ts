/** The barriers and lamp posts that biome decorators line a piece with. A barrier also warns of a narrowing ahead. */
import type { Material } from 'three';
import { WARN } from '@/road/route/lanePlan';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import {
  BOX_FACE,
  boxFaces,
  boxPart,
  FACES_NO_ENDS,
  FACES_NO_TOP,
  FACES_SIDES,
  FACES_X_TOP,
} from '@/scenery/chunk/sizedBox';
import { cityKit } from '@/scenery/city/CityKitMaterials';
import { BARRIER_START_RAMPS } from '@/scenery/kit/roadsidePieces';
import { SIGN_CELL, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { onSide } from '@/track/routeModel';
import type { PieceContext, Rail } from './pieceContext';
import { addBarrierNose, addLampFittings, every, wallMounted } from './roadFurniture';

/**
 * A function rather than a material, because the table of barriers is built once while the
 * materials arrive with each piece.
 */
type Paint = (piece: PieceContext) => Material;
/**
 * `y` is the middle of the rail, not its foot: a height of 0.8 at y 0.4 stands on the ground.
 * `offset` runs outward from the road's edge, in metres.
 */
type RailRow = readonly [paint: Paint, offset: number, width: number, height: number, y: number, faces?: number];

interface Barrier {
  rails: readonly RailRow[];
  /** Reflectors and signs are placed from this height. */
  top: number;
  /**
   * Drawn at the near tier alone, so a barrier must still read as one from its rails.
   */
  uprights?: (piece: PieceContext, side: number) => void;
}

const concrete: Paint = ({ k }) => k.concrete;
const concreteLight: Paint = ({ k }) => k.concreteLight;
const metal: Paint = ({ k }) => k.metal;
const wallPaint: Paint = ({ K }) => K.wallPaint;
const snowBank: Paint = ({ K }) => K.snowBank;

/**
 * Shared by `jersey` and `rock`, so a change here alters both.
 */
const JERSEY_BODY: RailRow = [concrete, 0.35, 0.5, 0.8, 0.4];
/**
 * Centred at 1.3 m, where the tops of the balusters end.
 */
const HANDRAIL: RailRow = [metal, 0.3, 0.06, 0.06, 1.3, FACES_NO_ENDS];

// biome-ignore format: one barrier per line
const BARRIERS = {
  jersey: { top: 0.9, rails: [JERSEY_BODY, [concreteLight, 0.35, 0.26, 0.14, 0.87]] },
  tall: { top: 1.2, rails: [[concrete, 0.4, 0.6, 1.1, 0.55], [concreteLight, 0.4, 0.3, 0.14, 1.17]] },
  wall: { top: 0.75, uprights: addBalusters, rails: [[wallPaint, 0.3, 0.4, 0.75, 0.375], HANDRAIL] },
  seawall: { top: 0.75, uprights: addBalusters, rails: [[concreteLight, 0.3, 0.4, 0.6, 0.3], HANDRAIL] },
  guard: { top: 0.85, uprights: addGuardPosts, rails: [[metal, 0.25, 0.1, 0.34, 0.66, FACES_NO_ENDS]] },
  curb: { top: 0.5, rails: [[concreteLight, 0.3, 0.4, 0.5, 0.25]] },
  meioFio: { top: 0.2, rails: [[() => cityKit().curb, 0.15, 0.3, 0.2, 0.1]] },
  rock: { top: 0.9, rails: [JERSEY_BODY, [({ K }) => K.berm, 1.5, 2.2, 1.3, 0.65], [({ K }) => K.grass, 1.5, 2.3, 0.12, 1.32]] },
  snowbank: { top: 0.85, rails: [[snowBank, 0.55, 0.9, 0.72, 0.36], [snowBank, 0.62, 0.55, 0.24, 0.8]] },
} as const satisfies Record<string, Barrier>;

/**
 * Taken from the table's own keys, which `satisfies` keeps exact; a new row there becomes a valid
 * kind at once.
 */
export type BarrierKind = keyof typeof BARRIERS;

/** Metres between reflectors and between hazard plates, by warning code. */
const REFLECTOR_SPACING: Readonly<Record<number, number>> = { [WARN.none]: 16, [WARN.ahead]: 8 };
/**
 * Used for each warning code that has no entry in the table above, so a code left out there gets
 * the densest reflectors.
 */
const URGENT_REFLECTOR_SPACING = 4;
/**
 * Having an entry here is also what gives a code its plates: `addBarrier` tests for the key before
 * it calls `addHazardPlates`.
 */
const PLATE_SPACING: Readonly<Record<number, number>> = { [WARN.next]: 3, [WARN.soon]: 6 };
/** A guard rail's face stands further out than a wall's. */
const GUARD_FACE_OFFSET = 0.18;
/** Lamp heads hang over the outer lane. */
const LAMP_HEAD_X = 6.6;

/**
 * Rails come first and at no particular tier; uprights, reflectors and warning signs are then
 * added according to distance tier, barrier kind and the warning on this side.
 */
export function addBarrier(piece: PieceContext, side: number, kind: BarrierKind): void {
  const { b, c } = piece;
  // The wider type is needed because the table's literal types lack `uprights` in some rows and
  // `faces` in some rails.
  const { rails, top, uprights }: Barrier = BARRIERS[kind];
  const warn = onSide(c.warn, side);
  for (const [paint, offset, width, height, y, faces] of rails) {
    piece.rail(side, paint(piece), { offset, width, height, y, faces });
  }
  b.atTier(TIER.near, () => uprights?.(piece, side));
  b.atTier(TIER.mid, () => {
    // The kerb is just 0.2 m high, too low to carry reflectors.
    if (kind !== 'meioFio') addReflectors(piece, side, kind, warn);
    if (warn in PLATE_SPACING) addHazardPlates(piece, side, kind, warn);
    if (warn === WARN.next || warn === WARN.here) addHazardBand(piece, side, top);
  });
  const ramp = BARRIER_START_RAMPS[kind];
  // A stretch gets its sloped nose once, on its first piece and at the near end (t = 0). Kinds
  // without an entry in the ramp table start bluntly.
  if (c.first && ramp) {
    const paint = ramp.kind === 'wall' ? wallPaint : concrete;
    addBarrierNose(piece, paint(piece), piece.ex(side, 0, ramp.offsetM), ramp.widthM, top);
  }
  // Stands outside the tier blocks above, so it is not tied to the near or mid tier.
  if (warn === WARN.here) addChevron(piece, side, top);
}

export interface LampPost {
  z: number;
  warm: boolean;
  height?: number;
  /** From the edge to the post. */
  reach?: number;
}

/**
 * `z` is local to the piece and negative ahead. The post follows the road's edge at that z, while
 * the head keeps a fixed distance from the road centre, so the span between them changes with the
 * shoulder.
 */
export function addLampPost(piece: PieceContext, side: number, { z, warm, height = 9, reach = 0.9 }: LampPost): void {
  const { b, k, K } = piece;
  const postX = piece.ex(side, piece.tOf(z), reach);
  const light = warm
    ? { head: K.warmHead, pool: K.warmPool, streak: K.warmStreak }
    : { head: K.coldHead, pool: K.coldPool, streak: K.coldStreak };
  b.deco(true);
  b.box([0.18, height, 0.18], k.dark, [postX, height / 2, z], { faces: FACES_SIDES });
  addLampFittings(piece, light, { postX, headX: side * LAMP_HEAD_X, z, height });
  // Ends what `deco(true)` began; without it the flag would carry over to whatever the builder
  // records next.
  b.deco(false);
}

/**
 * Each is 0.6 m tall around y 1, so it runs from 0.7 to 1.3 and ends inside the handrail, which
 * hides the missing top face.
 */
function addBalusters(piece: PieceContext, side: number): void {
  const baluster = boxFaces(0.05, 0.6, 0.05, FACES_NO_TOP);
  for (const z of every(2.4)) piece.onEdge(baluster, piece.k.dark, side, { z, offset: 0.3, y: 1 });
}

/**
 * Posts reach 0.76 m and stand behind a rail that spans 0.49 to 0.83, so their tops need no face.
 */
function addGuardPosts(piece: PieceContext, side: number): void {
  const post = boxFaces(0.14, 0.76, 0.08, FACES_SIDES);
  for (const z of every(4)) piece.onEdge(post, piece.k.dark, side, { z, offset: 0.4, y: 0.38 });
}

function addReflectors(piece: PieceContext, side: number, kind: BarrierKind, warn: number): void {
  const reflector = boxFaces(0.05, 0.1, 0.22, wallMounted(side) & ~BOX_FACE.ny);
  const material = warn === WARN.none ? piece.k.amber : piece.K.red;
  const offset = kind === 'guard' ? GUARD_FACE_OFFSET : 0.08;
  // Held 0.15 m below the top of low barriers: `curb`, 0.5 high, gets 0.35, while `jersey` at 0.9
  // gets the full 0.6.
  const y = Math.min(0.6, BARRIERS[kind].top - 0.15);
  for (const z of every(REFLECTOR_SPACING[warn] ?? URGENT_REFLECTOR_SPACING, 8)) {
    piece.onEdge(reflector, material, side, { z, offset, y });
  }
}

function addHazardPlates(piece: PieceContext, side: number, kind: BarrierKind, warn: number): void {
  const { top } = BARRIERS[kind];
  const offset = kind === 'guard' ? GUARD_FACE_OFFSET : 0.06;
  for (const z of every(PLATE_SPACING[warn], 3)) {
    piece.onEdge(boxPart(0.04, 0.22, 0.3), piece.K.yellow, side, { z, offset, y: top - 0.15 });
    // The black plate begins where the yellow one ends, 0.26 m below the top. On a `jersey` yellow
    // covers 0.64 to 0.86 and black 0.52 to 0.64.
    piece.onEdge(boxPart(0.042, 0.12, 0.3), piece.K.black, side, { z, offset: offset - 0.005, y: top - 0.32 });
  }
}

function addHazardBand(piece: PieceContext, side: number, top: number): void {
  const band: Rail = { offset: 0.3, width: 0.3, height: 0.12, y: top + 0.06 };
  // Slightly larger than the band, by 0.01 m in both width and height, so yellow covers black
  // without the faces flickering. Stripes 1 m long every 2 m leave equal black gaps.
  const stripe = boxFaces(0.31, 0.13, 1, FACES_X_TOP);
  piece.rail(side, piece.K.black, band);
  for (const z of every(2, 0.5)) piece.onEdge(stripe, piece.K.yellow, side, { z, offset: band.offset, y: top + 0.065 });
}

/** Stands where the shoulder has ended, and points back into the lanes. */
function addChevron(piece: PieceContext, side: number, top: number): void {
  const { b, k, K } = piece;
  const x = piece.ex(side, 1, 0.3);
  // Rises from the barrier's top, near the far end of the 48 m piece, so x is taken from the edge
  // at t = 1.
  b.box([0.1, 1.6, 0.1], k.dark, [x, top + 0.8, -47.4]);
  // Centred on its post, it would hang into the outer lane.
  b.add(signAtlasPlane(SIGN_CELL.chevron, 2.4, 0.6, side < 0), K.atlas, [x + 0.9 * side, top + 1.4, -47.25]);
}
