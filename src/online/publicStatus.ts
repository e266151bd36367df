/** How things stand online, as the server tells anybody: who drives, who waits in which queue, and planned restarts. */
import type { ReplyOf } from '@/account/accountUser';
import { call } from '@/account/client/serverCall';
import { once } from '@/base/loading/once';
import { setE5State } from '@/live/event500/event500State';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { switchOn } from '@/shell/launch/launchSwitches';

/** `queue` counts the waiting players by mode and size ("finish-4"); `free` counts free roam's own drivers too. */
export type OnlineStats = ReplyOf<'GET /api/online'>;

const TIMEOUT_MS = 8000;

/** Lets the server count open pages. */
const pageId = once(() => Math.random().toString(36).slice(2, 12) + Date.now().toString(36).slice(-4));

/** Null when the server cannot be reached. The answer also brings the launch switches up to date. */
export async function onlineStats(): Promise<OnlineStats | null> {
  const reply = await call({ token: null }, 'GET /api/online', { d: pageId() }, { timeoutMs: TIMEOUT_MS });
  if (!reply.ok) return null;
  applyLaunch(reply.launch);
  if (switchOn('evento500')) setE5State(reply.e5);
  return reply;
}

/** Asks for the run that all players watch. When the server is away, what is known of it stays. */
export async function refreshE5(): Promise<void> {
  const reply = await call({ token: null }, 'GET /api/e5', {}, { timeoutMs: TIMEOUT_MS });
  if (reply.ok) setE5State(reply.on ? reply.ev : null);
}
