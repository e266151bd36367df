// What a new player's first minutes ask of a cheap phone's memory and of its data plan: the first race, which the coach
// drives for an idle player, and then the screens around the lobby. Nothing is drawn in 3D.
import type { Page } from 'playwright-core';
import { serveBuiltGame, untilMenuStands } from '../../../browser/builtGame';
import { holdNoCopies, pageMemory } from '../../../browser/pageMemory';
import { openPage, withStudio } from '../../../browser/studio';
import type { Measure } from '../../figure';

const PHONE = {
  ...{ width: 844, height: 390, touch: true, gpu: false },
  userAgent:
    'Mozilla/5.0 (Linux; Android 12; SM-A035M) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0.0.0 Mobile Safari/537.36',
} as const;
/** What a phone of 3 GB says of itself, away from home. The game then keeps less, and fetches less ahead. */
const CHEAP_AND_ON_MOBILE_DATA = `Object.defineProperties(navigator, {
  deviceMemory: { value: 2 },
  connection: { value: Object.assign(new EventTarget(), { type: 'cellular', effectiveType: '4g' }) },
})`;
const BUDGETS = { raceMb: 180, screensMb: 220, downloadKb: 1800 } as const;
const WAY_INTO_RACE = ['#gfx-opts [data-q="low"]', '#gfx-go', '#st-go'] as const;
const RACED_MS = 60_000;
const FIRST_MINUTES_MS = 210_000;
const SCREENS =
  '#btn-account #btn-community #btn-friends #btn-mail #btn-settings #btn-shop #btn-pass #btn-garage #btn-market #btn-containers #btn-ranking'.split(
    ' ',
  );
const STAY_MS = { onScreen: 2500, afterEscape: 400, afterAll: 10_000 } as const;

/** A dialog of the lobby's own may lie over a door, so the press is the script's. */
async function visitScreens(page: Page): Promise<void> {
  for (const door of SCREENS) {
    await page.locator(door).dispatchEvent('click');
    await page.waitForTimeout(STAY_MS.onScreen);
    for (let times = 0; times < 2; times++) {
      await page.keyboard.press('Escape');
      await page.waitForTimeout(STAY_MS.afterEscape);
    }
  }
  // A closed screen lets go of its stage a little later.
  await page.waitForTimeout(STAY_MS.afterAll);
}

export default (async () => {
  const site = await serveBuiltGame();
  const figures = await withStudio(async (studio) => {
    const visit = await openPage(studio, PHONE);
    const { page } = visit;
    await page.addInitScript(CHEAP_AND_ON_MOBILE_DATA);
    await holdNoCopies(page);
    const startedAt = performance.now();
    await page.goto(site.url);
    await untilMenuStands(visit);
    for (const button of WAY_INTO_RACE) await page.tap(button);
    await page.waitForTimeout(RACED_MS);
    const race = await pageMemory(studio, page);
    await page.waitForTimeout(FIRST_MINUTES_MS - (performance.now() - startedAt));
    const download = site.sentBytes() / 1024;
    await visitScreens(page);
    const screens = await pageMemory(studio, page);
    return [
      { name: 'memory in the first race, undrawn', value: race, unit: 'MB', budget: BUDGETS.raceMb },
      { name: `memory after ${SCREENS.length} screens`, value: screens, unit: 'MB', budget: BUDGETS.screensMb },
      { name: 'downloaded in the first 3.5 minutes', value: download, unit: 'KB', budget: BUDGETS.downloadKb },
    ];
  });
  site.close();
  return figures;
}) satisfies Measure;
