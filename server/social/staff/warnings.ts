// The table of chat warnings. Each one keeps its player out of the chat for longer than the one before.
import { type ActorRole, WARNING_MINUTES } from '@/social/staff/staffRecords';
import type { BackEnd } from '../../BackEnd';
import { MINUTE_MS } from '../../time/calendar';
import type { Actor } from './ranks';

export interface Warning {
  id: number;
  at: number;
  minutes: number;
  byId: number | null;
  role: ActorRole;
  reason: string;
  /** The message that it was about, if any. */
  line: string;
  messageId: string | null;
}

/** Those that count, the latest first. */
export function warningsOf({ store }: BackEnd, accountId: number): Warning[] {
  return store.all`
    SELECT id, at, minutes, by_id, role, reason, line, message_id FROM warnings
    WHERE account_id = ${accountId} AND NOT withdrawn ORDER BY id DESC`;
}

/** Until when it keeps its player out of the chat. */
export const warningEnd = ({ at, minutes }: Pick<Warning, 'at' | 'minutes'>): number => at + minutes * MINUTE_MS;

type About = Pick<Warning, 'reason' | 'line' | 'messageId'>;

/** Answers its number, when it was given, and how long it lasts. */
export function addWarning(backEnd: BackEnd, accountId: number, by: Actor, about: About) {
  const { store, clock } = backEnd;
  const before = warningsOf(backEnd, accountId).length;
  const minutes = WARNING_MINUTES[Math.min(before, WARNING_MINUTES.length - 1)];
  const at = clock.now();
  store.insert('warnings', { accountId, at, minutes, byId: by.id, role: by.role, ...about });
  return { number: before + 1, at, minutes };
}

export function withdrawWarnings({ store }: BackEnd, warnings: readonly Warning[]): void {
  for (const { id } of warnings) store.update('warnings', id, { withdrawn: true });
}
