/** The nine ways in which a person wears their hair, or a hat over it. All but a few tufts are shells around the skull. */
import { type BufferGeometry, type Color, type Object3D, Vector3 } from 'three';
import type { DollLook, HairStyle } from './dollLook';
import type { FigureDraft } from './FigureDraft';
import { shade } from './figureOutline';
import { ellipsoid, softBox, surface } from './figureShapes';
import { SKULL_TOP, type Skull } from './skull';

/**
 * Takes radians: 0 at the front, half a turn at the back.
 */
type ByAngle = (angle: number) => number;

const HALF_TURN = Math.PI;
const SHELL_CENTRE = new Vector3(0, 0.08, 0);
const LIP_CENTRE = new Vector3(0, 0.6, 0);
const DOME_ROWS = 5;

/** 0 at the front, 1 at the back, for angles up to a full turn. */
function backness(angle: number): number {
  // Folds both halves of the head onto each other: a quarter turn and three quarters both give
  // 0.5. Angles outside 0 to a full turn don't fit this.
  return 1 - Math.abs(angle - HALF_TURN) / HALF_TURN;
}

/** A line around the head that is alike on both sides, from its heights by degrees from the front. */
function byAngle(...rows: (readonly [degrees: number, value: number])[]): ByAngle {
  // The rows must rise by degrees, as the search takes the first one at or past the angle. Between
  // two rows it goes in a straight line, and beyond the ends the last value holds. `HAIRLINE` at
  // 57.5° lies halfway between 0.172 and 0.152, so 0.162.
  return (angle) => {
    const degrees = 180 * backness(angle);
    const next = rows.findIndex(([at]) => at >= degrees);
    if (next < 0) return rows[rows.length - 1][1];
    if (next === 0) return rows[0][1];
    const [[from, a], [to, b]] = [rows[next - 1], rows[next]];
    return a + ((b - a) * (degrees - from)) / (to - from);
  };
}

interface Shell {
  /** Its lower line. */
  readonly edge: ByAngle;
  /** How far it stands off, by the share of its height. */
  readonly off: (angle: number, share: number) => number;
  /** Without an upper line it closes over the head. */
  readonly top?: ByAngle;
  readonly rows?: number;
  readonly sides?: number;
  /** Open from the front to this many degrees. */
  readonly openTo?: number;
}

/**
 * The least distance from the skull for the rims that turn in, which keeps them from sinking into
 * the head.
 */
const LIP = 0.0028;

/** The rim that turns in toward the head, and the shell itself. */
function hairShell(skull: Skull, shell: Shell): BufferGeometry[] {
  // Builds rows of points from the bottom up: a lip below the edge, the wall, and then either a
  // rim turned in at the upper line or a dome over the head. Each row has the same number of
  // points, which the surfaces between them rely on.
  const { edge, off, top, rows = 8, sides = 16, openTo = 0 } = shell;
  // One point more than there are sides: the last angle is a full turn and falls on the first,
  // which closes the ring.
  const angles = Array.from({ length: sides + 1 }, (_, side) => (2 * Math.PI * side) / sides);
  // The height where the wall hands over to the dome: at least 0.195, and 0.006 above the edge
  // where the edge is higher than that allows. The beanie's edge at the front is 0.202, so its
  // wall goes to 0.208.
  const topOf: ByAngle = top ?? ((angle) => Math.max(0.195, edge(angle) + 0.006));
  const around = (pointAt: (angle: number) => Vector3): Vector3[] => angles.map(pointAt);
  // The lip lies 0.0025 below the edge at 45 % of the stand-off there. For short hair that is
  // 0.0036. Where it would fall below `LIP`, as with 0.45 × 0.006 = 0.0027, `LIP` takes over.
  const lip = around((angle) => skull.point(angle, edge(angle) - 0.0025, Math.max(LIP, 0.45 * off(angle, 0))));
  const wall = Array.from({ length: rows + 1 }, (_, row) =>
    around((angle) => {
      const share = row / rows;
      const y = edge(angle) + (topOf(angle) - edge(angle)) * share;
      // A shell that closes over the head uses only the first 0.8 of the stand-off curve on its
      // wall. `domePoint` goes on from 0.8 to 1, so the two meet without a step.
      return skull.point(angle, y, off(angle, top ? share : 0.8 * share));
    }),
  );
  if (top) wall.push(around((angle) => skull.point(angle, top(angle) + 0.004, LIP)));
  else
    for (let row = 1; row <= DOME_ROWS; row++) wall.push(around((angle) => domePoint(skull, shell, topOf, angle, row)));
  // Judges each column by its middle, alike on both sides. With 16 sides and `openTo` 112, the
  // column around 101.25° is dropped and the one around 123.75° stays, so the opening really ends
  // at 112.5°. The default of 0 keeps all.
  const keeps = (_row: number, column: number): boolean =>
    180 * backness((angles[column] + angles[column + 1]) / 2) >= openTo;
  return [
    surface([lip, wall[0]], LIP_CENTRE, { closed: true, keeps }),
    surface(wall, SHELL_CENTRE, { closed: true, keeps }),
  ];
}

