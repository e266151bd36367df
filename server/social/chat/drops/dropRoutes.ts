// Making a giveaway, looking at one, and claiming it.
import * as v from 'valibot';
import { giftable } from '@/economy/gifts/giftKinds';
import { DROP_LEAST_MINUTES, DROP_MOST } from '@/social/chat/chatRecords';
import { type Account, isStaffLead } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { deviceField, text, wholeNumber } from '../../../http/fields';
import { refuse, worded } from '../../../http/reasons';
import { route } from '../../../http/route';
import { catalogueEntry } from '../../../shop/catalogue';
import { channelCalled, closedFor } from '../channels';
import { addDrop, claimDrop, dropById, dropReason, dropView, IN_ROOM } from './drops';

const dropId = text(24);

/** Whether the giveaway is for those among whom the account is. */
function reaches(backEnd: BackEnd, name: string, accountId: number): boolean {
  // `IN_ROOM` is no channel of the chat and passes by its name alone: there, knowing the id is
  // enough. Otherwise the channel must exist and `closedFor` must give no reason against the
  // account.
  const channel = channelCalled(name);
  return name === IN_ROOM || (channel !== null && closedFor(backEnd, channel, accountId) === null);
}

/**
 * `amount` and `item` both have defaults because only one of them is needed, depending on `kind`;
 * `createDrop` checks that one. `minDays` begins at 1, so no giveaway made here can be claimed by
 * an account younger than a day.
 */
const newDrop = v.object({
  act: v.literal('create'),
  ch: text(40),
  kind: v.picklist(['gems', 'item']),
  amount: v.optional(wholeNumber(0, DROP_MOST.gems), 0),
  item: v.optional(text(40), ''),
  n: wholeNumber(1, DROP_MOST.winners),
  minutes: wholeNumber(DROP_LEAST_MINUTES, DROP_MOST.minutes),
  minDays: v.optional(wholeNumber(1, DROP_MOST.days), 1),
  minRuns: v.optional(wholeNumber(0, DROP_MOST.runs), 0),
  minKm: v.optional(wholeNumber(0, DROP_MOST.km), 0),
});

/** Answers its id. */
function createDrop(backEnd: BackEnd, account: Account, wish: v.InferOutput<typeof newDrop>): string {
  const { ch: channel, kind, amount, item, n: winners, minutes, minDays, minRuns, minKm } = wish;
  // Comes first, so that others learn nothing about channels or items from the refusal.
  if (!isStaffLead(account)) throw refuse(dropReason('drop.staff'), { status: 403 });
  // Conversations of two are refused by their prefix, even to somebody who takes part in one and
  // whom `reaches` would let through.
  if (channel.startsWith('dm-') || !reaches(backEnd, channel, account.id)) throw refuse(dropReason('drop.channel'));
  const entry = kind === 'item' ? catalogueEntry(item) : undefined;
  if (kind === 'item' && !(entry && giftable(entry))) throw refuse(dropReason('drop.noItem'));
  // An omitted amount has become 0 by now and ends here too.
  if (kind === 'gems' && amount === 0) throw refuse(dropReason('drop.noGems'));
  // Blanks the field of the other kind, whatever was sent in it. `dropView` and `claimDrop` tell
  // the kinds apart by the item, so a leftover item would turn a giveaway of gems into one of
  // goods.
  const prize = kind === 'item' ? { gems: 0, item } : { gems: amount, item: '' };
  const id = addDrop(backEnd, account.id, { channel, ...prize, winners, minutes, minDays, minRuns, minKm });
  // The line carries only the id, and whoever shows it looks up the rest, so the row has to be
  // there first.
  if (channel !== IN_ROOM) backEnd.chat.post({ channel, accountId: account.id, kind: 'd', card: { drop: id } });
  return id;
}

export const dropRoutes = {
  'POST /api/drop': route({
    body: v.variant('act', [
      newDrop,
      v.object({ act: v.literal('claim'), id: dropId, dev: deviceField }),
      v.object({ act: v.literal('view'), id: dropId }),
    ]),
    answersUser: true,
    handle({ backEnd, account, session, body }) {
      if (body.act === 'create') {
        return { drop: dropView(backEnd, createDrop(backEnd, account, body), account.id) };
      }
      const drop = dropById(backEnd, body.id);
      // A giveaway in a channel closed to the player is answered just like one that does not
      // exist.
      if (!drop || !reaches(backEnd, drop.channel, account.id)) throw refuse(dropReason('drop.gone'));
      if (body.act === 'view') return { drop: dropView(backEnd, drop.id, account.id) };

      // A game that cannot keep an id for its device is known by the one of its sign-in.
      const claim = claimDrop(backEnd, drop, account, body.dev || session.dev);
      // Read again after the claim, as `drop` still holds the old count. A refusal carries it as
      // well, so the card can show the present state.
      const view = dropView(backEnd, drop.id, account.id);
      if (!claim.ok) throw refuse(claim.why, { drop: view });
      // Waits for the commit, so that nobody hears of a claim that is then rolled back. A repeated
      // claim is told too, with an unchanged count.
      backEnd.store.afterCommit(() => backEnd.chat.tell(drop.channel, { t: 'drop', id: drop.id, c: view?.c ?? 0 }));
      return { drop: view, already: claim.already, ...(claim.msg && worded({ msg: claim.msg })) };
    },
  }),
};
