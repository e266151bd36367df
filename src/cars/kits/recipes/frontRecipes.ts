/** What each model's maker offers for the front bumper. */
import { NOSE } from '@/cars/geometry/SideProfile';
import { bumperBar, fogLamps } from '../parts/faceParts';
import {
  barDamKit,
  type DamKit,
  damKit,
  type LipKit,
  lineLipKit,
  lipKit,
  lipLine,
  skidPlateKit,
} from '../parts/frontParts';
import type { UniquePartBuilder } from '../UniquePartBuilder';
import { type Recipe, recipesOf, type Table } from './recipe';

// biome-ignore format: one model a line
const LIPS: Table<LipKit> = {
  aero: { out: 0.06, frac: 0.93, endOut: 0.02, fences: { x: 0.8, h: 0.05, len: 0.07 } },
  falke: { out: 0.045, frac: 0.92, endOut: 0.025, fences: { x: 0.78, h: 0.04, len: 0.06 } },
  kaze: { out: 0.04, frac: 0.97, t: 0.026, endOut: 0.03, mat: 'paint*' },
  ryu: { out: 0.05, frac: 0.92, fences: { x: 0.62, h: 0.06, len: 0.07 } },
  stallion: { out: 0.075, frac: 0.95, t: 0.024, canards: [{ y: 0.12, at: 0.8, span: 0.15, chord: 0.07, up: 0.045 }], fences: { x: 0.74, h: 0.07, len: 0.085 } },
  vento: { out: 0.06, frac: 0.95, canards: [{ y: 0.1, at: 0.76, span: 0.18, chord: 0.07, up: 0.05 }], fences: { x: 0.5, h: 0.05, len: 0.06 } },
  falke12: { out: 0.03, frac: 0.9, endOut: 0.02, mat: 'gloss*' },
  falke8: { out: 0.055, frac: 0.93, endOut: 0.03, fences: { x: 0.8, h: 0.045, len: 0.07 } },
  falke9: { out: 0.09, frac: 0.96, t: 0.022, fences: { x: 0.7, h: 0.05, len: 0.1 } },
  falke2: { out: 0.05, frac: 0.93, endOut: 0.025, fences: { x: 0.76, h: 0.045, len: 0.065 } },
  aeroturbo: { out: 0.05, frac: 0.86, t: 0.03, mat: 'gloss*' },
  fulmine: { out: 0.055, frac: 0.94, canards: [{ y: 0.11, at: 0.78, span: 0.16, chord: 0.06, up: 0.045 }] },
  duna: { out: 0.04, frac: 0.9, t: 0.026, mat: 'gloss*' },
  hiperion: { out: 0.085, frac: 0.95, canards: [{ y: 0.12, at: 0.76, span: 0.18, chord: 0.08, up: 0.05 }] },
  sarthe: { out: 0.07, frac: 0.95, canards: [{ y: 0.1, at: 0.72, span: 0.2, chord: 0.08, up: 0.05 }, { y: 0.19, at: 0.78, span: 0.16, chord: 0.065, up: 0.045 }] },
  furia: { out: 0.05, frac: 0.92, t: 0.03, mat: 'paint*' },
  quaranta: { out: 0.06, frac: 0.94, canards: [{ y: 0.13, at: 0.76, span: 0.17, chord: 0.075, up: 0.05 }] },
  fantasma: { out: 0.065, frac: 0.94, canards: [{ y: 0.12, at: 0.76, span: 0.18, chord: 0.07, up: 0.05 }] },
  kitsune7: { out: 0.045, frac: 0.93, canards: [{ y: 0.14, at: 0.78, span: 0.14, chord: 0.06, up: 0.045 }] },
  shiro15: { out: 0.035, frac: 0.96, t: 0.028, endOut: 0.02, mat: 'paint*' },
  senko: { out: 0.05, frac: 0.92, fences: { x: 0.72, h: 0.04, len: 0.06 } },
  raijin: { out: 0.05, frac: 0.93, canards: [{ y: 0.15, at: 0.78, span: 0.14, chord: 0.06, up: 0.045 }] },
  hoshi: { out: 0.05, frac: 0.93, canards: [{ y: 0.13, at: 0.78, span: 0.14, chord: 0.065, up: 0.05 }] },
  zeta35: { out: 0.06, frac: 0.95, t: 0.024, fences: { x: 0.72, h: 0.05, len: 0.07 } },
  tsubasa: { out: 0.045, frac: 0.92, canards: [{ y: 0.14, at: 0.78, span: 0.13, chord: 0.055, up: 0.045 }] },
  ryu35: { out: 0.055, frac: 0.94, canards: [{ y: 0.13, at: 0.78, span: 0.16, chord: 0.07, up: 0.05 }] },
  seika: { out: 0.04, frac: 0.93, t: 0.028, mat: 'paint*' },
  vierrs: { out: 0.045, frac: 0.92, fences: { x: 0.75, h: 0.04, len: 0.06 } },
  vierr8: { out: 0.06, frac: 0.94, canards: [{ y: 0.12, at: 0.76, span: 0.16, chord: 0.07, up: 0.05 }] },
  sterngt: { out: 0.065, frac: 0.95, canards: [{ y: 0.12, at: 0.78, span: 0.15, chord: 0.07, up: 0.05 }] },
  stern63: { out: 0.055, frac: 0.93, fences: { x: 0.76, h: 0.045, len: 0.07 } },
  wolf7: { out: 0.04, frac: 0.92, mat: 'gloss*', canards: [{ y: 0.13, at: 0.78, span: 0.12, chord: 0.05, up: 0.04 }] },
  aerocay: { out: 0.055, frac: 0.93, canards: [{ y: 0.12, at: 0.78, span: 0.14, chord: 0.06, up: 0.045 }] },
  falke4: { out: 0.08, frac: 0.95, t: 0.022, fences: { x: 0.74, h: 0.05, len: 0.09 } },
  falkee3: { out: 0.06, frac: 0.94, t: 0.022, mat: 'matte*' },
  toross: { out: 0.07, frac: 0.95, t: 0.024, canards: [{ y: 0.13, at: 0.78, span: 0.15, chord: 0.07, up: 0.05 }], fences: { x: 0.72, h: 0.06, len: 0.08 } },
  desafio: { out: 0.06, frac: 0.94, t: 0.024 },
  corsario: { out: 0.065, frac: 0.94, canards: [{ y: 0.12, at: 0.76, span: 0.16, chord: 0.07, up: 0.05 }] },
  galgo: { out: 0.06, frac: 0.94 },
  rb_a3: { out: 0.036, frac: 0.9, t: 0.024, endOut: 0.02, mat: 'gloss*' },
  rb_m5: { out: 0.05, frac: 0.93, endOut: 0.025, fences: { x: 0.78, h: 0.045, len: 0.065 } },
  rb_golfr: { out: 0.038, frac: 0.92, t: 0.024, endOut: 0.02, mat: 'gloss*' },
  rb_tiguan: { out: 0.032, frac: 0.88, t: 0.026, mat: 'gloss*' },
  rb_civic: { out: 0.03, frac: 0.9, t: 0.022, mat: 'gloss*' },
  rb_fk8: { out: 0.055, frac: 0.94, canards: [{ y: 0.12, at: 0.8, span: 0.13, chord: 0.06, up: 0.045 }] },
  rb_gr86: { out: 0.04, frac: 0.93, mat: 'gloss*', canards: [{ y: 0.1, at: 0.8, span: 0.12, chord: 0.05, up: 0.04 }] },
  rb_corolla: { out: 0.045, frac: 0.93, mat: 'gloss*', canards: [{ y: 0.12, at: 0.8, span: 0.12, chord: 0.055, up: 0.04 }] },
  rb_evox: { out: 0.05, frac: 0.93, canards: [{ y: 0.13, at: 0.78, span: 0.14, chord: 0.06, up: 0.045 }] },
  rb_wrx: { out: 0.05, frac: 0.93, canards: [{ y: 0.1, at: 0.76, span: 0.15, chord: 0.065, up: 0.045 }, { y: 0.19, at: 0.8, span: 0.12, chord: 0.055, up: 0.04 }] },
  rb_a45: { out: 0.045, frac: 0.92, mat: 'gloss*', canards: [{ y: 0.14, at: 0.78, span: 0.14, chord: 0.06, up: 0.045 }] },
  rb_e46: { out: 0.045, frac: 0.92, endOut: 0.02 },
  rb_panamera: { out: 0.04, frac: 0.9, t: 0.024, mat: 'gloss*' },
  rb_evoque: { out: 0.03, frac: 0.88, t: 0.026, mat: 'gloss*' },
  rb_hellcat: { out: 0.06, frac: 0.94, t: 0.024, mat: 'gloss*', fences: { x: 0.72, h: 0.05, len: 0.07 } },
  rb_urus: { out: 0.05, frac: 0.93, fences: { x: 0.8, h: 0.05, len: 0.07 } },
  s2_kaminari: { out: 0.06, frac: 0.94, canards: [{ y: 0.1, at: 0.76, span: 0.16, chord: 0.07, up: 0.05 }] },
  s2_albion: { out: 0.07, frac: 0.95, t: 0.022, fences: { x: 0.78, h: 0.04, len: 0.07 } },
  s2_cascavel: { out: 0.09, frac: 0.96, t: 0.022, canards: [{ y: 0.1, at: 0.72, span: 0.18, chord: 0.08, up: 0.05 }, { y: 0.2, at: 0.78, span: 0.14, chord: 0.065, up: 0.045 }] },
};

