// Whom the limits by address count, for requests and sockets alike.
import type { Settings } from '../settings';

/** Of a forwarded list only the last entry is our proxy's word; the caller may have written the others. */
export function callerAddress({ behindProxy }: Settings, forwardedFor?: string, peer = ''): string {
  return (behindProxy && forwardedFor?.split(',').at(-1)?.trim()) || peer;
}
