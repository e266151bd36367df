/** Opens the second pass in the classic one's place, and gives it the ways out of that. */
import { claimPassAll } from '@/account/api/progression';
import type { Game } from '@/core/Game';
import { showScreen } from '@/hud/Hud';
import { stageOptions } from '@/scenery/stages/stageOptions';
import { tr } from '@/shell/text/texts';
import { openShop } from '@/shop/shopEntrance';
import { moneyTexts } from './claimRewards';
import type { Passe2Host, Passe2Screen } from './passe2/passe2Host';
import { goPlay } from './passWays';
import { passStageWeak } from './road/RoadUnderTrack';
import { collectedText, tellReward } from './tellReward';

/** Null when it cannot be downloaded. */
export async function openPasse2(game: Game, element: HTMLElement): Promise<Passe2Screen | null> {
  const module = await import('./passe2/Passe2Ui').catch(() => null);
  return module && new module.Passe2Ui(element, hostOf(game));
}

function hostOf(game: Game): Passe2Host {
  return {
    account: game.account,
    gfx: () => stageOptions().quality,
    look: () => game.look,
    weak: () => passStageWeak(game),
    onBack: () => showScreen(game.hud, 'menu'),
    onLogin: () => void game.commands.openAccount(),
    onShop: (pane) => void openShop(game, pane),
    onReward: (text, isReward) => tellReward(game, text, isReward),
    onGo: (destination) => goPlay(game, destination),
    onOldClaim: () => claimOld(game),
  };
}

/** Items before money, unlike the classic screen. A refusal must not sound like a reward. */
async function claimOld(game: Game): Promise<string> {
  const reply = await claimPassAll(game.account);
  if (reply.ok) return collectedText([...reply.got, ...moneyTexts(reply)]);
  tellReward(game, reply.error || tr('passe.claimFail'), false);
  return '';
}
