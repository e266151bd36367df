/** The four air filters of the visible intake kit. Each stands on its coupling at y = 0 and grows along +y. */
import { CylinderGeometry, DoubleSide, SphereGeometry } from 'three';
import type { Outline } from '@/cars/catalogue/CarSpec';
import { bend, evenly } from '@/cars/fittings/shapes/solids';
import { boxAt } from '@/cars/geometry/shapes/strippedShapes';
import { FINISHES, type KitBench, kitMaterial } from './kitPieces';

// biome-ignore format: a drawing reads best with its points side by side
const STACK_PROFILE: Outline = [
  [0.13, 0], [0.13, 0.25], [0.14, 0.33], [0.17, 0.4], [0.22, 0.45], [0.27, 0.475], [0.29, 0.49], [0.275, 0.5],
];
// biome-ignore format: a drawing reads best with its points side by side
const BELL_PROFILE: Outline = [[0.2, 0], [0.21, 0.08], [0.25, 0.16], [0.3, 0.21], [0.324, 0.235], [0.31, 0.25]];

/**
 * One entry of FILTERS: a coupling size and the routine that puts the parts on the bench.
 */
export interface FilterKind {
  /** Of its coupling, by which it is scaled onto a pipe. */
  radius: number;
  assemble(bench: KitBench, color: number): void;
}

function coneFilter(bench: KitBench, color: number): void {
  const { bright, matteBlack } = FINISHES;
  const pleats = bench.reduced ? 8 : 12;
  // The cylinder has exactly two segments per pleat, so its vertices fall in turn on a crest, at
  // 1.07 times the radius, and in a valley, at 1. With 12 pleats they are 15° apart. Another
  // segment count would blur the folds.
  const element = bend(new CylinderGeometry(0.32, 0.5, 0.86, 2 * pleats, 1, true), (x, y, z) => {
    const fold = 1 + 0.07 * Math.abs(Math.cos((Math.atan2(x, z) * pleats) / 2));
    return [x * fold, y, z * fold];
  });
  bench.add(bench.drum(0.26, 0.3, 40), matteBlack, [0, 0.15, 0]);
  bench.add(element, kitMaterial([color, 0.15, 0.6], DoubleSide), [0, 0.73, 0]);
  // This plate and the next cover the open ends of the element. Its crests reach 0.5 × 1.07 =
  // 0.535 here and about 0.342 at the top, so the radii of 0.55 and 0.36 hide them.
  bench.add(bench.drum(0.55, 0.08, 48), bright, [0, 0.34, 0]);
  bench.add(bench.drum(0.36, 0.06, 48), bright, [0, 1.18, 0]);
  if (bench.reduced) return;
  // A shallow cap cut from a sphere and flattened. Its rim comes to about 1.21, level with the top
  // plate, and its crown to 1.224.
  const dome = new SphereGeometry(0.36, bench.sides(48), 2, 0, 2 * Math.PI, 0, 0.45).scale(1, 0.4, 1);
  bench.add(dome, bright, [0, 1.08, 0]);
  bench.add(bench.ring(0.27, 0.02), bright, [0, 0.12, 0]);
  bench.add(boxAt(0.08, 0.06, 0.1), bright, [0.29, 0.12, 0]);
}

function panelFilter(bench: KitBench, color: number): void {
  const plastic = [color, 0.1, 0.5] as const;
  const paper = [0xff6a1a, 0.05, 0.75] as const;
  bench.add(bench.drum(0.2, 0.16, 32), FINISHES.matteBlack, [0, 0.08, 0]);
  bench.add(bench.drum(0.42, 0.12, 32, 0.2), plastic, [0, 0.21, 0]);
  bench.add(bench.roundedBox([1.3, 0.1, 0.85], 0.03), plastic, [0, 0.32, 0]);
  const pleats = bench.reduced ? 6 : 9;
  const pitch = 1.14 / pleats;
  for (let k = 0; k < pleats; k++) {
    // A cylinder with three sides is a triangular prism. Laid along z by this turn, it has one
    // edge pointing up as the crest of the pleat.
    const prism = new CylinderGeometry(pitch / 2, pitch / 2, 0.69, 3).rotateX(-Math.PI / 2);
    // The half step centres the row: with nine pleats the centres run from −0.507 to 0.507.
    bench.add(prism, paper, [-0.57 + pitch * (k + 0.5), 0.37, 0]);
  }
  if (bench.reduced) return;
  for (const z of evenly(-0.2125, 0.2125, 2)) bench.add(boxAt(1.18, 0.014, 0.014), FINISHES.barMetal, [0, 0.42, z]);
  bench.add(bench.roundedBox([0.2, 0.04, 0.14], 0.015), plastic, [0, 0.32, 0.475]);
}

function bellMouth(bench: KitBench, color: number): void {
  const { bright, hole } = FINISHES;
  bench.add(bench.drum(0.214, 0.3, 40), [color, 0, 0.45], [0, 0.15, 0]);
  // The tube ends at 0.9, where the bell starts with the same radius of 0.2, so the two meet
  // without a step.
  bench.add(bench.tube(0.2, 0.6, 40), bright, [0, 0.6, 0]);
  bench.add(bench.lathe(BELL_PROFILE), kitMaterial(bright, DoubleSide), [0, 0.9, 0]);
  // A dark disc closes the mouth a little below its rim, so that the pipe looks deep. The gilt
  // ring then sits on the rim, at 0.9 + 0.235 = 1.135.
  bench.add(bench.disc(0.316), hole, [0, 1.12, 0]);
  if (bench.reduced) return;
  for (const y of [0.06, 0.24]) bench.add(bench.ring(0.218, 0.016), bright, [0, y, 0]);
  bench.add(bench.ring(0.32, 0.02), [0xc9a227, 1, 0.3], [0, 1.135, 0]);
}

function velocityStack(bench: KitBench, color: number): void {
  bench.add(bench.lathe(STACK_PROFILE), kitMaterial([color, 1, 0.22], DoubleSide));
  // Blocks the throat from inside, as the profile is an open pipe.
  bench.add(bench.disc(0.13), FINISHES.hole, [0, 0.3, 0]);
}

/**
 * Each radius repeats that of the coupling in its own routine, so the two must change together or
 * the filter will not match its pipe.
 */
export const FILTERS = {
  conico: { radius: 0.26, assemble: coneFilter },
  esportivo: { radius: 0.2, assemble: panelFilter },
  aberto: { radius: 0.214, assemble: bellMouth },
  corneta: { radius: 0.13, assemble: velocityStack },
} as const satisfies Record<string, FilterKind>;

/** Four stacks side by side along x, on one plate. */
export function stackRow(bench: KitBench, color: number): void {
  bench.add(bench.roundedBox([1.6, 0.08, 0.5], 0.02), FINISHES.flangeDark, [0, 0.04, 0]);
  for (const x of evenly(-0.6, 0.6, 3)) {
    // velocityStack builds round the origin, so each copy is moved to its x and lifted by 0.08
    // onto the top of the plate.
    bench.fit(
      (own) => velocityStack(own, color),
      (geo) => geo.translate(x, 0.08, 0),
    );
    bench.add(bench.drum(0.17, 0.03, 32), FINISHES.flangeDark, [x, 0.095, 0]);
  }
  if (bench.reduced) return;
  for (const x of [-0.74, 0.74]) {
    for (const z of [-0.18, 0.18]) bench.add(bench.drum(0.025, 0.03, 12), FINISHES.bright, [x, 0.09, z]);
  }
}
