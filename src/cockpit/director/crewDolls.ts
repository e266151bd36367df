/**
 * The dolls in the player's own car. They are built in steps with a new cabin, or at once when the crew of one that
 * stands has changed.
 */
import { planSeats, type SeatPlan, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { passengerSeed } from '@/cars/figures/passengerSeed';
import { passageirosOn } from '@/shell/launch/launchSwitches';
import { currentAvatar } from '@/social/avatar/AvatarStore';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import type { AvatarRecord } from '@/social/avatar/avatarRecord';
import { COCKPIT_STATES } from '../cockpitUse';
import type { CrewRider } from '../crew/rideCrew';
import type { InteriorParts } from '../interior/interiorRecords';
import { buildRearBench, type RearBench } from '../interior/parts/rearBench';
import type { PassengerHost } from '../passengers/doll/dollRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import { loadPassengerKit, type PassengerKit } from '../passengers/spectatorGhost';
import { makeGrip } from '../passengers/wheelGrip';
import type { CockpitDirector } from './CockpitDirector';
import { drivesCrew } from './crewInfo';
import { showVoiceProp } from './voiceProps';

const BENCH_PIPING = 0xf03a3a;

/** What a build hands over, to be adopted or discarded. */
export interface BuiltCrew {
  dolls: Passenger[];
  dollIds: Map<number, Passenger>;
  plan: SeatPlan;
  bench: RearBench | null;
}

/** The same look on every device. */
export function riderLook({ av, name }: { av: AvatarRecord | null; name: string }): DollLook {
  return av ? avatarToDollLook(av) : dollLookFromSeed(`carona|${name}`);
}

/** Through which dolls play sounds and let bubbles rise. */
export function fxHost({ host, crew }: CockpitDirector, kit: PassengerKit): PassengerHost {
  crew.fxLayer ??= new kit.PassengerFx();
  const layer = crew.fxLayer;
  return {
    play: (sound) => host.playPassengerSound(sound),
    fx: (kind, at, count) => layer.emit(kind, at, host.rig.camera, count),
    glance() {},
  };
}

/** Rear seats are only built when somebody sits there. */
export function benchFor(parts: InteriorParts, seat: SeatSpot): RearBench {
  const bench = buildRearBench(parts.layout, seat.hip.z, seat.hip.y, BENCH_PIPING);
  parts.root.add(bench.group);
  return bench;
}

export function dropBench(bench: RearBench | null): void {
  bench?.group.removeFromParent();
  bench?.dispose();
}

export function dropDolls(dolls: readonly Passenger[]): void {
  for (const doll of dolls) {
    doll.rig.root.removeFromParent();
    doll.dispose();
  }
}

/**
 * Names the people that the cabin should hold; empty for none. It changes with the car, the player's own doll and,
 * while the player drives one, the crew.
 */
export function passengerWantKey(director: CockpitDirector, parts: InteriorParts): string {
  const { host, watched, crew, on, cabin, lastState, own } = director;
  const isRacing = lastState !== null && COCKPIT_STATES.has(lastState) && parts === cabin.parts;
  if (!passageirosOn() || watched.spec || !(on || cabin.pre || isRacing)) return '';
  const { model } = host.look();
  const { dy } = parts.layout;
  const { avatarVersion: avatar } = host.avatar;
  const version = drivesCrew(crew) ? crew.crewVer : 0;
  const { wanted } = own;
  const isSame = wanted.model === model && wanted.dy === dy && wanted.avatar === avatar && wanted.crew === version;
  if (!isSame || !wanted.key) {
    Object.assign(wanted, { model, dy, avatar, crew: version, key: [model, dy, avatar, version].join('|') });
  }
  return wanted.key;
}

/** One doll after the other. Whoever stops halfway leaves nothing behind. */
export function* makeCrewSteps(
  director: CockpitDirector,
  parts: InteriorParts,
  kit: PassengerKit,
): Generator<void, BuiltCrew> {
  const { host, crew } = director;
  const plan = planSeats(CAR_SPECS[host.look().model] ?? null, parts.layout);
  const riders = (drivesCrew(crew) && crew.crewInfo?.riders) || [];
  const built: BuiltCrew = { dolls: [], dollIds: new Map(), plan, bench: null };
  let isDone = false;
  try {
    for (const seat of plan.seats) {
      const rider = riders.find((each) => each.seat === seat.role);
      if (seat.role !== 'driver' && !rider) continue;
      const doll = yield* seatDoll(director, kit, seat, built.dolls.length, rider);
      if (!doll) continue;
      parts.root.add(doll.rig.root);
      built.dolls.push(doll);
      if (rider) built.dollIds.set(rider.id, doll);
      else doll.driverGrip = makeGrip(parts.wheel, parts.layout);
    }
    const rear = plan.seats.find(({ role }) => role === 'rearL');
    if (rear && built.dolls.some(({ id }) => id === 'rearL' || id === 'rearR')) built.bench = benchFor(parts, rear);
    isDone = true;
    return built;
  } finally {
    if (!isDone) discardCrew(built);
  }
}

/** A look that cannot be built is replaced by a seeded one, and then the seat stays empty. */
function* seatDoll(
  director: CockpitDirector,
  kit: PassengerKit,
  seat: SeatSpot,
  index: number,
  rider: CrewRider | undefined,
): Generator<void, Passenger | null> {
  const seeded = dollLookFromSeed(`${passengerSeed()}|${seat.role}`);
  const own = currentAvatar(director.host.avatar);
  const wanted = rider ? riderLook(rider) : own ? avatarToDollLook(own) : seeded;
  for (const look of [wanted, seeded]) {
    try {
      return yield* kit.passengerSteps(look, seat, fxHost(director, kit), index);
    } catch (error) {
      console.warn('passageiro: boneco não montou', error);
    }
  }
  return null;
}

export function adoptCrew(director: CockpitDirector, built: BuiltCrew, key: string, parts: InteriorParts): void {
  const { own, crew } = director;
  Object.assign(own, built, { passengerKey: key, passengerParts: parts, crewAcc: built.dolls.map(() => 0) });
  for (const [id, doll] of built.dollIds) showVoiceProp(doll, crew.voiceProps.get(id));
}

export function discardCrew({ dolls, bench }: BuiltCrew): void {
  dropDolls(dolls);
  dropBench(bench);
}

/** In every step with a cabin. A crew that has changed is built at once: the players in it are waiting. */
export function ensurePassenger(director: CockpitDirector, parts: InteriorParts): void {
  const { own } = director;
  if (parts !== own.passengerParts) own.passengerKey = '';
  const key = passengerWantKey(director, parts);
  if (key === own.passengerKey && key) return;
  const kit = key ? loadPassengerKit() : null;
  if (key ? !kit : own.dolls.length === 0) return;
  disposePassenger(director);
  own.passengerKey = key;
  own.passengerParts = parts;
  if (!kit) return;
  const steps = makeCrewSteps(director, parts, kit);
  let step = steps.next();
  while (!step.done) step = steps.next();
  adoptCrew(director, step.value, key, parts);
}

export function disposePassenger({ own, crew }: CockpitDirector): void {
  dropDolls(own.dolls);
  dropBench(own.bench);
  own.ghost?.dispose();
  own.dolls = [];
  own.crewAcc = [];
  own.dollIds.clear();
  own.plan = own.bench = own.ghost = null;
  own.ghostTried = false;
  own.passengerKey = '';
  own.passengerParts = null;
  crew.fxLayer?.setVisible(false);
}
