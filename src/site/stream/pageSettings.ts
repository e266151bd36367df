/** Where a stream's pages find the other ends. On a developer's machine the address may name others, on that machine. */
import { httpBase } from '@/shell/buildSettings';

const LOOPBACK_HOST = /^(localhost|127\.0\.0\.1)$/;
const LOOPBACK_ADDRESS = /^\w+:\/\/(localhost|127\.0\.0\.1)(:\d+)?(\/|$)/;

export function localAddress(name: string): string | null {
  const address = new URLSearchParams(location.search).get(name) ?? '';
  return LOOPBACK_HOST.test(location.hostname) && LOOPBACK_ADDRESS.test(address) ? address : null;
}

export function backEndAddress(): string {
  return localAddress('api')?.replace(/\/+$/, '') ?? httpBase();
}

export function linkParameters(): URLSearchParams {
  return new URLSearchParams(location.hash.slice(1));
}
