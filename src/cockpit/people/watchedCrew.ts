/** The people in another player's car, for whoever sits in it or watches from inside: its driver, with a head, and the riders. */
import { Vector3 } from 'three';
import { runSliced } from '@/base/loading/slicedJobs';
import { clamp, damp } from '@/base/maths';
import { carriolaOwner } from '@/cars/build/carriola/KartDriver';
import { planSeats, type SeatPlan } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { switchOn } from '@/shell/launch/launchSwitches';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import { sanitizeAvatar } from '@/social/avatar/avatarRecord';
import type { RideCrew } from '../crew/rideCrew';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { SpectateTarget } from '../director/directorRecords';
import type { InteriorParts } from '../interior/interiorRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import { loadPassengerKit, type PassengerKit } from '../passengers/passengerKitLoader';
import { specGhostFactory } from '../passengers/spectatorGhost';
import type { WatchedDolls } from './CrewState';
import { DOLL_SLICE_MS } from './crewDolls';
import { PULL } from './dollUpdate';
import { type BuiltCrew, discardCrew, riderLook, type SeatTaker, seatPeople } from './seatPeople';

/**
 * Keeps the dolls in a watched car in step with who sits there, once per frame. When the watched
 * car, the cabin or the crew's version changes, syncSpecCrew starts a sliced build, and the
 * finished crew replaces the seated one in a single swap. Between builds it turns the car's speed
 * and steering into the pulls that move the dolls. The ghost's body has its own pair of functions
 * and its own key, ghostFor. State lives in director.watchedDolls, where an id of -1 means that
 * nothing is built or under way.
 */
const eye = new Vector3();

/** In every frame in which a watched car is seen from inside. */
export function syncSpecCrew(director: CockpitDirector, dt: number): void {
  const { watched, cabin, watchedDolls } = director;
  const { spec } = watched;
  const { parts } = cabin;
  if (!spec || !parts || !switchOn('passageiros')) {
    disposeSpecDolls(director);
    return;
  }
  const kit = loadPassengerKit();
  // While the kit loads, the keys below stay untouched, so the next frame tries again.
  if (!kit) return;
  const { builtFor } = watchedDolls;
  const { crewVer } = director.crew;
  if (builtFor.id !== spec.id || builtFor.cabin !== cabin.key || builtFor.crew !== crewVer) {
    // The keys are written before the build has finished. Otherwise each frame until then would
    // see a difference, cancel the job and start it anew.
    builtFor.id = spec.id;
    builtFor.cabin = cabin.key;
    builtFor.crew = crewVer;
    seatCrew(director, kit, spec, parts);
  }
  // Runs even while nobody is seated yet, so the pulls and the last speed are current when the
  // first dolls appear.
  feel(director, spec, dt);
  const { specDolls, specSig } = watchedDolls;
  if (specDolls.length === 0) return;
  // World matrices are brought up to date before the dolls move: the root's own first, then the
  // wheel's with its ancestors and its children.
  parts.root.updateWorldMatrix(false, false);
  parts.wheel.mount.updateWorldMatrix(true, true);
  for (let n = 0; n < specDolls.length; n++) kit.updateDoll(specDolls[n], dt, specSig);
}

/** Until the new people sit, the old ones stay. */
function seatCrew(director: CockpitDirector, kit: PassengerKit, spec: SpectateTarget, parts: InteriorParts): void {
  const { crew, watched, watchedDolls } = director;
  const plan = planOf(spec, parts);
  // Crew news about another driver's car is ignored; the watched driver then counts as being
  // alone.
  const info = crew.crewInfo?.driverId === spec.id ? crew.crewInfo : null;
  const riders = info?.riders ?? [];
  const people = plan.seats.flatMap((seat): SeatTaker | [] => {
    if (seat.role === 'driver') return { seat, look: driverLook(spec, info), id: info?.driverId };
    const rider = riders.find((each) => each.seat === seat.role);
    // The player gets no doll, for they look out of that seat themselves.
    return rider && rider.id !== crew.myId ? { seat, look: riderLook(rider), id: rider.id } : [];
  });
  // Runs when the build is complete. The old crew goes and the new one, built hidden, is shown in
  // the same call, so the seats are not empty in between.
  const takeOver = ({ dolls, dollIds, bench }: BuiltCrew) => {
    dropSeated(watchedDolls);
    watchedDolls.specDolls = dolls;
    watchedDolls.specDollIds = dollIds;
    watchedDolls.specBench = bench;
    for (const { rig } of dolls) rig.root.visible = true;
    const driver = dolls.find(({ isDriver }) => isDriver);
    watched.specEyeY = driver ? eyeHeight(driver, parts) : null;
  };
  // Both flags look at all riders, the player included, so a seat counts as taken even where no
  // doll will sit.
  const rear = riders.some(({ seat }) => seat !== 'front');
  const front = watched.specGhost || riders.some(({ seat }) => seat === 'front');
  const steps = seatPeople(director, kit, parts, plan, people, { headed: true, hidden: true, front, rear });
  // Two builds must not run side by side, or an outdated one could finish last and replace the
  // newer crew.
  watchedDolls.job?.cancel();
  watchedDolls.job = runSliced(steps, takeOver, { priority: true, slice: DOLL_SLICE_MS });
}

