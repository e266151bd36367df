/** Has a car's see-through materials compiled before it first fades: one drawable of each kind stands for the others. */
import { BufferAttribute, BufferGeometry, Group, InstancedMesh, Line, Mesh, type Object3D, Points } from 'three';
import { hazardMat } from '@/cars/effects/HazardLamps';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import { objectMarks } from '@/render/marks';
import type { RemoteCar } from '../RemoteCar';
import type { RemoteCars } from '../RemoteCars';
import { OPAQUE } from './fadedMaterials';
import { type Drawable, fadedWear, forEachDrawable, type Wear, wearOf } from './seeThrough';

/** Answers whether the car may fade. If not yet, it sees to that; one car begins in a frame. */
export function warmFade(remotes: RemoteCars, car: RemoteCar): boolean {
  const { fade, model, exhaust, lite } = car;
  const { fades } = remotes;
  if (fade.warmFor === model) return true;
  if (fade.isWarming || fades.isTaken) return false;
  fade.isWarming = fades.isTaken = true;
  void compileFaded(remotes, [model.group, exhaust.group], lite).then(() => {
    fade.isWarming = false;
    fade.warmFor = model;
  });
  return false;
}

export async function compileFaded({ fades, prepare }: RemoteCars, parts: Object3D[], lite: boolean): Promise<void> {
  // On the low tier a car changes at once, and never wears the steps between.
  const samples = samplesOf(parts, fades.restStep, trafficTierLow() ? fades.restStep : OPAQUE - 1);
  await prepare(samples, lite);
  for (const sample of samples.children) if (sample instanceof Mesh) sample.geometry.dispose();
  samples.clear();
}

function samplesOf(parts: Object3D[], from: number, to: number): Group {
  const samples = new Group();
  const known = new Set<string>();
  const add = (object: Drawable, own: Wear): void => {
    const kind = [object.constructor.name, ...[own.material].flat().map(({ uuid }) => uuid)].join();
    if (known.has(kind)) return;
    known.add(kind);
    for (let step = from; step <= to; step++) samples.add(sampleOf(object, fadedWear(own, step)));
  };
  for (const part of parts) {
    forEachDrawable(part, (object) => {
      add(object, wearOf(object));
      const [batched] = objectMarks(object).batchProxies?.() ?? [];
      if (batched) add(batched, wearOf(object));
    });
  }
  // They may be switched on at any time.
  add(new Mesh(new BufferGeometry(), hazardMat), { material: hazardMat, renderOrder: 0 });
  return samples;
}

function sampleOf(object: Drawable, { material, renderOrder }: Wear): Drawable {
  return Object.assign(bareCopy(object, material), { renderOrder });
}

/** Stored like the whole, so that it lands in the same batch. */
function firstTriangle({ attributes, index }: BufferGeometry): BufferGeometry {
  const triangle = new BufferGeometry();
  for (const [name, { array, itemSize, normalized }] of Object.entries(attributes)) {
    triangle.setAttribute(name, new BufferAttribute(array.slice(0, 3 * itemSize), itemSize, normalized));
  }
  return index ? triangle.setIndex([0, 1, 2]) : triangle;
}

function bareCopy(object: Drawable, material: Wear['material']): Drawable {
  const geometry = firstTriangle(object.geometry);
  if (object instanceof InstancedMesh) return new InstancedMesh(geometry, material, 1);
  if (object instanceof Points) return new Points(geometry, material);
  return object instanceof Line ? new Line(geometry, material) : new Mesh(geometry, material);
}
