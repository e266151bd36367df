// What players report of one another, kept for the staff.
import * as v from 'valibot';
import { accountByName } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { nameField, text } from '../http/fields';
import { defineReasons, type Reason, refuse } from '../http/reasons';
import { route } from '../http/route';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { keyOf, type Somebody, type Visitor } from './Encounters';

const LIMITS = {
  ofTarget: { max: 1, perMs: HOUR_MS },
  /** Of all who play without an account behind one address, which may be a school's or a phone network's. */
  ofGuests: { max: 30, perMs: DAY_MS, ofAddress: true },
} as const;
/** After that it is too late to act on it. */
const OPEN_MS = 30 * DAY_MS;
/** Of one account's reports. There are more profiles than anybody can mean. */
const KEPT_OF_REPORTER = 200;
/** So many lines before and after a reported one go to the staff with it. */
export const TALK_AROUND = { before: 10, after: 5 } as const;
/** The `mode` of a report that was made from a profile, not from a room. */
const FROM_PROFILE = 'perfil';

export const reportReason = defineReasons({
  'report.unknown': 'Não encontramos esse piloto nas suas últimas partidas.',
  'report.tooMany': 'Você já denunciou há pouco. Tente de novo mais tarde.',
  'report.fromHere': 'Já denunciaram da sua rede há pouco. Entre na sua conta ou tente de novo mais tarde.',
});

interface Report {
  target: Visitor;
  why: string;
  /** The chat line that is meant, if any, and the talk around it. */
  line?: string;
  talk?: readonly { n: string; x: string }[];
}

/** Answers why it was not taken, or null. */
export function fileReport(
  backEnd: BackEnd,
  reporter: Somebody,
  { target, why, line = '', talk = [] }: Report,
): Reason | null {
  const { store, tally, clock } = backEnd;
  const ofTarget = `report ${keyOf(reporter)} ${target.accountId ?? `guest ${target.name}`}`;
  const isGuest = reporter.accountId === null;
  // Guests behind one address count as one, so it may have been somebody else.
  if (tally.isSpent(ofTarget, LIMITS.ofTarget)) return reportReason(isGuest ? 'report.fromHere' : 'report.tooMany');
  if (isGuest && !tally.takeFrom(reporter.address, LIMITS.ofGuests, 'reports')) return reportReason('report.fromHere');
  tally.add(ofTarget, LIMITS.ofTarget.perMs);
  // Either account may have been deleted since it entered the room.
  store.run`
    INSERT INTO player_reports (account_id, target_id, target, reason, line, at, place, talk) VALUES (
      (SELECT id FROM accounts WHERE id = ${reporter.accountId}), (SELECT id FROM accounts WHERE id = ${target.accountId}),
      ${target.name}, ${why}, ${line}, ${clock.now()}, ${target.place}, ${talk})`;
  store.keepNewest(KEPT_OF_REPORTER)`DELETE FROM player_reports WHERE account_id = ${reporter.accountId}`;
  return null;
}

export interface FiledReport {
  id: number;
  targetId: number | null;
  target: string;
  reason: string;
  line: string;
  at: number;
  place: string;
  talk: { n: string; x: string }[];
  seenById: number | null;
  seenAt: number | null;
  seenNote: string | null;
}

/** Those on which nobody has acted yet, first the ones that nobody has looked at, each the latest first. */
export function openReports({ store, clock }: BackEnd, rows: number): FiledReport[] {
  return store.all`
    SELECT player_reports.id, target_id, COALESCE(name, target) AS target, reason, line, at, place, talk,
      seen_by_id, seen_at, seen_note
    FROM player_reports LEFT JOIN accounts ON accounts.id = target_id
    WHERE NOT settled AND at > ${clock.now() - OPEN_MS} ORDER BY seen_at IS NOT NULL, player_reports.id DESC LIMIT ${rows}`;
}

export function openReportsOf({ store, clock }: BackEnd, targetId: number): number {
  return store.count`
    SELECT COUNT(*) FROM player_reports
    WHERE target_id = ${targetId} AND NOT settled AND at > ${clock.now() - OPEN_MS}`;
}

/** Answers whether there is such a report. */
export function markReportSeen({ store, clock }: BackEnd, id: number, readerId: number, note: string): boolean {
  return (
    store.run`
      UPDATE player_reports SET seen_by_id = ${readerId}, seen_at = ${clock.now()}, seen_note = ${note}
      WHERE id = ${id}` > 0
  );
}

/** Something has been done about the player: about one report, or about all of them. */
export function settleReports({ store }: BackEnd, targetId: number, id: number | null = null): void {
  store.run`UPDATE player_reports SET settled = 1 WHERE target_id = ${targetId} AND (${id} IS NULL OR id = ${id})`;
}

export function latestReports({ store }: BackEnd, rows: number) {
  return store.all<{ target: string; reason: string; line: string; at: number; place: string }>`
    SELECT target, reason, line, at, place FROM player_reports ORDER BY rowid DESC LIMIT ${rows}`;
}

function profileOf(backEnd: BackEnd, name: string): Visitor | null {
  const account = accountByName(backEnd, name);
  return account && { name: account.name, accountId: account.id, place: 'profile' };
}

export const reportRoutes = {
  'POST /api/report': route({
    access: 'anyone',
    body: v.object({
      target: nameField,
      reason: v.picklist(['name', 'voice', 'cheat', 'plot', 'other']),
      mode: v.optional(text(16), ''),
    }),
    handle({ backEnd, account, address, body }) {
      const reporter = { accountId: account?.id ?? null, address };
      const fromProfile = body.mode === FROM_PROFILE;
      const target = fromProfile
        ? profileOf(backEnd, body.target)
        : backEnd.relay.encounters.met(reporter, body.target);
      if (!target || target.accountId === account?.id) throw refuse(reportReason('report.unknown'));
      const fault = fileReport(backEnd, reporter, { target, why: body.reason });
      if (fault) throw refuse(fault, { status: 429 });
      return {};
    },
  }),
};
