/** The kart has no cabin to build: only a steering wheel, a pod with the instruments, and a mirror on an arm. */
import { BoxGeometry, CylinderGeometry, Group, MeshBasicMaterial, MeshStandardMaterial, PlaneGeometry } from 'three';
import { carriolaCabin } from '@/cars/build/carriola/carriolaCabin';
import { displayMaterial } from '../displays/displayMaterials';
import { buildSteeringWheel } from '../steeringWheel/buildSteeringWheel';
import type { WheelSpec } from '../steeringWheel/wheelRecords';
import { disposerOf, freezeMatrices, trianglesUnder } from './finish/finishCabin';
import type { CabinDetail, InteriorParts } from './interiorRecords';
import { addGroup, addPiece } from './parts/pieces';

/**
 * Used for the steering wheel alone, around its tube and, six times as many, along its rim: `high`
 * gives 14 and 84. The other pieces are the same at every detail.
 */
const SEGMENTS: Readonly<Record<CabinDetail, number>> = { high: 14, mid: 10, low: 8 };
const RUBBER = 0x1b1b1b;
const WHEEL: WheelSpec = {
  style: 'round',
  rim: RUBBER,
  grip: 'leather',
  gripColor: RUBBER,
  stitch: RUBBER,
  marker: 0x8a2a1a,
  trim: 'alu',
};

/**
 * Yields between the pieces so that the caller can spread the work over time. The parts exist only
 * once the generator has run to its end.
 */
export function* buildKartInterior(detail: CabinDetail): Generator<void, InteriorParts> {
  const layout = carriolaCabin();
  const { wheelC, wheelTilt, wheelR, cluster: pod, mirrorX, mirrorY, mirrorScale } = layout;
  const metal = new MeshStandardMaterial({ color: 0x3c3a38, roughness: 0.6, metalness: 0.5 });
  const dark = new MeshStandardMaterial({ color: 0x111111, roughness: 0.5, metalness: 0.1 });
  // A basic material, which takes no light, so the glass keeps this flat grey in any lighting.
  const grey = new MeshBasicMaterial({ color: 0x9aa3ad });
  const root = Object.assign(new Group(), { name: 'interior:carriola', matrixAutoUpdate: false });
  const inner = addGroup(root, [0, 0, 0]);

  const seg = SEGMENTS[detail];
  const wheel = yield* buildSteeringWheel(WHEEL, wheelR, { path: 6 * seg, seg });
  wheel.mount.position.copy(wheelC);
  wheel.mount.rotation.x = -wheelTilt;
  inner.add(wheel.mount);
  yield;

  const instruments = addGroup(inner, pod.c.toArray());
  instruments.rotation.x = -pod.tilt;
  addPiece(instruments, new BoxGeometry(pod.w + 0.012, pod.h + 0.012, 0.025), dark);
  const screen = new PlaneGeometry(pod.w, pod.h);
  // The housing is 0.025 deep, so its face lies at 0.0125; the screen sits 0.001 in front of it
  // and does not flicker against it.
  const cluster = addPiece(instruments, screen, displayMaterial('cluster'), [0, 0, 0.0135]);
  // `InteriorParts` demands a centre screen. The kart has none, so a tiny hidden plane takes its
  // place.
  const center = addPiece(inner, new PlaneGeometry(0.01, 0.01), dark);
  center.visible = false;

  const mirror = addGroup(inner, [mirrorX, mirrorY, wheelC.z + 0.02]);
  mirror.scale.setScalar(mirrorScale);
  // A cylinder stands along y; the quarter turn points its flat faces along z, where the glass
  // lies just in front at 0.0155.
  addPiece(mirror, new CylinderGeometry(0.1, 0.1, 0.03, 16).rotateX(Math.PI / 2), dark);
  const mirrorGlass = addPiece(mirror, new PlaneGeometry(0.17, 0.17), grey, [0, 0, 0.0155]);
  addPiece(mirror, new CylinderGeometry(0.008, 0.008, 0.3, 5), metal, [0.14, -0.08, 0]).rotation.z = -1.1;
  yield;

  // Comes after every position, rotation and scale above has been set.
  freezeMatrices(inner, wheel.spin);
  return {
    root,
    layout,
    wheel,
    cluster,
    center,
    mirror,
    mirrorGlass,
    seatItem: null,
    glows: [],
    pillarMat: metal,
    grilleMat: dark,
    ledMeshes: [],
    tris: trianglesUnder(root),
    dispose: disposerOf(root, [metal, dark, grey]),
  };
}
