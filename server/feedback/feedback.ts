// What players write to the team: bugs, ideas, and the pictures that go with them. No network address is kept, and the
// pictures are for the team alone, for a while.
import { PICTURES_KEPT } from '@/progress/roadmap/reportRules';
import type { BackEnd } from '../BackEnd';
import { sendLetter } from '../economy/letters';
import { defineReasons, worded } from '../http/reasons';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { isPicture } from './pictureBytes';

export const FEEDBACK_TYPES = ['bug', 'ideia', 'lento', 'outro'] as const;
export const FREQUENCIES = ['', 'sempre', 'asvezes', 'umavez'] as const;
export const FEEDBACK_STATES = ['recebido', 'analise', 'ajudou', 'repetido', 'lido'] as const;
type FeedbackState = (typeof FEEDBACK_STATES)[number];

/** What one account may have with the team at a time. */
const MOST_PICTURES_KEPT = 20;
const PICTURES_KEPT_MS = PICTURES_KEPT.days * DAY_MS;
/** A text that comes again within this time is the same report: its first answer may have been lost. */
const SAME_REPORT_MS = HOUR_MS;
const LISTED = 30;

const reason = defineReasons({
  'feedback.recebido': 'Recebido',
  'feedback.analise': 'Em análise',
  'feedback.ajudou': 'Ajudou!',
  'feedback.repetido': 'Já sabíamos',
  'feedback.lido': 'Lido pela equipe',
  'feedback.title': 'O seu relato ajudou!',
  'feedback.text': 'A equipe leu o que você mandou, e ele melhorou o jogo. Valeu! A tag TESTER é sua para sempre.',
});

export interface NewReport {
  accountId: number | null;
  guestName: string;
  type: (typeof FEEDBACK_TYPES)[number];
  text: string;
  repro: string;
  freq: (typeof FREQUENCIES)[number];
  device: object | null;
  pictures: number;
}

export interface Report extends NewReport {
  id: number;
  at: number;
  status: FeedbackState;
  gems: number;
  /** Who of Support has looked at it. */
  seenById: number | null;
  seenAt: number | null;
  seenNote: string | null;
}

export function fileFeedback({ store, clock }: BackEnd, report: NewReport): number {
  return store.insert('feedback', { ...report, at: clock.now(), status: FEEDBACK_STATES[0] });
}

/** Guests' reports have nobody to compare. */
export function sameReport({ store, clock }: BackEnd, { accountId, text }: NewReport): number | undefined {
  return store.column<number>`
    SELECT id FROM feedback
    WHERE account_id = ${accountId} AND text = ${text} AND at > ${clock.now() - SAME_REPORT_MS}`[0];
}

export function feedbackById({ store }: BackEnd, id: number): Report | undefined {
  return store.get<Report>`SELECT * FROM feedback WHERE id = ${id}`;
}

/** Newest first. */
export function latestFeedback({ store }: BackEnd, rows: number): Report[] {
  return store.all`SELECT * FROM feedback ORDER BY id DESC LIMIT ${rows}`;
}

/** Those that the team has not answered yet, newest first. */
export function openFeedback({ store }: BackEnd, rows: number): Report[] {
  return store.all`SELECT * FROM feedback WHERE status IN ('recebido', 'analise') ORDER BY id DESC LIMIT ${rows}`;
}

export function markFeedbackSeen({ store, clock }: BackEnd, id: number, readerId: number, note: string): void {
  store.update('feedback', id, { seenById: readerId, seenAt: clock.now(), seenNote: note });
}

export const feedbackStateText = (status: FeedbackState): string => reason(`feedback.${status}`).text;

/** As its writer sees it. */
export function ownFeedback({ store }: BackEnd, accountId: number) {
  const reports = store.all<Report>`
    SELECT at, text, status, gems FROM feedback WHERE account_id = ${accountId} ORDER BY id DESC LIMIT ${LISTED}`;
  return reports.map(({ at, text, status, gems }) => ({
    at,
    text,
    status,
    ...worded({ statusText: reason(`feedback.${status}`) }),
    gems: gems || undefined,
  }));
}

export function setFeedbackState({ store }: BackEnd, id: number, status: FeedbackState): void {
  store.update('feedback', id, { status });
}

/** Answers false for one that has been rewarded before, or that nobody can be rewarded for. */
export function rewardFeedback(backEnd: BackEnd, { id, accountId }: Report, gems: number): boolean {
  if (accountId === null) return false;
  return backEnd.store.transaction(() => {
    const letter = { title: reason('feedback.title'), text: reason('feedback.text'), reward: { gems, tag: 'tester' } };
    const isFirst = sendLetter(backEnd, accountId, { source: `feedback:${id}`, ...letter });
    if (isFirst) backEnd.store.update('feedback', id, { status: 'ajudou', gems });
    return isFirst;
  });
}

export function hasPicture({ store }: BackEnd, feedbackId: number, n: number): boolean {
  return store.count`SELECT COUNT(*) FROM feedback_pictures WHERE feedback_id = ${feedbackId} AND n = ${n}` > 0;
}

/** Answers false when it is no picture. One that is sent again takes the place of the first. */
export function keepPicture({ store, clock }: BackEnd, feedbackId: number, n: number, data: string): boolean {
  if (!isPicture(Buffer.from(data, 'base64'))) return false;
  store.run`INSERT OR REPLACE INTO feedback_pictures VALUES (${feedbackId}, ${n}, ${clock.now()}, ${data})`;
  return true;
}

/** How many of the pictures that a player would send are taken. */
export function picturesWanted({ store }: BackEnd, accountId: number, offered: number): number {
  const kept = store.count`
    SELECT COUNT(*) FROM feedback_pictures JOIN feedback ON id = feedback_id WHERE account_id = ${accountId}`;
  return Math.max(0, Math.min(offered, MOST_PICTURES_KEPT - kept));
}

export function picturesOf({ store }: BackEnd, feedbackId: number): Buffer[] {
  const pictures = store.column<string>`SELECT data FROM feedback_pictures WHERE feedback_id = ${feedbackId} ORDER BY n`;
  return pictures.map((data) => Buffer.from(data, 'base64'));
}

export function forgetOldPictures({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM feedback_pictures WHERE at < ${clock.now() - PICTURES_KEPT_MS}`;
}
