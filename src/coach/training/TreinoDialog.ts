/** The dialog in which a training is put together. Nothing is kept until it is started. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { dataText } from '@/shell/text/dataTexts';
import markup from './treinoDialog.lazy.html?raw';
import './treinoDialog.lazy.css';
import { saveTreinoOpts, type TreinoOpts } from './treinoOptions';
import { TREINO_ROWS } from './treinoRows';

/**
 * Lets the player put together the options of a training in a draft, and starts the run with them.
 * Opening copies the game's current options into the draft and builds the rows. Each click is then
 * traced from the button's data attributes back to a typed value, put into the draft and painted.
 * Only starting hands the draft to the game and to storage; closing in another way leaves both as
 * they were, and the next opening overwrites the draft.
 */
export class TreinoDialog {
  readonly root = mountMarkup(markup);
  /**
   * Field initialisers run in written order, so the markup is mounted before its rows are looked
   * up.
   */
  readonly rows = elById('treino-rows');
  /** The options being edited. */
  draft: TreinoOpts;

  constructor(readonly game: Game) {
    this.draft = game.treino.opts;
    onClick('treino-pop-no', () => closeDialog(this.root));
    onClick('treino-go', () => start(this));
    onClickIn(this.rows, 'button', (button) => choose(this, button));
  }

  openOptions(): void {
    if (!canStart(this.game)) return;
    this.draft = { ...this.game.treino.opts };
    // The buttons are replaced at each opening. The click listener sits on their container, so it
    // outlives them.
    setHtml(this.rows, html`${TREINO_ROWS.map(rowHtml)}`);
    paintSegs(this);
    const close = () => closeDialog(this.root);
    openDialog(this.root, { onEscape: close, onBackdrop: close, focus: elById('treino-go') });
    this.rows.scrollTop = 0;
  }
}

function canStart({ state, online }: Game): boolean {
  return isBetweenRuns(state) && !online.match;
}

function rowHtml({ key, label, hint, choices }: (typeof TREINO_ROWS)[number]): Markup {
  const buttons = choices.map(
    ({ value, text }) =>
      html`<button type="button" role="radio" data-key="${key}" data-value="${String(value)}">${dataText(text)}</button>`,
  );
  return html`<div class="setting">
    <span>${dataText(label)}<small>${dataText(hint)}</small></span>
    <div class="seg" role="radiogroup" aria-label="${dataText(label)}">${buttons}</div>
  </div>`;
}

/**
 * Attributes hold only strings, so the value is found by comparing string forms: "false" leads
 * back to the boolean false and "0.5" to the number 0.5. A button that matches no row or choice
 * gives undefined.
 */
function choiceOf({ dataset }: HTMLElement) {
  const row = TREINO_ROWS.find(({ key }) => key === dataset.key);
  const choice = row?.choices.find(({ value }) => String(value) === dataset.value);
  return row && choice && { key: row.key, value: choice.value };
}

function choose(dialog: TreinoDialog, button: HTMLElement): void {
  const choice = choiceOf(button);
  if (!choice) return;
  // A new object, not a write into the old one: the draft may be the very object that the game
  // holds, as it is after construction and after a start.
  dialog.draft = { ...dialog.draft, [choice.key]: choice.value };
  paintSegs(dialog);
}

function paintSegs({ rows, draft }: TreinoDialog): void {
  for (const button of rows.querySelectorAll('button')) {
    const choice = choiceOf(button);
    const chosen = choice !== undefined && draft[choice.key] === choice.value;
    button.classList.toggle('active', chosen);
    button.setAttribute('aria-checked', String(chosen));
  }
}

function start({ game, draft, root }: TreinoDialog): void {
  // Checked again, because the state may have changed while the dialog was open. The player is
  // released only if a start is possible, and a refusal leaves the dialog open and the options
  // untouched.
  if (!canStart(game) || !releasePlayer(game)) return;
  game.treino.opts = draft;
  // Has to be set before startMode, since beginTreino reads it at the start to decide whether the
  // run is a training.
  game.treino.armed = true;
  saveTreinoOpts(draft);
  closeDialog(root);
  game.commands.startMode('classic');
}
