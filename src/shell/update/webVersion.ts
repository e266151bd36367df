/** A browser tab may stay open for days. It learns of a new build from `version.json`, and reloads when nobody is racing. */
import { readSessionText, writeSessionText } from '@/base/storage';
import { BUILD_TAG } from '@/shell/buildSettings';
import { everyBeats } from '@/shell/serverBeat';
import { fetchFresh } from './freshFile';

const RELOADED_KEY = 'tavexo.reloadedFor';
const EVERY_MS = { poll: 300_000, idleTest: 2000 } as const;

/** The build that the site serves, once it is known to be another than this one. */
let newerId = '';

export async function askWebVersion(): Promise<'newer' | 'same' | 'unknown'> {
  const id = (await fetchFresh('./version.json'))?.id;
  if (typeof id !== 'string' || !id) return 'unknown';
  if (id === BUILD_TAG) return 'same';
  newerId = id;
  return 'newer';
}

export function watchWebVersion(isIdle: () => boolean): void {
  const reloadWhenIdle = (): void => {
    if (newerId && isIdle()) reloadForNewer();
  };
  const poll = (): Promise<void> => askWebVersion().then(reloadWhenIdle);
  void poll();
  everyBeats(EVERY_MS.poll, poll);
  setInterval(reloadWhenIdle, EVERY_MS.idleTest);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) void poll();
  });
}

/**
 * Answers whether the page goes. It does so once for a build: a cache may hand out the old page again, and without its
 * mark that page would reload for ever.
 */
export function reloadForNewer(): boolean {
  if (readSessionText(RELOADED_KEY) === newerId || !writeSessionText(RELOADED_KEY, newerId)) return false;
  const address = new URL(location.href);
  address.searchParams.set('v', newerId);
  location.replace(address);
  return true;
}
