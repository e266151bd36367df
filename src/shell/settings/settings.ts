/** The player's settings on this device. The game loads them once, keeps that one live record, and saves it whole. */
import { readRecord, writeJson } from '@/base/storage';
import { parseSettings, storedQuality, VERSION_MARKS } from './settingsFields';

export { VOL_CHANNELS, type VolChannel } from './settingsFields';

export type Settings = ReturnType<typeof parseSettings>;

export const SETTINGS_KEY = 'tavexo.settings';

let foundQuality = false;
let queuedQuality: Pick<Settings, 'quality' | 'lite'> | null = null;

/** A fresh record. A stored field that is missing or unfit gets its default and harms no other. */
export function loadSettings(): Settings {
  const raw = readRecord(SETTINGS_KEY);
  foundQuality = storedQuality(raw) !== null;
  return parseSettings(raw);
}

export function saveSettings(settings: Settings): void {
  writeJson(SETTINGS_KEY, { ...settings, ...queuedQuality, ...VERSION_MARKS });
}

/** While a lower quality waits for the race to end, every save stores it in place of the live one; null ends that. */
export function setQueuedQuality(queued: typeof queuedQuality): void {
  queuedQuality = queued;
}

/** Whether the last `loadSettings` found a tier; if not, the device has to be judged. */
export function qualityWasStored(): boolean {
  return foundQuality;
}

/** How far name tags are seen, in metres, and how large they are. */
export const TAG_DIST_M = { near: 55, mid: 120, far: Infinity } as const satisfies Record<Settings['tagDist'], number>;
export const TAG_SIZE_SCALE = { small: 0.8, medium: 1, large: 1.25 } as const satisfies Record<
  Settings['tagSize'],
  number
>;

/** The three name-tag settings as one word. */
export function tagModeOf(
  settings: Pick<Settings, 'tagShow' | 'tagWho' | 'tagDist'>,
): 'none' | 'friends' | 'near' | 'all' {
  if (settings.tagShow === 'none') return 'none';
  if (settings.tagWho === 'friends') return 'friends';
  return settings.tagDist === 'near' ? 'near' : 'all';
}
