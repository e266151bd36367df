/** The sheet "Meus replays": what is stored on this device, to be watched, starred, passed on and deleted. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isOneOf } from '@/base/fields';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { Game } from '@/core/Game';
import { icon } from '@/shell/look/icon';
import { askToConfirm } from '@/shell/menu/confirmDialog';
import { DAY_MONTH, fmtNumber, fmtTimeOfDay } from '@/shell/text/formats';
import { type TextKey, tr } from '@/shell/text/texts';
import { decodeReplay } from '../file/replayCodec';
import {
  deleteReplays,
  keepReplay,
  listReplays,
  MEGABYTE,
  type ReplayMeta,
  readReplay,
  replaySettings,
  saveReplay,
} from '../file/replayStore';
import { canWatch, watchSaved } from '../savedReplay';
import { shareReplay } from './replayFiles';
import markup from './replays.lazy.html?raw';
import { failText, fmtTime, modeName, opponentsText, prunedText, resultText } from './replayTexts';
import './replays.lazy.css';

/** Nobody's race is that long, so the file need not be read. */
const MOST_BYTES = 8 * MEGABYTE;
const DATE = { ...DAY_MONTH, year: 'numeric' } as const;

/**
 * A button's `value` in the row markup is one of these words, and the click handler checks it
 * against this list before calling `act`. A new action needs its word here, a button in `itemHtml`
 * and a branch in `act`.
 */
const ACTIONS = ['watch', 'keep', 'share', 'del'] as const;
type Action = (typeof ACTIONS)[number];

/**
 * Keeps no state of its own beyond the rows last read. Starring, deleting and importing write to
 * the store first and then go through `refresh`, which reads everything again and redraws, so the
 * sheet shows what the store holds.
 */
export class ReplaysList {
  private readonly root = mountMarkup(markup);
  private readonly body = elById('rpl-body');
  private readonly file = elById<HTMLInputElement>('rpl-file');
  /**
   * The entries behind the rows on screen, by which a clicked row finds its replay. Empty both
   * when nothing is stored and when the store could not be read.
   */
  private list: ReplayMeta[] = [];
  /**
   * Busy while a replay is being read and decoded; `act` drops clicks on the rows meanwhile.
   */
  private readonly opening = new OneAtATime();

  constructor(private readonly game: Game) {
    onClick('rpl-close', () => this.close());
    onClick('rpl-import', () => this.file.click());
    this.file.addEventListener('change', () => {
      // The file is taken out before the input is cleared below, since clearing it also empties
      // `files`.
      const [file] = this.file.files ?? [];
      if (file) void this.importFile(file);
      // Or the same file could not be chosen again.
      this.file.value = '';
    });
    // One listener on the list serves rows that `refresh` replaces later. The `data-id` of the row
    // leads back to its entry, and a click on a row that is no longer in `list` does nothing.
    onClickIn(this.body, 'button', (button) => {
      const meta = this.list.find(({ id }) => id === button.closest<HTMLElement>('[data-id]')?.dataset.id);
      if (meta && isOneOf(button.value, ACTIONS)) void this.act(button.value, meta);
    });
  }

  /**
   * The sheet opens at once and is filled when the store answers; until then it still shows the
   * rows of the last time.
   */
  open(): void {
    setText(elById('rpl-list-title'), tr('rpl.title'));
    setText(elById('rpl-local'), tr('rpl.local'));
    setText(elById('rpl-import').lastElementChild ?? this.root, tr('rpl.import'));
    elById('rpl-close').ariaLabel = tr('rpl.close');
    this.say('');
    openDialog(this.root, { onEscape: () => this.close(), onBackdrop: () => this.close() });
    void this.refresh();
  }

  close(): void {
    closeDialog(this.root);
  }

  private say(text: string): void {
    setText(elById('rpl-msg'), text);
    setShown(elById('rpl-msg'), text !== '');
  }

  /**
   * A failed read becomes null, which is kept apart from an empty list: both draw no rows, but
   * null gives the storage error and leaves the usage line blank. The message line is not touched,
   * so what `say` wrote before a refresh stays.
   */
  private async refresh(): Promise<void> {
    const list = await listReplays().catch(() => null);
    this.list = list ?? [];
    this.root.classList.toggle('vis-rpl3', this.list.length >= 3);
    setText(elById('rpl-usage'), list ? usageText(list) : '');
    if (this.list.length > 0) setHtml(this.body, html`${this.list.map(itemHtml)}`);
    else setHtml(this.body, emptyHtml(list ? tr('rpl.empty') : failText('nostore')));
  }

  /**
   * Starring sends the opposite of the present mark, so an entry without one becomes starred. Only
   * deleting asks first.
   */
  private async act(action: Action, meta: ReplayMeta): Promise<void> {
    if (this.opening.busy) return;
    if (action === 'watch') await this.watch(meta);
    else if (action === 'share') await shareReplay(meta);
    else if (action === 'keep') await this.change(() => keepReplay(meta.id, !meta.keep));
    else if (await askToConfirm(tr('rpl.deleteAsk'))) await this.change(() => deleteReplays([meta.id]));
  }

