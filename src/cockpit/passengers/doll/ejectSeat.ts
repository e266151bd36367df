/** Throws a doll out through the roof and drops it back on its seat; and the airbags that pop in front of faces. */
import { Mesh, SphereGeometry } from 'three';
import { clamp } from '@/base/maths';
import type { DollPose } from './dollRecords';
import type { Passenger } from './Passenger';
import { endMode, hardReset, impulse, reportGlance, targetFor } from './poseModes';

const EJECTED_POSE: Partial<DollPose> = {
  eyes: 'wide',
  brows: 'up',
  mouth: 'scream',
  handL: 'open',
  handR: 'open',
  n: { lL: 2.9, oL: 0.5, bL: 0.1, lR: 2.9, oR: 0.5, bR: 0.1 },
};

const COOLDOWN_S = 14;
/** Until the doll comes down again, and until it is told that the flight is over, which the landing does before that. */
const AWAY = { short: { returnS: 1.9, wholeS: 2.8 }, gone: { returnS: 6, wholeS: 6.9 } } as const;
const LAUNCH = { hissS: 0.05, seconds: 0.9, crouchM: 0.03, crouchRate: 4, stretchFrom: 0.22, seenUntil: 0.97 } as const;
const STRETCH = { thin: 0.3, long: 0.25, roll: 4 } as const;
const LANDING = { fallS: 0.24, squashS: 0.25, wholeS: 0.6, fromM: 0.7, roll: 0.6, squash: 0.1, bump: -0.6 } as const;

const AIRBAG = { radius: 0.13, colour: 0xf1efe9, at: [0, 0.08, -0.17], smallest: 0.05 } as const;
/** A big one has all of it; a small one starts half-way through. */
const AIRBAG_LIFE = { big: 0.6, small: 0.3, blowS: 0.2, emptyS: 0.4 } as const;

/** `gone`: the person leaves the car, and so stays away for longer; this cannot be refused. */
export function eject(doll: Passenger, { gone = false } = {}): boolean {
  const { act, eject: flight, host } = doll;
  if (flight.ejectCooldown > 0 && !gone) return false;
  hardReset(doll);
  act.mode = 'eject';
  act.timer = AWAY[gone ? 'gone' : 'short'].wholeS;
  act.pt = 0;
  targetFor(doll, EJECTED_POSE);
  flight.ejectCooldown = COOLDOWN_S;
  flight.ejectGone = gone;
  flight.ejectT = act.timer;
  flight.ejectPhase = 0;
  host.play('alarm');
  reportGlance(doll);
  return true;
}

/** Runs once the pose has placed the body, and moves it on from there. */
export function updateEject(doll: Passenger): void {
  const { act, eject: flight, host, rig } = doll;
  const flown = flight.ejectT - act.timer;
  const { returnS } = AWAY[flight.ejectGone ? 'gone' : 'short'];
  if (flight.ejectPhase === 0 && flown > LAUNCH.hissS) {
    flight.ejectPhase = 1;
    host.play('hiss');
  }
  if (flown < LAUNCH.seconds) launch(doll, Math.max(0, flown) / LAUNCH.seconds);
  else if (flown < returnS) rig.root.visible = false;
  else land(doll, flown - returnS);
}

function launch({ rig: { root, body } }: Passenger, share: number): void {
  const crouch = Math.sin(Math.PI * Math.min(1, LAUNCH.crouchRate * share));
  const stretch = Math.max(0, share - LAUNCH.stretchFrom) / (1 - LAUNCH.stretchFrom);
  const thin = 1 - STRETCH.thin * stretch;
  body.position.y = share ** 2 - LAUNCH.crouchM * crouch;
  body.scale.set(thin, 1 + STRETCH.long * stretch, thin);
  body.rotation.z = STRETCH.roll * stretch;
  root.visible = share < LAUNCH.seenUntil;
}

function land(doll: Passenger, seconds: number): void {
  const { act, eject: flight, host, rig } = doll;
  const { root, body } = rig;
  if (flight.ejectPhase !== 2) {
    flight.ejectPhase = 2;
    host.play('thud');
    act.fxQ.push({ fx: { t: 0, kind: 'boom' }, next: 0 });
    impulse(doll, LANDING.bump, 0);
  }
  if (seconds >= LANDING.wholeS) {
    landAtOnce(doll);
    act.timer = -1;
    endMode(doll);
    return;
  }
  const fallen = Math.min(1, seconds / LANDING.fallS);
  const touched = clamp((seconds - LANDING.fallS) / LANDING.squashS, 0, 1);
  root.visible = true;
  body.position.y = LANDING.fromM * (1 - fallen) ** 2;
  body.rotation.z = LANDING.roll * (1 - fallen);
  body.scale.set(1, 1 - LANDING.squash * Math.sin(Math.PI * touched), 1);
}

/** Back on the seat as it sat, from wherever the flight has taken it. */
export function landAtOnce({ rig: { root, body } }: Passenger): void {
  root.visible = true;
  body.position.y = 0;
  body.rotation.z = 0;
  body.scale.setScalar(1);
}

/** Only the front of a car has them. */
export function popAirbag(doll: Passenger, size: 'big' | 'small'): void {
  const { marks, seat, host } = doll;
  if (seat.role === 'rearL' || seat.role === 'rearR') return;
  marks.airbagMesh ??= makeAirbag(doll);
  marks.airbagMesh.visible = true;
  marks.airbagMesh.scale.setScalar(AIRBAG.smallest);
  marks.airbagT = AIRBAG_LIFE[size];
  host.play('pop');
}

/** The airbag hangs on the figure's head, and goes with it. */
function makeAirbag({ rig: { kit, head } }: Passenger): NonNullable<Passenger['marks']['airbagMesh']> {
  const airbag = new Mesh(new SphereGeometry(AIRBAG.radius, 10, 8), kit.std(AIRBAG.colour, { rough: 0.9, emi: 0.35 }));
  airbag.position.set(...AIRBAG.at);
  head.add(airbag);
  return airbag;
}

export function updateAirbag({ marks }: Passenger, dt: number): void {
  const { airbagMesh } = marks;
  if (!airbagMesh?.visible) return;
  marks.airbagT -= dt;
  const left = marks.airbagT;
  const { blowS, emptyS } = AIRBAG_LIFE;
  const size = left > emptyS ? 1 - (left - emptyS) / blowS : left / emptyS;
  airbagMesh.scale.setScalar(Math.max(AIRBAG.smallest, size));
  airbagMesh.visible = left > 0;
}
