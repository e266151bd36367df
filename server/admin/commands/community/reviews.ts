// What waits for the team's decision: players who were silenced and ask for another look, and suspensions that Support
// suggests.
import { accountById, findAccountById } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { decide } from '../../../social/staff/decide';
import { openReviews, type Review, reviewById } from '../../../social/staff/reviews';
import { historyOf } from '../../../social/staff/staffLog';
import { brasiliaTime } from '../../../time/calendar';
import { type AdminCommand, AdminError, countArgument, oneOfArgument } from '../../adminCommand';

const PAST_ACTS = 3;

function shown(backEnd: BackEnd, { id, accountId, at, byId, days, note }: Review): string[] {
  const { name } = accountById(backEnd, accountId);
  const by = byId === null ? undefined : findAccountById(backEnd, byId)?.name;
  const wish = days === null ? `${name} asks for a review` : `${by ?? 'Support'} suggests ${days} days for ${name}`;
  const past = historyOf(backEnd, accountId).filter(({ ok }) => ok);
  return [
    `${id}  ${brasiliaTime(at)}  ${wish}: ${note || '(no words)'}`,
    ...past
      .slice(0, PAST_ACTS)
      .map(({ act, by, reason, x }) =>
        `    ${act} by ${by ?? 'the team'}: ${reason ?? ''} ${x ? `"${x}"` : ''}`.trimEnd(),
      ),
  ];
}

export const reviews: AdminCommand = {
  usage: '[<id> yes|no]',
  about:
    'What waits for a decision. A review that is accepted ends the silence; a suggestion, once accepted, suspends.',
  run(backEnd, [id, answer]) {
    if (!id) {
      const lines = openReviews(backEnd).flatMap((review) => shown(backEnd, review));
      return lines.length > 0 ? lines : ['Nothing waits for a decision.'];
    }
    const review = reviewById(backEnd, countArgument(id));
    if (review?.decided !== null) throw new AdminError(`Nothing waits under ${id}.`);
    const isAccepted = oneOfArgument(answer, ['yes', 'no']) === 'yes';
    decide(backEnd, review, isAccepted);
    return [`${accountById(backEnd, review.accountId).name}: ${isAccepted ? 'accepted' : 'declined'}.`];
  },
};
