/** Whose voices the player does not want to hear, and how loud the others are. Kept on the device, by name. */
import { once } from '@/base/loading/once';
import { clamp, roundTo } from '@/base/maths';
import { readIdList, readRecord, writeJson } from '@/base/storage';

const KEYS = { blocked: 'corvena.voiceBlock', volumes: 'corvena.voiceVol' } as const;
const MOST_NAMES = 500;
const LOUDEST = 1.5;

/** In lower case, as all names here. */
export const blockedVoices = once(() => new Set(readIdList(KEYS.blocked).slice(-MOST_NAMES)));
const volumes = once(
  () =>
    new Map(
      Object.entries(readRecord(KEYS.volumes)).filter((entry): entry is [string, number] => Number.isFinite(entry[1])),
    ),
);

export function setVoiceBlocked(name: string, isBlocked: boolean): void {
  const names = blockedVoices();
  if (isBlocked) names.add(name.toLowerCase());
  else names.delete(name.toLowerCase());
  writeJson(KEYS.blocked, [...names]);
}

/** 1 is as the player speaks. */
export function voiceVolumeOf(nameKey: string): number {
  return clamp(volumes().get(nameKey) ?? 1, 0, LOUDEST);
}

export function setVoiceVolume(name: string, volume: number): void {
  if (!name) return;
  const all = volumes();
  const rounded = clamp(roundTo(volume, 1), 0, LOUDEST);
  if (rounded === 1) all.delete(name.toLowerCase());
  else all.set(name.toLowerCase(), rounded);
  for (const oldest of [...all.keys()].slice(0, -MOST_NAMES)) all.delete(oldest);
  writeJson(KEYS.volumes, Object.fromEntries(all));
}
