/** The trunk's sheet: its tabs, its list and the way to the containers, and the drag that turns the car beside it. */
import { shop } from '@/account/api/money/shop';
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import { trunkList } from '@/cars/owned/ownedItems';
import { overlayOpen } from '@/core/gameQueries';
import { openMarket } from '@/economy/market/marketEntrance';
import { bindInspect } from '@/garage/showroom/inspectGestures';
import { registerTexts, tr } from '@/shell/text/texts';
import { containersOn, luckHidden } from '../luckGate';
import { bubbleText } from './containersEntry';
import { classicHtml, TRUNK_TABS, tabsHtml } from './lists/classicList';
import { InstallDialog } from './lists/InstallDialog';
import { openPick, useRow } from './lists/partPick';
import { piecesHtml } from './lists/piecesView';
import { openRoom } from './roomLayer';
import type { TrunkController } from './TrunkController';
import { cropScene, focusTab } from './trunkMotion';
import { stuffOwned, stuffWaiting, type TrunkTab } from './trunkStuff';

// None and one have wordings of their own, so {count} is filled in only from two upwards, except
// in the button's label, which takes the number as it is.
registerTexts({
  'cx.tk.empty': 'Vazio por enquanto',
  'cx.tk.item1': '1 item',
  'cx.tk.items': '{count} itens',
  'cx.tk2.count0': 'Nenhuma peça esperando',
  'cx.tk2.count1': '1 peça para instalar',
  'cx.tk2.countN': '{count} peças para instalar',
  'cx.tk.none': 'Nenhum agora · caem nas corridas',
  'cx.tk.saved1': '1 guardado · abrem de graça com o tempo',
  'cx.tk.savedN': '{count} guardados · abrem de graça com o tempo',
  'cx.tk.btnAria': 'Containers: {count} guardados. Abrir a sala dos containers',
});

export function bindSheet(trunk: TrunkController): void {
  const { game, body, chips } = trunk;
  onClick('trunk-back', () => trunk.close());
  onClick('trunk-cx-open', () => openRoom(trunk));
  // Rows are replaced whenever the list is drawn, so the clicks are caught on the body that stays.
  onClickIn(body, '[data-use], [data-market], [data-part], [data-piece], [data-open-cx]', ({ dataset }) => {
    pressInList(trunk, dataset);
  });
  onClickIn(chips, '[data-tab]', ({ dataset: { tab } }) => {
    if (isOneOf(tab, TRUNK_TABS)) chooseTab(trunk, tab);
  });
  chips.addEventListener('keydown', (event) => stepTab(trunk, event));
  bindDrag(trunk, elById('trunk-drag'));
  // The crop is measured from the sheet and the canvas, so a new size of either makes it stale.
  // Before the lid is fully open there is no crop to renew; openFurther sets the first one.
  const sizes = new ResizeObserver(() => {
    if (trunk.phase === 'open') cropScene(trunk, true);
  });
  for (const element of [elById('trunk-sheet'), game.canvas]) sizes.observe(element);
  document.addEventListener('keydown', (event) => {
    // A held key or one that another listener has already used must not shut the trunk as well.
    if (event.key !== 'Escape' || event.repeat || event.defaultPrevented) return;
    if (game.hud.current !== 'trunk' || overlayOpen()) return;
    event.preventDefault();
    trunk.close();
  });
}

/** Whoever takes hold of the car while the lid is still opening wants to go on. */
function bindDrag(trunk: TrunkController, area: HTMLElement): void {
  area.addEventListener('pointerdown', () => {
    // Only the sheet comes early: the phase and the lid run on, and openFurther later adds the
    // same class without effect.
    if (trunk.phase === 'opening') trunk.root.classList.add('shown');
  });
  bindInspect(area, trunk.game.rig);
}

function pressInList(trunk: TrunkController, { use, sec = '', part, piece, openCx, market }: DOMStringMap): void {
  // Compared with undefined because an attribute without a value arrives as an empty string, which
  // a plain truth test would take for missing.
  if (use !== undefined) useRow(trunk, sec, Number(use));
  else if (part !== undefined) openPick(trunk, Number(part));
  else if (piece !== undefined) openInstall(trunk, piece);
  else if (openCx !== undefined) openRoom(trunk);
  else if (market !== undefined) {
    trunk.leaveTo();
    void openMarket(trunk.game);
  }
}

