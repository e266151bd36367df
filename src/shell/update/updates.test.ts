// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { FakeStorage, installDevice } from '../../../tests/support/standIns/device';

type Methods = Record<string, () => unknown>;

/**
 * A plugin method that never settles, so only the caller's own cap can end the wait.
 */
const never = () => new Promise(() => undefined);
/**
 * `setTimeout` hands its third argument to `resolve`, so the answer arrives only once the fake
 * clock has passed `ms`.
 */
const after = (ms: number, answer: object) => () => new Promise((resolve) => setTimeout(resolve, ms, answer));
/**
 * While `bundle` is 'builtin', a manifest naming `b1` counts as already here. `native` 3 is what a
 * manifest's `nativeMin` is held against.
 */
const INFO = { channel: 'play', code: 10, versionCode: 10, native: 3, bundle: 'builtin', embedded: 'b1' };
const READY = { status: 'ready', id: 'b2' };
/**
 * The async form also lets promises settle between timers, which the awaited steps under test need
 * to set their next timer.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function serve(files: Record<string, object>): void {
  vi.stubGlobal('fetch', async (address: string) => {
    // Matched by a part of the address, because `fetchFresh` appends a changing `?t=`. A file not
    // served gets a 404, which reads as null.
    const name = Object.keys(files).find((each) => address.includes(each));
    return name ? Response.json(files[name]) : new Response(null, { status: 404 });
  });
}

/** The Play app, with a plugin that has `b2` ready unless told otherwise. */
function openApp(methods: Methods = {}, stored = {}) {
  const storage = installDevice({ navigator: { userAgent: 'CorvenaApp CorvenaPlay' }, stored });
  const apply = vi.fn(methods.apply ?? (() => ({ applied: true })));
  // `apply` comes after the spread, so the spy stays in place even when a test brings its own
  // method.
  const plugin: Methods = { info: () => INFO, ready: () => INFO, check: () => READY, ...methods, apply };
  vi.stubGlobal('corvenaShell', { hasPlugin: () => true, call: async (_: string, name: string) => plugin[name]() });
  return { apply, storage };
}

beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="app"></div>';
  serve({});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

describe('at the start', () => {
  async function passGate(manifest?: object) {
    // `m` holds the manifest as JSON text inside the JSON file, and `manifestVerdict` parses it a
    // second time.
    if (manifest) serve({ 'ota/play/manifest.json': { m: JSON.stringify(manifest) } });
    const { beginBootOtaCheck, otaBootGate } = await import('./otaAtBoot');
    const shown: (number | null)[] = [];
    const from = performance.now();
    beginBootOtaCheck();
    const held = otaBootGate((share) => shown.push(share)).then(() => performance.now() - from);
    // One minute outlasts the longest hold of 25 s together with the 8 s given to a switch.
    await pass(60_000);
    return { heldMs: await held, shown };
  }

  // The check never ends, so the verdict alone sets the hold: 25 s for newer, none for same, 2.5 s
  // for unknown. `nativeMin` 4 is above the app's 3, so that bundle could not run here and counts
  // as same.
  test.each([
    ['a newer bundle', { id: 'b2' }, 25_000],
    ['the bundle that came with the app', { id: 'b1' }, 0],
    ['a bundle for a newer app', { id: 'b2', nativeMin: 4 }, 0],
    ['a rollback', { id: 'b2', rollback: true }, 2500],
    ['no manifest', undefined, 2500],
  ])('a check that hangs holds the boot with %s', async (_name, manifest, heldMs) => {
    openApp({ check: never });
    expect((await passGate(manifest)).heldMs).toBe(heldMs);
  });

  // Two caps of 3 s follow each other: one on telling the shell of the boot, one on the verdict.
  // By then the 2.5 s hold for unknown is over, which makes 6000.
  test('a shell that answers nothing does not hold it either', async () => {
    openApp({ info: never, ready: never, check: never });
    expect((await passGate({ id: 'b2' })).heldMs).toBe(6000);
  });

  test('a download shows its progress, and its bundle is forced once only', async () => {
    const first = openApp({ check: after(7100, READY) });
    const { shown } = await passGate({ id: 'b2' });
    // The bar moves every 250 ms, so its last step before 7100 is at 7000, where 1 -
    // e^(-7000/7000) is about 0.632. Then come 1 for the forced apply and null to take the bar
    // away.
    expect([shown[0], ...shown.slice(-3)]).toEqual([0, expect.closeTo(0.632), 1, null]);
    expect(first.apply).toHaveBeenCalledOnce();

    // The second start is given what the first one stored, where `forceApplyOta` left `b2` as
    // already forced.
    const rolledBack = openApp({}, Object.fromEntries(first.storage.items));
    await passGate({ id: 'b2' });
    expect(rolledBack.apply).not.toHaveBeenCalled();
  });
});

test('a ready bundle waits out a race, and then 90 s without input', async () => {
  const { apply } = openApp();
  const ota = await import('./overTheAir');
  let idle = false;
  await ota.checkOta(true);
  ota.installOtaIdleApply(() => idle);
  // Ten minutes without input are not enough while the menu is not free, since each poll sets the
  // idle count back to 0.
  await pass(600_000);
  idle = true;
  // The touch starts the 90 s anew. 88 s fall short, and the next 4 s take in the poll at 90 s.
  // Applying clears `ready`, so the poll at 92 s does not apply again.
  dispatchEvent(new Event('pointerdown'));
  await pass(88_000);
  expect(apply).not.toHaveBeenCalled();
  await pass(4000);
  expect(apply).toHaveBeenCalledOnce();
});

