/** When a traffic car shows its far model, by the graphics settings, and how its tail lamps stay visible out there. */
import { clamp } from '@/base/maths';
import { brakeGlowMat } from '@/cars/paint/lampMaterials';
import { setThinningForTier } from './fogThinning';
import type { TrafficCar } from './trafficCars';

export type TrafficTier = 'high' | 'mid' | 'low';

const FAR_DISTANCE = { high: 110, mid: 70, low: 45, micro: 35 } as const;
/** A car that shows its far model keeps it this much closer, so that one at the limit does not flicker. */
const FAR_HYSTERESIS = 6;
const MICRO_VISIBLE_DISTANCE = 190;
/** Without bloom a far lamp is less than a pixel, so from `fromDistance` on it keeps its size on screen. */
const FAR_TAIL = { fromDistance: 70, maxScale: 4.5, minChange: 0.02 } as const;
/** Brake lights are a warning: their halo grows with distance, mostly in height, so that it stays on its own car. */
const BRAKE_HALO = { fromDistance: 22, maxScale: 3.2, widthShare: 0.22 } as const;

const settings = { tier: 'high' as TrafficTier, micro: false, bloom: true };

export function setTrafficTier(tier: TrafficTier): void {
  settings.tier = tier;
  setThinningForTier(tier === 'low');
}

export function trafficTierLow(): boolean {
  return settings.tier === 'low';
}

export function setTrafficMicro(on: boolean): void {
  settings.micro = on;
}

export function setFarTailBloom(on: boolean): void {
  settings.bloom = on;
}

export function trafficFarDistance(): number {
  return FAR_DISTANCE[settings.micro ? 'micro' : settings.tier];
}

export function trafficVisibleDistance(): number {
  return settings.micro ? MICRO_VISIBLE_DISTANCE : Number.POSITIVE_INFINITY;
}

export function setTrafficFar(car: TrafficCar, far: boolean): void {
  car.farOn = far;
  car.near.visible = !far;
  car.far.visible = far;
}

export function scaleFarTail({ farTail }: TrafficCar, distance: number): void {
  const enlarged = !settings.bloom || trafficTierLow();
  const scale = enlarged ? clamp(distance / FAR_TAIL.fromDistance, 1, FAR_TAIL.maxScale) : 1;
  if (Math.abs(farTail.scale.x - scale) < FAR_TAIL.minChange) return;
  farTail.scale.setScalar(scale);
  farTail.updateMatrix();
}

function scaleHalo({ glow }: TrafficCar, distance: number): void {
  const { fromDistance, maxScale, widthShare } = BRAKE_HALO;
  const scale = glow.material === brakeGlowMat ? clamp(distance / fromDistance, 1, maxScale) : 1;
  if (Math.abs(glow.scale.y - scale) < FAR_TAIL.minChange) return;
  glow.scale.set(1 + widthShare * (scale - 1), scale, 1);
  glow.updateMatrix();
}

/** Everything above for one car at z (negative ahead); call it every frame. */
export function updateTrafficLod(car: TrafficCar, z: number): void {
  setTrafficFar(car, -z > trafficFarDistance() - (car.farOn ? FAR_HYSTERESIS : 0));
  if (car.farOn) scaleFarTail(car, -z);
  scaleHalo(car, -z);
  car.group.visible = -z <= trafficVisibleDistance();
}
