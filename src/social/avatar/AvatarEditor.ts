/**
 * "Meu boneco": the player puts their doll together and sees every choice at once. Nothing is kept until they save.
 */
import { cssColor } from '@/base/cssColor';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onClickIn, within } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { layChanges } from '@/base/layChanges';
import { motionCalm } from '@/shell/menu/motionGates';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trData } from '@/shell/text/texts';
import { AvatarPreview } from './AvatarPreview';
import { type AvatarStore, avatarLevelMap, currentAvatar, saveAvatar } from './AvatarStore';
import markup from './avatarEditor.lazy.html?raw';
import { avatarToDollLook } from './avatarLook';
import { type AvatarPiece, isLocked } from './avatarPieces';
import { AVATAR_DEFAULTS, type AvatarField, type AvatarRecord, randomAvatar } from './avatarRecord';
import { AVATAR_SECTIONS, BODIES, NO_PIECE } from './avatarRows';
import './avatarEditor.lazy.css';

registerTexts({
  'boneco.saving': 'Salvando...',
  'boneco.saved': 'Boneco salvo.',
  'boneco.onlyHere': 'Ficou só neste aparelho: {error}',
  'boneco.locked': 'Exclusiva: {how}.',
  'boneco.byChallenger': 'Challenger da Ranqueada',
  'boneco.byTop': 'Top {n} da temporada',
  'boneco.byLevels': 'Prêmio de nível',
  'boneco.byLevel': 'Nível {n}',
});

/**
 * Derived from the table of sections, so that a change of its rows reaches the functions below at
 * compile time.
 */
type Row = (typeof AVATAR_SECTIONS)[number]['rows'][number];

export class AvatarEditor {
  private root: HTMLElement | null = null;
  private preview: AvatarPreview | null = null;
  private avatar: AvatarRecord = { ...AVATAR_DEFAULTS };
  /** The doll before the changes that are not saved yet. */
  private was = this.avatar;

  constructor(private readonly store: AvatarStore) {}

  open(): void {
    if (this.root) return;
    this.was = this.current();
    // A copy, because the choices write into `avatar` in place. `was` may be the store's own doll
    // or the shared defaults, and neither may change before the player saves.
    this.avatar = { ...this.was };
    const root = mountMarkup(markup);
    this.root = root;
    const close = () => this.close();
    // Several ways lead to `close`, and more than one may come for the same dialog. It does
    // nothing once `root` is null.
    openDialog(root, { onEscape: close }).addEventListener('abort', close);
    this.preview = openPreview();
    const { owned } = this.store.account;
    setHtml(elById('av-body'), html`${AVATAR_SECTIONS.map((section) => sectionHtml(section, owned))}`);
    // Not awaited: the choices can be used at once, and the levels are filled in when the server
    // has answered. It needs the chips of the line above.
    void this.nameLevels(root);
    onClickIn(elById('av-body'), '[data-field]', (option) => this.choose(option));
    onClick('av-random', () => {
      // Only the fields that the random doll brings are replaced. Special pieces such as `xt` and
      // `mk` are not among them, so those keep their value.
      Object.assign(this.avatar, randomAvatar());
      this.paint();
    });
    onClick('av-save', () => this.save(root));
    onClick('av-close', () => this.close());
    this.paint();
  }

  private current(): AvatarRecord {
    return currentAvatar(this.store) ?? AVATAR_DEFAULTS;
  }

  /** Another device may have dressed the doll since the editor was opened. */
  private follow(): void {
    // Lays the player's unsaved changes over the newest doll. If `was` has sk 1 and the player
    // chose sk 5, while the account's doll now has sk 1 and to 4, the editor goes on with sk 5 and
    // to 4. `was` then moves to the newest doll, so that the next comparison again finds only the
    // player's changes.
    const now = this.current();
    this.avatar = layChanges(now, this.was, this.avatar);
    this.was = now;
    this.paint();
  }

  private close(): void {
    const { root } = this;
    if (!root) return;
    this.preview?.dispose();
    this.preview = null;
    // Cleared before the dialog is dropped, so that a call of `close` that this sets off returns
    // at its first check.
    this.root = null;
    dropDialog(root);
  }

  private choose({ dataset: { field, place, how } }: HTMLElement): void {
    // Only a locked piece has `how`. A click on it tells how to win it and leaves the doll as it
    // is.
    if (how) {
      say(tr('boneco.locked', { how }));
      return;
    }
    // `b` keeps the id of the body, while every other field keeps the place of the choice in its
    // row.
    if (field === 'b') this.avatar.b = BODIES[Number(place)].id;
    else this.avatar[field as AvatarField] = Number(place);
    say('');
    this.paint();
  }

