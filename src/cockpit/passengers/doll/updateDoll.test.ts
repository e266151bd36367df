/*
 * Seats dolls in cabins planned from the car catalogue, runs `updateDoll` on them frame by frame,
 * and checks what they do, hear and show. Signals go in through `live`; what comes out is read
 * from the doll's mode and joints, and from a list that the fake host fills. Some tests call
 * `startPose` directly, to check which pose may interrupt which without a signal to cause it.
 * Since `updateDoll` catches errors, a failed animation shows only in `broken` and in a warning.
 */
import { Group, Quaternion, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { cabinFrame } from '@/cars/cabin/cabinFrame';
import { planSeats, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { dollLookFromSeed } from '@/cars/figures/dollLook';
import type { PassengerHost, PassengerSignals } from './dollRecords';
import { Passenger, type PassengerOptions } from './Passenger';
import { startPose } from './poseModes';
import { IDLE_GAGS, pickWeighted } from './poses/idleGags';
import { CRASH_POSE, FINISH_POSE } from './poses/reactionPoses';
import { updateDoll } from './updateDoll';

const CALM: PassengerSignals = { speedK: 0.3 };

afterEach(() => vi.restoreAllMocks());

/**
 * The cast hides the `undefined` that comes of a role the car does not have, so ask only for seats
 * that the model's plan contains.
 */
function seatOf(model: string, role: SeatSpot['role']): SeatSpot {
  const spec = CAR_SPECS[model];
  return planSeats(spec, cabinFrame(spec)).seats.find((seat) => seat.role === role) as SeatSpot;
}

/**
 * Sounds, effects and glances share one list, so tests can check their order too. A star marks an
 * effect: `*boom` is one, `thud` a sound.
 */
function seated(role: SeatSpot['role'], index = 0, options?: PassengerOptions) {
  const heard: string[] = [];
  const host: PassengerHost = {
    play: (sound) => heard.push(sound),
    fx: (kind) => heard.push(`*${kind}`),
    glance: () => heard.push('glance'),
  };
  const doll = new Passenger(dollLookFromSeed('carona|Ana'), seatOf('falke8', role), host, index, options);
  new Group().add(doll.rig.root);
  return { doll, heard };
}

/**
 * Steps of 0.02 stay below the 0.05 at which `updateDoll` cuts a frame, so no time is lost. The
 * 0.01 keeps rounding from adding a step: 0.14 seconds are seven.
 */
function live(doll: Passenger, seconds: number, signals = CALM): void {
  for (let time = 0; time < seconds - 0.01; time += 0.02) updateDoll(doll, 0.02, signals);
}

test.each<[string, Partial<PassengerSignals>, string[]]>([
  ['a crash hides the scrape that it begins with', { crashed: true, scraping: true }, ['pop', 'thud', '*boom']],
  ['a scrape whistles', { scraping: true }, ['pop', 'whistleUp', '*sweat', '*bang']],
  ['the police are worse than a truck', { policeNear: true, truckAhead: true }, ['*sweat']],
  ['a roadblock is the police too', { blitzNear: true }, ['*sweat']],
])('%s', (_, happens, expected) => {
  const { doll, heard } = seated('front');
  const signals = { ...CALM, ...happens };
  live(doll, 0.14, signals);
  expect(doll.act.mode).toBe('reaction');
  expect(heard).toEqual(expected);
  // The signals stay on for longer than the longest hold among these poses, 1.8 seconds.
  live(doll, 4, signals);
  expect(doll.act.mode, 'it is over although the cause goes on').not.toBe('reaction');
});

// `BOOST_POSE` has a hold of 0, so it is the signal that keeps it going for 3 seconds, and its end
// that stops it within 0.4.
test('a reaction to the nitro lasts as long as the nitro does', () => {
  const { doll } = seated('front');
  live(doll, 3, { speedK: 1, boosting: true });
  expect(doll.act.mode).toBe('reaction');
  live(doll, 0.4);
  expect(doll.act.mode).not.toBe('reaction');
});

// The signal is there for a single frame, yet what it set off is still going on 0.2 seconds later.
test('at the finish the first of the crew dances, and whoever reacts later cheers', () => {
  const modes = [0, 1].map((index) => {
    const { doll } = seated('front', index);
    updateDoll(doll, 0.02, { ...CALM, finished: true });
    live(doll, 0.2);
    return doll.act.mode;
  });
  expect(modes).toEqual(['dance', 'reaction']);
});

// A gag is refused during a reaction, while a dance takes over from one. After 3.6 seconds the
// dance, 0.14 + 3.4 long, has made room for the gag.
test('what matters less waits until what matters more is over', () => {
  const { doll } = seated('rearL');
  const { pose } = IDLE_GAGS[0];
  expect(startPose(doll, 'reaction', CRASH_POSE)).toBe(true);
  expect(startPose(doll, 'gag', pose)).toBe(false);
  expect(startPose(doll, 'dance', FINISH_POSE)).toBe(true);
  live(doll, 3.6);
  expect(startPose(doll, 'gag', pose)).toBe(true);
});

// In `updateDoll` a headless doll skips reactions, gaze and idling, but `stepBody` still runs, so
// the sideways pull in `latG` reaches the waist.
test('the own body of the driver sways, and does nothing else', () => {
  const { doll, heard } = seated('driver');
  live(doll, 1, { speedK: 1, latG: 1, crashed: true, finished: true, lookAt: new Vector3(9, 1, 0) });
  expect([doll.act.mode, heard.length, doll.gaze.poiBlend]).toEqual(['idle', 0, 0]);
  expect(doll.rig.waist.rotation.z).toBeGreaterThan(0.05);
});

test('a head turns to what happens beside the car', () => {
  const { doll } = seated('front');
  const ahead = new Vector3();
  for (const side of [-1, 1]) {
    live(doll, 2, { ...CALM, lookAt: new Vector3(20 * side, 1.5, -8) });
    doll.rig.root.updateMatrixWorld(true);
    // Straight ahead is -z. An x beyond 0.4 means a turn of at least some 24 degrees, and
    // multiplying by `side` lets one check serve both directions.
    ahead.set(0, 0, -1).applyQuaternion(doll.rig.head.getWorldQuaternion(new Quaternion()));
    expect(side * ahead.x).toBeGreaterThan(0.4);
  }
});

test('whatever passengers do by themselves or for fright, they stay whole', () => {
  for (const [model, role] of [
    ['besouro', 'front'],
    ['onca', 'front'],
    ['falke8', 'rearL'],
  ] as const) {
    const doll = new Passenger(dollLookFromSeed('carona|Bia'), seatOf(model, role));
    new Group().add(doll.rig.root);
    for (const { id, pose } of IDLE_GAGS) {
      expect(startPose(doll, 'gag', pose), id).toBe(true);
      live(doll, pose.hold + (pose.antic ?? 0) + 0.1);
      const joints = [doll.rig.head, doll.rig.armL.hand, doll.rig.armR.hand, doll.rig.legR.foot];
      // World positions gather the transforms of all parents, so a NaN further up the body shows
      // in the head, hands or foot as well.
      const places = joints.flatMap((joint) => joint.getWorldPosition(new Vector3()).toArray());
      expect(places.every(Number.isFinite), `${model} ${id}`).toBe(true);
      doll.act.timer = 0;
    }
    // An error thrown in a frame would not fail the test by itself, because `updateDoll` swallows
    // it.
    expect(doll.broken).toBe(false);
    doll.dispose();
  }
});

test('a doll whose animation fails stays as it is, and says so once', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { doll } = seated('front');
  doll.act.script = () => {
    throw new Error('broken script');
  };
  // Ten frames: the first one fails, and the others return early at `broken`, hence a single
  // warning.
  live(doll, 0.2);
  expect(doll.broken).toBe(true);
  expect(warn).toHaveBeenCalledTimes(1);
});

test('a weighted pick', () => {
  const entries = [{ weight: 3 }, { weight: 0 }, { weight: 1 }];
  expect([0, 0.74, 0.76, 1].map((drawn) => entries.indexOf(pickWeighted(() => drawn, entries) as never))).toEqual([
    0, 0, 2, 2,
  ]);
  expect([pickWeighted(Math.random, []), pickWeighted(Math.random, [{ weight: 0 }])]).toEqual([null, null]);
});
