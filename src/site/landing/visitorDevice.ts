/** Which download suits the visitor, and how much their connection can bear. */
import { connection, isIosDevice, mediaMatches, userAgent } from '@/shell/device';

export type VisitorDevice = 'android' | 'iphone' | 'computer' | 'mobile';

const OTHER_MOBILES = /Mobile|Tablet|Silk|KFAPWI|Kindle|webOS|BlackBerry|Opera Mini|IEMobile/i;

function deviceKind(): VisitorDevice {
  if (isIosDevice()) return 'iphone';
  if (/android/i.test(userAgent())) return 'android';
  // A Windows tablet in use with keyboard and mouse has a pointer that hovers.
  const touchOnly = mediaMatches('(hover: none) and (pointer: coarse)');
  return OTHER_MOBILES.test(userAgent()) || touchOnly ? 'mobile' : 'computer';
}

export const DEVICE = deviceKind();

/** The visitor pays for every megabyte, or waits long for it. */
export function savesData(): boolean {
  const { saveData, effectiveType = '' } = connection();
  return saveData === true || /^(slow-)?2g$/.test(effectiveType);
}

/** Once the page has loaded, at once when it already has. */
export function afterLoad(action: () => void): void {
  if (document.readyState === 'complete') action();
  else addEventListener('load', action, { once: true });
}

/** When the browser has nothing better to do, but no later than `deadlineMs`. */
export function whenIdle(action: () => void, deadlineMs: number, elseAfterMs: number): void {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(action, { timeout: deadlineMs });
  else setTimeout(action, elseAfterMs);
}
