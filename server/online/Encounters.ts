// Whom each player has shared a road with lately: only those can be reported from a room.
import { nameKey } from '@/account/nameCheck';

const MOST = { players: 20_000, roomsOfPlayer: 3, visitors: 100 } as const;

/** An account, or all the guests of one address. */
export interface Somebody {
  accountId: number | null;
  address: string;
}

export interface Visitor {
  name: string;
  accountId: number | null;
  /** Where they were met, for the staff: "free 12", "finish". */
  place: string;
}

export const keyOf = ({ accountId, address }: Somebody): string => (accountId === null ? address : `#${accountId}`);

export class Encounters {
  /** The visitors of each player's last rooms; the player who entered one longest ago stands first. */
  private readonly roomsOf = new Map<string, Visitor[][]>();

  /** @param visitors the room's own list, which goes on growing */
  noteEntry(who: Somebody, { name, place }: Pick<Visitor, 'name' | 'place'>, visitors: Visitor[]): void {
    if (visitors.push({ name, accountId: who.accountId, place }) > MOST.visitors) visitors.shift();
    const key = keyOf(who);
    const others = this.roomsOf.get(key)?.filter((room) => room !== visitors) ?? [];
    this.roomsOf.delete(key);
    this.roomsOf.set(key, [visitors, ...others].slice(0, MOST.roomsOfPlayer));
    if (this.roomsOf.size > MOST.players) this.roomsOf.delete(this.roomsOf.keys().next().value ?? '');
  }

  met(who: Somebody, name: string): Visitor | undefined {
    const key = nameKey(name);
    return this.roomsOf
      .get(keyOf(who))
      ?.flat()
      .find((visitor) => nameKey(visitor.name) === key);
  }
}
