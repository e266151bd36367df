/** What each button of the pass collects, and how the server's answer is told. */
import type { AccountClient } from '@/account/AccountClient';
import { claimDaily, claimMission, claimPass, claimPassAll, claimPassExtra } from '@/account/api/progression';
import { fmtAmount } from '@/economy/currency';
import { tr } from '@/shell/text/texts';
import { dailyGotText } from '../daily/dailyWeek';
import type { PassTrack } from './passRecords';
import { collectedText } from './tellReward';

/**
 * The common form of all claims, so that PassUi can tell any of them in the same way. An amount
 * that the reply does not name is 0.
 */
export interface Claimed {
  ok: boolean;
  /** The reward, or why there is none. */
  text: string;
  gold: number;
  gems: number;
}

/**
 * The least that a reply must offer for `told`; each claim may add fields of its own.
 */
interface Reply {
  ok: boolean;
  error?: string;
  gold?: number;
  gems?: number;
}

/**
 * textOf runs only for a reply that is ok, so it may rely on the fields of success. A refusal
 * gives the server's error, or the general text where that is missing or empty.
 */
function told<Answer extends Reply>(
  reply: Answer,
  textOf: (granted: Extract<Answer, { ok: true }>) => string,
): Claimed {
  const { ok, error, gold = 0, gems = 0 } = reply;
  const text = ok ? textOf(reply as Extract<Answer, { ok: true }>) : error || tr('passe.claimFail');
  return { ok, text, gold, gems };
}

/**
 * The gems have a sentence of their own, which stays empty when there are none.
 */
export function missionText({ gold = 0, gems = 0 }: Pick<Reply, 'gold' | 'gems'>): string {
  const all = gems > 0 ? tr('passe.missionAll', { gems: fmtAmount(gems) }) : '';
  return tr('passe.missionDone', { gold: fmtAmount(gold), all });
}

/**
 * A currency that was not granted leaves false in its place, so whoever takes the list must skip
 * such entries.
 */
export const moneyTexts = ({ gold = 0, gems = 0 }: Reply) => [
  gold > 0 && tr('passe.gold', { gold: fmtAmount(gold) }),
  gems > 0 && tr('passe.gems', { gems: fmtAmount(gems) }),
];

/**
 * Any track but 'premium' counts as free, so a missing attribute does too.
 */
export function claimedCell({ dataset }: HTMLElement): [tier: number, track: PassTrack] {
  return [Number(dataset.tier), dataset.track === 'premium' ? 'premium' : 'free'];
}

type Claim = (account: AccountClient, button: HTMLElement) => Promise<Claimed>;

/** By the button's action. */
export const CLAIMS: Readonly<Record<string, Claim>> = {
  daily: async (account) => told(await claimDaily(account), dailyGotText),
  mission: async (account, { dataset }) => told(await claimMission(account, dataset.id ?? ''), missionText),
  // claimedCell gives tier and track in the order in which claimPass takes them.
  tier: async (account, button) =>
    told(await claimPass(account, ...claimedCell(button)), ({ got }) => collectedText([got])),
  // The sums of money come first, then the other things that were got.
  all: async (account) =>
    told(await claimPassAll(account), (reply) => collectedText([...moneyTexts(reply), ...reply.got])),
  extra: async (account) =>
    told(await claimPassExtra(account), ({ gold }) => tr('passe.extraGot', { gold: fmtAmount(gold) })),
};
