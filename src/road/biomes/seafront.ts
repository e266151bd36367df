/** The seafront: a wave-patterned promenade, palms, sand and sea on the left; a wall of flats under hills on the right. */
import { SphereGeometry } from 'three';
import { randRange } from '@/base/maths';
import { GROUND } from '@/road/chunk/roadShapes';
import { addBarrier, addLampPost } from '@/road/pieces/barriers';
import { lineUp } from '@/road/pieces/buildings';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addGround, addHill, addPalmTree, addPlainBuilding } from '@/road/pieces/pieceScenery';
import { withAmbiente } from '@/scenery/ambiente';
import { FACES_NO_BOTTOM } from '@/scenery/chunk/sizedBox';
import { storefrontRow } from '@/scenery/city/StreetKit';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { addEdgeStrip } from './edgeStrips';

/** Where each band begins, in metres outside the left edge. */
const SHORE = { promenade: 0.5, sand: 8, sea: 34, horizon: 454 } as const;
/**
 * The setback equals the outer edge of the sidewalk, which is centred at 3.4 with a width of 5.2
 * and so ends at 6. Change them together, or a gap opens before the shops.
 */
const FLATS = { setBack: 6, length: [14, 20], width: [12, 18], alley: [2, 5], lastStartZ: -42 } as const;
/**
 * Half a sphere of radius 40 stretched by 2.1 is 84 m high.
 */
const ISLAND = { radius: 40, stretch: 2.1 } as const;

export function decorateSeafront(piece: PieceContext): void {
  const { b, k, K, c, low, emax } = piece;
  addBarrier(piece, -1, 'seawall');
  addBarrier(piece, 1, 'guard');
  addShore(piece);
  // The setback keeps the trunks on the promenade, which reaches from 0.5 to 8 m.
  for (let palms = low ? 1 : 3; palms > 0; palms--) {
    addPalmTree(piece, -(emax(-1) + randRange(5.1, 7.4)), -randRange(3, 45));
  }
  if (c.even) addLampPost(piece, -1, { z: 0, warm: true, height: 8.5, reach: 0.9 });
  else addLampPost(piece, 1, { z: -24, warm: true, height: 8.5, reach: 1.1 });
  if (c.variant === 0 && !low) withAmbiente(b, 'beira', () => addKiosk(piece));

  // Level ground is laid on the right half alone, since the sand and the sea on the left lie below
  // zero and would be covered.
  addGround(piece, k.ground, ROAD_HALF_WIDTH, GROUND.width / 2);
  piece.rail(1, K.sidewalk, { offset: 3.4, width: 5.2, height: 0.16, y: 0.08 });
  addFlats(piece);

  // Low scenery stops before the distant shapes. Otherwise variant 0 gets a hill, variant 1
  // nothing, and variant 2 both a hill and the island.
  if (low) return;
  if (c.variant !== 1)
    addHill(piece, randRange(170, 260), -randRange(0, CHUNK_LENGTH), randRange(60, 90), randRange(90, 160));
  if (c.variant === 2) withAmbiente(b, 'relevo', () => addIslandPeak(piece));
}

function addShore(piece: PieceContext): void {
  const { k, K } = piece;
  const { promenade, sand, sea, horizon } = SHORE;
  addEdgeStrip(piece, -1, K.calcadao, { from: promenade, to: sand, y: 0.16, repeat: [7.4 / 3, 16] });
  // The beach runs down into the water: level, it would hide the surf behind its own edge.
  addEdgeStrip(piece, -1, k.sand, { from: sand - 0.5, to: sea + 0.5, y: -0.12, outerY: -0.56 });
  // The line of surf spans 33.8 to 34.6 m and hides the seam at 34.
  piece.rail(-1, k.line, { offset: sea + 0.2, width: 0.8, height: 0.04, y: -0.5 });
  addEdgeStrip(piece, -1, k.sea, { from: sea, to: horizon, y: -0.55, repeat: [14, 1.6] });
}

function addKiosk({ b, k, K, emax }: PieceContext): void {
  // At 16 m the kiosk stands on the sloping sand. Its base at -0.32 is a little below the sand
  // there, so no light shows under it, and the roof rests exactly on its top at 2.28.
  const [x, z] = [-(emax(-1) + 16), -30];
  b.box([3.2, 2.6, 3.2], K.kiosk, [x, 0.98, z], { faces: FACES_NO_BOTTOM });
  b.box([4.4, 0.25, 4.4], k.dark, [x, 2.405, z]);
  b.box([3.3, 0.5, 0.1], K.shopGlow[0], [x, 1.48, z + 1.65]);
}

function addFlats(piece: PieceContext): void {
  const { b, k, low } = piece;
  const distance = piece.emax(1) + FLATS.setBack;
  lineUp(FLATS, randRange, (startZ, depth) => {
    // The row hands out the near end of each building, while a plot wants its centre: a start at
    // -5 with a depth of 16 gives z -13. The shops take the same z, distance and length, so they
    // fit the front of their building.
    const z = startZ - depth / 2;
    withAmbiente(b, 'predios', () => {
      const [width, height] = [randRange(...FLATS.width), randRange(18, low ? 30 : 46)];
      addPlainBuilding(piece, { side: 1, distance, z, depth, width, height });
      storefrontRow(b, k.street, { side: 1, x: distance, z, length: depth });
    });
  });
}

/** A bare granite dome out at sea. */
function addIslandPeak({ b, k }: PieceContext): void {
  // The shape is kept under a fixed key, so it must not depend on the piece: anything random
  // belongs in the position below.
  const dome = kitGeometry('islandPeak', () =>
    markNoSlice(new SphereGeometry(ISLAND.radius, 10, 6, 0, 2 * Math.PI, 0, Math.PI / 2).scale(1, ISLAND.stretch, 1)),
  );
  // The open foot of the dome sits at -4, well under the sea at -0.55, which hides its rim and
  // leaves a peak of 80 m.
  b.add(dome, k.mountain, [-randRange(260, 320), -4, -randRange(0, CHUNK_LENGTH)]);
}
