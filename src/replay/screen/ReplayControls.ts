/** The controls over a saved replay: its time, its camera, and what can be done with it. One set serves every viewing. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { addScreen } from '@/hud/Hud';
import { fmtDate, fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr, trKnown } from '@/shell/text/texts';
import { type CamMode, nextCam } from '../playerCameras';
import { nextOpp, nextSpeed, OWN_CAR, seek } from '../ReplayPlayer';
import type { SavedViewing } from '../savedReplay';
import { bindFreeCamera } from './freeCameraGestures';
import markup from './replayControls.lazy.html?raw';
import { shareReplay } from './replayFiles';
import { fmtTime, modeName, opponentsText, resultText } from './replayTexts';
import { videoType } from './replayVideo';
import { savedDelete, savedVideo, savedVideoEnd } from './savedActions';
import './replayControls.lazy.css';

// Some keys are put together at run time, from data-rpl in the markup and from the camera mode, so
// a search for the whole key may find no use. A new camera mode needs its own 'rpl.cam.' text.
registerTexts({
  'rpl.badge': 'Replay',
  'rpl.seek': 'Tempo do replay',
  'rpl.play': 'Play',
  'rpl.pause': 'Pausar',
  'rpl.cam': 'Câmera',
  'rpl.cam.chase': 'Atrás do carro',
  'rpl.cam.opp': 'Adversário',
  'rpl.cam.cine': 'Cinema',
  'rpl.cam.drone': 'Drone',
  'rpl.cam.free': 'Livre',
  'rpl.camFreeHint': 'Arraste para girar · pinça ou roda do mouse para aproximar',
  'rpl.opp': 'Trocar adversário',
  'rpl.hud': 'Esconder botões',
  'rpl.hudHint': 'Toque na tela para mostrar os botões',
  'rpl.exit': 'Sair',
  'rpl.video': 'Exportar vídeo',
  'rpl.videoAsk':
    'O vídeo é gravado em tempo real, do começo ao fim, sem som e sem os botões. Fica pesado: cerca de {mb} MB por minuto (uns {total} MB este). Continuar?',
  'rpl.videoRec': 'Gravando vídeo {t}',
  'rpl.videoStop': 'Parar',
  'rpl.videoDone': 'Vídeo pronto',
  'rpl.videoFail': 'Não deu para gravar o vídeo neste aparelho',
});

/**
 * Steps of the slider, whose own range has to run from 0 to this number. At 250, a replay of 30
 * seconds is sought 7.5 seconds after its start.
 */
const RANGE = 1000;

export class ReplayControls {
  /**
   * Has to come before the two fields below, which look up elements of this markup.
   */
  readonly root = mountMarkup(markup);
  private readonly range = elById<HTMLInputElement>('rpl-range');
  private readonly chipButton = elById('rpl-recchip');
  private viewing: SavedViewing | null = null;
  private onChip: () => void = () => undefined;
  /** What was written last: whole seconds, thousandths of the way, and what the buttons say. */
  private readonly shown = { second: -1, progress: -1, stands: false, speed: 0, cam: 'chase' as CamMode };

  constructor(private readonly game: Game) {
    addScreen(game.hud, 'viewer', this.root);
    // Fires while the slider is dragged. Writing its value in sync() does not fire it, so playing
    // never seeks.
    this.range.addEventListener('input', () => {
      const { viewing } = this;
      if (viewing) seek(viewing.sr, viewing.sr.start + (Number(this.range.value) / RANGE) * viewing.sr.duration);
    });
    this.bindButtons();
    // Bound once for all viewings, so it asks for the cameras each time and gets null between
    // viewings.
    bindFreeCamera(
      this.root,
      () => this.viewing?.sr.cams ?? null,
      () => this.setHud(false),
    );
  }

  private bindButtons(): void {
    const { game } = this;
    this.onPress('rpl-play', ({ sr }) => {
      if (sr.t >= sr.end) seek(sr, sr.start);
      sr.paused = !sr.paused;
    });
    this.onPress('rpl-speed', ({ sr }) => nextSpeed(sr));
    this.onPress('rpl-cam', ({ sr }) => nextCam(sr.cams, sr.hasOpp));
    // What the last frame followed decides, not the camera mode: if the recorded player was
    // already watching others, the chosen camera stays.
    this.onPress('rpl-opp', ({ sr, followed }) => {
      nextOpp(sr);
      // While the player's own car is followed, nobody would see it.
      if (followed === OWN_CAR) sr.cams.cam = 'opp';
    });
    this.onPress('rpl-hud', () => this.setHud(true));
    this.onPress('rpl-video', (viewing) => void savedVideo(game, viewing, this));
    this.onPress('rpl-share', ({ meta }) => void shareReplay(meta));
    this.onPress('rpl-delete', (viewing) => void savedDelete(game, viewing));
    this.onPress('rpl-exit', (viewing) => viewing.exit());
    // Wrapped, so that the action is read at the click. Passing onChip itself would keep the empty
    // one it starts with.
    onClick(this.chipButton.id, () => this.onChip());
  }

