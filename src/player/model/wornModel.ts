/** The model that the car wears right now: putting one on, letting one go, and the phantom's see-through phase. */
import { AdditiveBlending, Mesh, MeshBasicMaterial } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { setCarriolaOwner } from '@/cars/build/carriola/KartDriver';
import { fitLights, syncLights } from '../carLights';
import type { PlayerCar } from '../PlayerCar';

const PHANTOM_MODEL = 'fantasma';

export const phaseMaterial = new MeshBasicMaterial({
  color: 0x9ff3ff,
  transparent: true,
  opacity: 0.45,
  blending: AdditiveBlending,
  depthWrite: false,
});

/** The model taken off stays its owner's to keep or dispose. */
export function wearModel(car: PlayerCar, model: BuiltCar): void {
  const { slot } = car;
  const wasPhasing = slot.phasing;
  setPhasing(car, false);
  car.model?.group.removeFromParent();
  car.model = model;
  car.visual.add(model.group);
  setCarriolaOwner(model, 'self');
  fitLights(car);
  setPhasing(car, wasPhasing);
  if (slot.shown) slot.onModel?.(model, slot.shown.look);
}

export function isPhantom({ slot }: PlayerCar): boolean {
  return slot.driven === PHANTOM_MODEL;
}

/** Only the phantom phases. Its tail lights stay, so that the driver still sees where the car is. */
export function setPhasing(car: PlayerCar, on: boolean): void {
  const { model, slot } = car;
  const phasing = on && isPhantom(car);
  if (!model || phasing === slot.phasing) return;
  slot.phasing = phasing;
  if (phasing) {
    turnToPhase(model, slot.ownMaterials);
    return;
  }
  for (const [mesh, material] of slot.ownMaterials) mesh.material = material;
  slot.ownMaterials.clear();
  syncLights(car);
}

function turnToPhase(model: BuiltCar, ownMaterials: Map<Mesh, Mesh['material']>): void {
  const kept = new Set([...model.tailLights, model.glow, model.reflection, model.laser]);
  model.group.traverse((mesh) => {
    if (!(mesh instanceof Mesh) || kept.has(mesh)) return;
    ownMaterials.set(mesh, mesh.material);
    mesh.material = Array.isArray(mesh.material) ? mesh.material.map(() => phaseMaterial) : phaseMaterial;
  });
}
