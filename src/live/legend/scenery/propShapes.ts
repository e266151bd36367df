/** The shapes that stand along haunted roads. */
import {
  BufferGeometry,
  CylinderGeometry,
  Float32BufferAttribute,
  type Material,
  Mesh,
  type Object3D,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { once } from '@/base/loading/once';
import { floatAttribute } from '@/cars/geometry/vertexBuffers';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';

const tube = (top: number, foot: number, height: number, sides: number, rings = 1): BufferGeometry =>
  new CylinderGeometry(top, foot, height, sides, rings, true);

/** 8 m high, around its middle. */
export const lampPost = (): BufferGeometry => tube(0.1, 0.14, 8, 4);

const TRUNK = { radii: [0.007, 0.02], rings: 3, bow: 0.04, bows: 5 } as const;
const BRANCH_RADII = [0.004, 0.011] as const;
/** Where on the trunk each begins, its length, and how it leans and turns. */
const BRANCHES = [
  { from: 0.05, length: 0.42, lean: 0.7, turn: 0.3 },
  { from: 0.12, length: 0.36, lean: -0.8, turn: 2.2 },
  { from: 0.2, length: 0.3, lean: 0.55, turn: 4.1 },
  { from: 0.28, length: 0.24, lean: -0.6, turn: 5.3 },
  { from: 0.36, length: 0.16, lean: 0.9, turn: 1.2 },
] as const;
const TWIG = { radii: [0.002, 0.006], length: 0.45, raised: 0.22, lean: -0.6 } as const;

/** A bare tree, 1 m tall around its middle. */
export function deadTreeGeometry(): BufferGeometry {
  const trunk = tube(...TRUNK.radii, 1, 5, TRUNK.rings);
  const { position } = trunk.attributes;
  for (let i = 0; i < position.count; i++) {
    position.setX(i, position.getX(i) + TRUNK.bow * Math.sin(TRUNK.bows * position.getY(i)));
  }
  const limbs = BRANCHES.flatMap(({ from, length, lean, turn }) => [
    tube(...BRANCH_RADII, length, 4)
      .translate(0, length / 2, 0)
      .rotateZ(lean)
      .rotateY(turn)
      .translate(0, from, 0),
    tube(...TWIG.radii, TWIG.length * length, 3)
      .translate(0, TWIG.raised * length, 0)
      .rotateZ(TWIG.lean * lean)
      .translate(-Math.sin(lean) * length, from + Math.cos(lean) * length, 0)
      .rotateY(turn),
  ]);
  return mergeGeometries([trunk, ...limbs]);
}

/** Radii at the top and the foot, height, sides, and where its middle is; arms lean out. */
const BODY_PARTS = [
  { name: 'body', tube: [0.2, 0.15, 0.7, 6], x: 0, y: 1.25 },
  { name: 'chest', tube: [0.24, 0.2, 0.16, 6], x: 0, y: 1.56 },
  { name: 'left leg', tube: [0.075, 0.06, 0.82, 5], x: -0.1, y: 0.41 },
  { name: 'right leg', tube: [0.075, 0.06, 0.82, 5], x: 0.1, y: 0.41 },
  { name: 'left arm', tube: [0.055, 0.045, 0.72, 5], x: -0.27, y: 1.2, lean: 0.08 },
  { name: 'right arm', tube: [0.055, 0.045, 0.72, 5], x: 0.27, y: 1.2, lean: -0.08 },
  { name: 'neck', tube: [0.05, 0.06, 0.1, 5], x: 0, y: 1.67 },
] as const;
const HEAD = { radius: 0.14, stretched: 1.15, y: 1.82 } as const;

/** Somebody who stands there, just under 2 m tall. */
export function figureGeometry(): BufferGeometry {
  const parts = BODY_PARTS.map(({ tube: [top, foot, height, sides], x, y, ...turned }) =>
    new CylinderGeometry(top, foot, height, sides).rotateZ('lean' in turned ? turned.lean : 0).translate(x, y, 0),
  );
  const head = new SphereGeometry(HEAD.radius, 8, 6).scale(1, HEAD.stretched, 1).translate(0, HEAD.y, 0);
  return mergeGeometries([...parts, head]);
}

type SilhouetteKind = 'sedan' | 'hatch';

const isOpaque = (material: Material | Material[]): boolean => ![material].flat()[0].transparent;

/** Without a picture of its own, but with coordinates for one, so that it merges with shapes that have theirs. */
function pieceOf({ geometry, matrixWorld }: Mesh): BufferGeometry {
  const { position, normal } = geometry.attributes;
  return new BufferGeometry()
    .setAttribute('position', floatAttribute(position))
    .setAttribute('normal', floatAttribute(normal))
    .setAttribute('uv', new Float32BufferAttribute(2 * position.count, 2))
    .setIndex(geometry.index)
    .applyMatrix4(matrixWorld);
}

function buildSilhouette(kind: SilhouetteKind): BufferGeometry {
  const { group } = makeTrafficCar(kind, 0x111111);
  const pieces: BufferGeometry[] = [];
  group.updateMatrixWorld(true);
  group.traverseVisible((object: Object3D) => {
    if (object instanceof Mesh && isOpaque(object.material)) pieces.push(pieceOf(object));
  });
  return mergeGeometries(pieces);
}

const silhouettes = { sedan: once(() => buildSilhouette('sedan')), hatch: once(() => buildSilhouette('hatch')) };

/** The outline of a car of the traffic, built once and shared by all that show it: nobody frees it. */
export const carSilhouette = (kind: SilhouetteKind): BufferGeometry => silhouettes[kind]();
