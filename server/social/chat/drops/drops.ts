// The staff's giveaways ("drops") and the table of who has claimed them. The first players to claim one win it: each
// account once, each device once, and never more than were promised.
import type { ChatDrop } from '@/social/chat/chatRecords';
import { type Account, accountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { defineReasons, type Reason } from '../../../http/reasons';
import { racesDriven, runTotals } from '../../../runs/runLog';
import { catalogueEntry, entryOwned } from '../../../shop/catalogue';
import { giveGoods } from '../../../shop/goods';
import { nameOfItem } from '../../../shop/itemNames';
import { DAY_MS, MINUTE_MS } from '../../../time/calendar';
import { ownedItems } from '../../../wallet/items';
import { grant } from '../../../wallet/rewards';

/** In place of a channel: the room in which its maker plays. Its id goes round there, and is all that a player needs. */
export const IN_ROOM = 'room';
const ID_DIGITS = 12;

export const dropReason = defineReasons({
  'drop.gone': 'Esse drop não existe mais.',
  'drop.over': 'Esse drop já acabou.',
  'drop.out': 'Esgotou: outros chegaram antes.',
  'drop.own': 'Esse drop é seu: ele é para os outros.',
  'drop.day': 'Só para contas com 1 dia ou mais.',
  'drop.days': 'Só para contas com {days} dias ou mais.',
  'drop.runs': 'Só para quem já fez {runs} corridas ou mais.',
  'drop.km': 'Só para quem já rodou {km} km ou mais.',
  'drop.device': 'Esse drop já foi resgatado neste aparelho.',
  'drop.owned': 'Você já tem esse item.',
  'drop.gems': 'Você ganhou {gems} diamantes!',
  'drop.item': 'Você ganhou {item}!',
  'drop.staff': 'Só a chefia da equipe solta drops.',
  'drop.noGems': 'Diga quantos diamantes cada um ganha.',
  'drop.noItem': 'Não existe item com esse código.',
  'drop.channel': 'Aqui não dá para soltar um drop.',
});

/**
 * A row of the table. Everything but `claimed` stays as it was made; what is open or over is
 * worked out when asked.
 */
interface Drop {
  id: string;
  /** The staff member who made it. */
  accountId: number;
  /** A channel of the chat, or `IN_ROOM`. */
  channel: string;
  at: number;
  /**
   * The first moment at which it is over, no longer the last one at which it can be claimed.
   */
  endsAt: number;
  /** One of the two. */
  gems: number;
  item: string;
  winners: number;
  /**
   * Goes up together with each new row in `drop_claims`; the two must never be changed apart.
   */
  claimed: number;
  minDays: number;
  minRuns: number;
  minKm: number;
}

/**
 * What the maker decides. The rest comes from `addDrop`, and the end is given as a length in
 * minutes.
 */
export type NewDrop = Omit<Drop, 'id' | 'accountId' | 'at' | 'endsAt' | 'claimed'> & { minutes: number };

export function addDrop({ store, clock, random }: BackEnd, accountId: number, { minutes, ...drop }: NewDrop): string {
  const [id, at] = [random.hex(ID_DIGITS), clock.now()];
  // `minutes` was taken out of the row above and lives on only in `endsAt`: 30 minutes put it
  // 1,800,000 ms after `at`.
  store.insert('drops', { ...drop, id, accountId, at, endsAt: at + minutes * MINUTE_MS });
  return id;
}

export function dropById({ store }: BackEnd, id: string): Drop | null {
  return store.get<Drop>`SELECT * FROM drops WHERE id = ${id}` ?? null;
}

/**
 * Goes by the account alone, whatever device it used.
 */
function hasClaimed({ store }: BackEnd, dropId: string, accountId: number): boolean {
  return store.count`SELECT COUNT(*) FROM drop_claims WHERE drop_id = ${dropId} AND account_id = ${accountId}` > 0;
}

/** Its card, with the viewer's own claim if there is a viewer. */
export function dropView(backEnd: BackEnd, id: string, viewerId?: number): ChatDrop | null {
  const drop = dropById(backEnd, id);
  if (!drop) return null;
  const { gems, item, winners, claimed, endsAt, minDays, minRuns, minKm } = drop;
  // The same two limits as in `obstacle`. Change them together, or a card will say open while
  // claims are refused.
  const isOpen = claimed < winners && backEnd.clock.now() < endsAt;
  return {
    id,
    by: accountById(backEnd, drop.accountId).name,
    ...(item ? { kind: 'item', itemName: nameOfItem(item) } : { kind: 'gems', amount: gems }),
    n: winners,
    c: claimed,
    exp: endsAt,
    state: isOpen ? 'open' : 'over',
    minDays,
    minRuns,
    minKm,
    mine: viewerId === undefined ? undefined : hasClaimed(backEnd, id, viewerId),
  };
}

/**
 * The first thing that stands in the way, or null if the account may claim. What the loaded rows
 * can tell is checked first, and the run log, the claims and the items are asked only after that.
 */
function obstacle(backEnd: BackEnd, drop: Drop, { id, createdAt }: Account, dev: string): Reason | null {
  const { store, clock } = backEnd;
  const { minDays, minRuns, minKm } = drop;
  if (drop.accountId === id) return dropReason('drop.own');
  if (clock.now() >= drop.endsAt) return dropReason('drop.over');
  // Relies on the count in the `drop` that was passed. It must have been read in the same
  // transaction, or two claims could both take the last place.
  if (drop.claimed >= drop.winners) return dropReason('drop.out');
  // Full days of 24 hours since the sign-up: with `minDays` 2 an account of 47 hours is refused,
  // and one of 48 passes.
  if (clock.now() - createdAt < minDays * DAY_MS) {
    return minDays === 1 ? dropReason('drop.day') : dropReason('drop.days', { days: minDays });
  }
  if (racesDriven(backEnd, id, minRuns) < minRuns) return dropReason('drop.runs', { runs: minRuns });
  // The total is in metres: 10 km ask for 10,000.
  if (runTotals(backEnd, id).odo < minKm * 1000) return dropReason('drop.km', { km: minKm });
  // Left out if there is no id of a device, as otherwise all players without one would count as a
  // single device.
  const isUsed = dev && store.count`SELECT COUNT(*) FROM drop_claims WHERE drop_id = ${drop.id} AND dev = ${dev}` > 0;
  if (isUsed) return dropReason('drop.device');
  // A giveaway of gems has no entry and so ends in null here.
  const entry = catalogueEntry(drop.item);
  return entry && entryOwned(entry, ownedItems(backEnd, id)) ? dropReason('drop.owned') : null;
}

/**
 * `already` stands for a claim that was made earlier: a success, but with no message, as nothing
 * new was won.
 */
type Claim = { ok: true; already?: true; msg?: Reason } | { ok: false; why: Reason };

/** Call it in a transaction: it counts, notes and pays at once. */
export function claimDrop(backEnd: BackEnd, drop: Drop, account: Account, dev: string): Claim {
  const { store, clock } = backEnd;
  // Before `obstacle`, so that a winner who asks again gets a friendly answer even when the
  // giveaway is over, and is neither refused for the device nor paid twice.
  if (hasClaimed(backEnd, drop.id, account.id)) return { ok: true, already: true };
  const why = obstacle(backEnd, drop, account, dev);
  if (why) return { ok: false, why };
  store.insert('drop_claims', { dropId: drop.id, accountId: account.id, dev, at: clock.now() });
  // Raises the row and not the object `drop`, which still has the old count afterwards. Who needs
  // the new one must read it again.
  store.run`UPDATE drops SET claimed = claimed + 1 WHERE id = ${drop.id}`;
  const { gems, item } = drop;
  const entry = catalogueEntry(item);
  // Either goods or gems, never both, and each is booked under the giveaway's id.
  if (entry) giveGoods(backEnd, account.id, entry, `drop:${drop.id}`);
  else grant(backEnd, account.id, { gems }, `drop:${drop.id}`);
  return {
    ok: true,
    msg: entry ? dropReason('drop.item', { item: [nameOfItem(item)] }) : dropReason('drop.gems', { gems }),
  };
}
