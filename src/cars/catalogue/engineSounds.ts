/**
 * The numbers from which each car's engine is synthesised. Records are shared by reference, and their identity
 * carries meaning: the sound engine rebuilds nothing when it is handed the record that it already plays.
 */
import { EXCLUSIVE_CARS } from './exclusiveCars';

/**
 * Together with lope it forms the waveform key, so changing a car's layout also moves it to
 * another waveform.
 */
export type EngineLayout = 'i4' | 'i6' | 'flat6' | 'v8cross' | 'v8flat' | 'v10';

/**
 * Filled from the three numbers of a row's pops column, in this order. The engine kit's ECU part
 * swaps the whole object, never a single number of it.
 */
export interface PopSound {
  readonly volume: number;
  /** Ticks after a hard pop. */
  readonly crackle: number;
  /** Pitch of the low thump, in Hz. */
  readonly thump: number;
}

/**
 * Volume and spool are not limited to 1: perua has 2 and 2.5 in the table, and an induction
 * upgrade raises both further. Rate and pitch pass through an upgrade unchanged.
 */
export interface TurboSound {
  /** Of the blow-off and the flutter. */
  readonly volume: number;
  /** Pulses per second at the start of the flutter. */
  readonly rate: number;
  /** Factor on every turbo frequency. */
  readonly pitch: number;
  /** Level of the whistle. */
  readonly spool: number;
}

/**
 * Treat a record as immutable, because editions and borrowers hold the same object as their donor
 * and derived records are memoised against it. To change a sound, build a new object, and keep
 * that object for later calls: a fresh copy with equal numbers has another identity and counts as
 * a different sound.
 */
export interface EngineSound {
  /** Selects the firing pattern. */
  readonly layout: EngineLayout;
  /** In rpm. */
  readonly idle: number;
  /**
   * Also in rpm, and above idle in every row of the tables, from 4600 for rb_amarok to 9500 for
   * sarthe.
   */
  readonly redline: number;
  /**
   * Not limited to 1: the tables run from 0.7 for fantasma to 1.6 for carga69.
   */
  readonly volume: number;
  /** How far the low-pass opens with the revs. This and the next four run from 0 to 1. */
  readonly bright: number;
  /** Saturation. */
  readonly drive: number;
  /** Irregularity of the firings. */
  readonly lope: number;
  /** Depth of the cam's chop at idle. */
  readonly cam: number;
  /** Level of the noise band that follows the revs. */
  readonly rasp: number;
  /**
   * Always present, with or without a turbo.
   */
  readonly pops: PopSound;
  /**
   * Null means no turbo. A turbo upgrade then starts from a fitted default instead of the car's
   * own numbers, and the other induction types set it back to null.
   */
  readonly turbo: TurboSound | null;
  /** Level of the induction noise. */
  readonly intake?: number;
  /** Level of a supercharger's whine. */
  readonly whine?: number;
  /** Body resonance in Hz, dB and Q, which the sound engine adds by layout. */
  readonly eq?: { readonly f: number; readonly g: number; readonly q: number };
}

/**
 * Its rate, pitch and spool stand in for the numbers that a turbo row leaves out, so changing them
 * retunes wolf7, rb_a3, rb_c180 and rb_tiguan, whose rows give only a volume. The volume here is
 * no such default, since each turbo row must state its own.
 */
export const BASE_TURBO: TurboSound = { volume: 0.9, rate: 30, pitch: 1.1, spool: 0.8 };

/**
 * The order is the contract: eight plain numbers follow the layout, so two swapped columns still
 * pass the type checker and only sound wrong. The labels are for the reader. A column inserted
 * before turbo would also shift the index 10 by which turboOf finds its type.
 */
type Row = readonly [
  layout: EngineLayout,
  idle: number,
  redline: number,
  volume: number,
  bright: number,
  drive: number,
  lope: number,
  cam: number,
  rasp: number,
  pops: readonly [volume: number, crackle: number, thump: number],
  turbo?: readonly [volume: number, rate?: number, pitch?: number, spool?: number],
];

/**
 * Only trailing numbers can be left out, because the defaults go by position. The row [0.95]
 * becomes volume 0.95, rate 30, pitch 1.1 and spool 0.8; to set the spool alone, a row must spell
 * out rate and pitch as well.
 */
