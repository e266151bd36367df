/** Whom this device does not want to hear on the radio: names in lower case, since ids last only for a match. */
import { once } from '@/base/loading/once';
import { readIdList, writeJson } from '@/base/storage';

const KEY = 'corvena.radioMute';
const MOST = 500;

const muted = once(() => new Set(readIdList(KEY).slice(-MOST)));

export function isRadioMuted(name: string): boolean {
  return muted().has(name.toLowerCase());
}

export function toggleRadioMute(name: string): void {
  const key = name.toLowerCase();
  if (!muted().delete(key)) muted().add(key);
  writeJson(KEY, [...muted()].slice(-MOST));
}
