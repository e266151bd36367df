// The doll that stands for a player, wherever they sign in.
import * as v from 'valibot';
import { layChanges } from '@/base/layChanges';
import { stripLockedAvatar } from '@/social/avatar/avatarPieces';
import { type AvatarRecord, sanitizeAvatar } from '@/social/avatar/avatarRecord';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { ownedItems } from '../wallet/items';

const reason = defineReasons({ 'avatar.bad': 'Esse boneco não pôde ser lido.' });

/** For the user record; without a doll, nothing. */
export function avatarFields({ store }: BackEnd, accountId: number): { avatar?: AvatarRecord } {
  const row = store.get<{ avatar: unknown }>`SELECT avatar FROM avatars WHERE account_id = ${accountId}`;
  const avatar = sanitizeAvatar(row?.avatar);
  return avatar ? { avatar } : {};
}

export const avatarRoutes = {
  'POST /api/avatar': route({
    body: v.object({ avatar: v.looseObject({}), was: v.optional(v.looseObject({})) }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      const sent = sanitizeAvatar(body.avatar);
      if (!sent) throw refuse(reason('avatar.bad'));
      const was = sanitizeAvatar(body.was);
      const { avatar: now } = avatarFields(backEnd, account.id);
      const wanted = was && now ? layChanges(now, was, sent) : sent;
      const avatar = stripLockedAvatar(wanted, ownedItems(backEnd, account.id));
      backEnd.store.run`INSERT OR REPLACE INTO avatars VALUES (${account.id}, ${avatar})`;
      return {};
    },
  }),
};
