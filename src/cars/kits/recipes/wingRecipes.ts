/** What each model's maker offers in place of a wing: on mounts, over the hatch, or along the deck's edge. */
import { carbonWingKit, dorsalFin, type Wing, type WingKit, wing, wingKit } from '../parts/kitWings';
import { type Ducktail, ducktailKit, type RoofSpoiler, roofSpoiler } from '../parts/surfaceSpoilers';
import { whaleTail } from '../parts/whaleTail';
import type { UniquePartBuilder } from '../UniquePartBuilder';
import { type Recipe, recipesOf, type Table } from './recipe';

// biome-ignore format: one model a line
const WING_KITS: Table<WingKit> = {
  kitsune7: { mat: 'paint*', span: 0.92, chord: 0.27, h: 0.26, gurney: 0.015, plate: { h: 0.14, len: 0.32, down: 0.06 }, mount: 'blade', mx: { inset: 0.2 }, mountW: 0.05, mountLen: 0.28 },
  shiro15: { mat: 'paint*', span: 0.86, chord: 0.24, h: 0.16, over: -0.03, plate: { h: 0.1, len: 0.28, down: 0.04 }, mx: 0.46 },
  senko: { mat: 'carbon*', span: 0.9, chord: 0.26, h: 0.12, over: -0.02, plate: { h: 0.1, len: 0.3, down: 0.04 }, mx: 0.5 },
  raijin: { mat: 'carbon*', span: 0.9, chord: 0.26, h: 0.22, over: -0.03, flap: 0.1, plate: { h: 0.16, len: 0.34, down: 0.06 }, mx: 0.44 },
  hoshi: { mat: 'carbon*', span: 0.9, chord: 0.27, h: 0.3, over: -0.02, gurney: 0.018, plate: { h: 0.18, len: 0.36, down: 0.06 }, mx: 0.42 },
  zeta35: { mat: 'paint*', span: 0.88, chord: 0.25, h: 0.17, over: -0.02, plate: { h: 0.1, len: 0.3, down: 0.04 }, mx: 0.42 },
  ryu35: { mat: 'carbon*', span: 0.92, chord: 0.3, h: 0.24, over: -0.02, gurney: 0.02, plate: { h: 0.18, len: 0.4, down: 0.07 }, mx: 0.42 },
  seika: { mat: 'paint*', span: 0.92, chord: 0.26, h: 0.3, over: -0.03, plate: { h: 0.16, len: 0.34, down: 0.06 }, mx: 0.44 },
  vierr8: { mat: 'carbon*', span: 0.92, chord: 0.3, h: 0.22, over: 0.02, gurney: 0.018, plate: { h: 0.17, len: 0.38, down: 0.07 }, mx: 0.46 },
  sterngt: { mat: 'carbon*', span: 0.94, chord: 0.32, h: 0.26, over: 0.03, flap: 0.12, plate: { h: 0.2, len: 0.42, down: 0.08 }, mount: 'swan', mx: 0.4, mountW: 0.024, mountLen: 0.13 },
  aerocay: { mat: 'carbon*', span: 0.9, chord: 0.3, h: 0.28, over: 0.03, plate: { h: 0.18, len: 0.38, down: 0.08 }, mount: 'swan', mx: 0.34, mountW: 0.024, mountLen: 0.12 },
  falke4: { mat: 'carbon*', span: 0.88, chord: 0.3, h: 0.22, over: -0.02, gurney: 0.02, plate: { h: 0.16, len: 0.38, down: 0.06 }, mx: 0.4 },
  falkee3: { mat: 'paint*', span: 0.9, chord: 0.2, h: 0.08, over: 0, camber: 0.06, mount: 'blade', mx: { inset: 0.16 }, mountW: 0.03, mountLen: 0.2 },
  moncao: { mat: 'paint*', span: 0.78, chord: 0.18, h: 0.07, over: -0.04, camber: 0.05, mx: 0.38, mountW: 0.035, mountLen: 0.1 },
  toross: { mat: 'carbon*', span: 0.9, chord: 0.28, h: 0.22, over: -0.02, gurney: 0.02, plate: { h: 0.15, len: 0.36, down: 0.06 }, mx: 0.42 },
  carga69: { mat: 'paint*', span: 0.86, chord: 0.24, h: 0.62, over: 0.02, aoa: 0.03, camber: 0.08, mount: 'blade', mx: { inset: 0.14 }, mountW: 0.035, mountLen: 0.42 },
  corsario: { mat: 'carbon*', span: 0.92, chord: 0.3, h: 0.28, over: 0.03, flap: 0.11, plate: { h: 0.2, len: 0.42, down: 0.08 }, mx: 0.42 },
  rb_civic: { mat: 'paint*', span: 0.82, chord: 0.2, thick: 0.03, h: 0.1, over: -0.03, aoa: 0.03, camber: 0.06, mx: 0.48, mountW: 0.04, mountLen: 0.12 },
  rb_fk8: { mat: 'carbon*', span: 0.94, chord: 0.3, h: 0.24, over: 0.1, flap: 0.11, gurney: 0.015, plate: { h: 0.18, len: 0.38, down: 0.07 }, mx: 0.42 },
  rb_gr86: { mat: 'gloss*', mountMat: 'gloss*', span: 0.88, chord: 0.24, h: 0.15, over: -0.02, plate: { h: 0.1, len: 0.28, down: 0.04 }, mx: 0.44 },
  rb_evox: { mat: 'carbon*', span: 0.9, chord: 0.27, h: 0.24, over: -0.02, flap: 0.1, plate: { h: 0.16, len: 0.34, down: 0.06 }, mx: 0.45 },
  rb_wrx: { mat: 'carbon*', mountMat: 'paint', span: 0.92, chord: 0.27, h: 0.28, over: -0.02, flap: 0.1, plate: { h: 0.15, len: 0.34, down: 0.05 }, mount: 'blade', mx: { inset: 0.19 }, mountW: 0.045, mountLen: 0.26 },
  rb_hellcat: { mat: 'paint*', span: 0.86, chord: 0.2, thick: 0.03, h: 0.06, over: -0.02, aoa: 0.04, camber: 0.05, mx: { inset: 0.17 }, mountW: 0.06, mountLen: 0.16 },
};

