// The card of the weekly meet: whether it is open, where the next ones are, and who won the last.
import { MEET_PLACES, MEET_RULES, type MeetCard } from '@/group/meet/meetRecords';
import type { BackEnd } from '../../BackEnd';
import { route } from '../../http/route';
import { isClosed } from '../../time/closings';
import { boardOf, countVisits, isEligible, rankingOf } from './meetBests';
import { comingMeets, endedMeets, type Meet } from './meetCalendar';
import { MEET_CLOSING } from './meetPrizes';
import { PLACE_NAMES } from './meetRules';

const SHOWN_AHEAD = 3;

function boardAt(backEnd: BackEnd, meet: Meet, accountId?: number) {
  const [trial, drift] = MEET_PLACES[meet.local];
  return boardOf(rankingOf(backEnd, meet, trial), drift && rankingOf(backEnd, meet, drift), accountId);
}

function podiumOf(backEnd: BackEnd, now: number): MeetCard['last'] {
  const [meet] = endedMeets(now, 1);
  const { top } = boardAt(backEnd, meet);
  const podium = top.slice(0, MEET_RULES.premios.length).map(({ pos, name }) => ({ place: pos, name }));
  return podium.length > 0
    ? { podium, pay: isClosed(backEnd, MEET_CLOSING, meet.day) ? 'pago' : 'pendente' }
    : undefined;
}

export const meetRoutes = {
  'POST /api/quinta': route({
    access: 'anyone',
    handle({ backEnd, account, now }): MeetCard {
      const meets = comingMeets(now, SHOWN_AHEAD + 1);
      const [first] = meets;
      const { local, start, end } = first;
      const isOpen = now >= start;
      const nome = PLACE_NAMES[local];
      return {
        now,
        open: isOpen ? { local, nome, end, board: boardAt(backEnd, first, account?.id) } : undefined,
        next: isOpen ? undefined : { start, local },
        last: podiumOf(backEnd, now),
        rot: (isOpen ? meets.slice(1) : meets.slice(0, SHOWN_AHEAD)).map((meet) => ({
          planned: meet.local,
          nome: PLACE_NAMES[meet.local],
          ok: true,
          start: meet.start,
        })),
        selo: account ? countVisits(backEnd, account.id) : 0,
        // A guest is asked to sign in, not told that an account does not count yet.
        elig: account === null || isEligible(backEnd, account),
        regras: MEET_RULES,
      };
    },
  }),
};