// Compat 3 is above the game's 2 and makes the update mandatory even though build 10 is the
// newest. In the last row, `code` and `ios` are not read for a Play build, and 10 is not above 10.
test.each([
  [{ compat: 3, play: 10 }, [[true]]],
  [{ compat: 2, play: 11 }, [[false]]],
  [{ play: 10, code: 99, ios: 99 }, []],
])('the Play app of build 10 reads %j', async (newest, told) => {
  openApp();
  serve({ 'app.json': newest });
  const { checkStoreVersion, storeUpdateMandatory } = await import('./storeLinks');
  const onNewer = vi.fn();
  await checkStoreVersion(onNewer);
  expect([onNewer.mock.calls, storeUpdateMandatory()]).toEqual([told, told[0]?.[0] === true]);
});

test.each([
  ['Chrome', 'https://corvena.test/jogo/?sala=AB'],
  ['CorvenaApp', 'https://corvena.test/?sala=AB'],
  ['CorvenaApp CorvenaIOS', 'https://apps.test/id1'],
])('%s invites a friend to %s', async (userAgent, link) => {
  // The store links are worked out as the module loads, so settings and device must be in place
  // before the import.
  vi.stubEnv('VITE_APP_STORE_URL', 'https://apps.test/id1');
  installDevice({ navigator: { userAgent }, url: 'https://corvena.test/jogo/?v=1' });
  expect((await import('./storeLinks')).inviteLink('sala=AB')).toBe(link);
});

describe('an app that is too old', () => {
  const card = () => document.getElementById('force-upd');
  const button = () => document.getElementById('fu-go');

  test.each([
    ['refuses', () => ({ applied: false })],
    ['throws', () => Promise.reject(new Error('disk full'))],
    ['hangs', never],
  ])('gets the game back when the apply %s and no bundle is left', async (_name, apply) => {
    // The first check offers a bundle and later ones offer none, so the failed apply leads to a
    // second offer that removes the card.
    openApp({ apply, check: vi.fn().mockReturnValueOnce(READY).mockReturnValue({ status: 'none' }) });
    await (await import('./forcedUpdate')).showOtaUpdate();
    expect([button()?.textContent, document.getElementById('app')?.inert]).toEqual(['Atualizar agora', true]);
    button()?.click();
    // A hanging apply is given up after 8 s, so 9 s cover all three cases.
    await pass(9000);
    expect([card(), document.getElementById('app')?.inert]).toEqual([null, false]);
  });

  test('is stopped after the race, for good, and sent to the store or else to its page', async () => {
    vi.stubEnv('VITE_PLAY_URL', 'https://play.test/details?id=a.b');
    openApp();
    const assign = vi.fn();
    Object.assign(location, { assign });
    const [{ startUpdateGate }, { applyLaunch }] = await Promise.all([
      import('./appVersionGate'),
      import('../launch/launchConfig'),
      import('./forcedUpdate'),
    ]);
    let idle = false;
    startUpdateGate(() => idle);
    await pass(0);
    applyLaunch({ minApp: { play: 11 } });
    await pass(5000);
    expect(card()).toBeNull();
    idle = true;
    // `vi.waitFor` moves the fake clock itself by its interval at each try.
    await vi.waitFor(() => expect(card()).not.toBeNull(), { interval: 200, timeout: 5000 });

    const gameHears = vi.fn();
    addEventListener('keydown', gameHears);
    // The card listens on the window in the capture phase and stops the event there, so this
    // listener hears neither key, not even the one aimed at the button.
    for (const target of [document.body, button()]) target?.dispatchEvent(new Event('keydown', { bubbles: true }));
    expect(gameHears).not.toHaveBeenCalled();
    button()?.click();
    // The page is not hidden within those 1500 ms, so `openStore` takes the store's app for not
    // installed and goes on to the web page.
    await pass(1500);
    expect(assign.mock.calls.flat()).toEqual(['market://details?id=a.b', 'https://play.test/details?id=a.b']);
  });
});

test.each([
  ['working', ['https://corvena.test/?ref=Ana&v=next']],
  ['full', []],
] as const)('a browser with %s storage meets a new build during a race', async (state, reloads) => {
  installDevice({ url: 'https://corvena.test/?ref=Ana' });
  vi.stubGlobal('sessionStorage', Object.assign(new FakeStorage(), { state }));
  // Returns the address at the moment of the reload, which shows that `v` was set beforehand and
  // `ref` was kept.
  const reload = vi.fn(() => location.href);
  Object.assign(location, { reload });
  vi.stubGlobal('history', {
    replaceState: (_state: null, _title: '', address: URL) => (location.href = address.href),
  });
  serve({ 'version.json': { id: 'next' } });
  let idle = false;
  (await import('./webVersion')).watchWebVersion(() => idle);
  await pass(400_000);
  expect(reload).not.toHaveBeenCalled();
  idle = true;
  // The lobby is tested every 2 s, yet only one reload follows: the mark for 'next' stops the
  // others. With full storage no mark can be kept, so there is none at all.
  await pass(400_000);
  expect(reload.mock.results.map(({ value }) => value)).toEqual(reloads);
});
