/**
 * Gives a car its two distant forms: a mid model, which is a coarser body on the real wheels, and a far hull with
 * everything, wheels included, in a handful of meshes. Both stay hidden until `carLod` shows them.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
  Group,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
} from 'three';
import { once } from '@/base/loading/once';
import type { BodyParts } from '@/cars/body/bodyRecord';
import type { BuildContext } from '@/cars/build/buildContext';
import type { BuiltCar, FarModel } from '@/cars/build/builtCar';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { bodyRegions } from '@/cars/build/plan/bodyRegions';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import { isHoodOpen } from '@/cars/fittings/shapes/hoodState';
import { mergeGroupByMaterial } from '@/cars/geometry/mergeGroup';
import { simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { addSharedRef, isShared } from '@/cars/geometry/sharing/sharedGeometry';
import { elementCount, meshesUnder } from '@/cars/geometry/vertexBuffers';
import { linerSideMat } from '@/cars/paint/bodyMaterials';
import { CAR_MATS, rimMetalMat } from '@/cars/paint/carMaterials';
import { applyFarPalette, applyPalette } from '@/cars/paint/paletteAtlas';
import { panelMaterials } from '@/cars/paint/panelMaterials';
import { rimRadius } from '@/cars/wheels/wheelKit';
import { farShellParts, LIT_KEYS, midPartsOf } from './distantParts';

/** A coarse body is this much smaller than the full one, whose lamps must not sink into it. */
const SHRINK_M = { far: 0.03, mid: 0.004 } as const;
const HULL_SIMPLIFY = { maxErr: 0.02, normalW: 0.1, free: true } as const;
/**
 * The rim disc stands this far outside the closed end of the tyre, because two faces in one plane
 * would flicker.
 */
const FAR_WHEEL = { sides: 12, rimProudM: 0.004 } as const;

/** Of radius and width 1, scaled to each car as it merges them. */
const wheelShapes = once(() => ({
  tyre: new CylinderGeometry(1, 1, 1, FAR_WHEEL.sides).rotateZ(Math.PI / 2),
  rim: new CircleGeometry(1, FAR_WHEEL.sides).rotateY(Math.PI / 2),
}));

/** The fittings as they were before the full car merged them. */
export interface DistantCopies {
  far: Group;
  /**
   * Null when no coarse body is at hand or the car wants none; then no mid model is built.
   */
  mid: { fittings: Group; parts: BodyParts } | null;
}

/**
 * Flattens the wanted fittings into one group in the body's own coordinates. The copies refer to
 * the same geometry and materials as the originals. Lamps are left out because the full car's own
 * stay lit at every distance, and meshes with several materials because the later merge sorts by a
 * single one.
 */
function copyFittings(build: BuildContext, wanted: (mesh: Mesh) => boolean): Group {
  const { body, headLights, tailLights } = build;
  // Parents and children are both brought up to date, since the matrices read below may be older
  // than the last move.
  body.updateWorldMatrix(true, true);
  const toBody = body.matrixWorld.clone().invert();
  const copies = new Group();
  for (const mesh of meshesUnder(body)) {
    const isLamp = headLights.includes(mesh) || tailLights.includes(mesh);
    if (isLamp || mesh.name.startsWith('shell:') || Array.isArray(mesh.material) || !wanted(mesh)) continue;
    const copy = new Mesh(addSharedRef(mesh.geometry), mesh.material);
    copy.renderOrder = mesh.renderOrder;
    // As a matrix: a turned piece inside a stretched group has a shear that position, rotation and scale would lose.
    copy.matrixAutoUpdate = false;
    // This gives the mesh's place relative to the body, whatever groups lie between: with the body
    // at x = 5 and the mesh at x = 6 in the world, the copy sits at x = 1.
    copy.matrix.multiplyMatrices(toBody, mesh.matrixWorld);
    copies.add(copy);
  }
  return copies;
}

/**
 * Has to run while the fittings are still separate meshes. The result is kept until
 * `buildFarModel`, which moves these groups into the hull and the mid model, so one set of copies
 * serves one car.
 */
export function takeDistantCopies(build: BuildContext): DistantCopies {
  const parts = midPartsOf(build);
  // A piece marked `farOnly` is taken even while it is hidden.
  const showsFromAfar = ({ visible, userData, material }: Mesh) =>
    (visible || userData.farOnly) && !userData.nearOnly && material !== linerSideMat;
  const copies = {
    far: copyFittings(build, showsFromAfar),
    mid: parts && { parts, fittings: copyFittings(build, ({ visible, userData }) => visible && !userData.lampVol) },
  };
  // Only after both copies are made may these leave the full car, or the hull would lack them too.
  for (const mesh of meshesUnder(build.body)) if (mesh.userData.farOnly) mesh.removeFromParent();
  return copies;
}

function hiddenGroup(name: string, parent: Object3D): Group {
  const group = Object.assign(new Group(), { name, visible: false });
  parent.add(group);
  return group;
}

/**
 * Wraps the parts in meshes with this car's own finishes and shrinks the whole slightly. A key
 * without a material gets the body paint.
 */
