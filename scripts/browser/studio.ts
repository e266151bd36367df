// A browser, and the workbench and the game to open in it: what the pictures, the benchmark and the browser tests have
// in common.
import { type Browser, chromium, type Page } from 'playwright-core';
import { createServer } from 'vite';
import { listen } from '../../server/listen';
import { TestServer } from '../../server/testing/TestServer';
import type {} from '../../workbench/remote';
import { devRoutes } from '../build/devRoutes';
import { ROOT } from '../projectFiles';
import { takeDrawingSlot } from './drawingSlots';
import { findChromium } from './findChromium';
import { installIdleGpu } from './idleGpu';

const BROWSER_FLAGS = [
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
  '--ignore-gpu-blocklist',
  // Only WebGL needs the emulated GPU; the page and its 2D canvases are drawn faster without it.
  '--disable-gpu-compositing',
  '--disable-gpu-rasterization',
  '--disable-accelerated-2d-canvas',
  '--enable-precise-memory-info',
  '--js-flags=--expose-gc',
  // A microphone that beeps, for pages that may use one.
  '--use-fake-device-for-media-stream',
];

/** What most phones have, and finer pictures are made for. */
const PHONE_SCALE = 3;

/** Only there to end a run that hangs; software drawing on a busy machine is slow. */
const PATIENCE_MS = 200_000;

/**
 * The software compositor reads a canvas from the wrong end when an opaque sheet covers its lower part, and shows the
 * dark road in place of the car. It does not cut up what is turned, by however little.
 */
const UNCUT_CANVAS = '#game { transform: rotate(0.001deg) }';

export interface Studio {
  /** Its own, in memory and at today's date: give gold, move the clock, flip a switch. */
  backEnd: TestServer;
  browser: Browser;
  /** The origin of its pages. */
  url: string;
  close(): Promise<void>;
}

export interface Device {
  width: number;
  height: number;
  touch?: boolean;
  /** Without a GPU the game runs as ever, but its canvases stay empty. Such a page is cheap and waits for nobody. */
  gpu?: boolean;
  /** The browser's language. */
  locale?: string;
  userAgent?: string;
}

export interface WatchedPage {
  page: Page;
  /** Every console error and uncaught exception so far. */
  problems: string[];
}

export interface Workbench extends WatchedPage {
  url: string;
  gpu: boolean;
  /** The scene that may be shown again without loading the page anew. */
  reusableScene?: string;
}

const launchChromium = (): Promise<Browser> => chromium.launch({ executablePath: findChromium(), args: BROWSER_FLAGS });

/** Where a studio's pages come from. */
interface Site {
  url: string;
  close(): unknown;
}

async function serveSources({ app, sockets }: TestServer): Promise<Site> {
  const server = await createServer({
    plugins: [devRoutes(app, sockets)],
    root: ROOT,
    logLevel: 'error',
    // Files that are edited meanwhile neither reload a page nor change a module that it has loaded.
    server: { port: 0, host: '127.0.0.1', hmr: false, watch: null, forwardConsole: false },
  });
  await server.listen();
  return { url: new URL(server.resolvedUrls?.local[0] ?? '').origin, close: () => server.close() };
}

async function serveBundle({ app, sockets }: TestServer): Promise<Site> {
  const server = await listen(app, 0, undefined, sockets);
  if (!server.ok) throw new Error(server.error);
  return server;
}

/** `launchWebkit` shows the pages in the engine of iPhones and Macs. `siteFolder` has them as `bundleSite` left them. */
export async function openStudio(launch = launchChromium, siteFolder?: string): Promise<Studio> {
  const backEnd = new TestServer({ siteFolder, realTime: Date.now, newcomers: true });
  const [browser, site] = await Promise.all([launch(), siteFolder ? serveBundle(backEnd) : serveSources(backEnd)]);
  return {
    browser,
    backEnd,
    url: site.url,
    async close() {
      await Promise.all([browser.close(), site.close()]);
    },
  };
}

export async function withStudio<Result>(
  work: (studio: Studio) => Promise<Result>,
  launch?: typeof launchChromium,
  siteFolder?: string,
): Promise<Result> {
  const studio = await openStudio(launch, siteFolder);
  try {
    return await work(studio);
  } finally {
    await studio.close();
  }
}

/** A page of its own, with empty storage, that poses as the device. With a GPU it holds a slot until it is closed. */
export async function openPage(studio: Studio, device: Device): Promise<WatchedPage> {
  const watched = await poseAs(studio, device);
  if (device.gpu !== false) watched.page.once('close', await takeDrawingSlot());
  return watched;
}

async function poseAs(studio: Studio, device: Device): Promise<WatchedPage> {
  const { width, height, touch = false, gpu = true, locale = 'pt-BR' } = device;
  const page = await studio.browser.newPage({
    viewport: { width, height },
    hasTouch: touch,
    isMobile: touch,
    deviceScaleFactor: touch ? PHONE_SCALE : 1,
    locale,
    userAgent: device.userAgent,
  });
  page.setDefaultTimeout(PATIENCE_MS);
  // The script runner wraps named functions in this helper, also those that it sends into the page.
  await page.addInitScript('globalThis.__name = (fn) => fn');
  if (!gpu) await page.addInitScript(installIdleGpu);
  const problems: string[] = [];
  page.on('pageerror', (error) => problems.push(error.stack ?? error.message));
  page.on('console', (message) => {
    if (message.type() === 'error') problems.push(`${message.text()} (${message.location().url})`);
  });
  return { page, problems };
}

/** A picture of the page as it stands, written to `path` if there is one. */
export function photograph(page: Page, path?: string): Promise<Buffer> {
  return page.screenshot({ path, style: UNCUT_CANVAS, scale: 'css' });
}

/** A scene draws only while it is being shown, so this page holds a slot only then. */
export async function openWorkbench(studio: Studio, device: Device): Promise<Workbench> {
  return { ...(await poseAs(studio, device)), url: `${studio.url}/workbench/`, gpu: device.gpu !== false };
}

/** Shows a scene and answers what it reports. */
export async function showScene<Report = unknown>(
  bench: Workbench,
  scene: string,
  params: Record<string, string | number> = {},
): Promise<Report> {
  const query = new URLSearchParams(Object.entries(params).map(([key, value]) => [key, String(value)])).toString();
  if (bench.reusableScene !== scene) await bench.page.goto(`${bench.url}?remote&${query}`);
  const leaveSlot = bench.gpu ? await takeDrawingSlot() : undefined;
  const watchdog = setTimeout(() => void bench.page.close(), PATIENCE_MS);
  try {
    const shown = await bench.page.evaluate((args) => window.workbench.show(args.scene, args.query), { scene, query });
    bench.reusableScene = shown.reusable ? scene : undefined;
    return shown.report as Report;
  } catch (cause) {
    throw new Error([`The scene "${scene}" failed with ${query}`, cause, ...bench.problems].join('\n'));
  } finally {
    clearTimeout(watchdog);
    leaveSlot?.();
  }
}

/** The files that the scene offered beside its picture. */
export async function takeOfferedFiles(bench: Workbench): Promise<{ name: string; bytes: Buffer }[]> {
  const files = await bench.page.evaluate(() => window.workbench.takeFiles());
  return files.map(({ name, base64 }) => ({ name, bytes: Buffer.from(base64, 'base64') }));
}
