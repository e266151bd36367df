// Whom the limits by address count, for requests and sockets alike.
import type { Settings } from '../settings';

/** Of a forwarded list only the last entry is our proxy's word; the caller may have written the others. */
export function callerAddress({ behindProxy }: Settings, forwardedFor?: string, peer = ''): string {
  return networkOf((behindProxy && forwardedFor?.split(',').at(-1)?.trim()) || peer);
}

/** A customer of IPv6 has the whole second half of the address, and would have each limit as many times. */
function networkOf(address: string): string {
  if (!/^[23][\da-f]{3}:/i.test(address)) return address;
  const network = address.split('::')[0].split(':').slice(0, 4).join(':');
  return `${network.replace(/(?::0)+$/, '')}::`;
}
