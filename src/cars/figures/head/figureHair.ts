/** The ways in which a person wears their hair. All but a few tufts are shells around the skull. */
import { type Bone, type BufferGeometry, Vector3 } from 'three';
import { shade } from '../body/figureOutline';
import type { HairStyle } from '../dollLook';
import type { HairSway } from '../FigureRig';
import { ellipsoid, softBox, surface } from '../figureShapes';
import { type ByAngle, backness, byAngle, HALF_TURN, wearShell } from './hairShell';
import { addBeanie, addCap, addHood } from './hats';
import type { HeadDraft } from './headDraft';
import { SKULL_TOP, type Skull } from './skull';

/**
 * What the head needs to know about the finished hair. `tail` and `brim` are null and `sway` is
 * empty where the style has no such joint.
 */
export interface Hair {
  /** The highest point above the head's joint. */
  readonly top: number;
  /** Not where a hood or a mask hides it all. */
  readonly drawn?: boolean;
  readonly tail: Bone | null;
  readonly sway: readonly HairSway[];
  readonly brim: Bone | null;
}

/**
 * Adds its shapes to the draft as it runs and returns only the height and the joints that can
 * move.
 */
type Cut = (on: HeadDraft) => { top: number; tail?: Bone; sway?: HairSway; brim?: Bone };

/**
 * Degrees from the front and the height at which the hair ends: 0.178 over the forehead, 0.03 at
 * the nape. Long hair uses it too.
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
const THICK = { short: 0.008, long: 0.011 } as const;
/** Hair lies a little above the skull that it covers. */
const LIES_M = 0.004;

/**
 * Also the base of `quiff`, `ponytail` and `bun`, so a change here shows in all of them.
 */
const short: Cut = (on) => {
  wearShell(on, on.outfit.look.hairColor, { edge: HAIRLINE, off: () => THICK.short });
  return { top: SKULL_TOP + THICK.short + LIES_M };
};

const quiff: Cut = (on) => {
  const { draft, outfit, head } = on;
  const { hairColor } = outfit.look;
  short(on);
  draft.part = 'hairpiece';
  draft.wear(softBox(0.1, 0.05, 0.1), hairColor, head, [0, 0.236, -0.05], [-0.35, 0, 0]);
  draft.wear(softBox(0.09, 0.03, 0.04), shade(hairColor, 1.15), head, [0, 0.262, -0.075], [-0.3, 0, 0]);
  // Set by hand for the tilted tufts above; it does not follow if they are moved.
  return { top: 0.275 };
};

const ponytail: Cut = (on) => {
  const { draft, outfit, skull, head } = on;
  const { top } = short(on);
  draft.part = 'hairpiece';
  // The joint sits on the back of the hair shell, and the hair is hung below it, so turning the
  // joint swings the tail from its root.
  const tail = draft.bone('tail', head, [0, 0.16, skull.point(HALF_TURN, 0.16, THICK.short).z + 0.006]);
  draft.wear(softBox(0.03, 0.026, 0.028), outfit.look.accentColor, tail);
  draft.wear(softBox(0.05, 0.17, 0.05), outfit.look.hairColor, tail, [0, -0.095, 0.03], [-0.3, 0, 0]);
  return { top, tail };
};

const bun: Cut = (on) => {
  const { draft, outfit, skull, head } = on;
  short(on);
  draft.part = 'hairpiece';
  const bone = draft.bone('hairC', head, [0, 0.205, skull.point(HALF_TURN, 0.205, THICK.short).z - 0.012]);
  draft.wear(ellipsoid(0.04, 0.036, 0.04, 8, 5), outfit.look.hairColor, bone, [0, 0.022, 0.018]);
  // The top is also set by hand, near 0.205 + 0.022 + 0.036 for the joint, the offset and the
  // ball.
  return { top: 0.262, sway: { bone, k: 0.25, x0: -0.15, x1: 0.05, z: 0.15 } };
};

const afro: Cut = (on) => {
  wearShell(on, on.outfit.look.hairColor, {
    edge: AFRO_LINE,
    // The thickness starts at 0.006 where `share` is 0 and swells until two thirds. At a share of
    // 1 it is 0.006 + 0.018 + 0.01 = 0.034 where `backness` is 0, and 0.07 where it is 1.
    off: (angle, share) => 0.006 + Math.min(1, 1.5 * share) ** 1.5 * (0.018 + 0.036 * backness(angle)) + 0.01 * share,
    rows: 12,
    sides: 32,
  });
  return { top: 0.278 };
};

const FALL = { fromY: 0.16, faceY: 0.1, rows: [0, 0.18, 0.36, 0.54, 0.7, 0.84, 1] } as const;

interface Panel {
  readonly degrees: readonly [from: number, to: number];
  readonly columns: number;
  readonly off: number;
  readonly thick: number;
  readonly end: ByAngle;
}

/**
 * Two curtains around the back at 180 degrees. At the top the first fills 0.011 to 0.019 and the
 * second begins at 0.019, so they lie on each other without mixing. The outer one is narrower and
 * ends higher.
 */
