/** The part of the profile in which a player chooses tags and emblems, and sees the name as others will. */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { isOneOf } from '@/base/fields';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { drawNamePlate } from '@/cars/effects/namePlate';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { request } from '../client/session';
import { onAct } from '../screen/onAct';
import { chosenShow, MAX_SHOWN_TAGS, type NameTagShow, nameLineOf, ownedTags } from '../tags/nameLine';
import { plateOptions } from '../tags/plateOptions';
import { badgeChipsHtml, playerNameHtml } from '../tags/playerName';
import { EMBLEMS } from '../tags/tagInfo';
import { tagLabel } from '../tags/tagLabels';
import { emblemCardsHtml, tagCardsHtml } from './tagCards';
import './namePickers.lazy.css';
import './tagPickerTexts';

/**
 * In canvas pixels. A plate with a title is 48 higher.
 */
const PLATE = { width: 420, height: 72, heightWithTitle: 120 } as const;
const NO_MESSAGE = { text: '', bad: false };

/**
 * The order of the tags counts: "a, b" and "b, a" are different choices, so a new order can be
 * saved.
 */
function sameShow(a: NameTagShow, b: NameTagShow): boolean {
  return a.tags.join() === b.tags.join() && EMBLEMS.every((emblem) => a[emblem] === b[emblem]);
}

/** A tag that has run out stays in the saved choice, to come back with the membership, but takes no place. */
function chosenTags(user: AccountUser, show: NameTagShow): string[] {
  const owned = ownedTags(user);
  // Filters the choice and not the owned tags, which keeps the order in which the player picked
  // them.
  return show.tags.filter((id) => owned.includes(id));
}

/**
 * Presses reach act, which changes the draft or starts a save; paint then draws from the draft, or
 * from the saved choice while the draft is null. Render brings in the user and decides whether an
 * unfinished draft survives.
 */
export class TagsUi {
  private readonly el = mountMarkup(
    html`<section class="acc-block cv-tags hidden" id="acc-tags" aria-labelledby="cv-tags-h"></section>`,
  );
  /**
   * One canvas serves every paint. The markup has only an empty holder, into which paintPlate puts
   * it after each redraw.
   */
  private readonly carCanvas = Object.assign(document.createElement('canvas'), { className: 'cv-car-tag' });
  private user: AccountUser | null = null;
  /** The choice being edited. */
  private draft: NameTagShow | null = null;
  private readonly saving = new OneAtATime();
  /** Whose saved choice is on screen, and which. */
  private player = '';
  private saved = '';
  private message = NO_MESSAGE;

  constructor(private readonly account: AccountClient) {
    elById('acc-title-box').before(this.el);
    // The section stays on the page while hidden, so a press without a user is dropped here.
    onAct(this.el, (act, { dataset }) => this.user && this.act(this.user, act, dataset.id ?? ''));
  }

  render(user: AccountUser | null): void {
    const { playerKey } = this.account;
    const saved = JSON.stringify(user?.show);
    // A draft belongs to one player and one saved choice, and is dropped when either changes. A
    // new saved choice that arrives during a save is left alone, because save clears the draft
    // itself when the reply is good.
    if (playerKey !== this.player || (saved !== this.saved && !this.saving.busy)) {
      this.draft = null;
      this.message = NO_MESSAGE;
    }
    this.player = playerKey;
    this.saved = saved;
    this.user = user;
    setShown(this.el, user !== null);
    this.paint();
  }

  private act(user: AccountUser, act: string, id: string): void {
    if (this.saving.busy) return;
    // Edits start from the draft, or from the saved choice at the first press. Each edit makes a
    // new object, so the saved choice stays intact for sameShow to compare with.
    const show = this.draft ?? chosenShow(user);
    this.message = NO_MESSAGE;
    if (act === 'tag') this.toggleTag(user, show, id);
    else if (act === 'emb' && isOneOf(id, EMBLEMS)) this.draft = { ...show, [id]: !show[id] };
    else if (act === 'undo') this.draft = null;
    else void this.save(user, act === 'reset' ? null : show);
    // A save has already run up to its request by now, so this paint can show the button as
    // saving.
    this.paint();
  }

  private toggleTag(user: AccountUser, show: NameTagShow, id: string): void {
    // Tags that have run out don't count towards the limit. Were it 3, a choice of two valid tags
    // and an expired one would still have room for another.
    const chosen = chosenTags(user, show);
    if (chosen.includes(id)) this.draft = { ...show, tags: show.tags.filter((tag) => tag !== id) };
    else if (chosen.length < MAX_SHOWN_TAGS) this.draft = { ...show, tags: [...chosen, id] };
    else this.message = { text: tr('tags.max', { n: MAX_SHOWN_TAGS }), bad: true };
  }