function coarseBody(build: BuildContext, parts: Iterable<[string, BufferGeometry]>, shrinkM: number): Group {
  const { spec, entry, finishes } = build;
  // The finishes come last, so they win over a panel material with the same key.
  const materials = new Map<string, Material>([
    ...panelMaterials(bodyRegions(planBody(spec, 'low'), entry.shell)),
    ...Object.entries(finishes),
  ]);
  const height = Math.max(...spec.cabin.map(([, y]) => y));
  const body = new Group();
  // Width and length shrink about the middle, height from the ground up, where only the top moves;
  // hence half the amount. With 0.03, a width of 1.8 becomes 1.77, which is 0.015 on each side,
  // and a height of 1.2 becomes 1.185, also 0.015.
  body.scale.set(1 - shrinkM / spec.width, 1 - shrinkM / 2 / height, 1 - shrinkM / spec.length);
  for (const [key, geometry] of parts) body.add(new Mesh(geometry, materials.get(key) ?? finishes.body));
  return body;
}

/** These wheels do not turn: at this size nobody can tell. */
function farWheels({ spec, look, measures, wheels, body }: BuildContext): Mesh[] {
  const rimMaterial = rimMetalMat(colorEntry(WHEEL_COLORS, look.wheels).hex);
  const rimR = rimRadius(spec.wheelR, look.rimSize);
  return wheels.flatMap(({ position, rotation }) => {
    const side = Math.sign(position.x);
    const tyre = new Mesh(wheelShapes().tyre, CAR_MATS.rubber);
    // The shape's axle lies along x, so x takes the width and the other two axes the radius.
    tyre.scale.set(measures.tireWidth, spec.wheelR, spec.wheelR);
    const rim = new Mesh(wheelShapes().rim, rimMaterial);
    // The disc is flat, so the sign in x changes no size; it only makes the normal point outward
    // on the left as well.
    rim.scale.set(side, rimR, rimR);
    // For a tyre 0.2 wide on the negative side this is -(0.1 + 0.004) = -0.104.
    rim.position.x = side * (measures.tireWidth / 2 + FAR_WHEEL.rimProudM);
    // Of the wheel's rotation only the part about z is kept; steering and rolling are dropped. The
    // body's position is subtracted because the hull hangs under the body.
    const place = new Matrix4().makeRotationZ(rotation.z).setPosition(position.clone().sub(body.position));
    // Multiplies in front of the scale and offset set above, so these must be set first.
    for (const piece of [tyre, rim]) piece.applyMatrix4(place);
    return [tyre, rim];
  });
}

/** Folds the hull into the far palette, merges it and thins it out. */
function* paletteFarModel(hull: Group): Generator<void, Map<Material, Mesh>> {
  // Comes before the merge, which makes one mesh per material: the fewer materials are left, the
  // fewer meshes.
  applyFarPalette(hull);
  const merged = yield* mergeGroupByMaterial(hull);
  for (const mesh of merged.values()) {
    yield;
    // A mesh can leave the merge with geometry that is still shared, and that is kept as it is.
    if (!isShared(mesh.geometry)) mesh.geometry = simplifyGeometry(mesh.geometry, HULL_SIMPLIFY);
  }
  return merged;
}

function* buildHull(build: BuildContext, fittings: Group): Generator<void, Group> {
  const parts = yield* farShellParts(build);
  yield;
  const hull = hiddenGroup('far', build.body).add(
    coarseBody(build, parts, SHRINK_M.far),
    fittings,
    ...farWheels(build),
  );
  yield;
  // The merge is keyed by material, so this finds the one mesh that wears the car's paint, if
  // there is any, and lists it with the other painted meshes.
  const paint = (yield* paletteFarModel(hull)).get(build.finishes.body);
  if (paint) build.paintMeshes.push(paint);
  return hull;
}

function* buildMid(build: BuildContext, fittings: Group, parts: BodyParts): Generator<void, Group> {
  yield;
  // The far parts were cut without lamps, but these come from a full body, so the lamps are taken
  // out here. An open hood also loses its panel.
  const shown = [...parts].filter(([key]) => !LIT_KEYS.has(key) && !(key === 'hood' && isHoodOpen(build.look)));
  const mid = hiddenGroup('mid', build.body).add(coarseBody(build, shown, SHRINK_M.mid), fittings);
  applyPalette(mid, () => false);
  const paint = (yield* mergeGroupByMaterial(mid)).get(build.finishes.body);
  if (paint) build.paintMeshes.push(paint);
  return mid;
}

/**
 * Three elements make a triangle, and an instanced mesh counts once for each instance: 12
 * triangles drawn 4 times are 48.
 */
function trianglesOf(...roots: Object3D[]): number {
  const drawn = (mesh: Mesh) => (elementCount(mesh.geometry) / 3) * (mesh instanceof InstancedMesh ? mesh.count : 1);
  return roots.flatMap(meshesUnder).reduce((sum, mesh) => sum + drawn(mesh), 0);
}

export function* buildFarModel(build: BuildContext, car: BuiltCar, copies: DistantCopies): Generator<void, FarModel> {
  // Counted before the hull and the mid model are hung under the body, so that they cannot swell
  // the full car's number.
  const near = trianglesOf(car.group);
  // These go on being drawn with the distant forms, so their triangles are added to both counts.
  const lights = [...car.headLights, ...car.tailLights, car.glow, car.reflection];
  const hull = yield* buildHull(build, copies.far);
  const mid = copies.mid ? yield* buildMid(build, copies.mid.fittings, copies.mid.parts) : undefined;
  return {
    hull,
    wheels: hiddenGroup('farWheels', build.root),
    body: build.body,
    calipers: build.spacer.calipers,
    mid,
    on: false,
    tier: 0,
    hidden: [],
    tris: { near, far: trianglesOf(hull, ...lights), mid: mid && trianglesOf(mid, ...lights) },
  };
}
