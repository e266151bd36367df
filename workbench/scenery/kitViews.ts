// Small arrangements of the scenery kits' pieces beside a stretch of road, each with the place to look at it from.
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { type Biomas3PartName, biomas3Part } from '@/road/stretches/biomeModels';
import { tunnelKit, tunnelShell, vaultHeightAt } from '@/road/stretches/tunnel/tunnelKit';
import type { ChunkBuilder, Point } from '@/scenery/chunk/ChunkBuilder';
import { FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { cityKit } from '@/scenery/city/CityKitMaterials';
import { addDeck, addPosto, addResidence, addShopping, addStoreBlock, addTeatro } from '@/scenery/city/cityBuildings';
import {
  addCrosswalk,
  addFencedLawn,
  addLedBoard,
  addLedTower,
  addPalm,
  addRailWall,
  addRoadArrow,
  addTrafficLight,
  addTwinLamp,
} from '@/scenery/city/cityStreetPieces';
import { addStreetFurniture, facadeBox, storefrontRow } from '@/scenery/city/StreetKit';
import { facingRoad, flatPlane, groundStrip } from '@/scenery/kit/kitGeometry';
import { addEmbauba, addSnowRoadside, addWarningBoard } from '@/scenery/kit/roadsidePieces';
import { type SceneryKitMaterials, sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { addTiered, sceneryShapes } from '@/scenery/kit/sceneryShapes';
import { signAtlasPlane } from '@/scenery/kit/signAtlas';
import { bushGeometry } from '@/scenery/props/bushes';
import { addRidge, coconutCluster, frondCrown } from '@/scenery/props/treeCrowns';
import { palmTrunkGeometry } from '@/scenery/props/trees';

/**
 * Points are [x, y, z]. The middle of the road is x = 0, and the road runs away from the viewer
 * towards negative z.
 */
interface KitView {
  from: Point;
  toward: Point;
  build(b: ChunkBuilder, k: WorldMaterials, K: SceneryKitMaterials): void;
}

/**
 * Half the width of the asphalt, which is therefore 18 wide. Pieces at the roadside are placed
 * from this number, so a wider road moves them too.
 */
const EDGE_X = 9;
/**
 * The x of the road's edge on one side, moved outwards by `extra`: side 1 with extra 2 gives 11,
 * side -1 gives -11. The place along the road is ignored because this road is straight.
 */
const ex = (side: number, _t: number, extra = 0) => side * (EDGE_X + extra);

/** The road that every view stands beside, with its lamps. */
export function addKitRoad(b: ChunkBuilder, k: WorldMaterials, lamps: boolean): void {
  const { warmHead, warmPool, warmStreak } = sceneryKit(k);
  const lamp = { pole: k.dark, head: warmHead, pool: warmPool, streak: warmStreak, streakShape: flatPlane(1.6, 18) };
  // The ground also runs beneath the road, so it lies 0.06 lower. At the same height the two
  // planes would flicker through each other.
  b.add(flatPlane(600, 500, 50, 40), k.ground, [0, -0.06, -200]);
  b.add(flatPlane(2 * EDGE_X, 500, 2.5, 62), k.asphalt, [0, 0, -200]);
  for (let z = 0; z > -240; z -= 12) {
    // The lines lie 0.01 above the asphalt for the same reason. They stand 3.6 apart, which puts
    // the middles of the inner lanes at 1.8 on either side.
    for (const x of [-3.6, 0, 3.6]) b.add(flatPlane(0.14, 3.6), k.line, [x, 0.01, z]);
    // A remainder takes the sign of the dividend in JavaScript, hence -12 and not 24. It matches z
    // = -12, -48, -84 and so on to -228, one lamp for every third row of lines.
    if (lamps && z % 36 === -12) addTwinLamp(b, lamp, { x: -EDGE_X - 1, z, reachRight: 4, reachLeft: 3 });
  }
}

/**
 * A name without a model is passed over silently, so the rest of the view still gets built and the
 * piece is merely absent from the picture.
 */
function addPart(
  b: ChunkBuilder,
  name: Biomas3PartName,
  material: WorldMaterials['dark' | 'ground' | 'line'],
  at: Point,
) {
  const part = biomas3Part(name);
  if (part) b.add(part, material, at);
}

/**
 * `satisfies` checks each view against KitView but keeps the exact names as keys, which a plain
 * type annotation would widen to string.
 */
export const KIT_VIEWS = {
  street: {
    from: [1, 2.4, 4],
    toward: [13, 5, -26],
    build(b, k, K) {
      // Five wide and centred 2.5 beyond the edge, so the pavement runs from the asphalt at 9 to
      // the house fronts at 14. Its centre is at half its height, which rests it on the ground.
      b.box([5, 0.18, 160], k.sidewalk, [EDGE_X + 2.5, 0.09, -70]);
      for (let block = 0; block < 8; block++) {
        // Houses 16 long stand 17 apart, leaving a gap of 1. The remainder makes neighbours differ
        // in height without chance: blocks 0 to 3 are 19, 32, 21 and 34 high, and the picture is
        // the same each time.
        const [z, height] = [-8 - 17 * block, 19 + ((block * 13) % 24)];
        // The house is 14 wide around x = 21, so its front is at 14, where the shop row goes. Half
        // the height as y sets its foot on the ground.
        b.add(facadeBox(14, height, 16, FACES_SIDES, block), k.street.cityFacades[block % 3], [21, height / 2, z]);
        storefrontRow(b, k.street, { side: 1, x: 14, z, length: 16 });
        // At 13.92 the sign stands 0.08 in front of the facade. In the same plane the two would
        // fight for the same pixels.
        b.add(signAtlasPlane(block, 7, 1.75), K.atlas, [13.92, 4.5, z], { yaw: facingRoad(1) });
      }
      const pavement = { side: 1, x: EDGE_X + 0.9 };
      const borrowed = { metal: k.dark, signs: K.atlas };
      addStreetFurniture(b, k.street, borrowed, { ...pavement, z: -17, kind: 'shelter' });
      addStreetFurniture(b, k.street, borrowed, { ...pavement, z: -6, kind: 'telephone' });
    },
  },
  avenue: {
    from: [0, 2.8, 8],
    toward: [2, 7, -40],
    // Calls that take a `side` get x as a positive distance from the middle, with the sign in
    // `side`. The boards, the tower and the palms have no `side` and take a signed x.
    build(b, k) {
      addTrafficLight(b, k.dark, { side: 1, x: 10, z: -18 }, 1);
      addCrosswalk(b, -7.2, 7.2, -20);
      // The middles of four lanes of 3.6, between the lines that addKitRoad draws. The crossing
      // from -7.2 to 7.2 spans the same four lanes.
      for (const x of [-5.4, -1.8, 1.8, 5.4]) addRoadArrow(b, x, -6);
      addStoreBlock(b, k.dark, { side: 1, x: 17, z: -28, length: 26, shop: 1 });
      addResidence(b, k.beacon, { side: -1, x: 24, z: -48, width: 16, depth: 18, height: 42, white: false });
      addResidence(b, k.beacon, { side: 1, x: 20, z: -62, width: 16, depth: 18, height: 54, white: true });
      addRailWall(b, k.metal, { side: -1, x: 14, z0: -24, z1: -60 });
      addFencedLawn(b, { side: -1, x: 13, z: -10, length: 26, depth: 20 });
      addLedBoard(b, k.dark, k.lampHead, { x: -19, z: -26 }, false);
      addLedTower(b, { x: 13, z: -46 }, true);
      // The z doubles as the yaw, so that three palms of equal height are not turned alike.
      for (const z of [-34, -52, -70]) addPalm(b, k.palm, { x: -12, z, height: 12, yaw: z });
      addDeck(b, k, { z: -90, width: 22, edges: [EDGE_X, EDGE_X], medianX: -14, farX: -30 });
    },
  },
  landmarks: {
    from: [0, 2.8, 10],
    toward: [0, 20, -80],
    build(b, k, K) {
      addTeatro(b, k, K.warmPool, { side: -1, x: 52, z: -65 });
      addShopping(b, k, K.coldPool, { side: 1, x: 22, z: -95 });
    },
  },
  posto: {
    from: [3, 2.4, 8],
    toward: [22, 4, -22],
    build: (b, k, K) => addPosto(b, k, K.coldPool, { side: 1, x: 11, z: -24 }),
  },
  trees: {
    from: [2, 2.6, 6],
    toward: [14, 5, -28],
    build(b, k, K) {
      // Each variant gets its own z, at -14, -23 and -32, with a conifer 6 further back. The trunk
      // is 3.4 high around y = 1.7, so it stands on the ground and its crown is centred 1 above
      // its top.
      [K.crown, K.ipe, K.crown2].forEach((leaves, variant) => {
        const z = -14 - 9 * variant;
        b.box([0.3, 3.4, 0.3], k.trunk, [16, 1.7, z]);
        b.add(bushGeometry(variant), leaves, [16, 4.4, z], { scale: 2.2 });
        addTiered(b, sceneryShapes().conifer, K.pine, [27, 5, z - 6], { scale: 1.5 });
      });
      // Trunk, crown and nuts are separate pieces that share x and z. The crown and the nuts also
      // share their height, so move them together.
      b.add(palmTrunkGeometry(), k.trunk, [19, 3.5, -8]);
      b.add(frondCrown(), k.palm, [19, 6.95, -8]);
      b.add(coconutCluster(), k.trunk, [19, 6.95, -8]);
      addEmbauba({ b, k }, cityKit().palmito, [13, 0, -42], 1);
      // `ex` goes along with the builder so that the board finds the edge of this straight road.
      addWarningBoard({ b, k, ex }, 1, -9, ['DECLIVE ACENTUADO', 'USE FREIO MOTOR'], '#f2c21b', '#111111');
      addRidge(b, K.ridge, { radius: 90, height: 120, seed: 0.37 }, [110, 57, -150]);
    },
  },
  snow: {
    from: [0, 2.6, 6],
    toward: [4, 6, -40],
    build(b, k, K) {
      const { pineLayer, snowCap, snowMounds } = sceneryShapes();
      addSnowRoadside(b, k, 0.8, EDGE_X);
      b.add(groundStrip(-EDGE_X, 0, 0, -60, 3, 5), K.snow, [0, 0, 0]);
      // The wall is centred at half its height of 4.5, so it stands on the ground, and it runs
      // from z = 0 to z = -90, two wide, starting 1 beyond the asphalt.
      b.box([2, 4.5, 90], K.snowWall, [EDGE_X + 2, 2.25, -45]);
      // Twelve mounds, 4 apart, take three shapes in turn. They sit on the left edge, opposite the
      // wall.
      for (let i = 0; i < 12; i++) b.add(snowMounds[i % 3], K.snowBank, [-EDGE_X, 0, -4 * i]);
      for (let layer = 0; layer < 3; layer++) {
        // Each layer is higher and smaller than the one before: y is 2.4, 3.85 and 5.3, the scale
        // 2.3, 1.7 and 1.1. The lift of the snow cap follows the scale, so it sits equally deep on
        // each layer: 1.035 above the lowest, 0.495 above the topmost.
        const [y, scale] = [2.4 + 1.45 * layer, 2.3 - 0.6 * layer];
        addTiered(b, pineLayer, K.snowPine, [-13, y, -22], { scale });
        addTiered(b, snowCap, K.snowBank, [-13, y + 0.45 * scale, -22], { scale });
      }
      addRidge(b, K.snowRidge, { radius: 90, height: 140, seed: 0.6, pointed: true }, [-90, 67, -170]);
    },
  },
  tunnel: {
    from: [-2, 2.6, 24],
    toward: [2, 7, -20],
    build(b, k) {
      const { painel, abobada, projetado, breu, verde } = tunnelKit();
      for (const wall of tunnelShell().walls) b.add(wall, painel, [0, 0, 0]);
      b.add(tunnelShell().vault, abobada, [0, 0, 0]);
      addPart(b, 'tn_portal', projetado, [0, 0, 0]);
      addPart(b, 'tn_portal_aro', k.concrete, [0, 0, 0]);
      // The three pieces of the niche differ in material, not in place. They share one point and
      // must be moved together.
      addPart(b, 'tn_nicho', k.concreteLight, [8.8, 0.3, -6]);
      addPart(b, 'tn_nicho_fundo', breu, [8.8, 0.3, -6]);
      addPart(b, 'tn_nicho_sos', verde, [8.8, 0.3, -6]);
      for (const x of [-3.4, 3.4]) {
        // The fan's height is taken from the vault at its own x, so it stays 1.6 below the ceiling
        // if the curve changes. Its mouth repeats the same point.
        addPart(b, 'tn_ventilador', k.metal, [x, vaultHeightAt(x) - 1.6, -6]);
        addPart(b, 'tn_ventilador_boca', breu, [x, vaultHeightAt(x) - 1.6, -6]);
      }
    },
  },
  bridge: {
    from: [3, 2.6, 6],
    toward: [0, 24, -80],
    build(b, k, K) {
      // A lamp or light part is a model of its own, so that it can have a glowing material, and is
      // placed at the very point of the part it belongs to.
      addPart(b, 'pt_torre', K.monument, [0, 0, -130]);
      addPart(b, 'pt_torre_luz', K.uplight, [0, 0, -130]);
      addPart(b, 'ds_poste', k.dark, [-EDGE_X, 0, -16]);
      addPart(b, 'ds_poste_luz', K.coldHead, [-EDGE_X, 0, -16]);
      addPart(b, 'vd_cabeca', k.concrete, [26, 13, -36]);
      addPart(b, 'vd_coluna', k.concrete, [26, 10, -36]);
      // Sixteen pieces, from z = 2 to z = -58. The barrier on the right and its railing share a
      // place; the parapet runs along the left edge.
      for (let z = 2; z > -60; z -= 4) {
        addPart(b, 'gc_jersey', k.concrete, [EDGE_X - 2, 0, z]);
        addPart(b, 'gc_grade', k.metal, [EDGE_X - 2, 0, z]);
        addPart(b, 'pt_parapeito', k.metal, [-EDGE_X, -0.5, z]);
      }
    },
  },
} satisfies Record<string, KitView>;
