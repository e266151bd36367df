/** A browser tab may stay open for days. It learns of a new build from `version.json`, and reloads when nobody is racing. */
import { readSessionText, writeSessionText } from '@/base/storage';
import { BUILD_TAG } from '@/shell/buildSettings';
import { fetchFresh } from './freshFile';

const RELOADED_KEY = 'tavexo.reloadedFor';
const EVERY_MS = { poll: 300_000, idleTest: 2000 } as const;

export function watchWebVersion(isIdle: () => boolean): void {
  let pendingId = '';
  const reloadWhenIdle = (): void => {
    if (pendingId && isIdle()) reloadFor(pendingId);
  };
  const poll = async (): Promise<void> => {
    const id = (await fetchFresh('./version.json'))?.id;
    if (typeof id !== 'string' || !id || id === BUILD_TAG) return;
    pendingId = id;
    reloadWhenIdle();
  };
  void poll();
  setInterval(poll, EVERY_MS.poll);
  setInterval(reloadWhenIdle, EVERY_MS.idleTest);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) void poll();
  });
}

/** Once for a build. A cache may hand out the old page again, and without its mark that page would reload for ever. */
function reloadFor(id: string): void {
  if (readSessionText(RELOADED_KEY) === id || !writeSessionText(RELOADED_KEY, id)) return;
  const address = new URL(location.href);
  address.searchParams.set('v', id);
  location.replace(address);
}