/** Of equal pieces, the newest is the one on the card. */
function openInstall(trunk: TrunkController, id: string): void {
  // The account is searched at the moment of the press, so a piece that has meanwhile gone onto a
  // car opens no dialog. The first match wins, so the order of trunkList decides between equal
  // pieces.
  const piece = trunkList(trunk.game.account.user)?.find((held) => held.id === id && !held.car);
  if (piece) new InstallDialog(trunk, piece);
}

function chooseTab(trunk: TrunkController, tab: TrunkTab): void {
  // The tab must be set first, since focusTab reads it from the trunk to light the corner and turn
  // the camera.
  trunk.tab = tab;
  trunk.renderList();
  trunk.body.scrollTop = 0;
  focusTab(trunk);
}

function stepTab(trunk: TrunkController, event: KeyboardEvent): void {
  const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  event.stopPropagation();
  // Adding the length keeps the index from going below zero: with four tabs, left from the first
  // gives 0 - 1 + 4 = 3, the last, and right from the last gives 3 + 1 + 4 = 8, which wraps to 0.
  const at = TRUNK_TABS.indexOf(trunk.tab) + step + TRUNK_TABS.length;
  chooseTab(trunk, TRUNK_TABS[at % TRUNK_TABS.length]);
  // The focus follows the choice, so the next arrow key still lands among the tabs.
  trunk.chips.querySelector<HTMLElement>('.active')?.focus({ preventScroll: true });
}

/**
 * Draws one of two views. When trunkList gives null, it is the classic list with its tabs and all
 * that is owned; otherwise it is the pieces without tabs, and the 3D trunk holds what waits for a
 * car. An empty array still means the second view.
 */
export function drawSheet(trunk: TrunkController): void {
  const { inv, parts, root, body, chips } = trunk;
  const { user } = trunk.game.account;
  const pieces = trunkList(user);
  const tiers = containersOn() ? (user?.containers ?? []).map(({ r }) => r) : [];
  trunk.stuff = pieces ? stuffWaiting(inv, pieces, tiers) : stuffOwned(inv, parts.length, tiers);
  // The interior may not be built yet; furnish then takes the same record from trunk.stuff.
  trunk.motion.interior?.setStuff(trunk.stuff);

  root.classList.toggle('tk-v2', pieces !== null);
  setShown(chips, pieces === null);
  setHtml(chips, pieces ? html`` : tabsHtml(trunk));
  setHtml(body, pieces ? piecesHtml(pieces) : classicHtml(trunk));
  // Undefined stands for the classic view only, while zero is a real count with its own text, so
  // the next line must not test for truth.
  const waiting = pieces?.filter(({ car }) => !car).length;
  setText(elById('trunk-count'), waiting === undefined ? itemCount(trunk) : pieceCount(waiting));
  drawContainersEntry(inv.containers.length);
}

function itemCount({ inv }: TrunkController): string {
  // The total includes the containers, so they come off while luck is hidden: 5 in all with 2
  // containers reads as 3 items.
  const count = inv.total - (luckHidden() ? inv.containers.length : 0);
  if (count === 0) return tr('cx.tk.empty');
  return count === 1 ? tr('cx.tk.item1') : tr('cx.tk.items', { count });
}

function pieceCount(count: number): string {
  if (count === 0) return tr('cx.tk2.count0');
  return count === 1 ? tr('cx.tk2.count1') : tr('cx.tk2.countN', { count });
}

function drawContainersEntry(count: number): void {
  const entry = elById('trunk-cx-open');
  const bubble = elById('trunk-cx-n');
  setShown(entry, containersOn());
  entry.ariaLabel = tr('cx.tk.btnAria', { count });
  const saved = count === 1 ? tr('cx.tk.saved1') : tr('cx.tk.savedN', { count });
  setText(elById('trunk-cx-sub'), count === 0 ? tr('cx.tk.none') : saved);
  setShown(bubble, count > 0);
  setText(bubble, bubbleText(count));
}

/** The shop knows the parts by better names than their ids. It is asked until it has told them. */
export async function loadNames(trunk: TrunkController): Promise<void> {
  // A failed request leaves the map empty, so the next call asks again; a filled map ends the
  // asking.
  if (trunk.names.size > 0) return;
  const view = await shop(trunk.game.account);
  if (typeof view === 'string') return;
  trunk.names = new Map(view.catalog.map(({ id, name }) => [id, name]));
  // The answer may come after the trunk has closed. The names are kept all the same, but nothing
  // is drawn.
  if (trunk.isOpen) trunk.renderList();
}
