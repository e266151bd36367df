/** Every run that counts asks the server for a ticket as it starts. The run never waits for it; its results do. */
import { sleep } from '@/base/frames';
import { perfOn } from '@/shell/launch/launchSwitches';
import type { AccountClient } from '../AccountClient';
import { deviceId } from './deviceId';
import type { RunPapers } from './RunPosts';
import { earnerNow } from './retryQueue';
import { askAgain, call } from './serverCall';
import { recheckSession } from './session';

/** About a quarter of an hour in all. */
const LATER = { tries: 36, pauseStepMs: 4000, longestPauseMs: 30_000 } as const;

export function startRun(account: AccountClient, model = ''): void {
  const car = (perfOn() && model) || undefined;
  const papers: RunPapers = {
    ticket: fetchTicket(account),
    car,
    earner: account.user ? earnerNow(account) : undefined,
  };
  account.runs.papers = papers;
  void papers.ticket.then((ticket) => (ticket ? undefined : fetchLateTicket(account, papers)));
}

async function fetchTicket(account: AccountClient): Promise<string | null> {
  return (await askAgain(() => askForTicket(account))).ticket;
}

async function askForTicket(account: AccountClient) {
  const reply = await call(account, 'POST /api/progress/start', { dev: deviceId() });
  // A session that is still waiting for its user would end this run as a guest.
  if (reply.ok) recheckSession(account);
  return { ticket: reply.ok ? reply.ticket : null, net: reply.net };
}

async function fetchLateTicket(account: AccountClient, papers: RunPapers): Promise<void> {
  const stillRunning = () => account.runs.papers === papers;
  for (let tries = 1; tries <= LATER.tries; tries++) {
    await sleep(Math.min(LATER.longestPauseMs, LATER.pauseStepMs * tries));
    if (!stillRunning()) return;
    const { ticket } = await askForTicket(account);
    if (!ticket) continue;
    if (stillRunning()) papers.ticket = Promise.resolve(ticket);
    return;
  }
}
