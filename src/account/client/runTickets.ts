/** Every run that counts asks the server for a ticket as it starts. The run never waits for it; its results do. */
import { sleep } from '@/base/frames';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { AccountClient } from '../AccountClient';
import { deviceId } from './deviceId';
import type { RunPapers } from './RunPosts';
import { earnerNow } from './retryQueue';
import { askAgain, call } from './serverCall';
import { recheckSession } from './session';

/** About a quarter of an hour in all. */
const LATER = { tries: 36, pauseStepMs: 4000, longestPauseMs: 30_000 } as const;

export function startRun(account: AccountClient, model = ''): void {
  const papers: RunPapers = {
    ticket: Promise.resolve(null),
    startedAt: performance.now(),
    car: (switchOn('perf') && model) || undefined,
    earner: account.user ? earnerNow(account) : undefined,
  };
  account.runs.papers = papers;
  papers.ticket = askAgain(() => askForTicket(account, papers)).then(({ ticket }) => ticket);
  void keepAsking(account, papers);
}

/** The ticket of a run whose results are due. While there is none, the server is asked once more for each of them. */
export async function lastTicket(account: AccountClient, papers: RunPapers): Promise<string | null> {
  // One after the other, so that a run never has two: each would seem to be another run in the same time.
  papers.ticket = papers.ticket.then(async (ticket) => ticket ?? (await askForTicket(account, papers)).ticket);
  let asked = papers.ticket;
  // Whoever has asked since may be luckier.
  while (!(await asked) && asked !== papers.ticket) asked = papers.ticket;
  return asked;
}

async function askForTicket(account: AccountClient, papers: RunPapers) {
  const underWayMs = performance.now() - papers.startedAt;
  const reply = await call(account, 'POST /api/progress/start', { dev: deviceId(), underWayMs });
  // A session that is still waiting for its user would end this run as a guest.
  if (reply.ok) recheckSession(account);
  papers.isKnown = reply.ok;
  return { ticket: reply.ok ? reply.ticket : null, net: reply.net };
}

async function keepAsking(account: AccountClient, papers: RunPapers): Promise<void> {
  let ticket = await papers.ticket;
  for (let tries = 1; !ticket && tries <= LATER.tries; tries++) {
    await sleep(Math.min(LATER.longestPauseMs, LATER.pauseStepMs * tries));
    if (account.runs.papers !== papers) return;
    ticket = await lastTicket(account, papers);
  }
}
