/** A distant hill: a leaning cone whose outline is broken by spurs and gullies drawn from a seed. */
import { type BufferGeometry, ConeGeometry, Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { parkMillerFromFraction } from '@/base/seededGenerators';
import { markNoSlice } from '@/scenery/kit/kitGeometry';

/** A new hill centred on the origin, owned by whoever takes it. `seed` lies in [0, 1). */
export function ridgeGeometry(radius: number, height: number, seed: number, around = 20, up = 4): BufferGeometry {
  const random = parkMillerFromFraction(seed);
  const [spurs, folds, crags, gullies] = Array.from({ length: 4 }, () => 6.28 * random());
  const leanM = 0.5 * (random() - 0.5) * 0.4 * radius;
  // A ripple needs two segments per wave: a coarse hill leaves out those that it cannot carry.
  const ripple = (waves: number, angle: number, phase: number) =>
    2 * waves <= around ? Math.sin(waves * angle + phase) : 0;

  const hill = new ConeGeometry(radius, height, around, up, true);
  const position = hill.getAttribute('position');
  const point = new Vector3();
  for (let i = 0; i < position.count; i++) {
    const { x, y, z } = point.fromBufferAttribute(position, i);
    if (Math.hypot(x, z) < 0.0001) {
      position.setXYZ(i, leanM, y, 0);
      continue;
    }
    const angle = Math.atan2(z, x);
    const rise = y / height + 0.5;
    const outline =
      1 +
      0.2 * Math.sin(4 * angle + spurs) +
      0.1 * ripple(9, angle, folds + 3 * rise) +
      0.05 * ripple(19, angle, crags + 9 * rise);
    const reach = outline * (1 - 0.13 * Math.max(0, ripple(11, angle, gullies + 2 * rise)) ** 3);
    const swell = 0.05 * Math.sin(3 * angle + folds) * rise + 0.02 * ripple(13, angle, 10 * rise);
    position.setXYZ(i, x * reach + leanM * rise, y + height * swell, z * reach);
  }
  hill.computeVertexNormals();
  return markNoSlice(hill);
}

/** Wears a hill's point down to a granite dome with a lower shoulder, and lets its foot run out flat. */
export function roundRidge(hill: BufferGeometry, height: number): BufferGeometry {
  const position = hill.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    const rise = clamp(position.getY(i) / height + 0.5, 0, 1);
    const shoulder = 0.1 * Math.sin(Math.PI * rise) * Math.sin(0.035 * (position.getX(i) + position.getZ(i)) + height);
    const dome = lerp(smoothstep(0, 1, rise), 1 - (1 - rise) ** 2, 0.45);
    position.setY(i, height * (dome + shoulder - 0.5));
  }
  hill.computeVertexNormals();
  return hill;
}
