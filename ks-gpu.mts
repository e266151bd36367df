/*
 * Photographs the career card and then the career map at medium quality with the GPU on. It first
 * gives the card time to store its warmed picture, and later the map time to get its car. Both
 * waits are bounded, and the run goes on when they run out.
 */
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
import { loadWalk } from './scripts/browser/walks';
await withStudio(async (studio) => {
  const player = await openPlayer(studio, { account: 'Ana', width: 640, height: 360, gpu: true, settings: { quality: 'medium' } } as never);
  const t = () => new Date().toISOString().slice(11, 19);
  console.log('up', t());
  const { page } = player;
  await studio.backEnd.admin('career', 'Ana', 'c1-08');
  await (await loadWalk('career.card'))(player, studio);
  // Thirty polls of four seconds make two minutes. The length is enough to tell that a picture is
  // stored.
  for (let i = 0; i < 30; i++) { await page.waitForTimeout(4000); const n = await page.evaluate(() => localStorage.getItem('corvena.cr.shot')?.length); if (n) { console.log('warm picture', n, t()); break; } }
  await page.setViewportSize({ width: 1280, height: 720 }); await page.waitForTimeout(4000);
  await page.evaluate(() => document.getElementById('carreira-card')?.scrollIntoView({ block: 'center' }));
  await player.shot('shots/ks/cardpic_medium.png');
  // void drops the promise, so evaluate does not wait for it and the polling below does.
  await page.evaluate(() => void window.game.screens.career.ui.open());
  for (let i = 0; i < 20; i++) { await page.waitForTimeout(3000); if (await page.evaluate(() => !!(window.game.screens.career.inst as any)?.road?.map?.car)) break; }
  await page.waitForTimeout(4000);
  await player.shot('shots/ks/map_medium.png');
  console.log(t(), player.problems.join('\n').slice(0, 1500));
});
process.exit(0);
