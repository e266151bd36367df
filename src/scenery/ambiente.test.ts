// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';

const KEY = 'corvena.ambiente';

/** The module as a new page would find it. */
async function freshPage(stored?: string) {
  // Storage is written before the import's first use, because the module reads its record once, on
  // the first level query, and keeps the result from then on.
  if (stored) localStorage.setItem(KEY, stored);
  // Tier, overrides and listeners are module variables, so without this reset they would leak from
  // one test into the next.
  vi.resetModules();
  return import('./ambiente');
}

beforeEach(() => localStorage.clear());

// Letters stand in the order arvores, predios, beira, relevo. In the first row "none" is no level
// and "x" no category, so both are ignored and only relevo gives its "l".
test.each([
  ['{"o":{"arvores":"none","x":"off","relevo":"less"}}', 'fffl'],
  ['{"o":"off"}', 'ffff'],
  ['not json', 'ffff'],
])('the stored record %s loads as %s', async (stored, signature) => {
  expect((await freshPage(stored)).ambienteSignature()).toBe(signature);
});

test('only what differs from the default is stored, and it outlives a change of tier', async () => {
  const ambiente = await freshPage();
  ambiente.setAmbienteLevel('beira', 'off');
  expect(localStorage.getItem(KEY)).toBe('{"o":{"beira":"off"}}');
  expect(ambiente.ambienteCustom()).toBe(true);

  // At the low tier beira defaults to "off", just what the override says, so nothing counts as
  // custom. The override is still held, and shows again as the "o" in "ffof".
  ambiente.setAmbienteTier('low');
  expect([ambiente.ambienteSignature(), ambiente.ambienteCustom()]).toEqual(['lloo', false]);
  ambiente.setAmbienteTier('high');
  expect(ambiente.ambienteSignature()).toBe('ffof');

  ambiente.setAmbienteLevel('beira', 'full');
  expect(localStorage.getItem(KEY)).toBeNull();
  ambiente.setAmbienteLevel('predios', 'less');
  ambiente.resetAmbiente();
  expect([ambiente.ambienteSignature(), localStorage.getItem(KEY)]).toEqual(['ffff', null]);
});

test('listeners hear of real changes only, even after one of them throws', async () => {
  const ambiente = await freshPage();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const heard = vi.fn();
  ambiente.subscribeAmbiente(() => {
    throw new Error('broken listener');
  });
  const unsubscribe = ambiente.subscribeAmbiente(heard);
  // From medium to high every default stays "full", so the signature does not move and nobody is
  // told.
  ambiente.setAmbienteTier('high');
  expect(heard).not.toHaveBeenCalled();
  ambiente.setAmbienteTier('low');
  unsubscribe();
  // This is a real change, lloo to ffff, so a listener that was still subscribed would be called a
  // second time.
  ambiente.setAmbienteTier('medium');
  expect(heard).toHaveBeenCalledOnce();
});

test('a scope is closed even when its piece fails', async () => {
  const { withAmbiente } = await freshPage();
  const builder = { ambPush: vi.fn(), ambPop: vi.fn() };
  expect(() => withAmbiente(builder, 'arvores', () => JSON.parse('{'))).toThrow();
  expect(builder.ambPop).toHaveBeenCalledOnce();
});
