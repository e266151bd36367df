/** The garage's button to the trunk, with the number of containers and pieces that wait in it. */
import type { AccountUser } from '@/account/accountUser';
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { trunkList } from '@/cars/owned/ownedItems';
import type { Game } from '@/core/Game';
import type { PanelPart } from '@/garage/panel/panelPart';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { bubbleText } from './containersEntry';
import './trunkButton.lazy.css';

registerTexts({
  'cx.tk.trunk': 'Porta-malas',
  'cx.tk2.btn': 'Porta-malas',
  'cx.tk2.btnSub': 'Peças dos containers',
  'cx.tk2.btnAria': 'Porta-malas: peças dos containers',
});

export class TrunkButton implements PanelPart {
  private readonly button = elById('btn-garage-trunk');
  private readonly label = elById('garage-trunk-label');
  private readonly count = elById('garage-trunk-count');
  private user: AccountUser | null | undefined;
  /** Pieces without a car; null for an account whose items count on every car. */
  private waiting: number | null = null;

  constructor(private readonly game: Game) {
    this.button.addEventListener('click', () => void game.screens.trunk.ui.open());
  }

  paint(): void {
    const { account, containerWatch } = this.game;
    setShown(this.button, switchOn('portamalas'));
    // The panel repaints for every step of a slider, and the record may hold hundreds of pieces.
    if (account.user !== this.user) this.readUser(account.user);
    const count = containerWatch.list.length + (this.waiting ?? 0);
    setShown(this.count, count > 0);
    setText(this.count, bubbleText(count));
  }

  private readUser(user: AccountUser | null): void {
    this.user = user;
    this.waiting = trunkList(user)?.filter(({ car }) => !car).length ?? null;
    const ofPieces = this.waiting !== null;
    this.button.classList.toggle('gt-v2', ofPieces);
    this.button.ariaLabel = ofPieces ? tr('cx.tk2.btnAria') : null;
    const sub = ofPieces && html`<small>${tr('cx.tk2.btnSub')}</small>`;
    setHtml(this.label, html`<b>${tr(ofPieces ? 'cx.tk2.btn' : 'cx.tk.trunk')}</b>${sub}`);
  }
}
