/**
 * Makes room for the cabin inside the car that it stands in: what the body has beside and ahead of the driver is
 * pressed down below the eyes, and the wheels and what else no eye in it can see are hidden. `restore` gives the car
 * back exactly as it was.
 */
import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  InstancedMesh,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
} from 'three';
import { smoothstep } from '@/base/maths';
import type { BuiltCar, MirrorGlass } from '@/cars/build/builtCar';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { objectMarks } from '@/render/marks';

/** What a car does by itself while somebody looks out of it. */
interface CockpitHook {
  hide(): void;
  show(): void;
}

interface PressedMesh {
  mesh: Mesh;
  original: BufferGeometry;
  pressed: BufferGeometry;
  /** The car was thrown away with the pressed geometry on it, and takes the original along. */
  onDispose(): void;
}

const CUT_BELOW_EYE_M = 0.17;
const LOWEST_TOP_M = 0.01;
/** In shares of the cabin's half-width, and in metres behind the eye. */
const PRESS = { half: [0.7, 1.1], behind: [0.35, 0.9], ahead: [-3.2, -2.6], edgeRise: 1.2, least: 0.001 } as const;
const EXACT = 0.0001;
/** What belongs to a door mirror: this far around its glass, and ahead of it. The driver looks into it. */
const MIRROR = { aroundM: 0.04, aheadM: 0.16, behindM: 0.03 } as const;
const WHEELS = new Set(['wheelSet', 'farWheels']);
/** What ends this far below the windows is behind the doors, the dash and the bonnet. */
const UNSEEN_BELOW_BELT_M = 0.25;

const box = new Box3();

export class BodyFlattener {
  private group: Object3D | null = null;
  private readonly entries: PressedMesh[] = [];
  private readonly hiddenWheels: Object3D[] = [];
  private readonly lowMeshes: Mesh[] = [];

  /** Call it in every frame in which the cabin is seen: the car's model may have changed. */
  apply({ group, mirrors = [] }: BuiltCar, layout: CabinFrame): void {
    if (group !== this.group) {
      this.restore();
      this.group = group;
      this.hideWheels(group);
      this.press(group, layout, mirrors);
      // A kart has nothing that one could not look down on.
      if (!hookOf(group)) this.hideLow(group, layout);
    }
    hookOf(group)?.hide();
  }

  restore(): void {
    const { group, entries, hiddenWheels, lowMeshes } = this;
    if (!group) return;
    this.group = null;
    hookOf(group)?.show();
    for (const wheels of hiddenWheels.splice(0)) wheels.visible = true;
    for (const mesh of lowMeshes.splice(0)) mesh.layers.set(0);
    for (const { mesh, original, pressed, onDispose } of entries.splice(0)) {
      if (mesh.geometry === pressed) mesh.geometry = original;
      pressed.removeEventListener('dispose', onDispose);
      freeOwn(pressed);
    }
  }

  private hideWheels(car: Object3D): void {
    car.traverse((object) => {
      if (!object.visible || !WHEELS.has(object.name)) return;
      object.visible = false;
      this.hiddenWheels.push(object);
    });
  }

  /** Skirts, grilles and plates would each be a draw. By their layers, since the car itself writes their `visible`. */
  private hideLow(car: Object3D, { beltY, dy }: CabinFrame): void {
    const inCar = new Matrix4();
    for (const mesh of meshesUnder(car)) {
      if (mesh instanceof InstancedMesh || [mesh.material].flat().some(isSeenAnyway)) continue;
      placeIn(car, mesh, inCar);
      if (topOf(mesh, inCar) >= beltY + dy - UNSEEN_BELOW_BELT_M) continue;
      mesh.layers.disableAll();
      this.lowMeshes.push(mesh);
    }
  }

  private press(car: Object3D, layout: CabinFrame, mirrors: readonly MirrorGlass[]): void {
    const inCar = new Matrix4();
    for (const mesh of meshesUnder(car)) {
      if (isLeftAlone(mesh) || !placeIn(car, mesh, inCar)) continue;
      const pressed = pressedCopy(mesh.geometry, inCar, layout, mirrors);
      if (pressed) this.entries.push(wear(mesh, pressed));
    }
  }
}

function hookOf(car: Object3D): CockpitHook | undefined {
  return car.userData.cockpit;
}

function isLeftAlone(mesh: Mesh): boolean {
  const isWheel = mesh.name === 'wheels' || mesh.parent?.name === 'wheels';
  return isWheel || objectMarks(mesh).noFlatten === true || mesh instanceof InstancedMesh;
}

