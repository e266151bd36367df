import { expect, test } from 'vitest';
import { openPlayer } from '../../scripts/browser/player';
import { TEST_PASSWORD } from '../../server/testing/TestServer';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

test('a new player passes the title as a guest, is known next time, and signs in with the borrowed form', async () => {
  await studio().backEnd.signUp('Ana');
  const newDevice = { path: '/?app=1', opening: true, fresh: true, starter: true };
  const { page, press, visit, problems } = await openPlayer(studio(), newDevice);
  await press('#ab-guest');
  await page.fill('#ab-nick', 'm0d');
  await page.keyboard.press('Enter');
  expect(await page.textContent('#ab-error')).toContain('reservado');
  await page.fill('#ab-nick', ' Zé  Modesto ');
  await page.keyboard.press('Enter');
  const pressEnterOnThePage = async () => {
    await page.evaluate(() => (document.activeElement as HTMLElement).blur());
    await page.waitForTimeout(500);
    await page.keyboard.press('Enter');
  };
  await press('#ab-bug');
  await page.waitForSelector('#fb-pop:not(.hidden)');
  await pressEnterOnThePage();
  expect(await page.locator('.ab-title:not(.ab-started)').count()).toBe(1);
  await press('#fb-close');
  // The title's keys are its own: none of them starts a race behind it.
  await pressEnterOnThePage();
  await page.waitForFunction(() => window.game?.state && !document.querySelector('.ab-title'));
  expect(await page.evaluate(() => [window.game.state, window.__corvenaBootDone])).toEqual([
    'menu',
    { firstRun: true, app: true, guest: true },
  ]);
  // The first car comes by itself, although the title was still fading when the boot ended.
  await page.waitForSelector('#st-go');

  await visit('/?app=1');
  expect(await page.textContent('#ab-guest-name')).toBe('Jogando como Zé Modesto');
  await press('#ab-sign-in', '#ab-enter');
  await page.fill('#ab-slot #acc-name', 'Ana');
  await page.fill('#acc-pass', TEST_PASSWORD);
  await press('#acc-submit');
  await page.getByText('Bem-vindo, Ana').waitFor();
  expect(await page.locator('#acc-guest > #acc-form + #acc-recover').count()).toBe(1);
  expect(problems).toEqual([]);
});
