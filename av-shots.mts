/*
 * Photographs the avatar screen at 1280x720, then at 844x390 and 390x844 with a few options picked
 * at each, and last scrolled to its end. One page serves the whole run, so the order of sizes and
 * picks decides what each picture shows.
 */
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
await withStudio(async (studio) => {
  studio.backEnd.setSwitch('passageiros', true);
  const t0 = Date.now();
  const ana = await openPlayer(studio, { account: 'Ana', gpu: true, width: 1280, height: 720, settings: { quality: 'low' } });
  console.log('open', Date.now() - t0);
  await ana.page.evaluate(() => { const g = window.game; g.screens.avatar.ui.open(); });
  await ana.page.waitForSelector('#av-body .chip', { timeout: 60000 });
  await ana.page.waitForTimeout(1500);
  await ana.shot('shots/av-1280.png');
  console.log('first', Date.now() - t0);
  // With no element for the pair the click throws inside the page, which ends the run here.
  const click = (f, p) => ana.page.evaluate(([f, p]) => document.querySelector(`[data-field="${f}"][data-place="${p}"]`).click(), [f, p]);
  await ana.page.evaluate(() => { const c = document.querySelector('#av-canvas'); c.dispatchEvent(new PointerEvent('pointerdown', { clientX: 0, pointerId: 1 })); }).catch(() => {});
  for (const [w, h, picks] of [[844, 390, [['ha', 3], ['to', 5], ['gl', 1]]], [390, 844, [['xt', 7], ['xl', 1], ['xs', 2], ['mk', 5]]]] as const) {
    await ana.page.setViewportSize({ width: w, height: h });
    for (const [f, p] of picks) await click(f, p);
    await ana.page.waitForTimeout(800);
    await ana.shot(`shots/av-${w}.png`);
  }
  // The browser clamps this to the furthest scroll position.
  await ana.page.evaluate(() => { document.querySelector('#av-body').scrollTop = 1e6; });
  await ana.page.waitForTimeout(300);
  await ana.shot('shots/av-390-end.png');
  console.log('done', Date.now() - t0, ana.problems);
});
