// The car under a cloth that stands in for the player's own until that one is built. Its nose points along +x.
import { BufferGeometry, Float32BufferAttribute, MathUtils } from 'three';
import { finish, Model } from '../bench/Model';

const LENGTH = 4.5;
const HALF_WIDTH = 0.94;
const CLOTH = finish(0xb9a8dc, 'rubber');
const STATIONS = 64;
const AROUND = 40;
/** The line of the bonnet, the roof and the tail: from the rear bumper to the front one, in metres. */
// biome-ignore format: a table
const CREST = [[-2.25, 0.62], [-2.1, 0.9], [-1.6, 1.0], [-1.0, 1.2], [-0.35, 1.33], [0.3, 1.28], [0.95, 1.0], [1.4, 0.92], [1.95, 0.82], [2.18, 0.66], [2.25, 0.5]] as const;

function crestAt(x: number): number {
  const next = Math.max(
    1,
    CREST.findIndex(([at]) => at >= x),
  );
  const [[x0, y0], [x1, y1]] = [CREST[next - 1], CREST[next]];
  return MathUtils.lerp(y0, y1, MathUtils.smootherstep(x, x0, x1));
}

/** A section hangs over roof and shoulders, and falls to the ground in folds. */
function clothPoint(station: number, around: number): [number, number, number] {
  const along = 2 * (station / STATIONS) - 1;
  const x = (LENGTH / 2) * Math.sign(along) * (1 - (1 - Math.abs(along)) ** 1.6);
  const taper = 1 - 0.22 * Math.abs(along) ** 5;
  const across = 2 * (around / AROUND) - 1;
  const side = Math.sign(across);
  const overTop = Math.min(1, Math.abs(across) / 0.6);
  const fall = MathUtils.clamp((Math.abs(across) - 0.6) / 0.4, 0, 1);
  const crest = crestAt(x);
  const shoulder = Math.min(crest - 0.04, 0.78 + 0.06 * Math.cos(2 * x));
  const roofHalf = MathUtils.lerp(0.62, 0.86, MathUtils.smoothstep(1.3 - crest, 0, 0.4));
  const profile = overTop ** (2.4 + 2 * (crest - 0.8));
  const fold = fall ** 1.5 * (0.035 * Math.sin(9 * x + 2 * side) + 0.02 * Math.sin(23 * x));
  const y = fall > 0 ? MathUtils.lerp(shoulder, 0.02, fall) : MathUtils.lerp(crest, shoulder, profile);
  const z =
    side * (MathUtils.lerp(0, MathUtils.lerp(roofHalf, HALF_WIDTH, profile), overTop) * taper + 0.07 * fall + fold);
  return [x + 0.05 * fall * along, y, z];
}

export function coveredCar(): Model {
  const corners: number[] = [];
  for (let station = 0; station < STATIONS; station++) {
    for (let around = 0; around < AROUND; around++) {
      const [a, b] = [clothPoint(station, around), clothPoint(station + 1, around)];
      const [c, d] = [clothPoint(station + 1, around + 1), clothPoint(station, around + 1)];
      corners.push(...a, ...c, ...b, ...a, ...d, ...c);
    }
  }
  const cloth = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
  const model = new Model('carro_capa').add(cloth, CLOTH);
  for (const end of [0, STATIONS]) {
    const edge = Array.from({ length: AROUND + 1 }, (_, around) => clothPoint(end, around));
    const foot = [edge[0][0], 0.02, 0];
    const isTail = end === 0;
    const fan = edge
      .slice(1)
      .flatMap((next, n) => [...foot, ...(isTail ? next : edge[n]), ...(isTail ? edge[n] : next)]);
    model.add(new BufferGeometry().setAttribute('position', new Float32BufferAttribute(fan, 3)), CLOTH);
  }
  return model;
}
