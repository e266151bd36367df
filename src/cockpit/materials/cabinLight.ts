/**
 * The light inside a cabin: one record of uniforms that every surface of every interior shares, so that one write a
 * frame lights them all. Directions are in view space, everything else in the car's.
 */
import { type Camera, type Color, Matrix4, Quaternion, Vector3 } from 'three';

export const GLOW_SLOTS = 12;

/** One plain array for the GPU: the engine would copy a list of vectors at every draw. */
function glowEnds(last: number): Float32Array {
  return Float32Array.from({ length: 4 * GLOW_SLOTS }, (_, at) => [0, -9, 0, last][at % 4]);
}

/**
 * A direction or a linear colour. The engine compares each with what the GPU has, for every surface of the cabin, and
 * makes an object for each number that it reads from a vector or a colour, but none for those of an array.
 */
function triple(x: number, y: number, z: number): { value: number[] } {
  return { value: [x, y, z] };
}

export const cabinLight = {
  /** From the world to the car. */
  uCkInv: { value: new Matrix4() },
  uCkFill: { value: 1 },
  /** A glow's ends, with its radius and its strength as fourth components. */
  uCkGlowA: { value: glowEnds(0.1) },
  uCkGlowB: { value: glowEnds(0) },
  uCkGlowC: { value: new Float32Array(3 * GLOW_SLOTS) },
  /** The band of light that a passing street lamp draws through the cabin: strength, colour and place along the car. */
  uCkPass: { value: 0 },
  uCkPassC: triple(1, 0.72, 0.42),
  uCkPassZ: { value: 0 },
  uCkKeyDir: triple(0, 1, 0),
  uCkKeyCol: triple(0.36, 0.34, 0.33),
  uCkFillDir: triple(0, 0, 1),
  uCkFillCol: triple(0.075, 0.085, 0.11),
  uCkAmb: triple(0.045, 0.045, 0.05),
};

/** Towards the lights, in the car's frame: from above and a little ahead, and in through the windscreen. */
const TO_KEY = new Vector3(0.12, 0.85, -0.5).normalize();
const TO_FILL = new Vector3(0, 0.3, -1).normalize();

const carTurn = new Quaternion();
const intoView = new Quaternion();
const direction = new Vector3();

/** Lays the light into a car, for the camera that looks at it. Both world matrices must be fresh. */
export function aimCabinLight(car: Matrix4, camera: Camera): void {
  const { uCkInv, uCkKeyDir, uCkFillDir } = cabinLight;
  uCkInv.value.copy(car).invert();
  carTurn.setFromRotationMatrix(car);
  intoView.setFromRotationMatrix(camera.matrixWorld).invert().multiply(carTurn);
  direction.copy(TO_KEY).applyQuaternion(intoView).toArray(uCkKeyDir.value);
  direction.copy(TO_FILL).applyQuaternion(intoView).toArray(uCkFillDir.value);
}

/** Two equal ends make a point of light. */
export function setGlow(slot: number, a: Vector3, b: Vector3, radius: number, { r, g, b: blue }: Color, k = 1): void {
  if (slot < 0 || slot >= GLOW_SLOTS) return;
  writeEnd(cabinLight.uCkGlowA.value, slot, a, radius);
  writeEnd(cabinLight.uCkGlowB.value, slot, b, k);
  const colours = cabinLight.uCkGlowC.value;
  colours[3 * slot] = r;
  colours[3 * slot + 1] = g;
  colours[3 * slot + 2] = blue;
}

function writeEnd(ends: Float32Array, slot: number, { x, y, z }: Vector3, last: number): void {
  ends[4 * slot] = x;
  ends[4 * slot + 1] = y;
  ends[4 * slot + 2] = z;
  ends[4 * slot + 3] = last;
}

/** Switches the slots from this one on off. */
export function clearGlows(from = 0): void {
  for (let slot = from; slot < GLOW_SLOTS; slot++) cabinLight.uCkGlowB.value[4 * slot + 3] = 0;
}