function turboOf([volume, rate = BASE_TURBO.rate, pitch = BASE_TURBO.pitch, spool = BASE_TURBO.spool]: NonNullable<
  Row[10]
>): TurboSound {
  return { volume, rate, pitch, spool };
}

/**
 * Names the columns of a row. Each call makes a new object, so two calls with one row give two
 * identities. Cars that are to share an engine must therefore be given the same result, as
 * assembleProfiles does, and not a second conversion of the same numbers.
 */
function profileOf([
  layout,
  idle,
  redline,
  volume,
  bright,
  drive,
  lope,
  cam,
  rasp,
  popRow,
  turboRow,
]: Row): EngineSound {
  const pops = { volume: popRow[0], crackle: popRow[1], thump: popRow[2] };
  // A missing column becomes null, not undefined, so that every record states outright whether it
  // has a turbo.
  const turbo = turboRow ? turboOf(turboRow) : null;
  // Intake, whine and eq have no column and stay absent here. The V8 kit adds its own intake, and
  // the induction upgrades add intake or whine on copies.
  return { layout, idle, redline, volume, bright, drive, lope, cam, rasp, pops, turbo };
}

/**
 * Stands outside ENGINE_SOUNDS, so no model id leads to it. Its layout and lope match those of
 * toross and fenix, and it therefore shares their waveform although it is a record of its own.
 */
export const POLICE_ENGINE_SOUND = profileOf(['v8cross', 650, 6200, 1.6, 0.45, 0.5, 0.45, 0.2, 0.5, [1, 2, 70]]);

/** The player's engine during a ghost or lenda duel. */
export const DUEL_ENGINE_SOUND = profileOf(['v8cross', 600, 6800, 1.55, 0.4, 0.92, 0.5, 0.35, 0.7, [1.6, 3, 55]]);

/**
 * Used both whole and in pieces: engineKitSound returns this very object for a complete kit, and
 * otherwise copies single fields from it. The intake is added after the spread because a row has
 * no column for it. Since the filter part of the kit takes its value from here, removing it would
 * leave that part with no induction noise to bring.
 */
export const V8_KIT_SOUND: EngineSound = {
  ...profileOf(['v8cross', 865, 5600, 1.4, 0.35, 0.85, 0.45, 0.3, 0.45, [1.7, 1, 40], [0.75, 16, 0.65, 0.9]]),
  intake: 0.55,
};

