/** Notices that belong to the whole page, and stand among the race's alerts while there is a race to look at. */
import { elById } from '@/base/dom/elements';

const homes = new WeakMap<Element, Element>();

/** Into the HUD's stack of alerts, or back to where the notice came from. */
export function moveToHudStack(notice: Element, on: boolean): void {
  const stack = elById('hud-stack');
  const parent = notice.parentElement;
  if (parent && parent !== stack) homes.set(notice, parent);
  const place = on ? stack : homes.get(notice);
  if (place && place !== parent) place.append(notice);
}
