/** The full list of regions that a body is cut into, in the order in which they claim the surface. */
import type { BodyShell } from '@/cars/body/bodyShell';
import type { RegionSpec, SurfaceField } from '@/cars/body/panelSplitter';
import { LAMP_KEYS, refineRegions } from '@/cars/body/partCleanup';
import { carEnd } from '@/cars/body/regions/carEnds';
import { glassRegions, WINDOW_TRIM_M } from '@/cars/body/regions/glassRegions';
import { lampRegions } from '@/cars/body/regions/lampRegions';
import { hoodRegions, sideRegions, twoToneRegions } from '@/cars/body/regions/sideRegions';
import { lengthOf } from '@/cars/body/regions/surfaceFields';
import { DEFAULT_DETAIL, UNREFINED } from '@/cars/body/split/channels';
import { AS_IS } from '@/cars/build/asIsModels';
import type { BodyPlan } from '@/cars/build/plan/bodyPlan';
import { bumperLines } from '@/cars/catalogue/CarSpec';
import type { Arch } from './carMeasures';

/** The liner reaches this far past the arch's edge, and takes no surface that faces sideways by more than `maxNx`. */
const LINER = { marginM: 0.012, asIsMarginM: 0.004, maxNx: 0.72 } as const;
/** At night a car is its lamps: however coarse the body, they are refined enough not to break up into shards. */
const LIT_LAMP = { head: 0.03, tail: 0.045, depth: 4 } as const;
/** The hood runs on under the windscreen: else a strip of body colour shows between a carbon hood and the glass. */
const HOOD = { pastScreenBaseM: 0.04, belowLampLineM: 0.02, minNy: 0.55 } as const;
const SKIRT = { heightM: 0.2, minNx: 0.45 } as const;

/** The unpainted inside of the wheel wells. */
function linerRegion({ spec, measures }: BodyPlan): RegionSpec {
  const [front, rear] = measures.arches;
  const asIs = AS_IS.has(spec.id);
  const insideArch = ({ z: axleZ, r }: Arch, y: number, z: number) => {
    const aboveAxle = y - spec.wheelR;
    if (asIs) return r + LINER.asIsMarginM - lengthOf(aboveAxle, z - axleZ);
    return r + LINER.marginM - lengthOf(Math.max(0, aboveAxle), z - axleZ);
  };
  const field: SurfaceField = ({ y, z, nx, ny }) => {
    const offFloor = asIs || y > spec.clearance + 0.003 ? 1 : 0.3 + ny;
    return Math.min(Math.max(insideArch(front, y, z), insideArch(rear, y, z)), LINER.maxNx - Math.abs(nx), offFloor);
  };
  return { key: 'liner', field, mat: 'trimMatte', detail: UNREFINED };
}

/** The regions with a material of their own. */
function detailRegions(plan: BodyPlan, shell: BodyShell): RegionSpec[] {
  const { spec, measures, tier, density } = plan;
  return [
    linerRegion(plan),
    ...lampRegions(spec, measures.frontZ, measures.rearZ, tier, density === tier),
    ...sideRegions(plan, shell),
    ...hoodRegions(plan),
    ...twoToneRegions(spec),
  ];
}

/** The regions that the look dresses: glass, and the panels that may have a colour of their own. */
function panelRegions({ spec, measures }: BodyPlan, shell: BodyShell): RegionSpec[] {
  const { frontZ, rearZ } = measures;
  const { glass, framed, roof } = glassRegions(spec, shell);
  const lines = bumperLines(spec);
  const noseZ = carEnd(spec, frontZ, -1).startZ;
  const tailZ = carEnd(spec, rearZ, 1).startZ;
  const hoodZ = -measures.cabinFront + HOOD.pastScreenBaseM;
  const hood: SurfaceField = ({ y, z, ny }) =>
    Math.min(hoodZ - z, y - lines.front + HOOD.belowLampLineM, ny - HOOD.minNy);
  const skirts: SurfaceField = ({ y, z, nx }) =>
    Math.min(
      spec.clearance + SKIRT.heightM - y,
      Math.abs(nx) - SKIRT.minNx,
      z - frontZ - spec.wheelR,
      rearZ - spec.wheelR - z,
    );
  return [
    ...glass.map((field) => ({ key: 'glass', field, detail: UNREFINED })),
    ...framed.map((field) => ({ key: 'trim', field, threshold: -WINDOW_TRIM_M, detail: UNREFINED })),
    { key: 'roof', field: roof, detail: UNREFINED },
    { key: 'bumperF', field: ({ y, z }) => Math.min(noseZ - z, lines.front - y) },
    { key: 'bumperR', field: ({ y, z }) => Math.min(z - tailZ, lines.rear - y) },
    { key: 'hood', field: hood },
    { key: 'skirts', field: skirts },
  ];
}

function atQuality(region: RegionSpec, { tier, density, quality }: BodyPlan): RegionSpec {
  const detail = (region.detail ?? DEFAULT_DETAIL) * (LAMP_KEYS.has(region.key) ? quality.light : quality.detail);
  if (tier === 'high' && density === 'high') return { ...region, detail };
  if (region.key === 'head' || region.key === 'tail') {
    return { ...region, detail: Math.min(detail, LIT_LAMP[region.key]), extraDepth: LIT_LAMP.depth - quality.depth };
  }
  return tier === 'high' ? { ...region, detail } : { ...region, detail, thin: false, minSize: 0 };
}

export function bodyRegions(plan: BodyPlan, shell: BodyShell): readonly RegionSpec[] {
  const regions = [...detailRegions(plan, shell), ...panelRegions(plan, shell)].map((region) =>
    atQuality(region, plan),
  );
  return refineRegions(regions, plan.quality.detail, plan.quality.light);
}
