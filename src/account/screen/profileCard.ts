/** The profile's own rows: who this is and the figures, the VIP's title, privacy, and the two ways out. */
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { walletChipHtml } from '@/economy/currency';
import { switchOn } from '@/shell/launch/launchSwitches';
import { DISCORD_URL } from '@/shell/siteLinks';
import { fmtDate, fmtDistance, fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { accountLevel } from '../accountLevel';
import type { AccountUser } from '../accountUser';
import { deleteAccount, setPrivacy, setTitle } from '../api/profileSettings';
import { logout } from '../api/signIn';
import { emptyFields, fieldById, onEnter, say, sayOutcome, whileDisabled } from '../formControls';
import { kmText, type ProfileHead, profileHeadHtml } from '../profile/profileHead';
import { nameLineOf } from '../tags/nameLine';

/**
 * Pairs the id of each box with the field of the user it stands for. Painting and saving both go
 * through this list, so a new privacy setting needs one row here and a box in the page. `as const`
 * keeps the field names exact, which lets `user[field]` be typed.
 */
const PRIVACY_BOXES = [
  ['acc-hide-feed', 'hideFeed'],
  ['acc-hide-rank', 'hideRank'],
] as const;
/** "12.345" no longer fits in the largest type. */
const LONGEST_SHORT_KM = 5;

/**
 * Attaches the listeners, while `renderProfileCard` only paints. Calling this again would add a
 * second set, and one press would then act twice.
 */
export function bindProfileCard(account: AccountClient): void {
  const discord = elById<HTMLAnchorElement>('acc-discord');
  discord.href = DISCORD_URL;
  setShown(discord, DISCORD_URL !== '');
  onClick('acc-title-save', () => saveTitle(account));
  onEnter('acc-title', () => saveTitle(account));
  onClick('acc-logout', () => logout(account));
  bindPrivacy(account);
  bindDeletion(account);
}

/** @param rk the player's standing in ranked play, once it is known */
export function renderProfileCard(user: AccountUser, rk: ProfileHead['rk']): void {
  paintId(user, rk);
  paintStats(user);
  // `saveTitle` writes its outcome on this same line, so the next painting puts the VIP's date
  // back, or empties it.
  say('acc-vip-until', user.vip ? tr('conta.vipUntil', { data: fmtDate(user.vipUntil) }) : '');
  setShown(elById('acc-title-box'), user.vip);
  setShown(elById('acc-vip-pitch'), !user.vip);
  setText(elById('acc-vip-looks'), tr('conta.vipLooks'));
  setText(elById('acc-vip-gems'), tr('conta.vipGems'));
  setShown(elById('acc-vip-xv'), switchOn('xv'));
  const title = fieldById('acc-title');
  // Server answers can repaint the profile while the player is typing a title; overwriting the
  // field then would lose the text.
  if (document.activeElement !== title) title.value = user.title;
  for (const [id, field] of PRIVACY_BOXES) fieldById(id).checked = user[field];
}

/** Every answer of the server repaints the profile, and a header that is rewritten starts its animations anew. */
function paintId(user: AccountUser, rk: ProfileHead['rk']): void {
  const header = elById('acc-id');
  const head = profileHeadHtml(
    { name: user.name, gtSince: user.gtSince, lv: accountLevel(user)?.n, rk, ...nameLineOf(user) },
    { kicker: tr('conta.yourProfile'), nameId: 'acc-user' },
  );
  // The markup last painted is kept on the element itself. The same name, level, rank and tags
  // give the same string, and the header is left alone.
  if (header.dataset.k === head.toString()) return;
  header.dataset.k = head.toString();
  setHtml(header, head);
}

function paintStats({ odo, best, wins, races, gold, gems }: AccountUser): void {
  // An account may come without a distance. Its cell is then hidden, which is not the same as
  // showing 0 km.
  const counted = typeof odo === 'number';
  const km = counted ? kmText(odo) : '';
  setShown(elById('acc-km-cell'), counted);
  // The separator counts too: "12.345" has six characters and gets the smaller type, five or fewer
  // do not.
  elById('acc-km-cell').classList.toggle('is-long', km.length > LONGEST_SHORT_KM);
  setHtml(elById('acc-km'), html`${km}<small> km</small>`);
  setText(elById('acc-best'), fmtDistance(best));
  setText(elById('acc-wins'), fmtInt(wins));
  setText(elById('acc-races'), fmtInt(races));
  setHtml(elById('acc-coins'), walletChipHtml({ gold, gems }));
}

/**
 * The outcome is said first and the header scrolled into view after it, whether the title was
 * saved or refused.
 */
async function saveTitle(account: AccountClient): Promise<void> {
  const error = await setTitle(account, fieldById('acc-title').value);
  sayOutcome('acc-vip-until', error, tr('conta.titleSaved'));
  elById('acc-id').scrollIntoView({ block: 'nearest', behavior: 'smooth' });
}

function bindPrivacy(account: AccountClient): void {
  for (const [id, field] of PRIVACY_BOXES) {
    const box = fieldById(id);
    // By the time "change" is told, the box already shows the new state. The computed key sends
    // just this one setting, and after the answer the box follows the account: the new value if it
    // was saved, the old one if not.
    box.addEventListener('change', async () => {
      const error = await setPrivacy(account, { [field]: box.checked });
      // A player who believes to be hidden, and is not, has been lied to.
      box.checked = account.user?.[field] === true;
      say('acc-privacy-msg', error, 'bad');
    });
  }
}

function bindDeletion(account: AccountClient): void {
  // Opening or closing the box empties the typed name and the message, so an earlier attempt never
  // stands there half confirmed.
  onClick('acc-delete', () => {
    emptyFields('acc-delete-name');
    say('acc-delete-msg');
    toggleBox('acc-delete-box');
  });
  onClick('acc-delete-go', async () => {
    // The name is passed on as typed, without outer spaces; it is not compared here, and a
    // mismatch comes back as an error to show.
    const deleting = deleteAccount(account, fieldById('acc-delete-name').value.trim());
    say('acc-delete-msg', await whileDisabled('acc-delete-go', deleting), 'bad');
  });
}

/** These boxes open at the very end of the list, below what is on screen. */
export function toggleBox(id: string): void {
  const box = elById(id);
  setShown(box, !isUnhidden(box));
  // Read again after the change: only a box that has just been opened is scrolled to, not one that
  // has just been closed.
  if (isUnhidden(box)) box.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
}
