// Trading cones for a prize of the player's choice. Nothing is drawn, and cones cannot be bought.
import * as v from 'valibot';
import type { MeritPrize, MeritState } from '@/economy/spin/spinRecords';
import type { BackEnd } from '../../BackEnd';
import { nonceField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { nameOfItem } from '../../shop/itemNames';
import { tellNews } from '../../social/feed/news';
import { switchOn } from '../../status/switches';
import { spend } from '../../wallet/ledger';
import { grant } from '../../wallet/rewards';
import { MERIT_OFFERS, meritState, noteTrade } from './meritOffers';

const reason = defineReasons({
  'merit.off': 'Os Prêmios de Mérito não estão abertos agora.',
  'merit.notNow': 'Você não pode trocar por este prêmio agora.',
  'merit.pick': 'Escolha um dos prêmios da lista.',
});

/**
 * Open while the `merito` switch is on. The wheel's route refuses on that same switch, so one of
 * the two is closed at any moment.
 */
function checkOpen(backEnd: BackEnd): void {
  if (!switchOn(backEnd, 'merito')) throw refuse(reason('merit.off'), { status: 403 });
}

/** The refusals carry the state as it is, so that the page shows why. */
function trade(backEnd: BackEnd, accountId: number, id: string, pick: string): MeritPrize {
  const state = meritState(backEnd, accountId);
  const offer = MERIT_OFFERS.find((each) => each.id === id);
  const item = state.items.find((each) => each.id === id);
  // An unknown id and an offer that this player cannot take now get the same 409.
  if (!offer || !item?.ok) throw refuse(reason('merit.notNow'), { status: 409, ...state });
  // The pick must be among the options the state lists for this player. An empty list refuses
  // every pick, while an offer without a list ignores it.
  if (item.options && !item.options.some((option) => option.id === pick)) {
    throw refuse(reason('merit.pick'), { ...state });
  }

  const { name, cost, gold, vipDays } = offer;
  // Undefined for an offer without options, whatever pick was sent. The lines below take that to
  // mean gold or VIP.
  const chosen = item.options && pick;
  // Paying comes first: if it throws, nothing is granted and no trade is noted. Both wallet calls
  // give the same reason, such as `merit:` and the offer's id.
  spend(backEnd, accountId, 'tickets', cost, `merit:${id}`);
  grant(backEnd, accountId, { gold, vipDays, item: chosen }, `merit:${id}`);
  noteTrade(backEnd, accountId, id, chosen ?? '');
  if (!chosen) return gold ? { kind: 'gold', amount: gold, name, cost } : { kind: 'vip', days: vipDays, name, cost };
  // A choice of `paint:matte` gives the kind `paint` and, for the news, `matte`.
  const [kind, car] = chosen.split(':');
  tellNews(backEnd, accountId, { t: 'merit', car });
  return { kind, item: chosen, itemName: nameOfItem(chosen), name, cost };
}

export const meritRoutes = {
  'GET /api/merito': route({
    answersUser: true,
    handle({ backEnd, account }): MeritState {
      checkOpen(backEnd);
      return meritState(backEnd, account.id);
    },
  }),

  'POST /api/merito': route({
    body: v.object({ id: text(32), pick: v.optional(text(64), ''), nonce: nonceField }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body: { id, pick } }): MeritState & { prize: MeritPrize } {
      checkOpen(backEnd);
      const prize = trade(backEnd, account.id, id, pick);
      // Read again after the trade, since the state that `trade` checked is from before the
      // payment.
      return { prize, ...meritState(backEnd, account.id) };
    },
  }),
};
