/** The title's questions to a new player: an account or none, then the account screen's own form, or a nickname. */
import { ownChoiceOf } from '@/account/guestName';
import { elById, onClick } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import type { BootApi } from '@/flow/start/bootApi';
import { icon } from '@/shell/look/icon';
import { type TextKey, tr } from '@/shell/text/texts';
import { cleanNick, NICK_MAX, nickError, suggestNick } from './nicknames';
import type { TitleUi } from './TitleUi';

const GUEST_CHOSEN_KEY = 'corvena.guestChosen';
/** Of the account screen: the sign-in form, and the panel that replaces it for a forgotten password. */
const BORROWED_IDS = ['acc-form', 'acc-recover'];

export interface TitleStep {
  readonly kind: 'account' | 'nick';
  readonly panel: HTMLElement;
  /** What the step took from elsewhere in the page, and where each stood. */
  readonly borrowed: { element: Element; parent: Element; next: Node | null }[];
}

export function isKnownGuest(api: BootApi): boolean {
  return readText(GUEST_CHOSEN_KEY) === '1' && api.guestName() !== '';
}

export function clearStep(title: TitleUi): void {
  const { step } = title;
  if (!step) return;
  for (const { element, parent, next } of step.borrowed.reverse()) {
    parent.insertBefore(element, next?.parentNode === parent ? next : null);
  }
  step.panel.remove();
  title.step = null;
  title.root.classList.remove('ab-stepping');
  document.documentElement.classList.remove('ab-tall');
}

function openStep(title: TitleUi, kind: TitleStep['kind'], labelKey: TextKey, content: Markup): TitleStep {
  clearStep(title);
  const panel = mountMarkup(
    html`<div class="panel ab-step" data-kind="${kind}" role="dialog" aria-label="${tr(labelKey)}">${content}</div>`,
    title.root,
  );
  title.ready = false;
  title.root.classList.add('ab-stepping');
  title.step = { kind, panel, borrowed: [] };
  return title.step;
}

/** A step with fields: it has a way back, and may take the logo's room. */
function openTallStep(
  title: TitleUi,
  kind: TitleStep['kind'],
  keys: { label: TextKey; heading: TextKey },
  body: Markup,
) {
  const header = html`<header>
    <button type="button" class="ico-btn" id="ab-back" aria-label="${tr('boot.back')}">${icon('left')}</button>
    <h2>${tr(keys.heading)}</h2>
  </header>`;
  const step = openStep(title, kind, keys.label, html`${header}${body}`);
  document.documentElement.classList.add('ab-tall');
  onClick('ab-back', () => showAccount(title));
  return step;
}

export function showAccount(title: TitleUi): void {
  const choices = html`<h2>${tr('boot.saveIt')}</h2>
    <div class="acts">
      <button type="button" class="primary" id="ab-create">${tr('boot.create')}</button>
      <button type="button" class="btn" id="ab-enter">${tr('boot.enter')}</button>
    </div>
    <button type="button" class="cv-sec" id="ab-guest">${tr('boot.guest')}</button>`;
  openStep(title, 'account', 'boot.accAria', choices);
  onClick('ab-create', () => showForm(title, 'register'));
  onClick('ab-enter', () => showForm(title, 'login'));
  onClick('ab-guest', () => showNick(title));
}

async function showForm(title: TitleUi, mode: 'login' | 'register'): Promise<void> {
  const askedFrom = title.step;
  await title.api.warmAccount();
  const lent = BORROWED_IDS.flatMap((id) => document.getElementById(id) ?? []);
  // The player may have gone on during the download. If that failed, the next press tries it again.
  if (title.step !== askedFrom || lent.length === 0) return;

  const heading = mode === 'login' ? 'boot.enter' : 'boot.create';
  const step = openTallStep(title, 'account', { label: heading, heading }, html`<div id="ab-slot"></div>`);
  for (const element of lent) {
    step.borrowed.push({ element, parent: element.parentElement as Element, next: element.nextSibling });
  }
  elById('ab-slot').append(...lent);
  // A reset of the password that was left open last time would hide the form.
  step.panel.querySelector<HTMLElement>('#acc-recover:not(.hidden) #rc-back')?.click();
  step.panel.querySelector<HTMLElement>(`#acc-mode [data-mode="${mode}"]`)?.click();
  nameInside('acc-name', 'boot.nick');
  nameInside('acc-pass', 'boot.pass');
}

/** The labels have no room here, so a field says its name before its rule. */
function nameInside(id: string, key: TextKey): void {
  const field = elById<HTMLInputElement>(id);
  field.placeholder = [tr(key), field.placeholder].filter(Boolean).join(' · ');
}

function showNick(title: TitleUi): void {
  const body = html`<p class="ab-sub">${tr('boot.nickSub')}</p>
    <div class="ab-line">
      <input class="field" id="ab-nick" maxlength="${NICK_MAX}" autocomplete="nickname" autocapitalize="off" autocorrect="off"
        spellcheck="false" enterkeyhint="done" placeholder="${tr('boot.nickPh')}" aria-label="${tr('boot.yourNick')}">
      <button type="button" class="btn" id="ab-dice" aria-label="${tr('boot.dice')}" title="${tr('boot.dice')}">${icon('dice')}</button>
    </div>
    <p id="ab-error" role="alert"></p>
    <button type="button" class="primary" id="ab-continue">${tr('boot.continue')}</button>`;
  openTallStep(title, 'nick', { label: 'boot.pickNick', heading: 'boot.yourNick' }, body);

  const field = elById<HTMLInputElement>('ab-nick');
  field.value = ownChoiceOf(title.api.guestName()) || suggestNick();
  field.addEventListener('input', () => showNickError(field, null));
  field.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.isComposing) return;
    // The start button is about to get the focus, and would take this key for its own.
    event.preventDefault();
    confirmNick(title, field);
  });
  onClick('ab-dice', () => {
    field.value = suggestNick();
    showNickError(field, null);
  });
  onClick('ab-continue', () => confirmNick(title, field));
}

function showNickError(field: HTMLInputElement, error: string | null): void {
  setText(elById('ab-error'), error ?? '');
  field.classList.toggle('bad', error !== null);
  if (error) field.focus();
}

function confirmNick(title: TitleUi, field: HTMLInputElement): void {
  const name = cleanNick(field.value);
  const error = nickError(name);
  showNickError(field, error);
  if (error) return;
  title.api.setGuestName(name);
  writeText(GUEST_CHOSEN_KEY, '1');
  title.guest = true;
  field.blur();
  title.showStart();
}
