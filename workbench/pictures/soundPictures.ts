// The pictures of the sound parts. Filters and turbos are the very ones that show on a bonnet; the control units and
// the silencers, which no car shows, are put together here from the same pieces.
import {
  type BufferGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Vector3Tuple,
} from 'three';
import { cssColor } from '@/base/cssColor';
import { FILTERS, stackRow } from '@/cars/fittings/engine/airFilters';
import { colouredMetal, FINISHES, type Finish, KitBench, kitMaterial } from '@/cars/fittings/engine/kitPieces';
import { addTurbo, TURBO_RECIPES, type TurboRecipe } from '@/cars/fittings/engine/turboShapes';
import { evenly } from '@/cars/fittings/shapes/solids';
import { FILTER_BASE_COLORS } from '@/cars/look/soundKits';
import { paintedTexture } from '@/cars/paint/paintedTexture';
import { type PictureStudio, wholeView } from './PictureStudio';

/**
 * Builds small 3D models of sound parts and photographs them in a studio. Each entry of the table
 * is a subject: a direction to look from, and a function that puts the part together. Filling the
 * table builds no shapes, as that waits until `soundPartPicture` hands the subject a fresh bench.
 * The pieces left on that bench then become meshes of one group, which is framed as a whole.
 */
export const SOUND_PICTURE_SIZE = { width: 192, height: 144 };

/** The cold glow of the engine kit's pieces. */
const KIT_ICE = 0x7fe9ff;
const KIT_BLACK: Finish = [0x23272e, 0.8, 0.35];
const { bright, brushed, castIron, matteBlack, hole } = FINISHES;

/** Nothing here is drawn in a race, so round things may be round. */
class FineBench extends KitBench {
  constructor() {
    super(false);
  }

  /**
   * Gives the asked number of sides back unreduced.
   */
  override sides(nominal: number): number {
    return nominal;
  }
}

/**
 * `assemble` must not use `this`: `soundPartPicture` takes it out of its subject and calls it as a
 * bare function.
 */
interface Subject {
  from: Vector3Tuple;
  assemble(bench: KitBench): void;
}

/** `bangs` is the unit's trace: the height of each of its pops. */
function controlUnit(finish: Finish, traceColour: number, bangs: readonly number[]): Subject {
  // Paints on a canvas of 256 by 128, whose middle height is 64, so the line from 62 to 66 runs
  // through the centre.
  const paintTrace = (pen: CanvasRenderingContext2D): void => {
    pen.fillStyle = '#08090b';
    pen.fillRect(0, 0, 256, 128);
    pen.fillStyle = cssColor(traceColour);
    pen.fillRect(12, 62, 232, 4);
    // The pops share 216 pixels, from 20 to 236. Five pops get 43.2 each and bars 23.76 wide; the
    // cap of 44 would only bite with one or two pops. An empty list leaves just the line.
    const pitch = 216 / bangs.length;
    const width = Math.min(44, 0.55 * pitch);
    for (const [nth, bang] of bangs.entries()) {
      // Each bar reaches equally far above and below the line: a height of 1 spans 10 to 118, and
      // 0 draws nothing but still keeps its slot, as a pause.
      pen.fillRect(20 + pitch * (nth + 0.5) - width / 2, 64 - 54 * bang, width, 108 * bang);
    }
  };
  return {
    from: [-0.45, 0.4, 1],
    assemble(bench) {
      const trace = new MeshBasicMaterial({ map: paintedTexture(256, 128, 8, paintTrace), toneMapped: false });
      bench.add(bench.roundedBox([1.5, 1, 0.3], 0.06), finish);
      bench.add(bench.roundedBox([1.8, 0.7, 0.05], 0.02), brushed, [0, 0, -0.13]);
      // The screen has the 2:1 shape of its texture, so the trace is not stretched. It lies 0.002
      // before z 0.15, half the body's depth, or the two surfaces would flicker through each
      // other.
      bench.add(new PlaneGeometry(1.16, 0.58), trace, [0, 0.04, 0.152]);
      for (const x of evenly(-0.6, 0.6, 8)) bench.add(bench.roundedBox([0.05, 0.12, 0.26], 0.01), finish, [x, 0.53, 0]);
      for (const x of [-0.35, 0.35]) bench.add(bench.roundedBox([0.5, 0.24, 0.22], 0.03), matteBlack, [x, -0.58, 0]);
      for (const x of [-0.66, 0.66]) {
        for (const y of [-0.41, 0.41]) bench.add(bench.drum(0.04, 0.04, 12).rotateX(Math.PI / 2), bright, [x, y, 0.15]);
      }
    },
  };
}

function colouredUnit(colour: number, bangs: readonly number[]): Subject {
  return controlUnit(colouredMetal(colour), colour, bangs);
}

function filter(assemble: (bench: KitBench, colour: number) => void, colour: number, lean = 0): Subject {
  return {
    from: [0.2, 0.55, 1],
    assemble(bench) {
      assemble(bench, colour);
      // Turns whatever is on the bench, which holds this filter alone. The geometry itself is
      // changed, so one shared by two pieces would turn twice.
      for (const { geo } of bench.pieces) geo.rotateZ(lean);
    },
  };
}

