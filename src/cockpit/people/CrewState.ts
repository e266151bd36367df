/** Who sits in the car, as records, and the dolls that stand for them: in the player's own car, and in a watched one. */
import type { SlicedJob } from '@/base/loading/slicedJobs';
import type { SeatPlan } from '@/cars/cabin/seatPlan';
import type { RideCrew } from '../crew/rideCrew';
import type { InteriorParts } from '../interior/interiorRecords';
import type { RearBench } from '../interior/parts/rearBench';
import type { PassengerSignals } from '../passengers/doll/dollRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import type { GhostRider } from '../passengers/GhostRider';
import type { PassengerFx } from '../passengers/PassengerFx';
import type { PassengerPanel } from '../passengers/PassengerPanel';
import type { VoiceChoice } from '../passengers/passengerAction';
import type { SpectatorGhost } from '../passengers/spectatorGhost';

export class CrewState {
  crewInfo: RideCrew | null = null;
  /** The player's id in the match; 0 without one. */
  myId = 0;
  /** Grows with every new crew. */
  crewVer = 0;
  /** Who holds which voice prop, and the timers that take it away again. */
  readonly voiceProps = new Map<number, VoiceChoice>();
  readonly voiceTimers = new Map<number, ReturnType<typeof setTimeout>>();
  /** The sign of the player's own on the screen. */
  badge: HTMLElement | null = null;
  /** Made with the first crew. */
  panel: PassengerPanel | null = null;
  /** The layer of emoji bubbles, made on first use. */
  fxLayer: PassengerFx | null = null;
}

export class OwnDolls {
  dolls: Passenger[] = [];
  /** While other people take their seats. */
  job: SlicedJob | null = null;
  /** Seconds that each doll has not been told of yet. */
  crewAcc: number[] = [];
  crewTick = 0;
  /** By rider. */
  dollIds = new Map<number, Passenger>();
  plan: SeatPlan | null = null;
  bench: RearBench | null = null;
  /** What the dolls were built for, and its text, which is written anew only when one of the four changes. */
  passengerKey = '';
  readonly wanted = { model: '', dy: 0, avatar: 0, crew: 0, key: '' };
  passengerParts: InteriorParts | null = null;
  /** Stands for those who watch a ranked race. */
  ghost: GhostRider | null = null;
  ghostTried = false;

  /** The smoothed pull, −1 to 1. */
  latSm = 0;
  longSm = 0;
  /** −1 before the first frame. */
  prevPlSpeed = -1;
  idleRoadT = 0;
  /** For one frame, once the race has finished. */
  finished = false;
}

export class WatchedDolls {
  specDolls: Passenger[] = [];
  job: SlicedJob | null = null;
  /** By person, the driver included. */
  specDollIds = new Map<number, Passenger>();
  /** The car, the cabin and the crew that they were built for. */
  readonly builtFor = { id: -1, cabin: '', crew: -1 };
  specBench: RearBench | null = null;
  readonly specSig: PassengerSignals = { speedK: 0, latG: 0, longG: 0, camPos: null };
  specPrevV = -1;
  /** The player's own ghost beside a ranked racer, and the car that it was made for. */
  specRider: SpectatorGhost | null = null;
  ghostFor = -1;
}
