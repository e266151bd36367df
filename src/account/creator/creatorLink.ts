/**
 * A creator's link waits on the device until its visitor has an account, and is then applied as that player's support.
 * A player without one is asked the server's open questions: a free item not yet chosen, or a creator to support.
 */
import { type ApoioView, apoio, apoioApply } from '@/account/api/money/creatorSupport';
import { isIosApp } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { type CreatorLink, forgetCreatorLink, keepCreatorLink, keptCreatorLink } from '@/site/visitOrigin';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { call } from '../client/serverCall';
import { isCreatorCode } from './creatorCode';

const REPORT_TIMEOUT_MS = 8000;

/** Shows a view's open question, as soon as the player can be bothered with it. */
type Ask = (view: ApoioView) => void;

/** So that nothing is sent or asked twice while the page lives. */
const sent = { reporting: false, applying: false, appliedKey: '', askedPlayer: '' };

/** At the start: keeps the code of the link by which the game was opened. */
export function captureApoio(): void {
  const found = [new URLSearchParams(location.search).get('apoio'), /^\/c\/(\w+)\/?$/.exec(location.pathname)?.[1]];
  const code = found.find(isCreatorCode)?.toLowerCase();
  if (!code) return;
  const before = keptCreatorLink();
  keepCreatorLink({ code, at: Date.now(), hit: before?.code === code && before.hit });
}

async function reportApoioHit(account: AccountClient, link: CreatorLink): Promise<void> {
  sent.reporting = true;
  const options = { token: null, timeoutMs: REPORT_TIMEOUT_MS };
  const reply = await call(account, 'POST /api/c2/hit', { code: link.code }, options);
  sent.reporting = false;
  // It may have been applied and forgotten meanwhile.
  if (reply.ok && reply.on && keptCreatorLink()?.code === link.code) keepCreatorLink({ ...link, hit: true });
}

async function askOffers(account: AccountClient, ask: Ask): Promise<void> {
  const { playerKey } = account;
  sent.askedPlayer = playerKey;
  const view = await apoio(account);
  if ((view?.pick || view?.suggest) && account.playerKey === playerKey) ask(view);
}

async function applyCode(account: AccountClient, user: AccountUser, link: CreatorLink | null, ask: Ask): Promise<void> {
  const code = link?.code ?? user.apoioPend;
  const { playerKey } = account;
  const key = `${playerKey}|${code}`;
  if (key === sent.appliedKey) return;
  sent.applying = true;
  sent.appliedKey = key;
  const reply = await apoioApply(account, code, link ? 'link' : 'pend');
  sent.applying = false;
  if (reply.net) sent.appliedKey = '';
  else if (link) forgetCreatorLink();
  if (!reply.ok || !reply.apoio.pick || account.playerKey !== playerKey) return;
  sent.askedPlayer = playerKey;
  ask(reply.apoio);
}

/** Whenever the account or the server's switches change. */
export function syncApoio(account: AccountClient, ask: Ask): void {
  if (!switchOn('criadores2') || isIosApp()) return;
  const { user } = account;
  const link = keptCreatorLink();
  if (link && !link.hit && !sent.reporting) void reportApoioHit(account, link);
  if (!user || sent.applying) return;
  if (link || isCreatorCode(user.apoioPend)) void applyCode(account, user, link, ask);
  else if (account.playerKey !== sent.askedPlayer) void askOffers(account, ask);
}
