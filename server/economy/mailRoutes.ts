// Reading, collecting and throwing away letters.
import * as v from 'valibot';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { catalogueEntry } from '../shop/catalogue';
import type { Reward } from '../wallet/rewards';
import { claimLetter, deleteLetter, lettersOf, markRead } from './letters';

const ALL = '*';

const reason = defineReasons({ 'mail.gone': 'Esta carta não está mais no Correio.' });

/** With its things by the names that the shop gives them. It does not sell all that is given away. */
function rewardView({ item, items = [], ...rest }: Reward) {
  const goods = [item, ...items].flatMap((id) => (id ? [{ id, name: catalogueEntry(id)?.name ?? '' }] : []));
  return { ...rest, goods };
}

const mailboxOf = (backEnd: BackEnd, accountId: number) =>
  lettersOf(backEnd, accountId).map(({ reward, ...letter }) => ({
    ...letter,
    ...(reward && { reward: rewardView(reward) }),
  }));

export const mailRoutes = {
  'GET /api/mail': route({ handle: ({ backEnd, account, now }) => ({ mail: mailboxOf(backEnd, account.id), now }) }),

  'POST /api/mail': route({
    body: v.object({ act: v.picklist(['read', 'claim', 'delete']), id: v.union([v.number(), v.literal(ALL)]) }),
    answersUser: true,
    handle({ backEnd, account, body: { act, id } }) {
      const letters = lettersOf(backEnd, account.id).filter((letter) => id === ALL || letter.id === id);
      if (id !== ALL && letters.length === 0) throw refuse(reason('mail.gone'));

      const got = act === 'claim' ? letters.flatMap((letter) => claimLetter(backEnd, account.id, letter) ?? []) : [];
      if (act === 'read') for (const letter of letters) markRead(backEnd, letter);
      if (act === 'delete') for (const letter of letters) if (id !== ALL || letter.read) deleteLetter(backEnd, letter);
      return { got: got.map(rewardView), mail: mailboxOf(backEnd, account.id) };
    },
  }),
};