/**
 * Follows a quarter of an ellipse from the end of the wall to above the skull: height goes with
 * the sine, width with the cosine. Row 1 stands at 18° and keeps 95 % of the width; row 5 has
 * shrunk to the middle axis. Row 0 would repeat the last row of the wall, so the caller starts at
 * 1.
 */
function domePoint(skull: Skull, { off }: Shell, topOf: ByAngle, angle: number, row: number): Vector3 {
  const share = row / DOME_ROWS;
  const rise = (share * Math.PI) / 2;
  const from = topOf(angle);
  const away = off(angle, 0.8 + 0.2 * share);
  const { rx, rz, cz } = skull.ringAt(from);
  const y = from + (SKULL_TOP + away + 0.002 - from) * Math.sin(rise);
  const shrink = Math.cos(rise);
  return new Vector3((rx + away) * shrink * Math.sin(angle), y, cz - (rz + away) * shrink * Math.cos(angle));
}

/**
 * The brim reaches 68° to either side. `columns` has to be even, because `capBrim` reads the
 * middle edge at half of it.
 */
const BRIM = { columns: 12, toRad: (68 * Math.PI) / 180, half: 0.0035 } as const;

function capBrim(skull: Skull, y: number, off: number, depth: number): BufferGeometry {
  const angles = Array.from({ length: BRIM.columns + 1 }, (_, at) => BRIM.toRad * ((2 * at) / BRIM.columns - 1));
  const edges = angles.map((angle) => {
    // 1 in the middle and about 0.18 at the ends, where 1.25 × 68° = 85°. The `Math.max` matters
    // if the brim gets wider than 72° a side: a negative base with this exponent would give NaN.
    const reach = Math.max(0, Math.cos(1.25 * angle)) ** 0.7;
    const inner = skull.point(angle, y, off);
    // The 0.004 leaves some width at the ends. With the cap's depth of 0.072, the brim is 0.076
    // wide in the middle and about 0.017 at the ends.
    const out = depth * reach + 0.004;
    const outer = inner.clone().add(new Vector3(Math.sin(angle) * out, 0.006 * reach, -Math.cos(angle) * out));
    return { inner, outer };
  });
  const raised = (point: Vector3, by: number): Vector3 => point.clone().setY(point.y + by);
  // The rows go around the cross-section: out along the upper face, down the outer edge and back
  // in below. Their order must stay, or the faces would cross.
  const loop = [
    edges.map(({ inner }) => raised(inner, BRIM.half)),
    edges.map(({ outer }) => raised(outer, BRIM.half)),
    edges.map(({ outer }) => raised(outer, -BRIM.half)),
    edges.map(({ inner }) => raised(inner, -BRIM.half)),
  ];
  const middle = new Vector3(0, y, edges[BRIM.columns / 2].inner.z - depth / 2);
  return surface(loop, middle, { flat: true });
}

/**
 * The line stays at about 0.14 around 90° to clear the ears, whose tops are near 0.127, and then
 * drops to the nape.
 */
const HAIRLINE = byAngle(
  [0, 0.178],
  [50, 0.172],
  [65, 0.152],
  [78, 0.142],
  [106, 0.14],
  [122, 0.095],
  [145, 0.045],
  [180, 0.03],
);
const AFRO_LINE = byAngle(
  [0, 0.176],
  [50, 0.17],
  [65, 0.15],
  [78, 0.136],
  [112, 0.134],
  [128, 0.1],
  [148, 0.05],
  [180, 0.035],
);
const BEANIE_LINE = byAngle([0, 0.176], [55, 0.17], [75, 0.152], [80, 0.142], [112, 0.14], [130, 0.095], [180, 0.075]);
const CAP_LINE = byAngle([0, 0.172], [60, 0.166], [80, 0.138], [104, 0.135], [130, 0.108], [180, 0.1]);
/**
 * Only the part from about 112° back shows up, for the beanie leaves its hair open in front. The
 * same goes for the front values of `UNDER_CAP`.
 */
const UNDER_BEANIE = byAngle([0, 0.08], [110, 0.08], [130, 0.05], [180, 0.035]);
const UNDER_CAP = byAngle([0, 0.1], [108, 0.1], [120, 0.08], [145, 0.045], [180, 0.035]);

