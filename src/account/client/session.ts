/** The session's life on this device: signing in and out, and keeping the user record current. */
import { HOUR_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { readText, removeKey, writeText } from '@/base/storage';
import { applyLoans, clearLoans } from '@/cars/owned/itemLoans';
import { setOwnerProvider } from '@/cars/owned/pageLooks';
import type { EarnedAchievement } from '@/progress/achievements/achievementRecords';
import type { ProgressState } from '@/progress/pass/passRecords';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser, BodyOf, RouteName, ServerResult } from '../accountUser';
import { type CallOptions, call, REPLY_FEATURES } from './serverCall';
import { sendStarterClaim } from './starterClaim';
import { TOKEN_KEY } from './tokenKey';

registerTexts({
  'conta.enterFail': 'Não foi possível entrar.',
  'conta.signIn': 'Entre na sua conta.',
});

const REFRESH_RETRY = { firstMs: 20_000, longestMs: 120_000 } as const;
/** A moment after its end, so that the server's clock has passed it too. */
const LOAN_REFRESH = { afterMs: 1500, longestMs: 6 * HOUR_MS } as const;

/** Asks the server, and installs the records of the player that come with the answer. Most operations are this and no more. */
export async function request<Name extends RouteName>(
  account: AccountClient,
  name: Name,
  body?: BodyOf<Name>,
  options?: CallOptions,
): Promise<ServerResult<Name>> {
  const token = options?.token === undefined ? account.token : options.token;
  const { userTurn } = account;
  const reply = await call(account, name, body, options);
  takeUser(account, reply, userTurn);
  if (token === account.token) takeProgress(account, reply);
  return reply;
}

/**
 * Installs the user of an answer of `call`, if it has one. Where a newer one has come first, such as that of a purchase,
 * a late one would show the money from before it. But none has come while the turn is still `turnBefore`, as when the
 * server was asked: a lower one is then from another version of the server, which counts anew.
 */
export function takeUser(account: AccountClient, reply: object, turnBefore?: number): void {
  const { user, userTurn = account.userTurn } = reply as { user?: AccountUser; userTurn?: number };
  const isLate = userTurn < account.userTurn && account.userTurn !== turnBefore;
  if (!user || !account.hasSession || isLate) return;
  account.userTurn = userTurn;
  setUser(account, user);
}

/**
 * The player's day and the classic pass, which for some players has other rewards until they have Premium. Achievements
 * that no run has earned come with it.
 */
function takeProgress(account: AccountClient, reply: object): void {
  const { progress, medals = [] } = reply as { progress?: ProgressState; medals?: EarnedAchievement[] };
  if (!progress?.pass) return;
  const { pass } = progress;
  if (pass.rewardsCars && !pass.premium) pass.rewards = pass.rewardsCars;
  account.progressState = progress;
  account.onProgress(progress, medals);
}

export function setUser(account: AccountClient, user: AccountUser): void {
  loanCheck(account, user);
  account.user = user;
  setOwnerProvider(() => account.user);
  account.onChange(user);
  void claimStarter(account);
}

/** Once a loan or VIP has ended, the user is out of date. The timer stands still while a phone sleeps, the moment does not. */
function loanCheck(account: AccountClient, user: AccountUser): void {
  const ends = [applyLoans(user), user.vipUntil - serverNow()].filter((leftMs) => leftMs > 0);
  clearTimeout(account.loanTimer);
  const delayMs = Math.min(...ends) + LOAN_REFRESH.afterMs;
  account.outdatedAt = Date.now() + delayMs;
  if (ends.length === 0) return;
  account.loanTimer = setTimeout(() => void refresh(account), Math.min(delayMs, LOAN_REFRESH.longestMs));
}

export async function claimStarter(account: AccountClient): Promise<void> {
  const reply = await sendStarterClaim(account);
  if (reply) takeUser(account, reply);
}

/** Completes any sign-in. Answers null, or the text to show. */
export function afterLogin(
  account: AccountClient,
  reply: { ok: boolean; error?: string; token?: unknown; user?: unknown },
): string | null {
  if (!reply.ok || typeof reply.token !== 'string' || !reply.user) return reply.error || tr('conta.enterFail');
  account.token = reply.token;
  forgetProgress(account);
  writeText(TOKEN_KEY, reply.token);
  setUser(account, reply.user as AccountUser);
  try {
    account.onLoggedIn();
  } catch {
    // A greeting that fails does not undo the sign-in.
  }
  return null;
}

/** Signs out on this device. */
export function clear(account: AccountClient): void {
  account.user = null;
  forgetProgress(account);
  clearLoans();
  clearTimeout(account.loanTimer);
  // Somebody may have signed in anew in another tab.
  if (readText(TOKEN_KEY) === account.token) removeKey(TOKEN_KEY);
  account.token = null;
  account.onChange(null);
}

/** The passes of one account are never shown to the next, which has a starter of its own to claim. */
function forgetProgress(account: AccountClient): void {
  account.progressState = null;
  account.passe2State = null;
  account.starterAt = -Infinity;
}

/**
 * Fetches the user record. While the server is away and there is none yet, it tries again, ever more slowly. Answers
 * false when the server could not be reached.
 */
export async function refresh(account: AccountClient): Promise<boolean> {
  const { token } = account;
  if (!token) return true;
  const reply = await request(account, 'GET /api/me', { ft: REPLY_FEATURES });
  const isWanted = token === account.token && !account.user;
  if (reply.net && isWanted && account.meRetry === null) {
    const delayMs = Math.min(REFRESH_RETRY.longestMs, REFRESH_RETRY.firstMs * 2 ** account.meTries++);
    account.meRetry = setTimeout(() => retryRefresh(account), delayMs);
  }
  return !reply.net;
}

/** Something has paid or cost without an answer of its own. The user is fetched once, however many answers tell of it. */
export async function followWallet(account: AccountClient, balances: string): Promise<void> {
  const { user } = account;
  if (!user || account.walletAsked || balances === [user.gold, user.gems, user.tickets].join()) return;
  account.walletAsked = true;
  await refresh(account);
  account.walletAsked = false;
}

/** The server has been heard from: a refresh that is waiting for it need wait no longer. */
export function recheckSession(account: AccountClient): void {
  if (account.hasSession && !account.user && account.meRetry !== null) retryRefresh(account);
}

function retryRefresh(account: AccountClient): void {
  clearTimeout(account.meRetry ?? undefined);
  account.meRetry = null;
  void refresh(account);
}
