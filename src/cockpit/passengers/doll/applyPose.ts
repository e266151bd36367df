/**
 * Writes a doll's pose into its figure, once a frame. The order matters: each pass keeps what those before it have
 * placed inside the car, from the body on its seat out to the hands.
 */
import { poseFace } from './body/facePose';
import { poseArms, poseLeg } from './body/limbPose';
import { showProps, swingHair, tintSkin } from './body/looseParts';
import { Moment } from './body/Moment';
import { poseTorso } from './body/torsoPose';
import { limitArms } from './cabinLimits';
import type { PassengerSignals } from './dollRecords';
import { updateAirbag, updateEject } from './ejectSeat';
import { feetOnPedals, gripWheel, holdMegaphone } from './gripAndPedals';
import { keepHead, keepTorso } from './headAndTorsoFit';
import { blinkClosure } from './life/idleLife';
import type { Passenger } from './Passenger';
import { releaseFx } from './poseFx';

/** Over its seat by more than this, a doll is out of everything that could stop it. */
const FLYING_M = 0.03;
const CALM = { sway: 0.3, seconds: 1.2 } as const;

const moment = new Moment();

export function applyPose(doll: Passenger, { speedK, boosting = false }: PassengerSignals, dt: number): void {
  const { delay, isDriver, rig, time } = doll;
  moment.dt = dt;
  moment.speedK = speedK;
  moment.breath = Math.sin(1.55 * time + 5 * delay);
  moment.road = speedK * (0.6 * Math.sin(31 * time + delay) + 0.4 * Math.sin(47.3 * time));

  runScript(doll);
  releaseFx(doll);
  poseTorso(doll, moment);
  if (doll.ejecting) updateEject(doll);
  const flies = doll.ejecting && rig.body.position.y > FLYING_M;
  if (!flies && (rig.root.visible || !doll.ejecting)) {
    keepTorso(doll);
    if (!doll.headless) keepHead(doll);
  }
  if (isDriver) {
    poseArms(doll, moment);
    gripWheel(doll, dt);
    feetOnPedals(doll);
  } else posePassengerLimbs(doll, flies, dt);
  if (!doll.headless) {
    poseFace(doll, moment, blinkClosure(doll));
    swingHair(doll, moment, boosting);
  }
  showProps(doll);
  updateAirbag(doll, dt);
  tintSkin(doll, dt);
}

/** Scripts begin and end with arms in the air. The springs take over what that would make jump, and let it go. */
function runScript({ act, channels, pose }: Passenger): void {
  const script = act.anticLeft <= 0 ? act.script : null;
  const isNew = script !== act.lastScript;
  act.lastScript = script;
  for (let nth = 0; nth < channels.length; nth++) {
    if (isNew) channels[nth].cur += channels[nth].ov;
    channels[nth].ov = 0;
  }
  script?.(act.pt, pose);
  for (let nth = 0; isNew && nth < channels.length; nth++) channels[nth].cur -= channels[nth].ov;
}

/**
 * Correcting the arms is dear. Once a doll has sat calm for a while they stay as they are, until something moves it.
 */
function posePassengerLimbs(doll: Passenger, flies: boolean, dt: number): void {
  const { act, elbows, idling, rig, sway } = doll;
  const isCalm = act.mode === 'idle' && Math.abs(sway.dLat.x) <= CALM.sway;
  idling.calmT = isCalm ? idling.calmT + dt : 0;
  if (idling.calmT < CALM.seconds) {
    poseArms(doll, moment);
    holdMegaphone(doll, dt);
    if (!flies) limitArms(doll);
    const inside = flies ? undefined : doll;
    elbows.L.follow(rig.armL, dt, inside);
    elbows.R.follow(rig.armR, dt, inside);
  }
  poseLeg(doll);
}
