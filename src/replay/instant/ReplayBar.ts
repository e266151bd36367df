/** The buttons over an instant replay. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { addScreen } from '@/hud/Hud';
import { registerTexts, tr } from '@/shell/text/texts';
import { endInstantReplay, setReplaySpeed } from './instantReplayFlow';
import markup from './replayBar.lazy.html?raw';
import { nextShot, shotName } from './shots';
import './replayBar.lazy.css';

registerTexts({
  'replay.slow': 'Lento',
  'replay.normal': 'Normal',
  'replay.pause': 'Pausar',
  'replay.resume': 'Continuar',
  'replay.inside': 'Dentro',
  'replay.outside': 'Fora',
  'replay.shot.inside': 'Dentro do carro',
});

/**
 * A factor on the playback's clock: at 0.35, ten seconds of play move the replay on by 3.5.
 */
const SLOW_MOTION = 0.35;

/**
 * Mounts the replay screen once and wires its buttons. The clicks change state in the game's
 * replay and cockpit, not here, so labels and progress follow only when `paint` is called again.
 */
export class ReplayBar {
  private readonly shot: HTMLElement;
  private readonly bar: HTMLElement;
  private readonly slow: HTMLElement;
  private readonly pause: HTMLElement;
  private readonly inside: HTMLElement;
  /** Of the bar, in tenths of a percent. */
  private shownProgress = -1;

  constructor(private readonly game: Game) {
    addScreen(game.hud, 'replay', mountMarkup(markup));
    this.shot = elById('replay-shot');
    this.bar = elById('replay-progress');
    this.slow = elById('replay-slow');
    this.pause = elById('replay-pause');
    this.inside = elById('replay-inside');
    const { instant } = game.replay;
    // The distance is read at the click, not at mounting: `now` is one object that the playback
    // keeps rewriting.
    onClick('replay-cam', () => nextShot(instant.shots, instant.now.d));
    onClick('replay-inside', () => {
      if (game.cockpit) game.cockpit.replay.inside = !game.cockpit.replay.inside;
    });
    // Any speed but 1 counts as slow, so a second press returns to 1.
    onClick('replay-slow', () => setReplaySpeed(game, instant.speed === 1 ? SLOW_MOTION : 1));
    onClick('replay-pause', () => {
      // While paused, `updateReplay` holds the time and the shots still but goes on showing the
      // moment.
      instant.paused = !instant.paused;
    });
    onClick('replay-exit', () => endInstantReplay(game));
  }

  /** Every step; it writes only what has changed. */
  paint(): void {
    const { instant } = this.game.replay;
    const { cockpit } = this.game;
    setText(this.shot, cockpit?.replay.active ? tr('replay.shot.inside') : shotName(instant.shots));
    this.offerInside(cockpit?.on === true, cockpit?.replay.inside === true);
    setText(this.slow, tr(instant.speed === 1 ? 'replay.slow' : 'replay.normal'));
    setText(this.pause, tr(instant.paused ? 'replay.resume' : 'replay.pause'));
    // Tenths of a percent: 0.4567 becomes 457 and is written as 45.7%. The field starts at −1,
    // which no progress gives, so the first paint writes the bar.
    const progress = Math.round(instant.progress * 1000);
    // Leaves the method early, so whatever has to be painted at every step belongs above.
    if (progress === this.shownProgress) return;
    this.shownProgress = progress;
    this.bar.style.setProperty('--v', `${progress / 10}%`);
  }

  /** Only to those who drive from inside. */
  private offerInside(offered: boolean, chosen: boolean): void {
    setShown(this.inside, offered);
    const text = tr(chosen ? 'replay.outside' : 'replay.inside');
    setText(this.inside, text);
  }
}
