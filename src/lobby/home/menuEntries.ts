/** The ways from the lobby into a run: the modes screen with its hyper-power choice. */
import { accountLevel } from '@/account/accountLevel';
import { refreshDaily } from '@/account/daily/dailyCard';
import { loadMini } from '@/account/ranking/miniRanking';
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import { openStarter, wantsStarter } from '@/coach/starter/starterFlow';
import { paintCard } from '@/coach/training/treinoUi';
import type { Game } from '@/core/Game';
import { isMenuFree, isNewPlayer, overlayOpen } from '@/core/gameQueries';
import { gfxPicked } from '@/core/graphics/deviceBench';
import { setHyperPower } from '@/core/race/specialPowers';
import { paintModes } from '@/garage/performance/performanceEntry';
import { showScreen } from '@/hud/Hud';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fmtDistance } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { streamerAvailable } from '@/site/streamerSwitches';

registerTexts({ 'modes.lv': 'Nível {n}' });

export function bindModes(game: Game): void {
  if (asksGraphics(game)) game.screens.graphicsPick.preload();
  // On a slow line the screen may be open before its language is there.
  onLangChange(() => {
    paintModes(game);
    paintModeLevels(game);
  });
  const checkbox = elById<HTMLInputElement>('modes-hyper-on');
  checkbox.addEventListener('change', () => {
    setHyperPower(game, checkbox.checked);
    paintHyperToggle(game);
  });
}

function asksGraphics(game: Game): boolean {
  return isNewPlayer(game) && !gfxPicked();
}

/** From the lobby. A new player is asked one question, dresses a car, and then drives. */
export function play(game: Game): void {
  if (game.state !== 'menu' || overlayOpen()) return;
  const isBare = wantsStarter(game);
  if (!isNewPlayer(game)) showScreen(game.hud, 'modes');
  else if (!releasePlayer(game)) return;
  else if (isBare) void openStarter(game, () => startFirstRun(game));
  else if (asksGraphics(game)) void pickGraphics(game);
  else startFirstRun(game);
}

/** Nobody is kept from the road because the question cannot be downloaded: the game's own advice holds until then. */
async function pickGraphics(game: Game): Promise<void> {
  const { graphicsPick } = game.screens;
  await graphicsPick.warm();
  if (!isMenuFree(game)) return;
  if (graphicsPick.inst) graphicsPick.inst.openGfxPick(() => startFirstRun(game));
  else startFirstRun(game);
}

function startFirstRun({ commands, onb }: Game): void {
  commands.startMode(onb.pending ? 'chase' : 'classic');
}

/** The screen has just been shown. */
export function fillModes(game: Game): void {
  paintHyperToggle(game);
  paintModes(game);
  paintModeLevels(game);
  paintCard(game.treino);
  if (switchOn('carreira') || game.screens.careerCard.ready) void game.screens.careerCard.ui.paintCard();
  if (isStreamer(game) || game.screens.streamerCard.ready) void game.screens.streamerCard.ui.paintCard();
  loadMini(game);
  void refreshDaily(game);
  // The button that had the focus is gone, and the keyboard needs a place to go on from.
  elById('mode-classic').focus({ preventScroll: true });
}

function isStreamer({ account }: Game): boolean {
  return account.user?.stLive === true && streamerAvailable();
}

function paintModeLevels({ account }: Game): void {
  const level = accountLevel(account.user);
  for (const label of elById('modes').querySelectorAll('[data-mode-lv]')) {
    setShown(label, level !== null);
    if (level) setText(label, tr('modes.lv', { n: level.n }));
  }
}

/** The secret car always drives at full power, so it has nothing to choose. */
function paintHyperToggle(game: Game): void {
  const { model } = game.look;
  const block = elById('modes-hyper');
  setShown(block, CAR_SPECS[model]?.perf === 'hyper' && !isSecretCar(model));
  block.classList.toggle('on', game.powers.hyperPower);
  elById<HTMLInputElement>('modes-hyper-on').checked = game.powers.hyperPower;
}

/** The lobby names the chase mode's record once there is one. */
export function showChaseBest({ bests }: Game): void {
  setShown(elById('menu-chase-record'), bests.bestChase > 0);
  for (const id of ['menu-best-chase', 'mode-best-chase']) setText(elById(id), fmtDistance(bests.bestChase));
}
