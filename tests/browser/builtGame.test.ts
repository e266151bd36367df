// The game as it is built and served, on the real clock: it starts wherever it can, and says why where it cannot.
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serveBuiltGame, untilMenuStands } from '../../scripts/browser/builtGame';
import { openPage, type WatchedPage } from '../../scripts/browser/studio';
import { filesUnder } from '../../scripts/projectFiles';
import { useStudio } from '../support/game/studio';

const studio = useStudio();
const SMALL = { width: 480, height: 270 };

/**
 * Set before the first test runs, so it may be read only inside tests and hooks.
 */
let site: Awaited<ReturnType<typeof serveBuiltGame>>;
beforeAll(async () => {
  site = await serveBuiltGame();
});
afterAll(() => site.close());

/**
 * Goes from an empty page to a car that has moved, and closes the page. The visit's list of
 * problems is read afterwards.
 */
async function driveOff(visit: WatchedPage): Promise<void> {
  const { page } = visit;
  await page.goto(site.url);
  await untilMenuStands(visit);
  // On a slow machine the lobby may have faded by now.
  await page.mouse.move(1, 1);
  // A first visit is led to its first car. Where nothing can be kept, no visit is a first one.
  const firstRun = await page.evaluate('window.__corvenaBootDone.firstRun');
  for (const button of firstRun ? ['#gfx-go', '#st-go'] : ['#btn-start', '#mode-classic']) await page.click(button);
  // Any digit but 0 will do: a distance of 0 keeps waiting, 10 ends it.
  await page.waitForFunction(() => /[1-9]/.test(document.getElementById('hud-distance')?.textContent ?? ''));
  await page.close();
}

test('it boots and drives without a console error', async () => {
  const visit = await openPage(studio(), SMALL);
  await driveOff(visit);
  expect(visit.problems).toEqual([]);
});

// Both are cut off before the page is opened, because init scripts and routes must be in place
// when its first script runs.
test('it drives with the back end away and storage blocked', async () => {
  const visit = await openPage(studio(), { ...SMALL, gpu: false });
  await visit.page.route('**/api/**', (request) => request.abort());
  await visit.page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('blocked', 'SecurityError');
    };
    for (const store of ['localStorage', 'sessionStorage', 'indexedDB']) {
      // The getter throws as soon as the store is touched, before any method of it is called, so
      // even a check for its presence has to be guarded.
      Object.defineProperty(window, store, { get: refuse });
    }
  });
  await driveOff(visit);
  // The aborted requests are themselves reported as problems. Those that name the API are
  // expected, and anything else fails the test.
  expect(visit.problems.filter((problem) => !problem.includes('/api/'))).toEqual([]);
});

test('without WebGL it says so', async () => {
  const { page } = await openPage(studio(), { ...SMALL, gpu: false });
  await page.addInitScript(() => {
    const { getContext } = HTMLCanvasElement.prototype;
    Object.assign(HTMLCanvasElement.prototype, {
      getContext(this: HTMLCanvasElement, kind: string, options: unknown) {
        // Matches every context name that contains webgl, such as webgl2. Other kinds, such as 2d,
        // still get their real context.
        return kind.includes('webgl') ? null : getContext.call(this, kind, options);
      },
    });
  });
  await page.goto(site.url);
  await page.getByText('Verifique se o navegador suporta WebGL').waitFor();
});

test('a browser that is too old is told what helps, and starts no half of a game', async () => {
  const { page } = await openPage(studio(), { ...SMALL, gpu: false });
  await page.addInitScript(() => {
    // Every feature test made from a script now fails, as it might in a very old browser.
    CSS.supports = () => false;
  });
  // Returns once the navigation is committed, without waiting for the page to load.
  await page.goto(site.url, { waitUntil: 'commit' });
  await page.getByText('Este navegador é antigo demais').waitFor();
  // A missing mark proves something only after loading has ended; before that, the script might
  // merely be late.
  await page.waitForFunction(() => document.readyState === 'complete');
  expect(await page.evaluate(() => performance.getEntriesByName('corvena:js'))).toEqual([]);
});

test('the workbench is no part of it', () => {
  // Only scripts and pages are searched. The pattern is tied to the end of the name, so source
  // maps ending in .js.map are passed over.
  const pages = filesUnder('dist').filter((file) => /\.(js|html)$/.test(file));
  expect(pages.filter((file) => /workbench|\/__perf/.test(readFileSync(file, 'utf8')))).toEqual([]);
});
