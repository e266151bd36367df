/** What speaks of tuning whichever tab shows: a line under the car's name, the nudge, and once a hint at the tab. */
import { levelsOf } from '@/account/api/carPerformance';
import { elById, setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import { type CarPerf, isStockPerf, PERF_MAX, perfLevelSum } from '@/cars/upgrades/carPerf';
import { INDUCTION_TEXTS, PERF_TIRE_TEXTS } from '@/cars/upgrades/perfTexts';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { GaragePanel } from '../panel/GaragePanel';
import type { GarageView, PanelPart } from '../panel/panelPart';
import './tuningPointers.lazy.css';
import { markPerfHint, paintPerfNudge, perfHintSeen } from './upgradeNudge';

// Keeps a line of words about the shown car's tuning up to date and raises a hint that points at
// the tuning tab. Each paint reads the car's levels from the account, rewrites the line, repaints
// the nudge and then decides whether the hint is due. The hint lives in one nullable field shared
// by paint, close and the aiming code. The listeners are attached once, in the constructor, so
// they also run while there is no hint.
registerTexts({
  'gar.tab.perf': 'Desempenho',
  'gar.pf.stock': 'Original de fábrica',
  'gar.pf.lineLevel': 'Desempenho nível {n}/{max}',
  'gar.pf.lineTire': 'pneu {name}',
  'gar.pf.hint': 'Deixe o carro mais rápido: motor, nitro e pneus ficam em <b>Desempenho</b>.',
  'gar.pf.hintGo': 'Abrir',
  'gar.pf.hintClose': 'Fechar',
});

const POINTER_MARGIN_PX = 18;
const TAB_MARGIN_PX = 24;

/**
 * Pieces that do not apply come out as false and are filtered away before joining, so no stray
 * separator is left. A car with 'turbo' and 'rua' tyres gives two pieces, level and induction;
 * with 'drift' tyres it gives three.
 */
function perfLineText(perf: CarPerf): string {
  if (isStockPerf(perf)) return tr('gar.pf.stock');
  const { type, tire } = perf;
  const words = [
    tr('gar.pf.lineLevel', { n: perfLevelSum(perf), max: PERF_MAX }),
    type !== 'stock' && dataText(INDUCTION_TEXTS[type].name),
    tire !== 'rua' && tr('gar.pf.lineTire', { name: dataText(PERF_TIRE_TEXTS[tire].name) }),
  ];
  return words.filter(Boolean).join(' · ');
}

export class TuningPointers implements PanelPart {
  private readonly tabRow = elById('garage-tabs');
  private readonly line = mountMarkup(html`<p id="model-perf" class="model-perf-line"></p>`);
  /**
   * Null while no hint is up; closing twice is harmless because of it.
   */
  private hint: HTMLElement | null = null;

  constructor(private readonly panel: GaragePanel) {
    elById('model-lock').before(this.line);
    // Clicks on the tabs bubble up to the row, so opening any tab takes the hint away. The hint's
    // own button relies on this too: it clicks the tab and does not close the hint itself.
    this.tabRow.addEventListener('click', () => this.close());
    this.tabRow.addEventListener('scroll', () => this.aimHint(), { passive: true });
    // The pointer is a pixel offset measured from the screen, so it goes stale when the row
    // scrolls or the window changes size.
    addEventListener('resize', () => this.aimHint());
  }

  paint({ look: { model } }: GarageView): void {
    const { account } = this.panel.game;
    const levels = levelsOf(account, model);
    setShown(this.line, switchOn('perf'));
    setText(this.line, perfLineText(levels));
    this.line.classList.toggle('is-stock', isStockPerf(levels));
    paintPerfNudge(account, model);
    const tab = this.tab();
    // Held back while the tab is already open, since there would be nowhere to lead the player.
    if (switchOn('perf') && !account.perfOff && !perfHintSeen() && !tab.matches('.active')) this.showHint(tab);
  }

  close(): void {
    this.hint?.remove();
    this.hint = null;
  }

  /** A change of language makes the buttons anew. */
  private tab(): HTMLElement {
    return within(this.tabRow, '[data-tab="perf"]');
  }

  private showHint(tab: HTMLElement): void {
    // Marked on showing and not on closing, so a player who ignores both buttons has still had the
    // hint.
    markPerfHint();
    const hint = mountMarkup(html`<div class="pfm-hint" role="note"><p>${trHtml('gar.pf.hint')}</p>
      <button type="button" class="btn">${tr('gar.pf.hintGo')}</button>
      <button type="button" class="ico-btn" aria-label="${tr('gar.pf.hintClose')}">${icon('x')}</button>
    </div>`);
    this.hint = hint;
    elById('garage-scroll').before(hint);
    within(hint, '.btn').addEventListener('click', () => tab.click());
    within(hint, '.ico-btn').addEventListener('click', () => this.close());
    // Waits for the next frame to measure. A tab that ends 50 px beyond the row's right edge
    // scrolls the row by 50 + 24 = 74 px.
    requestAnimationFrame(() => {
      const overhangPx = screenBox(tab).right - screenBox(this.tabRow).right;
      if (overhangPx > 0) this.tabRow.scrollLeft += overhangPx + TAB_MARGIN_PX;
      // Needed even without a scroll, as a tab already in view fires no scroll event to aim the
      // pointer.
      this.aimHint();
    });
  }

  private aimHint(): void {
    if (!this.hint) return;
    const [note, tab] = [screenBox(this.hint), screenBox(this.tab())];
    // Measured from the note's left edge and kept 18 px inside both ends. In a note 300 px wide, a
    // tab centred at 300 puts the pointer at 282.
    const x = clamp(tab.left + tab.width / 2 - note.left, POINTER_MARGIN_PX, note.width - POINTER_MARGIN_PX);
    this.hint.style.setProperty('--pointer', `${x}px`);
  }
}
