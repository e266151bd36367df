/** The container port on both shores of the bay: floodlit yards, stacks, barrel-roofed sheds and a crane. */
import { BoxGeometry, type BufferGeometry, CylinderGeometry } from 'three';
import { randPick, randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { flatQuad, MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { bridgeKit } from '@/road/stretches/stretchKits';
import { withAmbiente } from '@/scenery/ambiente';
import { TIER } from '@/scenery/chunk/ChunkBuilder';
import { BOX_FACE, FACE_TOP, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH, onSide, SIDES, type SidePair } from '@/track/routeModel';

/** Metres outside the edge. */
const AT = { yard: 8, mast: 24, line: 30, stacks: 36, crane: 60, shed: 80, yardEnd: 150 } as const;
/**
 * In metres. `rowGapM` and `tierM` are steps from centre to centre: rows 2.44 wide leave 0.76
 * between them, and tiers 2.6 high leave 0.02, which keeps the top of one box out of the plane of
 * the next one's underside.
 */
const CONTAINER = { size: [2.44, 2.6, 12.2], ribM: 0.6, rowGapM: 3.2, tierM: 2.62, mostTiers: 4 } as const;
/**
 * Centres 12.8 m apart, so containers 12.2 m long leave 0.6 between stacks.
 */
const STACKS_Z = [-10.1, -22.9, -35.7];
/**
 * The lowest of the flat layers. The yellow line's top lies at 0.05 and the light pools at 0.06;
 * layers at one height would flicker through each other.
 */
const YARD_Y = 0.02;
const FRONT = { faces: BOX_FACE.pz } as const;

/** `edges` are the distances from the road's centre that the two yards are laid out from. */
export function addPortScene(piece: PieceContext, edges: SidePair, withCrane: boolean): void {
  const { b, k, K, low } = piece;
  for (const side of SIDES) {
    // Turns metres beyond this side's edge into a signed x: with an edge of 12, the mast at 24
    // stands at 36 on the right and -36 on the left.
    const outside = (metres: number) => side * (onSide(edges, side) + metres);
    // On the left the far end of the yard has the smaller x, so the two are sorted into left and
    // right. The comparison function is needed because a plain sort would compare the numbers as
    // text.
    const [left, right] = [outside(AT.yard), outside(AT.yardEnd)].sort((one, other) => one - other);
    b.add(flatQuad(left, right, 0, -CHUNK_LENGTH), k.asphalt, [0, YARD_Y, 0]);
    b.atTier(TIER.mid, () =>
      b.box([0.2, 0.02, CHUNK_LENGTH], K.paintYellow, [outside(AT.line), 0.04, MID_Z], { faces: FACE_TOP }),
    );
    for (let row = 0; row < (low ? 1 : 2); row++) {
      for (const z of STACKS_Z)
        withAmbiente(b, 'predios', () => addStack(piece, outside(AT.stacks + CONTAINER.rowGapM * row), z));
    }
    if (side > 0 || !low) withAmbiente(b, 'predios', () => addShed(piece, outside));
    addFloodlight(piece, outside(AT.mast), -14);
  }
  if (withCrane) addCrane(piece, onSide(edges, 1) + AT.crane);
}

function containerGeometry(): BufferGeometry {
  return kitGeometry('container', () => {
    const box = new BoxGeometry(...CONTAINER.size);
    const { position, normal, uv } = box.attributes;
    for (let i = 0; i < uv.count; i++) {
      // Each face of the box has its own vertices, with normals along one axis, so comparing with
      // 0 is exact. `u` counts ribs along z, or along x on the end faces: a side 12.2 m long gets
      // about 20. It runs from about -10 to 10, so the ribs need a texture that repeats.
      const acrossRibs = normal.getZ(i) === 0 ? position.getZ(i) : position.getX(i);
      uv.setXY(i, acrossRibs / CONTAINER.ribM, normal.getY(i) === 0 ? position.getY(i) : position.getX(i));
    }
    return markNoSlice(box);
  });
}

function addStack({ b, k }: PieceContext, x: number, z: number): void {
  const { size, tierM, mostTiers } = CONTAINER;
  const tiers = 1 + Math.floor(randRange(0, mostTiers));
  for (let tier = 0; tier < tiers; tier++) {
    // Boxes are placed by their middle: the first at 1.3 stands on the ground, the second at 3.92
    // has its underside at 2.62.
    const y = size[1] / 2 + tierM * tier;
    b.add(containerGeometry(), randPick(bridgeKit().conteiner), [x, y, z]);
    b.atTier(TIER.near, () => b.box([0.03, 2.3, 0.04], k.dark, [x, y, z + size[2] / 2], FRONT));
  }
}

function addShed({ b, k, K }: PieceContext, outside: (metres: number) => number): void {
  const { janelas, janelasFrias, letreiro } = bridgeKit();
  const [width, depth, height] = [randRange(24, 34), randRange(26, 38), randRange(8, 11)];
  // Half the width is added so that the near wall, not the middle, keeps 80 m from the edge. The
  // widest shed with the largest shift ends at 139, inside the yard's 150.
  const [x, z] = [outside(AT.shed + width / 2 + randRange(0, 25)), MID_Z + randRange(-6, 6)];
  const frontZ = z + depth / 2 + 0.1;
  const roof = new CylinderGeometry(width / 2, width / 2, depth, 16, 1, false, Math.PI / 2, Math.PI);
  b.box([width, height, depth], K.shed, [x, height / 2, z], { faces: FACES_SIDES });
  // The half cylinder is turned first, so that its axis runs along z and its arch points up; only
  // then does the scale in y flatten the arch. A shed 30 m wide gets a roof 4.8 m high.
  b.add(markNoSlice(roof.rotateX(Math.PI / 2).scale(1, 0.32, 1)), K.shed, [x, height, z]);
  b.box([0.45 * width, 0.62 * height, 0.1], k.dark, [x, 0.31 * height, frontZ], FRONT);
  b.box([0.45 * width, 0.12, 0.1], janelas, [x, 0.62 * height + 0.3, frontZ], FRONT);
  b.box([0.8 * width, 0.5, 0.1], janelasFrias, [x, height - 1, frontZ], FRONT);
  b.box([0.5 * width, 1.6, 0.1], letreiro, [x, height + 1.2, frontZ], FRONT);
  b.add(lightPoolDisc(18, 14), K.warmPool, [x, 0.06, frontZ + 6]);
}

function addFloodlight({ b, k, K }: PieceContext, x: number, z: number): void {
  b.box([0.5, 26, 0.5], k.metal, [x, 13, z], { faces: FACES_SIDES });
  b.box([3.2, 0.5, 1.2], k.dark, [x, 26, z]);
  b.box([3, 0.3, 1], K.warmHead, [x, 25.7, z], { faces: BOX_FACE.ny | BOX_FACE.pz });
  b.add(lightPoolDisc(40, 40), K.warmPool, [x, 0.06, z]);
}

function addCrane({ b, K }: PieceContext, x: number): void {
  const { guindaste } = bridgeKit();
  for (const along of [-6, 6]) {
    for (const across of [-8, 8]) b.box([1, 34, 1], guindaste, [x + across, 17, MID_Z + along], { faces: FACES_SIDES });
    b.box([16, 0.8, 0.8], guindaste, [x, 14, MID_Z + along]);
    // The braces cross the 16 m between the legs: 24.8 m at 0.88 rad spans about 15.8 across and
    // 19 up, from the beam at 14 to just under the leg tops. The sign makes the two frames lean
    // opposite ways.
    b.box([24.8, 0.5, 0.5], guindaste, [x, 23.7, MID_Z + along], { roll: 0.88 * Math.sign(along) });
  }
  b.box([18, 2.6, 14], guindaste, [x, 35, MID_Z]);
  // Centred 30 m out, the boom runs from 5 m on the road's side of the crane to 65 m beyond it,
  // which puts the red lamp at 64 near its tip.
  b.box([70, 2, 3], guindaste, [x + 30, 37, MID_Z]);
  b.box([0.8, 0.8, 0.8], K.red, [x - 7, 36.7, MID_Z + 5]);
  b.box([0.8, 0.8, 0.8], K.red, [x + 64, 38.4, MID_Z]);
  b.box([4, 0.4, 2], K.warmHead, [x, 33.5, MID_Z]);
}