/**
 * Rows for `barDamKit`, keyed by base model. `h` and `out` are metres, and a row without `mat`,
 * which here means every one but `cadete`, gets the finish that the kit falls back on. `brasa`
 * uses the same kit but has no row, because its recipe also needs the dam's measurements to place
 * lamps.
 */
const BAR_DAMS: Table<DamKit> = {
  hachi: { h: 0.09, out: 0.035 },
  cadete: { h: 0.09, out: 0.035, mat: 'paint*' },
  mavero: { h: 0.1, out: 0.035 },
  carga69: { h: 0.1, out: 0.035 },
  chevaux: { h: 0.1, out: 0.035 },
  stallion67: { h: 0.1, out: 0.035 },
  moncao: { h: 0.08, out: 0.035 },
  escorpiao: { h: 0.08, out: 0.035 },
  unico: { h: 0.08, out: 0.035 },
  impalo: { h: 0.08, out: 0.035 },
  barra70: { h: 0.11, out: 0.04 },
};

/**
 * Rows for `damKit`, which differs from `barDamKit` in that its result is used below without a
 * test for a missing dam. `quadrado` and `astro` use this kit too, but go through `damWithLamps`
 * and so pass their sizes in their own recipes.
 */
const DAMS: Table<DamKit> = {
  tubarao: { h: 0.075, out: 0.03 },
  gemass: { h: 0.11, out: 0.02 },
  perua: { h: 0.11, out: 0.02 },
  wolf2: { h: 0.1, out: 0.025 },
  fenix: { h: 0.1, out: 0.025 },
};

