// How the reward of a pass reaches an account, and the words for what came.
import { PASSE2_SEASON_TAGS } from '@/account/tags/fixedTags';
import { itemId } from '@/cars/owned/ownedItems';
import type { PassReward } from '@/progress/pass/passRecords';
import type { BackEnd } from '../../BackEnd';
import { addKit, addVouchers } from '../../garage/perfExtras';
import { asWritten, defineReasons, type Reason, wordedList } from '../../http/reasons';
import { itemHeld } from '../../shop/catalogue';
import { nameOfItem } from '../../shop/itemNames';
import { ownedItems } from '../../wallet/items';
import type { Why } from '../../wallet/ledger';
import { grant } from '../../wallet/rewards';

const reason = defineReasons({
  'pass.gold': '{n} de ouro',
  'pass.gems': '{n} diamantes',
  'pass.ticket': '{n} giro grátis',
  'pass.tickets': '{n} giros grátis',
  'pass.voucher': '{n} vale-peça',
  'pass.vouchers': '{n} vales-peça',
  'pass.kit': 'Kit Estágio {s} ({d}d)',
  'pass.tag': 'Tag {name}',
  'pass.xp': '{n} XP',
});

/** What one act brought. */
export class Haul {
  gold = 0;
  gems = 0;
  tickets = 0;
  vouchers = 0;
  xp = 0;
  /** Items, tags and kits by name. */
  readonly things: Reason[] = [];
  /** How many cells, missions or packs it was. */
  n = 0;

  private amounts(): Reason[] {
    const counted = (count: number, one: Reason, many: Reason) => (count === 0 ? [] : [count === 1 ? one : many]);
    const { tickets, vouchers } = this;
    return [
      ...counted(tickets, reason('pass.ticket', { n: 1 }), reason('pass.tickets', { n: tickets })),
      ...counted(vouchers, reason('pass.voucher', { n: 1 }), reason('pass.vouchers', { n: vouchers })),
      ...(this.xp > 0 ? [reason('pass.xp', { n: this.xp })] : []),
    ];
  }

  /** The answer's fields, with everything in words. */
  told() {
    const { gold, gems, n } = this;
    const money = [
      ...(gold > 0 ? [reason('pass.gold', { n: gold })] : []),
      ...(gems > 0 ? [reason('pass.gems', { n: gems })] : []),
    ];
    return { gold, gems, n, ...wordedList({ got: [...money, ...this.things, ...this.amounts()] }) };
  }

  /** What was paid, for a screen that words the money itself. */
  toldWithoutMoney() {
    const { gold, gems } = this;
    return { gold, gems, ...wordedList({ got: [...this.things, ...this.amounts()] }) };
  }
}

interface Payment {
  why: Why;
  haul: Haul;
  /** What comes in the place of an item or a tag that the account has already. */
  insteadOf(reward: PassReward): PassReward;
}

export function pay(backEnd: BackEnd, accountId: number, reward: PassReward, payment: Payment): void {
  const { why, haul, insteadOf } = payment;
  const { gold = 0, gems = 0, tickets = 0, item, tag, vale = 0, kit, multi = [] } = reward;
  const thing = item ?? (tag && itemId('tag', tag));
  if (thing && itemHeld(thing, ownedItems(backEnd, accountId))) {
    pay(backEnd, accountId, insteadOf(reward), payment);
    return;
  }
  const completed = grant(backEnd, accountId, { gold, gems, tickets, item, tag }, why);
  if (vale > 0) addVouchers(backEnd, accountId, vale);
  if (kit) addKit(backEnd, accountId, kit);

  haul.gold += gold;
  haul.gems += gems;
  haul.tickets += tickets;
  haul.vouchers += vale;
  if (item) haul.things.push(asWritten(nameOfItem(item)));
  for (const { bonus } of completed) haul.things.push(asWritten(nameOfItem(bonus)));
  if (tag) haul.things.push(reason('pass.tag', { name: PASSE2_SEASON_TAGS[tag]?.label ?? tag }));
  if (kit) haul.things.push(reason('pass.kit', { s: kit[0], d: kit[1] }));
  for (const each of multi) pay(backEnd, accountId, each, payment);
}
