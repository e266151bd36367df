/** The torso in its clothes: seven kinds with their details, four special tops, and the chain around the neck. */
import { type Bone, CatmullRomCurve3, TubeGeometry, Vector3 } from 'three';
import type { Clothing } from '../dollLook';
import type { FigureDraft } from '../FigureDraft';
import { ellipsoid, lathe, ring, softBox } from '../figureShapes';
import { chestZ, GOLD, type Outfit, SIDES, shade, torsoBetween, torsoRing, WHITE } from './figureOutline';

/** What hangs from the clothes, and swings. */
export interface Loose {
  /**
   * Stays null unless a suit or a shirt with a tie fills it in, so whoever swings it has to check.
   */
  tie: Bone | null;
  readonly hoodStrings: Bone[];
}

/**
 * Adds details to a torso that `addTorso` covers. What should swing gets a bone of its own, which
 * the function records in `loose`; the rest is fixed to the chest.
 */
type Dress = (draft: FigureDraft, outfit: Outfit, chest: Bone, loose: Loose) => void;

/**
 * Heights of the seams on a puffer, each 0.014 tall and 2% outside the torso.
 */
const QUILTING = [0.05, 0.15, 0.25, 0.35] as const;
/** The three strokes of a lightning: where each stands, and its slant. */
const LIGHTNING = [
  [0.03, 0.33, -0.5],
  [-0.005, 0.255, 0.55],
  [0.025, 0.18, -0.5],
] as const;
/**
 * Columns, out of the 30 around the torso, that `teamShirt` paints. The wider type lets `includes`
 * take any column number, which a tuple of literals would refuse.
 */
const STRIPES: readonly number[] = [0, 3, 12, 15, 18, 26];

/** Bare under a vest, else in the colour of the clothes. */
export function addTorso(draft: FigureDraft, outfit: Outfit, chest: Bone): void {
  const { cloth, look, torso, torsoWidth } = outfit;
  // Only here is the torso itself skin. The vest is a second shell, 3.5 to 4% larger so that skin
  // does not poke through, and open at the top for the neck and shoulders.
  if (look.clothing === 'regata') {
    draft.skin(lathe(torso), chest);
    const vest = [...torsoBetween(outfit, 1.035, -0.03, 0.43), torsoRing(outfit, 0.445, 1.04)];
    draft.wear(lathe(vest, { caps: 'bottom' }), cloth, chest);
    const hem = [ring(-0.02, 0.166 * torsoWidth, 0.114), ring(0.01, 0.162 * torsoWidth, 0.112)];
    draft.wear(lathe(hem), shade(cloth, 0.8), chest);
    return;
  }
  draft.wear(lathe(torso), cloth, chest);
  if (look.clothing === 'camiseta') {
    const collar = [ring(0.43, 0.085, 0.075), ring(0.47, 0.062, 0.058)];
    draft.wear(lathe(collar, { caps: 'none' }), shade(cloth, 0.82), chest);
  }
  if (look.top === 'puffer') {
    for (const y of QUILTING) {
      const seam = [torsoRing(outfit, y - 0.007, 1.02), torsoRing(outfit, y + 0.007, 1.02)];
      draft.wear(lathe(seam, { caps: 'none' }), shade(cloth, 0.7), chest);
    }
  }
  // Stands in for the hood that `hoodie` leaves out for this top.
  if (look.top === 'capuz') {
    const hoodNeck = [ring(0.42, 0.1, 0.088, 0.012), ring(0.505, 0.068, 0.066, 0.01)];
    draft.wear(lathe(hoodNeck, { caps: 'none' }), shade(cloth, 0.9), chest);
  }
}

/**
 * The front of the chest faces negative z, so subtracting from `chestZ` brings a piece forward.
 * The small differences set the layers: the white front by 0.001, the lapels by 0.004.
 */
