/** After a sign-in: hands the guest's gold to the account, and offers a new player the welcome letter's gift. */
import type { AccountClient } from '@/account/AccountClient';
import { type Letter, mail } from '@/account/api/money/mail';
import { guestClaim } from '@/account/client/runReports';
import { MINUTE_MS } from '@/base/durations';
import { readText, writeText } from '@/base/storage';
import { awaitMoment } from '@/core/awaitLobby';
import { srvOriginal } from '@/shell/text/serverTexts';
import { showWelcomeGift } from './welcomeGiftDialog';

const WELCOME_LETTER = { from: 'Equipe Corvena', title: 'Bem-vindo ao Corvena' } as const;
/** An older letter is left to the mailbox. */
const WELCOME_WINDOW = 30 * MINUTE_MS;

let running = false;

/** Under it the device notes that this player has been greeted. */
export function welcomeKey({ playerKey }: AccountClient): string {
  return `corvena.welcomeGift.${playerKey}`;
}

export function findWelcomeMail(letters: readonly Letter[], now: number): Letter | undefined {
  return letters.find(
    ({ claimed, from, title, at, reward }) =>
      !claimed &&
      srvOriginal(from) === WELCOME_LETTER.from &&
      srvOriginal(title).startsWith(WELCOME_LETTER.title) &&
      now - at < WELCOME_WINDOW &&
      (reward?.gold ?? 0) > 0,
  );
}

/** @param isBusy the player may have gone on to something else by the time that the server has answered */
export async function welcomeAfterLogin(
  account: AccountClient,
  onDone?: () => void,
  isBusy = () => false,
): Promise<void> {
  const { user, token } = account;
  if (running || !user) return;
  running = true;
  try {
    const guestGold = await guestClaim(account);
    const letter = readText(welcomeKey(account)) === null ? await fetchWelcomeMail(account) : undefined;
    if (!letter && guestGold <= 0) return;
    const isTheirs = () => account.token === token;
    if (!(await awaitMoment(() => !isBusy(), isTheirs))) return;
    writeText(welcomeKey(account), String(Date.now()));
    showWelcomeGift(account, letter, guestGold, onDone);
  } finally {
    running = false;
  }
}

/** The letter's age is told by the server's clock, which dated it: the device's may be far off. */
async function fetchWelcomeMail(account: AccountClient): Promise<Letter | undefined> {
  const reply = await mail(account);
  return reply.ok ? findWelcomeMail(reply.mail, reply.now) : undefined;
}