// biome-ignore format: one model a line
const CARBON_WINGS: Table<Omit<WingKit, 'mat'>> = {
  s2_kaminari: { span: 0.9, chord: 0.28, h: 0.2, over: -0.01, gurney: 0.016, plate: { h: 0.14, len: 0.34, down: 0.05 }, mx: 0.4 },
  s2_cascavel: { span: 0.94, chord: 0.32, h: 0.3, over: 0.02, flap: 0.12, gurney: 0.015, plate: { h: 0.2, len: 0.42, down: 0.08 }, mx: 0.42 },
};

// biome-ignore format: one model a line
const WINGS: Table<Wing> = {
  aero: { mat: 'carbon*', mountMat: 'paint', plateMat: 'carbon', span: 0.92, chord: 0.34, thick: 0.05, h: 0.34, over: 0.04, aoa: 0.07, flap: { chord: 0.13, aoa: 0.45 }, gurney: 0.018, plate: { h: 0.2, len: 0.42, down: 0.09 }, mount: 'pedestal', mx: 0.36, mountW: 0.028, mountLen: 0.16 },
  kaze: { mat: 'paint*', mountMat: 'paint*', plateMat: 'paint*', span: 0.9, chord: 0.26, thick: 0.045, h: 0.27, over: -0.02, aoa: 0.05, camber: 0.1, plate: { h: 0.12, len: 0.32, down: 0.05 }, mount: 'blade', mx: { inset: 0.2 }, mountW: 0.05, mountLen: 0.3 },
  ryu: { mat: 'paint*', mountMat: 'paint', plateMat: 'paint', span: 0.86, chord: 0.28, thick: 0.045, h: 0.2, over: -0.02, aoa: 0.05, flap: { chord: 0.1, aoa: 0.5, mat: 'carbon' }, plate: { h: 0.13, len: 0.36, down: 0.05 }, mount: 'pedestal', mx: 0.42, mountW: 0.035, mountLen: 0.24 },
  vento: { mat: 'carbon*', mountMat: 'carbon', plateMat: 'carbon', span: 0.9, chord: 0.3, thick: 0.042, h: 0.22, over: 0.02, aoa: 0.06, gurney: 0.015, plate: { h: 0.16, len: 0.36, down: 0.08 }, mount: 'pedestal', mx: 0.5, mountW: 0.025, mountLen: 0.22 },
  falke9: { mat: 'carbon*', mountMat: 'carbon', plateMat: 'carbon', span: 0.86, chord: 0.3, thick: 0.04, h: 0.24, over: -0.01, aoa: 0.1, gurney: 0.02, plate: { h: 0.17, len: 0.38, down: 0.07 }, mount: 'pedestal', mx: 0.4, mountW: 0.028, mountLen: 0.26 },
  aeroturbo: { mat: 'paint*', mountMat: 'gloss', span: 0.78, chord: 0.3, thick: 0.036, h: 0.13, over: -0.06, aoa: 0.04, camber: 0.05, mount: 'pedestal', mx: 0.3, mountW: 0.04, mountLen: 0.14 },
  astro: { mat: 'paint*', mountMat: 'paint', span: 0.72, chord: 0.2, thick: 0.035, h: 0.09, over: -0.04, aoa: 0.03, camber: 0.06, mount: 'pedestal', mx: 0.42, mountW: 0.035, mountLen: 0.1 },
  hiperion: { mat: 'carbon*', mountMat: 'carbon', plateMat: 'carbon', span: 0.94, chord: 0.36, thick: 0.05, h: 0.3, over: 0.06, aoa: 0.06, gurney: 0.02, plate: { h: 0.2, len: 0.46, down: 0.08 }, mount: 'swan', mx: 0.42, mountW: 0.026, mountLen: 0.14 },
  furia: { mat: 'paint*', mountMat: 'paint', plateMat: 'paint', span: 0.82, chord: 0.36, thick: 0.05, h: 0.3, over: -0.04, aoa: 0.05, camber: 0.08, plate: { h: 0.12, len: 0.4, down: 0.04 }, mount: 'v', mx: 0.5 },
  quaranta: { mat: 'carbon*', mountMat: 'carbon*', plateMat: 'carbon*', span: 0.95, chord: 0.32, thick: 0.045, h: 0.2, over: 0.02, aoa: 0.06, gurney: 0.02, plate: { h: 0.24, len: 0.42, down: 0.17 }, mount: 'pedestal', mx: 0.55, mountW: 0.03, mountLen: 0.2 },
  fantasma: { mat: 'carbon*', mountMat: 'carbon', plateMat: 'carbon', span: 0.92, chord: 0.32, thick: 0.045, h: 0.28, over: 0.04, aoa: 0.07, flap: { chord: 0.11, aoa: 0.46 }, plate: { h: 0.2, len: 0.42, down: 0.08 }, mount: 'swan', mx: 0.36, mountW: 0.024, mountLen: 0.13 },
  galgo: { mat: 'paint*', mountMat: 'gloss', span: 0.8, chord: 0.32, thick: 0.04, h: 0.2, over: -0.04, aoa: 0.05, camber: 0.05, mount: 'pedestal', mx: 0.3, mountW: 0.04, mountLen: 0.14 },
  rb_panamera: { mat: 'paint*', mountMat: 'gloss', span: 0.8, chord: 0.32, thick: 0.035, h: 0.09, over: -0.05, aoa: 0.05, camber: 0.04, mount: 'pedestal', mx: 0.34, mountW: 0.04, mountLen: 0.12 },
  s2_albion: { mat: 'carbon*', mountMat: 'gloss', plateMat: 'carbon', span: 0.86, chord: 0.34, thick: 0.036, h: 0.15, over: -0.02, aoa: 0.14, camber: 0.06, mount: 'pedestal', mx: 0.32, mountW: 0.04, mountLen: 0.14 },
};

