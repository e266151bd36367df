/** The intake that a sound kit shows on the hood: a filter on an elbow, a row of stacks, or turbos with their pipes. */
import { type BufferGeometry, DoubleSide, type Material, Matrix4, SphereGeometry, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp } from '@/base/maths';
import { rod, type Vec3 } from '@/cars/fittings/shapes/solids';
import { boxAt, mergeStripped } from '@/cars/geometry/shapes/strippedShapes';
import { FILTER_BASE_COLORS } from '@/cars/look/soundKits';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { FILTERS, type FilterKind, stackRow } from './airFilters';
import { colouredMetal, FINISHES, type Finish, KitBench, type KitPiece, kitMaterial } from './kitPieces';
import { addTurbo, HOUSING_RADIUS, TURBO_RECIPES, type TurboRecipe } from './turboShapes';

/** By code, from `a` on; any other code means the first. */
const FILTER_CODES = ['conico', 'esportivo', 'aberto', 'corneta'] as const;
const TURBO_CODES = ['kaze', 'ryu', 'falke', 'stallion', 'cascavel'] as const;

/** The Ryu's housing has this radius on the car, and the top level is this much bigger again. */
const SIZE = { housingM: 0.08, topLevel: 1.35 } as const;
/**
 * The kit's origin lies on the hood, so pipes that end at this height pass through the surface and
 * show no open end.
 */
const UNDER_HOOD_Y = -0.06;

export interface KitOrder {
  /** 1 is the intake alone, 2 adds turbos, 3 bigger ones with a blow-off valve. */
  level: number;
  turboCode: string;
  filterCode: string;
  /**
   * Null means the usual colour for the filter's code.
   */
  filterColor: number | null;
  /**
   * Null leaves the compressor in its recipe's finish and the pipes in bright metal.
   */
  turboColor: number | null;
  reduced: boolean;
}

/**
 * What the building steps pass among themselves, with the order's codes and empty colours already
 * settled.
 */
interface Kit {
  bench: KitBench;
  filter: FilterKind;
  filterColor: number;
  pipe: Finish;
}

/**
 * Finished kits by their order. Entries stay for good, so cars with equal kits share geometry.
 */
const kits = new Map<string, readonly KitPiece[]>();

/**
 * A `c` gives index 2, the third kind. A letter beyond the list, or a capital, finds no entry and
 * falls back to the first.
 */
function byCode<Kind>(kinds: readonly Kind[], code: string): Kind {
  return kinds[code.charCodeAt(0) - 'a'.charCodeAt(0)] ?? kinds[0];
}

/**
 * Joins each point to the one before. The balls round off the bends and ends; a reduced kit does
 * without them and has pipes of five sides.
 */
function addPipes({ bench, pipe }: Kit, radius: number, points: readonly Vec3[]): void {
  for (const [k, point] of points.entries()) {
    if (k > 0) bench.add(rod(points[k - 1], point, radius, bench.reduced ? 5 : 8), pipe);
    if (!bench.reduced) bench.add(new SphereGeometry(radius, 6, 3), pipe, point);
  }
}

/** Facing the nose. */
function addFilter({ bench, filter, filterColor }: Kit, at: Vec3, radius: number): void {
  // Filters are drawn at their own radius, so the scale fits them to the pipe or inlet. They stand
  // along +y, and the quarter turn about x points them at -z, the nose.
  const scale = radius / filter.radius;
  bench.fit(
    (own) => filter.assemble(own, filterColor),
    (geo) =>
      geo
        .scale(scale, scale, scale)
        .rotateX(-Math.PI / 2)
        .translate(...at),
  );
}

