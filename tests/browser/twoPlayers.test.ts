// The game's own page on the real clock, as every journey through its screens meets it.
import { expect, test } from 'vitest';
import { openPlayer } from '../../scripts/browser/player';
import walks from '../../workbench/walks/solo/drive';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test("one player's record outlasts a reload, and is not another's", async () => {
  const [ana, bia] = await Promise.all([
    openPlayer(studio()),
    openPlayer(studio(), { width: 390, height: 844, touch: true }),
  ]);
  // Only `ana` goes through this walk, so only her page may show a best above zero afterwards.
  await walks.summary(ana);
  await Promise.all([ana.visit(), bia.visit()]);
  const bests = await Promise.all([ana, bia].map(({ page }) => page.evaluate(() => window.game.bests.best)));
  expect(bests.map((metres) => metres > 0)).toEqual([true, false]);
  expect([...ana.problems, ...bia.problems]).toEqual([]);
});

test('a phone is sent the finer pictures of the shop and of the garage', async () => {
  const { page, press, problems } = await openPlayer(studio(), { width: 390, height: 844, touch: true });
  const untilFine = (place: string) =>
    page.waitForFunction((selector) => {
      // Looked up again at each try, since the pane may be redrawn. `currentSrc` tells which file
      // of the `srcset` the browser chose, and `naturalWidth` stays 0 until that picture has
      // loaded. While there is no picture the answer is undefined, and the wait goes on.
      const picture = document.querySelector<HTMLImageElement>(`${selector} img[srcset]`);
      return picture?.currentSrc.includes('@2x') && picture.naturalWidth > 0;
    }, place);
  await press('#btn-shop');
  await page.waitForSelector('#shop-list [data-pane]');
  await press('[data-cat="diamantes"]');
  await untilFine('#shop-list');
  await press('#shop-back', '#btn-garage', '[data-tab="parts"]');
  await untilFine('#garage');
  expect(problems).toEqual([]);
});
