/** What the lobby may ask of a player who comes back from a race. One question at most, and only into a quiet lobby. */
import { markCountryDone, recordCountryAsk, shouldAskCountry } from '@/account/accountMarks';
import { elById } from '@/base/dom/elements';
import { sleep } from '@/base/frames';
import { isReadable, readText, writeText } from '@/base/storage';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { askForContainers } from '@/economy/trunk/containerWatch';
import { followGoals } from '@/progress/goals/journey';
import { langsEnabled } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import { hasChatted } from '@/site/raceCounter';
import { noticeHold, queueNotice } from '../noticeQueue';

interface Prompt {
  /** As the notice queue knows it. */
  id: string;
  prio: number;
  due(game: Game): boolean;
  show(game: Game): void;
}

const WAIT = { firstMs: 1600, againMs: 1500, moreTries: 40 } as const;

const OFFERED_KEY = 'corvena.offerAuto';
const OFFER_FROM_RACE = 2;
const NUDGED_KEY = 'corvena.chatOi';

/** Only the first that is due is tried. */
const PROMPTS: readonly Prompt[] = [
  { id: 'boasvindas', prio: 55, due: packIsDue, show: offerPack },
  { id: 'bandeira', prio: 25, due: countryIsDue, show: askCountry },
  { id: 'chatoi', prio: 20, due: helloIsDue, show: nudgeToChat },
];

export async function journeyAfterRace(game: Game): Promise<void> {
  followGoals(game);
  void askForContainers(game);
  if (mayOfferPack(game)) await game.screens.gift.warm();
  const prompt = PROMPTS.find(({ due }) => due(game));
  if (!prompt) return;
  const { id, prio, due, show } = prompt;
  // A tip that opened meanwhile would end up under it.
  noticeHold(id, WAIT.firstMs + WAIT.againMs);
  if (!(await untilMenuFree(game))) return;
  queueNotice({ id, prio, canShow: () => isMenuFree(game) && due(game), show: () => show(game) });
}

/** Gives up when the player drives off again. */
async function untilMenuFree(game: Game): Promise<boolean> {
  const { run } = game;
  for (let tries = 0; tries <= WAIT.moreTries; tries++) {
    await sleep(tries === 0 ? WAIT.firstMs : WAIT.againMs);
    if (game.run !== run) return false;
    if (isMenuFree(game)) return true;
  }
  return false;
}

/** Once on a device. Where nothing can be stored, it would come back after every race. */
function mayOfferPack({ onb }: Game): boolean {
  return onb.races >= OFFER_FROM_RACE && isReadable(OFFERED_KEY) && !readText(OFFERED_KEY);
}

function packIsDue(game: Game): boolean {
  return mayOfferPack(game) && game.screens.gift.inst?.offersPack() === true;
}

function offerPack({ screens }: Game): void {
  writeText(OFFERED_KEY, String(Date.now()));
  funnel('ofv');
  void screens.gift.ui.openGiftSheet();
}

function countryIsDue({ account: { user, playerKey }, onb }: Game): boolean {
  return user !== null && shouldAskCountry(playerKey, user, onb.races, langsEnabled());
}

/** A question that could not be put is not counted. */
async function askCountry(game: Game): Promise<void> {
  const picker = await import('@/account/names/CountryDialog').catch(() => null);
  const { account, onb } = game;
  if (!picker || !account.user || !isMenuFree(game)) return;
  const { playerKey } = account;
  new picker.CountryDialog(account, { invite: true, onSaved: () => markCountryDone(playerKey) });
  recordCountryAsk(playerKey, onb.races);
}

/** Once on a device, to somebody who has not written there yet. */
function helloIsDue({ account, onb }: Game): boolean {
  return account.loggedIn && onb.races > 0 && !hasChatted() && isReadable(NUDGED_KEY) && !readText(NUDGED_KEY);
}

async function nudgeToChat({ screens }: Game): Promise<void> {
  writeText(NUDGED_KEY, String(Date.now()));
  const nudge = await import('@/progress/goals/chatNudge').catch(() => null);
  nudge?.showChatNudge(elById('btn-community'), () => void screens.community.ui.open('global'));
}