const THICK = { short: 0.008, long: 0.011 } as const;

/**
 * Each cut lays its own pieces on the head through the draft and returns nothing.
 */
type Cut = (draft: FigureDraft, look: DollLook, skull: Skull, head: Object3D) => void;

function wearShell(draft: FigureDraft, skull: Skull, head: Object3D, colour: Color | number, shell: Shell): void {
  for (const piece of hairShell(skull, shell)) draft.wear(piece, colour, head);
}

/**
 * Also the base of quiff, ponytail and bun, which add their pieces on top. A change here shows in
 * all four.
 */
const short: Cut = (draft, { hairColor }, skull, head) =>
  wearShell(draft, skull, head, hairColor, { edge: HAIRLINE, off: () => THICK.short });

const quiff: Cut = (draft, look, skull, head) => {
  short(draft, look, skull, head);
  draft.wear(softBox(0.1, 0.05, 0.1), look.hairColor, head, [0, 0.236, -0.05], [-0.35, 0, 0]);
  draft.wear(softBox(0.09, 0.03, 0.04), shade(look.hairColor, 1.15), head, [0, 0.262, -0.075], [-0.3, 0, 0]);
};

const ponytail: Cut = (draft, look, skull, head) => {
  short(draft, look, skull, head);
  // Found from the back of the skull at the height of the tail, with the thickness of the hair
  // added, so the tail starts at the surface of the hair whatever the skull's shape.
  const tail = draft.spot(head, [0, 0.16, skull.point(HALF_TURN, 0.16, THICK.short).z + 0.006]);
  draft.wear(softBox(0.03, 0.026, 0.028), look.accentColor, tail);
  draft.wear(softBox(0.05, 0.17, 0.05), look.hairColor, tail, [0, -0.095, 0.03], [-0.3, 0, 0]);
};

const bun: Cut = (draft, look, skull, head) => {
  short(draft, look, skull, head);
  const z = skull.point(HALF_TURN, 0.205, THICK.short).z + 0.006;
  draft.wear(ellipsoid(0.04, 0.036, 0.04, 8, 5), look.hairColor, head, [0, 0.227, z]);
};

const afro: Cut = (draft, { hairColor }, skull, head) =>
  wearShell(draft, skull, head, hairColor, {
    edge: AFRO_LINE,
    // Thin at the edge and full from two thirds of the share on, with more volume at the back. The
    // edge stands off 0.006 all round; at share 1 it comes to 0.034 in front and 0.07 behind.
    off: (angle, share) => 0.006 + Math.min(1, 1.5 * share) ** 1.5 * (0.018 + 0.036 * backness(angle)) + 0.01 * share,
    rows: 12,
    sides: 32,
  });

/**
 * Three shells: the dome, a darker band and the hair that shows below. The dome starts 0.026 above
 * the line and the band ends at 0.03, so they overlap by 0.004. The band stands off 0.019 against
 * the dome's 0.013 and hides its lower edge.
 */
const beanie: Cut = (draft, { accentColor, hairColor }, skull, head) => {
  const above =
    (by: number): ByAngle =>
    (angle) =>
      BEANIE_LINE(angle) + by;
  wearShell(draft, skull, head, accentColor, { edge: above(0.026), off: (_, share) => 0.013 + 0.006 * share });
  wearShell(draft, skull, head, shade(accentColor, 0.8), {
    edge: BEANIE_LINE,
    top: above(0.03),
    off: () => 0.019,
    rows: 2,
  });
  wearShell(draft, skull, head, hairColor, {
    edge: UNDER_BEANIE,
    top: above(0.004),
    off: () => 0.007,
    rows: 2,
    openTo: 112,
  });
};

/**
 * Built like the beanie, with a band only 0.002 prouder than the dome's edge and overlapping it by
 * as much.
 */
const cap: Cut = (draft, { accentColor, hairColor }, skull, head) => {
  const above =
    (by: number): ByAngle =>
    (angle) =>
      CAP_LINE(angle) + by;
  const off = 0.011;
  wearShell(draft, skull, head, accentColor, { edge: above(0.012), off: (_, share) => off + 0.012 * share });
  wearShell(draft, skull, head, shade(accentColor, 0.7), {
    edge: CAP_LINE,
    top: above(0.014),
    off: () => off + 0.002,
    rows: 2,
  });
  // The brim starts at a stand-off of 0.007, inside the band's 0.013, so no gap opens between
  // them.
  draft.wear(capBrim(skull, CAP_LINE(0) + 0.004, off - 0.004, 0.072), accentColor, head);
  wearShell(draft, skull, head, hairColor, {
    edge: UNDER_CAP,
    top: above(0.004),
    off: () => 0.006,
    rows: 3,
    openTo: 110,
  });
};

