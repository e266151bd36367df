// @vitest-environment happy-dom
import { type MeshBasicMaterial, PerspectiveCamera, Vector3 } from 'three';
import { beforeEach, expect, test } from 'vitest';
import { cabinFrame } from '@/cars/cabin/cabinFrame';
import { planSeats } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { GhostRider } from './GhostRider';
import { PassengerFx } from './PassengerFx';

/**
 * Straight in front of a camera that has not been moved, so it lands in the middle of the screen.
 */
const AHEAD = new Vector3(0, 0, -2);
/**
 * The animations started so far, in order, each with a way to end it by hand.
 */
const flights: { delay: number; end(): void }[] = [];
let camera: PerspectiveCamera;
let layer: PassengerFx;

beforeEach(() => {
  flights.length = 0;
  // Stands in for the browser's animation: nothing finishes until a test calls `end`, which sends
  // the `finish` event that the layer waits for before it drops a bubble.
  Element.prototype.animate = (_frames, options) => {
    const flight = new EventTarget();
    const { delay = 0 } = options as KeyframeAnimationOptions;
    flights.push({ delay, end: () => flight.dispatchEvent(new Event('finish')) });
    return flight as Animation;
  };
  camera = new PerspectiveCamera();
  layer = new PassengerFx();
  layer.setVisible(true);
});

// Five are asked for and three appear, each 70 ms after the one before.
test('a burst shows fewer bubbles than were asked for, and a calm layer one', () => {
  layer.emit('heart', AHEAD, camera, 5);
  expect([layer.root.textContent, flights.map(({ delay }) => delay)]).toEqual(['💕❤️💗', [0, 70, 140]]);
  layer.calm = true;
  layer.emit('heart', AHEAD, camera, 5);
  layer.emit('star', AHEAD, camera, 5);
  expect(layer.active).toBe(7);
});

// Twenty calls ask for 100 bubbles in all. The flight that ends after the layer was hidden belongs
// to a forgotten bubble, and must not take the count below 0.
test('the layer never holds more than 56 bubbles, and forgets them when it is hidden', () => {
  for (let nth = 0; nth < 20; nth++) layer.emit('note', AHEAD, camera, 5);
  expect(layer.root.childElementCount).toBe(56);
  flights[0].end();
  expect(layer.active).toBe(55);

  layer.setVisible(false);
  layer.emit('note', AHEAD, camera);
  layer.setVisible(true);
  flights[1].end();
  expect([layer.active, layer.root.childElementCount]).toEqual([0, 0]);
});

// Places are shares of the window, from the top left. A point behind the camera, at z = 2, is
// still put at the right edge, and far ones stop at 0.05 or 0.95 across.
test('a bubble starts on the screen, wherever its point is', () => {
  const [w, h] = [window.innerWidth, window.innerHeight];
  layer.emit('note', AHEAD, camera);
  const placed = (x: number, y: number, z: number) => {
    const out = { x: 0, y: 0 };
    layer.toScreen(new Vector3(x, y, z), camera, out);
    return [out.x / w, out.y / h].map((share) => Number(share.toFixed(3)));
  };
  expect(placed(0, 0, -2)).toEqual([0.5, 0.5]);
  expect(placed(1, 0, 2)).toEqual([0.95, 0.675]);
  expect(placed(-9, 9, -1)).toEqual([0.05, 0.11]);
});

// Eight seconds let the glow settle before it is read. A second watcher adds 0.05; at that rate
// nine would give 0.65, so the 0.4 shows a ceiling. NaN counts as nobody, and only then is the
// rider gone.
test('the ghost glows brighter with each watcher, and fades when the last one leaves', () => {
  const rider = new GhostRider(planSeats(CAR_SPECS.falke, cabinFrame(CAR_SPECS.falke)).seats[1]);
  const glow = (watchers: number): number => {
    rider.setCount(watchers);
    for (let time = 0; time < 8; time += 0.1) rider.update(0.1, { speedK: 0 }, true);
    return Number((rider.doll.rig.meshes[0].material as MeshBasicMaterial).opacity.toFixed(2));
  };
  expect([1, 2, 9, Number.NaN].map(glow)).toEqual([0.25, 0.3, 0.4, 0]);
  expect([rider.gone, rider.doll.rig.root.visible]).toEqual([true, false]);
  rider.dispose();
});
