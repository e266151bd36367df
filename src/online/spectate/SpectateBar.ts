/**
 * The buttons of a player who is out: in a crash, the ways to pass the time; while watching, whose car it is, the
 * camera, and the way back.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { shareInvite } from '../people/roomInvite';
import type { SpecCamera } from './SpectateState';
import markup from './spectateBar.lazy.html?raw';
import { nextSpecCamera } from './spectateCamera';
import { spectateStep, startFreeSpectate, stopWatching } from './spectatedCar';
import './spectateBar.lazy.css';

registerTexts({
  'race.cam.rear': 'Traseira',
  'race.cam.front': 'Frontal',
  'race.cam.auto': 'Automática',
  'race.cam.pit': 'Pit',
  'race.cam.gap': 'Gapcam',
  'race.cam.ride': 'Carona',
  'race.spec.watching2': 'Assistindo',
  'race.spec.ridingWith': 'De carona com',
  'race.spec.exitRide': 'Sair da carona',
  'race.spec.backToRoad': 'Voltar à pista',
  'race.spec.result': 'Resultado',
  'race.spec.exit': 'Sair',
});

/**
 * A camera added to `SpecCamera` does not compile until it has a name here.
 */
const CAMERA_NAMES: Readonly<Record<SpecCamera, TextKey>> = {
  tras: 'race.cam.rear',
  frente: 'race.cam.front',
  auto: 'race.cam.auto',
  pit: 'race.cam.pit',
  gap: 'race.cam.gap',
  carona: 'race.cam.ride',
};

export class SpectateBar {
  private readonly bar: HTMLElement;

  constructor(private readonly game: Game) {
    // Has to come first: the lookups below need the elements that the markup brings.
    mountMarkup(markup, game.hud.root);
    this.bar = elById('spectate');
    onClick('spec-prev', () => spectateStep(game, -1));
    onClick('spec-next', () => spectateStep(game, 1));
    onClick('spec-leave', () => stopWatching(game));
    // The name is repainted here because `show` runs only when a car is taken up, not when the
    // camera changes.
    onClick('spec-cam', () => {
      nextSpecCamera(game);
      this.paintCamera();
    });
    onClick('free-spec', () => startFreeSpectate(game));
    onClick('free-call', () => void shareInvite(game));
  }

  /** `hasOthers`: there are more cars to flick through. */
  show(name: string, hasOthers: boolean): void {
    const { riding } = this.game.online;
    setText(elById('spec-caption'), tr(riding ? 'race.spec.ridingWith' : 'race.spec.watching2'));
    setText(elById('spec-name'), name);
    // `watch` passes false for a rider, and when no second car still runs, so there is nothing to
    // step to.
    for (const id of ['spec-prev', 'spec-next']) setShown(elById(id), hasOthers);
    setText(elById('spec-leave'), tr(this.wayOut));
    this.paintCamera();
    this.setWatching(true);
  }

  /**
   * The order decides: a rider reads 'Sair da carona' even if `watchOnly` is set too. With neither
   * set, a timed match gives 'Resultado' and an untimed one 'Voltar à pista'. Only the label is
   * chosen here; the click goes to `stopWatching`, which picks the way by `carless`.
   */
  private get wayOut(): TextKey {
    const { watchOnly, riding, timed } = this.game.online;
    if (riding) return 'race.spec.exitRide';
    if (watchOnly) return 'race.spec.exit';
    return timed ? 'race.spec.result' : 'race.spec.backToRoad';
  }

  hide(): void {
    // The buttons of `offer` are not touched; `hideFreeSpec` takes those away.
    this.setWatching(false);
  }

  /** In the seconds between a crash in free roam and the next life. */
  offer(canWatch: boolean, canCall: boolean): void {
    setShown(elById('free-spec'), canWatch);
    setShown(elById('free-call'), canCall);
  }

  /**
   * The arrows are missing from this list because `show` sets them by `hasOthers`.
   */
  private setWatching(on: boolean): void {
    for (const element of [this.bar, elById('spec-cam'), elById('spec-leave')]) setShown(element, on);
  }

  private paintCamera(): void {
    // Reads the state at each call. `beginSpectating` sets `specCam` before it calls `watch`, so
    // the first `show` already paints the right name.
    setText(elById('spec-cam-name'), tr(CAMERA_NAMES[this.game.spectate.specCam]));
  }
}
