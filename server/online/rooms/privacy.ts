// What makes a room private: a password that is kept only as a hash, and tries at it that are counted.
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import { cleanChatText } from '@/account/names/filter/wordKeys';
import { PRIVATE_ROOM } from '@/online/roomRules';
import type { BackEnd } from '../../BackEnd';
import { commonReason, refuse } from '../../http/reasons';
import { type Count, countsFrom } from '../../http/Tally';
import { guessSecret, hashPassword } from '../../secrets';
import { areFriends } from '../../social/friends/friendships';
import { MINUTE_MS } from '../../time/calendar';
import type { Heard } from '../frames/clientFrames';
import type { OnlineText } from '../onlineTexts';
import type { Entrant } from '../Player';

const USUAL_NAME = 'Sala privada';
/** At one room. What guests try, who cannot be told apart behind one address, keeps no account out. */
const WRONG_TRIES = {
  ofAccount: { max: 8, perMs: 10 * MINUTE_MS },
  ofGuests: { max: 24, perMs: 10 * MINUTE_MS, ofAddress: true },
  ofAll: { max: 30, perMs: MINUTE_MS },
} as const;

type PrivateRequest = NonNullable<Heard<'queue'>['priv']>;

export interface Privacy {
  passHash: string;
  /** Whose friends the room may let in; null for a guest's room, and for one that somebody else has brought back. */
  ownerId: number | null;
  /** Computer drivers are in the room. */
  npc: boolean;
  shown: { name: string; owner: string; friends: boolean };
}

/** Null when the password is not a valid one. */
export async function makePrivacy(backEnd: BackEnd, entrant: Entrant, asked: PrivateRequest): Promise<Privacy | null> {
  if (!PRIVATE_ROOM.password.test(asked.pw)) return null;
  const typed = cleanChatText(asked.name).slice(0, PRIVATE_ROOM.longestName);
  // Whoever brings a lost room back cannot put it in another's name.
  const { card, accountId, player } = entrant;
  const account = accountId === null ? null : { id: accountId };
  const isOwner = accountId !== null && (asked.act !== 'join' || asked.owner === card.name);
  return {
    passHash: await hashPassword({ backEnd, address: player.link.address, account }, asked.pw),
    ownerId: isOwner ? accountId : null,
    npc: asked.npc === true,
    shown: {
      name: typed && !chatBlockReason(typed) ? typed : USUAL_NAME,
      owner: isOwner ? card.name : '',
      friends: asked.friends === true,
    },
  };
}

/** Whether this account may enter without the password: the owner, and friends where the owner lets them. */
export function opensTo(backEnd: BackEnd, { ownerId, shown }: Privacy, accountId: number | null): boolean {
  return (ownerId !== null && ownerId === accountId) || (shown.friends && areFriends(backEnd, ownerId, accountId));
}

/** Why this password does not open the room, or null. */
export async function passwordFault(
  backEnd: BackEnd,
  { player, accountId }: Entrant,
  { number, privacy }: { number: number; privacy: Privacy },
  password = '',
): Promise<OnlineText | null> {
  if (opensTo(backEnd, privacy, accountId)) return null;
  if (!password) return 'online.needPassword';
  const { address } = player.link;
  const own: Count[] =
    accountId === null
      ? countsFrom(address, WRONG_TRIES.ofGuests, (network) => `room ${number} from ${network}`)
      : [[`room ${number} by ${accountId}`, WRONG_TRIES.ofAccount]];
  const ofAll: Count = [`room ${number} by ${accountId === null ? 'guests' : 'accounts'}`, WRONG_TRIES.ofAll];
  const isRight = await guessSecret(
    { backEnd, address },
    { own, ofAll },
    (matches) => matches(password, privacy.passHash),
    () => refuse(commonReason('http.tooMany')),
  );
  return isRight ? null : 'online.wrongPassword';
}
