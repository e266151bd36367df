/*
 * Runs a stored record through load and save: unknown choices must come back as defaults, and a
 * save must keep the other fields of the record.
 */
import { expect, it } from 'vitest';
import { guestName, setGuestName } from '@/account/guestName';
import { installDevice } from '../../../tests/support/standIns/device';
import { loadRoomPrefs, saveRoomPrefs } from './roomPrefs';

it('falls back on what it does not know, and leaves the guest his name in the same record', () => {
  // 'racha' is not among the remembered modes and 5 is not a room size, so both fields fall back.
  installDevice({ stored: { 'tavexo.mp': { mode: 'racha', size: 5 } } });
  expect(loadRoomPrefs()).toEqual({ mode: 'free', size: 2 });
  setGuestName('Duda');
  saveRoomPrefs({ mode: 'finish', size: 16 });
  expect([loadRoomPrefs(), guestName()]).toEqual([{ mode: 'finish', size: 16 }, 'Duda']);
});
