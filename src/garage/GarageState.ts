/** What the game knows of the garage before its panel has been downloaded, and keeps between two visits. */
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { SlicedJob } from '@/base/loading/slicedJobs';
import type { CarLook } from '@/cars/look/carLook';
import { GarageLookMemory } from './look/GarageLookMemory';
import { ShopPreview } from './preview/ShopPreview';
import { ShowroomLamps } from './showroom/ShowroomLamps';

/** A locked choice that is on the car without being in the look. */
export interface TryOn {
  /** The fields in `keys` take their values from here; those that it lacks come off. */
  readonly patch: Partial<CarLook>;
  readonly keys: readonly (keyof CarLook)[];
  /** What unlocks it. */
  readonly item: string;
  /** Empty when the choice of one field names itself. */
  readonly name: string;
}

export class GarageState {
  garageOpen = false;
  /** The garage was opened from the online screen, and leads back there. */
  fromOnline = false;
  /** The last look whose model the player may drive. It comes back when the garage is left with a locked car. */
  usableLook: CarLook | null = null;
  tryOnState: TryOn | null = null;
  readonly preview = new ShopPreview();
  readonly garageLooks = new GarageLookMemory();
  readonly lamps = new ShowroomLamps();

  /** The body of a neighbouring model, built ahead so that a step to it shows at once. */
  warmJob: { readonly model: string; readonly job: SlicedJob } | null = null;
  warmTimer: ReturnType<typeof setTimeout> | undefined;

  /** When the account's stripes were last asked for, on the monotonic clock, and whose they were. */
  stripesAsked: { readonly player: string; readonly at: number } | null = null;
  /** Counts the uploads of stripes: an answer that was asked for before the last one is out of date. */
  stripeUploads = 0;

  /** An older account's basic parts are on their way to the server. */
  readonly basicKeep = new OneAtATime();
}
