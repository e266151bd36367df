/**
 * The breather after a crash on the open road: drive on or watch the others, and meanwhile change what a race leaves
 * no time for. Settings apply at once; the car's look when the player drives on.
 */
import { cssColor } from '@/base/cssColor';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { trailStreak } from '@/garage/icons/trailStreak';
import { HUD_PROFILE_ROW } from '@/settings/hudProfiles';
import { HUD_ROWS, NAME_TAG_ROWS } from '@/settings/panes/quickRows';
import type { ChoiceRow } from '@/settings/rows/rowKinds';
import { wording } from '@/settings/rows/rowViews';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { driveOn, watchOthers } from './crashPause';
import markup from './crashSheet.lazy.html?raw';
import { showAutoContinue } from './crashSheetOptions';
import {
  currentPick,
  LOOK_KINDS,
  type LookChoice,
  type LookKind,
  type LookPick,
  lookChoices,
  tbApply,
} from './sheetLook';
import './crashSheet.lazy.css';

registerTexts({
  'tb.title': 'Bateu!',
  'tb.watchShort': 'Assistir',
  'tb.best': 'Seu recorde: {m} m',
  'tb.custom': 'Personalizar',
  'tb.tab.tags': 'Nomes',
  'tb.tab.hud': 'HUD',
  'tb.l.trail': 'Rastro',
  'tb.l.neon': 'Neon',
  'tb.l.paint': 'Pintura',
  'tb.go': 'Continuar',
});

/** The very rows of the settings screen. */
const SETTING_ROWS = {
  tags: NAME_TAG_ROWS,
  hud: [HUD_PROFILE_ROW, HUD_ROWS.avisos, HUD_ROWS.distCounter, HUD_ROWS.distUnit, HUD_ROWS.detector],
} as const;

type SheetTab = keyof typeof SETTING_ROWS | LookKind;

const isLookKind = (tab: SheetTab): tab is LookKind => !(tab in SETTING_ROWS);

export class CrashSheet {
  private readonly root = mountMarkup(markup);
  private readonly tabs = [...this.root.querySelectorAll<HTMLElement>('[data-tab]')];
  private readonly pane = elById('tb-pane');
  /** Remembered from crash to crash. */
  private tab: SheetTab = 'tags';
  private pick: LookPick;

  constructor(private readonly game: Game) {
    this.pick = currentPick(game);
    onClick('tb-close', () => this.watch());
    onClick('tb-go', () => {
      this.hide();
      driveOn(game);
      tbApply(game, this.pick);
    });
    for (const button of this.tabs) button.addEventListener('click', () => this.setTab(tabOf(button)));
    onClickIn(this.pane, 'button', (button) =>
      this.choose(button.value, button.closest<HTMLElement>('[data-row]')?.dataset.row),
    );
  }

  get open(): boolean {
    return isUnhidden(this.root);
  }

  /** `best` is the player's longest life on the open road, in metres. */
  show(best: number): void {
    this.pick = currentPick(this.game);
    setText(elById('tb-best'), best >= 1 ? tr('tb.best', { m: fmtInt(Math.round(best)) }) : '');
    showAutoContinue(elById('tb-foot'));
    for (const button of this.tabs) setShown(button, this.offers(tabOf(button)));
    this.setTab(this.offers(this.tab) ? this.tab : 'tags');
    openDialog(this.root, { onEscape: () => this.watch() });
  }

  hide(): void {
    closeDialog(this.root);
  }

  private watch(): void {
    this.hide();
    watchOthers(this.game);
  }

  /** A choice of one is no choice. */
  private offers(tab: SheetTab): boolean {
    return !isLookKind(tab) || lookChoices(this.game, tab).length > 1;
  }

  private setTab(tab: SheetTab): void {
    this.tab = tab;
    for (const button of this.tabs) button.setAttribute('aria-selected', String(tabOf(button) === tab));
    this.pane.dataset.kind = tab;
    this.pane.scrollTop = 0;
    this.paint();
  }

  private choose(value: string, rowKey: string | undefined): void {
    const { tab } = this;
    if (isLookKind(tab)) this.pick[tab] = value;
    else SETTING_ROWS[tab].find(({ key }) => key === rowKey)?.set(this.game, value);
    this.paint();
  }

  private paint(): void {
    const { tab, game, pick } = this;
    const content = isLookKind(tab)
      ? lookChoices(game, tab).map((choice) => chipHtml(choice, choice.id === pick[tab]))
      : SETTING_ROWS[tab].map((row) => rowHtml(row, game));
    redraw(this.pane, html`${content}`);
    const worn = currentPick(game);
    setShown(
      elById('tb-pending'),
      LOOK_KINDS.some((kind) => pick[kind] !== worn[kind]),
    );
  }
}

const tabOf = (button: HTMLElement): SheetTab => button.dataset.tab as SheetTab;

/** The id keeps the focus on the button when the pane is drawn anew. */
function pressable(group: string, value: string, chosen: boolean): Markup {
  return html`type="button" id="tb-${group}-${value}" value="${value}" aria-pressed="${String(chosen)}"`;
}

function rowHtml(row: ChoiceRow, game: Game): Markup {
  const { key, label = key } = row;
  const off = row.disabled?.(game) ?? false;
  const buttons = row.options.map(([value, name]) => {
    const chosen = row.get(game) === value;
    return html`<button ${pressable(key, value, chosen)} class="${chosen && 'active'}" ${off && 'disabled'}>${wording(name)}</button>`;
  });
  return html`<div class="setting${off && ' disabled'}" data-row="${key}">
    <span id="tb-label-${key}">${wording(typeof label === 'string' ? label : label(game))}</span>
    <div class="seg" role="group" aria-labelledby="tb-label-${key}">${buttons}</div>
  </div>`;
}

function chipHtml({ id, label, hex }: LookChoice, chosen: boolean): Markup {
  const attributes = pressable('pick', id, chosen);
  if (hex === undefined) {
    return html`<button ${attributes} class="chip">${id !== 'off' && trailStreak(id)}${label}</button>`;
  }
  return html`<button ${attributes} class="swatch${id === 'off' && ' off'}${chosen && ' active'}" style="--c:${cssColor(hex)}"
    title="${label}" aria-label="${label}"></button>`;
}
