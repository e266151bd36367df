// The second engine, for pictures and tests. Its pages can be opened in a studio, like Chromium's.
import type { Browser, BrowserContextOptions } from 'playwright-core';
import { findCommand, installFromDebian } from '../findChromium';
import { WebkitPage } from './WebkitPage';
import { openWebkitWindow } from './webkitDriver';

/** By package: the command that shows that it is there. */
const NEEDED = { 'webkit2gtk-driver': 'WebKitWebDriver', xvfb: 'Xvfb' };

export function hasWebkit(): boolean {
  return Object.values(NEEDED).every((command) => findCommand(command));
}

/** Only Debian and its kin have it. Whoever has another system goes without, and is told so. */
export function installWebkit(): void {
  if (hasWebkit() || installFromDebian(...Object.keys(NEEDED))) return;
  console.warn(`No WebKit here, so its tests are skipped. On Debian: apt install ${Object.keys(NEEDED).join(' ')}`);
}

/** What a script can ask about the device. Style sheets still see a desktop. */
function poseAs({ hasTouch, locale, userAgent }: BrowserContextOptions): string {
  const claims = {
    language: locale,
    languages: [locale],
    maxTouchPoints: hasTouch ? 5 : 0,
    ...(userAgent && { userAgent }),
  };
  return `for (const [name, value] of Object.entries(${JSON.stringify(claims)}))
    Object.defineProperty(navigator, name, { get: () => value });`;
}

/** A browser of Playwright's, as far as a studio asks for one. Every page has a window and storage of its own. */
export async function launchWebkit(): Promise<Browser> {
  const pages = new Set<WebkitPage>();
  const browser = {
    async newPage({ viewport, ...device }: BrowserContextOptions): Promise<WebkitPage> {
      const page = new WebkitPage(await openWebkitWindow());
      if (viewport) await page.setViewportSize(viewport);
      pages.add(page);
      page.once('close', () => pages.delete(page));
      await page.addInitScript(poseAs(device));
      return page;
    },
    contexts: () => [...pages],
    async close(): Promise<void> {
      await Promise.all([...pages].map((page) => page.close()));
    },
  };
  return browser as unknown as Browser;
}
