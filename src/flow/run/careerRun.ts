/** A fase of the career once it is under way: its line, its end, and leaving it. */
import { setShown } from '@/base/dom/elements';
import type { CarreiraTentativa } from '@/career/race/careerAttempt';
import type { Game } from '@/core/Game';
import type { RunEnd } from '@/core/runSummary';
import { changeState } from '@/core/stateChange';
import { showScreen } from '@/hud/Hud';
import { bigPopup } from '@/hud/race/Notices';
import { setRunMods } from '@/player/carPower';
import { showDriftResults } from '@/player/drift/driftArming';
import { vibrate } from '@/shell/device';
import { fmtDec2 } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';

const CROSSED_VIBRATION_MS = [40, 30, 40] as const;
const OUTCOMES = { finish: 'chegou', busted: 'preso', crash: 'bateu' } as const;

/** Answers whether the player has just crossed the line of the fase. */
export function crossesCareerLine({ careerRun: { crStart }, run }: Game): boolean {
  return crStart?.run.crossed(run.distance) ?? false;
}

/** The car rolls out behind the line. */
export function crCross(game: Game): void {
  changeState(game, 'finished');
  bigPopup(game.hud, tr('race.fin.title'), tr('race.fin.time', { s: fmtDec2(game.run.raceTime) }), 'escape');
  playEscape(game.audio);
  vibrate(CROSSED_VIBRATION_MS);
}

/** The road stays on screen, without its instruments, behind the result panel of the career. */
export function finishCareer(game: Game, { screen }: CarreiraTentativa, reason: RunEnd): void {
  const { hud } = game;
  changeState(game, 'gameover');
  showScreen(hud, 'race');
  setShown(hud.root, false);
  setShown(hud.controls, false);
  showDriftResults(game.player);
  screen.finish(OUTCOMES[reason]);
}

/** Leaves the career, on the way to the menu or to a run of another kind. */
export function crEnd(game: Game): void {
  const { careerRun, player, screens } = game;
  const { crStart } = careerRun;
  if (!crStart) return;
  careerRun.crStart = null;
  crStart.screen.onMenu();
  setRunMods(player, null);
  screens.entrada.inst?.stop();
}
