/** What each model's maker offers for the bonnet and for the exhaust. */
import { TAIL } from '@/cars/geometry/SideProfile';
import { type BulgeKit, bulgeKit, naca, type VentKit, ventKit } from '../parts/bonnetParts';
import { pipesAt, quadPipes, sidePipes } from '../parts/rearParts';
import type { UniquePartBuilder } from '../UniquePartBuilder';
import { type Recipe, recipesOf, type Table } from './recipe';

// biome-ignore format: one model a line
const VENTS: Table<VentKit> = {
  kaze: { cx: 0.36, at: 0.36, w: 0.2, l: 0.24, slats: 5, mirror: true },
  ryu: { cx: 0, at: 0.34, w: 0.46, l: 0.22, slats: 6 },
  stallion: { cx: 0, at: 0.42, w: 0.5, l: 0.3, slats: 7, r: 0.06 },
  vento: { cx: 0.24, at: 0.3, w: 0.26, l: 0.16, slats: 4, mirror: true, r: 0.03 },
  falke8: { cx: 0.3, at: 0.42, w: 0.16, l: 0.3, slats: 6, mirror: true, r: 0.04, frame: 0.014 },
  falke2: { cx: 0, at: 0.3, w: 0.42, l: 0.14, slats: 3, r: 0.04, frame: 0.014 },
  fulmine: { cx: 0, at: 0.24, w: 0.62, l: 0.12, slats: 3, r: 0.04 },
  senko: { cx: 0, at: 0.3, w: 0.46, l: 0.15, slats: 3, r: 0.05, frame: 0.014 },
  sterngt: { cx: 0.3, at: 0.5, w: 0.22, l: 0.34, slats: 7, mirror: true, r: 0.05 },
  stern63: { cx: 0.32, at: 0.34, w: 0.16, l: 0.24, slats: 5, mirror: true, r: 0.04 },
  falke4: { cx: 0.3, at: 0.36, w: 0.16, l: 0.26, slats: 5, mirror: true, r: 0.04, frame: 0.014 },
  toross: { cx: 0, at: 0.38, w: 0.46, l: 0.28, slats: 6, r: 0.06 },
  rb_m5: { cx: 0.38, at: 0.34, w: 0.13, l: 0.24, slats: 4, mirror: true, r: 0.035, frame: 0.014 },
  rb_urus: { cx: 0.44, at: 0.34, w: 0.2, l: 0.2, slats: 5, mirror: true, r: 0.04 },
};

/**
 * One object serves both `gemass` and `perua`, so an edit here changes the bonnets of both. Copy
 * it into a row of its own if just one of them is to differ.
 */
const TWIN_BULGES: BulgeKit = { cx: 0.27, mirror: true, at: 0.28, len: 0.62, w0: 0.22, w1: 0.3, h: 0.06, rise: 0.45 };

/**
 * With `mirror`, a bulge at `cx` is repeated on the other side of the centre line; `stallion67`
 * has a single one in the middle, so its `cx` is 0 and it leaves `mirror` out. `rise` is given
 * just by the shared twin bulges, the other rows take the kit's default.
 */
const BULGES: Table<BulgeKit> = {
  mavero: { cx: 0.28, mirror: true, at: 0.3, len: 0.6, w0: 0.22, w1: 0.28, h: 0.055 },
  stallion67: { cx: 0, at: 0.28, len: 0.66, w0: 0.36, w1: 0.44, h: 0.06 },
  gemass: TWIN_BULGES,
  perua: TWIN_BULGES,
};

/**
 * Vents, bulges and the ducts of `aero` have no model in common, so the order of the spreads
 * decides nothing as long as each model stays in one place. If one were listed twice, the later
 * entry would replace the earlier, not add to it.
 */
export const HOOD_RECIPES: Table<Recipe> = {
  ...recipesOf(ventKit, VENTS),
  ...recipesOf(bulgeKit, BULGES),
  // A mirrored pair of ducts, each going from 0.05 m to 0.15 m wide over a length of 0.3 m.
  aero: (kit) => naca(kit, { cx: 0.32, mirror: true, at: 0.36, len: 0.3, w0: 0.05, w1: 0.15 }),
};

/** `up` counts from the underside. */
interface PipeRow {
  /**
   * Signed distances from the centre line, one for each pipe. Nothing is mirrored, so a
   * symmetrical row must list both sides, and `alfacd` can have its two pipes on the same side.
   */
  xs: readonly number[];
  up: number;
  r: number;
}

/**
 * Just for models whose pipes stand at fixed places; those that follow the model's own pipe or the
 * body's width have recipes in `EXHAUST_RECIPES`.
 */
