/*
 * Runs a headless game and checks which screens and supports stay visible as Escape is pressed.
 * `showing` lists the visible ids in document order, so the expected arrays depend on that order
 * as well as on their content. `pressEscape` reads the list straight after dispatching the key, so
 * whatever a press closes has to be hidden synchronously.
 */
import { expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { readRecord } from '@/base/storage';
import { veteranState } from '@/coach/onboardState';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { showSilentTip } from '@/sound/silentSwitchTip';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame({ params: { newsSeen: '0', fresh: '1' } });

const showing = () => [...document.querySelectorAll(':is(.screen, .support):not(.hidden)')].map(({ id }) => id);

function pressEscape(repeat = false): string[] {
  // `bubbles` carries the event from the body up to listeners on the window. `cancelable` lets a
  // menu that used the key mark it as `defaultPrevented`, which `onEscape` checks before it goes
  // on to the pause.
  const init = { key: 'Escape', code: 'Escape', repeat, bubbles: true, cancelable: true };
  document.body.dispatchEvent(new KeyboardEvent('keydown', init));
  return showing();
}

test('a new player is left alone; one who has driven gets the box, and the dot goes when the notes are read', async () => {
  const drive = headless();
  await drive.advance(4);
  expect([showing(), isUnhidden(elById('news-dot'))]).toEqual([['menu'], true]);

  Object.assign(drive.game.onb.data, veteranState());
  await import('@/lobby/news/ChegouUi');
  const { launch } = await drive.backEnd.guest.ok('GET /api/launch');
  applyLaunch({ ...launch, chegou: false });
  applyLaunch(launch);
  await drive.until(() => showing().includes('chegou'));
  expect(readRecord('corvena.chegou').v).toBe('1.0.0');
  pressEscape();
  await drive.advance(0.5);

  await drive.game.screens.news.warm();
  elById('btn-news').click();
  await drive.until(() => document.querySelector('.news-rel') !== null);
  expect(isUnhidden(elById('news-dot'))).toBe(false);
  expect(pressEscape()).toEqual(['menu']);
});

test('one Escape closes one thing, in the menu and in the pause', async () => {
  const drive = headless();
  const { game } = drive;
  Object.defineProperty(navigator, 'userAgent', { value: 'iPhone', configurable: true });

  elById('btn-start').click();
  showSilentTip(true);
  // The first press takes only the tip and leaves `modes`. The held key counts for nothing, since
  // `onKeyDown` drops repeats, and the third press goes back to `menu`.
  expect([pressEscape(), pressEscape(true), pressEscape()]).toEqual([['modes'], ['modes'], ['menu']]);

  await game.screens.settings.ui.open();
  showSilentTip(true);
  expect([pressEscape(), pressEscape()]).toEqual([['settings'], ['menu']]);

  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  pressEscape();
  await game.screens.settings.ui.open();
  showSilentTip(true);
  // Tip, settings and pause lie on each other, and go in that order.
  expect([pressEscape(), pressEscape(), pressEscape()]).toEqual([['settings'], ['hud', 'pause'], ['hud']]);
  expect(game.state).toBe('running');
});
