// Work that processes beside each other would spoil, such as installing the packages or building the game. It is plain
// JavaScript without packages, since there may be none yet.
import { createHash } from 'node:crypto';
import { rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

/** Whoever works renews its turn all the time. An older one was left by a process that was killed. */
const TURN = { renewedEveryMs: 1000, goodForMs: 10_000 };

/**
 * Whoever comes second waits, and finds the work done.
 * @param {string} name
 * @param {() => boolean} isDone
 * @param {() => Promise<void>} work
 */
export async function doInTurn(name, isDone, work) {
  if (isDone()) return;
  const turn = join(tmpdir(), `corvena-${name}-${createHash('sha1').update(process.cwd()).digest('hex')}`);
  while (!takeTurn(turn)) await sleep(TURN.renewedEveryMs);
  const renewal = setInterval(() => utimesSync(turn, new Date(), new Date()), TURN.renewedEveryMs);
  try {
    if (!isDone()) await work();
  } finally {
    clearInterval(renewal);
    rmSync(turn, { force: true });
  }
}

function takeTurn(turn) {
  try {
    writeFileSync(turn, '', { flag: 'wx' });
    return true;
  } catch {
    const renewedAt = statSync(turn, { throwIfNoEntry: false })?.mtimeMs ?? Date.now();
    if (Date.now() - renewedAt > TURN.goodForMs) rmSync(turn, { force: true });
    return false;
  }
}
