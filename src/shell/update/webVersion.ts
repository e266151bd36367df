/** A browser tab may stay open for days. It learns of a new build from `version.json`, and reloads in a free lobby. */
import { readSessionText, writeSessionText } from '@/base/storage';
import { BUILD_TAG } from '@/shell/buildSettings';
import { everyBeats } from '@/shell/serverBeat';
import { fetchFresh } from './freshFile';

const RELOADED_KEY = 'tavexo.reloadedFor';
const EVERY_MS = { poll: 300_000, menuTest: 2000 } as const;

/** The build that the site serves, once it is known to be another than this one. */
let newerId = '';

export async function askWebVersion(): Promise<'newer' | 'same' | 'unknown'> {
  const id = (await fetchFresh('./version.json'))?.id;
  if (typeof id !== 'string' || !id) return 'unknown';
  if (id === BUILD_TAG) return 'same';
  newerId = id;
  return 'newer';
}

export function watchWebVersion(menuFree: () => boolean): void {
  const reloadWhenFree = (): void => {
    if (newerId && menuFree()) reloadForNewer();
  };
  const poll = (): Promise<void> => askWebVersion().then(reloadWhenFree);
  void poll();
  everyBeats(EVERY_MS.poll, poll);
  setInterval(reloadWhenFree, EVERY_MS.menuTest);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) void poll();
  });
}

/** Answers whether the page goes. A cache may hand out the old page again, which is then not loaded a third time. */
export function reloadForNewer(): boolean {
  if (!isFirstReload(RELOADED_KEY, newerId)) return false;
  const address = new URL(location.href);
  address.searchParams.set('v', newerId);
  // Another page in this one's place would leave the old game behind it, for "back" to load.
  history.replaceState(history.state, '', address);
  location.reload();
  return true;
}

/** Answers whether the page goes. What the site has lost, the next page would miss too. */
export function reloadForLost(file: string): boolean {
  if (!isFirstReload(`corvena.reloadedFor.${file}`, '1')) return false;
  location.reload();
  return true;
}

/** In this visit. Where no mark can be kept, a page would reload for ever. */
function isFirstReload(key: string, cause: string): boolean {
  return readSessionText(key) !== cause && writeSessionText(key, cause);
}
