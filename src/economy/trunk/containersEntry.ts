/** The lobby's way to the containers: a button that tells how many are ready, and leads through the garage into their room. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { awaitLobby } from '@/core/awaitLobby';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { closeGarage, openGarage } from '@/garage/garageEntry';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { isReady } from '../containers/containerRecords';
import { containersOn } from '../luckGate';

registerTexts({
  'cx.tk.containers': 'Containers',
  'cx.menu.ready': { one: '{n} pronto para abrir', other: '{n} prontos para abrir' },
  'cx.menu.held': { one: '{n} guardado', other: '{n} guardados' },
  'cx.menu.none': 'Abrem de graça com o tempo',
  'cx.menu.aria': 'Containers: {ready}',
});

const isOffered = () => switchOn('portamalas') && containersOn();
/** "9+" keeps a small bubble small. */
export const bubbleText = (count: number) => (count > 9 ? '9+' : String(count));

/** Leaving the room leads straight back to the lobby. */
export async function openContainersRoom(game: Game): Promise<void> {
  if (!isMenuFree(game) || !isOffered()) return;
  game.screens.garage.preload();
  // First of all the room, or the garage's panel would stand there until it has come.
  const trunk = await game.screens.trunk.fetch();
  if (!trunk) return;
  await openGarage(game);
  if (game.hud.current === 'garage') trunk.openContainers(() => closeGarage(game));
}

export function paintContainersEntry({ containerWatch: { list } }: Game): void {
  const button = elById('btn-containers');
  setShown(button, isOffered());
  const n = list.filter(isReady).length;
  const dot = elById('menu-cx-dot');
  setShown(dot, n > 0);
  setText(dot, bubbleText(n));
  const ready = tr('cx.menu.ready', { n });
  const held = list.length > 0 ? tr('cx.menu.held', { n: list.length }) : tr('cx.menu.none');
  setText(elById('menu-cx-note'), n > 0 ? ready : held);
  button.ariaLabel = n > 0 ? tr('cx.menu.aria', { ready }) : tr('cx.tk.containers');
}

/** For a link or a notice. */
export async function openContainersFromLink(game: Game): Promise<void> {
  if (game.screens.trunk.inst?.room) return;
  if (await awaitLobby(game, isOffered)) void openContainersRoom(game);
}
