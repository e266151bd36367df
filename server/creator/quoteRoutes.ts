// What a creator's code would change about a top-up, told while the player types it.
import * as v from 'valibot';
import type { CreatorQuote } from '@/shop/catalogue/paymentRecords';
import { accountById } from '../account/accounts';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { centsFor, paidProduct } from '../shop/payments/products';
import { topUpFields } from '../shop/payments/topUps';
import { MINUTE_MS } from '../time/calendar';
import { CREATOR_RULES } from './creators';
import { supportOf } from './supports';
import { buyerBonus, creatorForTopUp } from './topUpShares';

/**
 * Two refusals: a product that is not gems, and a typed code that leads to no creator for this
 * player.
 */
const reason = defineReasons({
  'quote.onlyGems': 'Códigos de criador valem só para diamantes.',
  'quote.unknown': 'Esse código não existe ou não vale para você.',
});

/**
 * Works out the price and bonus without recording a top-up. The limit of 60 a minute leaves room
 * for a request at every few keystrokes.
 */
export const quoteRoutes = {
  'POST /api/creator/quote': route({
    body: v.object({ item: text(64), code: v.optional(text(32), '') }),
    limit: { max: 60, perMs: MINUTE_MS },
    handle({ backEnd, account, body: { item, code }, address }): CreatorQuote {
      const entry = paidProduct(backEnd, item);
      if (entry?.kind !== 'coins') throw refuse(reason('quote.onlyGems'));
      const creator = creatorForTopUp(backEnd, { account, dev: '', address }, code);
      // An empty code is no mistake: the answer is then a plain quote with `valid` false and no
      // bonus.
      if (!creator && code) throw refuse(reason('quote.unknown'));

      const { firstCoins: first } = topUpFields(backEnd, account.id);
      const support = creator && supportOf(backEnd, account.id);
      // The creator's bonus does not add to the first top-up: while `first` holds, both the
      // percentage and the gems are 0.
      const bonusPct = creator && !first ? CREATOR_RULES.buyerBonus : 0;
      const bonusGems = bonusPct > 0 ? buyerBonus(entry.amount ?? 0) : 0;
      // Present only for a supporter whose creator has gifts, which a creator who is no partner
      // lacks.
      const apoio =
        support && creator.gifts
          ? { name: accountById(backEnd, creator.accountId).name, until: support.until, pct: bonusPct, gems: bonusGems }
          : undefined;
      // `price` is worked out in cents and told in whole units, so 1990 becomes 19.9, while `list`
      // is the catalogue's price as it stands.
      return {
        valid: creator !== undefined,
        code: creator?.code ?? '',
        price: centsFor(backEnd, account.id, entry, creator !== undefined) / 100,
        list: entry.price ?? 0,
        off: 0,
        linked: support !== undefined,
        first,
        bonusPct,
        bonusGems,
        apoio,
      };
    },
  }),
};
