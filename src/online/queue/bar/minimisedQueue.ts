/** A search that is folded into a bar at the top of the page, so that its player can use the menu while waiting. */
import { closeDialog, closeDialogs } from '@/base/dom/dialogs';
import type { Game } from '@/core/Game';
import { closeGarage } from '@/garage/garageEntry';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { callOffTrip } from '@/group/party/partyTrip';
import { showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { cancel } from '@/online/relay/requests';
import { closeSettings } from '@/settings/settingsEntry';
import { vibrate } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { playCountdown } from '@/sound/cues/gameCues';
import { unlockSound } from '@/sound/soundCore';

registerTexts({
  'race.q.cancelled': '<strong>Busca cancelada</strong>',
  'race.q.cancelledWhy': '<strong>Busca cancelada</strong> · {text}',
  'race.q.ended': 'Busca encerrada',
});

const FOUND_VIBRATION_MS = [70, 60, 140] as const;

export function canMinimize({ state, online }: Game): boolean {
  return (switchOn('filaLivre') || switchOn('squad')) && state === 'menu' && !online.match;
}

/** Whether going back leaves the search running in the bar. A way into a free roam or a private room ends instead. */
export function canFoldSearch(game: Game): boolean {
  const { searching, lastQueue } = game.mp;
  return searching && lastQueue !== null && lastQueue.mode !== 'free' && !lastQueue.priv && canMinimize(game);
}

export function minimizeQueue(game: Game): void {
  if (!canMinimize(game) || !game.mp.searching) return;
  foldSearch(game);
  showScreen(game.hud, 'menu');
}

export function foldSearch({ queue, mp, screens }: Game): void {
  queue.queueMin = mp.lastQueue?.mode === 'ranked' ? 'rk' : 'mp';
  queue.mpOpen = false;
  if (queue.queueMin === 'rk') screens.ranked.inst?.minimize();
  screens.queueBar.ui.show(mp.searchSince || Date.now());
}

/** Back to the online screen, from a tap on the bar. */
export function restoreQueue(game: Game): void {
  const { queueMin } = game.queue;
  if (!queueMin || game.state !== 'menu' || game.online.match) return;
  unfold(game);
  if (queueMin === 'rk') game.screens.ranked.ui.restoreSearch();
}

export function cancelMinQueue(game: Game): void {
  if (game.queue.queueMin) endSearch(game);
}

/** Folded or not; also the wait in a private lobby. */
export function endSearch(game: Game): void {
  const { queue, mp, hud, screens } = game;
  callOffTrip(game);
  queue.queueMin = null;
  screens.queueBar.ui.hide();
  cancel(mp);
  screens.community.inst?.endQueueCall();
  screens.ranked.ui.close();
  screens.online.ui.showForm();
  showToast(hud, trHtml('race.q.cancelled'));
}

/** The link was lost while the search was folded. */
export function loseMinQueue({ queue, online, hud, screens }: Game, text: string): void {
  if (!queue.queueMin || online.match) return;
  queue.queueMin = null;
  screens.queueBar.ui.lost(tr('race.mp.dropped'));
  showToast(hud, trHtml('race.q.cancelledWhy', { text }));
}

/** Every second while the bar is up. */
export function queueTick({ queue, mp, online, screens }: Game): void {
  if (!queue.queueMin) screens.queueBar.ui.hide();
  else if (!online.match && !mp.searching) {
    queue.queueMin = null;
    screens.queueBar.ui.lost(tr('race.q.ended'));
  }
}

/** A match was found: the player may be anywhere in the menu, and looking elsewhere. */
export function queueFound(game: Game): void {
  if (!game.queue.queueMin) return;
  unfold(game);
  unlockSound(game.audio);
  playCountdown(game.audio, true);
  vibrate(FOUND_VIBRATION_MS);
}

function unfold(game: Game): void {
  closeForQueue(game);
  game.queue.queueMin = null;
  game.screens.queueBar.ui.hide();
  game.queue.mpOpen = true;
  showScreen(game.hud, 'mp');
}

/** Closes what would cover the online screen. */
export function closeForQueue(game: Game): void {
  closeGarage(game);
  closeSettings(game);
  dropPreviews(game);
  closeDialogs();
  // Some panels lie over the page without being dialogs.
  for (const panel of document.querySelectorAll<HTMLElement>('.support:not(.hidden)')) closeDialog(panel);
}
