/** Where the exhaust leaves the car. The exhaust effect draws the pipes themselves, and their flames. */
import { type BuildContext, surfaceZ } from '@/cars/build/buildContext';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import type { ExhaustTip } from '@/cars/catalogue/CarSpec';

/** An outlet starts this far inside the bodywork, from which its pipe then just emerges. */
const INSET_M = { rear: 0.1, side: 0.12 } as const;
const SIDE_DIRECTION = { out: 0.96, up: 0.1, back: 0.26 } as const;
const LOWEST_PROBE_M = 0.1;

function stockOutlets(build: BuildContext, { x, y, r, side }: ExhaustTip): ExhaustOutlet[] {
  const height = y + build.body.position.y;
  if (side) {
    const { out, up, back } = SIDE_DIRECTION;
    const lateral = build.entry.shell.halfWidth(y, -x) - INSET_M.side;
    return [-1, 1].map((sign) => ({ x: sign * lateral, y: height, z: -x, r, dir: [sign * out, up, back] }));
  }
  const bodywork = surfaceZ(build, false, x, Math.max(y, build.spec.clearance + LOWEST_PROBE_M));
  return [{ x, y: height, z: Math.min(build.measures.profile.rearZ(y), bodywork) - INSET_M.rear, r }];
}

export function addExhaustOutlets(build: BuildContext): void {
  build.pipes.push(...build.spec.pipes.flatMap((tip) => stockOutlets(build, tip)));
}
