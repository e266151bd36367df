/** Cap, beanie and hood, with the hair that shows below them. */
import { type Bone, type BufferGeometry, Vector3 } from 'three';
import { type Outfit, shade } from '../body/figureOutline';
import { surface } from '../figureShapes';
import { backness, byAngle, degreesFromFront, LIP_M, raised, type Shell, wearShell } from './hairShell';
import type { HeadDraft } from './headDraft';
import { SKULL_TOP, type Skull } from './skull';

/**
 * Dresses a head in shells around the skull and answers how high each hat reaches. The lines give
 * heights by degrees from the front, and maskM widens each hat so that it fits over a mask. The
 * cap also gets a brim on a bone of its own. Beanie and cap let hair show below them on an
 * unmasked head, and draw it last because that switches the draft's part from 'hat' to 'hair'.
 */
const BRIM = { columns: 12, toRad: (68 * Math.PI) / 180, half: 0.0035, depth: 0.072 } as const;
/**
 * Degrees must rise from pair to pair, since byAngle takes the first one at or past the angle and
 * blends from the one before. At 65° this gives 0.17 − 0.018 × 10 / 20 = 0.161.
 */
const BEANIE_LINE = byAngle([0, 0.176], [55, 0.17], [75, 0.152], [80, 0.142], [112, 0.14], [130, 0.095], [180, 0.075]);
const CAP_LINE = byAngle([0, 0.172], [60, 0.166], [80, 0.138], [104, 0.135], [130, 0.108], [180, 0.1]);
const HOOD_LINE = byAngle([0, 0.205], [38, 0.2], [58, 0.12], [72, -0.03], [180, -0.04]);
const UNDER_BEANIE = byAngle([0, 0.08], [110, 0.08], [130, 0.05], [180, 0.035]);
const UNDER_CAP = byAngle([0, 0.1], [108, 0.1], [120, 0.08], [145, 0.045], [180, 0.035]);

const hatColour = ({ look }: Outfit): number => look.hatColor ?? look.accentColor;
/**
 * Over a mask this is 0.0028 + 1.3 × 0.009 = 0.0145, which keeps the inner rim outside the mask's
 * shell at 0.0075.
 */
const lipOver = (maskM: number): number => LIP_M + 1.3 * maskM;

/** All of these answer the height of their top. */
export function addBeanie(on: HeadDraft): number {
  const { draft, outfit, masked, maskM } = on;
  const colour = hatColour(outfit);
  const lip = lipOver(maskM);
  draft.part = 'hat';
  // The crown starts 0.026 above the line and the cuff ends at 0.03, so they overlap and no gap
  // shows.
  wearShell(on, colour, { edge: raised(BEANIE_LINE, 0.026), off: (_, share) => 0.013 + maskM + 0.006 * share, lip });
  const cuff = { edge: BEANIE_LINE, top: raised(BEANIE_LINE, 0.03), off: () => 0.019 + maskM, rows: 2, lip };
  wearShell(on, shade(colour, 0.8), cuff);
  if (!masked) {
    addHairBelow(on, { edge: UNDER_BEANIE, top: raised(BEANIE_LINE, 0.004), off: () => 0.007, rows: 2 }, 112);
  }
  // The dome peaks at the skull's top plus its last offset plus 0.002: 0.226 + 0.019 + 0.002 =
  // 0.247. A changed offset has to be carried over here.
  return 0.247 + maskM;
}

export function addCap(on: HeadDraft): { top: number; brim: Bone } {
  const { draft, outfit, skull, head, masked, maskM } = on;
  const colour = hatColour(outfit);
  const lip = lipOver(maskM);
  const off = 0.011 + maskM;
  draft.part = 'hat';
  wearShell(on, colour, { edge: raised(CAP_LINE, 0.012), off: (_, share) => off + 0.012 * share, lip });
  const band = { edge: CAP_LINE, top: raised(CAP_LINE, 0.014), off: () => off + 0.002, rows: 2, lip };
  wearShell(on, shade(colour, 0.7), band);
  const brim = draft.bone('brim', head);
  // The inner edge sits 0.004 closer to the head than the crown's lower edge, which hides the
  // joint.
  draft.wear(capBrim(skull, CAP_LINE(0) + 0.004, off - 0.004), colour, brim);
  if (!masked) addHairBelow(on, { edge: UNDER_CAP, top: raised(CAP_LINE, 0.004), off: () => 0.006, rows: 3 }, 110);
  return { top: SKULL_TOP + off + 0.014, brim };
}

export function addHood(on: HeadDraft): number {
  const { draft, outfit, maskM } = on;
  draft.part = 'hat';
  // Below a height of 0.1 the outline no longer follows the narrowing skull, so the cloth falls
  // straight past the jaw. The extra 0.01 at the back fades out toward the top.
  wearShell(on, shade(outfit.cloth, 0.95), {
    edge: HOOD_LINE,
    off: (angle, share) => 0.026 + maskM + 0.01 * backness(angle) * (1 - share),
    hang: 0.1,
    rows: 10,
    lip: 0.02 + maskM,
  });
  return 0.254 + maskM;
}

function addHairBelow(on: HeadDraft, shell: Shell, fromDegrees: number): void {
  on.draft.part = 'hair';
  wearShell(on, on.outfit.look.hairColor, { ...shell, skip: (angle) => degreesFromFront(angle) < fromDegrees });
}

function capBrim(skull: Skull, y: number, off: number): BufferGeometry {
  const angles = Array.from({ length: BRIM.columns + 1 }, (_, at) => BRIM.toRad * ((2 * at) / BRIM.columns - 1));
  const edges = angles.map((angle) => {
    // The brim narrows toward its ends: reach is 1 in the middle and about 0.18 at 68°. The clamp
    // keeps a negative cosine from the fractional power, which would give NaN.
    const reach = Math.max(0, Math.cos(1.25 * angle)) ** 0.7;
    const inner = skull.point(angle, y, off);
    const out = BRIM.depth * reach + 0.004;
    const outer = inner.clone().add(new Vector3(Math.sin(angle) * out, 0.006 * reach, -Math.cos(angle) * out));
    return { inner, outer };
  });
  const lifted = (point: Vector3, by: number): Vector3 => point.clone().setY(point.y + by);
  const loop = [
    edges.map(({ inner }) => lifted(inner, BRIM.half)),
    edges.map(({ outer }) => lifted(outer, BRIM.half)),
    edges.map(({ outer }) => lifted(outer, -BRIM.half)),
    edges.map(({ inner }) => lifted(inner, -BRIM.half)),
  ];
  // This needs an even number of columns, or there is no edge at the half index.
  const middle = new Vector3(0, y, edges[BRIM.columns / 2].inner.z - BRIM.depth / 2);
  return surface(loop, middle, { flat: true });
}
