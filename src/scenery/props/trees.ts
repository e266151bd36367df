/** The pine and the parts of a palm. Each shape is built once per size and shared. */
import { type BufferGeometry, ConeGeometry, CylinderGeometry, Vector3 } from 'three';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry, markNoSlice, mergeWelded } from '@/scenery/kit/kitGeometry';

/** From the ground up; `base` and `height` are shares of the tree's height, `radius` of its radius. */
const PINE_LAYERS = [
  { base: 0, height: 0.52, radius: 1 },
  { base: 0.3, height: 0.42, radius: 0.78 },
  { base: 0.55, height: 0.45, radius: 0.52 },
] as const;

const PALM_TRUNK = { topRadius: 0.15, footRadius: 0.25, rings: 10, ringSwell: 1.07, bowM: 0.22 } as const;
const FROND = { halfWidthM: 0.62, notch: 0.62, notchedAbove: 6, edgeDip: 0.38 } as const;

/** Three stacked cones with wavy, drooping rims, centred on the origin. */
export function pineGeometry(height = 5.5, radius = 1.7, segments = 9): BufferGeometry {
  const buildLayer = (layer: (typeof PINE_LAYERS)[number], index: number) => {
    const coneHeight = layer.height * height;
    const coneRadius = layer.radius * radius;
    // The cone is centred on its own middle, so this stands it at its share of the tree, then
    // lowers everything by half the tree. At height 5.5 the lowest cone is 2.86 high and gets 1.43
    // + 0 - 2.75 = -1.32, which puts its foot at -2.75.
    const lift = coneHeight / 2 + layer.base * height - height / 2;
    const cone = new ConeGeometry(coneRadius, coneHeight, segments, 2, true);
    const position = cone.getAttribute('position');
    const normal = cone.getAttribute('normal');
    const point = new Vector3();
    for (let i = 0; i < position.count; i++) {
      const { x, y, z } = point.fromBufferAttribute(position, i);
      const rim = y < -coneHeight / 2 + 0.0001 ? 1 : 0;
      // A whole number of waves, 5 for 9 segments, goes round the rim, so the wave stays
      // continuous where `atan2` jumps from pi to -pi. The layer index shifts the phase, so that
      // the rims do not line up.
      const wave = 1 + 0.1 * rim * Math.sin(Math.atan2(z, x) * Math.ceil(segments / 2) + 1.3 * index);
      position.setXYZ(i, x * wave, y + lift - 0.012 * height * rim, z * wave);
      // The normals lean outward with a fixed upward part, and point straight up at the tip.
      // `point` can be overwritten here because x, y and z were copied out of it.
      point.set(x, 0.8 * coneRadius, z).normalize();
      normal.setXYZ(i, point.x, point.y, point.z);
    }
    return cone;
  };
  // The key must name every argument that changes the shape, or two sizes would share one
  // geometry.
  return kitGeometry(`pine:${height}:${radius}:${segments}`, () => mergeWelded(PINE_LAYERS.map(buildLayer)));
}

/** One drooping frond, folded along its rib, reaching from the origin toward +z. */
export function palmFrondGeometry(length = 3.6, segments = 12): BufferGeometry {
  return kitGeometry(`frond:${length}:${segments}`, () => {
    const positions: number[] = [];
    const uvs: number[] = [];
    const index: number[] = [];
    for (let row = 0; row <= segments; row++) {
      const t = row / segments;
      const z = t * length;
      // The rib peaks about a quarter of the way out and ends 0.8 below its root, whatever the
      // length.
      const ribY = 0.75 * t - 1.55 * t * t;
      const notched = row % 2 === 1 && segments > FROND.notchedAbove;
      // The sine closes the frond to a point at both ends, and the power moves its widest place
      // from the middle to about 0.4 of the length.
      const halfWidth = FROND.halfWidthM * Math.sin(Math.PI * t ** 0.75) * (notched ? FROND.notch : 1);
      const edgeY = ribY - FROND.edgeDip * halfWidth;
      positions.push(-halfWidth, edgeY, z, 0, ribY, z, halfWidth, edgeY, z);
      uvs.push(0, t, 0.5, t, 1, t);
      if (row === 0) continue;
      const p = 3 * (row - 1);
      const q = 3 * row;
      index.push(p, q, p + 1, q, q + 1, p + 1, p + 1, q + 1, p + 2, q + 1, q + 2, p + 2);
    }
    const frond = indexedGeometry(positions, uvs, index);
    const normal = frond.getAttribute('normal');
    // Raising every normal to at least 0.6 upward keeps the folded halves from being lit as if
    // they faced the ground. It spoils the unit length, hence the normalising that follows.
    for (let i = 0; i < normal.count; i++) normal.setY(i, Math.abs(normal.getY(i)) + 0.6);
    frond.normalizeNormals();
    return frond;
  });
}

/** A ringed trunk, bowed toward +x and centred on the origin. */
export function palmTrunkGeometry(height = 7, segments = 7): BufferGeometry {
  return kitGeometry(`palmTrunk:${height}:${segments}`, () => {
    const { topRadius, footRadius, rings, ringSwell, bowM } = PALM_TRUNK;
    const trunk = new CylinderGeometry(topRadius, footRadius, height, segments, rings, true);
    const position = trunk.getAttribute('position');
    for (let i = 0; i < position.count; i++) {
      const t = position.getY(i) / height + 0.5;
      // Rounding recovers the ring's number from a height that is not exact. Even rings swell,
      // including the foot and the top.
      const swell = Math.round(rings * t) % 2 === 0 ? ringSwell : 1;
      position.setX(i, position.getX(i) * swell + bowM * Math.sin(Math.PI * t));
      position.setZ(i, position.getZ(i) * swell);
    }
    trunk.computeVertexNormals();
    return markNoSlice(trunk);
  });
}