const LONG_PANELS: readonly Panel[] = [
  { degrees: [100, 260], columns: 20, off: 0.011, thick: 0.008, end: (angle) => 0.035 - 0.08 * backness(angle) },
  { degrees: [112, 248], columns: 16, off: 0.019, thick: 0.006, end: (angle) => 0.075 - 0.07 * backness(angle) },
];
const STRAND_M = 0.028;

/** A curtain of hair behind the ears, thinner toward its uneven ends. */
function longHairPanel(skull: Skull, { degrees, columns, off, thick, end }: Panel): BufferGeometry {
  const [from, to] = degrees.map((value) => (value * Math.PI) / 180);
  const sheet = (layer: number): Vector3[][] =>
    FALL.rows.map((share) =>
      Array.from({ length: columns + 1 }, (_, column) => {
        const angle = from + ((to - from) * column) / columns;
        // Every other column ends 0.028 lower, which makes the strands. In the first curtain,
        // where `backness` is 1, the ends alternate between y -0.045 and -0.073.
        const y = FALL.fromY + (end(angle) - (column % 2) * STRAND_M - FALL.fromY) * share;
        // Below `faceY` the ring stays the same, so the hair falls straight and does not follow
        // the skull.
        const { rx, rz, cz } = skull.ringAt(Math.max(y, FALL.faceY));
        const tuck = 0.018 * Math.max(0, share - 0.7);
        // The sheet's thickness shrinks to 35% at the ends. Below y 0.06 the hair spreads outward,
        // as if over the shoulders, and the last 30% is tucked in by up to 0.0054. For the first
        // curtain at y -0.045 that gives 0.011 + 0.0028 + 0.0084 - 0.0054 = 0.0168.
        const away = off + layer * thick * (1 - 0.65 * share) + 0.08 * Math.max(0, 0.06 - y) - tuck;
        return new Vector3((rx + away) * Math.sin(angle), y, cz - (rz + away) * Math.cos(angle));
      }),
    );
  const [outer, inner] = [sheet(1), sheet(0)];
  return surface(wrapped(outer, inner), new Vector3(0, 0.08, 0.06));
}

/** Both sheets as one skin: its rows run down the outer one and up again inside, and its columns close at the sides. */
function wrapped(outer: readonly Vector3[][], inner: readonly Vector3[][]): Vector3[][] {
  // Each outer row gets the inner sheet's first and last points at its ends, which closes the
  // sides. A row of 21 points becomes 23.
  const sealed = outer.map((row, index) => [inner[index][0], ...row, inner[index][row.length - 1]]);
  // The inner rows repeat their end points to be just as long, since `surface` needs equal rows.
  // The flat triangles this makes have no area. Reversing them puts the lowest inner row next to
  // the lowest outer one, which closes the bottom.
  const back = inner.map((row) => [row[0], ...row, row[row.length - 1]]).reverse();
  return [...sealed, ...back];
}

/** The joint of long hair, on which its curtains hang. */
const LONG_Y = 0.2;

const long: Cut = (on) => {
  const { draft, outfit, skull, head } = on;
  const { hairColor } = outfit.look;
  wearShell(on, hairColor, { edge: HAIRLINE, off: () => THICK.long });
  draft.part = 'hairpiece';
  const bone = draft.bone('hairB', head, [0, LONG_Y, 0]);
  // The curtains are built in the head's axes, so the joint's height is taken off again. Without
  // that they would hang 0.2 too high.
  for (const panel of LONG_PANELS) draft.wear(longHairPanel(skull, panel), hairColor, bone, [0, -LONG_Y, 0]);
  return { top: SKULL_TOP + THICK.long + LIES_M, sway: { bone, k: 0.18, x0: -0.06, x1: 0.015, z: 0.045 } };
};

/**
 * A new `HairStyle` must get an entry here before the types agree.
 */
const CUTS: Record<HairStyle, Cut> = {
  curto: short,
  topete: quiff,
  careca: () => ({ top: SKULL_TOP }),
  afro,
  rabo: ponytail,
  gorro: (on) => ({ top: addBeanie(on) }),
  bone: addCap,
  longo: long,
  coque: bun,
};

/** A hood hides it all, and a mask all but hats. */
export function addHair(on: HeadDraft): Hair {
  const { hair, top: clothes } = on.outfit.look;
  on.draft.part = 'hair';
  if (clothes === 'capuz') return { top: addHood(on), tail: null, sway: [], brim: null };
  // Only the cap and the beanie go on over a mask. Otherwise the bare skull's top is reported, so
  // a hidden afro adds no height.
  if (on.masked && hair !== 'bone' && hair !== 'gorro') return { top: SKULL_TOP, tail: null, sway: [], brim: null };
  const { top, tail = null, sway, brim = null } = CUTS[hair](on);
  // A cut gives one sway at most; it is wrapped in a list so that users can loop without a check
  // for null.
  return { top, drawn: true, tail, sway: sway ? [sway] : [], brim };
}
