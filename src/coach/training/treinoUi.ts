/** Where a training shows outside its dialog: its card among the modes, its label in the race, and its summary. */
import { elById, setShown } from '@/base/dom/elements';
import { setHtml, setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import type { SoloEnd } from '@/core/runSummary';
import { setRetryLabel } from '@/hud/end/gameOverSummary';
import { onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import type { TreinoRun } from './TreinoRun';
import { slowPercent, treinoChipsHtml } from './treinoOptions';

registerTexts({
  'treino.fullSpeed': 'Normal',
  'treino.over': 'Fim do treino',
  'treino.again': 'Treinar de novo',
});

export function bindTreino({ treino }: Game): void {
  onLaunchFlags(() => paintCard(treino));
  onLangChange(() => paintCard(treino));
}

export function paintCard({ opts }: TreinoRun): void {
  setShown(elById('treino-card'), switchOn('treino'));
  setHtml(elById('treino-chips'), treinoChipsHtml(opts));
}

/** After the HUD has been given the run's record, whose place a training takes. */
export function paintRace({ treino: { active, opts }, hud }: Game): void {
  const { classList } = hud.screens.gameover;
  classList.toggle('go-treino', active);
  classList.toggle('tr-nopolice', active && !opts.police);
  if (!active) return;
  setText(hud.readouts.bestLabel, tr('race.best.practice'));
  setText(hud.readouts.best, opts.slow < 1 ? `${slowPercent(opts)}%` : tr('treino.fullSpeed'));
}

/** Over a summary that is on screen already. */
export function paintResult({ treino, hud }: Game, reason: SoloEnd): void {
  setHtml(elById('treino-note-chips'), treinoChipsHtml(treino.opts));
  setText(elById('go-kicker'), tr('race.best.practice'));
  setText(elById('go-title'), tr(reason === 'busted' ? 'race.go.busted' : 'treino.over'));
  setRetryLabel(hud, tr('treino.again'));
}
