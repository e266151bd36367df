/** The answer of an operation that only succeeds or fails. */
import { type TextKey, tr } from '@/shell/text/texts';

/** Null for a success; else the server's own words, or the text of `fallbackKey` when it gave none. */
export function errorOf(reply: { ok: true } | { ok: false; error: string }, fallbackKey: TextKey): string | null {
  return reply.ok ? null : reply.error || tr(fallbackKey);
}
