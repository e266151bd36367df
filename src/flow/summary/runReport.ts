/** Reports a finished run, and shows on its summary what it brought. A feature adds what it has to show of the answer. */

import { guestRun, postRunReport } from '@/account/client/runReports';
import { paintMenuAccount } from '@/account/menuAccountLabels';
import { RUN_MIN_SECONDS } from '@/account/runs/runRules';
import { html, type Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { goldHtml } from '@/economy/currency';
import { setCoinsLine } from '@/hud/gameOverSummary';
import { registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({
  'race.end.gold': '<b>+{gold}</b> de ouro pela corrida',
  'race.end.guestSaved': '<b>+{gold}</b> guardado. ',
  'race.end.guestWait': 'Você tem <b>{gold}</b> de ouro esperando: crie sua conta para pegar',
});

export async function reportRun(game: Game): Promise<void> {
  const { run, hud, account } = game;
  setCoinsLine(hud, null);
  if (run.raceTime < RUN_MIN_SECONDS) return;
  const line = await (account.user ? reportForPlayer(game) : reportForGuest(game));
  if (game.run === run && game.state === 'gameover') setCoinsLine(hud, line);
}

function basicsOf({ run, runMode }: Game) {
  return { mode: runMode, distance: Math.floor(run.distance), seconds: run.raceTime, nearMisses: run.nearMisses };
}

async function reportForPlayer(game: Game): Promise<Markup | null> {
  const { escapes, boostTime, bestCombo } = game.run;
  const report = { ...basicsOf(game), escapes, boostTime: Math.floor(boostTime), bestCombo, model: game.look.model };
  const rewards = await postRunReport(game.account, report);
  return rewards && rewards.gold > 0 ? trHtml('race.end.gold', { gold: goldHtml(rewards.gold) }) : null;
}

async function reportForGuest(game: Game): Promise<Markup | null> {
  const earned = await guestRun(game.account, basicsOf(game));
  if (!earned || earned.pending === 0 || game.account.user) return null;
  paintMenuAccount(null);
  const saved = earned.gold > 0 && trHtml('race.end.guestSaved', { gold: goldHtml(earned.gold) });
  return html`<span class="go-waiting">${saved}${trHtml('race.end.guestWait', { gold: goldHtml(earned.pending) })}</span>`;
}