/** `across` is a share of the body's width, `up` counts from the dam's middle, and `out` from the body behind it. */
function damWithLamps(kit: UniquePartBuilder, dam: DamKit, lamps: Record<'across' | 'up' | 'r' | 'out', number>): void {
  // The dam is built first, since the lamps are placed from what it returns: its two heights, and
  // a function that gives the depth of its face at a point. That function is asked at the lamp's
  // own `x` and `y`, so the lamp follows a curved nose.
  const { y0, y1, z } = damKit(kit, dam);
  // `x` counts from the centre line while `across` is a share of the full width, so 0.5 would be
  // the very side of the body. For `quadrado`, 0.31 on a body 1.6 m wide gives 0.496 m, and the
  // lamp sits 5 mm above the middle of the dam.
  const [x, y] = [lamps.across * kit.body.width, (y0 + y1) / 2 + lamps.up];
  // Forward is towards smaller `z`. Adding `dam.out` goes back from the dam's face to the body,
  // and taking off `lamps.out` comes forward again, so just the difference shows: 0.03 - 0.035
  // puts the lamps of `quadrado` 5 mm ahead of the face. An `out` for the lamps that is smaller
  // than the dam's would sink them behind it, so change the two together.
  fogLamps(kit, [x, y, z(x, y) + dam.out - lamps.out], lamps.r);
}

/**
 * Unlike `damWithLamps`, this takes no lamp sizes: place and radius are worked out from the dam
 * that was in fact built, and each has a limit that keeps the lamps in proportion to it.
 */
