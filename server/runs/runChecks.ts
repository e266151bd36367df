// Whether a result can be true. The checks run in a fixed order, and the first that fails is told as `why`.
import * as v from 'valibot';
import { type RejectReason, RUN_MAX_SECONDS, TICKET_LIFE_MS } from '@/account/runs/runRules';
import type { Session } from '../account/sessions';
import type { BackEnd } from '../BackEnd';
import { text } from '../http/fields';
import { commonReason, defineReasons, type Refusal, refuse } from '../http/reasons';
import { SECOND_MS } from '../time/calendar';
import { farthestIn, powerOf } from './fastestCar';
import { type Holder, overbookedMs, readTicket, saveTicket, type Ticket } from './tickets';

/** A ticket may come this late after the start, so two honest runs may seem to share as much. */
export const SLACK_MS = 30 * SECOND_MS;

// The client words each `why` itself.
const reason = defineReasons({ 'run.refused': 'Esta corrida não foi aceita.' });

/** Whatever is no number is let in as NaN, so that the refusal can name its cause. */
export const measureField = v.fallback(v.number(), Number.NaN);
export const ticketField = v.nullish(text(200));
export const carField = v.optional(text(32), '');
export const RESULT_FIELDS = { distance: measureField, seconds: measureField, ticket: ticketField };

interface Presenter {
  backEnd: BackEnd;
  now: number;
  session: Session | null;
}

interface Claim {
  ticket?: string | null;
  distance: number;
  seconds: number;
  /** The model that was driven. */
  car?: string;
  /** A ticket is good for one report and one score. */
  use: 'reported' | 'scored';
  shortestS: number;
  counters?: readonly number[];
}

export function refuseRun(why: RejectReason): Refusal {
  return refuse(reason('run.refused'), { why });
}

/** The options of a route whose requests wait in the client's queue: done once, and taken after a sign-out too. */
export const QUEUED_RESULT = {
  access: 'signedOutToo',
  answersUser: true,
  once: (body: { ticket?: string | null }) => body.ticket,
  whenKeyReused: () => refuseRun('used'),
} as const;

/** The ticket, now the holder's. Throws the refusal when it is none, somebody else's or too old. */
export function presentTicket({ backEnd, now, session }: Presenter, holder: Holder, sent?: string | null): Ticket {
  const ticket = sent ? readTicket(backEnd, sent) : null;
  if (!ticket) throw refuseRun('none');
  if (ticket.issuedAt > (session?.endedAt ?? Infinity)) throw refuse(commonReason('http.signIn'), { status: 401 });
  if (!belongsTo(ticket, holder)) throw refuseRun('other');
  if (now - ticket.issuedAt > TICKET_LIFE_MS) throw refuseRun('expired');
  return { ...ticket, accountId: holder.accountId };
}

function belongsTo(ticket: Ticket, { accountId, dev }: Holder): boolean {
  if (ticket.accountId !== null) return ticket.accountId === accountId;
  return accountId !== null || ticket.dev === dev;
}

/** Checks a result and spends its ticket on it. Answers when the run began, or throws the refusal. */
export function admitResult(presenter: Presenter, holder: Holder, claim: Claim): number {
  const { backEnd, now } = presenter;
  const ticket = presentTicket(presenter, holder, claim.ticket);
  if (!numbersHold(claim)) throw refuseRun('numbers');
  const endsAt = ticket.issuedAt + Math.round(claim.seconds * SECOND_MS);
  if (endsAt > now + SLACK_MS) throw refuseRun('time');
  if (ticket[claim.use]) throw refuseRun('used');
  // At full power a hypercar only practises, which enters no ranking.
  const drive = { startedAt: ticket.issuedAt, alone: claim.use === 'reported' };
  const power = powerOf(backEnd, holder.accountId, claim.car ?? '', drive);
  if (claim.distance > farthestIn(power, claim.seconds)) throw refuseRun('speed');

  noteDriven(backEnd, holder, { ...ticket, [claim.use]: true }, endsAt);
  return ticket.issuedAt;
}

/** The ticket's run has lasted until then. Throws the refusal when its holder cannot have had the time for it. */
export function noteDriven(backEnd: BackEnd, holder: Holder, ticket: Ticket, until: number): void {
  const run = { ...ticket, endsAt: Math.max(ticket.endsAt, until) };
  if (overbookedMs(backEnd, holder, run) > SLACK_MS) throw refuseRun('overlap');
  saveTicket(backEnd, run);
}

function numbersHold({ distance, seconds, shortestS, counters = [] }: Claim): boolean {
  const sound = [distance, seconds, ...counters].every((value) => Number.isFinite(value) && value >= 0);
  return sound && seconds >= shortestS && seconds <= RUN_MAX_SECONDS;
}
