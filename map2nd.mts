/**
 * Photographs the 3D career map in three sizes and logs the figures it keeps about itself. The
 * game starts at low quality on a tiny viewport, and the career is moved to PHASE before the map
 * opens. The map's host is wrapped first, so that the map is not treated as running on a low
 * device.
 */
const realNow = performance.now.bind(performance);
// This process's clock runs at a sixth of real speed: 600 ms count as 100. The log reads Date.now,
// so its times are real.
performance.now = () => realNow() / 6;
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
await withStudio(async (studio) => {
  const t0 = Date.now();
  const log = (...a: unknown[]) => console.log(((Date.now() - t0) / 1000).toFixed(1), ...a);
  const ana = await openPlayer(studio, { account: 'Ana', gpu: true, settings: { quality: 'low' }, width: 320, height: 180 });
  const { page } = ana;
  page.setDefaultTimeout(300_000);
  log('menu');
  const name = await page.evaluate(() => window.game.account.user?.name ?? '');
  await studio.backEnd.admin('career', name, process.env.PHASE ?? 'c2-08');
  await page.evaluate(() => { document.getElementById('daily')?.remove(); document.querySelector<HTMLElement>('#btn-start')?.click(); });
  await page.waitForSelector('#carreira-card');
  await page.setViewportSize({ width: 1280, height: 720 });
  await page.evaluate(async () => {
    const { career } = window.game.screens;
    await career.fetch();
    const ui = career.inst as any;
    const host = ui.mapHost;
    // Only reads through ui.mapHost see isLow as false. Getters and methods run with the real host
    // as their this, so private fields keep working and the host still sees its own value. The
    // swap has to come before open, or the map could start with the real flag.
    ui.mapHost = new Proxy(host, { get: (t, k) => { if (k === 'isLow') return false; const v = Reflect.get(t, k, t); return typeof v === 'function' ? v.bind(t) : v; } });
    void career.ui.open();
  });
  await page.waitForSelector('.is-3d-on .cr-n3:not([hidden])');
  log('open');
  // Without a car the run logs it and takes the pictures all the same.
  await page.waitForFunction(() => (window.game.screens.career.inst as any).road?.map?.car, null, { timeout: 120_000 }).catch((e) => log('no car', String(e).slice(0, 200)));
  const info = () => page.evaluate(() => {
    const map = (window.game.screens.career.inst as any).road?.map;
    const r = (window as any).game.engine?.renderer ?? null;
    return { slowest: map?.slowest, focus: map?.focus, car: !!map?.car, carAt: map?.carAt };
  });
  for (const [w, h] of [[1280, 720], [844, 390], [390, 844]]) {
    await page.setViewportSize({ width: w, height: h });
    await page.waitForTimeout(2500);
    log(w, await info());
    await page.screenshot({ path: `shots/map2nd-${process.env.TAG ?? ''}${w}.png` });
  }
  log(ana.problems);
});