// biome-ignore format: a table
const HAND_MADE_ENGINE_SOUNDS: Record<string, Row> = {
  //            layout     idle  redline volume bright drive lope  cam   rasp  pops            turbo
  falke12:     ['i4',      850,  7000,   1.12,  0.72,  0.5,  0.18, 0.2,  0.55, [1.35, 4, 110], [1.35, 25, 0.95, 1.4]],
  falke8:      ['i6',      750,  7200,   1,     0.62,  0.25, 0.06, 0,    0.4,  [1, 4, 95],     [0.75, 30, 1.1, 0.8]],
  falke2:      ['i6',      800,  7600,   1.08,  0.66,  0.35, 0.08, 0.02, 0.5,  [1.2, 5, 90],   [0.95, 30, 1.1, 0.8]],
  falke9:      ['v8cross', 900,  8400,   1.08,  0.8,   0.3,  0.28, 0.05, 0.5,  [1.1, 5, 80]],
  aero:        ['flat6',   950,  9000,   1.05,  0.9,   0.35, 0.14, 0.08, 0.6,  [1.05, 5, 100]],
  aeroturbo:   ['flat6',   800,  7200,   0.95,  0.6,   0.2,  0.12, 0,    0.35, [0.85, 3, 100], [0.7, 30, 1.1, 1]],
  fulmine:     ['v8flat',  950,  8000,   1.05,  0.85,  0.25, 0.05, 0,    0.45, [1, 6, 90],     [0.6, 34, 1.1, 0.8]],
  astro:       ['i4',      850,  6500,   1.12,  0.52,  0.45, 0.18, 0.2,  0.55, [1.25, 3, 105]],
  duna:        ['i4',      850,  7100,   0.95,  0.6,   0.3,  0.1,  0.05, 0.45, [0.95, 2, 120]],
  quadrado:    ['i4',      950,  7500,   1.3,   0.7,   0.75, 0.3,  0.55, 0.75, [1.7, 6, 100],  [1.8, 19, 0.78, 2.2]],
  tubarao:     ['i4',      1000, 6800,   1.32,  0.62,  0.8,  0.4,  0.6,  0.7,  [1.75, 5, 105], [1.85, 18, 0.75, 2.3]],
  gemass:      ['i6',      750,  6200,   1.45,  0.48,  0.7,  0.35, 0.7,  0.65, [1.95, 5, 70],  [1.95, 16, 0.66, 2.4]],
  perua:       ['i6',      700,  6000,   1.5,   0.45,  0.78, 0.42, 0.8,  0.7,  [2, 6, 65],     [2, 15, 0.62, 2.5]],
  falke:       ['i6',      800,  7800,   1.05,  0.7,   0.35, 0.1,  0.1,  0.5,  [1.15, 4, 95]],
  kaze:        ['i6',      800,  7200,   1.2,   0.66,  0.5,  0.14, 0.2,  0.6,  [1.45, 5, 90],  [1.6, 20, 0.82, 1.9]],
  ryu:         ['i6',      850,  8000,   1.15,  0.72,  0.45, 0.12, 0.15, 0.6,  [1.35, 5, 95],  [1.4, 24, 0.9, 1.6]],
  stallion:    ['v8cross', 700,  7000,   1.35,  0.5,   0.55, 0.55, 0.45, 0.55, [1.5, 4, 60]],
  vento:       ['v10',     1000, 8500,   1.1,   0.9,   0.3,  0.08, 0,    0.55, [1.2, 6, 85]],
};