const planOf = ({ look }: SpectateTarget, { layout }: InteriorParts): SeatPlan =>
  planSeats(CAR_SPECS[look.model] ?? null, layout);

/** Nobody tells a lone driver's looks, but of a kart they are known, for they show from outside. */
function driverLook({ name, model }: SpectateTarget, info: RideCrew | null): DollLook {
  const owner = carriolaOwner(model);
  // The avatar that came with the crew goes first, then that of the kart's owner. An owner of
  // 'self' carries no record to read, so it ends in null and the name decides the look.
  const avatar = info?.driverAv ?? (owner && owner !== 'self' ? sanitizeAvatar(owner.av) : null);
  return avatar ? avatarToDollLook(avatar) : dollLookFromSeed(`piloto|${name}`);
}

/** In the cabin's space. Whoever sits beside the driver looks out from the same height. */
function eyeHeight({ rig }: Passenger, { root }: InteriorParts): number {
  rig.root.updateWorldMatrix(true, true);
  // The shared vector is overwritten by both calls, but only its height, a plain number, leaves
  // the function.
  return root.worldToLocal(rig.eyeL.group.getWorldPosition(eye)).y;
}

function feel({ watchedDolls, game }: CockpitDirector, { speed, steer, boosting }: SpectateTarget, dt: number): void {
  const { specSig, specPrevV } = watchedDolls;
  // A negative last speed means that there is none yet. Without this test, a car first seen at 30
  // with a dt of 0.016 would seem to gain 31 in one frame, about 1940 per second, and throw the
  // dolls back. The floor under dt avoids a division by zero.
  const acceleration = specPrevV < 0 ? 0 : (speed - specPrevV) / Math.max(dt, 0.001);
  watchedDolls.specPrevV = speed;
  // Turned wheels pull nobody sideways in a standing car; the pull grows with speed up to
  // PULL.cornerSpeed.
  const side = steer * Math.min(1, speed / PULL.cornerSpeed);
  // Clamped before it is smoothed, so a jump in speed moves the target no further than 1 either
  // way.
  specSig.longG = damp(specSig.longG ?? 0, clamp(acceleration / PULL.fullAcceleration, -1, 1), PULL.rate, dt);
  specSig.latG = damp(specSig.latG ?? 0, clamp(side, -1, 1), PULL.rate, dt);
  specSig.speedK = Math.min(1, speed / PULL.fullSpeed);
  specSig.boosting = boosting;
  // The camera's own vector, not a copy: it must not be written to through the signal.
  specSig.camPos = game.rig.camera.position;
}

function dropSeated({ specDolls, specBench }: WatchedDolls): void {
  // The lists still hold the discarded dolls afterwards, so a caller has to replace them at once,
  // as both do.
  discardCrew({ dolls: specDolls, bench: specBench });
}

export function disposeSpecDolls({ watchedDolls, watched }: CockpitDirector): void {
  const { builtFor } = watchedDolls;
  // Makes the call cheap in frames without a watched car, and harmless when repeated.
  if (builtFor.id < 0) return;
  watchedDolls.job?.cancel();
  watchedDolls.job = null;
  dropSeated(watchedDolls);
  watchedDolls.specDolls = [];
  watchedDolls.specDollIds.clear();
  watchedDolls.specBench = null;
  watchedDolls.specPrevV = -1;
  // Enough to force a new build later, whatever the other two keys still say.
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
  // With passengers switched on, the ghost waits for the kit; with them switched off, it is made
  // without waiting. The key is set along with it, so this happens once for each watched car.
  if (watchedDolls.ghostFor !== spec.id && (!switchOn('passageiros') || loadPassengerKit())) {
    disposeGhost(director);
    watchedDolls.ghostFor = spec.id;
    const seat = planOf(spec, cabin.parts).seats.find(({ role }) => role === 'front') ?? null;
    watchedDolls.specRider = specGhostFactory({ root: cabin.parts.root, seat });
  }
  watchedDolls.specRider?.update(dt);
}

export function disposeGhost({ watchedDolls }: CockpitDirector): void {
  watchedDolls.specRider?.dispose();
  watchedDolls.specRider = null;
  watchedDolls.ghostFor = -1;
}
