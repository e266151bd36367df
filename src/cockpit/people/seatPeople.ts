/**
 * Puts dolls on the seats of a cabin, step by step: a figure takes longer than a frame has to spare, and in a race
 * nobody may notice that a friend gets in.
 */
import type { SeatPlan, SeatSpot } from '@/cars/cabin/seatPlan';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { passengerSeed } from '@/cars/figures/passengerSeed';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import type { AvatarRecord } from '@/social/avatar/avatarRecord';
import { playPassengerSound } from '@/sound/cues/sceneCues';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorParts } from '../interior/interiorRecords';
import { buildRearBench, type RearBench } from '../interior/parts/rearBench';
import type { PassengerHost } from '../passengers/doll/dollRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import type { PassengerKit } from '../passengers/passengerKitLoader';
import { makeGrip } from '../passengers/wheelGrip';
import { showVoiceProp } from './voiceProps';

const BENCH_PIPING = 0xf03a3a;

export interface SeatTaker {
  seat: SeatSpot;
  look: DollLook;
  /** As the crew knows them; undefined for a driver on their own. */
  id?: number;
}

/** What a build hands over, to be adopted or discarded. */
export interface BuiltCrew {
  dolls: Passenger[];
  dollIds: Map<number, Passenger>;
  plan: SeatPlan;
  bench: RearBench | null;
}

interface SeatingOptions {
  /** The driver is seen by somebody else. */
  headed?: boolean;
  /** The cabin is in use: nobody shows before all have sat down. */
  hidden?: boolean;
  /** Somebody sits in the back, with a doll or not. */
  rear: boolean;
  /** Likewise beside the driver. */
  front: boolean;
}

/** A rider looks the same on every device. */
export function riderLook({ av, name }: { av: AvatarRecord | null; name: string }): DollLook {
  return av ? avatarToDollLook(av) : dollLookFromSeed(`carona|${name}`);
}

export function seededLook(role: SeatSpot['role']): DollLook {
  return dollLookFromSeed(`${passengerSeed()}|${role}`);
}

/** Whoever stops halfway leaves nothing behind. */
export function* seatPeople(
  director: CockpitDirector,
  kit: PassengerKit,
  parts: InteriorParts,
  plan: SeatPlan,
  people: readonly SeatTaker[],
  { headed, hidden = false, rear, front }: SeatingOptions,
): Generator<void, BuiltCrew> {
  const built: BuiltCrew = { dolls: [], dollIds: new Map(), plan, bench: null };
  const host = fxHost(director, kit);
  let isDone = false;
  try {
    for (const { seat, look, id } of people) {
      const doll = yield* seatOne(kit, seat, look, host, built.dolls.length, headed);
      if (!doll) continue;
      doll.rig.root.visible = !hidden;
      parts.root.add(doll.rig.root);
      built.dolls.push(doll);
      if (id !== undefined) {
        built.dollIds.set(id, doll);
        showVoiceProp(doll, director.crew.voiceProps.get(id));
      }
      if (doll.isDriver) doll.driverGrip = makeGrip(parts.wheel, parts.layout);
    }
    const rearSeat = rear && plan.seats.find(({ role }) => role === 'rearL');
    if (rearSeat) built.bench = benchFor(parts, rearSeat);
    setFrontSeatTaken(parts, front);
    isDone = true;
    return built;
  } finally {
    if (!isDone) discardCrew(built);
  }
}

/** What lies there gives way to whoever sits there. */
export function setFrontSeatTaken({ seatItem }: InteriorParts, isTaken: boolean): void {
  if (seatItem) seatItem.visible = !isTaken;
}

/** A look that cannot be built is replaced by a seeded one, and then the seat stays empty. */
function* seatOne(
  kit: PassengerKit,
  seat: SeatSpot,
  look: DollLook,
  host: PassengerHost,
  index: number,
  headed: boolean | undefined,
): Generator<void, Passenger | null> {
  for (const worn of [look, seededLook(seat.role)]) {
    try {
      return yield* kit.passengerSteps(worn, seat, host, index, { headed: headed && seat.role === 'driver' });
    } catch (error) {
      console.warn('passageiro: boneco não montou', error);
    }
  }
  return null;
}

/** Through which dolls play sounds and let bubbles rise. */
function fxHost({ game, crew }: CockpitDirector, kit: PassengerKit): PassengerHost {
  crew.fxLayer ??= new kit.PassengerFx();
  const layer = crew.fxLayer;
  return {
    play: (sound) => playPassengerSound(game.audio, sound),
    fx: (kind, at, count) => layer.emit(kind, at, game.rig.camera, count),
    glance() {},
  };
}

/** Rear seats are only built when somebody sits there. */
export function benchFor(parts: InteriorParts, seat: SeatSpot): RearBench {
  const bench = buildRearBench(parts.layout, seat.hip.z, seat.hip.y, BENCH_PIPING);
  parts.root.add(bench.group);
  return bench;
}

export function discardCrew({ dolls, bench }: Pick<BuiltCrew, 'dolls' | 'bench'>): void {
  for (const doll of dolls) {
    doll.rig.root.removeFromParent();
    doll.dispose();
  }
  bench?.group.removeFromParent();
  bench?.dispose();
}
