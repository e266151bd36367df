// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { lookFrom } from '@/cars/owned/pageLooks';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { LOOK_DEFAULTS } from './carLook';
import { loadLook, onLookSaved, rememberedPaint, rememberedParts, rememberLook, saveLook } from './lookStore';

/**
 * Passing through `lookFrom` fills in the remaining fields, so a saved and reloaded look can be
 * compared as a whole.
 */
const RYU = lookFrom({ model: 'ryu', paint: 'blue', wheels: 'gold', stance: 'stock', wing: 'swan', hood: 'vents' });

beforeEach(() => {
  // The stub has to go first, or `clear` would meet the undefined storage that the blocked test
  // leaves behind. The save listener and the launch switches are not reset here.
  vi.unstubAllGlobals();
  localStorage.clear();
});

test('the first run starts with the default car, later ones with the saved one, repaired', () => {
  expect(loadLook()).toEqual(LOOK_DEFAULTS);
  saveLook({ ...RYU, rim: 'square' });
  expect(loadLook()).toEqual(RYU);
  // JSON that breaks off cannot be parsed. The first-run mark is still there, so the default comes
  // from the repair and not from the first-run branch.
  localStorage.setItem('tavexo.garage', '{"model":');
  expect(loadLook()).toEqual(LOOK_DEFAULTS);
});

test('with storage blocked there is still a car, and a save is still announced', () => {
  vi.stubGlobal('localStorage', undefined);
  const listener = vi.fn();
  onLookSaved(listener);
  saveLook(RYU);
  rememberLook(RYU);
  // Once, because `rememberLook` does not announce anything.
  expect(listener).toHaveBeenCalledExactlyOnceWith(RYU);
  expect([loadLook(), rememberedPaint('ryu')]).toEqual([LOOK_DEFAULTS, null]);
});

test('every model remembers its own paint, and the parts that its player may still use', () => {
  // An array stands where a record by model is expected; remembering must still work.
  localStorage.setItem('corvena.paintBy', '["junk"]');
  rememberLook(RYU);
  rememberLook(lookFrom({ model: 'aero_ouro', repaint: 'aero_ouro' }));
  expect(rememberedPaint('ryu')).toEqual({ paint: 'blue', wheels: 'gold', stance: 'stock', repaint: '' });
  expect(rememberedPaint('aero_ouro')?.repaint).toBe('aero_ouro');
  expect(rememberedParts('ryu', false, ['wing:swan'])).toMatchObject({ wing: 'swan', hood: 'vents' });
  expect(rememberedParts('ryu', false, [])).toMatchObject({ wing: 'stock', hood: 'vents' });
  // `constructor` would be found on any plain object, but it must not pass for an entry.
  expect(['kaze', 'constructor'].map(rememberedPaint)).toEqual([null, null]);
});

test('a look keeps its car and its sound kit until the server has said that there are none', () => {
  // Sets the first-run mark. Without it the first call in `kept` would write the default look over
  // the one stored below.
  loadLook();
  const kept = () => [loadLook().model, loadLook().sx];
  localStorage.setItem('tavexo.garage', JSON.stringify({ ...RYU, model: 'carriola', sx: 'a0a20' }));
  // Holds only while no earlier test in the file has called `takeLaunchSwitches`, so the order of
  // the tests matters.
  expect(kept()).toEqual(['carriola', 'a0a20']);
  takeLaunchSwitches({});
  expect(kept()).toEqual([LOOK_DEFAULTS.model, undefined]);
});

test('a car that has been switched off remembers nothing', () => {
  takeLaunchSwitches({ carriola: true });
  rememberLook(lookFrom({ model: 'carriola' }));
  expect(rememberedPaint('carriola')).not.toBeNull();
  takeLaunchSwitches({});
  // The entry is still stored, but the repair swaps the model for the default one, and the
  // mismatch gives null.
  expect(rememberedPaint('carriola')).toBeNull();
});
