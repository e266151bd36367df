// Supporting a partner creator: by a typed code, by the partner's link, or by saying yes to a suggestion.
import * as v from 'valibot';
import { type Account, accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { deviceField, text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { itemHeld } from '../shop/catalogue';
import { switchOn } from '../status/switches';
import { dateText } from '../time/calendar';
import { ownedItems } from '../wallet/items';
import { grant } from '../wallet/rewards';
import { CREATOR_RULES, type Creator, creatorByCode, creatorOf, isPartner } from './creators';
import { PARTNER_GIFTS } from './partnerGifts';
import { signedCarFor } from './signedCars';
import {
  beginSupport,
  decline,
  hasDeclined,
  lastSupportOf,
  markPickTaken,
  noteVisit,
  SUPPORT_WAYS,
  supportOf,
  visitedFrom,
} from './supports';

/** Per cent more gems on a supporter's first purchase of gems, and on each later one. */
const SUPPORT_BONUS = { bonusPct: CREATOR_RULES.buyerBonus, everyPct: CREATOR_RULES.buyerBonus } as const;

/**
 * `{when@brt}` is filled with the day on which the running support ends.
 */
const reason = defineReasons({
  'support.off': 'O apoio a criadores ainda não está liberado.',
  'support.unknown': 'Esse código não é de um criador parceiro.',
  'support.own': 'Não dá para apoiar o seu próprio código.',
  'support.bound': 'Você já apoia outro criador até {when@brt}.',
  'support.noPick': 'Esse item não está disponível para você.',
});

const codeField = text(32);
/**
 * Asked anew at each request. Only applying and link visits depend on it; the view, the pick and
 * the refusal of a suggestion go on without it.
 */
const programmeOn = (backEnd: BackEnd) => switchOn(backEnd, 'criadores2');

/** The partner, when the player could still be asked about them. */
function openPartner(backEnd: BackEnd, account: Account, creatorId: number | null | undefined): Creator | undefined {
  // Covers a player without an inviter or a visit, one's own code, and a partner already declined.
  if (!creatorId || creatorId === account.id || hasDeclined(backEnd, account.id, creatorId)) return undefined;
  const creator = creatorOf(backEnd, creatorId);
  // A partner whose code was switched off since the invitation or visit is dropped here.
  return isPartner(creator) ? creator : undefined;
}

/** The field of the user record: a player whom a partner invited has that partner's code waiting. */
export function supportFields(backEnd: BackEnd, account: Account) {
  // Once lastSupportOf finds a support, the invitation no longer waits and the field is empty.
  const inviter = openPartner(backEnd, account, account.invitedBy);
  return { apoioPend: inviter && !lastSupportOf(backEnd, account.id) ? inviter.code : '' };
}

/**
 * The partner's gifts with a mark on those the player holds. The list is empty without a support
 * or after the pick. Both the view and the pick route use it, so nothing can be picked that was
 * not offered.
 */
function waitingGifts(backEnd: BackEnd, accountId: number) {
  const support = supportOf(backEnd, accountId);
  // Read from the partner's present gifts, so a change by the staff also reaches supporters who
  // have not picked yet.
  const offered = support && !support.pickTaken ? creatorOf(backEnd, support.creatorId)?.gifts : null;
  const owned = ownedItems(backEnd, accountId);
  // The order is that of PARTNER_GIFTS, not that in which the partner's gifts were named.
  return PARTNER_GIFTS.filter(({ key }) => offered?.includes(key)).map((gift) => ({
    ...gift,
    owned: itemHeld(gift.key, owned),
  }));
}

/**
 * The whole state of the programme for one player. The routes build it after their changes, so
 * that the answer already shows them.
 */
function supportView(backEnd: BackEnd, account: Account, address: string) {
  const named = ({ accountId, code }: Creator) => ({ name: accountById(backEnd, accountId).name, code });
  const own = creatorOf(backEnd, account.id);
  const support = supportOf(backEnd, account.id);
  const supported = support && creatorOf(backEnd, support.creatorId);
  // A running support rules out a suggestion. Otherwise the partner comes from a visit noted for
  // this address, possibly made before the player logged in.
  const suggested = support ? undefined : openPartner(backEnd, account, visitedFrom(backEnd, address));
  const items = waitingGifts(backEnd, account.id);
  const car = signedCarFor(backEnd, account.id);
  return {
    rules: { ...SUPPORT_BONUS, linkDays: CREATOR_RULES.linkDays },
    supporting: supported && {
      ...named(supported),
      ...SUPPORT_BONUS,
      v: supported.gifts ? 2 : 1,
      until: support.until,
      bonusUsed: support.bonusUsed,
    },
    partner: isPartner(own) ? { code: own.code } : undefined,
    // With nothing left to choose, the choice would open at every start.
    pick: supported && items.some(({ owned }) => !owned) ? { name: named(supported).name, items } : undefined,
    car: car && {
      id: car.id,
      name: car.name,
      gems: car.gems ?? 0,
      owned: itemHeld(car.id, ownedItems(backEnd, account.id)),
    },
    suggest: suggested && named(suggested),
  };
}

export const supportRoutes = {
  'GET /api/c2': route({
    handle: ({ backEnd, account, address }) => ({ apoio: supportView(backEnd, account, address) }),
  }),

  'POST /api/c2/apply': route({
    body: v.object({ code: codeField, via: v.picklist(SUPPORT_WAYS), dev: deviceField }),
    answersUser: true,
    // The checks go from the programme to the code, then to the player: switched on, a partner's
    // code, not one's own, and no other creator still supported.
    handle({ backEnd, account, body, address }) {
      if (!programmeOn(backEnd)) throw refuse(reason('support.off'));
      const creator = creatorByCode(backEnd, body.code);
      if (!isPartner(creator)) throw refuse(reason('support.unknown'));
      // A request that names no device is not compared, so it cannot match an owner whose device
      // is blank as well.
      const onOwnDevice = body.dev !== '' && body.dev === accountById(backEnd, creator.accountId).dev;
      if (creator.accountId === account.id || onOwnDevice) throw refuse(reason('support.own'));

      // Only a support for somebody else stands in the way, until its term ends.
      const running = supportOf(backEnd, account.id);
      if (running && running.creatorId !== creator.accountId) {
        throw refuse(reason('support.bound', { when: dateText(running.until) }), { status: 409 });
      }
      // The same partner's code again changes nothing and is no error. On day 10 of 60 it answers
      // `already: true`, and the support still ends on day 60.
      if (!running) beginSupport(backEnd, account.id, creator.accountId, body.via);
      return { already: running !== undefined, apoio: supportView(backEnd, account, address) };
    },
  }),

  'POST /api/c2/pick': route({
    body: v.object({ item: text(64) }),
    answersUser: true,
    handle({ backEnd, account, body, address }) {
      // An item that is not offered and one already held get the same refusal.
      const gift = waitingGifts(backEnd, account.id).find(({ key, owned }) => key === body.item && !owned);
      if (!gift) throw refuse(reason('support.noPick'));
      grant(backEnd, account.id, { item: gift.key }, 'creator:gift');
      // The grant alone would bar only this item, and the partner's other gifts could still be
      // picked. The mark closes the choice for this support.
      markPickTaken(backEnd, account.id);
      return { apoio: supportView(backEnd, account, address) };
    },
  }),

  'POST /api/c2/nao': route({
    body: v.object({ code: codeField }),
    handle({ backEnd, account, body }) {
      // An unknown code is passed over in silence. Partnership is not asked, so a no also counts
      // for a creator who is switched off at the moment.
      const creator = creatorByCode(backEnd, body.code);
      if (creator) decline(backEnd, account.id, creator.accountId);
      return {};
    },
  }),

  'POST /api/c2/hit': route({
    access: 'anyone',
    body: v.object({ code: codeField }),
    // Needs no account, since the link may be opened before logging in. The visit is kept under
    // the address, where supportView finds it later.
    handle({ backEnd, body, address }) {
      const on = programmeOn(backEnd);
      const creator = creatorByCode(backEnd, body.code);
      // A wrong code is an ordinary answer here, not a refusal, and `on` tells the page whether
      // the programme runs at all. No visit is noted in either case.
      if (!on || !isPartner(creator)) return { on, valid: false, name: '' };
      noteVisit(backEnd, address, creator.accountId);
      return { on, valid: true, name: accountById(backEnd, creator.accountId).name };
    },
  }),
};
