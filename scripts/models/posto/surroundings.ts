// The night around the station: sky, hills with a town on them, the highway's lamps, palms and a sleeping lorry.
import {
  BufferGeometry,
  CircleGeometry,
  Color,
  CylinderGeometry,
  MathUtils,
  PlaneGeometry,
  QuadraticBezierCurve3,
  SphereGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { seededRandom } from '@/base/seededGenerators';
import type { Point } from '@/scenery/chunk/ChunkBuilder';
import { type BakedSet, box, EYE, LIGHT, PAINT, tint } from './BakedSet';
import { card, post } from './station';

/**
 * Radius of the sky dome and limit of the ground's rings. It must stay beyond the ridges at 170 m
 * and the stars, the highest of which are about 177 m from the origin.
 */
export const HORIZON_M = 190;
/** Bearings in radians from −z towards +x, within which the camera ever looks. */
const SEEN = { from: -0.75, to: 1.45 } as const;
const SKY = {
  glow: new Color(0.1, 0.045, 0.045),
  low: new Color(0.018, 0.022, 0.056),
  high: new Color(0.005, 0.008, 0.024),
};
// biome-ignore format: a table
const RIDGES = [
  { distance: 170, height: 15, phase: 1, colour: new Color(0.014, 0.015, 0.033),  houses: 0 },
  { distance: 130, height: 8,  phase: 4, colour: new Color(0.009, 0.011, 0.023), houses: 320 },
] as const;
// biome-ignore format: x, z, height
const PALMS = [[-10, -27, 6], [0.6, -33, 7.4], [-7.5, -34, 8], [20, -27, 8], [24, -22, 7], [-14, -22, 7]] as const;
/**
 * One colour object serves all the fronds. That works because the bake only reads its channels.
 */
const SILHOUETTE = new Color(0.004, 0.008, 0.01);

/**
 * Bearing 0 is −z and a quarter turn is +x. It is measured around the set's origin, whereas the
 * ground's bearings are taken from the camera.
 */
const onBearing = (bearing: number, distance: number, y: number): Point => [
  Math.sin(bearing) * distance,
  y,
  -Math.cos(bearing) * distance,
];

/**
 * The turn must come before the move, because `lookAt` rotates a geometry around the origin.
 */
const facingUs = (shape: BufferGeometry, at: Point) =>
  shape.lookAt(EYE.clone().sub(new Vector3(...at))).translate(...at);

function addSky(set: BakedSet, random: () => number): void {
  // The extra 0.05 radians carry the dome about 9.5 m below the ground, so no gap opens along the
  // horizon.
  const dome = new SphereGeometry(HORIZON_M, 24, 30, 0, 2 * Math.PI, 0, Math.PI / 2 + 0.05);
  const skyAt = ({ y }: Vector3) =>
    SKY.glow
      .clone()
      .lerp(SKY.low, MathUtils.smoothstep(y, 0, 30))
      .lerp(SKY.high, MathUtils.smoothstep(y, 18, 60));
  set.shaded(dome, skyAt, 'posto_ceu');
  for (let star = 0; star < 160; star++) {
    const at = onBearing(MathUtils.lerp(SEEN.from, SEEN.to, random()), 160, 20 + 55 * random());
    // The cube makes bright stars rare: a draw of 0.5 gives only about 0.24, while the highest
    // come near 0.85.
    const colour = tint(LIGHT.led, 0.15 + 0.7 * random() ** 3);
    set.shaded(facingUs(new CircleGeometry(0.16, 4), at), () => colour, 'posto_ceu');
  }
}

function addRidge(set: BakedSet, ridge: (typeof RIDGES)[number], random: () => number): void {
  const { distance, height, phase, colour, houses } = ridge;
  // The waves add up to at most 0.56 either way, so a ridge of height 8 stays between about 3.5
  // and 12.5.
  const crest = (bearing: number) =>
    height *
    (1 +
      0.35 * Math.sin(7 * bearing + phase) +
      0.16 * Math.sin(17 * bearing + 2 * phase) +
      0.05 * Math.sin(43 * bearing));
  // A flat strip of unit size, bent into place below: x from −0.5 to 0.5 becomes the bearing, and
  // the sign of y tells crest from foot. Its normals are left as they were, since the shade does
  // not use them.
  const band = new PlaneGeometry(1, 1, 110, 1);
  const { position } = band.attributes;
  for (let vertex = 0; vertex < position.count; vertex++) {
    const bearing = MathUtils.lerp(SEEN.from, SEEN.to, position.getX(vertex) + 0.5);
    position.setXYZ(vertex, ...onBearing(bearing, distance, position.getY(vertex) > 0 ? crest(bearing) : 0));
  }
  set.shaded(band, ({ y }) => colour.clone().lerp(SKY.glow, y > 0 ? 0 : 0.16), 'posto_ceu');
  for (let house = 0; house < houses; house++) {
    const bearing = MathUtils.lerp(SEEN.from, SEEN.to, random());
    // Two metres before the ridge, so that the hill does not hide it. The power of 1.5 gathers
    // houses lower down, and even at the lowest crest, about 3.5, the highest house stays under it
    // at 3.3.
    const at = onBearing(bearing, distance - 2, 0.5 + 0.8 * crest(bearing) * random() ** 1.5);
    set.glow(
      facingUs(new CircleGeometry(0.15, 4), at),
      random() < 0.75 ? LIGHT.sodium : LIGHT.led,
      0.4 + 1.6 * random(),
    );
  }
}

function addStreetLamp(set: BakedSet, x: number, z: number): void {
  const height = 7;
  set.solid(post(0.09, height, [x, 0, z], 5), PAINT.concrete);
  set.solid(box([1.5, 0.07, 0.07], [x + 0.7, height, z]), PAINT.steel);
  set.glow(new SphereGeometry(0.3, 8, 4).scale(1.3, 0.55, 1).translate(x + 1.4, height - 0.12, z), LIGHT.sodium, 4);
  // Below the glowing head, with a high power because the light falls off with the square of the
  // distance: on the ground straight beneath, 55 / (6.6² + 1.2) leaves about 1.2.
  set.lamps.push({ at: [x + 1.4, height - 0.4, z], colour: LIGHT.sodium, power: 55, focus: 1.5 });
  set.glints.push({ at: [x + 1.4, height, z], colour: LIGHT.sodium, power: 0.12, widthM: 0.9 });
}

function addPalm(set: BakedSet, [x, z, height]: (typeof PALMS)[number], random: () => number): void {
  const crown = new Vector3(x + random() - 0.5, height, z);
  // The middle control point is straight above the foot, so the trunk leaves the ground upright
  // and leans only towards its crown.
  const trunk = new QuadraticBezierCurve3(new Vector3(x, 0, z), new Vector3(x, height / 2, z), crown);
  set.solid(new TubeGeometry(trunk, 5, 0.13, 5), 0x6b5c4a);
  for (let frond = 0; frond < 11; frond++) {
    // Eleven fronds fan out from −0.5 to π + 0.5 radians, a little below level on both sides. They
    // lie in one plane across the view.
    const angle = -0.5 + (frond / 10) * (Math.PI + 1);
    const reach = new Vector3(Math.cos(angle), Math.sin(angle), 0).multiplyScalar(1.5 + 0.5 * random());
    const tip = crown
      .clone()
      .addScaledVector(reach, 1.2)
      .setY(crown.y + reach.y - 0.75);
    const spine = new QuadraticBezierCurve3(crown, crown.clone().addScaledVector(reach, 0.8), tip).getPoints(9);
    const leaflets = spine.slice(1).flatMap((point, step) => {
      // The leaflets hang 0.21 at the first step, 0.5 in the middle and 0.21 at the last, so the
      // frond tapers at both ends. `step` counts from the sliced list, so `spine[step]` is the
      // point before `point`.
      const hang = new Vector3(0.1 * reach.x, -0.5 * Math.sin((step + 1.5) / 3.5), 0);
      return [spine[step], point, point.clone().add(hang)];
    });
    const shape = new BufferGeometry().setFromPoints(leaflets);
    // The bake reads a normal for each vertex, even where the shade ignores it, and a geometry
    // made from points has none.
    shape.computeVertexNormals();
    // With the sky, which is drawn from both sides.
    set.shaded(shape, () => SILHOUETTE, 'posto_ceu');
  }
}

/** Parked for the night, nose to the camera, with its marker lights on. */
function addLorry(set: BakedSet, x: number, z: number): void {
  // `z` is the nose. The cab reaches back 2 m, then comes a gap of 0.2 before the box.
  set.block([2.6, 2.9, 9], [x, 2.5, z - 6.7], 0x9aa0a6);
  set.block([2.4, 2.3, 2], [x, 1.85, z - 1], PAINT.red);
  set.solid(card(2.1, 0.8, [x, 2.4, z + 0.02]), 0x0c1420);
  set.solid(card(1.4, 0.7, [x, 1.35, z + 0.02]), PAINT.black);
  set.solid(box([2.5, 0.35, 0.3], [x, 0.65, z]), PAINT.steel);
  for (const across of [-0.9, -0.3, 0.3, 0.9])
    set.glow(card(0.14, 0.07, [x + across, 2.93, z + 0.02]), PAINT.amber, 2.5);
  for (const side of [-1, 1]) {
    for (const back of [1, 4, 8.4, 9.6]) {
      const wheel = new CylinderGeometry(0.52, 0.52, 0.4, 10).rotateZ(Math.PI / 2);
      set.solid(wheel.translate(x + side * 1.08, 0.52, z - back), PAINT.black);
    }
  }
}

export function addSurroundings(set: BakedSet): void {
  // Sky, ridges and palms draw from this one sequence in turn, so one more star would also move
  // the houses and reshape the palms.
  const random = seededRandom(2);
  addSky(set, random);
  for (const ridge of RIDGES) addRidge(set, ridge, random);
  for (const [x, z] of [
    [-9.5, -14],
    [-4, -44],
    [-3, -66],
    [-1, -92],
    [23, -17],
  ])
    addStreetLamp(set, x, z);
  for (const palm of PALMS) addPalm(set, palm, random);
  addLorry(set, 20, -12);
}
