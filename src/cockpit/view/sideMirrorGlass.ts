/** The side mirrors as the driver sees them: glasses that show the road behind, and covers between them and the doors. */
import { BufferGeometry, CircleGeometry, Float32BufferAttribute, type Material, Mesh, Vector3 } from 'three';
import type { MirrorGlass } from '@/cars/build/builtCar';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';

type InsideExtent = NonNullable<MirrorGlass['inside']>;

/** The cover stands on the pillar's foot and the belt, and reaches up around the mirror. */
const COVER = {
  columns: 12,
  rows: 4,
  pillarM: 0.04,
  aboveM: 0.014,
  aheadM: 0.025,
  behindM: 0.03,
  leastM: 0.03,
  skirtM: 0.06,
  belowBeltM: 0.012,
  insetM: 0.008,
  bulgeM: 0.006,
} as const;
/**
 * `along` and `up` are shares of the cover's surface, from 0 to 1, and `heightShare` is a share of
 * the cover's height at that place.
 */
const TWEETER = { along: 0.55, up: 0.5, widestM: 0.024, heightShare: 0.32, sides: 28, proudM: 0.004 } as const;
const LEAST_SIZE_M = 0.0001;

/** In the car's frame. It shows a whole picture; `fitMirrorUv` narrows that. */
export function sideMirrorLens({ lens, center, size, normal }: MirrorGlass, lift = 0.003): BufferGeometry {
  // Builds the glass's own axes from its normal: a normal of (0, 0, 1) gives (1, 0, 0) across and
  // (0, 1, 0) up. The normal must not be vertical, or the cross product is zero and the picture
  // has no width.
  const across = new Vector3(0, 1, 0).cross(normal).normalize();
  const up = normal.clone().cross(across);
  // The floor keeps the divisions for the UVs finite when an extent is zero.
  const [width, height] = size.map((extent) => Math.max(LEAST_SIZE_M, extent));
  // Cloned, because the points belong to the car's model and must not move with the lift.
  const points = lens.map((point) => point.clone().addScaledVector(normal, lift));
  // Three points in a row make one triangle, as the geometry has no index. Those that face against
  // the normal are turned, or they would be culled from the driver's side.
  for (let at = 0; at + 2 < points.length; at += 3) if (isTurnedAway(points, at, normal)) swapCorners(points, at);

  const geometry = new BufferGeometry().setFromPoints(points);
  geometry.setAttribute(
    'normal',
    new Float32BufferAttribute(
      points.flatMap(() => normal.toArray()),
      3,
    ),
  );
  // The centre of the glass lands on 0.5, 0.5 and its edges on 0 and 1. On a glass 0.2 wide, a
  // point 0.05 across from the centre gets 0.75.
  const uv = points.flatMap((point) => {
    const from = point.clone().sub(center);
    return [from.dot(across) / width + 0.5, from.dot(up) / height + 0.5];
  });
  geometry.setAttribute('uv', new Float32BufferAttribute(uv, 2));
  geometry.computeBoundingSphere();
  return geometry;
}

/**
 * The cross product of two edges points to the side from which the corners run anticlockwise,
 * which is the front. A triangle without area gives 0 and is left alone.
 */
function isTurnedAway(points: readonly Vector3[], at: number, normal: Vector3): boolean {
  const [a, b, c] = points.slice(at, at + 3);
  return b.clone().sub(a).cross(c.clone().sub(a)).dot(normal) < 0;
}

function swapCorners(points: Vector3[], at: number): void {
  [points[at + 1], points[at + 2]] = [points[at + 2], points[at + 1]];
}

/** Null for a mirror that stands wholly outside. */
export function sideMirrorCovers(
  mirrors: readonly MirrorGlass[],
  layout: CabinFrame,
  cover: Material,
  grille: Material | null,
): Mesh[] {
  // Each mirror adds no mesh, one, or two when there is a grille, so the result does not match the
  // list of mirrors by index.
  return mirrors.flatMap(({ side, inside }) => {
    if (!inside) return [];
    const at = coverSurface(Math.sign(side), inside, layout);
    const mesh = new Mesh(coverGeometry(at, side > 0), cover);
    mesh.name = 'interior:tampa-retrovisor';
    return grille ? [mesh, tweeter(at, Math.sign(side), layout, inside, grille)] : [mesh];
  });
}

