/*
 * Seats dolls in catalogue cars, has them act, and checks where their joints end up and which mode
 * they are in. A seat comes from the car's plan, `seated` puts a doll on it, and an action sets
 * its pose or marks; what follows in time needs `updateDoll`, which `play` and `longestStep` call
 * frame by frame under one constant pull. No test shares a doll with another. Within a test the
 * doll carries its pose, timers and cooldown from step to step, so the order of the calls is part
 * of what is checked.
 */
import { Group, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { cabinFrame } from '@/cars/cabin/cabinFrame';
import { planSeats, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { dollLookFromSeed } from '@/cars/figures/dollLook';
import { EMOTES, READY_DANCES, VOICE_PROPS } from '../emotes';
import { dance, emote, gadget, slap, slapGive, talk, voiceVisual } from './dollActions';
import type { PassengerHost } from './dollRecords';
import { eject } from './ejectSeat';
import { roofOver, wallAt } from './fit/SeatRoom';
import { Passenger } from './Passenger';
import { updateDoll } from './updateDoll';

const FRAME_S = 0.05;
/** So soft is a cabin's lining; and so far an arm reaches out of the kart, which has none. */
const LEEWAY_M = { closed: 0.01, open: 0.6 } as const;
const CURVE = { speedK: 0.5, latG: 0.6, longG: -0.4 };

/**
 * `slap` has to stay last: a slapped doll refuses the next pose, so whatever came after it would
 * go untested.
 */
const ACTIONS: readonly ((doll: Passenger) => unknown)[] = [
  ...EMOTES.map(
    ({ id }) =>
      (doll: Passenger) =>
        emote(doll, id),
  ),
  ...READY_DANCES.map(
    ({ id }) =>
      (doll: Passenger) =>
        dance(doll, id),
  ),
  ...VOICE_PROPS.map(
    ({ id }) =>
      (doll: Passenger) =>
        voiceVisual(doll, id),
  ),
  (doll) => voiceVisual(doll, 'none'),
  (doll) => gadget(doll, 'buzina'),
  (doll) => gadget(doll, 'ar'),
  talk,
  slapGive,
  slap,
];

const seatsOf = (model: string): SeatSpot[] => planSeats(CAR_SPECS[model], cabinFrame(CAR_SPECS[model])).seats;

function seated(seat: SeatSpot, host?: PassengerHost): Passenger {
  const doll = new Passenger(dollLookFromSeed(`carona|${seat.role}`), seat, host, 0, { headed: true });
  // Without a parent `enterCab` returns false; this one stays at the origin, so world and cabin
  // coordinates are the same.
  new Group().add(doll.rig.root);
  const { wheel } = seat;
  if (!wheel) return doll;
  // At right angles to the wheel's axis, for an axis without x: n.y · n.z − n.z · n.y = 0.
  const up = new Vector3(0, wheel.n.z, -wheel.n.y);
  doll.driverGrip = (side, position, turn) => {
    // 0.3 up and 0.95 aside come to √0.9925, or about 0.996 of the radius, so the hands are
    // practically on the rim.
    position.copy(wheel.c).addScaledVector(up, 0.3 * wheel.r);
    position.x += 0.95 * side * wheel.r;
    turn.identity();
  };
  return doll;
}

function play(doll: Passenger, seconds: number): void {
  // Half a frame of slack keeps rounding from adding a frame: 0.2 s gives four, at 0, 0.05, 0.1
  // and 0.15.
  for (let time = 0; time < seconds - FRAME_S / 2; time += FRAME_S) updateDoll(doll, FRAME_S, CURVE);
  // `depthOf` reads the world matrices as they are, so they must be fresh by then.
  doll.rig.root.updateMatrixWorld(true);
}

/** By how much the head, or a hand, is in the roof or the door; NaN when the doll has come apart. */
function depthOf({ bounds, rig, seat }: Passenger): number {
  const hands = [rig.armL.hand, rig.armR.hand].map(({ matrixWorld }) =>
    new Vector3().setFromMatrixPosition(matrixWorld),
  );
  const head = bounds.headPts.map((point) => point.clone().applyMatrix4(rig.head.matrixWorld));
  // Below zero is room to spare. The side's sign turns x outwards, since walls are measured from
  // the middle of the car. One NaN makes the maximum NaN, which fails any `toBeLessThan`.
  const depths = [...hands, ...head].map(({ x, y, z }) =>
    Math.max(y - roofOver(seat, x, z), seat.side * x - wallAt(seat, y, z)),
  );
  return Math.max(...depths);
}

test('whatever the people of any car do, they stay whole, with their heads and hands inside', () => {
  for (const model of Object.keys(CAR_SPECS)) {
    for (const seat of seatsOf(model)) {
      // One doll goes through all the actions, so each starts from wherever the last one left the
      // arms.
      const doll = seated(seat);
      const leeway = LEEWAY_M[seat.wallX ? 'closed' : 'open'];
      for (const act of ACTIONS) {
        act(doll);
        play(doll, 0.2);
        expect(depthOf(doll), `${model} ${seat.role}`).toBeLessThan(leeway);
      }
      expect(doll.broken).toBe(false);
      doll.dispose();
    }
  }
});

/** The farthest that a hand or an elbow gets within one frame. */
function longestStep(doll: Passenger, frames: number, before: (frame: number) => void = () => {}): number {
  const { armL, armR } = doll.rig;
  const places = () =>
    [armL.hand, armL.elbow, armR.hand, armR.elbow].map((joint) => joint.getWorldPosition(new Vector3()));
  const steps = Array.from({ length: frames }, (_, frame) => {
    // Taken before the callback, so that a jump which the callback causes counts too.
    const from = places();
    before(frame);
    updateDoll(doll, 1 / 60, CURVE);
    return Math.max(...places().map((to, joint) => to.distanceTo(from[joint])));
  });
  return Math.max(...steps);
}

test('where the door is in the way, a steering hand slides along the rim and its elbow follows without a jerk', () => {
  const [seat] = seatsOf('kaze');
  const { wheel } = seat;
  if (!wheel) throw new Error('no wheel');
  const doll = seated(seat);
  let turn = 0;
  doll.driverGrip = (side, position, rotation) => {
    position.set(0.95 * side * wheel.r, 0, 0);
    // Turned first and moved to the centre afterwards; the other way around, the hand would circle
    // the cabin's origin.
    position.applyAxisAngle(wheel.n, turn).add(wheel.c);
    rotation.identity();
  };
  // `RimHold` takes its first angle and elbow direction without smoothing, so that frame stays out
  // of the measurement.
  play(doll, FRAME_S);
  const steer = (frame: number) => {
    // 140 frames are just over one full swing, 1.2 radians each way.
    turn = 1.2 * Math.sin(frame / 22);
  };
  expect(longestStep(doll, 140, steer)).toBeLessThan(0.035);
});

test('arms go from a dance, a megaphone or a gesture to the next thing without a jerk', () => {
  const doll = seated(seatsOf('falke8')[1]);
  play(doll, FRAME_S);
  dance(doll, 'maos-cima');
  // 340 frames are about 5.7 s: the dance's 0.16 s of counter-move, its 5.2 s, and the start of
  // the way back.
  const steps = [longestStep(doll, 340)];
  for (const prop of ['megafone', 'none'] as const) {
    voiceVisual(doll, prop);
    steps.push(longestStep(doll, 30));
  }
  emote(doll, 'molezinha');
  play(doll, 1);
  emote(doll, 'joinha');
  steps.push(longestStep(doll, 3));
  expect(Math.max(...steps)).toBeLessThan(0.1);
});

test('whoever is thrown out comes down again, and cannot be thrown out twice in a row', () => {
  const sounds: string[] = [];
  const host = { play: (sound: string) => sounds.push(sound), fx() {}, glance() {} };
  const doll = seated(seatsOf('falke')[1], host as PassengerHost);
  expect(eject(doll)).toBe(true);
  play(doll, 0.6);
  // Two thirds of the launch are over and the crouch is done, so the height is about 0.67² = 0.44.
  expect(doll.rig.body.position.y).toBeGreaterThan(0.3);
  play(doll, 0.6);
  expect(doll.rig.root.visible).toBe(false);
  play(doll, 1.4);
  // By 2.6 s the landing, which ends at 1.9 + 0.6 s, is over, but the 14 s cooldown still refuses
  // a second flight.
  expect([doll.rig.root.visible, doll.ejecting, eject(doll)]).toEqual([true, false, false]);
  expect(sounds).toEqual(['alarm', 'hiss', 'thud']);

  // `gone` overrides the cooldown; this flight ends at 6 + 0.6 s, between the next two checks.
  expect(eject(doll, { gone: true })).toBe(true);
  play(doll, 6);
  expect(doll.ejecting).toBe(true);
  play(doll, 0.7);
  expect(doll.ejecting).toBe(false);
});

test('a slap in mid-flight puts the doll back as it sat', () => {
  // One moment each from the launch, the time out of sight and the fall.
  for (const flownS of [0.7, 1.2, 1.95]) {
    const doll = seated(seatsOf('falke')[1]);
    eject(doll);
    play(doll, flownS);
    slap(doll);
    const { body, root } = doll.rig;
    // Checked before any frame runs, because `slap` itself must put the body back.
    expect([root.visible, body.position.y, body.rotation.z, ...body.scale]).toEqual([true, 0, 0, 1, 1, 1]);
    play(doll, 0.2);
    expect([doll.act.mode, root.visible]).toEqual(['slap', true]);
    expect(Math.abs(body.position.y) + Math.abs(body.rotation.z)).toBeLessThan(0.05);
  }
});

test('players interrupt what a doll does by itself, but nothing interrupts a slap', () => {
  const doll = seated(seatsOf('falke')[1]);
  talk(doll);
  emote(doll, 'joinha');
  // `talk` holds for 2.2 s and no frame has run, so 2.1 can only come from the gesture.
  expect(doll.act.timer).toBeCloseTo(2.1);
  slap(doll);
  dance(doll, 'dab');
  gadget(doll, 'ar');
  // The cold mark is set before the pose is tried, so it holds 4.5 although the slap goes on.
  expect([doll.act.mode, doll.act.script, doll.marks.acT]).toEqual(['slap', null, 4.5]);
});
