// Whom the limits by address count, for requests and sockets alike.
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';
import type { Settings } from '../settings';

/** How many parts of an IPv6 address name its network: the smallest one, and the wide one around thousands of those. */
const PARTS = { narrow: 4, wide: 3 } as const;
/** The wide one may be a single customer's or a phone network's, so it has this many times what a narrow one may have. */
const WIDER = 4;

/** Of a forwarded list only the last entry is our proxy's word; the caller may have written the others. */
export function callerAddress({ behindProxy }: Settings, forwardedFor?: string, peer = ''): string {
  return narrowNetwork((behindProxy && forwardedFor?.split(',').at(-1)?.trim()) || peer);
}

export function addressOf(settings: Settings, { env, req }: Context): string {
  const peer = (env as Partial<HttpBindings> | undefined)?.incoming?.socket.remoteAddress;
  return callerAddress(settings, req.header('X-Forwarded-For'), peer);
}

/** A customer of IPv6 has the whole second half of the address, and would have each limit as many times. */
function narrowNetwork(address: string): string {
  if (!/^[23][\da-f]{3}:/i.test(address)) return address;
  const parts = address.split('::')[0].split(':');
  return `${Array.from({ length: PARTS.narrow }, (_, place) => parts[place] ?? '0').join(':')}::`;
}

/** The networks of a caller's address, the widest first: of IPv6 many customers have up to 65,536 of the narrow ones. */
export function networksOf(address: string): string[] {
  const parts = address.endsWith('::') ? address.split(':') : [];
  return parts.length > PARTS.narrow ? [`${parts.slice(0, PARTS.wide).join(':')}::`, address] : [address];
}

/** How much of something each of the networks may have when an address may have `most`. */
export function sharesOf(address: string, most: number): (readonly [network: string, most: number])[] {
  return networksOf(address)
    .reverse()
    .map((network, width) => [network, most * WIDER ** width]);
}
