// Gifts between friends: an item of the shop, paid by the sender, that waits in the friend's mailbox.
import * as v from 'valibot';
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import { giftable } from '@/economy/gifts/giftKinds';
import type { GiftEntry, GiftList } from '@/economy/gifts/giftRecords';
import { type Account, accountById, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { featuresField, nameField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import { fileReport } from '../../online/reports';
import { catalogueEntry, entryOwned } from '../../shop/catalogue';
import { giveGoods } from '../../shop/goods';
import { pricesNow } from '../../shop/reducedPrices';
import { tellNews } from '../../social/feed/news';
import { friendsSince } from '../../social/friends/friendships';
import { DAY_MS, dayStart } from '../../time/calendar';
import { ownedItems } from '../../wallet/items';
import { sendLetter } from '../letters';
import { spendOnOthers } from '../welcomeLetter';
import { addGift, type Gift, giftById, giftsOf, giftView, sentSince, settleGift, whyOfGift } from './gifts';

/**
 * perDay counts gifts per sender, days is how long a gift can wait, msgMax is in characters, and
 * friendDays is the least age of the friendship. list sends all but the last to the client.
 */
const GIFT_RULES = { perDay: 3, days: 7, msgMax: 60, friendDays: 3 } as const;
const MOST_SHOWN = 30;

const reason = defineReasons({
  'gift.noFriend': 'Só dá para dar presentes a amigos.',
  'gift.newFriend': 'Vocês precisam ser amigos há {days} dias.',
  'gift.item': 'Esse item não pode ser dado de presente.',
  'gift.changed': 'O preço mudou: agora são {gems} diamantes. Confira e toque de novo.',
  'gift.perDay': 'Você já mandou {max} presentes hoje. Volte amanhã!',
  'gift.msg': 'A mensagem não passa no filtro. Escreva sem telefone, @, links ou palavrões.',
  'gift.gone': 'Esse presente não está mais disponível.',
  'gift.late': 'Esse presente já foi aberto ou recusado, e não dá mais para cancelar.',
  'gift.title': 'Presente de {name}',
  'gift.text': '{name} mandou um presente para você.',
});

const idField = text(16);
const ACTS = v.variant('act', [
  v.object({ act: v.literal('list'), ft: featuresField }),
  v.object({
    act: v.literal('send'),
    to: nameField,
    item: text(64),
    /** In gems, as the player saw it. It may have changed since. */
    price: v.optional(v.number()),
    msg: v.optional(v.pipe(text(256), v.trim()), ''),
    /** The client's key for this gift. */
    rid: v.optional(text(64)),
    ft: featuresField,
  }),
  v.object({ act: v.picklist(['cancel', 'accept', 'decline', 'report']), id: idField, ft: featuresField }),
]);

type Order = v.InferOutput<typeof ACTS>;

/** Each act answers its own part of it. */
interface GiftReply extends Partial<GiftList> {
  gift?: GiftEntry;
  /** The names of what was received. */
  got?: string[];
  /** What it costs now, where the player saw another price. */
  price?: number;
  /** The gems that went back to the player. */
  back?: number;
  /** The request had been carried out before. */
  repeat?: boolean;
}

/**
 * Counts from the start of the current day, not over the past 24 hours, so the allowance returns
 * when the day changes.
 */
function sentToday(backEnd: BackEnd, { id }: Account): number {
  return sentSince(backEnd, id, dayStart(backEnd.clock.now()));
}

function list(backEnd: BackEnd, account: Account): GiftList {
  const { received, sent } = giftsOf(backEnd, account.id, MOST_SHOWN);
  const { perDay, days, msgMax } = GIFT_RULES;
  return {
    in: received.map((gift) => giftView(backEnd, gift)),
    out: sent.map((gift) => giftView(backEnd, gift)),
    items: pricesNow(backEnd)
      .catalog.filter(giftable)
      .map(({ id }) => id),
    limits: { sentToday: sentToday(backEnd, account), perDay, days, msgMax },
  };
}

/**
 * An unknown name and a player who is no friend get the same refusal, because since is empty in
 * both cases. A friendship of two and a half days is still too new; at exactly three days it
 * passes.
 */
function friendCalled(backEnd: BackEnd, account: Account, name: string): Account {
  const friend = accountByName(backEnd, name);
  const since = friend && friendsSince(backEnd, account.id, friend.id);
  if (!since) throw refuse(reason('gift.noFriend'), { status: 403 });
  if (backEnd.clock.now() - since < GIFT_RULES.friendDays * DAY_MS) {
    throw refuse(reason('gift.newFriend', { days: GIFT_RULES.friendDays }), { status: 403 });
  }
  return friend;
}

/**
 * Makes all its own checks before it writes anything. Then the gift is stored, the sender pays,
 * and the friend gets a letter. The gift has to come first, because its id goes into the reason
 * for the payment and the source of the letter.
 */
function send(backEnd: BackEnd, account: Account, order: Extract<Order, { act: 'send' }>): GiftReply {
  const { perDay, days, msgMax } = GIFT_RULES;
  const friend = friendCalled(backEnd, account, order.to);
  // Looked up in today's prices, so a reduction in force is what the sender pays.
  const entry = pricesNow(backEnd).catalog.find(({ id }) => id === order.item);
  // Cut before the filter runs, so the text that is checked is exactly the text that is stored.
  // The request may bring up to 256 characters, of which 60 remain.
  const msg = order.msg.slice(0, msgMax);
  // An item missing from the catalogue and one without a price in gems both end here, so price
  // below is never zero.
  if (!entry?.gems || !giftable(entry)) throw refuse(reason('gift.item'));
  // With three gifts sent today, the fourth is refused.
  if (sentToday(backEnd, account) >= perDay) throw refuse(reason('gift.perDay', { max: perDay }), { status: 429 });
  if (msg && chatBlockReason(msg)) throw refuse(reason('gift.msg'));

  const price = entry.gems;
  // A client that names no price pays the current one. If it names 100 and the item now costs 120,
  // the refusal carries 120, so the player can confirm the new price.
  if (order.price !== undefined && order.price !== price) {
    throw refuse(reason('gift.changed', { gems: price }), { status: 409, price });
  }
  const ends = backEnd.clock.now() + days * DAY_MS;
  const id = addGift(backEnd, { accountId: account.id, toId: friend.id, item: entry.id, price, msg, ends });
  spendOnOthers(backEnd, account.id, price, whyOfGift(id));
  const { name } = account;
  sendLetter(backEnd, friend.id, {
    source: whyOfGift(id),
    from: name,
    title: reason('gift.title', { name }),
    text: reason('gift.text', { name }),
    gift: { id: String(id), from: name, ...(msg && { msg }) },
  });
  // Read back from the store, so the sender sees the gift as it was recorded.
  return { gift: giftView(backEnd, giftOf(backEnd, id)) };
}

/**
 * Throws instead of returning nothing, so callers can go on with a gift that exists.
 */
function giftOf(backEnd: BackEnd, id: number): Gift {
  const gift = giftById(backEnd, id);
  if (!gift) throw refuse(reason('gift.gone'), { status: 410 });
  return gift;
}

/** Whoever has the item already sends it back. */
function accept(backEnd: BackEnd, gift: Gift): GiftReply {
  const { id, toId, item } = gift;
  const entry = catalogueEntry(item);
  // An item that has left the catalogue is treated like one already owned: nothing is given, and
  // the gift is settled as returned.
  if (!entry || entryOwned(entry, ownedItems(backEnd, toId))) {
    return { gift: giftView(backEnd, settleGift(backEnd, gift, 'returned')) };
  }
  // carryOut lets only pending gifts through to this point, so accepting a second time doesn't
  // give the goods again.
  giveGoods(backEnd, toId, entry, whyOfGift(id));
  tellNews(backEnd, toId, { t: 'gift', item, itemName: entry.name });
  return { gift: giftView(backEnd, settleGift(backEnd, gift, 'accepted')), got: [entry.name] };
}

/**
 * Cancelling twice is allowed: the second call settles nothing, but still answers with the gift
 * and the amount, marked as a repeat. Any other settled state is too late.
 */
function cancel(backEnd: BackEnd, gift: Gift): GiftReply {
  const repeat = gift.state === 'cancelled';
  if (!repeat && gift.state !== 'pending') throw refuse(reason('gift.late'), { status: 409 });
  const cancelled = repeat ? gift : settleGift(backEnd, gift, 'cancelled');
  // The amount is the price stored with the gift, not what the item costs today.
  return { gift: giftView(backEnd, cancelled), back: gift.price, repeat };
}

/**
 * Reports the sender, with the gift's message as the line in question. The gift keeps its state,
 * so the receiver can still accept or decline it afterwards.
 */
function report({ backEnd, account, address }: RouteRequest, { accountId, msg }: Gift): GiftReply {
  const target = { name: accountById(backEnd, accountId).name, accountId, place: 'gift' };
  const fault = fileReport(backEnd, { accountId: account.id, address }, { target, why: 'other', line: msg });
  if (fault) throw refuse(fault, { status: 429 });
  return {};
}

/**
 * Listing and sending need no existing gift and leave early. The other acts share the lookup, the
 * check of whose gift it is, and then the check of its state.
 */
function carryOut(request: RouteRequest<Order>): GiftReply {
  const { backEnd, account, body: order } = request;
  if (order.act === 'list') return list(backEnd, account);
  if (order.act === 'send') return send(backEnd, account, order);

  // An id that is no number, such as abc, becomes 0 instead of NaN before the lookup.
  const gift = giftOf(backEnd, Number(order.id) || 0);
  // Cancelling belongs to the sender; accepting, declining and reporting belong to the receiver.
  const isMine = account.id === (order.act === 'cancel' ? gift.accountId : gift.toId);
  // The same answer as for a gift that doesn't exist, so a stranger can't learn which ids are in
  // use.
  if (!isMine) throw refuse(reason('gift.gone'), { status: 410 });
  if (order.act === 'report') return report(request, gift);
  // Handled before the check for pending, because cancel has its own answers for a repeat and for
  // a gift already settled.
  if (order.act === 'cancel') return cancel(backEnd, gift);
  // The first answer may have been lost, or the gift is gone: its state tells.
  if (gift.state !== 'pending') return { gift: giftView(backEnd, gift), repeat: true };
  if (order.act === 'accept') return accept(backEnd, gift);
  return { gift: giftView(backEnd, settleGift(backEnd, gift, 'declined')) };
}

export const giftRoutes = {
  'POST /api/gift': route({
    body: ACTS,
    // Only sending creates something new and needs the client's key. For the acts on an existing
    // gift, its stored state shows whether they were carried out before.
    once: (order) => (order.act === 'send' ? order.rid : undefined),
    answersUser: true,
    handle: carryOut,
  }),
};