  /**
   * The listeners stay for good and look up the viewing when pressed; after close() they do
   * nothing.
   */
  private onPress(id: string, action: (viewing: SavedViewing) => void): void {
    onClick(id, () => {
      if (this.viewing) action(this.viewing);
    });
  }

  open(viewing: SavedViewing): void {
    const { meta, sr } = viewing;
    this.viewing = viewing;
    // No real second or progress is −1, so the first sync() writes both, even if the last viewing
    // ended at the same place.
    this.shown.second = this.shown.progress = -1;
    this.shown.speed = 0;
    this.setHud(false);
    // Also takes away a chip that the last viewing left, together with its action.
    this.setRecording(false);
    for (const element of this.root.querySelectorAll<HTMLElement>('[data-rpl]')) {
      setText(element, trKnown(`rpl.${element.dataset.rpl}`, ''));
    }
    this.range.ariaLabel = tr('rpl.seek');
    setText(elById('rpl-name'), joined(modeName(meta), resultText(meta)));
    setText(elById('rpl-sub'), joined(opponentsText(meta), fmtDate(meta.at)));
    // With a single opponent there is nobody to change to.
    setShown(elById('rpl-opp'), sr.rp.length > 1);
    setShown(elById('rpl-video'), videoType() !== null);
  }

  close(): void {
    // From here on sync() returns at once. Hiding the screen is left to whoever shows the next
    // one.
    this.viewing = null;
  }

  /** Every frame; the page is written only where something has changed. */
  sync(): void {
    const { viewing, shown } = this;
    if (!viewing) return;
    const { sr, video } = viewing;
    // At its end a replay counts as standing even if it is not paused, so the button offers to
    // play.
    const stands = sr.paused || sr.t >= sr.end;
    if (stands !== shown.stands || sr.speed !== shown.speed || sr.cams.cam !== shown.cam) {
      shown.stands = stands;
      shown.speed = sr.speed;
      shown.cam = sr.cams.cam;
      this.paintButtons();
    }
    const second = Math.floor(sr.t - sr.start);
    if (second !== shown.second) {
      shown.second = second;
      this.paintTime(`${fmtTime(second)} / ${fmtTime(sr.duration)}`);
    }
    // A progress of 0.4567 becomes step 457 and a fill of 45.7%. Changes smaller than a step leave
    // the page alone.
    const progress = Math.round(sr.progress * RANGE);
    if (progress !== shown.progress) {
      shown.progress = progress;
      this.range.value = String(progress);
      this.range.style.setProperty('--fill', `${(100 * progress) / RANGE}%`);
    }
    // True on each further frame at the end too, so the call repeats for as long as viewing.video
    // is set.
    if (video && sr.t >= sr.end) void savedVideoEnd(this.game, viewing, this);
  }

  private paintButtons(): void {
    const { stands, speed, cam } = this.shown;
    setText(captionOf('rpl-play'), tr(stands ? 'rpl.play' : 'rpl.pause'));
    // Only the reference of the icon changes; the caption is written separately and the button
    // keeps its children.
    elById('rpl-play')
      .querySelector('use')
      ?.setAttribute('href', stands ? '#i-play' : '#i-pause');
    setText(captionOf('rpl-speed'), `${fmtNumber(speed)}x`);
    setText(captionOf('rpl-cam'), `${tr('rpl.cam')}: ${tr(`rpl.cam.${cam}`)}`);
    setShown(elById('rpl-freehint'), cam === 'free');
  }

  private paintTime(time: string): void {
    setText(elById('rpl-time'), time);
    // During a recording the chip carries the time as well, and pressing it still stops.
    if (this.viewing?.video) setText(this.chipButton, joined(tr('rpl.videoRec', { t: time }), tr('rpl.videoStop')));
  }

  private setHud(hidden: boolean): void {
    this.root.classList.toggle('is-clean', hidden);
  }

  /** Answers whether the buttons had been put away. */
  callBack(): boolean {
    const wasHidden = this.root.classList.contains('is-clean');
    this.setHud(false);
    return wasHidden;
  }

  /** While a video is made, nothing may be in the picture but the way to end it. */
  setRecording(on: boolean): void {
    const { viewing, game } = this;
    this.root.classList.toggle('is-rec', on);
    // Makes the next sync() write the time again, and with it the chip, without waiting for the
    // second to change.
    this.shown.second = -1;
    if (on && viewing) this.chip(tr('rpl.videoStop'), () => void savedVideoEnd(game, viewing, this));
    else this.chip(null);
  }

  /**
   * Null hides the chip and, with the default action, makes a press do nothing. Every call
   * replaces the action, so a text without one also drops the previous action.
   */
  chip(text: string | null, action: () => void = () => undefined): void {
    setText(this.chipButton, text ?? '');
    setShown(this.chipButton, text !== null);
    this.onChip = action;
  }
}

/**
 * Relies on the caption being the second child of its button in the markup.
 */
const captionOf = (id: string): Element => elById(id).children[1];
/**
 * Empty parts are dropped, so a missing result leaves no separator behind.
 */
const joined = (...parts: string[]): string => parts.filter(Boolean).join(' · ');