/** The mesh's matrix in the car's space. False when it turns the mesh, since pressing down would then shear it. */
function placeIn(car: Object3D, mesh: Mesh, out: Matrix4): boolean {
  out.identity();
  for (let node: Object3D | null = mesh; node && node !== car; node = node.parent) {
    if (node.matrixAutoUpdate) node.updateMatrix();
    out.premultiply(node.matrix);
  }
  const [xx, xy, xz, , yx, yy, yz, , zx, zy, zz] = out.elements;
  const isTurned = [xy, xz, yx, yz, zx, zy].some((term) => Math.abs(term) > EXACT);
  return !isTurned && Math.min(xx, yy, zz) > EXACT;
}

/** Light on the road is seen far beyond the car, and wheel arches, which show both sides, reach into some boots. */
function isSeenAnyway({ transparent, side }: Material): boolean {
  return transparent || side === DoubleSide;
}

function topOf({ geometry }: Mesh, inCar: Matrix4): number {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  return geometry.boundingBox ? box.copy(geometry.boundingBox).applyMatrix4(inCar).max.y : Number.POSITIVE_INFINITY;
}

/** Null when nothing of it is in the way. All but the positions is shared with the original. */
function pressedCopy(
  original: BufferGeometry,
  inCar: Matrix4,
  layout: CabinFrame,
  mirrors: readonly MirrorGlass[],
): BufferGeometry | null {
  const { position } = original.attributes;
  if (!(position instanceof BufferAttribute) || position.itemSize !== 3) return null;
  const [scaleX, , , , , scaleY, , , , , scaleZ, , atX, atY, atZ] = inCar.elements;
  const { eye, dy, half } = layout;
  const cutY = eye.y + dy - CUT_BELOW_EYE_M;
  if (!original.boundingBox) original.computeBoundingBox();
  if ((original.boundingBox?.max.y ?? -Infinity) * scaleY + atY <= cutY + LOWEST_TOP_M) return null;

  let lowered: BufferAttribute | null = null;
  for (let vertex = 0; vertex < position.count; vertex++) {
    const y = position.getY(vertex) * scaleY + atY;
    if (y <= cutY) continue;
    const x = position.getX(vertex) * scaleX + atX;
    const z = position.getZ(vertex) * scaleZ + atZ;
    const weight = pressAt(x, z - eye.z, half);
    const top = cutY + PRESS.edgeRise * (1 - weight);
    if (weight <= PRESS.least || y <= top || isOfMirror(mirrors, x, y, z)) continue;
    lowered ??= position.clone();
    lowered.setY(vertex, (top - atY) / scaleY);
  }
  return lowered && withPositions(original, lowered);
}

/** How far a point is pressed down, from its place across the car and behind the eye. */
function pressAt(x: number, behindM: number, half: number): number {
  return (
    smoothstep(PRESS.half[0] * half, PRESS.half[1] * half, Math.abs(x)) *
    (1 - smoothstep(PRESS.behind[0], PRESS.behind[1], behindM)) *
    smoothstep(PRESS.ahead[0], PRESS.ahead[1], behindM)
  );
}

function isOfMirror(mirrors: readonly MirrorGlass[], x: number, y: number, z: number): boolean {
  return mirrors.some(({ center, size: [width, height] }) => {
    const { aroundM, aheadM, behindM } = MIRROR;
    const isAround = Math.abs(x - center.x) < width / 2 + aroundM && Math.abs(y - center.y) < height / 2 + aroundM;
    return isAround && z > center.z - aheadM && z < center.z + behindM;
  });
}

function withPositions(original: BufferGeometry, positions: BufferAttribute): BufferGeometry {
  const copy = new BufferGeometry();
  for (const [name, attribute] of Object.entries(original.attributes)) copy.setAttribute(name, attribute);
  copy.setAttribute('position', positions);
  copy.setIndex(original.index);
  for (const { start, count, materialIndex } of original.groups) copy.addGroup(start, count, materialIndex);
  copy.setDrawRange(original.drawRange.start, original.drawRange.count);
  // The original's, so that the car is culled as before.
  copy.boundingBox = original.boundingBox;
  if (!original.boundingSphere) original.computeBoundingSphere();
  copy.boundingSphere = original.boundingSphere;
  return copy;
}

function wear(mesh: Mesh, pressed: BufferGeometry): PressedMesh {
  const original = mesh.geometry;
  const onDispose = () => {
    keepOnlyPositions(pressed);
    original.dispose();
  };
  pressed.addEventListener('dispose', onDispose);
  mesh.geometry = pressed;
  return { mesh, original, pressed, onDispose };
}

/** Disposing a geometry frees all of its buffers, and the others are still the original's. */
function keepOnlyPositions(pressed: BufferGeometry): void {
  pressed.setIndex(null);
  for (const name of Object.keys(pressed.attributes)) if (name !== 'position') pressed.deleteAttribute(name);
}

function freeOwn(pressed: BufferGeometry): void {
  keepOnlyPositions(pressed);
  pressed.dispose();
}
