/*
 * Checks what the career card shows after a reload. It waits for the warmed picture to reach local
 * storage, visits the page again, logs the card's text and whether an image is there, then
 * photographs the map on a narrow screen.
 */
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
import { loadWalk } from './scripts/browser/walks';
await withStudio(async (studio) => {
  const player = await openPlayer(studio, { account: 'Ana', gpu: false, settings: { quality: 'medium' } } as never);
  const t = () => new Date().toISOString().slice(11, 19);
  const { page } = player;
  // The page's console does not reach this terminal by itself, so messages that mention carreira
  // are passed on.
  page.on('console', (m) => { if (m.text().includes('carreira')) console.log(m.text().slice(0, 500)); });
  console.log('up', t());
  await studio.backEnd.admin('career', 'Ana', 'c1-08');
  await (await loadWalk('career.card'))(player, studio);
  // Polls every two seconds for at most 90; only the first value, the stored picture's length,
  // ends the wait.
  for (let i = 0; i < 45; i++) { await page.waitForTimeout(2000); const n = await page.evaluate(() => { const c = window.game.screens.career.inst as any; return [localStorage.getItem('corvena.cr.shot')?.length, c?.isWarming, c?.isIdle, c?.mapHost?.isLow, !!c?.view, window.game.state, window.game.graphics.snapJobs.length, c?.isOpen]; }); if (n[0]) break; }
  // A reload: the card stands as it was, before the server is asked.
  await player.visit();
  await (await loadWalk('career.card'))(player, studio);
  console.log(await page.evaluate(() => [document.querySelector('.crh-cur')?.textContent, !!document.querySelector('.crh-img')]));
  await page.setViewportSize({ width: 390, height: 844 });
  await player.page.evaluate(() => void window.game.screens.career.ui.open());
  await page.waitForSelector('#cr-road .cr-node:not([hidden])');
  await page.waitForTimeout(500);
  await player.shot('shots/ks/map_marker.png');
  console.log(player.problems.join('\n').slice(0, 1000));
});
process.exit(0);
