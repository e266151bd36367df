/** How much the road brightens and the headlights reach where no street lamp helps, and how dark the road ahead is. */
import { lerp } from '@/base/maths';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { BiomeId, RouteSegment, ZoneType } from '@/track/routeModel';

export interface Brightness {
  /** Colour factors of the asphalt, the lines, the white studs and the amber ones. */
  asfalto: number;
  faixa: number;
  tacha: number;
  ambar: number;
  /** The headlight's reach (m), cone (rad) and intensity. */
  dist: number;
  ang: number;
  forca: number;
  /** The visible beam's width and length factors, and its opacity. */
  fachoL: number;
  fachoC: number;
  fachoOp: number;
}

// biome-ignore format: one tier per line
export const HEADLIGHT_TIERS: readonly Readonly<Brightness>[] = [
  { asfalto: 1, faixa: 1, tacha: 1, ambar: 1, dist: 90, ang: 0.55, forca: 30, fachoL: 1, fachoC: 1, fachoOp: 0.1 },
  { asfalto: 2.2, faixa: 1.05, tacha: 1.15, ambar: 1.08, dist: 105, ang: 0.6, forca: 33, fachoL: 1.15, fachoC: 1.15, fachoOp: 0.115 },
  { asfalto: 3.2, faixa: 1.1, tacha: 1.3, ambar: 1.15, dist: 120, ang: 0.65, forca: 36, fachoL: 1.3, fachoC: 1.3, fachoOp: 0.13 },
  { asfalto: 4.5, faixa: 1.14, tacha: 1.45, ambar: 1.22, dist: 140, ang: 0.72, forca: 40, fachoL: 1.5, fachoC: 1.45, fachoOp: 0.15 },
];

const FIELDS = Object.keys(HEADLIGHT_TIERS[0]) as (keyof Brightness)[];
const DEFAULT_TIER = 1;
const ZONE_DARKNESS: Partial<Record<ZoneType, number>> = { open: 1, autobahn: 1, interchange: 1, beach: 0.5 };
const BIOME_DARKNESS: Partial<Record<BiomeId, number>> = { serra: 1, velmir: 1, marginal: 0.5, orla: 0.5 };
/** Where darkness is sampled, in metres ahead of the car. */
const SAMPLES_M = [-20, 20, 60, 100, 140, 180];

let tierInForce: number | undefined;

/** 0 to 3; `?claridade=` in the address overrides it for the life of the page. */
export function headlightTier(): number {
  if (tierInForce === undefined) {
    const asked = new URLSearchParams(globalThis.location?.search).get('claridade') ?? '';
    tierInForce = /^[0-3]$/.test(asked) ? Number(asked) : DEFAULT_TIER;
  }
  return tierInForce;
}

/** Blends from tier 0 (k = 0) to the tier in force (k = 1). */
export function blendHeadlight(k: number, out: Brightness): Brightness {
  for (const field of FIELDS) out[field] = lerp(HEADLIGHT_TIERS[0][field], HEADLIGHT_TIERS[headlightTier()][field], k);
  return out;
}

/** From 0 where the road ahead is lit to 1 where it is not. */
export function roadDarkness(route: RouteGenerator, d: number): number {
  let sum = 0;
  for (let nth = 0; nth < SAMPLES_M.length; nth++) sum += darknessOf(route.segmentAt(d + SAMPLES_M[nth]));
  return sum / SAMPLES_M.length;
}

function darknessOf({ type, biome, tg }: RouteSegment): number {
  if (tg !== undefined) return 0;
  return (biome ? BIOME_DARKNESS[biome] : ZONE_DARKNESS[type]) ?? 0;
}
