/** What a developer may put into the address of the page. There is nothing but on their own machine. */
import { once } from '@/base/loading/once';

const DEVELOPMENT_HOSTS = ['localhost', '127.0.0.1'];

const query = once((): Partial<Record<string, string>> => {
  const local = typeof location !== 'undefined' && DEVELOPMENT_HOSTS.includes(location.hostname);
  return Object.fromEntries(new URLSearchParams(local ? location.search : ''));
});

export function devParam(name: string): string | undefined {
  return query()[name];
}

/** "0" turns off what has this name, and anything else turns it on. Undefined where the address says nothing of it. */
export function devOverride(name: string): boolean | undefined {
  const value = devParam(name);
  return value === undefined ? undefined : value !== '0';
}
