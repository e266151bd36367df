/** Where a stream's pages find the other ends. On a developer's machine the address may name others, on that machine. */
import { httpBase } from '@/shell/buildSettings';

const LOOPBACK = /^(localhost|127\.0\.0\.1)$/;

export function localAddress(name: string): string | null {
  const address = new URLSearchParams(location.search).get(name) ?? '';
  const isLocal = LOOPBACK.test(location.hostname) && URL.canParse(address) && LOOPBACK.test(new URL(address).hostname);
  return isLocal ? address : null;
}

export function backEndAddress(): string {
  return localAddress('api')?.replace(/\/+$/, '') ?? httpBase();
}

export function linkParameters(): URLSearchParams {
  return new URLSearchParams(location.hash.slice(1));
}