  /** Null goes back to what the game chooses. */
  private async save(user: AccountUser, show: NameTagShow | null): Promise<void> {
    // Noted before the request, so that a reply which comes after a change of player touches
    // neither the draft nor the message of the new one.
    const { player } = this;
    const owned = (choice: NameTagShow) => ({ ...choice, tags: chosenTags(user, choice) });
    // The new choice and was, the choice it replaces, pass through the same filter. A tag that has
    // run out therefore shows up in neither and doesn't look like a change.
    const body = show ? { ...owned(show), was: owned(chosenShow(user)) } : ({ reset: true } as const);
    const reply = await this.saving.run(() => request(this.account, 'POST /api/nametags', body));
    if (!reply) return;
    if (this.player === player) {
      // A refusal keeps the draft, so the player can try again without choosing anew.
      if (reply.ok) this.draft = null;
      const done = show ? tr('tags.saved') : tr('tags.resetOk');
      this.message = { text: reply.ok ? done : reply.error, bad: !reply.ok };
    }
    // Runs even if the player has changed, since the button was drawn as saving and has to be
    // released.
    this.paint();
  }

  private paint(): void {
    const { user, message } = this;
    if (!user) return;
    const show = this.draft ?? chosenShow(user);
    // The redraw may lose the place in the list of tags, so it is read before and put back after.
    // Without that, a press on a card far down could throw the list to the top.
    const scrolled = this.el.querySelector('.cv-scroll')?.scrollTop ?? 0;
    redraw(
      this.el,
      html`<h3 class="kicker" id="cv-tags-h">${tr('tags.title')}</h3>
      <p>${tr('tags.intro', { n: MAX_SHOWN_TAGS })}</p>
      ${this.previewHtml(user, show)}
      <h4>${tr('tags.groupTags')} <small>${chosenTags(user, show).length}/${MAX_SHOWN_TAGS}</small></h4>
      <div class="cv-cards cv-scroll">${tagCardsHtml(user, show)}</div>
      <h4>${tr('tags.groupEmb')}</h4>
      <div class="cv-cards">${emblemCardsHtml(user, show)}</div>
      ${this.actionsHtml(user)}
      <p class="acc-msg ${message.bad ? 'is-bad' : 'is-ok'}" data-spoken>${message.text}</p>`,
    );
    this.el.querySelector('.cv-scroll')?.scrollTo(0, scrolled);
    // Comes after the redraw, because the holder for the canvas is part of the markup just drawn.
    this.paintPlate(user, show);
  }

  private previewHtml(user: AccountUser, show: NameTagShow): Markup {
    const line = nameLineOf(user, show);
    // These chips carry the same act as the tag cards. Their ids are all among the chosen ones, so
    // toggleTag takes the tag out.
    const removers = chosenTags(user, show).map(
      (id) =>
        html`<button type="button" class="chip" data-act="tag" data-id="${id}" aria-label="${tr('tags.remove', { tag: tagLabel(id) })}">${badgeChipsHtml([id])}×</button>`,
    );
    return html`<div class="cv-preview" aria-live="polite">
      <small>${tr('tags.preview')}</small>
      ${line.title && html`<span class="cv-title" translate="no">${line.title}</span>`}
      <div class="cv-name">${playerNameHtml(user.name, line)}</div>
      <div class="cv-plate"></div>
      ${removers.length > 0 && html`<div class="cv-chosen">${removers}</div>`}
    </div>`;
  }

  private actionsHtml(user: AccountUser): Markup | false {
    // A draft that was edited back to the saved choice doesn't count as a change: switching an
    // emblem on and off again leaves nothing to save.
    const dirty = this.draft !== null && !sameShow(this.draft, chosenShow(user));
    if (!dirty && !user.show && !user.pod && !user.vip && ownedTags(user).length === 0) return false;
    const idle = dirty ? tr('tags.save') : tr('tags.savedBtn');
    // With changes, the second button drops the draft on this device. Without them it asks the
    // server for a reset, and is offered only if the player has a saved choice to give up.
    const back = dirty ? 'undo' : user.show && 'reset';
    return html`<div class="acts">
      <button type="button" class="${dirty ? 'primary' : 'btn'}" id="cv-save" data-act="save" ${(!dirty || this.saving.busy) && 'disabled'}>${this.saving.busy ? tr('tags.saving') : idle}</button>
      ${back && html`<button type="button" class="ghost" id="cv-back" data-act="${back}">${tr(`tags.${back}`)}</button>`}
    </div>`;
  }

  private paintPlate(user: AccountUser, show: NameTagShow): void {
    const line = nameLineOf(user, show);
    // Setting a canvas's width or height wipes it, even when the value stays the same, so each
    // plate is drawn on an empty picture.
    const image = Object.assign(this.carCanvas, {
      width: PLATE.width,
      height: line.title ? PLATE.heightWithTitle : PLATE.height,
    });
    // The canvas goes straight onto the page, so needsUpdate is there only for drawNamePlate and
    // isn't read afterwards.
    drawNamePlate({ image, needsUpdate: false }, user.name, plateOptions(line));
    this.el.querySelector('.cv-plate')?.append(image);
  }
}
