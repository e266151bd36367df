// The run that all players watch, and how the games of those who drive far tell of theirs.
import * as v from 'valibot';
import { E5_TOLD_FROM_M, type E5State } from '@/live/event500/event500Records';
import type { BackEnd } from '../../BackEnd';
import { text, wholeNumber } from '../../http/fields';
import { route } from '../../http/route';
import { presentTicket, ticketField } from '../../runs/runChecks';
import { asAccount } from '../../runs/tickets';
import { switchOn } from '../../status/switches';

/**
 * In metres, so 10,000 km. It bounds just the body: a tick beyond 1,000 km is still taken, and
 * ends the run.
 */
const FARTHEST_M = 1e7;

function answer(backEnd: BackEnd, now: number): { on: boolean; ev: E5State | null } {
  return { on: switchOn(backEnd, 'evento500'), ev: backEnd.longRuns.state(now) };
}

export const longRunRoutes = {
  'GET /api/e5': route({ access: 'anyone', handle: ({ backEnd, now }) => answer(backEnd, now) }),

  'POST /api/e5/tick': route({
    body: v.object({
      run: v.pipe(text(16), v.minLength(1)),
      d: wholeNumber(E5_TOLD_FROM_M, FARTHEST_M),
      end: v.optional(v.boolean()),
      ticket: ticketField,
    }),
    handle(request) {
      const { backEnd, account, body, now } = request;
      // Without a ticket startedAt is undefined, and note goes by the newest ticket of the
      // account, unless it knows the run already.
      const ticket = body.ticket ? presentTicket(request, asAccount(account.id), body.ticket) : null;
      backEnd.longRuns.note(account.id, { ...body, startedAt: ticket?.issuedAt }, now);
      // Asked after note, so the caller's own tick already counts in the choice of the watched
      // run. A refusal thrown by note gets no such answer.
      return answer(backEnd, now);
    },
  }),
};
