/** The one cabin that the director holds, and the one on its way. */
import type { SlicedJob } from '@/base/loading/slicedJobs';
import type { CabinDetail, InteriorParts } from '../interior/interiorRecords';
import type { Passenger } from '../passengers/doll/Passenger';
import { CabinKey } from './cabinKey';
import type { WarmQueue } from './cabinWarmUp';

/** A cabin's build, which counts until the cabin is taken in or thrown away. One that failed is not tried again. */
export interface CabinBuild {
  readonly key: string;
  readonly detail: CabinDetail;
  /** The slices under way: first the cabin's, then the dolls' in the cabin that is done by then. */
  job: SlicedJob | null;
  halfDone: InteriorParts | null;
  /** The player is waiting for it. */
  urgent: boolean;
}

export class CabinSlot {
  parts: InteriorParts | null = null;
  /** What `parts` was built for; empty without one. */
  key = '';
  readonly wanted = new CabinKey();
  build: CabinBuild | null = null;
  /** Set until every piece of `parts` has been drawn once. */
  warmQ: WarmQueue | null = null;
  /** The people who went through that with it. */
  warmDolls: readonly Passenger[] | null = null;

  /** A cabin is kept ready in the menu, though the view is off; and the seconds spent there. */
  pre = false;
  preT = 0;
  /** This visit has been noted as a use of the view. */
  usedMarked = false;
}

/** Also forgets a build that has failed. */
export function cancelBuild(cabin: CabinSlot): void {
  const { build } = cabin;
  cabin.build = null;
  build?.job?.cancel();
  build?.halfDone?.dispose();
}