// biome-ignore format: one model a line
const ROOF_SPOILERS: Table<RoofSpoiler> = {
  quadrado: { mat: 'matte*', len: 0.2, over: 0.1, t: 0.035, frac: 0.98, drop: 0.035, cheek: 0.02 },
  duna: { mat: 'paint*', len: 0.22, over: 0.14, t: 0.04, frac: 0.97, drop: 0.045, cheek: 0.03 },
  hachi: { mat: 'matte*', len: 0.2, over: 0.1, t: 0.035, frac: 0.96, drop: 0.035, cheek: 0.02 },
  tsubasa: { mat: 'carbon*', len: 0.24, over: 0.16, t: 0.04, frac: 0.97, drop: 0.05, cheek: 0.035 },
  vierrs: { mat: 'paint*', len: 0.22, over: 0.12, t: 0.035, frac: 0.96, drop: 0.04, cheek: 0.025 },
  wolf7: { mat: 'gloss*', len: 0.22, over: 0.15, t: 0.038, frac: 0.97, drop: 0.045, cheek: 0.03 },
  wolf2: { mat: 'matte*', len: 0.2, over: 0.1, t: 0.034, frac: 0.95, drop: 0.035, cheek: 0.02 },
  escorpiao: { mat: 'matte*', len: 0.2, over: 0.12, t: 0.035, frac: 0.95, drop: 0.04, cheek: 0.02 },
  unico: { mat: 'paint*', len: 0.2, over: 0.12, t: 0.035, frac: 0.95, drop: 0.04, cheek: 0.02 },
  cadete: { mat: 'paint*', len: 0.22, over: 0.14, t: 0.038, frac: 0.96, drop: 0.045, cheek: 0.025 },
  rb_golfr: { mat: 'paint*', len: 0.24, over: 0.17, t: 0.04, frac: 0.97, drop: 0.05, cheek: 0.032 },
  rb_tiguan: { mat: 'paint*', len: 0.22, over: 0.15, t: 0.04, frac: 0.95, drop: 0.045, cheek: 0.03 },
  rb_corolla: { mat: 'paint*', len: 0.26, over: 0.2, t: 0.045, frac: 0.97, drop: 0.06, cheek: 0.04 },
  rb_a45: { mat: 'paint*', len: 0.26, over: 0.2, t: 0.045, frac: 0.97, drop: 0.07, cheek: 0.045 },
  rb_evoque: { mat: 'gloss*', len: 0.22, over: 0.13, t: 0.038, frac: 0.95, drop: 0.045, cheek: 0.028 },
  rb_urus: { mat: 'carbon*', len: 0.25, over: 0.17, t: 0.04, frac: 0.95, drop: 0.05, cheek: 0.03 },
  rb_g63: { mat: 'gloss*', len: 0.16, over: 0.07, t: 0.03, frac: 0.92, drop: 0.015, cheek: 0.012 },
};