/**
 * The panels start at `fromY`, and `rows` says at which shares of the fall they get a row of
 * points. Below `faceY` the outline of the skull is no longer followed, so the hair hangs down
 * instead of hugging jaw and neck.
 */
const FALL = { fromY: 0.16, faceY: 0.1, rows: [0, 0.18, 0.36, 0.54, 0.7, 0.84, 1] } as const;

interface Panel {
  readonly degrees: readonly [from: number, to: number];
  readonly columns: number;
  readonly off: number;
  readonly thick: number;
  /**
   * Where the hair ends at an angle, before the uneven strands are taken off.
   */
  readonly end: ByAngle;
}

/**
 * The upper panel starts at 0.019, exactly the 0.011 + 0.008 at which the lower one's outer sheet
 * begins. It is shorter too: at the back it ends at 0.005, the lower one at −0.045, which gives
 * the hair its layers.
 */
const LONG_PANELS: readonly Panel[] = [
  { degrees: [100, 260], columns: 20, off: 0.011, thick: 0.008, end: (angle) => 0.035 - 0.08 * backness(angle) },
  { degrees: [112, 248], columns: 16, off: 0.019, thick: 0.006, end: (angle) => 0.075 - 0.07 * backness(angle) },
];
/**
 * Every second column hangs lower by this much at the tips.
 */
const STRAND_M = 0.028;

/** A curtain of hair behind the ears, thinner toward its uneven ends. */
function longHairPanel(skull: Skull, { degrees, columns, off, thick, end }: Panel): BufferGeometry {
  const [from, to] = degrees.map((value) => (value * Math.PI) / 180);
  const sheet = (layer: number): Vector3[][] =>
    FALL.rows.map((share) =>
      Array.from({ length: columns + 1 }, (_, column) => {
        const angle = from + ((to - from) * column) / columns;
        // At share 0 every column starts at `fromY`; the extra length of the odd ones grows with
        // the share, so the zigzag shows most at the ends.
        const y = FALL.fromY + (end(angle) - (column % 2) * STRAND_M - FALL.fromY) * share;
        const { rx, rz, cz } = skull.ringAt(Math.max(y, FALL.faceY));
        const tuck = 0.018 * Math.max(0, share - 0.7);
        // The outer sheet keeps 35 % of its thickness at the tips. Below 0.06 the hair swings
        // outward, by 0.0084 at y = −0.045, and from 70 % of the fall the tuck draws it in again,
        // by 0.0054 at the end.
        const away = off + layer * thick * (1 - 0.65 * share) + 0.08 * Math.max(0, 0.06 - y) - tuck;
        return new Vector3((rx + away) * Math.sin(angle), y, cz - (rz + away) * Math.cos(angle));
      }),
    );
  const [outer, inner] = [sheet(1), sheet(0)];
  return surface(wrapped(outer, inner), new Vector3(0, 0.08, 0.06));
}

/** Both sheets as one skin: its rows run down the outer one and up again inside, and its columns close at the sides. */
function wrapped(outer: readonly Vector3[][], inner: readonly Vector3[][]): Vector3[][] {
  // Each outer row gets the inner sheet's end points at its sides, which closes them. A panel of
  // 20 columns thus has rows of 23 points.
  const sealed = outer.map((row, index) => [inner[index][0], ...row, inner[index][row.length - 1]]);
  // The doubled ends bring the inner rows to the same length as the sealed ones. Reversed, they
  // begin at the tips, right where the outer sheet stops.
  const back = inner.map((row) => [row[0], ...row, row[row.length - 1]]).reverse();
  return [...sealed, ...back];
}

/**
 * The shell covers the head, and the panels hang down behind the ears from within its height. Its
 * thickness of 0.011 equals the stand-off of the first panel.
 */
const long: Cut = (draft, { hairColor }, skull, head) => {
  wearShell(draft, skull, head, hairColor, { edge: HAIRLINE, off: () => THICK.long });
  for (const panel of LONG_PANELS) draft.wear(longHairPanel(skull, panel), hairColor, head);
};

/**
 * The record type demands an entry for each `HairStyle`, so a new style won't compile without its
 * cut.
 */
const CUTS: Record<HairStyle, Cut> = {
  curto: short,
  topete: quiff,
  // Lays nothing, so the bare skull shows.
  careca: () => {},
  afro,
  rabo: ponytail,
  gorro: beanie,
  bone: cap,
  longo: long,
  coque: bun,
};

export function addHair(draft: FigureDraft, look: DollLook, skull: Skull, head: Object3D): void {
  CUTS[look.hair](draft, look, skull, head);
}
