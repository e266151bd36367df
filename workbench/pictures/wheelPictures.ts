// The pictures of rims and of rim sizes.
import { Group } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import type { WheelOptions } from '@/cars/wheels/wheelOptions';
import { wheelSetFor, wheelTierOptions } from '@/cars/wheels/wheelPieces';
import type { PictureStudio, View } from './PictureStudio';

/**
 * Builds a single wheel with its caliper and photographs it almost face on. The view is fixed and
 * not fitted to the wheel, so rims of different sizes keep their true proportions beside each
 * other.
 */
const SIZE = { width: 128, height: 128 };
const WHEEL = { radius: 0.34, width: 0.24, caliper: true, tire: 'street', rimHex: 0xaab0ba } as const;
const VIEW: View = { from: [0, 0, 1], at: [0, 0, 0], span: 0.76 };
const TURN = 0.28;

/** One wheel of a real wheel set with its caliper, its outer face turned toward +z. */
export function mountedWheel(options: WheelOptions, side: number, turn: number): Group {
  const set = runSync(wheelSetFor(options));
  const handle = set.handle(side);
  const hub = new Group().add(set, handle);
  if (handle.userData.caliper) hub.add(handle.userData.caliper);
  set.finish();
  // A `turn` of 0 would be a full quarter turn; 0.28 with side 1 gives -1.29 radians, 16 degrees
  // short of it.
  hub.rotation.y = -side * (Math.PI / 2 - turn);
  return hub;
}

export function wheelPicture(
  studio: PictureStudio,
  style: string,
  rimSize: number,
  rimHex: number = WHEEL.rimHex,
): HTMLCanvasElement {
  const spokes = style === 'multi' ? 6 : 5;
  // Later entries win: the caller's colour replaces the one in `WHEEL`.
  const wheel = mountedWheel(
    { ...WHEEL, rimHex, style, spokes, rimSize, ...wheelTierOptions('high', 'high', true) },
    1,
    TURN,
  );
  return studio.photograph(wheel, VIEW, SIZE);
}
