// What the community panel asks for beside its sockets: the player's own settings and blocks, the conversations with
// friends, and the mentions that came while they were away.
import * as v from 'valibot';
import type { ChatSettings } from '@/social/chat/chatRecords';
import { type Account, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { nameField, text } from '../../http/fields';
import { refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { blockedNames } from '../blocks';
import { invitesOf } from '../clans/clanCalls';
import { clanOf } from '../clans/clans';
import { areFriends } from '../friends/friendships';
import { blockByName } from './blockActs';
import { authorsOf, chatChoicesOf, chatTags, saveChatChoices } from './chatAuthors';
import { chatReason } from './chatTexts';
import { conversationsOf, markRead, unreadConversations } from './conversations';
import { latestNotice, markMentionsSeen, mentionsOf, unseenMentions } from './lines/chatMentions';

/**
 * The answer to reading the settings and to changing them alike. It is put together anew each
 * time, so that after a change the panel shows what now holds and not what it asked for.
 */
function settingsOf(backEnd: BackEnd, account: Account): { chat: ChatSettings } {
  const { clanTag } = chatChoicesOf(backEnd, account.id);
  const clan = clanOf(backEnd, account.id);
  return {
    chat: {
      tags: chatTags(backEnd, account),
      tag: authorsOf(backEnd, [account.id]).get(account.id)?.tg ?? '',
      clanTag,
      clan: clan && { id: clan.id, name: clan.name, tag: clan.tag, color: clan.color, icon: clan.icon },
      blocks: blockedNames(backEnd, account.id),
      dm: unreadConversations(backEnd, account.id),
      invites: invitesOf(backEnd, account.id).length,
    },
  };
}

export const chatRoutes = {
  'GET /api/chat': route({ handle: ({ backEnd, account }) => settingsOf(backEnd, account) }),

  'POST /api/chat': route({
    body: v.variant('act', [
      v.object({ act: v.literal('settings'), tag: v.optional(text(32)), clanTag: v.optional(v.boolean()) }),
      v.object({ act: v.picklist(['block', 'unblock']), name: nameField }),
    ]),
    // Both acts either throw a refusal or end in the fresh settings below. A refused tag leaves
    // `clanTag` unsaved as well, because the check comes before the one save.
    handle({ backEnd, account, body }) {
      if (body.act === 'settings') {
        const { tag, clanTag } = body;
        // An absent or empty tag skips the check; any other must be among those that the account
        // may wear at this moment.
        if (tag && !chatTags(backEnd, account).includes(tag)) throw refuse(chatReason('chat.notYourTag'));
        // Only fields that were sent get in, since the tests are against undefined and not for
        // truth: `{ clanTag: false }` stays `{ clanTag: false }` and switches it off, while an
        // absent tag adds no key.
        const changes = { ...(tag !== undefined && { tag }), ...(clanTag !== undefined && { clanTag }) };
        saveChatChoices(backEnd, account.id, changes);
      } else {
        // Answers a reason if it could not be done, and nothing otherwise.
        const why = blockByName(backEnd, account, body.name, body.act);
        if (why) throw refuse(why);
      }
      return settingsOf(backEnd, account);
    },
  }),

  'GET /api/dm': route({
    // The count of unseen mentions comes along with the list, which spares the panel a second
    // request.
    handle: ({ backEnd, account }) => ({
      list: conversationsOf(backEnd, account.id),
      mn: unseenMentions(backEnd, account.id),
    }),
  }),

  'POST /api/dm': route({
    body: v.object({ act: v.literal('seen'), name: nameField }),
    handle({ backEnd, account, body }) {
      const friend = accountByName(backEnd, body.name);
      // An unknown name and a player who is no friend get the same refusal, so the answer does not
      // tell whether such an account exists.
      if (!friend || !areFriends(backEnd, account.id, friend.id)) throw refuse(chatReason('chat.notFriends'));
      markRead(backEnd, account.id, friend.id);
      // Counted after the mark is set, so the conversation just read is no longer among them.
      return { unread: unreadConversations(backEnd, account.id) };
    },
  }),

  'GET /api/mentions': route({
    handle: ({ backEnd, account }) => ({
      list: mentionsOf(backEnd, account.id),
      all: latestNotice(backEnd, account.id),
    }),
  }),

  'POST /api/mentions': route({
    body: v.object({ act: v.literal('seen') }),
    // The body names no mention: the act concerns the account that is signed in, and there is
    // nothing to send back.
    handle({ backEnd, account }) {
      markMentionsSeen(backEnd, account.id);
      return {};
    },
  }),
};
