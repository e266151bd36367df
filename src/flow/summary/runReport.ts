/** Reports a finished run, and shows on its summary what it brought. A feature adds what it has to show of the answer. */

import { guestRun, postRunReport } from '@/account/client/runReports';
import { paintMenuAccount } from '@/account/menuAccountLabels';
import { RUN_MIN_SECONDS } from '@/account/runs/runRules';
import { html } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { goldHtml } from '@/economy/currency';
import { setCoinsLine } from '@/hud/gameOverSummary';
import { stageOptions } from '@/scenery/stages/stageOptions';
import { registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({
  'race.end.gold': '<b>+{gold}</b> de ouro pela corrida',
  'race.end.guestSaved': '<b>+{gold}</b> guardado. ',
  'race.end.guestWait': 'Você tem <b>{gold}</b> de ouro esperando: crie sua conta para pegar',
});

/** The share of the screen's height from which the coins fly. */
const COINS_FROM_HEIGHT = 0.28;

export async function reportRun(game: Game): Promise<void> {
  const { run, hud, account } = game;
  setCoinsLine(hud, null);
  if (run.raceTime < RUN_MIN_SECONDS) return;
  const stillShown = () => game.run === run && game.state === 'gameover';
  await (account.user ? reportForPlayer : reportForGuest)(game, stillShown);
}

/** The summary stops asking for an account once there is one. */
export function dropGuestLine({ hud }: Game): void {
  if (hud.resultLines.coins.querySelector('.go-waiting')) setCoinsLine(hud, null);
}

function basicsOf({ run, runMode }: Game) {
  return { mode: runMode, distance: Math.floor(run.distance), seconds: run.raceTime, nearMisses: run.nearMisses };
}

async function reportForPlayer(game: Game, stillShown: () => boolean): Promise<void> {
  const { escapes, boostTime, bestCombo } = game.run;
  const report = { ...basicsOf(game), escapes, boostTime: Math.floor(boostTime), bestCombo, model: game.look.model };
  const rewards = await postRunReport(game.account, report);
  if (rewards && rewards.gold > 0 && stillShown()) await showGold(game, rewards.gold, stillShown);
}

/** The coins are an ornament: when they cannot be downloaded, the line says it all. */
async function showGold({ hud }: Game, gold: number, stillShown: () => boolean): Promise<void> {
  setCoinsLine(hud, trHtml('race.end.gold', { gold: goldHtml(gold) }));
  const coins = await import('@/economy/wallet/rewardFly').catch(() => null);
  if (!coins || !stillShown()) return;
  const from = { x: innerWidth / 2, y: innerHeight * COINS_FROM_HEIGHT };
  await coins.flyRewards({ ...stageOptions(), gold, from, to: hud.resultLines.coins.querySelector('b') });
}

async function reportForGuest(game: Game, stillShown: () => boolean): Promise<void> {
  const earned = await guestRun(game.account, basicsOf(game));
  if (!earned || earned.pending === 0 || game.account.user) return;
  paintMenuAccount(null);
  if (!stillShown() || !game.onb.popupsAllowed) return;
  const saved = earned.gold > 0 && trHtml('race.end.guestSaved', { gold: goldHtml(earned.gold) });
  const waiting = trHtml('race.end.guestWait', { gold: goldHtml(earned.pending) });
  setCoinsLine(game.hud, html`<span class="go-waiting">${saved}${waiting}</span>`);
}