function addIntakeAlone(kit: Kit): void {
  const { bench, filter, filterColor } = kit;
  // This kind is a whole row of stacks that needs no elbow, so it has its own scale and quarter
  // turn, and none of the pipework below.
  if (filter === FILTERS.corneta) {
    bench.fit(
      (own) => stackRow(own, filterColor),
      (geo) =>
        geo
          .scale(0.24, 0.24, 0.24)
          .rotateY(Math.PI / 2)
          .translate(0, -0.008, 0),
    );
    return;
  }
  // The elbow rises 7 cm above the origin and then runs 6 cm forwards. The filter sits on its end,
  // slightly wider than the pipe.
  const mouth = [0, 0.07, -0.06] as const;
  bench.add(bench.drum(0.075, 0.03, 24, 0.08), FINISHES.kitDark, [0, 0.005, 0]);
  addPipes(kit, 0.05, [[0, UNDER_HOOD_Y, 0], [0, mouth[1], 0], mouth]);
  addFilter(kit, mouth, 0.0525);
}

function addTurbos(kit: Kit, recipe: TurboRecipe, topLevel: boolean): void {
  const { bench } = kit;
  const growth = topLevel ? SIZE.topLevel : 1;
  // Measured against the Ryu, so that its housing comes out at 0.08 m and the others keep their
  // proportions to it. At the top level that becomes 0.108 m.
  const scale = (SIZE.housingM * growth) / (HOUSING_RADIUS * TURBO_RECIPES.ryu.size);
  const housing = HOUSING_RADIUS * recipe.size * scale;
  // Leaves room for the housing below the shaft: 1.3 * 0.08 + 0.03 = 0.134 m for the Ryu at level
  // 2.
  const shaftY = 1.3 * housing + 0.03 * growth;
  const spread = (Math.max(...recipe.offsets) - Math.min(...recipe.offsets)) * scale;
  // The box is 0.1 m taller than the shaft's height and centred to match, so it reaches from 0.1 m
  // below the origin up to the shaft. `spread` widens it under turbos that stand side by side, and
  // is 0 for a single one.
  const pedestal = boxAt(0.14 * growth + spread, shaftY + 0.1, 0.16 * growth);
  bench.add(pedestal, FINISHES.kitDark, [0, (shaftY - 0.1) / 2, 0.4 * housing]);

  // Small turbos get thinner pipes, but not in full proportion: half the Ryu's size gives 0.5 +
  // 0.2 = 0.7 of the bore. Larger ones stay at the full bore.
  const bore = 0.034 * growth * Math.min(1, recipe.size / TURBO_RECIPES.ryu.size + 0.2);
  for (const offset of recipe.offsets) {
    // A turbo is built with its inlet along +x. The quarter turn brings that to -z, so the inlet
    // faces the nose, and the offset then sets it in its place across the car.
    const toKit = new Matrix4()
      .makeRotationY(Math.PI / 2)
      .scale(new Vector3(scale, scale, scale))
      .setPosition(offset * scale, shaftY, 0);
    // `fit` moves the pieces only. The ports it hands back are still in the turbo's own frame, so
    // the inlet and outlet below are converted separately.
    const ports = bench.fit(
      (own) => addTurbo(own, recipe),
      (geo) => geo.applyMatrix4(toKit),
    );
    addFilter(kit, [offset * scale, shaftY, -ports.inletX * scale], 1.05 * ports.inletRadius * scale);

    const outlet = ports.outlet.applyMatrix4(toKit);
    // `transformDirection` returns a unit vector whatever the scale in the matrix, so the 0.05 is
    // a length on the car.
    const knee = outlet.clone().addScaledVector(ports.outletDirection.transformDirection(toKit), 0.05 * growth);
    // The pipe bends away from the centre line as it goes down, so the pipes of a left and a right
    // turbo part.
    const foot = new Vector3(knee.x + (knee.x < 0 ? -0.07 : 0.07) * growth, UNDER_HOOD_Y, knee.z);
    addPipes(kit, bore, [outlet.toArray(), knee.toArray(), foot.toArray()]);
    bench.add(bench.drum(1.7 * bore, 0.025, 16, 1.8 * bore), FINISHES.kitDark, [foot.x, 0.005, foot.z]);
    if (!topLevel || bench.reduced) continue;
    // A point about a third of the way down the last pipe carries the blow-off valve. `lerp`
    // changes `knee` itself, so this must come after the pipes are laid.
    const { x, y, z } = knee.lerp(foot, 0.35);
    // The drum's foot lies 1 cm inside the pipe's upper edge, and the bright cap begins exactly
    // where the drum ends, 6 cm above that edge.
    bench.add(bench.drum(0.045, 0.07, 16, 0.05), FINISHES.kitDark, [x, y + bore + 0.025, z]);
    bench.add(bench.drum(0.03, 0.02, 14), FINISHES.bright, [x, y + bore + 0.07, z]);
  }
}

