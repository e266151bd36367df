/*
 * Vitest checks of what stands and moves in a circuit's pit: parked cars with name tags, people
 * walking among them, the lobby camera and the rocket display. Time passes only through the
 * seconds handed to the frame and update calls, so the tests step it by hand and flush background
 * building with `finishAllJobs`. The first three tests share one venue, so each disposes what it
 * added and ends by checking that the yard is empty.
 */
import { type BufferGeometry, PerspectiveCamera, Sprite, Vector3 } from 'three';
import { beforeAll, expect, test } from 'vitest';
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { CIRCUITS } from '@/track/circuits';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { CircuitSet } from '../tracks/CircuitSet';
import { PitCams } from './PitCams';
import { PitCrowd, type PitEntry } from './PitCrowd';
import { PitDolls, type PitSpot } from './PitDolls';
import { ZeroFireworks } from './ZeroFireworks';

installCanvas();

const venue = new CircuitSet(CIRCUITS.kart, 'high');
const hooks = { makeTag: () => ({ sprite: new Sprite(), dispose() {} }), prepare: async () => {} };
const entry = (id: number, more: Partial<PitEntry> = {}): PitEntry => ({
  id,
  name: `Piloto ${id}`,
  slot: id,
  st: 'pit',
  ...more,
});

beforeAll(() => import('./PitDolls'));

test('the pit holds a car for each player, rebuilt only when its look changes, and hides who is on the track', () => {
  const crowd = new PitCrowd('micro', hooks);
  const players = Array.from({ length: 8 }, (_, id) => entry(id));
  crowd.sync(players, 99);
  const [first, second] = crowd.items;
  // Players are known by now, but without a venue there is no place to report.
  expect(crowd.carPos(0, new Vector3())).toBeNull();
  crowd.setVenue(venue);
  venue.frame(-37);
  const camera = new PerspectiveCamera();
  camera.position.set(20, 3, 0);
  crowd.frame(0.1, camera, false);
  // All eight cars are in `items`, yet just four show their name sprite after this frame.
  const tagged = crowd.items.filter((car) => car.children.some((child) => child instanceof Sprite && child.visible));
  expect(tagged).toHaveLength(4);
  expect(crowd.carPos(0, new Vector3())?.z).toBeCloseTo(0);

  // Player 0 drives off, player 1 changes model and the other six leave. The first car object
  // survives although its position becomes null, while the second is replaced by a new object.
  crowd.sync([entry(0, { st: 'pista' }), entry(1, { look: { ...LOOK_DEFAULTS, model: 'falke' } })], 99);
  expect(crowd.items).toHaveLength(2);
  expect(crowd.items).toContain(first);
  expect(crowd.items).not.toContain(second);
  expect(crowd.carPos(0, new Vector3())).toBeNull();
  crowd.dispose();
  expect(venue.yard.children).toEqual([]);
});

test("the player's own car soon takes the place of its light model, with the name over it", async () => {
  const crowd = new PitCrowd('micro', hooks);
  crowd.setVenue(venue);
  crowd.sync([entry(0), entry(1)], 1);
  crowd.frame(0.1, new PerspectiveCamera(), false);
  const [other, light] = crowd.items;
  // The position is held from before the swap, so that the full model can be compared with the
  // place of the light one.
  const { position } = light;
  finishAllJobs();
  // Lets promise callbacks that are already queued run before the swap is checked.
  await Promise.resolve();
  expect(crowd.items[0]).toBe(other);
  expect(crowd.items[1]).not.toBe(light);
  expect(crowd.items[1].position).toEqual(position);
  expect(crowd.items[1].children.some((child) => child instanceof Sprite)).toBe(true);
  crowd.dispose();
  expect(venue.yard.children).toEqual([]);
});

test('people walk around their cars without walking into them, and stand still under reduced motion', async () => {
  const dolls = new PitDolls(2, hooks.prepare);
  const spots = [0, 1, 2].map((id): PitSpot => ({ id, name: 'Ana', slot: venue.slots[id], len: 4.3, width: 1.9 }));
  dolls.setVenue(venue);
  dolls.assign(spots);
  for (let build = 0; build < 3; build++) {
    dolls.frame(0.4, false);
    finishAllJobs();
  }
  await Promise.resolve();
  // Three spots were assigned, but the yard gets two people, the number given to the constructor.
  expect(venue.yard.children).toHaveLength(2);
  const [{ rig, spot }] = dolls.dolls;
  const walked = new Vector3();
  for (let frame = 0; frame < 40 * 60; frame++) {
    walked.copy(rig.root.position);
    dolls.frame(1 / 60, false);
    // At 60 frames a second, 0.03 a frame caps the walking speed at 1.8 a second.
    expect(walked.distanceTo(rig.root.position)).toBeLessThan(0.03);
    // The car stands across the yard.
    const [across, along] = [rig.root.position.z - spot.slot.z, rig.root.position.x - spot.slot.x];
    // Half the car measures 0.95 by 2.15, so both limits leave 0.65 of clearance. Being outside on
    // one axis is enough.
    expect(Math.abs(across) > 1.6 || Math.abs(along) > 2.8).toBe(true);
  }
  walked.copy(rig.root.position);
  dolls.frame(1, true);
  expect(rig.root.position).toEqual(walked);
  dolls.dispose();
  expect(venue.yard.children).toEqual([]);
});

test('the lobby camera looks at the yard from the side of the road, and glides after its first shot', () => {
  const cams = new PitCams();
  const view = { aspect: 1.8, reducedMotion: false, shiftX: 0, shiftY: 0 };
  for (let frame = 0; frame < 2000; frame++) {
    // Only the first shot is a hard cut; the bound on x must hold through all 200 simulated
    // seconds.
    const { pos, hard } = cams.lobby(0.1, 'yard', { x: 17, y: 0, z: -5 }, view);
    expect([hard, pos.x < 5]).toEqual([frame === 0, true]);
  }
});

test('a rocket climbs, bursts, and is gone after two and a half seconds', () => {
  const fireworks = new ZeroFireworks();
  const visible = (): number => {
    const { array } = (fireworks.points.geometry as BufferGeometry).attributes.position;
    // Positions are packed as x, y, z, so remainder 1 picks the heights. Points at -100 or lower
    // count as hidden.
    return array.filter((value, at) => at % 3 === 1 && value > -100).length;
  };
  fireworks.launch(100, 3);
  // The checks fall at 0.5, 1.5, 2.4 and 2.6 seconds: one rocket, 36 sparks twice, then nothing.
  const seen = [0.5, 1, 0.9, 0.2].map((dt) => {
    fireworks.update(dt, 90, false, false);
    return [fireworks.busy, visible()];
  });
  expect(seen).toEqual([
    [true, 1],
    [true, 36],
    [true, 36],
    [false, 0],
  ]);
});
