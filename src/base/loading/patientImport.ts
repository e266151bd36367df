/**
 * A phone that changes from Wi-Fi to mobile loses the requests that are on their way, and with one file all screens that
 * share it. So every `import()` of a build is made here (`scripts/build/lazyFiles.ts`), again when it fails.
 */
import { sleep } from '@/base/frames';
import { once } from './once';

export const TRY_AGAIN_AFTER_MS = [400, 1600] as const;

/**
 * Some browsers, such as older Chromes, never ask again for a module whose request has failed, nor for what imports it.
 * There a module is imported only once its files are in the cache. Safari does ask again, and has no cache in a private
 * window: it would download everything twice.
 */
const KEEPS_LOSSES = /Chrome\/|Firefox\//;

/** By address. The page's own tags have brought their files before this runs. */
const arrived = once(() => new Set(Array.from(document.querySelectorAll('link'), ({ href }) => href)));

/**
 * @param load makes the bare import
 * @param files the module's own file, those that it imports, and their style sheets, as seen from the importer or page
 */
export async function patientImport<Module>(
  load: () => Promise<Module>,
  files: readonly string[] = [],
  importer?: string,
): Promise<Module> {
  const addresses = importer ? files.map((file) => new URL(file, importer).href) : files;
  const attempt = async (): Promise<Module> => {
    if (KEEPS_LOSSES.test(navigator.userAgent)) await fetchAll(addresses);
    return load();
  };
  for (const pauseMs of TRY_AGAIN_AFTER_MS) {
    try {
      return await attempt();
    } catch {
      await sleep(pauseMs);
    }
  }
  return attempt().catch((cause) => {
    // A browser's own words seldom name the file, for which the page may reload once.
    throw new Error(`${files[0]} did not load`, { cause });
  });
}

async function fetchAll(addresses: readonly string[]): Promise<void> {
  await Promise.all(addresses.filter((address) => !arrived().has(address)).map(fetchWhole));
}

async function fetchWhole(address: string): Promise<void> {
  const answer = await fetch(address);
  await answer.arrayBuffer();
  if (!answer.ok) throw new Error(`${answer.status}: ${address}`);
  arrived().add(address);
}
