/** What a request for a place on a free-roam road says about rides: the seats to offer, and the one that is wanted. */
import { LazyModule } from '@/base/loading/LazyModule';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';

/** Knows how many people a car can take. */
export const seatCounter = new LazyModule(() => import('@/cars/cabin/seatPlan'));

export function rideCaps({ look, rides }: Game) {
  if (!switchOn('passageiros')) return {};
  const cs = seatCounter.module?.rideSeats(look.model, look.stance === 'low');
  return { cr: 1, pa: 1, cs, ride: rides.rideTo || undefined };
}
