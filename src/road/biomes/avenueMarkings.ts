/** What is painted on the avenue and raised from it: crossings, the worn gore of the highway exit, the island. */
import { ISLAND_SETTINGS } from '@/road/hazards/islandRide';
import { every, LANE_CENTRE_X } from '@/road/pieces/roadFurniture';
import { WARN } from '@/road/route/lanePlan';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACES_NO_BOTTOM } from '@/scenery/chunk/sizedBox';
import { addCrosswalk, addRoadArrow, addTrafficLight } from '@/scenery/city/cityStreetPieces';
import { SIGN_CELL, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';
import { type AvenueSite, LEFT_OFFSET } from './avenueSite';

/**
 * `at` is the fraction of the chunk's length at which the road's edges are read for the zebra, so
 * it has to move along with `zebraZ`.
 */
const CROSSING = { zebraZ: -30, stopLineZ: -25.8, signalZ: -25.4, arrowZ: -14, at: 0.62 } as const;
/** The two lines that part the exit lane from the others, until they meet at `meetZ`. */
const GORE = { linesX: [2.95, 4.35], lineWidth: 0.15, hatchWidth: 1, meetZ: -30 } as const;
const ISLAND_TRIM = { kerb: 0.3, plates: 6 } as const;
/**
 * Height of the centre of paint boxes 0.02 thick: they span 0.004 to 0.024, so their undersides
 * stay just clear of y = 0.
 */
const PAINT_Y = 0.014;
const FLAT = { faces: FACES_NO_BOTTOM } as const;

export function addCrossing({ piece, city, underViaduct, isExit }: AvenueSite): void {
  const { b, k, c, ex, emax } = piece;
  // Crossings are kept off anything special: a role, a warning at either place in `warn`, the
  // viaduct, the exit or the first chunk. Of the plain chunks, only odd ones of variant 1 get one.
  const isPlain = c.role === '' && c.warn.every((code) => code === WARN.none) && !underViaduct && !isExit && !c.first;
  if (!isPlain || c.variant !== 1 || c.even) return;
  const { zebraZ, stopLineZ, signalZ, arrowZ, at } = CROSSING;
  addCrosswalk(b, ex(-1, at), ex(1, at), zebraZ);
  // The opposite carriageway gets its own zebra, 0.3 m inside both of its edges, so the median
  // between the two stays unpainted.
  addCrosswalk(b, ex(-1, at, LEFT_OFFSET.oppositeOuter - 0.3), ex(-1, at, LEFT_OFFSET.oppositeInner + 0.3), zebraZ);
  b.box([2 * ROAD_HALF_WIDTH, 0.02, 0.4], city.paint, [0, PAINT_Y, stopLineZ], FLAT);
  for (const x of LANE_CENTRE_X) addRoadArrow(b, x, arrowZ);
  addTrafficLight(b, k.dark, { side: 1, x: emax(1) + 1, z: signalZ }, 1.2);
  addTrafficLight(b, k.dark, { side: -1, x: emax(-1) + 1, z: signalZ }, -(emax(-1) + 0.2));
}

export function addExitMarkings(site: AvenueSite): void {
  const { b, c } = site.piece;
  b.atTier(TIER.mid, () => {
    if (c.role.startsWith('gore')) for (const x of GORE.linesX) addWornLine(site, x, c.role === 'gore0' ? -4 : 0);
    if (c.role === 'juncao') addGoreTip(site);
    if (c.role === 'juncao' || c.role === 'acel') addMergeLine(site, c.role === 'juncao' ? GORE.meetZ : 0);
  });
}

/** Runs to the end of the chunk, in pieces that are whole, faded or gone. */
function addWornLine({ piece: { b }, city, draw }: AvenueSite, x: number, fromZ: number): void {
  // The loop stops once half a metre or less is left. A piece is therefore always longer than 0.5
  // m, which keeps `z` moving and the painted length positive after 0.15 is taken off for the gap.
  for (let z = fromZ; z > 0.5 - CHUNK_LENGTH; ) {
    const length = Math.min(draw(1.2, 4.5), z + CHUNK_LENGTH);
    const wear = draw();
    const centreZ = z - length / 2;
    // Wear of 0.45 or more is whole paint, above 0.22 is a thinner, slightly shifted line, and the
    // rest stays bare while still using up its length.
    if (wear >= 0.45) {
      b.box([GORE.lineWidth, 0.02, length - 0.15], city.paint, [x, PAINT_Y, centreZ], FLAT);
    } else if (wear > 0.22) {
      b.box(
        [0.6 * GORE.lineWidth, 0.02, length - 0.15],
        city.paintWorn,
        [x + draw(-0.04, 0.04), PAINT_Y, centreZ],
        FLAT,
      );
    }
    z -= length;
  }
}

function addGoreTip({ piece, city, draw }: AvenueSite): void {
  for (const z of every(1.6, 1)) {
    // The hatching narrows in step with the two lines: 1 m at z = 0, 0.5 m at -15. Once it would
    // be thinner than a line, past -25.5, the loop ends.
    const width = GORE.hatchWidth * (1 - z / GORE.meetZ);
    if (width < GORE.lineWidth) break;
    const wear = draw();
    if (wear < 0.3) continue;
    const [bar, paint] = wear < 0.55 ? [width / 2, city.paintWorn] : [width, city.paint];
    // 3.65 is halfway between the two lines at the start of the chunk.
    piece.b.box([bar, 0.02, 0.35], paint, [3.65, PAINT_Y, z], { ...FLAT, yaw: 0.6 });
  }
  // Both lines run to the same point at x = LANE_WIDTH, where the merge line takes over.
  for (const x of GORE.linesX) {
    piece.beam(city.paint, [x, 0], [LANE_WIDTH, GORE.meetZ], {
      ...FLAT,
      width: GORE.lineWidth,
      height: 0.02,
      y: PAINT_Y,
    });
  }
}

function addMergeLine({ piece: { b }, city, draw }: AvenueSite, fromZ: number): void {
  for (const z of every(4, 1 - fromZ)) {
    // A quarter of the dashes are missing, the next quarter are short and faded, and the others
    // are 2 m long.
    const wear = draw();
    if (wear < 0.25) continue;
    const [length, paint] = wear < 0.5 ? [1.1, city.paintWorn] : [2, city.paint];
    b.box([0.3, 0.02, length], paint, [LANE_WIDTH, PAINT_Y, z - 1], FLAT);
  }
}

/** Takes the right lane before the viaduct; cars that miss it ride over it. */
export function addTrafficIsland({ piece: { b, k, K }, city }: AvenueSite): void {
  const { x0: left, x1: right, fromM, toM, height } = ISLAND_SETTINGS;
  const { kerb, plates } = ISLAND_TRIM;
  // The settings count metres forwards while z falls in that direction, so both are negated. nearZ
  // is then the larger, and the length comes out positive.
  const [nearZ, farZ] = [-fromM, -toM];
  const [width, length] = [right - left, nearZ - farZ];
  const [x, z] = [(left + right) / 2, (nearZ + farZ) / 2];
  b.box([width - kerb, 0.2, length - kerb], K.grass, [x, 0.1, z], FLAT);
  // Kerbs are centred half their own thickness inside the outline, so their outer faces match the
  // island's edges. On a 3 m width, 0.3 m kerbs stand at 1.35 either side of the centre.
  for (const end of [-1, 1]) {
    b.box([kerb, height, length], city.curb, [x + (end * (width - kerb)) / 2, height / 2, z], FLAT);
    b.box([width, height, kerb], city.curb, [x, height / 2, z + (end * (length - kerb)) / 2], FLAT);
  }
  for (let n = 0; n < plates; n++) {
    // Splits the width into equal cells and takes the middle of each: with 3.6 m and 6 plates,
    // 0.3, 0.9, 1.5 and so on from the left edge.
    const plateX = left + (width * (n + 0.5)) / plates;
    b.box([0.585, 0.012, 0.32], n % 2 === 0 ? K.yellow : K.black, [plateX, 0.226, nearZ - kerb / 2], {
      faces: BOX_FACE.py | BOX_FACE.pz,
    });
  }
  b.atTier(TIER.mid, () => {
    // The slanted bars are painted on the road at fixed places, so they don't follow the island if
    // its settings change.
    for (const barZ of [-7, -5.6, -4.2, -2.8, -1.4]) {
      b.box([3.15, 0.02, 0.35], city.paintYellow, [x, PAINT_Y, barZ], { ...FLAT, yaw: 0.5 });
    }
  });
  b.box([0.08, 2.4, 0.08], k.dark, [7.5, 1.42, -9.2]);
  b.add(signAtlasPlane(SIGN_CELL.chevron, 1.4, 0.45, true), K.atlas, [7.5, 2.52, -9.14]);
}
