/** The panel that offers to drive on after a crash. It only shows; the run's flow decides. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, setShown } from '@/base/dom/elements';
import { type Markup, setHtml, setText } from '@/base/dom/html';
import { RECORD_WORTH_CHASING_M } from '@/core/run/localBests';
import { amountLabel, fmtAmount } from '@/economy/currency';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { ReviveOffer } from './runRules';

registerTexts({
  'race.rev.near': 'Faltam {m} m para o seu recorde!',
  'race.rev.crashed': 'Bateu a {m} m',
  'race.rev.broke': 'Sem ouro nem diamante · ganhe ouro correndo e nas missões',
});

/** The record is named when less than this share of it is missing. */
const NEAR_SHARE = 0.35;

interface ReviveView {
  offer: ReviveOffer;
  distance: number;
  best: number;
  openMs: number;
  onAccept(): void;
  onDecline(): void;
}

export function showRevivePanel({ offer, distance, best, openMs, onAccept, onDecline }: ReviveView): void {
  paintKicker(distance, best);
  paintPrice(offer);
  // Not the buy button: the player's thumb may still be on the key that fires the nitro.
  const signal = openDialog(elById('revive'), { focus: elById('revive-panel'), onEscape: onDecline });
  elById('revive-go').addEventListener('click', onAccept, { signal });
  elById('revive-no').addEventListener('click', onDecline, { signal });
  setReviveBarTime(openMs);
}

export function hideRevivePanel(): void {
  closeDialog(elById('revive'));
}

/** While the server is being paid there is nothing to choose, and no time runs out. */
export function setReviveBusy(busy: boolean): void {
  for (const id of ['revive-go', 'revive-no']) elById<HTMLButtonElement>(id).disabled = busy;
  elById('revive-bar').classList.toggle('running', !busy);
}

/** The panel may cover the toasts, so it says this itself too. */
export function showReviveFailure(why: Markup, openMs: number): void {
  setNote(why);
  setReviveBarTime(openMs);
  setReviveBusy(false);
}

function setNote(note: Markup | null): void {
  setShown(elById('revive-need'), note !== null);
  if (note) setHtml(elById('revive-need'), note);
}

function setReviveBarTime(durationMs: number): void {
  elById('revive-bar').style.animationDuration = `${durationMs}ms`;
}

function paintKicker(distance: number, best: number): void {
  const kicker = elById('revive-kicker');
  const missingM = Math.ceil(best - distance);
  const near = best > RECORD_WORTH_CHASING_M && missingM > 0 && missingM < NEAR_SHARE * best;
  kicker.classList.toggle('near', near);
  if (near) setText(kicker, tr('race.rev.near', { m: fmtInt(missingM) }));
  else setText(kicker, tr('race.rev.crashed', { m: fmtInt(Math.floor(distance)) }));
}

function paintPrice({ currency, price, affordable }: ReviveOffer): void {
  setReviveBusy(false);
  elById('revive-ico').className = currency === 'gold' ? 'coin' : 'gem';
  setText(elById('revive-cost'), fmtAmount(price));
  elById('revive-price').setAttribute('aria-label', amountLabel(currency, price));
  elById<HTMLButtonElement>('revive-go').disabled = !affordable;
  setNote(affordable ? null : trHtml('race.rev.broke'));
}
