// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { InviteCard } from '@/group/party/invites/InviteCard';
import graphicsPick from '@/lobby/home/graphics/graphicsPick.lazy.html?raw';
import { showSilentTip } from '@/sound/silentSwitchTip';
import { installPage } from '../../../tests/support/game/page';
import { installPageKeys } from './pageKeys';

// An empty factory keeps the real module and its imports from loading. The cases must therefore
// stay on paths that call nothing from these three modules: a state that counts as driving, for
// instance, would reach for `pause` and fail.
vi.mock('../run/runStart', () => ({}));
vi.mock('../applySetting', () => ({}));
vi.mock('../run/pause', () => ({}));
vi.mock('@/shell/device', async (actual) => ({ ...(await actual<object>()), isIosDevice: () => true }));

const gameIn = (state: GameState) => ({ state, run: { revive: { open: false } } }) as Game;

// `used` is what `goBack` answers, and it may be true with no button pressed. In `crashing` no
// branch applies and the final `return true` still claims the press. With `menu` alone
// `leaveTopScreen` finds no screen, because its selector leaves `#menu` out, and the answer is
// false.
test.each<[GameState, shown: string[], pressed: string[], used: boolean]>([
  ['menu', ['menu'], [], false],
  ['menu', ['modes'], ['modes-back'], true],
  ['menu', ['modes', 'gfx-pick'], ['gfx-skip'], true],
  ['menu', ['modes', 'tip-bubble'], ['tip-bubble-ok'], true],
  ['paused', ['pause', 'gfx-pick'], ['gfx-skip'], true],
  ['gameover', ['gameover'], ['btn-menu'], true],
  ['crashing', ['hud'], [], true],
])('"back" in %s with %j on screen presses %j', (state, shown, pressed, used) => {
  installPage();
  mountMarkup(graphicsPick);
  const clicks: string[] = [];
  for (const button of document.querySelectorAll('button')) button.onclick = () => clicks.push(button.id);
  for (const id of shown) setShown(elById(id), true);
  installPageKeys(gameIn(state));
  expect([window.__corvenaBack?.(), clicks]).toEqual([used, pressed]);
});

test('"back" closes the tip that lies over a screen, and leaves that open', () => {
  installPage();
  setShown(elById('modes'), true);
  const leaveScreen = vi.fn();
  elById('modes-back').onclick = leaveScreen;
  showSilentTip(true);
  installPageKeys(gameIn('menu'));
  window.__corvenaBack?.();
  expect(isUnhidden(elById('silent-tip'))).toBe(false);
  expect(leaveScreen).not.toHaveBeenCalled();
});

test.each(['support', 'whole-screen'])(
  '"back" does in a dialog (%s) what Escape does there, and nothing to the screen beneath it',
  (look) => {
    installPage();
    setShown(elById('modes'), true);
    const [leaveScreen, onEscape] = [vi.fn(), vi.fn()];
    elById('modes-back').onclick = leaveScreen;
    // The dialog has no button, so both `pressFirst` calls in `leaveTopDialog` fail and
    // `escapeDialog` runs the handler. The `whole-screen` look does not match the `.support`
    // selector, so that row depends on `topDialog` finding it.
    openDialog(mountMarkup(html`<div class="${look}"></div>`), { onEscape });
    installPageKeys(gameIn('menu'));
    expect([window.__corvenaBack?.(), onEscape.mock.calls.length, leaveScreen.mock.calls.length]).toEqual([true, 1, 0]);
  },
);

test('"back" declines the invitation that has the focus, and leaves the screen behind it to the next press', () => {
  installPage();
  setShown(elById('modes'), true);
  const answers: boolean[] = [];
  const answer = (accepted: boolean) => answers.push(accepted);
  new InviteCard(
    () => false,
    () => true,
  ).ask({ kind: 'inv', from: 'Bia', code: 'ABCD', isFriend: true, answer });
  const leaveScreen = vi.fn();
  elById('modes-back').onclick = leaveScreen;
  installPageKeys(gameIn('menu'));
  window.__corvenaBack?.();
  // The focus is outside the card, so `declineInvite` gives false and the press goes to
  // `modes-back`.
  expect([answers, leaveScreen.mock.calls.length]).toEqual([[], 1]);
  // The focus sits on the primary button, yet the answer is a refusal, because `declineInvite`
  // looks for the button whose value is `no`. The mocked handler leaves `modes` open, so a count
  // that stays at 1 shows that the screen was spared.
  document.querySelector<HTMLElement>('.pt-invite .primary')?.focus();
  window.__corvenaBack?.();
  expect([answers, leaveScreen.mock.calls.length]).toEqual([[false], 1]);
});

test('"back" leaves the watching of a race', () => {
  installPage();
  const finishRace = vi.fn();
  installPageKeys({ ...gameIn('spectating'), online: {}, commands: { finishRace } } as unknown as Game);
  // `stopWatching` is not mocked here, so its effect is seen through the `finishRace` command.
  expect([window.__corvenaBack?.(), finishRace.mock.calls]).toEqual([true, [['crash']]]);
});