// biome-ignore format: one model a line
const DUCKTAILS: Table<Ducktail> = {
  falke: { mat: 'carbon*', len: 0.2, h: 0.048, frac: 0.82, kick: 0.025, slope: 0.4 },
  stallion: { len: 0.22, h: 0.075, frac: 0.88, kick: 0.03, slope: 0.4 },
  falke12: { len: 0.18, h: 0.035, frac: 0.8, kick: 0.02, slope: 0.4 },
  falke8: { mat: 'carbon*', len: 0.2, h: 0.06, frac: 0.84, kick: 0.03, slope: 0.4 },
  falke2: { mat: 'carbon*', len: 0.22, h: 0.06, frac: 0.86, kick: 0.025, slope: 0.4 },
  fulmine: { mat: 'carbon*', len: 0.26, h: 0.07, frac: 0.8, kick: 0.03, slope: 0.4 },
  tubarao: { mat: 'matte*', len: 0.2, h: 0.05, frac: 0.86, kick: 0.02, slope: 0.4 },
  gemass: { mat: 'matte*', len: 0.18, h: 0.045, frac: 0.86, kick: 0.02, slope: 0.4 },
  stern63: { mat: 'carbon*', len: 0.2, h: 0.055, frac: 0.84, kick: 0.025, slope: 0.4 },
  mavero: { mat: 'matte*', len: 0.2, h: 0.05, frac: 0.84, kick: 0.02, slope: 0.4 },
  onca: { mat: 'matte*', len: 0.18, h: 0.045, frac: 0.8, kick: 0.02, slope: 0.45 },
  santo: { len: 0.2, h: 0.04, frac: 0.84, kick: 0.02, slope: 0.4 },
  alfacd: { len: 0.18, h: 0.03, frac: 0.84, kick: 0.015, slope: 0.4 },
  desafio: { len: 0.24, h: 0.08, frac: 0.86, kick: 0.03, slope: 0.4 },
  chevaux: { mat: 'matte*', len: 0.22, h: 0.055, frac: 0.86, kick: 0.025, slope: 0.4 },
  fenix: { len: 0.26, h: 0.085, frac: 0.92, kick: 0.035, slope: 0.4 },
  stallion67: { len: 0.28, h: 0.07, frac: 0.9, kick: 0.03, slope: 0.45 },
  barra70: { mat: 'matte*', len: 0.24, h: 0.065, frac: 0.88, kick: 0.03, slope: 0.4 },
  rb_a3: { mat: 'carbon*', len: 0.17, h: 0.042, frac: 0.82, kick: 0.022, slope: 0.4 },
  rb_c180: { len: 0.18, h: 0.04, frac: 0.8, kick: 0.02, slope: 0.4 },
  rb_m5: { mat: 'carbon*', len: 0.22, h: 0.078, frac: 0.84, kick: 0.036, slope: 0.4 },
  rb_e46: { len: 0.32, h: 0.078, frac: 0.88, kick: 0.034, slope: 0.4 },
};