const suit: Dress = (draft, outfit, chest, loose) => {
  const { cloth, look } = outfit;
  const lapel = shade(cloth, 0.72);
  draft.wear(softBox(0.07, 0.2, 0.01), WHITE, chest, [0, 0.31, chestZ(outfit, 0, 0.31) - 0.001], [-0.05, 0, 0]);
  for (const side of SIDES) {
    // The depth is taken at positive x for both sides, which relies on a chest that is the same
    // left and right.
    const lapelAt = [side * 0.062, 0.31, chestZ(outfit, 0.06, 0.31) - 0.004] as const;
    draft.wear(softBox(0.06, 0.24, 0.016), lapel, chest, lapelAt, [-0.05, 0, -side * 0.3]);
    const collarAt = [side * 0.092, 0.42, chestZ(outfit, 0.09, 0.42) + 0.003] as const;
    draft.wear(softBox(0.05, 0.05, 0.02), lapel, chest, collarAt, [0, 0, -side * 0.7]);
  }
  // The bone sits at the knot and the tie's pieces are placed relative to it: the blade runs from
  // 0.015 to 0.215 below. Turning the bone swings the tie from the collar.
  const knot = draft.bone('tie', chest, [0, 0.415, chestZ(outfit, 0, 0.415) - 0.008]);
  loose.tie = knot;
  draft.wear(softBox(0.026, 0.028, 0.02), look.accentColor, knot);
  draft.wear(softBox(0.04, 0.2, 0.01), look.accentColor, knot, [0, -0.115, -0.003], [-0.04, 0, 0]);
  draft.wear(softBox(0.044, 0.026, 0.012), WHITE, chest, [-0.105, 0.3, chestZ(outfit, 0.1, 0.3) - 0.006]);
  for (const y of [0.2, 0.125]) {
    draft.wear(softBox(0.012, 0.012, 0.008), shade(cloth, 0.5), chest, [0.04, y, chestZ(outfit, 0.04, y) - 0.004]);
  }
};

const shirt: Dress = (draft, outfit, chest, loose) => {
  const { cloth, look } = outfit;
  for (const side of SIDES) {
    const at = [side * 0.04, 0.435, chestZ(outfit, 0.04, 0.435) - 0.002] as const;
    draft.wear(softBox(0.062, 0.04, 0.014), WHITE, chest, at, [0.1, 0, -side * 0.6]);
  }
  // A full beard would cover the knot, so it rules the tie out. Otherwise the jersey number
  // decides, which gives the same person the same answer at every build: 7 wears a tie, 10 does
  // not.
  if (look.facial !== 'barba' && look.jersey % 2 === 1) {
    const knot = draft.bone('tie', chest, [0, 0.415, chestZ(outfit, 0, 0.415) - 0.007]);
    loose.tie = knot;
    draft.wear(softBox(0.02, 0.022, 0.016), look.accentColor, knot);
    draft.wear(softBox(0.03, 0.17, 0.008), look.accentColor, knot, [0, -0.1, -0.003], [-0.04, 0, 0]);
  }
  for (const y of [0.33, 0.255, 0.18]) {
    draft.wear(softBox(0.011, 0.011, 0.006), shade(WHITE, 0.8), chest, [0, y, chestZ(outfit, 0, y) - 0.004]);
  }
  const pocketAt = [0.095, 0.27, chestZ(outfit, 0.095, 0.27) - 0.004] as const;
  draft.wear(softBox(0.04, 0.045, 0.008), shade(cloth, 0.9), chest, pocketAt);
};

/**
 * Drawstrings, pouch and hem belong to every hoodie; the hood and the lightning depend on
 * `look.top`.
 */
const hoodie: Dress = (draft, outfit, chest, loose) => {
  const { cloth, female, look, torsoWidth, trim } = outfit;
  if (look.top !== 'capuz') {
    draft.wear(ellipsoid(0.115, 0.07, 0.085, 8, 5), shade(cloth, 0.92), chest, [0, 0.44, 0.07], [0.4, 0, 0]);
  }
  if (look.top === 'raio') {
    for (const [x, y, slant] of LIGHTNING) {
      draft.wear(softBox(0.026, 0.09, 0.008), trim, chest, [x, y, chestZ(outfit, x, y) - 0.003], [0, 0, slant]);
    }
  }
  for (const side of SIDES) {
    // The strings start further forward on a female chest, by 0.03 instead of 0.01, since they
    // hang straight down from here.
    const at = [side * 0.04, 0.4, chestZ(outfit, 0.04, 0.4) - (female ? 0.03 : 0.01)] as const;
    // Placed at the string's upper end, so that it swings from the neck; the string reaches 0.135
    // below and the bead at 0.14 hides its end.
    const string = draft.bone(`hs${side}`, chest, at);
    loose.hoodStrings.push(string);
    draft.wear(softBox(0.008, 0.13, 0.008), WHITE, string, [0, -0.07, 0]);
    draft.wear(ellipsoid(0.012), WHITE, string, [0, -0.14, 0]);
  }
  const pouchAt = [0, 0.065, chestZ(outfit, 0, 0.065) - 0.008] as const;
  draft.wear(softBox(0.2, 0.09, 0.03), shade(cloth, 0.82), chest, pouchAt);
  const band = [ring(-0.03, 0.164 * torsoWidth, 0.112), ring(0.02, 0.156 * torsoWidth, 0.106)];
  draft.wear(lathe(band), shade(cloth, 0.85), chest);
};

