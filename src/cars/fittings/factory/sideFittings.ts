/** What a model carries along its sides: raised trims, separate fenders with their lamps, and running boards. */
import { CircleGeometry, CylinderGeometry, TorusGeometry } from 'three';
import { addMesh, type BuildContext } from '@/cars/build/buildContext';
import type { FenderPods } from '@/cars/catalogue/CarSpec';
import { fenderPodGeometry, liftedTrimGeometry } from '@/cars/fittings/bodyAddOns';
import { addBox, onBothSides } from '@/cars/fittings/shapes/placing';
import { sideMapOf } from '@/cars/fittings/sideMap';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { headMat, tailMat } from '@/cars/paint/lampMaterials';

const POD_SEGMENTS = { high: 28, mid: 20, low: 14, micro: 14 } as const;
const POD_LAMP = { lengthM: 0.22, sides: 20, ringOutM: 0.02, lensOutM: 0.022, tailStretch: [0.75, 1.3] } as const;
const BOARD = { fromAxleShare: 0.95, underTubM: 0.03, thickM: 0.025 } as const;

export function* addSideTrims(build: BuildContext): Generator<void, void> {
  const ribs = build.spec.sideTrim ?? [];
  // The lowest tier goes without these trims altogether. Without ribs it also returns before the
  // side map is asked for.
  if (build.tier === 'low' || ribs.length === 0) return;
  const { shell } = build.entry;
  const side = sideMapOf(build);
  // Above the belt line the width comes from the shell, below it from the side map. Where the belt
  // isn't a finite number, the side map answers at any height.
  const sideX = (y: number, z: number) => {
    const belt = shell.belt(-z);
    return Number.isFinite(belt) && y > belt ? shell.flankHalfWidth(y, -z) : side.x(y, z);
  };
  for (const rib of ribs) {
    // The geometry is itself made in pauses, which `yield*` passes on to the caller before the
    // finished stretches come back.
    const stretches = yield* liftedTrimGeometry(rib, build.tier === 'high', sideX, side.arches);
    const finish = rib.lift || rib.chrome ? CAR_MATS.chrome : CAR_MATS.trimGloss;
    for (const stretch of stretches) onBothSides(addMesh(build, stretch, finish));
  }
}

function addPodLamp(build: BuildContext, { kind, lat, px, y, r }: NonNullable<FenderPods['front']['lamp']>): void {
  const { lengthM, sides, ringOutM, lensOutM, tailStretch } = POD_LAMP;
  const front = kind === 'head';
  // Head lamps stay round, while tail lamps are narrowed to 0.75 and raised to 1.3. For r = 0.1
  // the tail's lens is 0.15 wide and 0.26 high.
  const [across, up] = front ? [1, 1] : tailStretch;
  const outwards = front ? -1 : 1;
  // Modelled facing the tail, with the lens on z = 0.
  const bucket = new CylinderGeometry(r + 0.02, 0.55 * r, lengthM, sides)
    .rotateX(Math.PI / 2)
    .translate(0, 0, ringOutM - lengthM / 2);
  const ring = new TorusGeometry(r + 0.006, 0.009, 6, sides).translate(0, 0, ringOutM);
  const lens = new CircleGeometry(r, sides).translate(0, 0, lensOutM);
  const lit = front ? headMat : tailMat;
  for (const [shape, material] of [
    [bucket, build.finishes.body],
    [ring, CAR_MATS.chrome],
    [lens, lit],
  ] as const) {
    // Stretch and turn are applied to the geometry round its own origin, before the mesh is placed
    // on the pod. A head lamp is turned by half a circle so that its lens faces the nose.
    const pair = onBothSides(
      addMesh(build, shape.scale(across, up, 1).rotateY(front ? Math.PI : 0), material, lat, y, -px),
    );
    // Both the lens and its mirrored copy are registered, so the two sides light together.
    if (shape === lens) (front ? build.headLights : build.tailLights).push(...pair);
  }
  build.extraLamps.push({
    x: lat,
    y,
    w: 2 * r * across,
    h: 2 * r * up,
    z: outwards * lensOutM - px,
    front,
    round: true,
  });
}

function addRunningBoards(build: BuildContext, { w, y }: NonNullable<FenderPods['board']>): void {
  const { spec, measures } = build;
  // `w` is the board's outer edge measured from the centre line, not its width. With a tub 1.5 m
  // wide the inner edge is at 0.72, which is 3 cm under the tub, so no gap shows.
  const inner = (spec.tubWidth ?? spec.width) / 2 - BOARD.underTubM;
  // Each end stops 0.95 of a wheel's radius from its axle. A wheelbase of 2.8 with wheels of 0.35
  // gives 2.135 m.
  const length = spec.wheelbase - 2 * BOARD.fromAxleShare * spec.wheelR;
  const [x, z] = [(inner + w) / 2, (measures.frontZ + measures.rearZ) / 2];
  onBothSides(addBox(build, build.finishes.body, [w - inner, BOARD.thickM, length], [x, y, z]));
  // The board's top is at y + 0.0125 and the mat's underside at y + 0.012, so the mat is bedded in
  // by half a millimetre.
  onBothSides(addBox(build, CAR_MATS.trimMatte, [w - inner - 0.03, 0.008, length - 0.04], [x, y + 0.016, z]));
}

export function* addFenderPods(build: BuildContext): Generator<void, void> {
  const { spec, measures, tier } = build;
  if (!spec.pods) return;
  for (const [pod, axleZ] of [
    [spec.pods.front, measures.frontZ],
    [spec.pods.rear, measures.rearZ],
  ] as const) {
    onBothSides(addMesh(build, fenderPodGeometry(pod, axleZ, spec.wheelR, POD_SEGMENTS[tier]), build.finishes.body));
    if (pod.lamp) addPodLamp(build, pod.lamp);
    yield;
  }
  if (spec.pods.board) addRunningBoards(build, spec.pods.board);
}
