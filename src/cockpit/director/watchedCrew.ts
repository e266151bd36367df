/** The people in another player's car, for whoever sits in it or watches from inside: its driver, with a head, and the riders. */
import { Vector3 } from 'three';
import { clamp, damp } from '@/base/maths';
import { planSeats, type SeatPlan, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { passageirosOn } from '@/shell/launch/launchSwitches';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import type { RideCrew } from '../crew/rideCrew';
import type { InteriorParts } from '../interior/interiorRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import { loadPassengerKit, type PassengerKit, specGhostFactory } from '../passengers/spectatorGhost';
import { makeGrip } from '../passengers/wheelGrip';
import type { CockpitDirector } from './CockpitDirector';
import { benchFor, dropBench, dropDolls, fxHost, riderLook } from './crewDolls';
import type { SpectateTarget } from './directorRecords';
import { PULL } from './dollUpdate';
import { showVoiceProp } from './voiceProps';

/**
 * Scratch space for `eyeHeight`, overwritten by its next call.
 */
const eye = new Vector3();

/** In every frame in which a watched car is seen from inside. */
export function syncSpecCrew(director: CockpitDirector, dt: number): void {
  const { watched, cabin, watchedDolls } = director;
  const { spec } = watched;
  const { parts } = cabin;
  if (!spec || !parts || !passageirosOn()) {
    disposeSpecDolls(director);
    return;
  }
  const kit = loadPassengerKit();
  // The kit is not there yet; the next frame asks again.
  if (!kit) return;
  const { builtFor } = watchedDolls;
  const { crewVer } = director.crew;
  // A new car, a rebuilt cabin or a changed crew each mean seating everybody afresh.
  if (builtFor.id !== spec.id || builtFor.cabin !== cabin.key || builtFor.crew !== crewVer) {
    disposeSpecDolls(director);
    // Noted before the building starts. If that throws, the next frame does not try the same
    // again, and `disposeSpecDolls`, which does nothing while the id is negative, can still clear
    // away the dolls that were finished.
    Object.assign(builtFor, { id: spec.id, cabin: cabin.key, crew: crewVer });
    try {
      seatPeople(director, kit, spec, parts);
    } catch (error) {
      console.warn('resenha: boneco não montou', error);
    }
  }
  // Runs even without dolls, so that the last speed stays current.
  feel(director, spec, dt);
  const { specDolls, specSig } = watchedDolls;
  if (specDolls.length === 0) return;
  parts.root.updateWorldMatrix(false, false);
  // Brings the mount, its ancestors and its children up to date before the dolls are moved, as the
  // driver's grip is made from this wheel.
  parts.wheel.mount.updateWorldMatrix(true, true);
  for (let n = 0; n < specDolls.length; n++) kit.updateDoll(specDolls[n], dt, specSig);
}

function seatPeople(director: CockpitDirector, kit: PassengerKit, spec: SpectateTarget, parts: InteriorParts): void {
  const { crew, watched, watchedDolls } = director;
  const plan = planOf(spec, parts);
  // Crew details may belong to another car; they count only if their driver is the one being
  // watched.
  const info = crew.crewInfo?.driverId === spec.id ? crew.crewInfo : null;
  const seat = (spot: SeatSpot, look: DollLook, id?: number): Passenger => {
    // Taken before the doll is added, so the driver gets 0 and the riders count on from there.
    const index = watchedDolls.specDolls.length;
    const doll = new kit.Passenger(look, spot, fxHost(director, kit), index, { headed: spot.role === 'driver' });
    watchedDolls.specDolls.push(doll);
    parts.root.add(doll.rig.root);
    // Without crew details the driver has no id, and so no entry for voice props.
    if (id === undefined) return doll;
    watchedDolls.specDollIds.set(id, doll);
    showVoiceProp(doll, crew.voiceProps.get(id));
    return doll;
  };

  // Counts on the plan naming the driver's seat first.
  const [driverSeat] = plan.seats;
  const driver = seat(driverSeat, driverLook(spec, info), info?.driverId);
  driver.driverGrip = makeGrip(parts.wheel, parts.layout);
  watched.specEyeY = eyeHeight(driver, parts);

  const riders = info?.riders ?? [];
  for (const rider of riders) {
    const spot = plan.seats.find(({ role }) => role === rider.seat);
    // The player is skipped, as the camera sits in that place. A rider whose seat this car lacks
    // is left out.
    if (spot && rider.id !== crew.myId) seat(spot, riderLook(rider), rider.id);
  }
  const rear = plan.seats.find(({ role }) => role === 'rearL');
  // One rider outside the front seat is enough for the bench, and the player counts here too,
  // though no doll is made for them.
  if (rear && riders.some((rider) => rider.seat !== 'front')) watchedDolls.specBench = benchFor(parts, rear);
}

const planOf = ({ look }: SpectateTarget, { layout }: InteriorParts): SeatPlan =>
  planSeats(CAR_SPECS[look.model] ?? null, layout);

function driverLook({ name }: SpectateTarget, info: RideCrew | null): DollLook {
  // The seed rests on the name alone, so it stays the same whenever the cabin is rebuilt.
  return info?.driverAv ? avatarToDollLook(info.driverAv) : dollLookFromSeed(`piloto|${name}`);
}

/** In the cabin's space. Whoever sits beside the driver looks out from the same height. */
function eyeHeight({ rig }: Passenger, { root }: InteriorParts): number {
  // The doll has only just been added, so its matrices are worked out before the eye's position is
  // read.
  rig.root.updateWorldMatrix(true, true);
  return root.worldToLocal(rig.eyeL.group.getWorldPosition(eye)).y;
}

function feel({ watchedDolls, host }: CockpitDirector, { speed, steer, boosting }: SpectateTarget, dt: number): void {
  const { specSig, specPrevV } = watchedDolls;
  // A negative previous speed means that there is none yet: a car first seen at 50 gives 0 and not
  // a jolt. From 20 to 21 in 0.1 s gives 10. The lower bound on `dt` prevents a division by zero.
  const acceleration = specPrevV < 0 ? 0 : (speed - specPrevV) / Math.max(dt, 0.001);
  watchedDolls.specPrevV = speed;
  // Steering pulls in proportion to speed up to `cornerSpeed`: full lock at half of it gives 0.5,
  // and a standing car gives 0.
  const side = steer * Math.min(1, speed / PULL.cornerSpeed);
  specSig.longG = damp(specSig.longG ?? 0, clamp(acceleration / PULL.fullAcceleration, -1, 1), PULL.rate, dt);
  specSig.latG = damp(specSig.latG ?? 0, clamp(side, -1, 1), PULL.rate, dt);
  specSig.speedK = Math.min(1, speed / PULL.fullSpeed);
  specSig.boosting = boosting;
  // The camera's own vector and not a copy, so it follows the camera between frames.
  specSig.camPos = host.rig.camera.position;
}

export function disposeSpecDolls({ watchedDolls, watched }: CockpitDirector): void {
  const { specDolls, specBench, builtFor } = watchedDolls;
  // A negative id means that nothing has been built, which makes it cheap to call this in every
  // frame without a crew.
  if (builtFor.id < 0) return;
  dropDolls(specDolls);
  dropBench(specBench);
  watchedDolls.specDolls = [];
  watchedDolls.specDollIds.clear();
  watchedDolls.specBench = null;
  // The next car's first speed must not be compared with this one's.
  watchedDolls.specPrevV = -1;
  builtFor.id = -1;
  watched.specEyeY = null;
}

/** Beside a ranked racer the player is a ghost, whose body they see from its eyes. */
export function syncGhost(director: CockpitDirector, dt: number): void {
  const { watched, cabin, watchedDolls } = director;
  const { spec, specGhost } = watched;
  if (!spec || !cabin.parts || !specGhost) {
    disposeGhost(director);
    return;
  }
  // The ghost is made once for each car. It waits for the passenger kit, unless passengers are
  // switched off, when it does not need it.
  if (watchedDolls.ghostFor !== spec.id && (!passageirosOn() || loadPassengerKit())) {
    disposeGhost(director);
    watchedDolls.ghostFor = spec.id;
    // A car without a front seat passes null on to the factory.
    const seat = planOf(spec, cabin.parts).seats.find(({ role }) => role === 'front') ?? null;
    watchedDolls.specRider = specGhostFactory({ root: cabin.parts.root, seat });
  }
  watchedDolls.specRider?.update(dt);
}

/**
 * May be called when there is no ghost; the reset id makes `syncGhost` build a new one for the
 * next car, or for the same one again.
 */
export function disposeGhost({ watchedDolls }: CockpitDirector): void {
  watchedDolls.specRider?.dispose();
  watchedDolls.specRider = null;
  watchedDolls.ghostFor = -1;
}