/**
 * Little is left to add, because `addTorso` has already made the vest and its hem.
 */
const vest: Dress = (draft, outfit, chest) => {
  const at = [0, 0, chestZ(outfit, 0, 0.03) - 0.002] as const;
  draft.wear(softBox(0.3, 0.014, 0.02), shade(outfit.cloth, 0.8), chest, at);
};

const teamShirt: Dress = (draft, outfit, chest) => {
  const { accentColor } = outfit.look;
  const collar = [torsoRing(outfit, 0.415, 1.03), torsoRing(outfit, 0.44, 1.045), ring(0.465, 0.09, 0.08)];
  draft.wear(lathe(collar, { caps: 'none' }), accentColor, chest);
  // With 30 sides a column spans 12 degrees, and the kept ones form upright stripes. They lie on a
  // shell 1.4% outside the shirt, so a different `sides` would shift and resize them.
  const stripes = { sides: 30, caps: 'none', keeps: (column: number) => STRIPES.includes(column) } as const;
  draft.wear(lathe(torsoBetween(outfit, 1.014, 0, 0.39), stripes), accentColor, chest);
};

/**
 * Zip, collar, pocket flaps and hem lie over the plain torso; a quilted or hooded top has had its
 * extras from `addTorso`.
 */
const jacket: Dress = (draft, outfit, chest) => {
  const { cloth, torsoWidth } = outfit;
  draft.wear(softBox(0.012, 0.4, 0.01), 0xb9bcc4, chest, [0, 0.2, chestZ(outfit, 0, 0.2) - 0.004]);
  for (const side of SIDES) {
    const collarAt = [side * 0.05, 0.44, chestZ(outfit, 0.05, 0.43) + 0.004] as const;
    draft.wear(softBox(0.07, 0.04, 0.03), cloth, chest, collarAt, [0, 0, -side * 0.5]);
    const flapAt = [side * 0.1, 0.05, chestZ(outfit, 0.1, 0.05) - 0.004] as const;
    draft.wear(softBox(0.14, 0.02, 0.016), shade(cloth, 0.7), chest, flapAt);
  }
  const hem = [ring(-0.03, 0.166 * torsoWidth, 0.112), ring(0.03, 0.158 * torsoWidth, 0.107)];
  draft.wear(lathe(hem), shade(cloth, 0.72), chest);
};

/**
 * Typed by `Clothing`, so that a new kind does not compile until it has an entry here.
 */
const DRESSES: Record<Clothing, Dress> = {
  terno: suit,
  social: shirt,
  moletom: hoodie,
  regata: vest,
  // Its collar comes from `addTorso`, and it has no other details.
  camiseta: () => {},
  'camisa-time': teamShirt,
  jaqueta: jacket,
};

/** Over the torso. */
export function addOutfit(draft: FigureDraft, outfit: Outfit, chest: Bone): Loose {
  // Made afresh for each person and filled by the chosen function; kinds without swinging parts
  // return it as it is.
  const loose: Loose = { tie: null, hoodStrings: [] };
  DRESSES[outfit.look.clothing](draft, outfit, chest, loose);
  if (outfit.look.chain) addChain(draft, outfit, chest);
  return loose;
}

/**
 * Eleven points follow a parabola from one side of the neck to the other: link 0 lies at x -0.072
 * and y 0.44, link 5 at 0 and 0.335, link 10 mirrors link 0. The curve stays open behind the neck.
 * Its points lie 0.02 in front of the chest, which clears the flat details of the clothes.
 */
function addChain(draft: FigureDraft, outfit: Outfit, chest: Bone): void {
  const links = Array.from({ length: 11 }, (_, link) => {
    const across = link / 5 - 1;
    const [x, y] = [0.072 * across, 0.335 + 0.105 * across ** 2];
    return new Vector3(x, y, chestZ(outfit, x, y) - 0.02);
  });
  const chain = new TubeGeometry(new CatmullRomCurve3(links), 16, 0.0045, 5);
  draft.wear(chain, GOLD, chest);
  // The pendant's upper edge is at 0.333, within the thickness of the chain's lowest point, so the
  // two touch.
  draft.wear(softBox(0.024, 0.03, 0.009), GOLD, chest, [0, 0.318, chestZ(outfit, 0, 0.318) - 0.022]);
}
