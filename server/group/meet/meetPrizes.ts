// After a meet: gems for its podium, and for the largest drift a tag that lasts a week.
import { KING_DAYS } from '@/account/tags/fixedTags';
import { MEET_PLACES, MEET_RULES } from '@/group/meet/meetRecords';
import { accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { defineReasons } from '../../http/reasons';
import { MINUTE_MS } from '../../time/calendar';
import type { Closing } from '../../time/closings';
import { crown } from './driftKing';
import { bestsOf, isEligible } from './meetBests';
import { endedMeets, type Meet } from './meetCalendar';
import { PLACE_NAMES } from './meetRules';

export const MEET_CLOSING = 'meet';
/** By then the heats that were on the track at the end are over. */
const AFTER_MS = 10 * MINUTE_MS;
const REMEMBERED = 4;

const reason = defineReasons({
  'meet.prizeTitle': 'Quinta Corvena: {place}º lugar',
  'meet.prizeText': 'Você fechou a noite no {local} em {place}º. Até a próxima quinta!',
  'meet.kingTitle': 'REI DO QUADRADÃO',
  'meet.kingText': 'O maior drift da Quinta Corvena foi o seu. A tag é sua por {days} dias.',
});

function payPodium(backEnd: BackEnd, { day, local }: Meet): void {
  const [trial] = MEET_PLACES[local];
  const bests = bestsOf(backEnd, { day }, trial);
  if (bests.length < MEET_RULES.minimo) return;
  bests.slice(0, MEET_RULES.premios.length).forEach(({ accountId }, index) => {
    if (!isEligible(backEnd, accountById(backEnd, accountId))) return;
    const place = index + 1;
    sendLetter(backEnd, accountId, {
      source: `meet:${day}`,
      title: reason('meet.prizeTitle', { place }),
      text: reason('meet.prizeText', { place, local: PLACE_NAMES[local] }),
      reward: { gems: MEET_RULES.premios[index] },
    });
  });
}

function crownKing(backEnd: BackEnd, { day }: Meet): void {
  const king = bestsOf(backEnd, { day }, 'drift').find(({ accountId }) =>
    isEligible(backEnd, accountById(backEnd, accountId)),
  );
  if (!king) return;
  crown(backEnd, day, king.accountId);
  const [title, text] = [reason('meet.kingTitle'), reason('meet.kingText', { days: KING_DAYS })];
  sendLetter(backEnd, king.accountId, { source: `drift-king:${day}`, title, text });
}

/** Also those that a server slept through after their end. */
const closingMeets = (now: number) => endedMeets(now - AFTER_MS, REMEMBERED).reverse();

export const meetPrizes: Closing = {
  what: MEET_CLOSING,
  due: (_, now) => closingMeets(now).map(({ day }) => day),
  close(backEnd, period) {
    const meet = closingMeets(backEnd.clock.now()).find(({ day }) => day === period);
    if (!meet) return;
    payPodium(backEnd, meet);
    crownKing(backEnd, meet);
  },
};
