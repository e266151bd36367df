/** The paid second chance after a crash: offered for a few seconds, twice a run at most, and granted by the server. */
import { track } from '@/account/api/telemetry';
import { dropReserve } from '@/account/client/retryQueue';
import { payRevive } from '@/account/client/runReports';
import { hideRevivePanel, setReviveBusy, showReviveFailure, showRevivePanel } from '@/account/runs/revivePanel';
import { type ReviveOffer, reviveOffer } from '@/account/runs/runRules';
import type { Game } from '@/core/Game';
import { isPlainRun } from '@/core/gameQueries';
import { phantomActive } from '@/core/race/specialPowers';
import { backOnRoad } from '@/core/run/backOnRoad';
import { bestOfRun } from '@/core/run/localBests';
import { fmtAmount } from '@/economy/currency';
import { bigPopup, showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import { reserveResults } from '../summary/runReport';
import { pause } from './pause';

registerTexts({
  'race.back': 'De volta!',
  'race.rev.fail': '<strong>Não deu para continuar</strong> · {text}',
  'race.tryAgainLow': 'tente de novo',
  'race.rev.nextGold': 'Próximo continuar: {n} de ouro',
  'race.rev.nextGems': 'Próximo continuar: {n} diamantes',
  'race.rev.last': 'Última chance desta corrida',
});

/** A shorter run is quicker started again. */
const WORTH_FROM_M = 150;
const OPEN_MS = { offer: 6000, afterFailure: 2500 } as const;

function nextOffer({ run, account: { user } }: Game): ReviveOffer | null {
  return user && reviveOffer(run.revive.revives, user);
}

function canRevive(game: Game): boolean {
  const { revive, distance } = game.run;
  const isWorthIt = distance > WORTH_FROM_M && !revive.offered;
  return isWorthIt && isPlainRun(game) && !game.dailyRun && !phantomActive(game);
}

/**
 * Opens the panel, where this crash may be undone. The crash stands still for as long as it is open, also while the player
 * looks at another app.
 */
export function offerRevive(game: Game): void {
  const offer = canRevive(game) && nextOffer(game);
  if (!offer) return;
  const { run } = game;
  run.revive.offered = run.revive.open = true;
  reserveResults(game);
  game.tips.hideRace();
  showRevivePanel({
    offer,
    distance: run.distance,
    best: bestOfRun(game),
    openMs: OPEN_MS.offer,
    onAccept: () => acceptRevive(game, offer),
    onDecline: () => declineRevive(game),
  });
  declineAfter(game, OPEN_MS.offer);
  track(game.account, 'reviveOffer');
}

/** Ends the crash at once. While a payment is under way it does nothing, or the player would lose what they paid. */
export function declineRevive(game: Game): void {
  const { run } = game;
  if (!run.revive.open || run.revive.payment.busy) return;
  closeRevive(game);
  track(game.account, 'reviveDecline');
  game.commands.finishRace('crash');
}

export function closeRevive({ account, run: { revive } }: Game): void {
  if (!revive.open) return;
  revive.open = false;
  dropReserve(account);
  clearTimeout(revive.timer);
  hideRevivePanel();
}

function declineAfter(game: Game, delayMs: number): void {
  game.run.revive.timer = setTimeout(() => declineRevive(game), delayMs);
}

async function acceptRevive(game: Game, { currency }: ReviveOffer): Promise<void> {
  const { revive } = game.run;
  if (!revive.open) return;
  const reply = await revive.payment.run(() => {
    clearTimeout(revive.timer);
    setReviveBusy(true);
    return payRevive(game.account, revive.revives, currency);
  });
  if (!reply || !revive.open) return;
  if (reply.ok) driveOn(game);
  else tellFailure(game, reply.error);
}

function tellFailure(game: Game, error: string): void {
  const why = trHtml('race.rev.fail', { text: error || tr('race.tryAgainLow') });
  showToast(game.hud, why);
  showReviveFailure(why, OPEN_MS.afterFailure);
  declineAfter(game, OPEN_MS.afterFailure);
}

function driveOn(game: Game): void {
  const { revive } = game.run;
  revive.revives++;
  revive.offered = false;
  closeRevive(game);
  backOnRoad(game);
  playEscape(game.audio);
  bigPopup(game.hud, tr('race.back'), nextPriceText(nextOffer(game)), 'escape');
  // The answer may have come while the player was in another app.
  if (document.hidden) pause(game);
}

function nextPriceText(next: ReviveOffer | null): string {
  if (!next) return tr('race.rev.last');
  return tr(next.currency === 'gold' ? 'race.rev.nextGold' : 'race.rev.nextGems', { n: fmtAmount(next.price) });
}
