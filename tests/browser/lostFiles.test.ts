// The game on a line that breaks: what is lost once comes all the same, and what is lost for good locks nobody in.
import { expect, test } from 'vitest';
import { openPlayer, type Player } from '../../scripts/browser/player';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

async function openWithout(file: string, losses = Infinity): Promise<Player> {
  const player = await openPlayer(studio());
  let left = losses;
  await player.page.route(`**/assets/${file}-*.js`, (request) => (left-- > 0 ? request.abort() : request.continue()));
  return player;
}

test('a screen whose file is lost once opens at the same press', async () => {
  const { page, press } = await openWithout('SettingsScreen', 1);
  await press('#btn-settings');
  await page.waitForSelector('#settings');
});

test('for a screen that cannot be had the page reloads once, and then says so', async () => {
  const { page, press } = await openWithout('RankingBoards');
  await Promise.all([page.waitForEvent('load'), press('#btn-ranking')]);
  await page.waitForFunction(() => window.game?.state === 'menu');
  await press('#btn-ranking');
  await page.getByText('Essa tela não carregou').waitFor();
});

test('an online race whose results cannot be had ends in the menu', async () => {
  const { page, press } = await openWithout('RaceResults');
  await press('#btn-start', '#mode-classic');
  await page.waitForFunction(() => window.game.state === 'running');
  await page.evaluate(() => {
    Object.assign(window.game.online, { match: { id: 1, mode: 'finish', players: [] }, mpOut: true });
    window.game.commands.finishRace('crash');
  });
  expect(await page.evaluate(() => window.game.hud.current)).toBe('mpresults');
  await page.waitForFunction(() => window.game.hud.current === 'menu');
});
