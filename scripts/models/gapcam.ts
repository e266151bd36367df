// Models the pole camera part by part, as the game puts it together on a car: three cups, their arms and the hub; the
// pole with its collar and the camera; and plainer ones for a car that is far away.
// Run with `npx tsx scripts/models/gapcam.ts`.
import { CylinderGeometry, SphereGeometry } from 'three';
import { finish, Model } from './bench/Model';
import { block, drum, facing, lying, ring, SIDES, turned } from './bench/shapes';
import { writeModels } from './bench/writeModels';

const BLACK = finish(0x17181d, 'paint');
const RUBBER = finish(0x101114, 'rubber');
const STEEL = finish(0xa4abb8, 'chrome');
const GLASS = finish(0x22345c, 'glass');
const LIGHT = finish(0xe4f2ff, 'plain');
const RED = finish(0xe0322e, 'plain');

/** What the game stretches to its length: one metre, upwards from its foot. */
function rod(name: string, radius: number, sides: number, paint = BLACK): Model {
  return new Model(name).add(drum(radius, 1, sides, 0.002), paint, [0, 0.5, 0]);
}

/** It stands on the paint, with a skirt that closes the gap on a sloping lid. The arm leaves from 44 mm up. */
function cup(): Model {
  const bell = turned(
    [
      [0.034, -0.018],
      [0.038, 0.002],
      [0.03, 0.007],
      [0.017, 0.015],
      [0.016, 0.025],
      [0, 0.025],
    ],
    14,
  );
  return new Model('gc_cup')
    .add(bell, RUBBER)
    .add(drum(0.0185, 0.008, 10, 0.002), BLACK, [0, 0.028, 0])
    .add(block([0.011, 0.005, 0.032], [0, 0.035, 0.012], 0.002), RED)
    .add(new SphereGeometry(0.0085, 8, 5), STEEL, [0, 0.0365, 0]);
}

/** Its rim is 34 mm from the middle, and the pole turns in its fork 38 mm up. */
function hub(): Model {
  const model = new Model('gc_hub')
    .add(drum(0.034, 0.018, 16, 0.004), BLACK, [0, -0.004, 0])
    .add(drum(0.024, 0.006, 12, 0.002), STEEL, [0, 0.007, 0])
    .add(lying(drum(0.0105, 0.03, 10, 0.002)), STEEL, [0, 0.036, 0]);
  for (const side of SIDES) model.add(block([0.006, 0.042, 0.024], [0.0165 * side, 0.027, 0], 0.003), BLACK);
  return model.add(lying(drum(0.0135, 0.013, 10, 0.003)), BLACK, [0.0265, 0.036, 0]);
}

function collar(): Model {
  const model = new Model('gc_collar').add(drum(0.0185, 0.05, 12, 0.004), BLACK);
  for (const y of [-0.016, 0.016]) model.add(ring(0.0182, 0.0016, 12, 4), STEEL, [0, y, 0]);
  return model;
}

/** A camera with an eye on either side. Whoever looks through it looks from 130 mm up, just over its top. */
function head(): Model {
  const model = new Model('gc_head')
    .add(drum(0.0105, 0.018, 8, 0.002), STEEL, [0, 0.008, 0])
    .add(block([0.046, 0.084, 0.021], [0, 0.056, 0], 0.006), BLACK)
    .add(facing(drum(0.0028, 0.004, 8, 0.001)), RED, [0.012, 0.03, 0.0105]);
  for (const side of SIDES) {
    const lens = new SphereGeometry(0.0155, 12, 3, 0, 2 * Math.PI, 0, Math.PI / 2).scale(1, 0.62, 1);
    model
      .add(facing(drum(0.0205, 0.008, 14, 0.002)), BLACK, [0, 0.074, 0.0115 * side])
      .add(facing(ring(0.0172, 0.0014, 14, 4)), LIGHT, [0, 0.074, 0.0155 * side])
      .add(lens.rotateX((side * Math.PI) / 2), GLASS, [0, 0.074, 0.0148 * side]);
  }
  return model;
}

/** The three feet as one low pyramid. */
const farHub = () => new Model('lo_hub').add(new CylinderGeometry(0.03, 0.14, 0.08, 3), BLACK, [0, -0.04, 0]);
const farHead = () => new Model('lo_head').add(block([0.046, 0.09, 0.034], [0, 0.052, 0], 0.004), BLACK);

const parts = [
  ...[cup(), rod('gc_arm', 0.0062, 8, STEEL), hub()],
  ...[rod('gc_pole_lo', 0.0135, 12), collar(), rod('gc_pole_hi', 0.0098, 10), head()],
  ...[rod('lo_pole', 0.012, 5), farHead(), farHub()],
];
// Shade would be stretched with the pole, and on black parts nobody sees it.
await writeModels(
  'src/cockpit/gapcam/gapcam.glb',
  parts.map((model) => ({ model, light: null })),
);
