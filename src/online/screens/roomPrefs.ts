/** What the player last chose on the online screen, kept on the device. */
import { guestName, ONLINE_RECORD_KEY, setGuestName } from '@/account/guestName';
import { oneOf } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';

/** A racha can be chosen, but is not offered again after a reload. */
const REMEMBERED_MODES = ['free', 'finish', 'survival'] as const;
const ROOM_SIZES = [2, 3, 4, 8, 16] as const;

export interface RoomPrefs {
  mode: (typeof REMEMBERED_MODES)[number] | 'racha';
  size: (typeof ROOM_SIZES)[number];
  /** A guest's nickname. */
  name: string;
}

/** Read it when it is needed: the account screens set the guest's name in the same record. */
export function loadRoomPrefs(): RoomPrefs {
  const { mode, size } = readRecord(ONLINE_RECORD_KEY);
  return {
    mode: oneOf(mode, REMEMBERED_MODES, 'free'),
    size: oneOf(typeof size === 'string' ? Number(size) : size, ROOM_SIZES, 2),
    name: guestName(),
  };
}

export function saveRoomPrefs({ mode, size, name }: RoomPrefs): void {
  writeJson(ONLINE_RECORD_KEY, { mode, size });
  setGuestName(name);
}