function turbo(recipe: TurboRecipe): Subject {
  return {
    from: [1, 0.35, 0.6],
    assemble(bench) {
      for (const offset of recipe.offsets) {
        // Remembers where this turbo's pieces begin, so that only they are moved. With two
        // offsets, moving the whole bench would shift the first turbo a second time.
        const first = bench.pieces.length;
        addTurbo(bench, recipe);
        for (const { geo } of bench.pieces.slice(first)) geo.translate(0, 0, offset);
      }
    },
  };
}

function silencer(can: Finish, lip: Finish, tips: readonly number[]): Subject {
  // Three's cylinders stand along y; this lays them along z. It changes the shape it is given and
  // returns it.
  const lying = (shape: BufferGeometry) => shape.rotateX(Math.PI / 2);
  return {
    from: [1, 0.45, 0.9],
    assemble(bench) {
      // Stretching x makes the can oval, 0.432 to each side and 0.32 up and down. Its ends lie at
      // z -0.55 and 0.55, where the two rings go.
      bench.add(lying(bench.drum(0.32, 1.1, 48)).scale(1.35, 1, 1), can);
      for (const z of [-0.55, 0.55]) bench.add(lying(bench.ring(0.32, 0.02)).scale(1.35, 1, 1), bright, [0, 0, z]);
      bench.add(lying(bench.drum(0.1, 0.4, 32)), brushed, [0, 0, -0.75]);
      for (const x of tips) {
        // The pipe runs from z 0.545, just inside the can, to 0.995. Both faces are drawn because
        // one looks into its open end, where the dark disc closes it at 0.93.
        bench.add(lying(bench.tube(0.15, 0.45, 32)), kitMaterial(bright, DoubleSide), [x, 0, 0.77]);
        bench.add(lying(bench.disc(0.15)), hole, [x, 0, 0.93]);
        bench.add(lying(bench.ring(0.15, 0.022)), lip, [x, 0, 1]);
      }
    },
  };
}

/**
 * In radians: about 52 degrees clockwise, seen from +z.
 */
const LEAN = -0.9;
const PLAIN_TURBO = { size: 1, turbine: castIron, offsets: [0] };

/** By picture id. */
export const SOUND_SUBJECTS: Readonly<Record<string, Subject>> = {
  'ecu-original': controlUnit(brushed, 0xb8bcc4, [0.2, 0, 0.3, 0, 0.15, 0]),
  'ecu-t333': controlUnit(KIT_BLACK, KIT_ICE, [0.9, 0, 0.9, 0, 0.9]),
  'ecu-leve': colouredUnit(0x2fa8ff, [0.35, 0.2, 0.4, 0, 0.3, 0.2, 0]),
  'ecu-forte': colouredUnit(0xe0222e, [1, 0.75, 0.95, 0.6]),
  'ecu-rajada': colouredUnit(0xff7a1a, [0.9, 0.85, 0.9, 0.75, 0.8, 0.65, 0.7, 0.55, 0.5, 0.4, 0.3, 0.2]),
  'ecu-3step': colouredUnit(0x9b4dff, [0.35, 0.65, 1]),
  'ecu-pipoca': colouredUnit(0xf2c21a, [0.25, 0.6, 0.2, 0.45, 0.7, 0.2, 0.55, 0.3, 0.65, 0.25]),
  'ecu-bazuca': colouredUnit(0x2fd06a, [0, 1, 0.15]),
  'filtro-original': filter(FILTERS.esportivo.assemble, 0x2a2c31),
  'filtro-t333': filter(FILTERS.conico.assemble, KIT_ICE, LEAN),
  'filtro-conico': filter(FILTERS.conico.assemble, FILTER_BASE_COLORS.a, LEAN),
  'filtro-esportivo': filter(FILTERS.esportivo.assemble, FILTER_BASE_COLORS.b),
  'filtro-aberto': filter(FILTERS.aberto.assemble, FILTER_BASE_COLORS.c, LEAN),
  'filtro-corneta': filter(stackRow, FILTER_BASE_COLORS.d),
  'turbo-original': turbo({ ...PLAIN_TURBO, compressor: [0x70747b, 0.6, 0.6], lip: castIron }),
  'turbo-t333': turbo({
    ...PLAIN_TURBO,
    compressor: KIT_BLACK,
    lip: colouredMetal(KIT_ICE),
    wastegate: colouredMetal(KIT_ICE),
  }),
  ...Object.fromEntries(Object.entries(TURBO_RECIPES).map(([id, recipe]) => [`turbo-${id}`, turbo(recipe)])),
  'escape-original': silencer(brushed, bright, [0]),
  'escape-t333': silencer(KIT_BLACK, colouredMetal(KIT_ICE), [-0.18, 0.18]),
};

export function soundPartPicture(studio: PictureStudio, { from, assemble }: Subject): HTMLCanvasElement {
  const bench = new FineBench();
  assemble(bench);
  const part = new Group().add(...bench.pieces.map(({ geo, mat }) => new Mesh(geo, mat)));
  return studio.photograph(part, wholeView(part, from, SOUND_PICTURE_SIZE), SOUND_PICTURE_SIZE);
}