function barDamWithLamps(kit: UniquePartBuilder, wanted: DamKit): void {
  // `barDamKit` can come back with nothing, so its result is kept whole and tested before any
  // field is read.
  const dam = barDamKit(kit, wanted);
  // With no dam there is no face to set lamps in, and the recipe ends without them.
  if (!dam) return;
  // The lamps want to be at 0.3 of the body's width, but stay at least 0.1 m inside the end of the
  // dam. On a body 1.5 m wide that is 0.45 m; if `half` is 0.5, the limit of 0.4 m wins. The
  // height is 12 mm above the dam's middle.
  const [x, y] = [Math.min(0.3 * kit.body.width, dam.half - 0.1), (dam.y0 + dam.y1) / 2 + 0.012];
  // The lamps stand 6 mm ahead of the dam's face. Their radius is 0.4 of the dam's height up to a
  // cap of 0.046: a dam 0.12 m tall would give 0.048 and gets the cap, one of 0.1 m gets 0.04.
  fogLamps(kit, [x, y, dam.z(x, y) - 0.006], Math.min(0.046, 0.4 * (dam.y1 - dam.y0)));
}

/**
 * Later entries replace earlier ones with the same key, so the order matters. `duna` and `rb_fk8`
 * have a row in `LIPS` and a recipe of their own below, which must stay after the spreads or the
 * plain lip would win. The three tables share no model among themselves; a model added to two of
 * them would silently keep just the later one.
 */
export const FRONT_RECIPES: Table<Recipe> = {
  ...recipesOf(lipKit, LIPS),
  ...recipesOf(barDamKit, BAR_DAMS),
  ...recipesOf(damKit, DAMS),
  // The argument `y` is worked out before `lipLine` runs, so this one expression builds the lip
  // first and then the line under it. Since this recipe replaces the one made from the table, it
  // has to call `lipKit` itself. The drop of 0.026 equals the `t` of the row in `LIPS`, and `out`
  // is 6 mm more than the lip's, so a change to that row needs a matching change here.
  duna: (kit) => lipLine(kit, { mat: 'accent', out: 0.046, t: 0.008, frac: 0.88, y: lipKit(kit, LIPS.duna) - 0.026 }),
  // Built in the same order as `duna`: lip, then line. The line reaches 0.061 against the lip's
  // 0.055, so 6 mm of it stands out, and its `frac` of 0.9 ends it short of the lip's 0.94. `t` is
  // left to the default of `lipLine`.
  rb_fk8: (kit) => lipLine(kit, { mat: 'red', out: 0.061, frac: 0.9, y: lipKit(kit, LIPS.rb_fk8) - 0.022 }),
  // `lineLipKit` takes lip and line in one row, so this model needs no entry in `LIPS` and no
  // heights to be matched by hand.
  rb_c180: (kit) => lineLipKit(kit, { out: 0.04, frac: 0.92, endOut: 0.024, line: 'chrome' }),
  // Without `endOut`, which `rb_c180` does give, the ends of this lip follow the kit's default.
  rb_jetta: (kit) => lineLipKit(kit, { out: 0.036, frac: 0.9, line: 'red' }),
  // The first object shapes the dam, the second places the lamps. Both have an `out`, and the
  // lamps' must be the larger for them to stand proud of the dam.
  quadrado: (kit) => damWithLamps(kit, { h: 0.13, out: 0.03 }, { across: 0.31, up: 0.005, r: 0.045, out: 0.035 }),
  // With `up` at 0 the lamps are centred on the dam's height, and 0.032 against 0.028 leaves them
  // 4 mm ahead of its face.
  astro: (kit) =>
    damWithLamps(kit, { h: 0.12, out: 0.028, mat: 'paint*' }, { across: 0.32, up: 0, r: 0.046, out: 0.032 }),
  // The lamps depend on the dam being built: should `barDamKit` return nothing, this model gets
  // none.
  brasa: (kit) => barDamWithLamps(kit, { h: 0.12, out: 0.035 }),
  rb_amarok: (kit) => skidPlateKit(kit, { front: true, w: 0.92, h: 0.13, lipOut: 0.07, lipT: 0.03 }),
  rb_g63: (kit) => skidPlateKit(kit, { front: true, w: 0.8, h: 0.12, lipOut: 0.07, lipT: 0.03 }),
  besouro: (kit) => bumperBar(kit, NOSE),
};
