// What the player's car, its input and its camera cost in one step.
import { Window } from 'happy-dom';
import { BackCandidate, BackPick } from '@/player/camera/BackPick';
import { CameraRig, updateRig } from '@/player/camera/CameraRig';
import { updateCar } from '@/player/carPhysics';
import { DriftModel } from '@/player/drift/DriftModel';
import { InputHub, readInput } from '@/player/input/InputHub';
import { pollPad } from '@/player/input/pad/GamepadReader';
import { objectsPerCall } from '../../../../tests/support/allocations';
import { carAt } from '../../../../tests/support/driving/bareCar';
import { PadPorts, standardPad } from '../../../../tests/support/standIns/fakePads';
import { type Measure, percentile, timeEach } from '../../figure';

const STEPS = 20_000;
const STEPS_PER_SWERVE = 90;

/**
 * What is set up here stays outside the timing, since `timeEach` gets only the returned step.
 * `input` is one object changed in place, so that the bench adds none of its own to the count of
 * objects.
 */
function slalom(tyreModel: boolean): (index: number) => void {
  const car = carAt(50, { driftTyres: tyreModel, walls: true });
  const rig = new CameraRig(2);
  const input = { steer: 0, brake: false, boost: true };
  car.drift2 = tyreModel ? new DriftModel() : null;
  car.rules.infiniteBoost = true;
  return (index) => {
    // Steps 0 to 89, a second and a half, steer to -1, steps 90 to 179 to 1, and so on.
    input.steer = Math.floor(index / STEPS_PER_SWERVE) % 2 ? 1 : -1;
    updateCar(car, 1 / 60, input, 50, true);
    updateRig(rig, 1 / 60, car, 1);
  };
}

/** The input needs a page, and the other figures need there to be none. */
async function onAPage<Result>(measure: () => Promise<Result>): Promise<Result> {
  const window = new Window();
  const { document, navigator, MutationObserver, Event } = window;
  // Bound, because called as bare globals they would otherwise lose the window they belong to.
  const listening = {
    addEventListener: window.addEventListener.bind(window),
    dispatchEvent: window.dispatchEvent.bind(window),
  };
  const page = { window, document, navigator, MutationObserver, Event, ...listening };
  // Descriptors, not values: a global such as `navigator` may be a getter, which has to come back
  // as one.
  const before = Object.getOwnPropertyDescriptors(globalThis);
  Object.defineProperties(globalThis, Object.getOwnPropertyDescriptors(page));
  try {
    // The await keeps the page in place until the measurement has ended; returning the bare
    // promise would run `finally` too early.
    return await measure();
  } finally {
    // Names that were there before get their old descriptor back; the others are removed.
    for (const name of Object.keys(page)) {
      if (before[name]) Object.defineProperty(globalThis, name, before[name]);
      else Reflect.deleteProperty(globalThis, name);
    }
  }
}

/**
 * Has to be called while the page is in place, since it makes an element; hence the arrow function
 * around it in the list below.
 */
function lookBackWithAPad(): (index: number) => void {
  const hub = new InputHub(document.createElement('div'));
  const pad = new PadPorts().plug(standardPad());
  const pick = new BackPick();
  const chasers = [20, 40, 60].map((z) => Object.assign(new BackCandidate(), { key: {}, z }));
  pollPad(hub.pad, true);
  return (index) => {
    pad.axes[0] = Math.sin(index);
    // This chaser moves from 0 to 89, past those at 40 and 60, so the order of the three by
    // distance keeps changing.
    chasers[0].z = index % STEPS_PER_SWERVE;
    pollPad(hub.pad);
    pick.step(1 / 60, chasers, chasers.length, readInput(hub).steer);
  };
}

export default (async () => [
  { name: 'car and camera, street tyres', value: percentile(timeEach(STEPS, slalom(false)), 0.5), unit: 'ms/step' },
  { name: 'car and camera, tyre model', value: percentile(timeEach(STEPS, slalom(true)), 0.5), unit: 'ms/step' },
  { name: 'objects made by car and camera', value: await objectsPerCall(slalom(true)), unit: '/step', budget: 0.5 },
  {
    name: 'objects made by pad, input and look-back',
    value: await onAPage(() => objectsPerCall(lookBackWithAPad())),
    unit: '/step',
    budget: 0.5,
  },
]) satisfies Measure;
