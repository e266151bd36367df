// A session ends by a sign-out, a new password, one device too many, or with its account, and its open sockets with it.
import type { BackEnd } from '../BackEnd';
import { SECOND_MS } from '../time/calendar';
import type { SocketService } from './service';

/** A page that signs out by itself leaves what it was in, or goes on there as a guest, within moments. */
const GRACE_MS = 5 * SECOND_MS;

export function noteEnded({ endedSessions, clock }: BackEnd, accountId: number): void {
  endedSessions.set(accountId, clock.now());
}

/** Called with every tick. */
export function showOutEnded({ endedSessions, clock }: BackEnd, services: readonly SocketService[]): void {
  for (const [accountId, endedAt] of endedSessions) {
    // The clock may be set back.
    if (Math.abs(clock.now() - endedAt) < GRACE_MS) continue;
    endedSessions.delete(accountId);
    for (const service of services) service.reviewSessions(accountId);
  }
}
