// Who may ride along with whom. It is asked at the door, and again whenever a friendship, a block or the driver's wish
// changes.
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { isBlocked } from '../../social/blocks';
import { areFriends } from '../../social/friends/friendships';

/** Friends and the driver's own party, the party alone, or nobody. A stranger or a guest never gets in. */
export function mayRide(backEnd: BackEnd, driverId: number | null, riderId: number | null): boolean {
  if (driverId === null || riderId === null || isBlocked(backEnd, driverId, riderId)) return false;
  const { rideMode = 'off' } = findAccountById(backEnd, driverId) ?? {};
  if (rideMode === 'off') return false;
  const areTogether = backEnd.parties.acquaints(driverId, riderId);
  return areTogether || (rideMode === 'friends' && areFriends(backEnd, driverId, riderId));
}
