/** The records that the server answers with. Their types are the server's own, so the two cannot drift apart. */
import { amountOr0, asRecord, textOr } from '@/base/fields';
import type { OwnedList } from '@/cars/owned/ownedItems';
import type { AnswerOf, RouteName, UserRecord } from '../../server/api';
import { NICK_LENGTH } from './nickname';

export type { BodyOf, ReplyOf, RouteName } from '../../server/api';

export type AccountUser = Omit<UserRecord, 'owned' | 'id'> & {
  /** It never changes, as the nickname may. An older server sends none. */
  id?: number;
  /** With the lent items, once the record has been installed. */
  owned: OwnedList;
  /** Without them. */
  ownedReal?: OwnedList;
};

export type ServerResult<Name extends RouteName> = AnswerOf<Name> & {
  /** The server failed or never answered: asking again later may help. */
  net?: boolean;
  /** No usable answer came at all. */
  offline?: boolean;
};

const MOST_ITEMS = 5000;

/**
 * A user record from the wire, or null when it is none. What the game counts and unlocks by is made sound here,
 * whatever came; the features' own fields pass as the server typed them.
 */
export function readUser(sent: unknown): AccountUser | null {
  const raw = asRecord(sent);
  const name = textOr(raw.name, NICK_LENGTH.max, '');
  if (!name) return null;
  const owned = Array.isArray(raw.owned) ? raw.owned.filter((item) => typeof item === 'string') : [];
  return {
    ...(raw as AccountUser),
    name,
    gold: amountOr0(raw.gold),
    gems: amountOr0(raw.gems),
    tickets: amountOr0(raw.tickets),
    vip: raw.vip === true,
    vipUntil: amountOr0(raw.vipUntil),
    owned: owned.slice(0, MOST_ITEMS),
  };
}
