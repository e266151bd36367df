/** The dolls in the player's own car. They come with a new cabin, or by themselves when the crew of one that stands has changed. */
import { runSliced } from '@/base/loading/slicedJobs';
import { planSeats, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { switchOn } from '@/shell/launch/launchSwitches';
import { currentAvatar } from '@/social/avatar/AvatarStore';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import { COCKPIT_STATES } from '../cockpitUse';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorParts } from '../interior/interiorRecords';
import { loadPassengerKit, type PassengerKit } from '../passengers/passengerKitLoader';
import type { OwnDolls } from './CrewState';
import { drivesCrew } from './crewInfo';
import { type BuiltCrew, discardCrew, riderLook, type SeatTaker, seatPeople, seededLook } from './seatPeople';

/** Of a frame, while the player drives on. */
export const DOLL_SLICE_MS = 6;

/**
 * Names the people that the cabin should hold; empty for none. It changes with the car, the player's own doll and,
 * while the player drives one, the crew.
 */
export function passengerWantKey(director: CockpitDirector, parts: InteriorParts): string {
  const { game, watched, crew, on, cabin, lastState, own } = director;
  const isRacing = lastState !== null && COCKPIT_STATES.has(lastState) && parts === cabin.parts;
  if (!switchOn('passageiros') || watched.spec || !(on || cabin.pre || isRacing)) return '';
  const { model } = game.look;
  const { dy } = parts.layout;
  const { avatarVersion: avatar } = game.avatar;
  const version = drivesCrew(crew) ? crew.crewVer : 0;
  const { wanted } = own;
  const isSame = wanted.model === model && wanted.dy === dy && wanted.avatar === avatar && wanted.crew === version;
  if (!isSame || !wanted.key) {
    wanted.model = model;
    wanted.dy = dy;
    wanted.avatar = avatar;
    wanted.crew = version;
    wanted.key = [model, dy, avatar, version].join('|');
  }
  return wanted.key;
}

/** `hidden`: the cabin is in use, and nobody shows before all have sat down. */
export function makeCrewSteps(
  director: CockpitDirector,
  parts: InteriorParts,
  kit: PassengerKit,
  { hidden = false } = {},
): Generator<void, BuiltCrew> {
  const { game, crew } = director;
  const plan = planSeats(CAR_SPECS[game.look.model] ?? null, parts.layout);
  const riders = (drivesCrew(crew) && crew.crewInfo?.riders) || [];
  const avatar = currentAvatar(game.avatar);
  const people = plan.seats.flatMap((seat): SeatTaker | [] => {
    if (seat.role === 'driver') return { seat, look: avatar ? avatarToDollLook(avatar) : seededLook(seat.role) };
    const rider = riders.find((each) => each.seat === seat.role);
    return rider ? { seat, look: riderLook(rider), id: rider.id } : [];
  });
  const isTaken = (role: SeatSpot['role']) => people.some(({ seat }) => seat.role === role);
  const [front, rear] = [isTaken('front'), isTaken('rearL') || isTaken('rearR')];
  return seatPeople(director, kit, parts, plan, people, { hidden, front, rear });
}

export function adoptCrew({ own }: CockpitDirector, built: BuiltCrew, key: string, parts: InteriorParts): void {
  Object.assign(own, built, { passengerKey: key, passengerParts: parts, crewAcc: built.dolls.map(() => 0) });
}

/** In every step with a cabin. Until the new people sit, the old ones stay. */
export function ensurePassenger(director: CockpitDirector, parts: InteriorParts): void {
  const { own } = director;
  if (parts !== own.passengerParts) own.passengerKey = '';
  const key = passengerWantKey(director, parts);
  if (key === own.passengerKey && key) return;
  const kit = key ? loadPassengerKit() : null;
  if (!kit) {
    if (!key && own.dolls.length > 0) disposePassenger(director);
    return;
  }
  own.job?.cancel();
  own.passengerKey = key;
  own.passengerParts = parts;
  const takeOver = (built: BuiltCrew) => {
    dropGhost(own);
    discardCrew(own);
    adoptCrew(director, built, key, parts);
  };
  own.job = runSliced(makeCrewSteps(director, parts, kit, { hidden: true }), takeOver, {
    priority: true,
    slice: DOLL_SLICE_MS,
  });
}

/** The seat may be taken now. */
function dropGhost(own: OwnDolls): void {
  own.ghost?.dispose();
  own.ghost = null;
  own.ghostTried = false;
}

export function disposePassenger({ own, crew }: CockpitDirector): void {
  own.job?.cancel();
  dropGhost(own);
  discardCrew(own);
  own.dolls = [];
  own.crewAcc = [];
  own.dollIds.clear();
  own.plan = own.bench = own.job = null;
  own.passengerKey = '';
  own.passengerParts = null;
  crew.fxLayer?.setVisible(false);
}
