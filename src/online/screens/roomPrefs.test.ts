import { expect, it } from 'vitest';
import { guestName } from '@/account/guestName';
import { installDevice } from '../../../tests/support/device';
import { loadRoomPrefs, saveRoomPrefs } from './roomPrefs';

it('falls back on what it does not know, and shares the name with the account screens', () => {
  installDevice({ stored: { 'tavexo.mp': { mode: 'racha', size: 5, name: 7 } } });
  expect(loadRoomPrefs()).toEqual({ mode: 'free', size: 2, name: '' });
  saveRoomPrefs({ mode: 'finish', size: 16, name: 'a'.repeat(20) });
  expect(loadRoomPrefs()).toEqual({ mode: 'finish', size: 16, name: guestName() });
  expect(guestName()).toHaveLength(16);
});