// biome-ignore format: the plane, what is on it, and what holds it
const PROTOTYPE_WING: Wing = {
  mat: 'carbon*', span: 0.96, chord: 0.34, thick: 0.045, h: 0.26, over: 0.08, aoa: 0.07,
  flap: { chord: 0.12, aoa: 0.48 }, plate: { h: 0.26, len: 0.52, down: 0.13 },
  mount: 'swan', mountMat: 'carbon', mx: 0.3, mountW: 0.024, mountLen: 0.13,
};

/** A fin joins the wing to the roof, unless the body has one of its own. */
function prototypeWing(kit: UniquePartBuilder): void {
  // `spec` tells whether the body already carries a fin, and `entry` has the shell measurement
  // from which a new fin starts.
  const { spec, entry } = kit.build;
  // The wing has to come first: where it ends up depends on the body as well as on the row, and
  // the fin is drawn to meet the `y` and `z` returned here. Taking them from the result, not
  // working them out again from `h` and `over`, keeps the two parts joined when `PROTOTYPE_WING`
  // is changed.
  const { y, z } = wing(kit, PROTOTYPE_WING);
  // Stands after the call to `wing`, so a body with its own fin still gets the wing and goes
  // without just the second fin. Moved above that call, it would leave such a body with no wing at
  // all.
  if (spec.fin) return;
  // `z` grows towards the tail, while `roofRear` is counted the other way and so is subtracted: a
  // value of -0.9 would start the fin at 1.0, which is 0.1 behind the roof's end. It runs to 0.05
  // behind the wing's `z`. The heights are measured from the body, hence the deck's height on the
  // centre line is taken off: with the wing at 1.1 and the deck at 0.85, the fin is 0.27 high at
  // the rear and ends 0.02 above the wing's `y`, so that no gap shows between them. At the front
  // it starts just 0.02 high.
  dorsalFin(
    kit,
    { z0: 0.1 - entry.shell.roofRear, z1: z + 0.05, h0: 0.02, h1: y - kit.body.topY(0, z) + 0.02 },
    'carbon',
  );
}

/**
 * A model's table decides which builder it gets. Rows in `WINGS` go straight to `wing` and spell
 * out thickness, angle and mount; those in `WING_KITS` may leave these to `wingKit`, and those in
 * `CARBON_WINGS` cannot name a `mat` at all. The last two tables are for models with a spoiler on
 * the body and no raised plane. No model is in two tables, and it should stay so: the spread that
 * comes later would replace the earlier recipe without any error, and the row left behind would do
 * nothing.
 */
export const WING_RECIPES: Table<Recipe> = {
  ...recipesOf(wingKit, WING_KITS),
  ...recipesOf(carbonWingKit, CARBON_WINGS),
  ...recipesOf(wing, WINGS),
  ...recipesOf(roofSpoiler, ROOF_SPOILERS),
  ...recipesOf(ducktailKit, DUCKTAILS),
  sarthe: prototypeWing,
  // The one model that uses `whaleTail`, so its sizes stand here and not in a table. Its key is
  // separate from `aero` and `aeroturbo`, which have rows in `WINGS`; a change to those does not
  // reach this one. The tail is wider at the rear than at the front, as `hwR` of 0.62 is more than
  // `hwF` of 0.42, so a wider `hwR` has to be checked against the body's sides.
  aero930: (kit) => whaleTail(kit, { len: 0.5, over: 0.11, h: 0.09, hwF: 0.42, hwR: 0.62, corner: 0.17, lip: 0.028 }),
};