type Surface = (along: number, up: number) => Vector3;

/**
 * Returns a function over the unit square: `along` runs from the pillar's foot to behind the
 * mirror, `up` from just under the belt to just above the mirror. The cover and the tweeter both
 * ask it for points, so they stay in contact whatever the car's shape.
 */
function coverSurface(side: number, inside: InsideExtent, { wsBase, belt }: CabinFrame): Surface {
  const footZ = wsBase.z + COVER.pillarM;
  const topY = inside.maxY + COVER.aboveM;
  // The top edge starts at least 3 cm behind the foot, even for a mirror far forward: with the
  // foot at -0.86 and `minZ` at -0.85 it starts at -0.83, not at -0.875.
  const topFrontZ = Math.max(footZ + COVER.leastM, inside.minZ - COVER.aheadM);
  const rearZ = inside.maxZ + COVER.behindM;
  const x = inside.inner - COVER.insetM;
  return (along, up) => {
    // The bottom edge runs 6 cm farther back than the top one, so the rear edge slopes.
    const bottomZ = footZ + (rearZ + COVER.skirtM - footZ) * along;
    const bottomY = belt(bottomZ) - COVER.belowBeltM;
    const z = bottomZ + (topFrontZ + (rearZ - topFrontZ) * along - bottomZ) * up;
    // Both sines are 0 at the borders, so the outline stays put and only the middle swells, by up
    // to 6 mm towards the cabin.
    const bulge = COVER.bulgeM * Math.sin(Math.PI * up) * Math.sin(Math.PI * along);
    return new Vector3(side * (x - bulge), bottomY + (topY - bottomY) * up, z);
  };
}

function coverGeometry(at: Surface, isRight: boolean): BufferGeometry {
  const { columns, rows } = COVER;
  const points: Vector3[] = [];
  const corners: number[] = [];
  for (let j = 0; j <= rows; j++) for (let i = 0; i <= columns; i++) points.push(at(i / columns, j / rows));
  for (let j = 0; j < rows; j++) {
    for (let i = 0; i < columns; i++) {
      // Points lie row by row, 13 to a row, so the one above `a` is 13 farther on.
      const a = j * (columns + 1) + i;
      const [b, c, d] = [a + 1, a + columns + 1, a + columns + 2];
      // The left cover is the right one mirrored, which reverses the winding. The two orders make
      // both face the middle of the cabin.
      corners.push(...(isRight ? [a, b, c, b, d, c] : [a, c, b, b, c, d]));
    }
  }
  const geometry = new BufferGeometry().setFromPoints(points).setIndex(corners);
  // UVs are positions in metres, not shares, so a texture keeps its scale on covers of different
  // sizes.
  const uv = points.flatMap(({ z, y }) => [z, y]);
  geometry.setAttribute('uv', new Float32BufferAttribute(uv, 2));
  geometry.computeVertexNormals();
  return geometry;
}

function tweeter(at: Surface, side: number, { belt }: CabinFrame, inside: InsideExtent, grille: Material): Mesh {
  const place = at(TWEETER.along, TWEETER.up);
  const height = inside.maxY + COVER.aboveM - belt(place.z);
  // A cover 0.05 high gets a radius of 0.016; from 0.075 upwards the limit of 0.024 holds.
  const radius = Math.min(TWEETER.widestM, TWEETER.heightShare * height);
  const mesh = new Mesh(new CircleGeometry(radius, TWEETER.sides), grille);
  mesh.name = 'interior:tampa-retrovisor';
  mesh.position.copy(place);
  mesh.position.x -= side * TWEETER.proudM;
  // A circle faces +z when made; a quarter turn points it at the middle of the cabin, from either
  // side.
  mesh.rotation.y = (-side * Math.PI) / 2;
  return mesh;
}