/** The kit's plain metals and blacks become the car's own, so that they cost no draw calls. */
function paletteSwaps(reduced: boolean): Map<Material, Material> {
  // Brushed metal keeps its own material. Cast iron does too in a full kit, but joins the blacks
  // in a reduced one.
  const { bright, inletAlloy, brushed: _kept, castIron, ...blacks } = FINISHES;
  const dark = [...Object.values(blacks), ...(reduced ? [castIron] : [])].map((finish) => kitMaterial(finish));
  // A material for both sides is a separate object from the one-sided one, so each variant needs
  // an entry of its own. The lookup works by identity because `kitMaterial` returns the same
  // object for equal requests.
  const chrome = [kitMaterial(bright), kitMaterial(bright, DoubleSide), kitMaterial(inletAlloy, DoubleSide)];
  return new Map([
    ...dark.map((own) => [own, CAR_MATS.grille] as const),
    ...chrome.map((own) => [own, CAR_MATS.chrome] as const),
  ]);
}

function mergeByMaterial({ pieces, reduced }: KitBench): KitPiece[] {
  const swaps = paletteSwaps(reduced);
  const groups = new Map<Material, BufferGeometry[]>();
  for (const { mat, geo } of pieces) {
    // The swap comes before the grouping, so finishes that end up in the same car material merge
    // into one piece. Tinted metals are not in the map and stay as they are.
    const worn = swaps.get(mat) ?? mat;
    groups.set(worn, [...(groups.get(worn) ?? []), geo]);
  }
  // Textured pieces take the plain merge, which keeps the texture coordinates that their map
  // needs.
  return [...groups].map(([mat, shapes]) => ({
    mat,
    geo: 'map' in mat && mat.map ? mergeGeometries(shapes) : mergeStripped(shapes),
  }));
}

/** One piece for each material, standing on the origin and facing the nose. They are shared: never free one. */
export function buildIntakeKit(order: KitOrder): readonly KitPiece[] {
  const { filterColor, turboColor, reduced } = order;
  // Any number is accepted: 0 becomes 1 and 7 becomes 3.
  const level = clamp(Math.round(order.level), 1, 3);
  const [filterKind, turboKind] = [byCode(FILTER_CODES, order.filterCode), byCode(TURBO_CODES, order.turboCode)];
  // Uses the kinds and not the codes, so an unknown code shares the entry of the first kind. A new
  // option that changes the shape or colour has to be added here, or kits would be mixed up.
  const key = [level, turboKind, filterKind, filterColor, turboColor, reduced].join('|');
  const known = kits.get(key);
  if (known) return known;

  const filter = FILTERS[filterKind];
  const tint = turboColor === null ? null : colouredMetal(turboColor);
  const kit = {
    bench: new KitBench(reduced),
    filter,
    filterColor: filterColor ?? FILTER_BASE_COLORS[order.filterCode] ?? FILTER_BASE_COLORS.a,
    pipe: tint ?? FINISHES.bright,
  };
  const recipe = TURBO_RECIPES[turboKind];
  // The recipe is copied before the tint goes in, because the table's entry serves every later
  // kit.
  if (level === 1) addIntakeAlone(kit);
  else addTurbos(kit, { ...recipe, compressor: tint ?? recipe.compressor }, level === 3);
  const pieces = mergeByMaterial(kit.bench);
  kits.set(key, pieces);
  return pieces;
}
