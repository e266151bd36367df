// One browser at a time on the machine: WebGL drawn in software takes every core, so two at once only slow each
// other down. Those who wait are served in the order of their tickets.
import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

const QUEUE_FOLDER = join(tmpdir(), `corvena-browser-queue-${userInfo().username}`);
const POLL_MS = 200;

/** A ticket of a process that was killed must not hold up the queue. */
function ownerIsAlive(ticket: string): boolean {
  try {
    return process.kill(Number(ticket.split('-')[1]), 0);
  } catch {
    rmSync(join(QUEUE_FOLDER, ticket), { force: true });
    return false;
  }
}

/** Waits for its turn and answers the function that ends it. */
export async function takeBrowserLock(): Promise<() => void> {
  const ticket = `${Date.now()}-${process.pid}`;
  mkdirSync(QUEUE_FOLDER, { recursive: true });
  writeFileSync(join(QUEUE_FOLDER, ticket), '');
  do await sleep(POLL_MS);
  while (readdirSync(QUEUE_FOLDER).sort().find(ownerIsAlive) !== ticket);
  return () => rmSync(join(QUEUE_FOLDER, ticket), { force: true });
}
