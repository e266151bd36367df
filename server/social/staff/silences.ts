// The table of silences: who may not write in the chat, or talk over the radio or by voice, and until when.
import type { BackEnd } from '../../BackEnd';

export type SilenceKind = 'chat' | 'radio' | 'voz';

/** The end of a silence that lasts until it is lifted: a date that a game can still show. */
const FOR_GOOD = Date.UTC(9999, 0);

/** Until when the account is silenced, or 0 when it is not. */
export function silencedUntil({ store, clock }: BackEnd, accountId: number, kind: SilenceKind): number {
  const silence = store.get<{ until: number | null }>`
    SELECT until FROM silences WHERE account_id = ${accountId} AND kind = ${kind}`;
  if (!silence) return 0;
  const until = silence.until ?? FOR_GOOD;
  return until > clock.now() ? until : 0;
}
