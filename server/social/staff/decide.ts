// The team's decision on what waits for one: it takes a measure back, or suspends a player.
import { accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS, MINUTE_MS } from '../../time/calendar';
import { approveLine } from '../chat/lines/chatLines';
import { REVIEW_MS, writeOfReview } from './measureLetters';
import { free, silence, withdraw } from './measures';
import type { Actor } from './ranks';
import { type Review, settleReview } from './reviews';
import { silencesOf } from './silences';
import { noteAct } from './staffLog';
import { warningsOf } from './warnings';

const TEAM: Actor = { id: null, role: 'panel' };

export function decide(backEnd: BackEnd, review: Review, isAccepted: boolean): void {
  backEnd.store.transaction(() => {
    settleReview(backEnd, review.id, isAccepted);
    if (review.days === null) answerRequest(backEnd, review, isAccepted);
    else answerSuggestion(backEnd, review, review.days, isAccepted);
  });
}

/**
 * The latest warning goes with the silence, and the message that it was about comes back with a mark. What was done
 * after the request, or long before it, stands.
 */
function answerRequest(backEnd: BackEnd, { accountId, at: askedAt }: Review, isAccepted: boolean): void {
  writeOfReview(backEnd, accountId, isAccepted);
  if (!isAccepted) return;
  const silences = silencesOf(backEnd, accountId).filter(({ at }) => at <= askedAt);
  const warning = warningsOf(backEnd, accountId).find(({ at }) => at <= askedAt && at > askedAt - REVIEW_MS);
  if (warning) {
    withdraw(backEnd, accountId, [warning]);
    if (warning.messageId) approveLine(backEnd, warning.messageId);
    noteAct(backEnd, { byId: null, role: TEAM.role, act: 'equnwarn', targetId: accountId });
  }
  free(
    backEnd,
    accountId,
    silences.map(({ kind }) => kind),
  );
  for (const { kind, role } of silences) {
    const act = role === 'sup' ? 'revert' : 'equnmute';
    const details = kind === 'online' ? {} : { kind };
    noteAct(backEnd, { byId: null, role: TEAM.role, act, targetId: accountId, details });
  }
}

function answerSuggestion(backEnd: BackEnd, { accountId, note }: Review, days: number, isAccepted: boolean): void {
  const minutes = (days * DAY_MS) / MINUTE_MS;
  if (isAccepted) silence(backEnd, TEAM, accountById(backEnd, accountId), { kind: 'online', minutes, why: note });
  const act = isAccepted ? 'approve' : 'refuse';
  noteAct(backEnd, { byId: null, role: TEAM.role, act, targetId: accountId, reason: note, details: { dur: minutes } });
}
