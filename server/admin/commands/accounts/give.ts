// A gift from staff. Money passes the ledger like any other.
import { isKnownTag, TAG_IDS } from '@/account/tags/tagStyles';
import { unpacked } from '../../../shop/catalogue';
import { NO_ADS_ITEM } from '../../../shop/moneyList';
import { grant, type Reward } from '../../../wallet/rewards';
import { type AdminCommand, countArgument, namedAccount, oneOfArgument } from '../../adminCommand';
import { itemArgument } from '../../itemArgument';
import { unknownName } from '../../nearNames';

const COUNTED = { gold: 'gold', gems: 'gems', spins: 'tickets', vip: 'vipDays' } as const;

export function rewardOf(what: string, value = ''): Reward {
  const kind = oneOfArgument(what, ['gold', 'gems', 'spins', 'vip', 'item', 'tag', 'noAds']);
  if (kind === 'noAds') return { item: NO_ADS_ITEM };
  if (kind === 'item') return { items: unpacked(itemArgument(value)) };
  if (kind !== 'tag') return { [COUNTED[kind]]: countArgument(value) };
  if (!isKnownTag(value)) throw unknownName('tag', value, TAG_IDS);
  return { tag: value };
}

export const give: AdminCommand = {
  usage: '<player> gold|gems|spins <amount> | vip <days> | item <kind:id> | tag <id> | noAds',
  about: 'Gives it at once, without a letter.',
  run(backEnd, [name, what, value = '']) {
    const account = namedAccount(backEnd, name);
    grant(backEnd, account.id, rewardOf(what, value), 'admin:give');
    return [`Gave ${account.name}: ${`${what} ${value}`.trim()}.`];
  },
};