// biome-ignore format: a table
const PACK_ENGINE_SOUNDS: Record<string, Row> = {
  //            layout     idle  redline volume bright drive lope  cam   rasp  pops            turbo
  kitsune7:    ['i4',      1000, 8500,   1.05,  0.95,  0.4,  0.02, 0,    0.8,  [1.2, 6, 120],  [1.1, 32, 1.2, 1.1]],
  shiro15:     ['i4',      850,  7800,   1.1,   0.74,  0.45, 0.08, 0.1,  0.62, [1.35, 6, 108], [1.3, 25, 1, 1.3]],
  senko:       ['v10',     900,  8000,   1.05,  0.88,  0.28, 0.08, 0,    0.55, [1, 5, 95]],
  hachi:       ['i4',      900,  7600,   1.02,  0.86,  0.38, 0.1,  0.12, 0.72, [1, 4, 120]],
  raijin:      ['i4',      850,  7000,   1.18,  0.64,  0.55, 0.18, 0.15, 0.62, [1.6, 8, 100],  [1.4, 22, 0.92, 1.4]],
  hoshi:       ['flat6',   800,  7200,   1.22,  0.52,  0.55, 0.45, 0.18, 0.55, [1.5, 7, 86],   [1.35, 24, 0.95, 1.3]],
  zeta35:      ['i6',      750,  7200,   1.1,   0.66,  0.4,  0.14, 0.04, 0.66, [1.05, 4, 92]],
  tsubasa:     ['i4',      950,  8900,   1.02,  0.92,  0.34, 0.04, 0.06, 0.74, [0.95, 4, 118]],
  ryu35:       ['i6',      800,  7100,   1.14,  0.62,  0.36, 0.1,  0,    0.48, [1.25, 5, 86],  [1.05, 28, 1.05, 1.25]],
  seika:       ['i4',      850,  7000,   1.12,  0.62,  0.5,  0.16, 0.12, 0.58, [1.45, 7, 104], [1.25, 23, 0.9, 1.2]],
  vierrs:      ['v8cross', 700,  6800,   1.28,  0.52,  0.45, 0.28, 0.06, 0.5,  [1.45, 8, 72],  [0.8, 30, 1, 0.8]],
  vierr8:      ['v10',     900,  8700,   1.12,  0.9,   0.3,  0.05, 0,    0.58, [1.25, 7, 84]],
  sterngt:     ['v8cross', 700,  7000,   1.36,  0.56,  0.52, 0.32, 0.1,  0.62, [1.6, 8, 68],   [0.75, 29, 1, 0.7]],
  stern63:     ['v8cross', 700,  7200,   1.42,  0.58,  0.56, 0.38, 0.2,  0.66, [1.5, 6, 66]],
  wolf7:       ['i4',      800,  6800,   1,     0.6,   0.36, 0.06, 0,    0.46, [1.2, 5, 112],  [0.95]],
  wolf2:       ['i4',      850,  7200,   1.06,  0.72,  0.46, 0.14, 0.2,  0.68, [1.05, 4, 116]],
  aerocay:     ['flat6',   900,  8000,   1.05,  0.86,  0.3,  0.1,  0.04, 0.6,  [1.05, 5, 102]],
  falke4:      ['i6',      750,  7200,   1.12,  0.68,  0.4,  0.08, 0,    0.64, [1.35, 7, 90],  [0.9, 30, 1.1, 0.9]],
  falkee3:     ['i4',      900,  8200,   1.1,   0.86,  0.46, 0.14, 0.28, 0.76, [1.15, 5, 114]],
  aero930:     ['flat6',   850,  6800,   1.16,  0.6,   0.48, 0.2,  0.16, 0.56, [1.5, 5, 94],   [1.3, 22, 0.9, 1.35]],
  besouro:     ['flat6',   850,  5200,   1.2,   0.45,  0.6,  0.45, 0.2,  0.6,  [1.2, 4, 110]],
  brasa:       ['flat6',   850,  5300,   1.16,  0.48,  0.56, 0.4,  0.16, 0.62, [1.1, 4, 112]],
  mavero:      ['v8cross', 650,  5800,   1.48,  0.44,  0.58, 0.5,  0.36, 0.52, [1.45, 5, 68]],
  onca:        ['flat6',   900,  5800,   1.2,   0.54,  0.58, 0.4,  0.24, 0.68, [1.3, 5, 106]],
  moncao:      ['i4',      850,  6200,   1.02,  0.5,   0.4,  0.18, 0.1,  0.48, [1, 4, 110]],
  escorpiao:   ['i4',      850,  6400,   1.04,  0.58,  0.44, 0.2,  0.14, 0.56, [1.05, 4, 114]],
  unico:       ['i4',      900,  6000,   1.08,  0.68,  0.56, 0.24, 0.22, 0.7,  [1.4, 6, 120],  [1.35, 26, 1.15, 1.3]],
  santo:       ['i4',      800,  6200,   1.04,  0.48,  0.42, 0.2,  0.12, 0.46, [0.95, 4, 104]],
  cadete:      ['i4',      850,  6800,   1.08,  0.62,  0.46, 0.18, 0.18, 0.58, [1.15, 5, 108]],
  alfacd:      ['i6',      700,  5800,   1.24,  0.44,  0.48, 0.22, 0.24, 0.48, [1.2, 4, 74]],
  toross:      ['v8cross', 700,  6500,   1.44,  0.52,  0.54, 0.45, 0.28, 0.56, [1.5, 6, 67]],
  desafio:     ['v8cross', 650,  6200,   1.52,  0.46,  0.58, 0.5,  0.3,  0.54, [1.55, 6, 65]],
  carga69:     ['v8cross', 600,  5800,   1.6,   0.4,   0.6,  0.55, 0.4,  0.58, [1.6, 7, 65]],
  corsario:    ['v8flat',  800,  8600,   1.15,  0.8,   0.35, 0.08, 0,    0.65, [1.2, 6, 85]],
  galgo:       ['i6',      850,  7000,   1.18,  0.54,  0.46, 0.2,  0.14, 0.5,  [1.3, 5, 80],   [1.35, 22, 0.9, 1.4]],
  impalo:      ['v8cross', 600,  5500,   1.4,   0.38,  0.46, 0.42, 0.22, 0.45, [1.15, 4, 66]],
  chevaux:     ['v8cross', 620,  6000,   1.54,  0.43,  0.58, 0.55, 0.38, 0.55, [1.55, 6, 66]],
  fenix:       ['v8cross', 650,  5800,   1.46,  0.42,  0.54, 0.45, 0.3,  0.5,  [1.4, 5, 69]],
  stallion67:  ['v8cross', 650,  6200,   1.5,   0.5,   0.58, 0.5,  0.34, 0.62, [1.5, 6, 70]],
  barra70:     ['v8cross', 620,  6000,   1.55,  0.44,  0.6,  0.5,  0.38, 0.55, [1.6, 7, 66]],
};

