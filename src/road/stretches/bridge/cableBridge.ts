/** The cable-stayed bridge: its deck on embankments, piers or stays, its towers, and the older bridge beside it. */
import { type BufferGeometry, Float32BufferAttribute, Vector3 } from 'three';
import { lerp, randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { GROUND, MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addGround } from '@/road/pieces/pieceScenery';
import { every } from '@/road/pieces/roadFurniture';
import { biomas3Part } from '@/road/stretches/biomeModels';
import { addCarLights, addDescidaLamp, addPier, addSections, addSlope, ORIGIN } from '@/road/stretches/stretchFittings';
import { bridgeKit } from '@/road/stretches/stretchKits';
import { b3Builds, selectB3Layer } from '@/road/stretches/stretchLayers';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import {
  BOX_FACE,
  FACE_TOP,
  FACES_NO_ENDS,
  FACES_SIDES,
  FACES_X,
  FACES_X_TOP,
  FACES_Z_TOP,
  innerFace,
  outerFace,
} from '@/scenery/chunk/sizedBox';
import { indexedGeometry, markNoSlice } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { addFarShore, addWaterReflection, BRIDGE_WATER_Y } from './harbour';
import { addPortScene } from './portScene';

/** The legs stand at ±`x` beside the deck and lean in by `lean` on their way to `top`. */
const BRIDGE_TOWER = { x: 11.6, lean: 2.4, top: 128 } as const;
/** The nearest stay hangs from `lowest`, the furthest from `highest`. */
const STAYS = { nearest: 14, furthest: 200, lowest: 62, highest: 120, everyM: 8, halfWidth: 0.07 } as const;
/** A role that begins so goes on with the number of chunks since the tower. */
const SPAN_ROLE = 'b3-e';
/**
 * Shared by the quay wall, the ground and the water, so their outer edges line up.
 */
const BAY_HALF_WIDTH = 330;
const PIER_FOOT_Y = -42;
/** From the left edge to the middle of the older bridge, and to where the port's yard is laid out from, beyond it. */
const OLD_BRIDGE = { offset: 34, clearance: 26 } as const;
/**
 * The top is left out because the road surface covers it, and the ends because the next chunk
 * continues there.
 */
const UNDERSIDE = { faces: FACES_X | BOX_FACE.ny } as const;

/**
 * The road part gets what carries the deck; any other part gets the surroundings, where b3Builds
 * decides layer by layer what belongs to it.
 */
export function decorateBridge(piece: PieceContext): void {
  if (piece.part === 'pista') addStructure(piece);
  else addSurroundings(piece);
}

/**
 * At the foot this gives 11.6, halfway up 10.4 and at the top 9.2.
 */
function bridgeTowerX(height: number): number {
  return BRIDGE_TOWER.x - (BRIDGE_TOWER.lean * height) / BRIDGE_TOWER.top;
}

function addStructure(piece: PieceContext): void {
  const { b, k, c, emax } = piece;
  const { torre } = bridgeKit();
  const { role, b3cls = '' } = c;
  // The shoulders may differ, so the girder is centred between the edges: with 8 on the left and
  // 10 on the right it is 20 wide around x = 1, one metre beyond each edge.
  if (b3cls.includes('g')) {
    b.box([emax(-1) + emax(1) + 2, 2.6, CHUNK_LENGTH], torre, [(emax(1) - emax(-1)) / 2, -1.4, MID_Z], UNDERSIDE);
  }
  // Chunks hung from stays end here: they get no lamp, pier or embankment.
  if (role.startsWith(SPAN_ROLE)) {
    addSpan(piece, Number(role.slice(SPAN_ROLE.length)));
    return;
  }
  const lampSide = c.even ? 1 : -1;
  b.box([2, 0.5, 1.4], torre, [piece.ex(lampSide, 0.5, 1.3), -0.25, MID_Z]);
  addDescidaLamp(piece, lampSide, { z: MID_Z, offset: 1.6 });
  // The wall touches the chunk's start from one side or the other, reaching from z = 0 to 2 or
  // from −2 to 0. The layer is set back afterwards, or the pier or slope below would land in the
  // wall's layer.
  if (role === 'b3-cais' || role === 'b3-cais2') {
    selectB3Layer(piece, 0, 'a');
    b.box([2 * BAY_HALF_WIDTH, 6, 2], k.concrete, [0, -3, role === 'b3-cais' ? 1 : -1], { faces: FACES_Z_TOP });
    selectB3Layer(piece, 0);
  }
  // Without a pier the deck lies on an embankment, which falls from its edges to 7 m below the
  // road.
  if (b3cls.includes('p')) addPier(piece, torre, 0, -2.7, PIER_FOOT_Y);
  else
    for (const side of SIDES) addSlope(piece, k.ground, [side * emax(side), -0.1], [side * (emax(side) + 11.22), -7]);
}

function addSpan(piece: PieceContext, chunksPastTower: number): void {
  const { b, K, emax } = piece;
  for (const side of SIDES) {
    b.box([0.05, 0.06, CHUNK_LENGTH], bridgeKit().ledTorre, [side * (emax(side) + 0.12), 1.12, MID_Z], {
      faces: innerFace(side),
    });
    for (const z of every(12)) b.add(lightPoolDisc(5, 10), K.coldPool, [side * (emax(side) - 1.4), 0.03, z]);
    // The road runs towards −z, so two chunks past the tower, the tower lies two chunk lengths
    // back on the +z side. Each chunk reckons from that same point, which lets the fan of stays
    // run on across chunk borders.
    addStays(piece, side, MID_Z + CHUNK_LENGTH * chunksPastTower);
  }
  if (chunksPastTower === 0) addTower(piece);
}

function addTower(piece: PieceContext): void {
  const { b, K } = piece;
  const { torre, ledTorre } = bridgeKit();
  const { x, top } = BRIDGE_TOWER;
  // The models are used only when both have come, so modelled lights never hang on a tower made of
  // boxes.
  const [tower, lights] = [biomas3Part('pt_torre'), biomas3Part('pt_torre_luz')];
  if (tower && lights) {
    b.add(tower, torre, [0, 0, MID_Z]);
    b.add(lights, ledTorre, [0, 0, MID_Z]);
  } else {
    // Centred at 40 and 176 high, the leg reaches from −48 up to 128, the same top as
    // BRIDGE_TOWER.
    for (const side of SIDES) b.box([3.5, 176, 5], torre, [side * x, 40, MID_Z]);
    b.box([2 * x, 3, 3], torre, [0, 92, MID_Z]);
  }
  for (const side of SIDES) b.box([0.7, 0.7, 0.7], K.red, [side * bridgeTowerX(top), top + 1.6, MID_Z]);
  selectB3Layer(piece, 0, 'a');
  for (const side of SIDES) addWaterReflection(piece, { x: side * x, z: MID_Z, width: 3, length: 90, warm: false });
  selectB3Layer(piece, 0);
}

/**
 * Hangs one side's stays within this chunk. The height grows evenly with the distance from the
 * tower: 62 at 14 m, 91 at 107 m and 120 at 200 m; outside that range there is no stay. The tower
 * itself may lie outside the chunk.
 */
function addStays({ b, emax }: PieceContext, side: Side, towerZ: number): void {
  const { nearest, furthest, lowest, highest, everyM, halfWidth } = STAYS;
  for (const z of every(everyM)) {
    const reach = Math.abs(z - towerZ);
    if (reach < nearest || reach > furthest) continue;
    const height = lerp(lowest, highest, (reach - nearest) / (furthest - nearest));
    // The upper end sits 1.2 m inside the leg's line and 1.2 m towards the stay's own side of the
    // tower.
    const anchor: Point = [side * (bridgeTowerX(height) - 1.2), height, towerZ + 1.2 * Math.sign(z - towerZ)];
    b.add(cableGeometry(anchor, [side * (emax(side) + 0.85), 0.9, z], halfWidth), bridgeKit().estai, ORIGIN);
    // The socket that ties the stay into the deck.
    b.atTier(TIER.near, () => b.box([0.4, 1.2, 0.6], bridgeKit().torre, [side * (emax(side) + 0.85), 0.4, z]));
  }
}

/** A square tube between two points. It is never sliced: a taut cable stays straight however the road bends. */
function cableGeometry(from: Point, to: Point, halfWidth: number): BufferGeometry {
  const [start, end] = [new Vector3(...from), new Vector3(...to)];
  const along = end.clone().sub(start).normalize();
  // The cross product needs a direction well apart from the cable's own; for a steep cable the
  // upward axis would be nearly parallel and leave almost no length to scale.
  const helper = Math.abs(along.y) > 0.9 ? new Vector3(1, 0, 0) : new Vector3(0, 1, 0);
  // Half the diagonal of the square: its corners lie √2 times as far from the middle as its sides.
  const first = along
    .clone()
    .cross(helper)
    .setLength(halfWidth * Math.SQRT2);
  const corners = [0, 1, 2, 3].map((n) => first.clone().applyAxisAngle(along, (Math.PI * (n + 0.5)) / 2));
  // Each corner gives two vertices, 2n at the start and 2n + 1 at the end. The remainder by 8
  // joins the fourth side back to the first corner: for n = 3 the indices are 6, 0, 7, 7, 0, 1.
  // The ends stay open.
  const cable = indexedGeometry(
    corners.flatMap((corner) => [start, end].flatMap((point) => point.clone().add(corner).toArray())),
    corners.flatMap((_, n) => [n / 4, 0, n / 4, 1]),
    corners.flatMap((_, n) => [0, 2, 1, 1, 2, 3].map((step) => (2 * n + step) % 8)),
  );
  // `normalize` changes the corners in place, so this must follow the positions, which need their
  // full length. Each normal is written twice, for both ends of its edge.
  const normals = corners.flatMap((corner) => [...corner.normalize(), ...corner]);
  return markNoSlice(cable.setAttribute('normal', new Float32BufferAttribute(normals, 3)));
}

function addSurroundings(piece: PieceContext): void {
  const { k, c, low, emax } = piece;
  const onLand = c.role === 'b3-terra';
  if (b3Builds(piece, 'base')) for (const side of SIDES) addParapet(piece, side);
  if (b3Builds(piece, 'outra')) addOldBridge(piece, onLand);

  // Everything from here on goes into this layer: ground and port on land, water and reflections
  // elsewhere, and the far shore.
  selectB3Layer(piece, 0, 'a');
  if (b3Builds(piece, 'chao')) {
    if (onLand) {
      addGround(piece, k.ground, -BAY_HALF_WIDTH, BAY_HALF_WIDTH, GROUND.y);
      addPortScene(piece, [emax(-1) + OLD_BRIDGE.clearance, emax(1)], c.variant === 0);
    } else {
      addSlope(piece, bridgeKit().agua, [-BAY_HALF_WIDTH, BRIDGE_WATER_Y], [BAY_HALF_WIDTH, BRIDGE_WATER_Y]);
      for (const side of SIDES) addWaterReflection(piece, { x: 9 * side, z: -44, width: 2.2, length: 40, warm: true });
    }
  }
  // With low detail the far shore is built on even chunks only.
  if (b3Builds(piece, 'fundo') && (!low || c.even)) addFarShore(piece, onLand);
}

function addParapet(piece: PieceContext, side: Side): void {
  const { b, k } = piece;
  const railing = biomas3Part('pt_parapeito');
  selectB3Layer(piece, side);
  piece.rail(side, k.concreteLight, { offset: 0.2, width: 0.4, height: 0.5, y: 0.25 });
  // The girder's rim, outside the parapet.
  piece.rail(side, k.concreteLight, { offset: 0.7, width: 0.6, height: 0.1, y: -0.05, faces: FACE_TOP });
  piece.rail(side, bridgeKit().ledTorre, { offset: 1.05, width: 0.06, height: 0.12, y: -0.9, faces: outerFace(side) });
  // The modelled railing is added for the near tier alone. Until the model has come, a single
  // plain bar stands in for it.
  if (railing) b.atTier(TIER.near, () => addSections(piece, railing, k.metal, side));
  else piece.rail(side, k.metal, { offset: 0.2, width: 0.08, height: 0.08, y: 1.25, faces: FACES_NO_ENDS });
}

function addOldBridge(piece: PieceContext, onLand: boolean): void {
  const { b, k, low } = piece;
  const { torre, ledTorre, estai } = bridgeKit();
  // Measured from the left edge, so the older bridge keeps its distance when the shoulder widens:
  // an edge at 10 puts its middle at x = −44.
  const x = -(piece.emax(-1) + OLD_BRIDGE.offset);
  selectB3Layer(piece, 0, 'p');
  b.box([16, 0.3, CHUNK_LENGTH], k.asphalt, [x, 0, MID_Z], { faces: FACE_TOP, su: 2, sv: 6 });
  // Its top, at 0.15, coincides with the asphalt's, so only the sides and the bottom are drawn.
  // The pier below begins exactly at its underside, −1.85.
  b.box([17, 2, CHUNK_LENGTH], torre, [x, -0.85, MID_Z], UNDERSIDE);
  b.box([2.4, 40, 1.8], torre, [x, -21.85, MID_Z], { faces: FACES_SIDES });
  for (const side of SIDES) {
    b.box([0.4, 0.9, CHUNK_LENGTH], k.concreteLight, [x + 8.3 * side, 0.6, MID_Z], { faces: FACES_X_TOP });
    b.box([0.06, 0.12, CHUNK_LENGTH], ledTorre, [x + 8.53 * side, -0.7, MID_Z], { faces: FACES_NO_ENDS });
  }
  // The cars are spread at random over the deck and the chunk's length, one with low detail and
  // three otherwise.
  for (let cars = low ? 1 : 3; cars > 0; cars--)
    addCarLights(piece, estai, [x + randRange(-5, 5), 0.8, -randRange(2, 46)]);
  // The reflection belongs with the water's layer, not with the bridge's, and is left out where
  // there is land below.
  selectB3Layer(piece, 0, 'a');
  if (!onLand) addWaterReflection(piece, { x, z: MID_Z, width: 2, length: 30, warm: false });
}
