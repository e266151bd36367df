/** What the screen knows of the week: asked for when it opens, and again by itself when the doors open or close. */
import { galpaoAct } from '@/account/api/money/economy';
import { isIosApp } from '@/shell/appShell';
import { tr } from '@/shell/text/texts';
import type { GalpaoUi } from './GalpaoUi';
import { paintTimes, renderBody } from './marketBody';
import { closeSheet, openSheet } from './offerSheet';

const RELOAD_EVERY_MS = 5000;

export async function loadMarket(ui: GalpaoUi): Promise<void> {
  const { page } = ui;
  const { account } = ui.game;
  const { playerKey } = account;
  if (playerKey !== ui.owner) ui.st = null;
  ui.owner = playerKey;
  if (!account.loggedIn) {
    renderBody(ui, 'login');
    return;
  }
  const reply = await galpaoAct(account, { act: 'state' });
  if (!page || ui.page !== page || ui.owner !== playerKey) return;
  if (!reply.ok) {
    // From here on only the player asks again.
    ui.reloadAt = Infinity;
    ui.msg = reply.error || tr('galpao.errNet');
    renderBody(ui, 'error');
    return;
  }
  // What is on the sheet went with its week; another offer may have its place now.
  if (reply.week !== ui.st?.week) closeSheet(ui);
  ui.take(reply);
  ui.reloadAt = Math.min(ui.reloadAt, performance.now());
  if (isIosApp() && !ui.fixed) {
    ui.close();
    return;
  }
  renderBody(ui, 'week');
  const { pick } = ui;
  ui.pick = -1;
  openSheet(ui, pick);
}

/** Every second. */
export function tick(ui: GalpaoUi): void {
  if (!ui.st) return;
  paintTimes(ui);
  const now = performance.now();
  if (ui.leftMs > 0 || ui.page?.act.busy || now - ui.reloadAt <= RELOAD_EVERY_MS) return;
  ui.reloadAt = now;
  void loadMarket(ui);
}
