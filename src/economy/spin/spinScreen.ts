/** What the merit prizes and the wheel share: the screen that one of them fills, and the ways out of it. */
import { isUnhidden, onClickIn, setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { openGarage } from '@/garage/garageEntry';
import { selectModel } from '@/garage/look/modelSwitch';
import { addScreen, showScreen } from '@/hud/Hud';
import { openShop } from '@/shop/shopEntrance';
import { initRewarded, onRewardedChange } from '../ads/rewardedAds';
import './spinTexts';
import './spin.lazy.css';

export class SpinPanel {
  readonly root: HTMLElement;

  /** @param repaint runs when videos come or go */
  constructor(
    private readonly game: Game,
    markup: string,
    repaint: () => void,
  ) {
    const { hud, account, ads } = game;
    const screen = hud.screens.spin ?? mountMarkup(html`<section class="screen hidden" id="spin"></section>`);
    addScreen(hud, 'spin', screen);
    this.root = mountMarkup(markup, screen);
    setShown(this.root, false);
    initRewarded({ web: ads, account });
    onRewardedChange(repaint);
    onClickIn(this.root, '[data-way]', ({ dataset: { way } }) => {
      if (way === 'back') showScreen(hud, 'menu');
      if (way === 'login') void game.commands.openAccount();
      if (way === 'vitrine') void openShop(game, 'vitrine');
    });
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /** The other panel gives way. */
  show(): void {
    for (const panel of this.root.parentElement?.children ?? []) setShown(panel, panel === this.root);
  }

  /** "Usar o carro agora". */
  async wear(model: string): Promise<void> {
    const { game } = this;
    selectModel(game, model);
    showScreen(game.hud, 'menu');
    await openGarage(game);
  }
}
