/** The lines of the mailbox. The one that is open shows its letter, and what the player can do about it. */
import type { Letter } from '@/account/api/money/mail';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { isOneOf, keysOf } from '@/base/fields';
import { icon } from '@/shell/look/icon';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { pixReminderOn } from '@/shop/offers/PixLembrete';
import { chipsHtml, GIFT_ICON, haulOf } from './letterRewards';
import { waits } from './mailLetters';

/** What a button does, as its `data-ml` says. */
export type LetterPress =
  'toggle' | 'claim' | 'login' | 'email' | 'pix' | 'party' | 'accept' | 'decline' | 'report' | 'terms' | 'review';

const LETTER_ICON = icon('mail');

const buttonHtml = (press: LetterPress, look: string, text: string) =>
  html`<button type="button" class="${look}" data-ml="${press}">${text}</button>`;

/** In the place of the list. */
export function noteHtml(text: string, button?: Markup): Markup {
  return html`<li class="ml-note"><p>${text}</p>${button}</li>`;
}

/**
 * `login` has no letter around it, so `MailUi` listens for it apart from its table of presses,
 * which first looks up the letter of a button.
 */
export const signInHtml = (): Markup =>
  noteHtml(tr('soc.mail.login'), buttonHtml('login', 'primary', tr('soc.mail.loginBtn')));

/**
 * `now` has to be server time, because it is compared with the letter's `at` and `exp`. The
 * `data-letter` written here is what `MailUi` reads back as a number to find the letter that a
 * button belongs to.
 */
export function letterHtml(letter: Letter, isOpen: boolean, now: number): Markup {
  const { id, title, from, at, read, reward, gift } = letter;
  // An unread letter that is folded and has something to collect gets "new gift"; the parts that
  // do not apply are false and drop out.
  const classes = [!read && 'new', isOpen && 'open', waits(letter) && 'gift'].filter(Boolean).join(' ');
  // The parcel to unwrap shows only until the gift is claimed; after that the same letter opens as
  // plain text.
  return html`<li class="ml-letter ${classes}" data-letter="${id}">
    <button type="button" class="row" id="ml-${id}" data-ml="toggle" aria-expanded="${String(isOpen)}">
      ${reward || gift ? GIFT_ICON : LETTER_ICON}
      <span><b>${title}</b><small><span translate="no">${from}</span> · ${ageText(now - at)}</small></span>
      ${reward && stateHtml(letter)}
    </button>
    ${isOpen && html`<div class="ml-body">${gift && !letter.claimed ? giftHtml(gift) : bodyHtml(letter, now)}</div>`}
  </li>`;
}

const stateHtml = ({ claimed }: Letter) =>
  claimed
    ? html`<em class="ml-state">${tr('soc.mail.claimed')}</em>`
    : html`<em class="tag">${tr('soc.mail.gift')}</em>`;

/**
 * Counts whole spans of 24 hours, not calendar days: 30 hours give 1, "yesterday", and 20 hours
 * give "today" even across midnight. A letter dated slightly ahead of `now` gives a negative
 * number and is told as today's too.
 */
function ageText(ms: number): string {
  const days = Math.floor(ms / DAY_MS);
  if (days <= 0) return tr('soc.mail.today');
  return days === 1 ? tr('soc.mail.yesterday') : tr('soc.mail.daysAgo', { n: days });
}

/** What the button of a letter does, and its words. */
const ACTIONS: Readonly<Record<NonNullable<Letter['action']>, readonly [LetterPress, TextKey]>> = {
  'link-email': ['email', 'soc.mail.linkEmail'],
  pix: ['pix', 'fr.px.mailBtn'],
  suporte: ['terms', 'soc.mail.seeTerms'],
  revisao: ['review', 'soc.mail.review'],
};

/** A newer server may write letters whose button this game does not have. */
function actionHtml(action: Letter['action']): HtmlValue {
  // The table is asked first, so a missing or unknown action ends here and cannot reach the lookup
  // below.
  if (!isOneOf(action, keysOf(ACTIONS)) || (action === 'pix' && !pixReminderOn())) return null;
  const [press, key] = ACTIONS[action];
  return buttonHtml(press, 'btn', tr(key));
}

function bodyHtml(letter: Letter, now: number): Markup {
  // A letter without `exp` does not run out. The limit takes away the action and the party button
  // only; whether a reward can be collected is decided by `waits` alone.
  const { text, reward, action, grupo, exp = Infinity } = letter;
  const buttons: HtmlValue[] = [
    waits(letter) && buttonHtml('claim', 'primary', tr('soc.mail.claim')),
    exp > now && actionHtml(action),
    exp > now && grupo && buttonHtml('party', 'primary', tr('soc.mail.joinParty')),
  ];
  // The row is left out when no button applies, so that a plain letter has no empty box under its
  // text.
  return html`<p class="ml-text">${text}</p>${reward && chipsHtml(haulOf([reward]))}
    ${buttons.some(Boolean) && html`<div class="acts">${buttons}</div>`}`;
}

function giftHtml({ from, msg }: NonNullable<Letter['gift']>): Markup {
  // Names and messages are put in through `html`, which keeps what a friend typed as text, and are
  // marked so that a page translator leaves them alone.
  const sender = html`<span translate="no">${from}</span>`;
  const line = msg
    ? trHtml('soc.mail.giftFromMsg', { from: sender, msg: html`<span translate="no">${msg}</span>` })
    : trHtml('soc.mail.giftFrom', { from: sender });
  // The parcel and the button below it send the same `accept`. The label takes the bare name,
  // since an attribute cannot hold the `sender` markup. Reporting is offered only when there is a
  // message to report.
  return html`<button type="button" class="ml-box" data-ml="accept" aria-label="${tr('soc.mail.openGiftAria', { from })}">
      <span class="ml-parcel" aria-hidden="true"><i class="ml-bow"></i><i class="ml-lid"></i><i class="ml-base"></i><i class="ml-prize"></i></span>
      <small>${tr('soc.mail.tapOpen')}</small>
    </button>
    <p class="ml-from">${line}</p>
    <div class="acts">
      ${buttonHtml('accept', 'primary', tr('soc.mail.openGift'))}
      ${buttonHtml('decline', 'btn', tr('soc.mail.decline'))}
    </div>
    ${msg && buttonHtml('report', 'cv-sec', tr('soc.mail.reportMsg'))}`;
}
