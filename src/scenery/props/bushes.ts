/** Bushes and broad-leaved crowns: a few lumpy lobes pushed into each other, with the buried triangles removed. */
import { BufferGeometry, Float32BufferAttribute, IcosahedronGeometry, Plane, Ray, Triangle, Vector3 } from 'three';
import { bulgeNoise, lcgRandom } from '@/base/seededGenerators';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { mergeWelded } from '@/scenery/kit/kitGeometry';

type Lobe = readonly [x: number, y: number, z: number, radius: number];

// biome-ignore format: one bush a line
const BUSH_LOBES: readonly (readonly Lobe[])[] = [
  [[0, 0, 0, 0.82], [0.48, -0.12, 0.2, 0.55], [-0.42, -0.08, -0.25, 0.58], [0.05, 0.38, -0.1, 0.55], [-0.15, -0.2, 0.45, 0.5]],
  [[0, 0, 0, 0.72], [0.62, -0.18, 0.05, 0.56], [-0.6, -0.15, 0.1, 0.56], [0.1, 0.2, 0.55, 0.5], [-0.05, 0.25, -0.55, 0.52]],
  [[0, -0.15, 0, 0.7], [0.12, 0.45, 0.05, 0.58], [-0.3, 0.1, 0.25, 0.5], [0.32, -0.05, -0.2, 0.5]],
];

/** From afar a bush keeps its first lobes only, a little larger so that it covers as much. */
const FAR_BUSH = { lobes: 3, swell: 1.06 } as const;
/** A triangle is tested at a grid of points, this many steps along each edge. */
const HIDDEN_FACE_STEPS = 3;
/** A point counts as buried only this deep inside a lobe, so that no crack opens where two lobes meet. */
const BURIED_DEPTH = 0.97;

/** One lumpy ball, flatter below than above. Its normals lean upward, so that it takes the light like leaves. */
export function bushLobe(
  cx: number,
  cy: number,
  cz: number,
  radius: number,
  detail: number,
  phase: number,
  squash = 0.82,
): BufferGeometry {
  const lobe = new IcosahedronGeometry(1, detail);
  const position = lobe.getAttribute('position');
  const normal = lobe.getAttribute('normal');
  const point = new Vector3();
  for (let i = 0; i < position.count; i++) {
    const { x, y, z } = point.fromBufferAttribute(position, i);
    const reach = radius * (1 + 0.16 * bulgeNoise(x, y, z, phase));
    const height = y * squash * (y < 0 ? 0.85 : 1);
    position.setXYZ(i, cx + x * reach, cy + height * reach, cz + z * reach);
    point.set(x, 0.85 * y + 0.25, z).normalize();
    normal.setXYZ(i, point.x, point.y, point.z);
  }
  return lobe;
}

/** A lobe as a solid that can say whether a point lies inside it. */
class LobeSolid {
  readonly faces: Triangle[] = [];
  private innerRadius = Infinity;
  private outerRadius = 0;
  private readonly ray = new Ray();
  private readonly hit = new Vector3();

  constructor(lobe: BufferGeometry, centre: Vector3) {
    const position = lobe.getAttribute('position');
    const plane = new Plane();
    this.ray.origin.copy(centre);
    for (let i = 0; i < position.count; i += 3) {
      const face = new Triangle().setFromAttributeAndIndices(position, i, i + 1, i + 2);
      this.faces.push(face);
      this.innerRadius = Math.min(this.innerRadius, Math.abs(face.getPlane(plane).distanceToPoint(centre)));
      this.outerRadius = Math.max(this.outerRadius, face.a.distanceTo(centre));
    }
  }

  contains(point: Vector3): boolean {
    const { ray, hit } = this;
    const distance = point.distanceTo(ray.origin);
    if (distance >= this.outerRadius) return false;
    if (distance < BURIED_DEPTH * this.innerRadius) return true;
    ray.lookAt(point);
    // A lobe is star-shaped about its centre: the first face that the ray meets is the only one.
    const meetsSkin = this.faces.some((face) => ray.intersectTriangle(face.a, face.b, face.c, false, hit));
    return meetsSkin && distance < BURIED_DEPTH * hit.distanceTo(ray.origin);
  }

  buries(face: Triangle): boolean {
    const sample = new Vector3();
    for (let a = 0; a <= HIDDEN_FACE_STEPS; a++) {
      for (let b = 0; a + b <= HIDDEN_FACE_STEPS; b++) {
        sample.copy(face.a).multiplyScalar(a).addScaledVector(face.b, b);
        sample.addScaledVector(face.c, HIDDEN_FACE_STEPS - a - b).divideScalar(HIDDEN_FACE_STEPS);
        if (!this.contains(sample)) return false;
      }
    }
    return true;
  }
}

function withFaces(lobe: BufferGeometry, faces: number[]): BufferGeometry {
  const kept = new BufferGeometry();
  for (const name of ['position', 'normal', 'uv']) {
    const { array, itemSize } = lobe.getAttribute(name);
    const values = faces.flatMap((face) => [...array.subarray(3 * face * itemSize, 3 * (face + 1) * itemSize)]);
    kept.setAttribute(name, new Float32BufferAttribute(values, itemSize));
  }
  lobe.dispose();
  return kept;
}

/** Drops the triangles that lie wholly inside another lobe. Lobes must be plain triangle lists. */
export function cullHiddenLobeFaces(lobes: BufferGeometry[], centres: readonly Vector3[]): BufferGeometry[] {
  if (lobes.some((lobe) => lobe.index || !lobe.hasAttribute('uv') || !lobe.hasAttribute('normal'))) return lobes;
  const solids = lobes.map((lobe, i) => new LobeSolid(lobe, centres[i]));
  return solids.map((solid, i) => {
    const isBuried = (face: Triangle) => solids.some((other) => other !== solid && other.buries(face));
    const shown = solid.faces.flatMap((face, index) => (isBuried(face) ? [] : [index]));
    return shown.length === solid.faces.length ? lobes[i] : withFaces(lobes[i], shown);
  });
}

/** One of three shared bushes of about 1 m radius; `detail` is 1 near the road and 0 far from it. */
export function bushGeometry(variant: number, detail = 1): BufferGeometry {
  const shape = Math.abs(variant) % BUSH_LOBES.length;
  return kitGeometry(`bush:${shape}:${detail}`, () => {
    const random = lcgRandom(11 + 7 * shape);
    const rows = detail ? BUSH_LOBES[shape] : BUSH_LOBES[shape].slice(0, FAR_BUSH.lobes);
    const swell = detail ? 1 : FAR_BUSH.swell;
    const lobes = rows.map(([x, y, z, radius]) => bushLobe(x, y, z, radius * swell, detail, 10 * random()));
    const centres = rows.map(([x, y, z]) => new Vector3(x, y, z));
    return mergeWelded(cullHiddenLobeFaces(lobes, centres));
  });
}

const ungrown = BUSH_LOBES.flatMap((_, shape) => [() => bushGeometry(shape, 1), () => bushGeometry(shape, 0)]);

/** Builds one bush ahead of its first use. True when none was left. */
export function growNextBush(): boolean {
  const grow = ungrown.pop();
  grow?.();
  return !grow;
}
