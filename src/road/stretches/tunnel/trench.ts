/** The trench that leads down to the deep tunnel and out of it: sheer walls, with streets and houses along their tops. */
import { randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addWallWash, every, LANE_CENTRE_X } from '@/road/pieces/roadFurniture';
import { biomas3Part } from '@/road/stretches/biomeModels';
import { addDescidaLamp, addSections, addSlope, ORIGIN } from '@/road/stretches/stretchFittings';
import { b3Builds, selectB3Layer } from '@/road/stretches/stretchLayers';
import { TRENCH_LIGHT_Z } from '@/road/stretches/stretchMolds';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACE_TOP, FACES_SIDES, FACES_X_TOP, FACES_Z, innerFace } from '@/scenery/chunk/sizedBox';
import { facingRoad } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { sideQuad, tunnelKit } from './tunnelKit';

/** Metres outside the edge. */
const AT = { wall: 0.6, pavement: 1.1, street: 4.5, yards: 14, houses: 17, horizon: 120 } as const;
/**
 * `defaultFloorY` is the road's depth below the streets where the chunk carries no `span`.
 */
const WALL = { topY: 1.1, defaultFloorY: -24 } as const;
/** Over the road where the trench is deep; over the streets where it is shallow. */
const LIGHT_Y = { deep: 4.2, shallow: 0.5 } as const;
const HOUSE = { depth: 12, windows: 5, litShare: 0.6 } as const;

/**
 * `c.b3cls` holds one character per lamp: '110' hangs the first two over the road in layer 'r' and
 * leaves the third at street height in layer 'a'. Without `b3cls`, all of them count as shallow.
 */
export function addTrenchRoad(piece: PieceContext): void {
  const { b, k, K, c, ex, tOf } = piece;
  for (const side of SIDES) {
    TRENCH_LIGHT_Z.forEach((z, n) => {
      const deep = c.b3cls?.[n] === '1';
      selectB3Layer(piece, 0, deep ? 'r' : 'a');
      b.box([0.12, 0.18, 1.4], tunnelKit().fita, [ex(side, tOf(z), 0.55), LIGHT_Y[deep ? 'deep' : 'shallow'], z], {
        faces: innerFace(side) | BOX_FACE.ny | FACES_Z,
      });
      // A selected layer stays in force for whatever is added next, so the lamp's own layer must
      // be dropped before its light on the wall and the road goes in.
      selectB3Layer(piece, 0);
      if (deep) addWallWash(piece, k.tunnelPool, [9, 5.6], [ex(side, tOf(z), 0.5), 2.3, z], facingRoad(side));
      b.add(lightPoolDisc(6, 10), k.tunnelPool, [ex(side, tOf(z), -1.6), 0.035, z]);
    });
  }
  b.atTier(TIER.mid, () => {
    for (const x of LANE_CENTRE_X) {
      b.box([0.3, 0.02, 3.2], K.paintWhite, [x, 0.014, -26], { faces: FACE_TOP });
      // Turned by 45°, the square reaches 0.64 m each way, from z -27.06 to -28.34. It overlaps
      // the bar, which ends at -27.6, and so forms the tip of an arrow pointing along the route.
      b.box([0.9, 0.02, 0.9], K.paintWhite, [x, 0.014, -27.7], { faces: FACE_TOP, yaw: Math.PI / 4 });
    }
  });
}

export function addTrenchScenery(piece: PieceContext): void {
  for (const side of SIDES) {
    if (b3Builds(piece, 'base')) addWall(piece, side);
    if (b3Builds(piece, 'rua')) addStreet(piece, side);
  }
}

function addWall(piece: PieceContext, side: Side): void {
  const { b, k, c, ex } = piece;
  selectB3Layer(piece, side);
  piece.rail(side, k.concreteLight, { offset: 0.3, width: 0.6, height: 0.25, y: 0.125 });
  b.atTier(TIER.mid, () => {
    // The box spans 0.555 to 0.605 m and the wall face is at 0.6, so 4.5 cm of it stand out.
    for (const z of every(12)) b.box([0.05, 0.12, 0.25], k.amber, [ex(side, 0, 0.58), 0.5, z]);
  });

  selectB3Layer(piece, side, 'a');
  // The wall goes 2 m deeper than the floor, so that no gap shows at its foot. Without a `span`
  // the foot is at -26 and the wall is 27.1 m high.
  const footY = (c.span?.[1] ?? WALL.defaultFloorY) - 2;
  // `-side` turns the face to the road: the wall at +x looks towards -x.
  b.add(sideQuad(ex(side, 0, AT.wall), footY, WALL.topY, -side), k.concreteLight, ORIGIN);
  b.box([0.5, 0.25, CHUNK_LENGTH], k.concreteLight, [ex(side, 0, 0.85), WALL.topY, MID_Z], { faces: FACES_X_TOP });
  for (const z of every(12, 0)) {
    b.box([0.5, WALL.topY - footY, 0.9], k.concrete, [ex(side, 0, 0.55), (WALL.topY + footY) / 2, z], {
      faces: FACES_SIDES,
    });
  }
  const railing = biomas3Part('gc_grade');
  if (railing) b.atTier(TIER.near, () => addSections(piece, railing, k.metal, side, { offset: 0.62, y: 0.28 }));
}

function addStreet(piece: PieceContext, side: Side): void {
  const { b, k, K, c, low, ex } = piece;
  const level = (metres: number, y: number) => [ex(side, 0, metres), y] as const;
  selectB3Layer(piece, side, 'a');
  // Each strip starts at the distance where the one before it ends, so a changed `AT` value moves
  // both neighbours and leaves no hole.
  addSlope(piece, K.sidewalk, level(AT.wall, 0.15), level(AT.street, 0.15));
  addSlope(piece, k.asphalt, level(AT.street, 0.03), level(AT.yards, 0.03));
  addSlope(piece, k.ground, level(AT.yards, 0), level(AT.horizon, 0));
  // Even chunks have their lamp at +x and odd ones at -x, so each chunk gets it on one side only.
  if (side > 0 === c.even) addDescidaLamp(piece, side, { z: -20, offset: 2, pool: false });

  selectB3Layer(piece, 0, 'a');
  for (let houses = low ? 1 : 3; houses > 0; houses--) withAmbiente(b, 'beira', () => addHouse(piece, side));
}

/**
 * Half the width is added to x, so even the widest house keeps its near wall 17 m or more out,
 * beyond the asphalt that ends at 14. Places are drawn independently, so houses may overlap.
 */
function addHouse({ b, emax }: PieceContext, side: Side): void {
  const { casa, telhado, janela } = tunnelKit();
  const { depth, windows, litShare } = HOUSE;
  const [width, height] = [randRange(9, 16), randRange(4, 11)];
  const [x, z] = [side * (emax(side) + AT.houses + width / 2 + randRange(0, 25)), -randRange(6, 42)];
  b.box([width, height, depth], casa, [x, height / 2, z], { faces: FACES_SIDES });
  b.box([width + 0.6, 0.4, depth + 0.6], telhado, [x, height + 0.2, z]);
  for (let n = 0; n < windows; n++) {
    if (randRange(0, 1) >= litShare) continue;
    const across = randRange(-width / 3, width / 3);
    // The pane's back lies flush with the +z front, which an approaching driver sees. In the
    // lowest house, 4 m high, the centre stays between 1.5 and 2.8, so the pane ends below the
    // roof.
    b.box([1, 1.2, 0.1], janela, [x + across, randRange(1.5, height - 1.2), z + depth / 2 + 0.05]);
  }
}
