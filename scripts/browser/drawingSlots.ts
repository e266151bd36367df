// WebGL drawn in software takes every core, so many pages at once only slow each other down. The machine has two
// slots for processes that draw; those who wait are served in the order of their tickets.
import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

const QUEUE_FOLDER = join(tmpdir(), `corvena-drawing-queue-${userInfo().username}`);
const SLOTS = 2;
const POLL_MS = 100;

/** The pages of one process share its slot, or two players who draw could wait for each other for ever. */
let held: { ticket: string; turn: Promise<void>; users: number } | undefined;

/** A ticket of a process that was killed must not hold up the queue. */
function ownerIsAlive(ticket: string): boolean {
  try {
    return process.kill(Number(ticket.split('-')[1]), 0);
  } catch {
    rmSync(join(QUEUE_FOLDER, ticket), { force: true });
    return false;
  }
}

async function queueUp(ticket: string): Promise<void> {
  mkdirSync(QUEUE_FOLDER, { recursive: true });
  writeFileSync(join(QUEUE_FOLDER, ticket), '');
  while (readdirSync(QUEUE_FOLDER).sort().filter(ownerIsAlive).indexOf(ticket) >= SLOTS) await sleep(POLL_MS);
}

/** Waits for a slot and answers the function that gives it back. */
export async function takeDrawingSlot(): Promise<() => void> {
  const ticket = `${Date.now()}-${process.pid}`;
  held ??= { ticket, turn: queueUp(ticket), users: 0 };
  const slot = held;
  slot.users++;
  await slot.turn;
  return () => {
    if (--slot.users > 0) return;
    held = undefined;
    rmSync(join(QUEUE_FOLDER, slot.ticket), { force: true });
  };
}
