// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installPage } from '../../tests/support/game/page';
import { installDevice } from '../../tests/support/standIns/device';

/** The boot's steps as they ran, and the one that is to throw. */
const { trace, step } = vi.hoisted(() => {
  const trace = { ran: [] as string[], failing: '' };
  // The throw comes before the push, so a step that fails leaves no entry in `ran`. An empty
  // `failing` matches no step.
  const step = (name: string) => () => {
    if (name === trace.failing) throw new Error(`${name} failed`);
    trace.ran.push(name);
  };
  return { trace, step };
});

vi.mock('@/flow/start/createGame', () => ({
  createGame() {
    step('game')();
    return { onb: { fresh: true }, screens: { news: {} } };
  },
}));
vi.mock('@/flow/start/warmup', () => ({ warmup: step('warmup'), start: step('start') }));
vi.mock('@/flow/frame/frameLoop', () => ({ stopFrames: step('stopFrames') }));
vi.mock('@/flow/run/pause', () => ({ onGpuLost: step('gpuLost') }));
vi.mock('@/flow/start/perfFigures', () => ({ perfFigures: () => ({}) }));
vi.mock('@/flow/start/bootApi', () => ({ bootApi: () => ({}) }));
vi.mock('@/shell/update/webVersion', () => ({ watchWebVersion: () => undefined }));
vi.mock('./title/AppBoot', () => ({
  AppBoot: class {
    abort = step('abort');
    close = step('close');
    /**
     * The scene starts before the title can throw, so a failing title leaves a game that already
     * runs.
     */
    async run(_api: unknown, startScene: () => void) {
      startScene();
      step('title')();
      return { guest: true };
    }
  },
}));
vi.mock('@/sound/soundCore', () => ({ haltSound: step('haltSound') }));
vi.mock('@/render/bend/installWorldBend', () => ({ installWorldBend: step('bend') }));
vi.mock('@/shell/a11y/textZoom', () => ({ watchTextZoom: step('textZoom') }));
vi.mock('@/render/textures/roadTextures', () => ({
  // This never settles, so the boot gets past the asphalt only through its cap of 2.5 s.
  loadRoadTextures: () => new Promise(() => undefined),
  saveRoadTexturesLater: step('late'),
}));

async function boot(failing: string, userAgent = 'Desktop'): Promise<void> {
  Object.assign(trace, { ran: [], failing });
  installDevice({ navigator: { userAgent } });
  const [{ bootBar }, { bootGame }] = await Promise.all([import('./bootBar'), import('./bootGame')]);
  bootBar();
  const booted = bootGame(document.body, document.createElement('canvas'));
  // A sheet that never loads takes 20 s and the asphalt then 2.5 s, so 30 s outlasts both waits in
  // a row.
  await vi.advanceTimersByTimeAsync(30_000);
  await booted;
}

const fatalText = () => document.getElementById('fatal')?.textContent;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  installPage();
  // `bootDone` does nothing when a result is already here, so one left by an earlier test would
  // hide the next.
  window.__corvenaBootDone = undefined;
  // The mocked opening leaves `app-boot` on the page, and the next boot would load the opening
  // again.
  document.documentElement.className = '';
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('reaches the menu although a sheet and the asphalt never arrive', async () => {
  // Without an address the link fires neither `load` nor `error`, so `applySheet` runs into its
  // cap and then switches "print" to "all".
  const sheet = Object.assign(document.createElement('link'), { media: 'print' });
  sheet.dataset.bootCss = '';
  document.body.append(sheet);
  await boot('');
  expect(trace.ran).toEqual(['bend', 'textZoom', 'game', 'warmup', 'start', 'late']);
  expect([sheet.media, document.getElementById('boot'), window.__corvenaBootDone]).toEqual([
    'all',
    null,
    { firstRun: true, app: false, guest: false },
  ]);
});

test.each([
  ['', ['start', 'title', 'close'], true],
  ['title', ['start', 'abort'], false],
])('with the opening and %j failing, the game starts once', async (failing, steps, app) => {
  document.documentElement.className = 'app-boot';
  await boot(failing);
  // The cut drops the steps before the start and the closing "late". With a failing title,
  // `passTitle` aborts the opening and `openMenu` calls `startOnce` again, yet "start" stands
  // there once.
  expect(trace.ran.slice(trace.ran.indexOf('start'), -1)).toEqual(steps);
  expect(window.__corvenaBootDone).toMatchObject({ app, guest: app });
});

test.each([
  ['warmup', true],
  ['game', false],
])('when %s fails, the shell hears that the bundle starts: %s', async (failing, hears) => {
  const asked: string[] = [];
  vi.stubGlobal('corvenaShell', { hasPlugin: () => true, call: (_: string, method: string) => asked.push(method) });
  await boot(failing, 'CorvenaApp');
  // `markOtaBooted` is called as soon as the game is made, so a later failure of the warmup does
  // not take it back. When the game itself fails, the timer that would call it anyway is cleared.
  expect(asked.includes('ready')).toBe(hears);
});

test.each(['textZoom', 'late'])('a failure of the optional %s is logged and skipped', async (failing) => {
  await boot(failing);
  expect(trace.ran).toContain('start');
  expect(fatalText()).toBeUndefined();
  // Both steps are nameless functions, which the log calls "an installer", so only the prefix and
  // the error are compared.
  expect(console.warn).toHaveBeenCalledWith(expect.stringContaining('[boot]'), new Error(`${failing} failed`));
});

// The bend fails before there is a game to halt, and before any step is recorded, hence the empty
// list.
test.each([
  ['bend', []],
  ['warmup', ['stopFrames', 'haltSound']],
  ['start', ['stopFrames', 'haltSound']],
])('a failure of %s ends in the message, with loop and sound stopped', async (failing, lastSteps) => {
  await boot(failing);
  expect(fatalText()).toContain('Não foi possível iniciar o jogo');
  expect(trace.ran.slice(-2)).toEqual(lastSteps);
  expect([document.getElementById('boot'), window.__corvenaBootDone]).toEqual([null, undefined]);
});

test.each([
  ['Mozilla/5.0 Chrome', 'Verifique se o navegador suporta WebGL'],
  ['Mozilla/5.0 Instagram 300', '"Abrir no navegador"'],
])('without WebGL, %s is told why', async (userAgent, advice) => {
  await boot('game', userAgent);
  expect(fatalText()).toContain(advice);
});
