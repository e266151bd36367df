/** What the two halves of the profile's recovery box share: the server's status, and the way to act on it. */
import { type TextKey, tr } from '@/shell/text/texts';
import type { BodyOf, ReplyOf, ServerResult } from '../accountUser';
import { call } from '../client/serverCall';
import { fieldById, say } from '../formControls';
import type { RecoveryUi } from './RecoveryUi';

export const BOX_MESSAGE = 'rc-box-msg';

export type RecoveryStatus = ReplyOf<'POST /api/recovery'>;

/**
 * Sends an act, takes the status that comes with the answer, and says how it went. The caller paints. Null when the
 * answer is for a player who has left meanwhile.
 */
export async function act(
  box: RecoveryUi,
  body: BodyOf<'POST /api/recovery'>,
  fallbackKey: TextKey = 'recup.failShort',
): Promise<ServerResult<'POST /api/recovery'> | null> {
  const { token } = box.account;
  const reply = await call(box.account, 'POST /api/recovery', body);
  if (box.account.token !== token) return null;
  if (reply.ok) box.status = { ...reply, codes: undefined };
  if (body.act !== 'status')
    say(BOX_MESSAGE, reply.ok ? reply.msg : reply.error || tr(fallbackKey), reply.ok ? 'ok' : 'bad');
  return reply;
}

/** What was typed into a field for the current password. Null, with a word to the player, when it is needed and empty. */
export function currentPassword(
  { status }: RecoveryUi,
  fieldId: string,
  askKey: TextKey = 'recup.passToConfirm',
): string | null {
  if (!status?.hasPassword) return '';
  const field = fieldById(fieldId);
  if (field.value) return field.value;
  field.focus();
  say(BOX_MESSAGE, tr(askKey), 'bad');
  return null;
}
