// Changing a nickname: free the first time, then for gems, and never twice in a week.
import * as v from 'valibot';
import { numberIn } from '@/base/fields';
import type { BackEnd } from '../../BackEnd';
import { nameField, wholeNumber } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { launchSwitches, switchOn } from '../../status/switches';
import { DAY_MS, dateText } from '../../time/calendar';
import { spend, walletOf } from '../../wallet/ledger';
import { type Account, updateAccount } from '../accounts';
import { checkNewName } from '../credentials';
import { keepFormerName, lastRenameAt } from './formerNames';

const RENAME = { gems: 50, waitMs: 7 * DAY_MS } as const;

const reason = defineReasons({
  'rename.off': 'Trocar o apelido ainda não está liberado.',
  'rename.same': 'Esse já é o seu apelido.',
  'rename.wait': 'Você trocou de apelido há pouco. Dá para trocar de novo em {when@brt}.',
  'rename.price': 'O preço mudou. Confira e tente de novo.',
});

/** A name that staff took away is replaced at once, and for nothing. The switch `renamePromo` sets a lower price. */
function renameOffer(backEnd: BackEnd, account: Account) {
  const lastAt = account.nameBlocked ? null : lastRenameAt(backEnd, account.id);
  const full = RENAME.gems;
  if (lastAt === null) return { free: true, price: 0, promo: false, full, next: 0 };
  const price = Math.round(numberIn(launchSwitches(backEnd).renamePromo, 1, full, full));
  return { free: false, price, promo: price < full, full, next: lastAt + RENAME.waitMs };
}

export const renameRoutes = {
  'GET /api/rename': route({
    handle: ({ backEnd, account, now }) => ({
      enabled: switchOn(backEnd, 'rename'),
      rename: renameOffer(backEnd, account),
      gems: walletOf(backEnd, account.id).gems,
      now,
    }),
  }),

  'POST /api/rename': route({
    body: v.object({ name: nameField, price: wholeNumber(0, 1_000_000) }),
    answersUser: true,
    handle({ backEnd, account, body, now }) {
      const offer = renameOffer(backEnd, account);
      if (!switchOn(backEnd, 'rename')) throw refuse(reason('rename.off'), { status: 403 });
      if (offer.next > now) throw refuse(reason('rename.wait', { when: dateText(offer.next) }), { rename: offer });
      if (body.price !== offer.price) throw refuse(reason('rename.price'), { status: 409, rename: offer });
      const name = checkNewName(backEnd, body.name, account.nameBlocked ? undefined : account.id);
      if (name === account.name) throw refuse(reason('rename.same'));

      spend(backEnd, account.id, 'gems', offer.price, 'account:rename');
      // The neutral name that stood in for a removed one is nobody's.
      if (!account.nameBlocked) keepFormerName(backEnd, account);
      updateAccount(backEnd, account.id, { name, nameBlocked: false });
      return {};
    },
  }),
};
