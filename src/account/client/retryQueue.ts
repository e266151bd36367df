/**
 * A result is written down on the device before it is posted, and struck off only when the server has spoken. What is
 * left is posted again, with the token that it was earned under, until it gets through or grows too old.
 */
import { HOUR_MS } from '@/base/durations';
import { asRecord, isFiniteNumber, isOneOf, isRecord, numberIn } from '@/base/fields';
import { readJson, removeKey, writeJson } from '@/base/storage';
import type { AccountClient } from '../AccountClient';
import type { BodyOf, ServerResult } from '../accountUser';
import { TICKET_LIFE_MS } from '../runs/runRules';
import { request } from './session';

const KEY = 'corvena.retryq';
const QUEUED_PATHS = [
  '/api/score',
  '/api/score/chase',
  '/api/score/free',
  '/api/score/daily',
  '/api/progress/run',
] as const;
/** Kept a little less long than the server honours a ticket. */
const QUEUE = { entries: 20, keptMs: TICKET_LIFE_MS - HOUR_MS / 2, serverFaults: 10 } as const;
const FLUSH = { firstMs: 4000, everyMs: 30_000 } as const;

export type QueuedPath = (typeof QUEUED_PATHS)[number];
export type QueuedBody = BodyOf<`POST ${QueuedPath}`>;
export type QueuedResult<Path extends QueuedPath = QueuedPath> = ServerResult<`POST ${Path}`>;

interface RetryEntry {
  path: QueuedPath;
  body: QueuedBody;
  token: string;
  /** When it was made; no two of one page share it. */
  at: number;
  /** Replays that met a fault of the server. */
  n?: number;
}

function isLive(stored: unknown): stored is RetryEntry {
  const { path, body, token, at } = asRecord(stored);
  const whole = isOneOf(path, QUEUED_PATHS) && isRecord(body) && typeof token === 'string';
  return whole && isFiniteNumber(at) && Date.now() - at < QUEUE.keptMs;
}

export function readRetry(): RetryEntry[] {
  const stored = readJson(KEY);
  return Array.isArray(stored) ? stored.filter(isLive) : [];
}

function writeRetry(entries: readonly RetryEntry[]): void {
  if (entries.length === 0) removeKey(KEY);
  else writeJson(KEY, entries.slice(-QUEUE.entries));
}

function isSame(a: RetryEntry, b: RetryEntry): boolean {
  return a.at === b.at && a.path === b.path && a.token === b.token && JSON.stringify(a.body) === JSON.stringify(b.body);
}

/** Every change reads the queue anew: another post, or another tab, may have added to it meanwhile. */
function dropRetry(entry: RetryEntry): void {
  writeRetry(readRetry().filter((other) => !isSame(other, entry)));
}

/** Posts a result. It stays queued when the answer has `net`. */
export async function callSaved<Path extends QueuedPath>(
  account: AccountClient,
  path: Path,
  body: BodyOf<`POST ${Path}`>,
  token = account.token,
): Promise<QueuedResult<Path>> {
  const post = () => request(account, `POST ${path}`, body, { token });
  if (!token) return post();
  const { runs } = account;
  runs.lastSavedAt = Math.max(Date.now(), runs.lastSavedAt + 1);
  const entry: RetryEntry = { path, body, token, at: runs.lastSavedAt };
  runs.inFlight.add(entry.at);
  writeRetry([...readRetry(), entry]);
  try {
    const reply = await post();
    if (!reply.net) dropRetry(entry);
    return reply;
  } finally {
    runs.inFlight.delete(entry.at);
  }
}

/** Oldest first and one at a time, until the server is found to be away. */
export async function flushRetry(account: AccountClient): Promise<void> {
  const { runs } = account;
  if (runs.flushing) return;
  runs.flushing = true;
  try {
    for (const entry of readRetry().filter(({ at }) => !runs.inFlight.has(at))) {
      if (!(await replay(account, entry))) break;
    }
    writeRetry(readRetry());
  } finally {
    runs.flushing = false;
  }
}

/** Answers whether the entry is done with. */
async function replay(account: AccountClient, entry: RetryEntry): Promise<boolean> {
  const { path, body, token } = entry;
  const reply = await request(account, `POST ${path}`, body, { token });
  if (reply.offline) return false;
  const faults = numberIn(entry.n, 0, QUEUE.serverFaults, 0) + 1;
  if (reply.net && faults < QUEUE.serverFaults) {
    writeRetry(readRetry().map((other) => (isSame(other, entry) ? { ...entry, n: faults } : other)));
    return false;
  }
  dropRetry(entry);
  if (token === account.token) account.runs.onRetryDone(path, reply, body);
  return true;
}

/** For the rest of the page's life. */
export function keepFlushing(account: AccountClient): void {
  setTimeout(() => flushRetry(account), FLUSH.firstMs);
  setInterval(() => flushRetry(account), FLUSH.everyMs);
}
