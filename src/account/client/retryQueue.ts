/**
 * Whatever a run brings goes this way. It is written down on the device before it is posted, and struck off only when
 * the server has spoken. What is left is posted again, oldest first and with the token that it was earned under, until
 * it gets through or grows too old. So the server must take each of them late, and count it once however often it comes.
 */
import { HOUR_MS } from '@/base/durations';
import { asRecord, isFiniteNumber, isOneOf, isRecord, numberIn } from '@/base/fields';
import { readJson, readRecord, removeKey, writeJson } from '@/base/storage';
import type { AccountClient } from '../AccountClient';
import type { BodyOf, ServerResult } from '../accountUser';
import { TICKET_LIFE_MS } from '../runs/runRules';
import { SESSION_OVER } from './serverCall';
import { request } from './session';

const KEY = 'corvena.retryq';
/** Where earlier versions of the game kept the last result of the career. */
const CAREER_KEY = 'corvena.cr.pend';
const QUEUED_PATHS = [
  '/api/score',
  '/api/score/chase',
  '/api/score/free',
  '/api/score/daily',
  '/api/progress/run',
  '/api/lenda',
  '/api/carreira',
] as const;
/** Kept a little less long than the server honours a ticket. */
const QUEUE = { entries: 20, keptMs: TICKET_LIFE_MS - HOUR_MS / 2, serverFaults: 10 } as const;
const FLUSH = { firstMs: 4000, everyMs: 30_000 } as const;

export type QueuedPath = (typeof QUEUED_PATHS)[number];
export type QueuedBody = BodyOf<`POST ${QueuedPath}`>;
export type QueuedResult<Path extends QueuedPath = QueuedPath> = ServerResult<`POST ${Path}`>;
/** What the server says to a result that had to wait. */
export type LateAnswer = {
  [Path in QueuedPath]: { path: Path; reply: QueuedResult<Path>; body: BodyOf<`POST ${Path}`> };
}[QueuedPath];

/** Whose result it is. */
export interface Earner {
  /** Of the session in which it was earned; empty when that one was ended from another device. */
  token: string;
  /** Then it waits for the next session of this player, by the device's key. */
  user?: string;
}

interface RetryEntry extends Earner {
  path: QueuedPath;
  body: QueuedBody;
  /** When it was made; no two of one page share it. */
  at: number;
  /** Replays that met a fault of the server. */
  n?: number;
}

export const earnerNow = ({ token, playerKey }: AccountClient): Earner => {
  return { token: token ?? '', user: playerKey || undefined };
};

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

function changeRetry(entry: RetryEntry, change: Partial<RetryEntry>): void {
  writeRetry(readRetry().map((other) => (isSame(other, entry) ? { ...entry, ...change } : other)));
}

/** Whether the server has looked at the result itself, and not only at who brings it. */
const isSettled = ({ net, status }: QueuedResult): boolean => !net && status !== SESSION_OVER;

/** Posts a result, and answers what the server says now. Until that settles it, it stays queued. */
export async function callSaved<Path extends QueuedPath>(
  account: AccountClient,
  path: Path,
  body: BodyOf<`POST ${Path}`>,
  earner = earnerNow(account),
): Promise<QueuedResult<Path>> {
  const { runs } = account;
  runs.lastSavedAt = Math.max(Date.now(), runs.lastSavedAt + 1);
  const entry: RetryEntry = { path, body, ...earner, at: runs.lastSavedAt };
  runs.inFlight.add(entry.at);
  writeRetry([...readRetry(), entry]);
  try {
    const reply = await request(account, `POST ${path}`, body, { token: earner.token });
    if (isSettled(reply)) dropRetry(entry);
    return reply;
  } finally {
    runs.inFlight.delete(entry.at);
  }
}

/** One at a time, until the server is found to be away. Whoever asks meanwhile waits for the same round. */
export function flushRetry(account: AccountClient): Promise<void> {
  const { runs } = account;
  runs.flushing ??= replayAll(account).finally(() => {
    runs.flushing = null;
  });
  return runs.flushing;
}

async function replayAll(account: AccountClient): Promise<void> {
  adoptCareerResult();
  for (const entry of readRetry().filter(({ at }) => !account.runs.inFlight.has(at))) {
    if (!(await replay(account, entry))) break;
  }
  writeRetry(readRetry());
}

function adoptCareerResult(): void {
  const { tentativa, r, user } = readRecord(CAREER_KEY);
  if (typeof user !== 'string') return;
  const body = { act: 'terminar', tentativa, r } as QueuedBody;
  writeRetry([...readRetry(), { path: '/api/carreira', body, token: '', user: user.toLowerCase(), at: Date.now() }]);
  removeKey(CAREER_KEY);
}

/** Answers whether to go on with the next one. */
async function replay(account: AccountClient, entry: RetryEntry): Promise<boolean> {
  const { path, body, user } = entry;
  // Its player's session of now is as good, and the one that it was earned in may be over.
  const token = (user && user === account.playerKey && account.token) || entry.token;
  if (!token) return true;
  const reply = await request(account, `POST ${path}`, body, { token });
  if (reply.offline) return false;
  const faults = numberIn(entry.n, 0, QUEUE.serverFaults, 0) + 1;
  if (reply.net && faults < QUEUE.serverFaults) {
    changeRetry(entry, { n: faults });
    return false;
  }
  if (reply.status === SESSION_OVER && user) {
    changeRetry(entry, { token: '' });
    return true;
  }
  dropRetry(entry);
  if (token === account.token) account.runs.onRetryDone({ path, reply, body } as LateAnswer);
  return true;
}

/** For the rest of the page's life. */
export function keepFlushing(account: AccountClient): void {
  setTimeout(() => flushRetry(account), FLUSH.firstMs);
  setInterval(() => flushRetry(account), FLUSH.everyMs);
}
