/**
 * The station's lamps are no real lights: the scene has one set of those, and every further one would cost each pixel.
 * What stands near a lamp carries its light in its colours instead.
 */
import { type BufferGeometry, Color, Vector3 } from 'three';
import { LAMP_XS } from './streetParts';

interface Lamp {
  readonly at: Vector3;
  readonly light: Color;
}

const LIGHT = {
  canopy: new Color(1, 0.95, 0.83).multiplyScalar(8),
  awning: new Color(1, 0.9, 0.72).multiplyScalar(4),
  street: new Color(1, 0.6, 0.27).multiplyScalar(30),
} as const;
/** Keeps what touches a lamp from burning out, in square metres. */
const NEAREST = 1.5;
/**
 * What an upright face gets, whichever way it looks. On a thin post the light would change from one face to the next,
 * and antialiasing, which reads colours a little outside of each, would draw coloured specks along its edges.
 */
const UPRIGHT_SHARE = 0.4;

function lampsAt(xs: readonly number[], y: number, zs: readonly number[], light: Color): Lamp[] {
  return xs.flatMap((x) => zs.map((z) => ({ at: new Vector3(x, y, z), light })));
}

const LAMPS: readonly Lamp[] = [
  ...lampsAt([-7, -1.75, 1.75, 7], 5.3, [-11.7, -7.3], LIGHT.canopy),
  ...lampsAt([-5, 0, 5], 2.8, [-18.4], LIGHT.awning),
  ...lampsAt(LAMP_XS, 7.4, [14.8], LIGHT.street),
];

const point = new Vector3();
const toLamp = new Vector3();

/** Changes the colours of solid parts. */
export function bakeLamps(solids: BufferGeometry): BufferGeometry {
  const { position, normal: normals, color } = solids.attributes;
  for (let i = 0; i < position.count; i++) {
    point.fromBufferAttribute(position, i);
    const up = normals.getY(i);
    const upright = UPRIGHT_SHARE * (1 - Math.abs(up));
    let [r, g, b] = [1, 1, 1];
    for (const { at, light } of LAMPS) {
      const distance = toLamp.subVectors(at, point).length();
      const share = (upright + Math.max(0, (up * toLamp.y) / distance)) / (distance * distance + NEAREST);
      r += share * light.r;
      g += share * light.g;
      b += share * light.b;
    }
    color.setXYZ(i, r * color.getX(i), g * color.getY(i), b * color.getZ(i));
  }
  return solids;
}
