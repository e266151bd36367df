/** The garage's tab for the inside of the car. The cabin and its panel are downloaded when it is first opened. */
import { html, setHtml } from '@/base/dom/html';
import type { InteriorPanel } from '@/cockpit/interior/InteriorPanel';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { GaragePanel } from '../GaragePanel';
import type { PanelPart } from '../panelPart';

// Shows the interior panel, which is loaded on the first focus and kept for later ones. The load
// can outlast the visit: focus and close record in isOpen whether the tab is showing, and load
// reads it before it opens the panel. After a failure ui is still null, so the next focus tries
// again.
registerTexts({
  'race.ck.tab': 'Interior',
  'race.ck.tabLoading': 'Carregando o interior…',
  'race.ck.tabFail': 'Não carregou. Confira a internet e toque em Interior de novo.',
});

export class InteriorTab implements PanelPart {
  private ui: InteriorPanel | null = null;
  private isOpen = false;
  private isLoading = false;

  constructor(
    private readonly pane: HTMLElement,
    private readonly panel: GaragePanel,
  ) {}

  paint(): void {
    this.ui?.paint();
  }

  /** The camera goes into the car by itself. */
  focus(): null {
    this.isOpen = true;
    // Coming back during a load starts no second one; the running load sees isOpen and opens the
    // panel.
    if (this.ui) this.ui.open();
    else if (!this.isLoading) void this.load();
    return null;
  }

  close(): void {
    this.isOpen = false;
    this.ui?.close();
  }

  private async load(): Promise<void> {
    this.isLoading = true;
    this.say('race.ck.tabLoading');
    try {
      this.ui = (await this.panel.game.ckGate?.panelIn(this.pane)) ?? null;
      if (this.isOpen) this.ui?.open();
    } catch {
      this.say('race.ck.tabFail');
    } finally {
      // Cleared after a failure too, or no later focus could start a load.
      this.isLoading = false;
    }
  }

  private say(key: TextKey): void {
    setHtml(this.pane, html`<p class="opt-hint ck-wait" role="status">${tr(key)}</p>`);
  }
}