  private async save(root: HTMLElement): Promise<void> {
    const button = elById<HTMLButtonElement>('av-save');
    button.disabled = true;
    say(tr('boneco.saving'));
    // Takes in what has changed elsewhere before the doll is sent. The copy in the next line then
    // marks what was sent: anything the player chooses during the wait differs from it, and the
    // second `follow` lays it over the saved doll instead of losing it.
    this.follow();
    this.was = { ...this.avatar };
    const error = await saveAvatar(this.store, this.was);
    // The editor may have been closed during the wait, or closed and opened again. Comparing the
    // root also catches the second case, where the button and the message belong to a newer
    // dialog.
    if (this.root !== root) return;
    this.follow();
    button.disabled = false;
    say(error === null ? tr('boneco.saved') : tr('boneco.onlyHere', { error }));
  }

  /** The marks of what is chosen, and the doll that wears it. */
  private paint(): void {
    for (const button of elById('av-body').querySelectorAll<HTMLElement>('[data-field]')) {
      const { field, place } = button.dataset;
      // A special piece that the doll does not wear has no field at all. It counts as place 0, so
      // that the first choice of its row is marked.
      const chosen =
        field === 'b' ? BODIES.findIndex(({ id }) => id === this.avatar.b) : (this.avatar[field as AvatarField] ?? 0);
      button.setAttribute('aria-pressed', String(chosen === Number(place)));
      button.classList.toggle('active', chosen === Number(place));
    }
    this.preview?.show(avatarToDollLook(this.avatar));
  }

  private async nameLevels(root: HTMLElement): Promise<void> {
    const levels = await avatarLevelMap(this.store);
    // Only locked pieces have `data-own`. The search stays within the root it was started for, so
    // a late answer does not write into an editor opened since. With an empty map the general hint
    // stays.
    for (const chip of root.querySelectorAll<HTMLElement>('[data-own]')) {
      const level = levels.get(chip.dataset.own ?? '');
      if (level === undefined) continue;
      // Both have to change: the click handler reads `data-how`, and the player reads the small
      // text.
      chip.dataset.how = tr('boneco.byLevel', { n: level });
      setText(within(chip, 'small'), chip.dataset.how);
    }
  }
}

/** The choices work without it too. */
function openPreview(): AvatarPreview | null {
  try {
    return new AvatarPreview(elById<HTMLCanvasElement>('av-canvas'), !motionCalm());
  } catch {
    return null;
  }
}

function say(text: string): void {
  setText(elById('av-message'), text);
}

function sectionHtml({ title, rows }: (typeof AVATAR_SECTIONS)[number], owned: readonly string[]): Markup {
  return html`<h3 class="kicker">${dataText(title)}</h3>${rows.map((row) => rowHtml(row, owned))}`;
}

/**
 * A row shows labels, colours or pieces, in that order of preference. The index in the list
 * becomes `data-place`, which is the number kept in the doll, so a new order of a list would
 * change what saved dolls wear.
 */
function rowHtml({ title, field, labels, colors, pieces }: Row, owned: readonly string[]): Markup {
  const name = title && dataText(title);
  const chips = labels?.map(
    (label, place) =>
      html`<button type="button" class="chip" data-field="${field}" data-place="${place}">${trData(`boneco.${field}.${place}`, label)}</button>`,
  );
  const swatches = colors?.map(
    (colour, place) =>
      html`<button type="button" class="swatch" data-field="${field}" data-place="${place}" aria-label="${name} ${place + 1}" style="--c:${cssColor(colour)}"></button>`,
  );
  const special = pieces?.map((piece, place) => pieceHtml(field, place, piece, isLocked(piece, owned)));
  return html`${name && html`<h4>${name}</h4>`}<div class="av-choices">${chips ?? swatches ?? special}</div>`;
}

function pieceHtml(field: string, place: number, piece: AvatarPiece | null, locked: boolean): Markup {
  const name = piece ? dataText(piece.name) : dataText(NO_PIECE.label);
  // A null piece is the choice of wearing nothing, which cannot be locked.
  if (!piece || !locked) {
    return html`<button type="button" class="chip" data-field="${field}" data-place="${place}">${name}</button>`;
  }
  const how = howToWin(piece);
  return html`<button type="button" class="chip locked" data-field="${field}" data-place="${place}" data-own="${piece.own}" data-how="${how}">${name}<small>${how}</small></button>`;
}

/**
 * The general hint about levels is the last resort; `nameLevels` replaces it with the exact level
 * where the server's table has one.
 */
function howToWin({ challenger, top }: AvatarPiece): string {
  if (challenger) return tr('boneco.byChallenger');
  return top ? tr('boneco.byTop', { n: top }) : tr('boneco.byLevels');
}