// biome-ignore format: a table
const HYPER_ENGINE_SOUNDS: Record<string, Row> = {
  //            layout     idle  redline volume bright drive lope  cam   rasp  pops            turbo
  hiperion:    ['v8flat',  900,  7000,   1.3,   0.55,  0.35, 0.05, 0,    0.5,  [1.2, 3, 70],   [1.2, 34, 0.85, 2.2]],
  sarthe:      ['v8flat',  1200, 9500,   1.25,  0.95,  0.45, 0.04, 0.05, 0.8,  [1.5, 7, 90]],
  furia:       ['v10',     1000, 9000,   1.3,   1,     0.35, 0.03, 0,    0.65, [1.5, 8, 80]],
  quaranta:    ['v8flat',  950,  7750,   1.35,  0.7,   0.65, 0.15, 0.3,  0.75, [1.8, 6, 85],   [1.8, 21, 0.8, 2.1]],
  fantasma:    ['v10',     1100, 9000,   0.7,   0.85,  0.1,  0,    0,    0.2,  [0.4, 2, 120],  [0.6, 40, 1.4, 1.6]],
};

// biome-ignore format: a table
const RAINBOW_ENGINE_SOUNDS: Record<string, Row> = {
  //            layout     idle  redline volume bright drive lope  cam   rasp  pops            turbo
  rb_a3:       ['i4',      800,  6800,   0.96,  0.58,  0.3,  0.06, 0,    0.4,  [1, 4, 112],    [0.8]],
  rb_c180:     ['i4',      750,  6300,   0.92,  0.5,   0.22, 0.04, 0,    0.32, [0.7, 2, 114],  [0.7]],
  rb_jetta:    ['i4',      800,  6800,   1,     0.6,   0.36, 0.06, 0,    0.45, [1.15, 5, 110], [0.95, 28, 1.05, 0.9]],
  rb_golfr:    ['i4',      850,  6800,   1.06,  0.64,  0.42, 0.1,  0.02, 0.5,  [1.35, 7, 106], [1.05, 28, 1.05, 1]],
  rb_tiguan:   ['i4',      750,  6300,   0.94,  0.5,   0.26, 0.06, 0,    0.35, [0.8, 3, 108],  [0.75]],
  rb_civic:    ['i4',      850,  6700,   0.98,  0.68,  0.32, 0.04, 0,    0.52, [0.9, 3, 115],  [0.85, 32, 1.15, 0.8]],
  rb_fk8:      ['i4',      900,  7000,   1.06,  0.74,  0.42, 0.12, 0.04, 0.58, [1.2, 5, 112],  [1.15, 28, 1.1, 1.15]],
  rb_evox:     ['i4',      850,  7000,   1.12,  0.62,  0.5,  0.14, 0.1,  0.56, [1.45, 7, 102], [1.25, 24, 0.95, 1.35]],
  rb_a45:      ['i4',      900,  6800,   1.14,  0.68,  0.5,  0.1,  0.04, 0.6,  [1.55, 8, 104], [1.1, 27, 1.05, 1.1]],
  rb_evoque:   ['i4',      750,  6300,   0.92,  0.48,  0.24, 0.03, 0,    0.34, [0.75, 2, 106], [0.7, 30, 1.1, 0.6]],
  rb_corolla:  ['i4',      900,  7200,   1.08,  0.66,  0.48, 0.3,  0.1,  0.58, [1.3, 6, 110],  [1.2, 26, 1.1, 1.2]],
  rb_gr86:     ['flat6',   850,  7500,   1.02,  0.7,   0.38, 0.2,  0.04, 0.55, [1, 4, 108]],
  rb_wrx:      ['flat6',   800,  7000,   1.15,  0.5,   0.52, 0.45, 0.12, 0.5,  [1.35, 6, 88],  [1.25, 25, 0.95, 1.2]],
  rb_e46:      ['i6',      850,  8000,   1.08,  0.76,  0.38, 0.08, 0.06, 0.6,  [1.1, 4, 98]],
  rb_m5:       ['v8cross', 700,  7200,   1.2,   0.58,  0.4,  0.24, 0.02, 0.48, [1.35, 7, 76],  [0.8, 30, 1.05, 0.8]],
  rb_panamera: ['v8cross', 700,  6800,   1.16,  0.52,  0.36, 0.2,  0,    0.42, [1.2, 5, 74],   [0.75, 31, 1.05, 0.8]],
  rb_hellcat:  ['v8cross', 650,  6400,   1.45,  0.48,  0.55, 0.45, 0.2,  0.56, [1.5, 6, 68]],
  rb_urus:     ['v8cross', 750,  6800,   1.28,  0.6,   0.46, 0.28, 0.04, 0.56, [1.5, 8, 72],   [0.85, 29, 1, 0.9]],
  rb_g63:      ['v8cross', 650,  6500,   1.3,   0.5,   0.5,  0.32, 0.08, 0.6,  [1.55, 8, 70],  [0.75, 29, 1, 0.7]],
  rb_amarok:   ['i6',      700,  4600,   1.12,  0.34,  0.55, 0.14, 0.05, 0.35, [0.7, 2, 72],   [1.2, 18, 0.72, 1.6]],
};

