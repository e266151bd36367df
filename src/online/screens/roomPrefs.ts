/**
 * What the player last chose on the online screen, kept on the device. The guest's nickname stands in the same record,
 * and belongs to `account/guestName`.
 */
import { ONLINE_RECORD_KEY } from '@/account/guestName';
import { oneOf } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';

/** A racha can be chosen, but is not offered again after a reload. */
const REMEMBERED_MODES = ['free', 'finish', 'survival'] as const;
export const ROOM_SIZES = [2, 3, 4, 8, 16] as const;

export interface RoomPrefs {
  mode: (typeof REMEMBERED_MODES)[number] | 'racha';
  size: (typeof ROOM_SIZES)[number];
}

export function loadRoomPrefs(): RoomPrefs {
  const { mode, size } = readRecord(ONLINE_RECORD_KEY);
  return {
    mode: oneOf(mode, REMEMBERED_MODES, 'free'),
    size: oneOf(typeof size === 'string' ? Number(size) : size, ROOM_SIZES, 2),
  };
}

export function saveRoomPrefs({ mode, size }: RoomPrefs): void {
  writeJson(ONLINE_RECORD_KEY, { ...readRecord(ONLINE_RECORD_KEY), mode, size });
}
