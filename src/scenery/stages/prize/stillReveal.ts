/** The prize reveal for weak devices: a picture of the prize shakes, and then the card comes. */
import { closeDialog } from '@/base/dom/dialogs';
import { html } from '@/base/dom/html';
import { hideStageHold } from '../holdLayer';
import type { PrizeModel, StageSpec } from '../rewardStage';
import { stageStillUrl } from '../stageOptions';
import { inTurn, openOverlay, showCard } from './revealOverlay';

/**
 * A model not listed here, such as `pacote`, gets the glow without a picture.
 */
const STILL_MODELS: readonly PrizeModel[] = ['cofre_p', 'cofre_m', 'cofre_g', 'cofre_l', 'presente'];
/**
 * Those left out count as 0, the weakest shake.
 */
const STRENGTH: Partial<Record<PrizeModel, number>> = { cofre_m: 1, cofre_g: 2, cofre_l: 3, presente: 1 };
/** By strength. */
const SHAKES = [
  { seconds: 0.4, degrees: 2 },
  { seconds: 0.55, degrees: 3 },
  { seconds: 0.8, degrees: 4 },
  { seconds: 1.1, degrees: 6 },
] as const;
const TIMES_MS = { arrival: 520, hold: 200, leave: 240 } as const;

/** The parcel's opening over a sheet is for the 3D stage alone. */
export function playStage(spec: StageSpec): Promise<void> {
  // A spec with an intro does not join the line: it resolves at once and opens nothing.
  if (!spec.intro) return inTurn(() => showStill(spec));
  hideStageHold();
  return Promise.resolve();
}

function showStill(spec: StageSpec): Promise<void> {
  const { model, calm } = spec;
  const { seconds, degrees } = SHAKES[STRENGTH[model] ?? 0];
  const picture = STILL_MODELS.includes(model) && html`<img class="st3-still" src="${stageStillUrl(model)}" alt="">`;
  const stage = html`<div class="st3-gl st3-still-box"><i class="st3-still-glow"></i>${picture}</div>`;
  return new Promise((resolve) => {
    let shown = false;
    let closed = false;
    const show = (): void => {
      // The timer may fire after a click has brought the card, or after the overlay began to
      // leave.
      if (shown || closed) return;
      shown = true;
      showCard(root);
    };
    const close = (): void => {
      if (closed) return;
      closed = true;
      root.classList.add('bye');
      setTimeout(() => closeDialog(root), TIMES_MS.leave);
    };
    // Also reached when the dialog is closed from outside. Setting `closed` keeps the pending
    // timer from showing a card that has gone.
    const gone = (): void => {
      closed = true;
      resolve();
    };
    // The first click brings the card and the next one closes, wherever it lands. A key closes
    // straight away, even during the shake.
    const press = (onButton: boolean): void => (shown || onButton ? close() : show());
    const style = `--st3-shake:${seconds}s;--st3-amp:${degrees}deg`;
    // `show` and `close` use `root` before this line, which works because they run after it has
    // been set.
    const root = openOverlay(
      spec,
      stage,
      { press, key: close, gone },
      { classes: 'st3-simple', style, holdMs: TIMES_MS.hold },
    );
    // For `cofre_l` that is 520 + 1100 = 1620 ms, for `cofre_p` 920.
    setTimeout(show, calm ? 0 : TIMES_MS.arrival + 1000 * seconds);
  });
}
