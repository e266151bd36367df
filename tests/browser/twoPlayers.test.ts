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
  await walks.summary(ana);
  await Promise.all([ana.visit(), bia.visit()]);
  const bests = await Promise.all([ana, bia].map(({ page }) => page.evaluate(() => window.game.bests.best)));
  expect(bests.map((metres) => metres > 0)).toEqual([true, false]);
  expect([...ana.problems, ...bia.problems]).toEqual([]);
});
