/** Ink on bare arms: bands around them, and pictures on their outer side. */
import { type Bone, type BufferGeometry, CircleGeometry, Shape, ShapeGeometry } from 'three';
import type { FigureDraft } from '../FigureDraft';
import type { FigureArm } from '../FigureRig';
import { lathe, ring } from '../figureShapes';
import type { Outfit, Side } from './figureOutline';

/**
 * Colour of the bands, the star and the bolt; the flower and its leaf bring their own.
 */
const INK = 0x1c2230;
const ROSE = { flower: 0xa02a3a, leaf: 0x2f6b3a } as const;
const BOLT = [
  [0.004, 0.018],
  [-0.008, -0.002],
  [0, -0.002],
  [-0.005, -0.019],
  [0.009, 0.004],
  [0.001, 0.004],
] as const;
/**
 * Tips and notches together make ten corners, so the star has five points.
 */
const STAR = { corners: 10, outer: 0.013, inner: 0.0055 } as const;
const BAND_SIDES = 16;

/** The arm's radius at a height below its joint. */
type Surface = (y: number) => number;

/**
 * Follows the skin that `addUpperArm` lays, so that ink sits just above it: change the two
 * together. Heights run from 0 at the shoulder to minus the length at the elbow. Under a short
 * sleeve the radius falls from 0.95 to 0.8 of the nominal one. With 'regata' it swells from 1 to
 * 1.02 at 45% of the length, then drops by 0.2 to 0.82.
 */
function upperSurface({ look, upperArm: { length, radius } }: Outfit): Surface {
  if (look.clothing !== 'regata') return (y) => radius * (0.95 + (0.15 * y) / length);
  const middle = 0.45 * length;
  return (y) =>
    radius * (1 + 0.02 * Math.min(1, -y / middle)) - (Math.max(0, -y - middle) / (0.55 * length)) * 0.2 * radius;
}

/**
 * Here `y` is the upper edge and the band hangs `height` below it. It stands 0.0018 off the skin,
 * so that the two surfaces do not coincide and flicker.
 */
function band(surface: Surface, y: number, height: number, dashed = false): BufferGeometry {
  const at = (edge: number) => ring(edge, surface(edge) + 0.0018);
  // Keeping the even columns of 16 leaves eight dashes with equal gaps.
  const keeps = dashed ? (column: number) => column % 2 === 0 : undefined;
  return lathe([at(y - height), at(y)], { sides: BAND_SIDES, caps: 'none', keeps });
}

function star(): BufferGeometry {
  const corners = Array.from({ length: STAR.corners }, (_, corner) => {
    // Starting at a quarter turn puts the first tip straight up; corners follow 36 degrees apart,
    // with even ones on the outer radius.
    const angle = Math.PI / 2 + (corner * 2 * Math.PI) / STAR.corners;
    const radius = corner % 2 === 0 ? STAR.outer : STAR.inner;
    return [radius * Math.cos(angle), radius * Math.sin(angle)] as const;
  });
  return outline(corners);
}

function outline(corners: readonly (readonly [x: number, y: number])[]): BufferGeometry {
  const shape = new Shape();
  corners.forEach(([x, y], nth) => {
    if (nth === 0) shape.moveTo(x, y);
    else shape.lineTo(x, y);
  });
  shape.closePath();
  return new ShapeGeometry(shape);
}

/**
 * Expects bare forearms, since `addArm` does not call it for long sleeves. Bands go on both arms,
 * the star and the flower on side 1, the bolt on side -1. A picture that the clothes would cover
 * is left out, not moved elsewhere.
 */
export function addTattoo(draft: FigureDraft, outfit: Outfit, side: Side, { upperS, foreS }: FigureArm): void {
  const { look, upperArm, forearm } = outfit;
  const upper = upperSurface(outfit);
  // Tapers from the full radius at the elbow to 0.78 of it at the wrist, like the bare forearm in
  // `addForearm`.
  const fore: Surface = (y) => forearm.radius * (1 + (0.22 * y) / forearm.length);
  const bareUpper = look.clothing !== 'social';
  const upperY = -0.72 * upperArm.length;
  const foreY = -0.42 * forearm.length;
  // Flat pictures face along z, so a quarter turn towards `side` makes them look away from the
  // body.
  const decal = (picture: BufferGeometry, on: Bone, surface: Surface, y: number, colour: number = INK): void =>
    draft.wear(picture, colour, on, [side * (surface(y) + 0.0022), y, 0], [0, (side * Math.PI) / 2, 0]);

  if (look.tattoo === 1 && bareUpper) {
    draft.wear(band(upper, upperY, 0.012), INK, upperS);
    draft.wear(band(upper, upperY - 0.016, 0.012, true), INK, upperS);
  } else if (look.tattoo === 2) {
    for (const share of [0.35, 0.48]) draft.wear(band(fore, -share * forearm.length, 0.007), INK, foreS);
  } else if (look.tattoo === 3 && side === 1) decal(star(), foreS, fore, foreY);
  else if (look.tattoo === 4 && side === 1 && bareUpper) {
    decal(new CircleGeometry(0.011, 10), upperS, upper, upperY, ROSE.flower);
    // Flattening comes before the shift: the other way round, the drop of 0.016 would shrink to
    // 0.0072 and the leaf would slide under the flower.
    const leaf = new CircleGeometry(0.008, 8).scale(1, 0.45, 1).translate(0, -0.016, 0.0005);
    decal(leaf, upperS, upper, upperY, ROSE.leaf);
  } else if (look.tattoo === 5 && side === -1) decal(outline(BOLT), foreS, fore, foreY);
}
