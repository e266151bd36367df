// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { elById, setShown } from '@/base/dom/elements';
import { installPage } from '../../../tests/support/page';
import type { Game } from '../Game';
import type { GameState } from '../gameStates';
import { installPageKeys } from './pageKeys';

// Empty modules replace these imports, so none of their code runs, and a case that needed one of
// their exports would fail.
vi.mock('@/lobby/home/menuEntries', () => ({}));
vi.mock('@/lobby/settings/applySetting', () => ({}));
vi.mock('../run/pause', () => ({}));

// With the menu and the sound options both shown, only the close button of the options may be
// pressed. While crashing, "back" counts as used although it presses nothing.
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
  // If the hook were not installed, the call would give undefined, which matches neither true nor
  // false.
  expect([window.__corvenaBack?.(), clicks]).toEqual([used, pressed]);
});
