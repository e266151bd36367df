// The friends list: asking, answering, parting, and what each friend is doing.
import * as v from 'valibot';
import { type Account, accountById, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { nameField } from '../../http/fields';
import { defineReasons, type Reason, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { type Whereabouts, whereabouts } from '../../online/whereabouts';
import { tellFriendRequest } from '../../push/occasions';
import { DAY_MS, HOUR_MS } from '../../time/calendar';
import { isBlocked, strangersTo } from '../blocks';
import { conversationOf } from '../chat/channels';
import { nameChoicesOf } from '../nameChoices';
import { askForFriendship, endFriendship, friendIds, makeFriends, relationTo, requestIds } from './friendships';

/** Requests that wait for an answer take a place too. */
const MOST_FRIENDS = 100;
/** Whoever declines is not asked again and again. */
const ASKS = { ofOne: { max: 3, perMs: DAY_MS }, inAll: { max: 60, perMs: HOUR_MS } } as const;

/**
 * Holds good news as well as refusals: 'friend.sent' and 'friend.accepted' are returned and shown
 * with the list, the others are thrown. Words in braces are filled from the values given along.
 */
const reason = defineReasons({
  'friend.unknown': 'Não existe piloto com esse apelido.',
  'friend.self': 'Esse é você. Adicione outro piloto.',
  'friend.already': '{name} já é seu amigo.',
  'friend.sent': 'Pedido enviado para {name}.',
  'friend.accepted': 'Você e {name} agora são amigos.',
  'friend.full': 'Sua lista está cheia: cabem {max} amigos, contando os pedidos enviados.',
  'friend.otherFull': 'A lista de amigos de {name} está cheia.',
  'friend.tooMany': 'Você mandou muitos pedidos. Tente de novo mais tarde.',
  'friend.gone': 'Esse pedido não está mais aqui.',
  'friend.blocked': 'Não dá para mandar um pedido para {name}.',
});

/**
 * A refusal is thrown. What is returned is a message for the player, or null when the new list
 * says enough.
 */
type Act = (backEnd: BackEnd, account: Account, other: Account) => Reason | null;

const countOf = (backEnd: BackEnd, { id }: Account) => friendIds(backEnd, id).length;

/**
 * The relation decides what adding means. If the other has already asked, it accepts, so two
 * players who add each other become friends. If the own request still waits, the answer is the
 * same 'sent' as for a new one, but nothing is written, counted or pushed again.
 */
function add(backEnd: BackEnd, account: Account, other: Account): Reason {
  const { name } = other;
  const relation = relationTo(backEnd, account.id, other.id);
  if (relation === 'self') throw refuse(reason('friend.self'));
  if (relation === 'friend') throw refuse(reason('friend.already', { name }));
  if (relation === 'in') return accept(backEnd, account, other);
  if (relation === 'none') ask(backEnd, account, other);
  return reason('friend.sent', { name });
}

/**
 * Everything that can refuse comes before the request is written and the other player is told.
 */
function ask(backEnd: BackEnd, account: Account, other: Account): void {
  if (isBlocked(backEnd, account.id, other.id)) throw refuse(reason('friend.blocked', { name: other.name }));
  const { tally } = backEnd;
  const waiting = requestIds(backEnd, account.id).outgoing.length;
  // With 70 friends and 30 requests waiting the 100 places are taken, and the next request is
  // refused. Of the other player only the friends are counted, not what they have asked.
  if (countOf(backEnd, account) + waiting >= MOST_FRIENDS) throw refuse(reason('friend.full', { max: MOST_FRIENDS }));
  if (countOf(backEnd, other) >= MOST_FRIENDS) throw refuse(reason('friend.otherFull', { name: other.name }));
  const keys = { ofOne: `friend ask ${account.id} ${other.id}`, inAll: `friend asks ${account.id}` };
  // Counted last, so a request refused for a block or a full list uses up no try. The limit for
  // one player is taken first; once it refuses, `||` leaves the hourly one untouched.
  if (!tally.take(keys.ofOne, ASKS.ofOne) || !tally.take(keys.inAll, ASKS.inAll)) {
    throw refuse(reason('friend.tooMany'), { status: 429 });
  }
  askForFriendship(backEnd, account.id, other.id);
  tellFriendRequest(backEnd, other.id, account.name);
}

/**
 * Reached by its own act and through `add`. The relation is asked again here because the act can
 * come for a request that was cancelled or never made, and that must not make a friendship.
 */
function accept(backEnd: BackEnd, account: Account, other: Account): Reason {
  const { name } = other;
  if (relationTo(backEnd, account.id, other.id) !== 'in') throw refuse(reason('friend.gone'));
  // Waiting requests do not count here: with 99 friends and one request sent, a player can ask
  // nobody else but can still accept.
  if (countOf(backEnd, account) >= MOST_FRIENDS) throw refuse(reason('friend.full', { max: MOST_FRIENDS }));
  if (countOf(backEnd, other) >= MOST_FRIENDS) throw refuse(reason('friend.otherFull', { name }));
  makeFriends(backEnd, account.id, other.id);
  return reason('friend.accepted', { name });
}

/** Repeated, or crossing the other's answer, it does no harm. */
function endIf(expected: ReturnType<typeof relationTo>): Act {
  return (backEnd, account, other) => {
    // Each act ends only the relation it was meant for. A cancel that arrives after the other has
    // accepted finds 'friend' instead of 'out' and leaves the new friendship standing.
    if (relationTo(backEnd, account.id, other.id) !== expected) return null;
    endFriendship(backEnd, account.id, other.id);
    // Whoever watches the other's drive or has their conversation open is looked at again once the
    // change is saved, so that the review goes by the relation as it now is.
    backEnd.store.afterCommit(() => {
      backEnd.relay.reviewViewers(account.id, other.id);
      backEnd.chat.review(conversationOf(account.id, other.id));
    });
    return null;
  };
}

const ACTS = { add, accept, decline: endIf('in'), cancel: endIf('out'), remove: endIf('friend') } as const;

/**
 * Builds the whole list anew from the store. A friend who is in the strangers' set is shown as
 * offline, whatever they are doing, and their whereabouts are not even asked.
 */
function friendsView(backEnd: BackEnd, { id }: Account) {
  const names = (ids: readonly number[]) => ids.map((each) => accountById(backEnd, each).name);
  const strangers = strangersTo(backEnd, id);
  const friends = friendIds(backEnd, id).map((friendId) => {
    const friend = accountById(backEnd, friendId);
    const { cc } = nameChoicesOf(backEnd, friendId);
    const where: Whereabouts = strangers.has(friendId) ? { st: 'off' } : whereabouts(backEnd, friend, id);
    return { name: friend.name, cc, ...where };
  });
  // False becomes 0 and true 1, so whoever is not 'off' comes first. Within each group names
  // follow Brazilian order, where accents do not push a name to the end.
  const rank = ({ st }: (typeof friends)[number]) => Number(st === 'off');
  friends.sort((a, b) => rank(a) - rank(b) || a.name.localeCompare(b.name, 'pt-BR'));
  const { incoming, outgoing } = requestIds(backEnd, id);
  return { friends, incoming: names(incoming), outgoing: names(outgoing), max: MOST_FRIENDS };
}

export const friendRoutes = {
  'GET /api/friends': route({ handle: ({ backEnd, account }) => friendsView(backEnd, account) }),

  // Never a 404: the game would take it to mean that there are no friends yet at all.
  'POST /api/friends': route({
    body: v.object({ act: v.picklist(['add', 'accept', 'decline', 'cancel', 'remove']), name: nameField }),
    handle({ backEnd, account, body: { act, name } }) {
      const other = accountByName(backEnd, name);
      if (!other) throw refuse(reason('friend.unknown'));
      const msg = ACTS[act](backEnd, account, other);
      // The list is read after the act, so it already shows the change, and a null message adds no
      // field.
      return { ...friendsView(backEnd, account), ...(msg && worded({ msg })) };
    },
  }),
};
