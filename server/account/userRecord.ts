// The user record that the client holds, put together from what each feature knows of an account. A feature adds a
// line, and its fields are part of the client's `AccountUser` from then on.
import type { BackEnd } from '../BackEnd';
import { supportFields } from '../creator/supportRoutes';
import { adFields } from '../economy/ads/videos';
import { containerFields } from '../economy/containers/containers';
import { trunkFields } from '../economy/trunk/pieces';
import { spinsWithoutCar } from '../economy/wheel/wheelRoutes';
import { basicTrialLeft } from '../garage/basicParts';
import { perfByModel } from '../garage/carPerf';
import { ownedForGood, progressionOf } from '../garage/levelCars';
import { loansOf } from '../garage/loans';
import { runningKits } from '../garage/perfExtras';
import { journeyOf } from '../progress/journey/journeys';
import { levelState } from '../progress/levels/accountLevels';
import { pushFields } from '../push/pushStore';
import { rankingFields } from '../ranking/rankingFields';
import { invitationFields } from '../runs/invitations';
import { runTotals } from '../runs/runLog';
import { payerFields } from '../shop/payments/payerFields';
import { streamerFields } from '../site/stream/streamers';
import { avatarFields } from '../social/avatars';
import { nameFields } from '../social/nameLines';
import { walletOf } from '../wallet/ledger';
import { waitingGems } from '../wallet/waitingGems';
import { accountById, accountFields } from './accounts';
import { loginFields } from './signIn/logins';

export type UserRecord = ReturnType<typeof userRecord>;

export function userRecord(backEnd: BackEnd, accountId: number) {
  const account = accountById(backEnd, accountId);
  return {
    ...accountFields(backEnd, account),
    ...loginFields(backEnd, accountId),
    ...nameFields(backEnd, account),
    ...supportFields(backEnd, account),
    ...pushFields(backEnd, accountId),
    ...walletOf(backEnd, accountId),
    gemsPending: waitingGems(backEnd, accountId, 'sale'),
    spinPity: spinsWithoutCar(backEnd, accountId),
    ...payerFields(backEnd, account),
    ...runTotals(backEnd, accountId),
    ...rankingFields(backEnd, accountId),
    ...invitationFields(backEnd, accountId),
    uiCor: account.uiCor,
    ...avatarFields(backEnd, accountId),
    owned: ownedForGood(backEnd, account),
    lv: levelState(backEnd, accountId),
    pc: progressionOf(backEnd, account),
    j10: journeyOf(backEnd, accountId),
    loans: loansOf(backEnd, accountId),
    basicTrial: basicTrialLeft(backEnd, account),
    starter: account.starter,
    perf: perfByModel(backEnd, accountId),
    perfT: runningKits(backEnd, accountId),
    ...containerFields(backEnd, accountId),
    ...trunkFields(backEnd, accountId),
    ...adFields(backEnd, accountId),
    ...streamerFields(backEnd, accountId),
  };
}
