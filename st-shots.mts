/*
 * Runs the walks of the moderation workbench one after another on a single player's page, and
 * takes a picture at three window sizes where each walk ends. Names given on the command line
 * choose the walks; with none given, all of them run.
 */
import { openPlayer } from './scripts/browser/player';
import { withStudio } from './scripts/browser/studio';
import walks from './workbench/walks/moderation';

await withStudio(async (studio) => {
  const player = await openPlayer(studio, { account: 'Ana' });
  console.log('started', new Date().toISOString());
  const wanted = process.argv.slice(2);
  for (const [name, walk] of Object.entries(walks)) {
    if (wanted.length && !wanted.includes(name)) continue;
    try {
      await player.page.setViewportSize({ width: 1280, height: 720 });
      await (walk as any)(player, studio);
      for (const [width, height] of [[1280, 720], [844, 390], [390, 844]]) {
        await player.page.setViewportSize({ width, height });
        await player.page.waitForTimeout(250);
        await player.shot(`shots/st-${width}-${name}.png`);
      }
    } catch (error) { console.log(name, String(error).slice(0, 400)); }
    // The next walk uses the same page, so what this one left open is closed first, even after a
    // failure.
    await player.page.evaluate(() => { for (const s of ['equipe', 'suporte']) (window.game.screens as any)[s].inst?.close(); document.querySelector<HTMLElement>('.st-review .st-close')?.click(); });
  }
  console.log(player.problems.slice(0, 5), new Date().toISOString());
});
