/*
 * Runs each walk named on the command line for one player and photographs where it ends at three
 * viewports. The same page serves the next walk, so whatever is open is closed and the game sent
 * back to its menu in between. A failed walk is logged and still photographed.
 */
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
import { loadWalk } from './scripts/browser/walks';
/**
 * The first two entries are Node and the script. With "gpu career.card" the GPU is on and one walk
 * runs; any other first word leaves it off.
 */
const [,, gpu, ...names] = process.argv;
const sizes = [[1280,720],[844,390],[390,844]];
await withStudio(async (studio) => {
  const player = await openPlayer(studio, { account: 'Ana', locale: process.env.L ?? 'pt-BR', gpu: gpu === 'gpu', ...(gpu==='gpu' && {settings: { quality: 'medium' }}) } as never);
  console.log('up', new Date().toISOString());
  for (const name of names) {
    try {
      await (await loadWalk(name))(player, studio);
    } catch (e) { console.log(name, String(e).slice(0, 400)); }
    for (const [width, height] of sizes) {
      await player.page.setViewportSize({ width, height });
      await player.page.waitForTimeout(gpu === 'gpu' ? 5000 : 400);
      await player.shot(`shots/ks/${name}_${width}x${height}.png`);
    }
    await player.page.setViewportSize({ width: 1280, height: 720 });
    await player.page.evaluate(() => { const g = window.game; for (const s of ['#cr-result-close','#cr-sheet-close','#cr-sheet-back','#cr-close']) (document.querySelector('.support:not(.hidden) '+s) as HTMLElement|null)?.click(); if (g.state !== 'menu') g.commands.toMenu(); });
    await player.page.waitForTimeout(800);
    await player.page.evaluate(() => { (document.querySelector('.support:not(.hidden) #cr-close') as HTMLElement|null)?.click(); const g = window.game; document.getElementById('modes-back')?.click(); });
    // splice(0) empties the list as it reads it, so a walk reports only problems noted since the
    // last report.
    console.log(name, new Date().toISOString(), player.problems.splice(0).join('\n').slice(0, 600));
  }
});
process.exit(0);
