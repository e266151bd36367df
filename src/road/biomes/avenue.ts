/**
 * The avenue: a divided city road with palms on its median, pavements, landmarks, decks overhead and a bus corridor.
 * The steps run in the order of the keyed draws, so moving one changes every chunk.
 */
import { lightPoolDisc } from '@/render/effects/groundLights';
import { ASPHALT_REPEAT, lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import { addBarrier } from '@/road/pieces/barriers';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addBroadleafTree, addGround } from '@/road/pieces/pieceScenery';
import { DASH, every, STUD } from '@/road/pieces/roadFurniture';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { boxFaces, FACES_X_TOP, FACES_Z_TOP } from '@/scenery/chunk/sizedBox';
import { neonPools } from '@/scenery/city/CityKitMaterials';
import { addDeck } from '@/scenery/city/cityBuildings';
import { cityAtlasPlane } from '@/scenery/city/citySignAtlas';
import { addTwinLamp } from '@/scenery/city/cityStreetPieces';
import { CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import { LANE_WIDTH } from '@/track/tuning';
import { addImperialPalm, addLeftBlock, addRightBlock } from './avenueBuildings';
import { addCrossing, addExitMarkings, addTrafficIsland } from './avenueMarkings';
import { type AvenueSite, avenueSite, LEFT_OFFSET } from './avenueSite';
import { addEdgeStrip } from './edgeStrips';

const MEDIAN = {
  lampZ: -12,
  /** No palm stands this close to the lamp. */
  lampClearM: 3,
  /** By variant; low scenery has one at most of each. */
  palms: [2, 0, 3],
  trees: [2, 3, 0],
} as const;
/**
 * The middle of the platform along the chunk. The glass hall is 28 long, so it reaches from z -3
 * to -31.
 */
const STATION = { z: -17, offset: 2.4 } as const;

/**
 * The site is worked out once and handed to most steps, which take their random values from its
 * `draw`. The roles 'deck' and 'station' also matter inside `addMedian`, which leaves the palms
 * and trees out there, so a new role that builds over the median has to be added in both places.
 */
export function decorateAvenue(piece: PieceContext): void {
  const site = avenueSite(piece);
  const { role, first } = piece.c;
  // The open road's fields go on around its exit. Further in, the ground only shows between buildings, except on low
  // scenery: every other lot is empty there, and would be a hole in the night.
  addGround(piece, site.isExit || piece.low ? piece.k.ground : piece.k.dark);
  for (const side of SIDES) addBarrier(piece, side, 'meioFio');
  addRightPavement(site);
  addMedian(site);
  if (!site.isExit) addNeonGlow(site);
  addOppositeCarriageway(site);
  addLeftPavement(site);
  addLeftBlock(site);
  addRightBlock(site);
  addCrossing(site);
  if (first) addStreetName(site);
  if (site.isExit) addExitMarkings(site);
  if (role === 'ilha') addTrafficIsland(site);
  addDecks(site);
  if (role === 'station') addBusStation(piece);
}

/** Low scenery plants its pavements in every second chunk. */
const hasStreetTrees = ({ low, c }: PieceContext): boolean => !low || c.even;

/**
 * With `offset` as the middle of a strip, the grass runs from 0.3 to 1.9 and the pavement from 1.9
 * to 5.3, so they meet without a gap. Changing one width means moving its neighbour.
 */
function addRightPavement({ piece, city, draw, isExit }: AvenueSite): void {
  const { b, K, c } = piece;
  if (isExit) {
    piece.rail(1, city.grass, { offset: 4.4, width: 8.6, height: 0.16, y: 0.08 });
  } else {
    piece.rail(1, city.grass, { offset: 1.1, width: 1.6, height: 0.16, y: 0.08 });
    piece.rail(1, K.sidewalk, { offset: 3.6, width: 3.4, height: 0.18, y: 0.09 });
  }
  if (!isExit && c.variant === 0) {
    const dash = boxFaces(0.1, 0.012, 1.6, FACES_X_TOP);
    // Lies right on the pavement, whose top is at 0.18: this layer fills 0.18 to 0.192. The dashes
    // reach 0.196, just enough to show above it.
    piece.rail(1, city.ciclo, { offset: 3, width: 1.7, height: 0.012, y: 0.186 });
    b.atTier(TIER.mid, () => {
      for (const z of every(8, 1)) piece.onEdge(dash, city.cicloLine, 1, { z, offset: 3, y: 0.19 });
    });
  }
  if (!hasStreetTrees(piece)) return;
  const z = -draw(4, 22);
  // The offset 1.1 is the middle of the grass strip, so the tree stands in the grass and not on
  // the pavement.
  addBroadleafTree(piece, piece.ex(1, piece.tOf(z), 1.1), z, draw(1.1, 1.5), c.variant === 2 ? K.ipe : undefined);
}

function addMedian(site: AvenueSite): void {
  const { piece, city, medianX, underViaduct } = site;
  const { b, k, K, c } = piece;
  addEdgeStrip(piece, -1, city.grass, { from: LEFT_OFFSET.kerb, to: LEFT_OFFSET.medianEnd, y: 0.2 });
  if (!underViaduct && c.role !== 'deck' && c.role !== 'station') plantMedian(site);
  // Lamps stand in every second chunk, and not where a deck crosses at lamp height or above.
  if (!c.even || c.role === 'deck') return;
  const lamp = {
    pole: k.dark,
    head: K.warmHead,
    pool: K.warmPool,
    streak: K.warmStreak,
    streakShape: lightStreak(1.6, 18),
  };
  // `medianX` is negative, being left of the road. At -12 the right arm reaches 7, which ends at x
  // -5, and it ends there for any other median too.
  addTwinLamp(b, lamp, { x: medianX, z: MEDIAN.lampZ, reachRight: -medianX - 5, reachLeft: 6.4 });
}

function plantMedian(site: AvenueSite): void {
  const { piece, draw, medianX } = site;
  const { K, low, c } = piece;
  const spread = (counts: readonly number[]) => {
    const count = Math.min(counts[c.variant], low ? 1 : Number.POSITIVE_INFINITY);
    // A count of zero must give no slots, since the division would otherwise make the spacing
    // infinite.
    return count > 0 ? every(CHUNK_LENGTH / count) : [];
  };
  spread(MEDIAN.palms).forEach((slot, n) => {
    const z = slot + draw(-3, 3);
    // The place is drawn before this test, so a palm that is dropped has still used up that draw.
    // With the lamp at -12, one at -14 is dropped and one at -15 stays. The gap is kept in chunks
    // without a lamp too.
    if (Math.abs(z - MEDIAN.lampZ) < MEDIAN.lampClearM) return;
    // Variant 0 has palms right of the middle and trees left of it, so the two rows keep apart.
    // Variant 2 has no trees, and its palms take turns on both sides.
    const across = c.variant !== 2 ? 2.6 : n % 2 === 0 ? 2.8 : -2.8;
    addImperialPalm(site, medianX + across, z, [11, 15]);
  });
  spread(MEDIAN.trees).forEach((slot, n) => {
    const z = slot + draw(-4, 4);
    // Variant 1 has no palms, so its trees may stand anywhere up to 2.5 from the middle.
    const x = medianX - (c.variant === 1 ? draw(-2.5, 2.5) : 2.4);
    addBroadleafTree(piece, x, z, draw(1.3, 1.75), n % 2 === 0 ? undefined : K.crown2);
  });
}

/** The colour that a shop's neon throws on the pavement. */
function addNeonGlow({ piece: { b, k, emax }, draw }: AvenueSite): void {
  const pools = neonPools(k.glowTex);
  // Rounding down gives a valid index only while `draw` stays below its upper bound.
  const colour = pools[Math.floor(draw(0, pools.length))];
  withAmbiente(b, 'predios', () => b.add(lightPoolDisc(6, 10), colour, [emax(1) + 3.2, 0.2, -draw(6, 42) - 4]));
}

function addOppositeCarriageway({ piece, city }: AvenueSite): void {
  const { b, k } = piece;
  const { oppositeInner: inner, oppositeOuter: outer } = LEFT_OFFSET;
  // The repeats follow from the real size of the surface, so the asphalt keeps its grain if the
  // carriageway is made wider.
  const repeat = [(outer - inner) / ASPHALT_REPEAT.across, CHUNK_LENGTH / ASPHALT_REPEAT.along] as const;
  addEdgeStrip(piece, -1, k.asphalt, { from: inner, to: outer, y: 0, repeat });
  for (const offset of [inner + 0.45, outer - 0.45]) {
    piece.rail(-1, k.line, { offset, width: 0.16, height: 0.02, y: 0.012 });
  }
  // Each kerb is 0.3 wide and centred 0.15 outside the asphalt, so its inner face touches the edge
  // exactly.
  for (const offset of [inner - 0.15, outer + 0.15]) {
    piece.rail(-1, city.curb, { offset, width: 0.3, height: 0.2, y: 0.1 });
  }
  const dash = boxFaces(0.14, 0.02, DASH.length, FACES_X_TOP);
  const stud = boxFaces(...STUD.size, FACES_Z_TOP);
  b.atTier(TIER.mid, () => {
    // Three dividing lines make four lanes. The outer edges have their solid lines from the loop
    // above.
    for (const lane of [1, 2, 3]) {
      const offset = inner + 0.4 + LANE_WIDTH * lane;
      for (const z of DASH.centresZ) piece.onEdge(dash, k.line, -1, { z, offset, y: 0.012 });
      for (const z of [-15, -39]) piece.onEdge(stud, k.bright, -1, { z, offset, y: STUD.y });
    }
  });
}

function addLeftPavement({ piece, draw, oppositeOuter }: AvenueSite): void {
  const { K } = piece;
  piece.rail(-1, K.grass, { offset: LEFT_OFFSET.oppositeOuter + 0.9, width: 1.2, height: 0.16, y: 0.08 });
  piece.rail(-1, K.sidewalk, { offset: LEFT_OFFSET.oppositeOuter + 3.2, width: 3.4, height: 0.18, y: 0.09 });
  // The strips above are placed by their offset from the road's edge, but a tree wants an x, so
  // this uses the site's `oppositeOuter` and not the one in `LEFT_OFFSET`. Adding 0.9 to either
  // leads to the middle of the grass.
  if (hasStreetTrees(piece)) addBroadleafTree(piece, -(oppositeOuter + 0.9), -draw(8, 40), draw(1, 1.4), K.ipe);
}

function addStreetName({ piece: { b, k, emax }, city }: AvenueSite): void {
  const x = emax(1) + 1;
  b.box([0.1, 3.4, 0.1], k.dark, [x, 1.7, -8]);
  // The plate hangs 0.06 in front of the pole's middle. The pole is 0.1 thick, so the plate clears
  // its face by 0.01 and does not flicker against it.
  b.add(cityAtlasPlane('street', 2.8, 0.7), city.atlas, [x, 3.2, -7.94]);
}

/**
 * At most one deck per chunk. The viaduct's own is built only where the chunk has no role, so it
 * never covers a station or an island, and its place changes between even and odd chunks.
 */
function addDecks({ piece, underViaduct, medianX, oppositeOuter }: AvenueSite): void {
  const { b, k, c, emax } = piece;
  const across = { edges: [emax(-1), emax(1)], medianX, farX: -oppositeOuter } as const;
  if (c.role === 'deck') addDeck(b, k, { ...across, z: MID_Z, width: 22 });
  else if (underViaduct && c.role === '') addDeck(b, k, { ...across, z: c.even ? -16 : -30, width: 18 });
}

function addBusStation({ b, k, K, ex }: PieceContext): void {
  const { z, offset } = STATION;
  const x = ex(-1, 0.3, offset);
  b.box([3.4, 0.4, 30], K.sidewalk, [x, 0.2, z]);
  // The parts stack up from the ground: the platform ends at 0.4, the glass fills 0.4 to 2.8, and
  // the roof starts at 2.825. Raising one means raising those above it.
  b.box([2.6, 2.4, 28], K.glass, [x - 0.2, 1.6, z]);
  b.box([3.4, 0.25, 31], k.dark, [x - 0.2, 2.95, z]);
  b.box([0.15, 0.1, 27], K.warmHead, [x + 1.2, 2.75, z]);
  b.add(lightPoolDisc(5, 30), K.warmPool, [x + 1.5, 0.03, z]);
  // Without its frames the glass hall is one blank block.
  b.atTier(TIER.mid, () => {
    // Nine frames, from one end of the 28 long hall to the other. They are 0.1 wider than the
    // glass and so stand out 0.05 on each side.
    for (let along = -14; along <= 14; along += 3.5) b.box([2.7, 2.4, 0.12], k.dark, [x - 0.2, 1.6, z + along]);
  });
}
