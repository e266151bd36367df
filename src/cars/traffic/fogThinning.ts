/**
 * Weak settings hide their short view in dense fog, which would also hide the cars that the player must dodge.
 * There the fog is thinned for traffic, for its lamps most, and on request for other cars' lite materials.
 */
import { type Material, type Mesh, MeshBasicMaterial, type Object3D, SpriteMaterial } from 'three';
import { WeakList } from '@/base/collections/WeakList';
import { LAMP_MATS } from '@/cars/paint/lampMaterials';
import { setFogFactor } from '@/render/bend/worldBend';
import type { TrafficCar } from './trafficCars';

const FOG_FACTOR = { body: 0.68, lamp: 0.5 } as const;

const state = { nearView: false, lowTier: false, liteFog: false, active: false, generation: 0 };

/** Other cars' materials, and the factor of each. */
const registered = new WeakList<Material>();
const registeredFactors = new WeakMap<Material, number>();

function thinRegistered(material: Material): void {
  const factor = registeredFactors.get(material) ?? FOG_FACTOR.body;
  setFogFactor(material, state.active && state.liteFog ? factor : null);
}

function beginGeneration(): void {
  state.generation++;
  registered.forEach(thinRegistered);
}

function reconsider(): void {
  const active = state.nearView || state.lowTier;
  if (active === state.active) return;
  state.active = active;
  for (const material of LAMP_MATS) setFogFactor(material, active ? FOG_FACTOR.lamp : null);
  beginGeneration();
}

export function setTrafficView(view: 'near' | 'mid' | 'far'): void {
  state.nearView = view === 'near';
  reconsider();
}

/** Follows the car detail tier, which `setTrafficTier` owns. */
export function setThinningForTier(low: boolean): void {
  state.lowTier = low;
  reconsider();
}

/** Whether the renderer runs at low quality; only then are registered materials thinned. */
export function setLiteFog(on: boolean): void {
  if (on === state.liteFog) return;
  state.liteFog = on;
  beginGeneration();
}

/** Grows whenever `applyTrafficShade` must run on every car again. */
export function shadeGeneration(): number {
  return state.generation;
}

function forEachMaterial(root: Object3D, visit: (material: Material, object: Object3D) => void): void {
  root.traverse((object) => {
    const { material } = object as Partial<Mesh>;
    if (material && !Array.isArray(material)) visit(material, object);
  });
}

export function applyTrafficShade(car: TrafficCar): void {
  forEachMaterial(car.group, (material, object) => {
    const lamp = LAMP_MATS.has(material) || material instanceof SpriteMaterial || object === car.reflection;
    const factor = lamp ? FOG_FACTOR.lamp : FOG_FACTOR.body;
    setFogFactor(material, state.active ? factor : null);
  });
}

/** Lets a material follow the thinning from now on. */
export function registerLiteShade(material: Material, lamp: boolean): void {
  if (LAMP_MATS.has(material)) return;
  if (!registeredFactors.has(material)) registered.add(material);
  registeredFactors.set(material, lamp ? FOG_FACTOR.lamp : FOG_FACTOR.body);
  thinRegistered(material);
}

/** Sprites and unlit materials count as lamps, and so does whatever `isLamp` says. */
export function registerLiteShadeTree(group: Object3D, isLamp?: (object: Object3D) => boolean): void {
  forEachMaterial(group, (material, object) => {
    const unlit = material instanceof SpriteMaterial || material instanceof MeshBasicMaterial;
    registerLiteShade(material, unlit || isLamp?.(object) === true);
  });
}
