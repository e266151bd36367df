// The engine of iPhones and Macs. What is the same in every engine is tested in Chromium; this is what WebKit measures,
// draws and decodes in ways of its own.
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { openPlayer, type Player } from '../../scripts/browser/player';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import { hasWebkit, launchWebkit } from '../../scripts/browser/webkit/webkitBrowser';
import type { checkBend } from '../../workbench/render/bendCheck';
import { useStudio } from '../support/game/studio';

const SIZES = [
  { width: 844, height: 390 },
  { width: 1280, height: 720 },
];
/** The engines round before and after the page's zoom, which is half as large again on a wide screen. */
const ROUNDING_PX = 1.5;
const SETTLES = { timeout: 60_000, interval: 300 };
const POLICE_ALERTS = '#pursuit, #rear-alert, #popup';
/** Leaves the middle of the screen, where the player looks for a gap. */
const ROAD = '-40% -35% -30% -35%';

/** In the page. An observer tells shares of a box, which are right in whatever units the engine measures. */
function sharesInside([selector, rootMargin]: string[]): Promise<number[]> {
  return new Promise((resolve) => {
    const observer = new IntersectionObserver(
      (entries) => resolve(entries.map(({ intersectionRatio }) => Math.round(100 * intersectionRatio))),
      { rootMargin },
    );
    for (const element of document.querySelectorAll(selector)) observer.observe(element);
  });
}

/**
 * Its buttons and icons, by their places. They are sorted, since cards that come by themselves do so in any order. As
 * text, since the test runner would rewrite the import for Node.
 */
const LOBBY_BOXES = `import('/src/base/dom/screenBox.ts').then(({ screenBox }) =>
  [...document.querySelectorAll('.lz button[id], .lz button[id] > .ico')].map((element) => {
    const { x, y, width, height } = screenBox(element);
    return { name: element.id || element.parentElement.id, box: [x, y, width, height] };
  }).sort((a, b) => a.name.localeCompare(b.name)))`;

/** What stands elsewhere in one lobby than in the other. */
async function differences(...players: Player[]): Promise<{ name: string; box: number[] }[]> {
  const [own, usual] = await Promise.all(
    players.map(({ page }) => page.evaluate<{ name: string; box: number[] }[]>(LOBBY_BOXES)),
  );
  return own.filter(({ name, box }, at) => {
    const other = usual[at];
    return name !== other?.name || box.some((px, side) => Math.abs(px - other.box[side]) > ROUNDING_PX);
  });
}

/** In the page. */
async function decodedSeconds(path: string): Promise<number> {
  const bytes = await (await fetch(path)).arrayBuffer();
  return (await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(bytes)).duration;
}

describe.runIf(hasWebkit())('in WebKit', () => {
  const chromium = useStudio();
  let browser: Browser;
  beforeAll(async () => {
    browser = await launchWebkit();
  });
  afterAll(() => browser.close());
  const webkit = () => ({ ...chromium(), browser });

  test.each([130, 70])('a HUD of %s per cent shows the police alerts whole, and off the road', async (scale) => {
    const bench = await openWorkbench(webkit(), { width: 844, height: 390, gpu: false });
    await showScene(bench, 'alerts', { moment: 'chase', scale });
    expect(await bench.page.evaluate(sharesInside, [POLICE_ALERTS, '1px'])).toEqual([100, 100, 100]);
    expect(await bench.page.evaluate(sharesInside, ['#pursuit, #popup', ROAD])).toEqual([0, 0]);
    expect(bench.problems).toEqual([]);
    await bench.page.close();
  });

  test('the lobby looks as in Chromium, a race starts, and its music can be decoded', async () => {
    const [ana, bia] = await Promise.all([
      openPlayer(webkit(), { account: 'Ana' }),
      openPlayer(chromium(), { account: 'Bia' }),
    ]);
    for (const size of SIZES) {
      await Promise.all([ana, bia].map(({ page }) => page.setViewportSize(size)));
      // A lobby lays itself out in the frames that follow.
      await vi.waitFor(async () => expect(await differences(ana, bia)).toEqual([]), SETTLES);
    }

    expect(await ana.page.evaluate(decodedSeconds, '/audio/musica/menu.m4a')).toBeGreaterThan(1);
    await ana.page.evaluate(() => window.game.commands.startMode('classic'));
    await ana.page.waitForFunction(() => window.game.run.distance > 30);
    expect(ana.problems).toEqual([]);
    await ana.page.close();
  });

  test('its shaders are patched as they should', async () => {
    const bench = await openWorkbench(webkit(), { width: 480, height: 270 });
    const { twinGapM, fog } = await showScene<ReturnType<typeof checkBend>>(bench, 'renderCheck', { check: 'bend' });
    expect(twinGapM).toBeLessThan(0.01);
    expect(fog.lit).toBeGreaterThan(100);
    expect(fog.different).toBe(0);
    expect(bench.problems).toEqual([]);
    await bench.page.close();
  });
});
