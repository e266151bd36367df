// Who may do what to the room that they are in. It is asked at every act, so a role that was taken away ends at once.
import type { LiveCan } from '@/live/liveRecords';
import { type Account, isStaffLead } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { nameChoicesOf } from '../../social/nameChoices';
import { HOST_POWERS, type RoomPowers, STAFF_POWERS } from './liveTuning';

/** The lists of a room's live state, by the role of those who are in them. */
const CROWNS = { ceo: 'ceo', admin: 'adm', influencer: 'inf', mod: null } as const;
type Crown = NonNullable<(typeof CROWNS)[keyof typeof CROWNS]>;

export function powersOf(account: Account | null): RoomPowers | null {
  if (account && isStaffLead(account)) return STAFF_POWERS;
  return account?.role === 'influencer' ? HOST_POWERS : null;
}

/** As the game shows them. Jokes need a road without a race. */
export function tellPowers({ fx, mods, zoeira, brand }: RoomPowers, hasItems: boolean): LiveCan {
  return { fx, mods, zoeira: zoeira && hasItems, brand };
}

/** What the others see over the player's car, unless the player hides it. */
export function crownOf(backEnd: BackEnd, { id, role }: Account): Crown | null {
  const crown = role && CROWNS[role];
  return crown && nameChoicesOf(backEnd, id).show?.crown !== false ? crown : null;
}
