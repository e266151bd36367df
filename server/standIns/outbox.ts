// Where mail and push land while stand-ins are on. `npm run admin -- outbox` and the tests read it.
import type { BackEnd } from '../BackEnd';

export interface OutboxMessage {
  kind: 'mail' | 'push';
  recipient: string;
  subject: string;
  text: string;
}

export function putInOutbox({ store, clock }: BackEnd, message: OutboxMessage): void {
  store.insert('outbox', { ...message, at: clock.now() });
}

/** Oldest first. */
export function readOutbox({ store }: BackEnd): (OutboxMessage & { at: number })[] {
  return store.all`SELECT at, kind, recipient, subject, text FROM outbox ORDER BY id`;
}
