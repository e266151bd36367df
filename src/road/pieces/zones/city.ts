/** The city centre: barriers, pavements, and a wall of towers with shops and neon signs at their feet. */
import { forkHash } from '@/base/hashes';
import { randRange } from '@/base/maths';
import { GROUND, lightStreak, MID_Z } from '@/road/chunk/roadShapes';
import { addBuildingBlock, type BuildingPlot, lineUp } from '@/road/pieces/buildings';
import { wallMounted } from '@/road/pieces/roadFurniture';
import { withAmbiente } from '@/scenery/ambiente';
import { addStreetFurniture, storefrontRow } from '@/scenery/city/StreetKit';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { facingRoad, flatPlane } from '@/scenery/kit/kitGeometry';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { STORE_SIGNS, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import type { ZoneContext } from './zoneContext';
import { addConcreteBarriers, addEdgeBeam, addStreetLamp } from './zoneEdges';

/** In metres. */
const BLOCKS = {
  /** From the edge of the road to the fronts. */
  setBack: 5.5,
  length: [12, 20],
  width: [14, 24],
  height: [18, 70],
  lowHeight: [18, 40],
  alley: [1.5, 5],
  lastStartZ: -42,
} as const;
/**
 * The chance is tried once for each building plot. The tube frame runs 0.12 m outside the edges of
 * the name panel.
 */
const NEON = { chance: 0.55, tube: 0.06, margin: 0.12 } as const;

export function dressCity(zone: ZoneContext): void {
  const { b, k, road, edge } = zone;
  addConcreteBarriers(zone);
  addStreetLamp(zone, -1);
  addStreetLamp(zone, 1, MID_Z);
  const paving = kitGeometry('paving', () => flatPlane(GROUND.width, CHUNK_LENGTH));
  b.add(paving, k.dark, [0, GROUND.y, MID_Z]);

  for (const side of SIDES) {
    addEdgeBeam(zone, side, k.sidewalk, { offset: 3.15, width: 4.7, height: 0.18, y: 0.09 });
    // Variants 0 and 2 put the street furniture at -12, variant 1 at -32.
    const z = -12 - 20 * (road.variant % 2);
    // Adding the side flips the parity, so the two pavements of a chunk get different kinds. With
    // variant 0 on an even chunk the left sum is 1, a telephone, and the right sum is 2, a
    // shelter.
    const kind = (road.variant + Number(side > 0) + Number(road.even)) % 2 === 0 ? 'shelter' : 'telephone';
    const borrowed = { metal: k.dark, signs: sceneryKit(k).atlas };
    withAmbiente(b, 'beira', () => addStreetFurniture(b, k.street, borrowed, { side, x: edge + 0.9, z, kind }));
    addBlocks(zone, side);
  }
}

function addBlocks(zone: ZoneContext, side: Side): void {
  const { b, k } = zone;
  const distance = zone.edge + BLOCKS.setBack;
  const [minHeight, maxHeight] = zone.low ? BLOCKS.lowHeight : BLOCKS.height;
  lineUp(BLOCKS, randRange, (startZ, depth) => {
    const height = randRange(minHeight, maxHeight);
    // The z axis runs negative along the chunk, so a plot that starts at -10 with a depth of 16
    // has its centre at -18.
    const plot = { side, distance, z: startZ - depth / 2, depth, height, width: randRange(...BLOCKS.width) };
    withAmbiente(b, 'predios', () => {
      addBuildingBlock(zone, k.street.cityFacades, plot);
      storefrontRow(b, k.street, { side, x: distance, z: plot.z, length: depth });
      if (randRange(0, 1) < NEON.chance) addNeonSign(zone, plot, startZ);
    });
  });
}

/** A shop's name in a frame of neon tubes, and its colour on the road below. */
function addNeonSign({ b, k, edge }: ZoneContext, { side, distance, z, depth }: BuildingPlot, startZ: number): void {
  // Colour and shop are hashed from the place, not drawn, so the same start and side give the same
  // sign. The different multipliers keep the colour from deciding the shop.
  const colour = forkHash(Math.floor(10 * startZ) + side) % k.neon.length;
  const shop = forkHash(Math.floor(7 * startZ) + 3 * side) % STORE_SIGNS.length;
  // The drawn width lies between 4.7 and 7.9 m. The cap of 70% of the front only matters for plots
  // less than about 11.3 m deep.
  const width = Math.min(0.7 * depth, 4 * randRange(0.8, 1.6) + 1.5);
  const height = width / 4;
  const y = randRange(4, 10) + 0.6;
  // A larger gap is nearer the road. The backing's front ends at 0.13 m, the name hangs at 0.19
  // and the tubes at 0.21, so each layer shows in front of the one before.
  const offWall = (gap: number) => side * (distance - gap);

  b.box([0.1, height + 0.2, width + 0.2], k.dark, [offWall(0.08), y, z], { faces: wallMounted(side) });
  b.add(signAtlasPlane(shop, width, height), sceneryKit(k).atlas, [offWall(0.19), y, z], { yaw: facingRoad(side) });
  const { tube, margin } = NEON;
  for (const end of [-1, 1]) {
    b.box([tube, tube, width + 2 * margin], k.neon[colour], [offWall(0.21), y + end * (height / 2 + margin), z]);
    // The extra tube thickness in the height lets the uprights reach the outer edges of the
    // horizontal tubes and close the corners.
    b.box([tube, height + 2 * margin + tube, tube], k.neon[colour], [offWall(0.21), y, z + end * (width / 2 + margin)]);
  }
  b.add(lightStreak(2.2, 10), k.neonStreaks[colour], [side * (edge - 1.5), 0.045, z + 5]);
}
