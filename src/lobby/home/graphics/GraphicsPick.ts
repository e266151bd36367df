/** The one question before a new player's first race: which graphics, with the game's own advice marked. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { oneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { isInLobby } from '@/core/gameQueries';
import { adjustsItself, isBenchDue, recommendedQuality, storeGfxPick } from '@/core/graphics/deviceBench';
import { dropPendingQuality } from '@/core/graphics/GraphicsState';
import { runAfterSwitch, switchQuality } from '@/core/graphics/qualitySwitch';
import { setBuildPace } from '@/player/model/carModelSlot';
import { settledWithin } from '@/render/warmup/timeLimit';
import { QUALITY_TIERS, type QualityTier } from '@/shell/gpuTier';
import { qualityWasStored, saveSettings } from '@/shell/settings/settings';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import markup from './graphicsPick.lazy.html?raw';
import './graphicsPick.lazy.css';

registerTexts({
  'start.run': 'Correr',
  'start.back': 'Voltar',
  'gq.continue': 'Continuar',
  'gq.preparing': 'Preparando…',
  'gq.testing': 'Testando o seu aparelho…',
  'gq.tested': 'Testado no seu aparelho.',
  'gq.testedOpt': '{base} · testado no seu aparelho',
  'gq.about.low': 'Mais leve · celular simples',
  'gq.about.medium': 'Equilíbrio',
  'gq.about.high': 'Mais bonito · celular forte ou PC',
});

const REPAINT_MS = 400;
const CAR_PATIENCE_MS = 8000;

export class GraphicsPick {
  readonly root = mountMarkup(markup);
  readonly go = elById<HTMLButtonElement>('gfx-go');
  readonly skip = elById<HTMLButtonElement>('gfx-skip');
  readonly options = [...elById('gfx-opts').querySelectorAll('button')];
  /** Null until the player has touched an option. */
  chosen: QualityTier | null = null;
  /** The starter dialog follows, not a race: there is no way back, only a way past. */
  atStart = false;

  constructor(readonly game: Game) {
    for (const option of this.options) option.addEventListener('click', () => choose(this, option));
    onLangChange(() => setBusy(this, this.go.disabled));
  }

  /** `then` is called when the player goes on, and not when they go back. */
  openGfxPick(then: () => void): void {
    this.open(then, { atStart: false });
  }

  /** Ends when the player has gone on or is called away, and at once when the question cannot be asked now. */
  askAtStart(): Promise<void> {
    return new Promise((goOn) => {
      const visit = this.open(goOn, { atStart: true });
      if (visit) visit.addEventListener('abort', () => goOn());
      else goOn();
    });
  }

  /** Answers null when the question cannot be asked now. */
  private open(then: () => void, { atStart }: { atStart: boolean }): AbortSignal | null {
    // The download may have taken long enough for something else to begin.
    if (!isInLobby(this.game)) return null;
    this.atStart = atStart;
    this.chosen = null;
    setBusy(this, false);
    paint(this);
    const focus = this.options[QUALITY_TIERS.indexOf(selected(this))];
    const signal = openDialog(this.root, { focus, onEscape: () => this.skip.click() });
    if (atStart) funnel('gfx');
    const skip = () => (atStart ? void commit(this, then, 'auto') : closeDialog(this.root));
    this.go.addEventListener('click', () => void commit(this, then, selected(this)), { signal });
    this.skip.addEventListener('click', skip, { signal });
    // The bench may finish while the player is reading.
    const repainting = setInterval(() => paint(this), REPAINT_MS);
    signal.addEventListener('abort', () => clearInterval(repainting));
    return signal;
  }
}

function selected({ game, chosen }: GraphicsPick): QualityTier {
  const followsAdvice = adjustsItself(game) && !qualityWasStored();
  return chosen ?? (followsAdvice ? recommendedQuality(game).rec : game.settings.quality);
}

function paint(pick: GraphicsPick): void {
  const { rec, measured } = recommendedQuality(pick.game);
  const active = selected(pick);
  for (const [index, option] of pick.options.entries()) {
    const q = QUALITY_TIERS[index];
    option.classList.toggle('active', q === active);
    option.classList.toggle('rec', q === rec);
    option.setAttribute('aria-checked', String(q === active));
    const base = tr(`gq.about.${q}`);
    setText(elById(`gfx-about-${q}`), q === rec && measured ? tr('gq.testedOpt', { base }) : base);
  }
  const testing = pick.game.graphics.device.bench !== null || (pick.atStart && isBenchDue(pick.game));
  setText(elById('gfx-status'), testing ? tr('gq.testing') : measured ? tr('gq.tested') : '');
}

function choose(pick: GraphicsPick, option: HTMLElement): void {
  if (pick.go.disabled) return;
  pick.chosen = oneOf(option.dataset.q, QUALITY_TIERS, null);
  paint(pick);
}

function setBusy({ go, skip, atStart }: GraphicsPick, busy: boolean): void {
  go.disabled = skip.disabled = busy;
  const onward = atStart ? 'gq.continue' : 'start.run';
  setText(go, tr(busy ? 'gq.preparing' : onward));
  setText(skip, tr(atStart ? 'tut.skip' : 'start.back'));
}

async function commit(pick: GraphicsPick, then: () => void, choice: QualityTier | 'auto'): Promise<void> {
  const { game } = pick;
  const quality = choice === 'auto' ? recommendedQuality(game).rec : choice;
  pick.chosen = quality;
  storeGfxPick(choice);
  dropPendingQuality(game);
  setBusy(pick, true);
  if (quality !== game.settings.quality) {
    await switchQuality(game, { quality, lite: false }, `escolha do gráfico → ${quality}`);
  } else if (game.player.slot.building && !pick.atStart) {
    await hurryFirstCar(game);
  }
  saveSettings(game.settings);
  closeDialog(pick.root);
  runAfterSwitch(game);
  if (game.state === 'menu' || pick.atStart) then();
}

/** With nothing drawn, the car's build has the page to itself. */
async function hurryFirstCar({ graphics, player }: Game): Promise<void> {
  const hold = ++graphics.holdId;
  graphics.holdRender = true;
  setBuildPace(player, false);
  await settledWithin(player.slot.ready, CAR_PATIENCE_MS);
  setBuildPace(player, true);
  if (hold === graphics.holdId) graphics.holdRender = false;
}
