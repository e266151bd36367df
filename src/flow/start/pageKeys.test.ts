// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { showSilentTip } from '@/sound/silentSwitchTip';
import { installPage } from '../../../tests/support/page';
import { installPageKeys } from './pageKeys';

vi.mock('../run/runStart', () => ({}));
vi.mock('../applySetting', () => ({}));
vi.mock('../run/pause', () => ({}));
vi.mock('@/shell/device', async (actual) => ({ ...(await actual<object>()), isIosDevice: () => true }));

test.each<[GameState, shown: string[], pressed: string[], used: boolean]>([
  ['menu', ['menu'], [], false],
  ['menu', ['menu', 'sound-options'], ['sound-options-close'], true],
  ['menu', ['modes'], ['modes-back'], true],
  ['menu', ['modes', 'gfx-pick'], ['gfx-skip'], true],
  ['gameover', ['gameover'], ['btn-menu'], true],
  ['crashing', ['hud'], [], true],
])('"back" in %s with %j on screen presses %j', (state, shown, pressed, used) => {
  installPage();
  const clicks: string[] = [];
  for (const button of document.querySelectorAll('button')) button.onclick = () => clicks.push(button.id);
  for (const id of shown) setShown(elById(id), true);
  installPageKeys({ state } as Game);
  expect([window.__corvenaBack?.(), clicks]).toEqual([used, pressed]);
});

test('"back" closes the tip that lies over the sound options, and leaves those open', () => {
  installPage();
  setShown(elById('sound-options'), true);
  const closeOptions = vi.fn();
  elById('sound-options-close').onclick = closeOptions;
  showSilentTip(true);
  installPageKeys({ state: 'menu' } as Game);
  window.__corvenaBack?.();
  expect(isUnhidden(elById('silent-tip'))).toBe(false);
  expect(closeOptions).not.toHaveBeenCalled();
});
