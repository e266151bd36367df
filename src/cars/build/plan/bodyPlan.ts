/** What a body is cut from: the model's record, its measures, and how finely it is made. */
import type { CarTier } from '@/cars/build/builtCar';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import type { SimplifyOptions } from '@/cars/geometry/meshSimplifier';
import { type CarMeasures, measureCar } from './carMeasures';
import { wheelFitSpec } from './wheelFitSpec';

interface TierQuality {
  /** Cross-sections of the shell, and the factor on the points of each. */
  slices: number;
  ring: number;
  /** Factors on the edge length to which the borders of panels, and of lamps, are refined. */
  detail: number;
  light: number;
  /** How often the splitter may halve a triangle. */
  depth: number;
  simplify: SimplifyOptions;
}

export const TIERS: Readonly<Record<CarTier, TierQuality>> = {
  high: { slices: 130, ring: 1, detail: 2, light: 1, depth: 4, simplify: { maxErr: 0.001, normalW: 0.5 } },
  mid: { slices: 92, ring: 0.72, detail: 2.2, light: 2.2, depth: 3, simplify: { maxErr: 0.002, normalW: 0.4 } },
  low: { slices: 48, ring: 0.4, detail: 5.2, light: 5.2, depth: 2, simplify: { maxErr: 0.004, normalW: 0.3 } },
  micro: { slices: 40, ring: 0.32, detail: 10, light: 5.2, depth: 2, simplify: { maxErr: 0.01, normalW: 0.2 } },
};

/** All that decides a body's shape. No look is in it, which is why cars in different looks can share the body. */
export interface BodyPlan {
  /** The model's record, lifted clear of its wheels. */
  spec: CarSpec;
  measures: CarMeasures;
  /** Decides which details exist. */
  tier: CarTier;
  /** Decides how finely the shell is lofted and cut; the tier, unless another was asked for. */
  density: CarTier;
  quality: TierQuality;
  /** Names the body in the caches. */
  key: string;
}

export function bodyKey(model: string, tier: CarTier, density?: CarTier): string {
  return density && density !== tier ? `${model}:${tier}~${density}` : `${model}:${tier}`;
}

export function planBody(model: CarSpec, tier: CarTier, density: CarTier = tier): BodyPlan {
  const spec = wheelFitSpec(model);
  return {
    spec,
    measures: measureCar(spec),
    tier,
    density,
    quality: TIERS[density],
    key: bodyKey(spec.id, tier, density),
  };
}
