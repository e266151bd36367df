/** The doll that drives a kart, seen from outside by everybody who comes close. */
import { Matrix4, type Mesh, Quaternion, Vector3 } from 'three';
import { carriolaSeatPlan } from '@/cars/build/carriola/carriolaCabin';
import { KART } from '@/cars/build/carriola/carriolaShapes';
import type { KartDoll } from '@/cars/build/carriola/KartDriver';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { switchOn } from '@/shell/launch/launchSwitches';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import type { AvatarRecord } from '@/social/avatar/avatarRecord';
import type { PassengerSignals } from './doll/dollRecords';
import { type DriverGrip, Passenger } from './doll/Passenger';
import { updateDoll } from './doll/updateDoll';

/** From the top of the rim. */
const HANDS_AT_RAD = 1;
const FORWARD = new Vector3(0, 0, 1);

function strangerLook(): DollLook {
  // The seed is constant, so drivers without an avatar share one look. Clothing and hair come
  // after the spread and override the seed's.
  return { ...dollLookFromSeed('carriola|piloto', 'm'), clothing: 'moletom', hair: 'gorro' };
}

/** The column leans towards the driver, and the wheel stands square on it. */
function gripOf(steering: Mesh): DriverGrip {
  const centre = new Vector3(...KART.steerCentre);
  // `sub` changes its vector, hence the clone: `centre` is needed again below.
  const column = centre.clone().sub(new Vector3(...KART.columnFoot));
  const frame = new Matrix4().makeRotationFromQuaternion(
    new Quaternion().setFromUnitVectors(FORWARD, column.normalize()),
  );
  // After the rotation, because `makeRotationFromQuaternion` resets the position.
  frame.setPosition(centre);
  return (side, position, turn) => {
    // One radian to either side of the top: the left hand lies at about (−0.84, 0.54) times
    // `steerR`.
    const angle = side * HANDS_AT_RAD;
    position.set(KART.steerR * Math.sin(angle), KART.steerR * Math.cos(angle), 0);
    // First from the rim's plane into the wheel's own space, then into the world. `matrixWorld` is
    // read at each call, so the hands follow the wheel as it turns.
    position.applyMatrix4(frame).applyMatrix4(steering.matrixWorld);
    turn.setFromRotationMatrix(steering.matrixWorld);
  };
}

/** Null while people in cars are switched off. */
export function makeCarriolaDoll(avatar: AvatarRecord | null, steering: Mesh): KartDoll | null {
  if (!switchOn('passageiros')) return null;
  let doll: Passenger;
  // A figure that fails to build costs only the doll: the caller gets null, as when the switch is
  // off.
  try {
    const look = avatar ? avatarToDollLook(avatar) : strangerLook();
    // `headed`, because this driver is seen from outside. Without a host, its sounds and effects
    // go nowhere.
    doll = new Passenger(look, carriolaSeatPlan().seats[0], undefined, 0, { headed: true });
  } catch (error) {
    console.warn('carriola: boneco não montou', error);
    return null;
  }
  const { root } = doll.rig;
  root.name = 'carriola:meu-boneco';
  doll.driverGrip = gripOf(steering);
  // One object, refilled on each update, so that a frame allocates none.
  const signals: PassengerSignals = { speedK: 0, camPos: null };
  return {
    root,
    allowed: () => switchOn('passageiros'),
    update(dt, speedK, camera) {
      signals.speedK = speedK;
      signals.camPos = camera;
      updateDoll(doll, dt, signals);
    },
    dispose() {
      // `Passenger.dispose` leaves taking the root out of the scene to its caller.
      root.removeFromParent();
      doll.dispose();
    },
  };
}