const PIPE_ROWS: Table<PipeRow> = {
  mavero: { xs: [-0.55, -0.44, 0.44, 0.55], up: 0.11, r: 0.042 },
  impalo: { xs: [-0.64, -0.52, 0.52, 0.64], up: 0.11, r: 0.045 },
  onca: { xs: [-0.07, 0.07], up: 0.1, r: 0.04 },
  stallion67: { xs: [-0.09, 0.09], up: 0.11, r: 0.045 },
  alfacd: { xs: [-0.48, -0.6], up: 0.1, r: 0.04 },
};

/**
 * Turns a height above the underside into one in the car's own space, so that the same row suits
 * any ride height: `up` of 0.11 on a clearance of 0.15 gives `y` 0.26.
 */
function pipeRow(kit: UniquePartBuilder, { xs, up, r }: PipeRow): void {
  pipesAt(kit, xs, { y: kit.body.clearance + up, r });
}

/** The model's own first pipe; for one that has none, this spot. */
function stockPipe({ build, body }: UniquePartBuilder, x: number, up: number): { x: number; y: number } {
  // `at(0)` gives undefined for an empty list, and then `x` and `up` count. Otherwise both are
  // ignored and the pipe's own position is used. What comes back may be the spec's own object, so
  // callers must read it and not write to it.
  return build.spec.pipes.at(0) ?? { x, y: body.clearance + up };
}

/** One on each side, at a share of the body's width. */
function ovals(kit: UniquePartBuilder, across: number, pipe: { y: number; r: number; sx: number }): void {
  // `across` is taken from the centre line, so the pair is twice that apart: 0.235 on a body 1.6 m
  // wide gives -0.376 and 0.376.
  pipesAt(kit, [-across * kit.body.width, across * kit.body.width], pipe);
}

/** Two side by side, each `apart` from a spot. */
function twins(kit: UniquePartBuilder, { x, y }: { x: number; y: number }, apart: number, r: number): void {
  // The centres are twice `apart` from each other, so `apart` must exceed `r` or the pipes run
  // into one another. For `gemass`, 0.14 between centres less twice 0.042 leaves a gap of 56 mm.
  pipesAt(kit, [x - apart, x + apart], { y, r });
}

export const EXHAUST_RECIPES: Table<Recipe> = {
  ...recipesOf(pipeRow, PIPE_ROWS),
  // Just the height of the stock pipe is used, so the 0 passed for `x` has no effect; `ovals` sets
  // the sides from the body's width.
  falke12: (kit) => ovals(kit, 0.235, { y: stockPipe(kit, 0, 0.16).y, r: 0.044, sx: 1.35 }),
  // The height comes from the clearance alone, whatever pipes the model has of its own.
  aeroturbo: (kit) => ovals(kit, 0.225, { y: kit.body.clearance + 0.13, r: 0.05, sx: 1.5 }),
  rb_a3: (kit) => ovals(kit, 0.275, { y: stockPipe(kit, 0, 0.13).y, r: 0.046, sx: 1.55 }),
  // Where the model has no pipe of its own, the pair is centred on -0.55, with pipes at -0.62 and
  // -0.48.
  gemass: (kit) => twins(kit, stockPipe(kit, -0.55, 0.14), 0.07, 0.042),
  perua: (kit) => twins(kit, stockPipe(kit, -0.55, 0.14), 0.07, 0.04),
  brasa: (kit) => twins(kit, stockPipe(kit, -0.4, 0.13), 0.055, 0.035),
  // `Math.abs` puts the pair on the positive side even when the stock pipe is on the negative one:
  // a pipe at -0.5 gives a pair at 0.44 and 0.56.
  rb_amarok(kit) {
    const { x, y } = stockPipe(kit, 0.62, 0.12);
    twins(kit, { x: Math.abs(x), y }, 0.06, 0.045);
  },
  // The pair sits on the centre line and hangs under the rear bumper, whose lower edge is looked
  // up at `TAIL`. Where the body reports none, 0.16 above the underside stands in for it, which
  // puts the pipes 0.1 above the underside.
  besouro(kit) {
    const { clearance } = kit.body;
    const bumper = kit.body.bumperBottom(TAIL) ?? clearance + 0.16;
    // Aims for 0.06 below the bumper but goes no lower than 0.07 above the underside, which leaves
    // 32 mm under a pipe of radius 0.038. With a clearance of 0.2, a bumper at 0.36 gives 0.3,
    // while one at 0.3 would give 0.24 and is held at 0.27.
    twins(kit, { x: 0, y: Math.max(clearance + 0.07, bumper - 0.06) }, 0.058, 0.038);
  },
  rb_c180: quadPipes,
  rb_tiguan: quadPipes,
  barra70: (kit) => sidePipes(kit, kit.body.clearance + 0.1, 0.05),
};
