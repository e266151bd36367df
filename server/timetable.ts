// Everything that the clock sets off, in the order in which it is done. A feature adds a line.
import { brasiliaDay } from '@/base/brasilia';
import { accountEnds } from './account/profile/accountEnd';
import { forgetRemovedAddresses } from './account/recovery/recoveryMail';
import { forgetEndedSessions } from './account/sessions';
import type { BackEnd } from './BackEnd';
import { forgetOldAttempts } from './career/attempts';
import { visitExpiry } from './creator/supports';
import { forgetOldVideos } from './economy/ads/videos';
import { forgetOpenedContainers } from './economy/containers/containers';
import { readyContainers } from './economy/containers/readyNotices';
import { forgetOldOffers } from './economy/galpao/weekOffers';
import { giftEnds } from './economy/gifts/gifts';
import { listingEnds } from './economy/market/listings';
import { forgetOldPictures } from './feedback/feedback';
import { forgetEndedLoans } from './garage/loans';
import { meetPrizes } from './group/meet/meetPrizes';
import { forgetOldDrops } from './group/ranked/duel/dropReports';
import { rankedSeasonEnds } from './group/ranked/seasonRewards';
import { tournamentPrizes } from './group/tournaments/tournamentPrizes';
import { forgetOldAnswers } from './http/onceOnly';
import { forgetOldBlocks } from './live/legend/glitchBlocks';
import { forgetOldGems } from './live/legend/glitchPrizes';
import { forgetOldLive } from './live/mods/liveSpans';
import { forgetOldTakings } from './live/mods/liveTakings';
import { forgetOldRoads } from './online/rooms/Frontier';
import { passSeasonEnds } from './progress/leftBehind';
import { forgetOldXpDays } from './progress/levels/accountLevels';
import { oldRunsCredit } from './progress/levels/oldRuns';
import { eveningReminders } from './push/occasions';
import { pushBonuses } from './push/pushBonus';
import { PRIZE_CLOSINGS } from './ranking/prizes';
import { forgetOldGuests } from './runs/guestGold';
import { forgetOldTickets } from './runs/tickets';
import { forgetOldLooks } from './shop/offers/offerLog';
import { pixLetters } from './shop/payments/pixRoutes';
import { forgetUnpaidPix } from './shop/payments/purchases';
import { forgetOldDevices } from './site/funnel/funnelDevices';
import { forgetOldStreams } from './site/stream/streamSessions';
import { forgetOldLines } from './social/chat/lines/chatLines';
import { forgetOldInvites } from './social/clans/clanCalls';
import { forgetOldWeeks } from './social/clans/clanWeeks';
import { forgetOldNews } from './social/feed/news';
import { testerInvitations } from './tester/testerRoutes';
import { attempt, type Closing, forgetMarks } from './time/closings';
import { gemReleases } from './wallet/waitingGems';

/**
 * Once a day, what nobody can ask for any more is thrown away. Each sweep deletes some of it, and answers whether there
 * is more. It finds the rows by an index: a test names one that would have to look through a whole table.
 */
const SWEEPS: readonly ((backEnd: BackEnd) => boolean)[] = [
  forgetOldAnswers,
  forgetEndedSessions,
  forgetOldTickets,
  forgetOldGuests,
  forgetOldRoads,
  forgetRemovedAddresses,
  forgetEndedLoans,
  forgetOldNews,
  forgetOldLines,
  forgetOldInvites,
  forgetOldWeeks,
  forgetOpenedContainers,
  forgetOldVideos,
  forgetOldOffers,
  forgetOldLooks,
  forgetOldXpDays,
  forgetOldPictures,
  forgetOldDrops,
  forgetOldAttempts,
  forgetOldLive,
  forgetOldTakings,
  forgetOldBlocks,
  forgetOldGems,
  forgetOldStreams,
  forgetOldDevices,
  forgetUnpaidPix,
  (backEnd) => forgetMarks(backEnd, ENDS_OF_THINGS),
];

/** Their periods are things, each of which ends once. */
const ENDS_OF_THINGS: readonly Closing[] = [
  pushBonuses,
  gemReleases,
  listingEnds,
  giftEnds,
  readyContainers,
  pixLetters,
  visitExpiry,
  accountEnds,
];

const dailySweep: Closing = {
  what: 'sweep',
  due: (_, now) => [brasiliaDay(now)],
  closePart(backEnd) {
    const isMore = SWEEPS.some((sweep) => attempt(backEnd, 'A daily sweep failed.', () => sweep(backEnd)));
    return isMore ? 0 : 'done';
  },
};

export const CLOSINGS: readonly Closing[] = [
  oldRunsCredit,
  ...ENDS_OF_THINGS,
  eveningReminders,
  testerInvitations,
  // Prizes go out before anything is thrown away.
  ...PRIZE_CLOSINGS,
  rankedSeasonEnds,
  tournamentPrizes,
  meetPrizes,
  passSeasonEnds,
  dailySweep,
];
