/** Builds the one-off structures of a chunk. Unlike a template's, their geometry is their own and goes with them. */
import { type BufferGeometry, Group, type Material, Mesh, type Object3D, PlaneGeometry } from 'three';
import { randRange } from '@/base/maths';
import { objectMarks } from '@/render/marks';
import { GROUND, PANEL_BOX, POST_BOX } from '@/road/chunk/roadShapes';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { ChunkBuilder, type Point } from '@/scenery/chunk/ChunkBuilder';
import { FACES_NO_BOTTOM, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { kitMaterialList } from '@/scenery/kit/kitMaterials';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { SIGN_CELL, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { massifGeometry } from '@/scenery/props/massif';
import { acquireSign, guideSign, plainSign, releaseSign, roundSign } from '@/scenery/signs/signCache';
import type { GuideSignText } from '@/scenery/signs/signPainters';
import { SIDES, type Side } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

export const LIGHTS_ON_TEXT = 'Mantenha os faróis acesos';

/** A place along a chunk, and how far from the centre the asphalt ends there. */
export interface Spot {
  edge: number;
  z: number;
}

export interface Chevron {
  x: number;
  z: number;
  pointsRight: boolean;
  postHeight: number;
}

const OVERPASS = { span: 120, clearance: 12, width: 12, pierSpacing: 40 } as const;
const CHEVRON = { width: 2.4, height: 0.6 } as const;
/** The helicopter's airspace counts on 36.6 m over the road, 58 m beside it, and an end within 156 m. */
const PORTAL_MOUNTAIN = {
  wallHeight: 20,
  footY: -1,
  halfWidth: 190,
  rise: 35,
  depth: 150,
  saddle: { rise: 16, fromX: 20, toX: 70 },
} as const;
const GANTRY = { height: 10.6, beamsY: [9.65, 10.35], latticeStep: 1.4, signX: 0.35 * ROAD_HALF_WIDTH } as const;

/** Marks a finished structure as owned by its chunk, and counts the signs that it shows. */
export function special(kit: WorldMaterials, structure: Group): Group {
  const kitMaterials = kitMaterialList(kit);
  structure.traverse((node) => {
    objectMarks(node).special = true;
    if (!(node instanceof Mesh)) return;
    node.frustumCulled = false;
    if (kitMaterials.includes(node.material)) objectMarks(node).specialKit = true;
    acquireSign(node.material);
  });
  return structure;
}

/** Undoes `special` for everything in a chunk. */
export function disposeSpecials(chunk: Object3D): void {
  chunk.traverse((node) => {
    if (!(node instanceof Mesh && objectMarks(node).special)) return;
    if (node.geometry !== POST_BOX && node.geometry !== PANEL_BOX) node.geometry.dispose();
    releaseSign(node.material);
  });
}

export function overpass(kit: WorldMaterials, { edge, z }: Spot, openSide: number): Group {
  const { span, clearance, width } = OVERPASS;
  const b = new ChunkBuilder();
  b.box([span, 1.3, width], kit.concrete, [0, clearance, z]);
  b.add(flatPlane(span, 10.5, 14, 1.3), kit.asphalt, [0, clearance + 0.67, z]);
  for (const side of SIDES) {
    b.box([span, 0.9, 0.35], kit.concreteLight, [0, clearance + 1.1, z + 5.9 * side]);
    b.box([1.5, clearance, 9], kit.concrete, [side * (edge + 2), clearance / 2, z]);
    b.box([0.2, clearance, 0.3], kit.tunnelLight, [side * (edge + 1.2), clearance / 2, z + 4.6]);
    addApproach(b, kit, side, z);
    if (side === openSide) continue;
    b.box([6, 14, 16], kit.concrete, [side * (edge + 16), 7, z]);
    b.box([0.2, 14, 0.3], kit.tunnelLight, [side * (edge + 12.8), 7, z + 7.6]);
  }
  const lightsEachWay = Math.ceil((edge + 1) / 3);
  for (let n = -lightsEachWay; n <= lightsEachWay; n++) {
    b.box([0.6, 0.08, 0.6], kit.tunnelLight, [3 * n, clearance - 0.7, z]);
  }
  for (let n = 0; n < 4; n++) {
    b.box([0.3, 0.12, 0.1], kit.amber, [randRange(-50, 50), clearance + 1.1, z + randRange(-3, 3)]);
  }
  return special(kit, b.build());
}

/** Carries the crossing road on into the fog, so that its deck does not end in the air. */
function addApproach(b: ChunkBuilder, kit: WorldMaterials, side: Side, z: number): void {
  const { span, clearance, width, pierSpacing } = OVERPASS;
  const length = (GROUND.width - span) / 2;
  const x = (side * (span + length)) / 2;
  b.box([length, 1.3, width], kit.concrete, [x, clearance, z]);
  for (const end of SIDES) b.box([length, 0.9, 0.35], kit.concreteLight, [x, clearance + 1.1, z + 5.9 * end]);
  for (let out = span / 2; out < GROUND.width / 2; out += pierSpacing) {
    b.box([1.5, clearance, 4], kit.concrete, [side * out, clearance / 2, z], { faces: FACES_SIDES });
  }
}

/** A tunnel mouth. The entrance, which has a label, also gets the mountain that the tunnel runs into. */
export function portal(kit: WorldMaterials, { edge, z }: Spot, label: string): Group {
  const mouth = edge + 0.29;
  const faceZ = z + 1.05;
  const b = new ChunkBuilder();
  b.box([2 * mouth, 10, 2], kit.portal, [0, 15, z]);
  b.box([2 * mouth, 0.25, 0.3], kit.tunnelLight, [0, 10.05, faceZ]);
  for (const side of SIDES) {
    b.box([60, 20, 2], kit.portal, [side * (mouth + 30), 10, z]);
    b.box([0.25, 10, 0.3], kit.tunnelLight, [side * mouth, 5, faceZ]);
  }
  if (!label) return special(kit, b.build());

  b.add(massifGeometry({ ...PORTAL_MOUNTAIN, cutFromX: Math.ceil(mouth) + 3 }), sceneryKit(kit).ridge, [0, 0, z]);
  return special(kit, b.build().add(signFace(guideSign(label, LIGHTS_ON_TEXT), 10, 2.5, [0, 12.6, faceZ])));
}

export function gantry(kit: WorldMaterials, { edge, z }: Spot, { l1, l2, arrow }: GuideSignText): Group {
  const { height, beamsY, latticeStep, signX } = GANTRY;
  const b = new ChunkBuilder();
  for (const side of SIDES) {
    b.box([0.35, height, 0.35], kit.metal, [side * (edge + 0.9), height / 2, z]);
    b.box([0.9, 0.6, 0.9], kit.concrete, [side * (edge + 0.9), 0.3, z], { faces: FACES_NO_BOTTOM });
  }
  for (const y of beamsY) b.box([2 * edge + 2, 0.18, 0.18], kit.metal, [0, y, z - 0.1]);
  for (let x = -edge; x < edge; x += latticeStep) {
    b.box([0.07, 0.95, 0.07], kit.metal, [x + latticeStep / 2, 10, z - 0.1], { roll: 0.62 });
  }
  b.box([9.2, 2.45, 0.08], kit.dark, [signX, 11.5, z + 0.22]);
  return special(kit, b.build().add(signFace(guideSign(l1, l2, arrow), 9, 2.25, [signX, 11.5, z + 0.3])));
}

/** A guide sign on two posts, on the right. */
export function roadside(kit: WorldMaterials, { edge, z }: Spot, { l1, l2, arrow }: GuideSignText): Group {
  const x = edge + 1.6;
  const sign = new Group().add(
    ...SIDES.map((end) => signPost(kit, x + 1.4 * end, z - 0.05, 3.6)),
    signBacking(kit, 4.55, 1.25, [x, 3.3, z + 0.04]),
    signFace(guideSign(l1, l2, arrow), 4.4, 1.1, [x, 3.3, z + 0.1]),
  );
  return special(kit, sign);
}

/** Made of shared geometry alone, so it is no special: it is batched with its chunk and has nothing to free. */
export function sharedSign(kit: WorldMaterials, { x, z, pointsRight, postHeight }: Chevron): Group {
  const { width, height } = CHEVRON;
  const face = signAtlasPlane(SIGN_CELL.chevron, width, height, pointsRight);
  return new Group().add(
    signPost(kit, x, z - 0.07, postHeight + height),
    placedMesh(face, sceneryKit(kit).atlas, [x, postHeight + height / 2 + 0.2, z]),
  );
}

/** Warns that the shoulder on that side ends. */
export function warnSign(kit: WorldMaterials, { edge, z }: Spot, side: Side, cell: number): Group {
  const postX = side * (edge + 1.5);
  const x = postX - 0.6 * side;
  const post = signPost(kit, postX, z - 0.05, 3);
  post.scale.x = post.scale.z = 0.14 / POST_BOX.parameters.width;
  const face = placedMesh(signAtlasPlane(cell, 4, 1).clone(), sceneryKit(kit).atlas, [x, 3.1, z + 0.1]);
  return special(kit, new Group().add(post, signBacking(kit, 4.1, 1.1, [x, 3.1, z + 0.05]), face));
}

/** A round speed sign over a caption, on both sides. */
export function roundPost(kit: WorldMaterials, { edge, z }: Spot, kind: string, text: string): Group {
  const signs = new Group();
  for (const side of SIDES) {
    const x = side * (edge + 1.4);
    signs.add(
      signPost(kit, x, z, 3.4),
      signFace(roundSign(kind), 1.7, 1.7, [x, 3.6, z + 0.1]),
      signFace(plainSign(text), 1.8, 0.45, [x, 2.5, z + 0.1]),
    );
  }
  return special(kit, signs);
}

export function placedMesh(geometry: BufferGeometry, material: Material, at: Point): Mesh {
  const mesh = new Mesh(geometry, material);
  mesh.position.set(...at);
  // The bend draws it away from its bounds.
  mesh.frustumCulled = false;
  return mesh;
}

function signPost(kit: WorldMaterials, x: number, z: number, height: number): Mesh {
  const post = placedMesh(POST_BOX, kit.metal, [x, height / 2, z]);
  post.scale.y = height;
  return post;
}

function signBacking(kit: WorldMaterials, width: number, height: number, at: Point): Mesh {
  const panel = placedMesh(PANEL_BOX, kit.dark, at);
  panel.scale.set(width, height, 1);
  return panel;
}

function signFace(material: Material, width: number, height: number, at: Point): Mesh {
  return placedMesh(new PlaneGeometry(width, height), material, at);
}
