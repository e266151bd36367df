/** Puts the wheelbarrow kart together from its shared pieces: the one car that is not lofted, and needs no slicing. */
import { Group, MeshStandardMaterial, type Object3D } from 'three';
import type { BuildOptions, BuiltCar, CarTier, FarModel } from '@/cars/build/builtCar';
import type { CarDetail } from '@/cars/build/carDetail';
import { absentLight, sharedMesh } from '@/cars/build/sharedMesh';
import { finishesOf } from '@/cars/build/steps/carFinishes';
import { neonOf } from '@/cars/build/steps/carLights';
import { CARRIOLA_SPEC } from '@/cars/catalogue/models/carriola';
import type { CarLook } from '@/cars/look/carLook';
import { headLightMat, tailMat } from '@/cars/paint/lampMaterials';
import { carriolaFarPieces, carriolaPieces, carriolaTriangles } from './carriolaPieces';
import { KART } from './carriolaShapes';
import { KartDriver } from './KartDriver';

/**
 * Just behind the end of the exhaust tube, which stops at z = 1.28. It replaces whatever z the
 * spec's pipes have.
 */
const PIPE_END_Z = 1.3;
/**
 * The outer loop runs over the axles and the inner one over the sides, which yields front left,
 * front right, rear left, rear right, the order that `BuiltCar.wheels` promises.
 */
const WHEEL_PLACES = [KART.frontZ, KART.rearZ].flatMap((z) =>
  [-1, 1].map((side) => [side * KART.halfTrack, KART.wheelR, z] as const),
);

/**
 * One instance serves all karts, near and far, so a change to it shows on all of them. The colours
 * come from the vertices.
 */
const ironMat = new MeshStandardMaterial({
  name: 'carriola:ferro',
  vertexColors: true,
  roughness: 0.72,
  metalness: 0.38,
});
const clothMat = new MeshStandardMaterial({ name: 'carriola:roupa', vertexColors: true, roughness: 0.9, metalness: 0 });

function addGroup(name: string, parent: Object3D): Group {
  const group = Object.assign(new Group(), { name });
  parent.add(group);
  return group;
}

/**
 * The hull hangs under `body`, where `setModelTier` spares it by identity while hiding its
 * siblings; the far wheels hang under `root` and are toggled on their own. Both start hidden to
 * agree with tier 0, because a request for the tier already recorded returns without touching
 * anything. With no `mid`, a request for level 1 shows the full kart.
 */
function addFarKart(root: Group, body: Group, tier: CarDetail): FarModel {
  const pieces = carriolaFarPieces();
  const hull = addGroup('carriola:longe', body);
  const wheels = addGroup('carriola:longe-rodas', root);
  hull.visible = wheels.visible = false;
  sharedMesh(pieces.hull, ironMat, 'carriola:longe-casca', hull);
  for (const place of WHEEL_PLACES)
    sharedMesh(pieces.wheel, ironMat, 'carriola:longe-roda', wheels).position.set(...place);
  return { hull, wheels, body, calipers: null, on: false, tier: 0, hidden: [], tris: carriolaTriangles(tier) };
}

/** Of the look only the paint and the neon count. */
export function buildCarriola(look: CarLook, carTier: CarTier, options: BuildOptions = {}): BuiltCar {
  // The kart has pieces for three tiers only, so micro falls back to low.
  const tier = carTier === 'micro' ? 'low' : carTier;
  const pieces = carriolaPieces(tier);
  const root = Object.assign(new Group(), { name: 'carriola' });
  const body = addGroup('', root);
  sharedMesh(pieces.metal, ironMat, 'carriola:ferragem', body);
  const steering = sharedMesh(pieces.steer, ironMat, 'carriola:volante', body);
  const figure = sharedMesh(pieces.driver, clothMat, 'carriola:piloto', body);
  // Each wheel's geometry is centred on its hub and the group carries the position, so that
  // spinning the group about x turns the wheel in place.
  const wheels = WHEEL_PLACES.map((place) => {
    const wheel = addGroup('wheels', root);
    wheel.position.set(...place);
    sharedMesh(pieces.wheel, ironMat, 'carriola:roda', wheel);
    return wheel;
  });
  const tray = sharedMesh(pieces.tray, finishesOf(look, CARRIOLA_SPEC).body, 'carriola:cacamba', body);
  // The driver takes over the tray's `onBeforeRender`, so it only runs while the tray is drawn.
  // Once the far hull replaces the tray, the doll is no longer updated.
  const driver = new KartDriver({ root, body, tray, steering, figure });
  // Whoever looks out of the kart sits where the driver does.
  root.userData.cockpit = { hide: () => driver.hide(), show: () => driver.show() };
  // `neonFx` has to follow the spread, since it overrides the effect that the look asks for. The
  // entry in `borrowed` is what disposes the doll together with the car.
  return {
    group: root,
    paintMeshes: [tray],
    headLights: [sharedMesh(pieces.lamp, headLightMat, 'carriola:farol', body)],
    tailLights: [sharedMesh(pieces.tail, tailMat, 'carriola:lanterna', body)],
    glow: absentLight('carriola:glow', body),
    reflection: absentLight('carriola:reflexo', root),
    wheels,
    wheelR: KART.wheelR,
    pipes: CARRIOLA_SPEC.pipes.map(({ x, y, r }) => ({ x, y, z: PIPE_END_Z, r })),
    length: CARRIOLA_SPEC.length,
    width: CARRIOLA_SPEC.width,
    spacer: { now: 0, max: 0, calipers: null },
    far: options.far ? addFarKart(root, body, tier) : undefined,
    ...neonOf(look.neon),
    neonFx: 0,
    borrowed: [() => driver.dispose()],
  };
}
