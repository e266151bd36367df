/** The page's last script errors, kept from its first moments on, so that a bug report can say what went wrong. */
import { once } from '@/base/loading/once';

export interface ErrorEntry {
  /** The message. */
  m: string;
  /** The first frame of the stack. */
  s: string;
  /** When it last happened, in epoch ms. */
  at: number;
  /** How many times it happened in a row. */
  n: number;
}

const MOST = { entries: 10, message: 200, frame: 160 } as const;
/** A query or a fragment may hold a token. */
const ADDRESS_WITH_QUERY = /(https?:\/\/[^\s)?#]*)[?#][^\s)]*/g;
const STACK_FRAME = /at |@|:\d/;

const ring: ErrorEntry[] = [];

const withoutQueries = (text: string): string => text.replace(ADDRESS_WITH_QUERY, '$1');

export function recordError(message?: unknown, stack?: unknown): void {
  const text = withoutQueries(String(message ?? '').replace(/\s+/g, ' '));
  if (!text.trim()) return;
  const lines = withoutQueries(String(stack ?? '')).split('\n');
  const frame = lines.map((line) => line.trim()).find((line) => !text.includes(line) && STACK_FRAME.test(line));
  const entry = { m: text.slice(0, MOST.message), s: frame?.slice(0, MOST.frame) ?? '', at: Date.now(), n: 1 };
  const newest = ring.at(-1);
  if (newest?.m === entry.m && newest.s === entry.s) {
    newest.at = entry.at;
    newest.n = newest.n + 1;
  } else if (ring.push(entry) > MOST.entries) ring.shift();
}

/** Oldest first. */
export function recentErrors(): ErrorEntry[] {
  return ring.map((entry) => ({ ...entry }));
}

export const installErrorCapture = once((): void => {
  window.addEventListener('error', ({ message, error, filename, lineno, colno }) => {
    recordError(message || error?.message, error?.stack ?? (filename && `${filename}:${lineno}:${colno}`));
  });
  window.addEventListener('unhandledrejection', ({ reason }) => {
    recordError(typeof reason === 'string' ? reason : reason?.message || 'Promessa recusada', reason?.stack);
  });
});
