// Reading, collecting and throwing away letters.
import * as v from 'valibot';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { nameOfItem } from '../shop/itemNames';
import type { Reward } from '../wallet/rewards';
import { claimLetter, deleteLetter, lettersOf, markRead } from './letters';

const ALL = '*';

const reason = defineReasons({ 'mail.gone': 'Esta carta não está mais no Correio.' });

/** With its things by their names, as far as they have one. */
function rewardView({ item, items = [], ...rest }: Reward) {
  // An item without a name comes back from nameOfItem as its own id, which is shown as an empty
  // name.
  const nameOf = (id: string): string => {
    const name = nameOfItem(id);
    return name === id ? '' : name;
  };
  const goods = [item, ...items].flatMap((id) => (id ? [{ id, name: nameOf(id) }] : []));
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
      // Only the account's own letters are searched, so another player's id is refused as gone.
      // With '*' an empty mailbox is no error and simply changes nothing.
      const letters = lettersOf(backEnd, account.id).filter((letter) => id === ALL || letter.id === id);
      if (id !== ALL && letters.length === 0) throw refuse(reason('mail.gone'));

      // claimLetter answers null for a letter without a reward or one collected before, and those
      // drop out of the list.
      const got = act === 'claim' ? letters.flatMap((letter) => claimLetter(backEnd, account.id, letter) ?? []) : [];
      if (act === 'read') for (const letter of letters) markRead(backEnd, letter);
      // With '*' unread letters stay, while one named by its id goes even unread. Either way
      // deleteLetter keeps what still holds an uncollected reward or an unopened gift.
      if (act === 'delete') for (const letter of letters) if (id !== ALL || letter.read) deleteLetter(backEnd, letter);
      return { got: got.map(rewardView), mail: mailboxOf(backEnd, account.id) };
    },
  }),
};
