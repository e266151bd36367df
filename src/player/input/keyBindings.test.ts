// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { actionDescription, KEY_ACTION_IDS, type KeyAction, type KeyPair } from './keys/keyActions';
import { defaultKeyMap, hasClash } from './keys/keyMap';

const STORE = 'corvena.keys';

/** The bindings as a newly opened page finds them. */
async function openPage(stored?: unknown) {
  // Forgetting the loaded modules makes the imports below run afresh, as a reload would. The
  // record has to be in storage before that.
  vi.resetModules();
  // Without `stored`, storage is left alone, so a second opening finds what the first one saved.
  if (stored) localStorage.setItem(STORE, JSON.stringify({ v: 1, b: stored }));
  return { ...(await import('./keyBindings')), ...(await import('./keyboardHint')), ...(await import('./keyNames')) };
}

beforeEach(() => localStorage.clear());

test('an action that loses a key gets the replaced one, and the change survives a reload until it is reset', async () => {
  const before = await openPage();
  // D belonged to `right`. Since `left` gives up its first key for it, that key, the left arrow,
  // goes to `right` in exchange.
  expect(before.rebindKey('left', 0, 'KeyD')).toEqual({ ok: true, moved: [{ action: 'right', now: 'ArrowLeft' }] });
  const keys = await openPage();
  expect([...keys.bindingsOf('left'), ...keys.bindingsOf('right')]).toEqual([
    'KeyD',
    'KeyA',
    'ArrowRight',
    'ArrowLeft',
  ]);
  keys.resetBindings();
  // A reset removes the record altogether instead of storing the defaults.
  expect([keys.bindingsAreDefault(), localStorage.getItem(STORE)]).toEqual([true, null]);
});

test('with Ctrl, Alt or the command key a press is the browser’s', async () => {
  const keys = await openPage();
  const pauses = (held: KeyboardEventInit) =>
    keys.isPressOf('pause', new KeyboardEvent('keydown', { code: 'KeyP', ...held }));
  // Shift alone does not make the press the browser's, unlike the other three.
  const held = [{}, { shiftKey: true }, { ctrlKey: true }, { metaKey: true }, { altKey: true }];
  expect(held.map(pauses)).toEqual([true, true, false, false, false]);
});

test('keys clash within a context only, and either shift key is Shift', async () => {
  const keys = await openPage();
  // Enter and the numpad's Enter count as one key here. `brake` takes it away from `chat`, while
  // `start` belongs to another context and keeps it.
  keys.rebindKey('brake', 0, 'Enter');
  expect((['brake', 'chat', 'start'] as const).map((action) => keys.isBound(action, 'NumpadEnter'))).toEqual([
    true,
    false,
    true,
  ]);
  expect(keys.actionForKey('ShiftLeft', ['brake', 'boost'])).toBe('boost');
  // Taking the right shift key costs `boost` its whole Shift binding, the left one included.
  keys.rebindKey('lights', 1, 'ShiftRight');
  expect(keys.bindingsOf('boost')).toEqual(['Space', null]);
  keys.suspendBindings(true);
  expect(keys.isBound('boost', 'Space')).toBe(false);
});

test('the car always stays drivable', async () => {
  const keys = await openPage();
  // The first clearing is allowed, and W moves up into the first slot. From then on it is the last
  // key for the throttle.
  keys.clearKey('throttle', 0);
  expect([
    keys.clearKey('throttle', 0),
    keys.rebindKey('lights', 1, 'KeyW'),
    keys.rebindKey('pause', 0, 'Escape'),
  ]).toEqual([
    { ok: false, why: 'Acelerar precisa de pelo menos uma tecla.' },
    { ok: false, why: 'W é a única tecla de Acelerar. Dê outra tecla para Acelerar antes.' },
    { ok: false, why: 'O Esc fica sempre para pausar e voltar.' },
  ]);
  // The three refusals have changed nothing.
  expect(keys.bindingsOf('throttle')).toEqual(['KeyW', null]);
});

// Stored records are repaired per action: a reserved Escape is dropped and the other key moves up,
// a pair with nothing usable falls back to the defaults, and a default key that another action has
// claimed is left out. When two actions store the same key, `brake` keeps it here and `look`
// returns to its defaults. An unknown name such as `constructor` is ignored.
test.each<{ stored: object; action: KeyAction; keys: KeyPair }>([
  { stored: { pause: ['Escape', 'KeyM'] }, action: 'pause', keys: ['KeyM', null] },
  { stored: { left: [null, 'Tab'] }, action: 'left', keys: ['ArrowLeft', 'KeyA'] },
  { stored: { brake: ['KeyC', null] }, action: 'look', keys: ['KeyQ', null] },
  { stored: { brake: ['KeyM', null], look: ['KeyM', null] }, action: 'look', keys: ['KeyC', 'KeyQ'] },
  { stored: { constructor: ['KeyA'], left: 7 }, action: 'left', keys: ['ArrowLeft', 'KeyA'] },
])('the stored record $stored gives $action $keys', async ({ stored, action, keys }) => {
  expect((await openPage(stored)).bindingsOf(action)).toEqual(keys);
});

test('no two actions begin with the same key, whatever is switched on', () => {
  // The check runs over all action ids, including optional actions that start switched off.
  expect(hasClash(defaultKeyMap(), KEY_ACTION_IDS)).toBe(false);
});

test('an optional action is silent until switched on, and then keeps only its free keys', async () => {
  const keys = await openPage();
  // E goes to the lights while the handbrake is still off, so switching the handbrake on must not
  // take it back.
  keys.rebindKey('lights', 1, 'KeyE');
  expect(keys.isBound('handbrake', 'Numpad0')).toBe(false);
  keys.setActionEnabled('handbrake', true);
  expect(keys.bindingsOf('handbrake')).toEqual(['Numpad0', null]);
  expect([actionDescription('handbrake'), actionDescription('brake')]).toEqual([
    expect.stringContaining('pneu Drift'),
    '',
  ]);
});

test('the hints follow the bindings and the letters on the keyboard', async () => {
  document.body.innerHTML = '<footer class="menu-foot"><p class="hint desktop-only"></p></footer>';
  const keys = await openPage();
  Object.assign(navigator, { keyboard: { getLayoutMap: async () => new Map([['Semicolon', 'ç']]) } });
  keys.installKeyboardHint();
  // Hints may hold no-break spaces, so any white space is made plain before comparing.
  expect(document.body.textContent.replace(/\s/g, ' ')).toBe(
    'Teclado: ← → ou A D para virar · ↑/W acelera · ↓/S freio · Espaço nitro · C olha para trás · L faróis · F tela cheia',
  );
  // The layout has to be loaded before the hint can show Ç for the semicolon key.
  await keys.loadKeyboardLayout();
  keys.rebindKey('lights', 0, 'Semicolon');
  keys.clearKey('boost', 0);
  // Unlike the throttle, `boost` may lose both keys. The line on the page then leaves the nitro
  // out, while `keyboardHint` shows a question mark for it.
  keys.clearKey('boost', 0);
  expect(document.body.textContent.replace(/\s/g, ' ')).toContain('freio · C olha para trás · Ç faróis');
  expect(keys.keyboardHint()).toContain('↓ freia · ? nitro');
});