/** Cars with a shape of their own that borrow another car's engine. */
const BORROWED_ENGINES = {
  s2_kaminari: 'vento',
  s2_albion: 'fulmine',
  s2_cascavel: 'desafio',
  carriola: 'quadrado',
} as const;

/**
 * Builds the table in an order that matters: a car that reuses an engine is looked up in what has
 * been filled in so far, so its donor must already be there. The 83 rows become 83 records; 11
 * editions and 4 borrowers then point at existing ones, which gives 98 ids.
 */
function assembleProfiles(): Record<string, EngineSound> {
  // Without a prototype, a stranger's model id finds a car or nothing.
  const profiles: Record<string, EngineSound> = Object.create(null);
  // Writes into the shared table, so an id that occurs in two tables would silently keep the later
  // row. A car that had already taken the earlier record would go on holding it, and the two would
  // no longer match.
  const addRows = (rows: Record<string, Row>) => {
    for (const [model, row] of Object.entries(rows)) profiles[model] = profileOf(row);
  };
  addRows(HAND_MADE_ENGINE_SOUNDS);
  addRows(PACK_ENGINE_SOUNDS);
  // Copies the reference, not the numbers: aero_ouro and rk_s1_chall both hold aero's record, and
  // so get the same upgraded records too. Must run after the base cars' rows, or the edition's id
  // would be stored with undefined. Hypercars have no base and are skipped; their own rows follow.
  for (const { id, base } of EXCLUSIVE_CARS) if (base) profiles[id] = profiles[base];
  addRows(HYPER_ENGINE_SOUNDS);
  addRows(RAINBOW_ENGINE_SOUNDS);
  // Runs last, when every row is in place, so a donor may come from any table: desafio is a pack
  // car, while the other three donors are hand-made. As with the editions, the borrower gets the
  // donor's own record.
  for (const [model, donor] of Object.entries(BORROWED_ENGINES)) profiles[model] = profiles[donor];
  return profiles;
}

/** By model id. */
export const ENGINE_SOUNDS: Readonly<Record<string, EngineSound>> = assembleProfiles();

/** Profiles with the same key share one synthesised waveform. */
export function waveKey(profile: Pick<EngineSound, 'layout' | 'lope'>): string {
  // Only layout and lope count, so records that differ in everything else can meet here: falke12
  // and astro both give "i4|0.18". An induction upgrade leaves both fields alone and keeps the
  // key, whereas the V8 part of the engine kit changes it to "v8cross|0.45". If the synthesised
  // waveform ever depends on another field, that field must join the key, or cars would play each
  // other's waveform.
  return `${profile.layout}|${profile.lope}`;
}
