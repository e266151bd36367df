/**
 * What a benchmark may ask of the game. Its runs are trainings, so they leave no record behind, and it drives them
 * itself for as long as `treino.perfBot` is set.
 */
import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { perfBenchQuality } from '@/core/graphics/qualitySwitch';
import { showToast } from '@/hud/race/Notices';
import { releasePlayer } from '@/online/queue/releasePlayer';
import type { QualityChoice } from '@/render/quality/QualityUp';
import { armBench } from './TreinoRun';
import type { TreinoOpts } from './treinoOptions';

export function perfBenchHost(game: Game) {
  const { treino, onb, commands } = game;
  const stopBot = (): void => {
    treino.perfBot = false;
  };
  return {
    canStart: () =>
      isBetweenRuns(game.state) &&
      !game.online.match &&
      releasePlayer(game) &&
      !game.graphics.qualitySwitching &&
      !onb.active &&
      !onb.wanted,
    /** Answers whether the run was started. */
    start(options: TreinoOpts, toast: Markup): boolean {
      if (!isBetweenRuns(game.state) || game.online.match) return false;
      armBench(treino, options, toast);
      treino.perfBot = true;
      commands.startMode('classic');
      return true;
    },
    quit(): void {
      stopBot();
      commands.pause();
      if (game.state !== 'menu') commands.toMenu();
    },
    stopBot,
    state: () => game.state,
    raceTime: () => game.run.raceTime,
    quality: (): QualityChoice => ({ quality: game.settings.quality, lite: game.settings.lite }),
    setQuality: (choice: QualityChoice) => perfBenchQuality(game, choice),
    toast: (message: Markup) => showToast(game.hud, message),
  };
}
