/*
 * Follows the back button through one visit: out of the mode choice, in and out of the pause, and
 * at last off the page. Each step waits for the screen it expects, since going back takes effect
 * only after the input has been sent.
 */
import { expect, test } from 'vitest';
import { openPlayer } from '../../scripts/browser/player';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test("the browser's back button closes what is open, pauses a race, and leaves the game from the lobby alone", async () => {
  const { page, press, problems } = await openPlayer(studio());
  const input = await page.context().newCDPSession(page);
  // A mouse's own "back" goes the way of the browser's button, which passes over entries that no press has brought.
  const back = () => input.send('Input.dispatchMouseEvent', { type: 'mouseReleased', x: 1, y: 1, button: 'back' });
  const backTo = async (screen: string) => {
    await back();
    await page.waitForFunction((screen) => window.game.hud.current === screen, screen);
  };
  await press('#btn-start');
  await backTo('menu');
  await press('#btn-start', '#mode-classic');
  await page.waitForFunction(() => window.game.state === 'running');
  // Neighbouring screens differ, so no wait can be met by the screen before it.
  for (const screen of ['pause', 'race', 'pause']) await backTo(screen);
  await page.evaluate(() => window.game.commands.toMenu());
  expect(problems).toEqual([]);
  await back();
  await page.waitForURL('about:blank');
});
