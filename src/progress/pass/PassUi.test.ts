import { expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { DAY_MS } from '@/base/durations';
import type { LaunchSwitch } from '@/base/launchTable';
import { setServerClock } from '@/base/serverClock';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import type { Passe2Screen } from './passe2/passe2Host';
import { openPasse2 } from './passe2Door';

vi.mock('./passe2Door', () => ({ openPasse2: vi.fn() }));
const switches = vi.hoisted(() => ({ passe2: false }));
vi.mock('@/shell/launch/launchSwitches', async (original) => {
  const real = await original<typeof import('@/shell/launch/launchSwitches')>();
  return { ...real, switchOn: (name: LaunchSwitch) => (name === 'passe2' ? switches.passe2 : real.switchOn(name)) };
});

const headless = useHeadlessGame({ account: 'Ana' });

const bodyText = () => elById('pass-body').textContent ?? '';
const press = (selector: string) => document.querySelector<HTMLElement>(`#pass ${selector}`)?.click();

async function openPass(): Promise<void> {
  const drive = headless();
  for (const button of document.querySelectorAll<HTMLElement>('#daily:not(.hidden) #daily-later')) button.click();
  elById('btn-pass').click();
  await drive.until(() => drive.game.hud.current === 'pass');
}

test('levels are collected, and those that were bought keep their gold', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  await backEnd.admin('clock', '2026-10-10');
  await backEnd.admin('pass-xp', 'Ana', '900');
  backEnd.give('Ana', { gems: 600 });
  await openPass();
  await drive.until(() => bodyText().includes('Missões de hoje'));
  press('[data-tab="pass"]');
  expect(bodyText()).toContain('Coletar tudo 2');

  const goldBefore = game.account.user?.gold ?? 0;
  press('[data-tier="2"][data-track="free"]');
  await drive.until(() => bodyText().includes('Coletar tudo 1'));
  expect((game.account.user?.gold ?? 0) - goldBefore).toBe(160);

  const buy = (item: string) =>
    backEnd
      .withToken(game.account.token ?? '')
      .ok('POST /api/shop/buy', { item, currency: 'gems', nonce: `buy-${item}-000000` });
  await buy('pass:skip5');
  await game.screens.pass.ui.open();
  press('[data-tab="pass"]');
  const stateAt = (level: number) =>
    document.querySelector(`#pass [data-tier="${level}"] .free`)?.lastElementChild?.textContent;
  expect([stateAt(2), stateAt(4), stateAt(6)]).toEqual(['Seu', 'Resgatar', 'Jogando']);
});

test('whoever left the game open overnight comes back to the new day', async () => {
  const drive = headless();
  const { account } = drive.game;
  const yesterday = account.progressState?.day;
  drive.backEnd.advance(DAY_MS);
  setServerClock(drive.backEnd.backEnd.clock.now());
  document.dispatchEvent(new Event('visibilitychange'));
  await drive.until(() => account.progressState?.day !== yesterday, 5);
});

test('a second pass that could not be downloaded is tried again at a press', async () => {
  const drive = headless();
  const second: Passe2Screen = { open: vi.fn(), close: vi.fn(), refresh: vi.fn(), isOpen: false, covers: true };
  switches.passe2 = true;
  vi.mocked(openPasse2).mockResolvedValueOnce(null).mockResolvedValueOnce(second);
  elById('pass-back').click();
  await openPass();
  await drive.until(() => bodyText().startsWith('Sem conexão com o servidor.'));

  elById('pass-body').querySelector('button')?.click();
  await drive.until(() => vi.mocked(second.open).mock.calls.length === 1);
  expect([bodyText(), drive.game.screens.pass.inst?.coversScene]).toEqual(['', true]);
  elById('pass-back').click();
  expect(second.close).toHaveBeenCalled();
});
