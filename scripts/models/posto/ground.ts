// The forecourt after rain: stained concrete, pools of lamplight, worn paint, and the station's lights in the wet.
import { type Color, MathUtils, PlaneGeometry, Vector3 } from 'three';
import { ImprovedNoise } from 'three/addons/math/ImprovedNoise.js';
import { type BakedSet, CAR, EYE, type Glint, PAINT, tint } from './BakedSet';
import { CANOPY } from './station';
import { HORIZON_M } from './surroundings';

const UP = new Vector3(0, 1, 0);
const CONCRETE = 0x62636a;
const JOINT = 0x34353a;
const SLAB_M = 3;
/** The ground is a web around the camera, so that its vertices are spread evenly over the picture. In degrees. */
const WEB = { fineFrom: -12, fineTo: 38, fineStep: 0.6, coarseStep: 5, firstRingM: 3.4, ringGrowth: 1.045 } as const;
/** How far the wet smears a light up and down, in radians. */
const SMEAR = 0.075;

const noise = new ImprovedNoise();
const mottle = ({ x, z }: Vector3, perMetre: number) => noise.noise(x * perMetre, z * perMetre, perMetre);
const bearingOf = ({ x, z }: Vector3) => Math.atan2(x - EYE.x, EYE.z - z);
const rangeOf = ({ x, z }: Vector3) => Math.hypot(x - EYE.x, z - EYE.z);

function mirrored(at: Vector3, glint: Glint): Color {
  const source = new Vector3(...glint.at);
  const aside = (bearingOf(at) - bearingOf(source)) / (glint.widthM / rangeOf(source));
  const along = (EYE.y / rangeOf(at) - (EYE.y + source.y) / rangeOf(source)) / SMEAR;
  const inFront = 1 - MathUtils.smoothstep(rangeOf(at) / rangeOf(source), 0.8, 1);
  return tint(glint.colour, glint.power * inFront * Math.exp(-(aside ** 2) - 0.6 * along ** 2));
}

function groundAt(set: BakedSet, at: Vector3, paint: number): Color {
  const wet = MathUtils.smoothstep(mottle(at, 0.45) + 0.5 * mottle(at, 1.7), -0.25, 0.3);
  const wear = 1 + 0.22 * mottle(at, 0.9) + 0.18 * mottle(at, 4.1);
  const colour = set.lightAt(at, UP).multiply(tint(paint, wear * (1 - 0.35 * wet)));
  for (const glint of set.glints) colour.add(mirrored(at, glint).multiplyScalar(0.25 + 0.75 * wet));
  return colour;
}

function web(): PlaneGeometry {
  const bearings: number[] = [];
  for (let degrees = -180; degrees < 180; ) {
    bearings.push(MathUtils.degToRad(degrees));
    degrees += degrees >= WEB.fineFrom - WEB.coarseStep && degrees < WEB.fineTo ? WEB.fineStep : WEB.coarseStep;
  }
  bearings.push(Math.PI);
  const rings = [0];
  for (let range: number = WEB.firstRingM; range < HORIZON_M; range *= range < 46 ? WEB.ringGrowth : 1.25)
    rings.unshift(range);
  const shape = new PlaneGeometry(1, 1, bearings.length - 1, rings.length - 1);
  shape.attributes.position.array.set(
    rings.flatMap((range) =>
      bearings.flatMap((bearing) => [EYE.x + range * Math.sin(bearing), 0, EYE.z - range * Math.cos(bearing)]),
    ),
  );
  return shape;
}

/** A line on the ground along x or z. It lies lower than the car's shadow. */
function addLine(
  set: BakedSet,
  [width, depth]: [number, number],
  [x, z]: [number, number],
  paint: number,
  y: number,
): void {
  const shape = new PlaneGeometry(width, depth, Math.ceil(width / 0.4), Math.ceil(depth / 0.4));
  set.shaded(shape.rotateX(-Math.PI / 2).translate(x, y, z), (at) => groundAt(set, at, paint), 'posto_chao');
}

export function addGround(set: BakedSet): void {
  set.shaded(web(), (at) => groundAt(set, at, CONCRETE), 'posto_chao');
  // Joints farther off would be thinner than a pixel, and flicker.
  for (let joint = -2; joint <= 2; joint++)
    addLine(set, [0.025, 16], [CAR.x + SLAB_M * (joint + 0.6), CAR.z - 2], JOINT, 0.004);
  for (const z of [0.6, 0.6 + SLAB_M]) addLine(set, [18, 0.035], [CAR.x, CAR.z + z], JOINT, 0.004);
  // The drain around the pumps, and the yellow line before it.
  const edge = CANOPY.z + CANOPY.depth / 2;
  addLine(set, [CANOPY.width, 0.45], [CANOPY.x, edge], PAINT.black, 0.01);
  addLine(set, [CANOPY.width, 0.4], [CANOPY.x, edge + 0.9], PAINT.amber, 0.01);
  for (const x of [-3.3, 3.7]) addLine(set, [0.12, 9], [CAR.x + x, CAR.z - 1], 0xb98a2a, 0.01);
}