  /**
   * The list is read again after a failure too, because the rows must show what was really stored.
   */
  private async change(work: () => Promise<void>): Promise<void> {
    await work().catch(() => this.say(failText('nostore')));
    await this.refresh();
  }

  private async watch(meta: ReplayMeta): Promise<void> {
    if (!canWatch(this.game)) {
      this.say(failText('busy'));
      return;
    }
    // A replay that cannot be read, or is no longer there, is reported as an invalid file, just
    // like one that fails to decode.
    const replay = await this.opening.run(async () => {
      const file = await readReplay(meta.id).catch(() => null);
      return file ? decodeReplay(file) : ({ ok: false, why: 'invalid' } as const);
    });
    if (!replay) return;
    // Decoding takes time. If the sheet was closed meanwhile, the replay does not start.
    if (!replay.ok) this.say(failText(replay.why));
    else if (isUnhidden(this.root)) {
      this.close();
      await watchSaved(this.game, replay.data, meta);
    }
  }

  private async importFile(file: File): Promise<void> {
    // A file over the limit leaves `bytes` false without being read; one of exactly the limit
    // still passes. A read that fails gives zero bytes, which go to `decodeReplay` like any
    // others.
    const bytes = file.size <= MOST_BYTES && new Uint8Array(await file.arrayBuffer().catch(() => new ArrayBuffer()));
    const replay = bytes ? await decodeReplay(bytes) : ({ ok: false, why: 'invalid' } as const);
    // Without bytes `replay` is already the fixed failure, so the `replay.ok` case below only
    // satisfies the type checker.
    if (!bytes || !replay.ok) {
      this.say(failText(replay.ok ? 'invalid' : replay.why));
      return;
    }
    try {
      // The file's own bytes are stored, not a new encoding; decoding served to check them and to
      // get the header. Saving can push older replays out, and their number is added to the
      // message.
      const { pruned } = await saveReplay(bytes, replay.data.header, true);
      this.say(tr('rpl.importOk') + (pruned > 0 ? ` · ${prunedText(pruned)}` : ''));
    } catch {
      this.say(failText('nostore'));
    }
    await this.refresh();
  }
}

function emptyHtml(text: string): Markup {
  return html`<li class="nothing">${icon('film')}<span>${text}</span></li>`;
}

/**
 * The row's main part is itself the watch button, so the three tools stand beside it: buttons
 * cannot be nested. `translate="no"` keeps browser translation away from names and dates.
 */
function itemHtml(meta: ReplayMeta): Markup {
  const { id, won, dur, keep } = meta;
  const how = resultText(meta);
  const who = opponentsText(meta);
  return html`<li class="rpl-item ${won && 'is-won'}" data-id="${id}">
    <button type="button" class="row" value="watch">
      ${icon('film')}
      <span><b>${modeName(meta)}</b>${how && html`<span class="rpl-how">${how}</span>`}
        ${who && html`<small translate="no">${who}</small>`}
        <small translate="no">${originText(meta)}</small></span>
      <span class="num">${fmtTime(dur)}</span>
    </button>
    ${toolHtml('keep', 'star', 'rpl.keep', keep === true)}
    ${toolHtml('share', 'share', 'rpl.share')}
    ${toolHtml('del', 'bin', 'rpl.delete')}
  </li>`;
}

/**
 * Leaving `pressed` out makes a plain button. Passing false still writes `aria-pressed`, which
 * marks it as a toggle that is off.
 */
function toolHtml(action: Action, symbol: string, label: TextKey, pressed?: boolean): Markup {
  return html`<button type="button" class="ico-btn" value="${action}" aria-label="${tr(label)}" title="${tr(label)}"
    ${pressed !== undefined && html`aria-pressed="${String(pressed)}"`}>${icon(symbol)}</button>`;
}

/** When it was driven, whose it is when it is another's, and its size. */
function originText({ at, imported, me, size }: ReplayMeta): string {
  const whose = imported && tr('rpl.imported') + (me && `: ${me}`);
  // The filter drops the middle part for the player's own replays, which would otherwise leave two
  // dots in a row.
  return [fmtTimeOfDay(at, DATE), whose, sizeText(size)].filter(Boolean).join(' · ');
}

function megabytes(bytes: number, decimals: number): string {
  return fmtNumber(bytes / MEGABYTE, { minimumFractionDigits: decimals, maximumFractionDigits: decimals });
}

function sizeText(bytes: number): string {
  // Never shows 0 KB: 300 bytes round to 0 and are lifted to 1.
  return bytes < MEGABYTE ? `${Math.max(1, Math.round(bytes / 1024))} KB` : `${megabytes(bytes, 1)} MB`;
}

function usageText(list: readonly ReplayMeta[]): string {
  const { max, mb: maxMb } = replaySettings();
  const bytes = list.reduce((sum, { size }) => sum + size, 0);
  // Below one megabyte a second decimal is shown, since 40 KB would read as zero with one decimal
  // but as 0.04 with two.
  return tr('rpl.usage', { n: list.length, max, mb: megabytes(bytes, bytes < MEGABYTE ? 2 : 1), maxMb });
}
