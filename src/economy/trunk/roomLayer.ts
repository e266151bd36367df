/** The containers' room as a layer over the trunk: it fades in over the scene, and holds the containers' panel. */
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { onClickIn, within } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { initRewarded } from '@/economy/ads/rewardedAds';
import { ContainersPanel } from '@/economy/containers/ContainersPanel';
import { escapeContainers, mountContainers, unmountContainers } from '@/economy/containers/containersRoom';
import { a11yState } from '@/shell/a11y/a11yState';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { containersOn } from '../luckGate';
import type { TrunkController } from './TrunkController';

registerTexts({
  'cx.tk.backTrunk': 'Voltar para o porta-malas',
  'cx.tk.backMenu': 'Voltar ao menu',
});

/**
 * How long the closing room stays in the page after it loses its 'go' class.
 */
const FADE_OUT_MS = 240;

export function openRoom(trunk: TrunkController): void {
  // A second call while the room is open does nothing.
  if (trunk.room || !containersOn()) return;
  const room = mountMarkup(html`<div class="support hidden cx-room${a11yState.reduceMotion && ' calm'}"
      role="dialog" aria-modal="true" aria-labelledby="cx-room-title">
    <div class="cx-room-scene"></div>
    <div class="cx-room-ui">
      <header><button type="button" class="ico-btn" id="cx-room-close" aria-label="${tr(trunk.exitTo ? 'cx.tk.backMenu' : 'cx.tk.backTrunk')}">${icon('left')}</button>
        <h1 id="cx-room-title">${tr('cx.tk.containers')}</h1></header>
      <div class="cx-room-mount"></div>
    </div></div>`);
  const part = (name: string) => within(room, `.cx-room-${name}`);
  const back = room.querySelector<HTMLElement>('#cx-room-close');
  trunk.room = room;
  trunk.roomAt = performance.now();
  // The panel outlives the room: it is made on the first opening and mounted again on later ones.
  trunk.containers ??= createPanel(trunk.game);
  const panel = trunk.containers;
  /** One press of "back" closes one thing. */
  const leave = () => escapeContainers(panel) || closeRoom(trunk);
  back?.addEventListener('click', leave);
  onClickIn(room, '#cx-sign-in', () => void trunk.game.commands.openAccount());
  const visit = openDialog(room, { focus: back, onEscape: leave });
  // A notification may lead to another dialog, which closes this one without asking.
  visit.addEventListener('abort', () => trunk.room === room && closeRoom(trunk));
  mountContainers(panel, part('mount'), part('scene'));
  // Waits for a frame so that the room exists without 'go' first, which gives the fade a state to
  // start from.
  requestAnimationFrame(() => room.classList.add('go'));
}

function createPanel(game: Game): ContainersPanel {
  initRewarded({ web: game.ads, account: game.account });
  return new ContainersPanel(game);
}

/** @param immediate the whole trunk is being left, and the way back does not matter */
export function closeRoom(trunk: TrunkController, immediate = false): void {
  const { room, containers, exitTo } = trunk;
  if (!room) return;
  // Cleared before the dialog is dropped, so that the abort handler finds another value and stops.
  trunk.room = null;
  if (containers) unmountContainers(containers);
  if (immediate || a11yState.reduceMotion) dropDialog(room);
  else {
    room.classList.remove('go');
    // The trunk may open a new room during the fade; the timer holds this element and drops only
    // this one.
    setTimeout(dropDialog, FADE_OUT_MS, room);
  }
  if (immediate) return;
  if (exitTo) {
    // With an exit set, the trunk is finished before control passes on; otherwise its list is
    // drawn again.
    trunk.finish();
    exitTo();
  } else trunk.renderList();
}
