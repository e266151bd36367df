// Models the medal of the achievements: a six-sided sign with a road stud at each corner. It faces +z and leans on its
// centre; the game gives it the colour of its grade, and puts the achievement's glyph on its face.
// Run with `npx tsx scripts/models/medal.ts`, then `npx tsx scripts/pictures/renderMedals.ts` for its stills.
import { ShapeGeometry } from 'three';
import { DIM_LAMP, type Finish, finish, LAMP, Model } from './bench/Model';
import { drum, facing, type Outline, plate, polygon, ring, SIDES, shapeOf, spread } from './bench/shapes';
import { writeModels } from './bench/writeModels';

const RADIUS = 0.238;
const SIDES_OF_SIGN = 6;
const FACE = { radius: 0.158, out: 0.02 } as const;
const POINTING_UP = Math.PI / 2;
const ROUND = 36;

/** In shades of white, which the game tints. */
const METAL = finish(0xffffff, 'gold');
const SHADED = finish(0x8c8c8c, 'gold');
const NIGHT: Finish = { colour: 0x1a1524 };

/** A six-sided outline whose corners are cut, so that light runs round it. */
function sign(radius: number, cut: number): Outline {
  const corners = polygon(radius, SIDES_OF_SIGN, POINTING_UP);
  return corners.flatMap(([x, y], n) => {
    const before = corners[(n + SIDES_OF_SIGN - 1) % SIDES_OF_SIGN];
    const after = corners[(n + 1) % SIDES_OF_SIGN];
    return [before, after].map(([nextX, nextY]) => [x + (nextX - x) * cut, y + (nextY - y) * cut] as const);
  });
}

const medal = new Model('medalha');
const rim = medal.fixedPart('medalha_aro_tint');
rim.add(plate(shapeOf(sign(RADIUS, 0.16)), 0.034, 0.009), SHADED, [0, 0, 0.017]);
// Both sides are seen while it turns.
for (const side of SIDES) {
  const raised = plate(shapeOf(sign(RADIUS, 0.16), [sign(RADIUS - 0.017, 0.16)]), 0.014, 0.005);
  if (side < 0) raised.rotateY(Math.PI);
  rim.add(raised, METAL, [0, 0, 0.026 * side]);
  rim.add(facing(ring(FACE.radius + 0.005, 0.008, ROUND, 5)), METAL, [0, 0, FACE.out * side]);
}

const lamps = medal.fixedPart('medalha_luz');
for (const angle of spread(0, 2 * Math.PI, SIDES_OF_SIGN + 1).slice(1)) {
  const [x, y] = [Math.cos(angle + POINTING_UP), Math.sin(angle + POINTING_UP)].map((part) => 0.196 * part);
  for (const side of SIDES) {
    rim.add(facing(drum(0.0135, 0.012, 8, 0.003)), METAL, [x, y, 0.02 * side]);
    lamps.add(facing(drum(0.0085, 0.006, 8, 0.002)), LAMP, [x, y, 0.027 * side]);
  }
}
for (const side of SIDES)
  lamps.add(facing(ring(FACE.radius - 0.006, 0.0025, ROUND, 3)), DIM_LAMP, [0, 0, FACE.out * side]);

const face = medal.fixedPart('medalha_face');
for (const side of SIDES) {
  const disc = new ShapeGeometry(shapeOf(polygon(FACE.radius, ROUND)));
  face.add(side < 0 ? disc.rotateY(Math.PI) : disc, NIGHT, [0, 0, (FACE.out - 0.001) * side]);
}

// Shade baked into so few and large triangles would lie across them in stripes.
await writeModels('src/progress/achievements/medalha.glb', [{ model: medal, light: null }]);
