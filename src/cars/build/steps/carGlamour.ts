/** The two effects that a look can add to a finished car: the phantom paint's aura, and the laser in its right lamp. */
import { Box3, type Mesh, Vector3 } from 'three';
import type { BuildContext } from '@/cars/build/buildContext';
import { makeLaser } from '@/cars/effects/laserBeam';
import { makePhantomAura } from '@/cars/effects/phantomAura';
import { paintOf } from '@/cars/look/carLook';

const AURA = { paint: 'phantom', overSize: 1.02 } as const;
const ANCHOR = { rightOfM: 0.08, onLampWithinM: 0.012, reachM: 0.04, rounds: 3, proudM: 0.006 } as const;

export function addAura({ spec, look, root }: BuildContext): void {
  if (paintOf(look, spec.fixedPaint) !== AURA.paint) return;
  const height = Math.max(...spec.cabin.map(([, y]) => y));
  root.add(makePhantomAura(AURA.overSize * spec.length, AURA.overSize * spec.width, height));
}

function rightLampPoints({ headLights, body }: BuildContext): Vector3[] {
  const points = headLights.flatMap(({ geometry: { attributes } }) =>
    Array.from({ length: attributes.position.count }, (_, i) =>
      new Vector3().fromBufferAttribute(attributes.position, i),
    ),
  );
  return points.filter(({ x }) => x > ANCHOR.rightOfM).map((point) => point.add(body.position));
}

/** The middle of a lamp is often unlit, as in a ring or between twin lamps: the dot settles on the nearest lit part. */
function laserAnchor(lit: readonly Vector3[]): Vector3 {
  const anchor = new Box3().setFromPoints([...lit]).getCenter(new Vector3());
  const gap = ({ x, y }: Vector3) => Math.hypot(x - anchor.x, y - anchor.y);
  const nearest = lit.reduce((best, point) => (gap(point) < gap(best) ? point : best));
  if (gap(nearest) > ANCHOR.onLampWithinM) anchor.copy(nearest);
  const around = () => lit.filter((point) => gap(point) <= ANCHOR.reachM);
  for (let round = 0; round < ANCHOR.rounds; round++) {
    const near = around();
    anchor.copy(near.reduce((sum, point) => sum.add(point), new Vector3()).divideScalar(near.length));
  }
  return anchor.setZ(around().reduce((z, point) => Math.min(z, point.z), anchor.z) - ANCHOR.proudM);
}

/** After the lamps are merged. A car without a lit right lamp gets none. */
export function addLaser(build: BuildContext): Mesh | undefined {
  const lit = build.look.laser === 'off' ? [] : rightLampPoints(build);
  if (lit.length === 0) return undefined;
  const laser = makeLaser(laserAnchor(lit), build.look.laser);
  build.root.add(laser);
  return laser;
}
