// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { Game } from '@/core/Game';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { announceGoldenPlayers } from './goldenPlayers';

test('guests with a golden ticket are announced once, two at a time, and only while there are such tickets', () => {
  const toasts = document.createElement('div');
  const game = { account: { user: { name: 'Ana' } }, hud: { notices: { toasts } } } as unknown as Game;
  const guest = (name: string) => ({ name, gt: true, bot: false });
  const room = ['ANA', 'Lia', 'Duda', 'Caio'].map(guest);
  applyLaunch({ bilheteDourado: false });
  // With the switch off the function returns before `meetGolden`, so nobody is noted as seen;
  // otherwise the counts further down would be lower.
  expect(announceGoldenPlayers(game, room)).toBe(0);

  applyLaunch({ bilheteDourado: true });
  const others = [
    { ...guest('Robô'), bot: true },
    { ...guest('Beto'), gt: false },
  ];
  // The bot and the guest without a ticket give 0. The first full room skips "ANA" as the player's
  // own name, whatever its case, and stops after Lia and Duda; the second passes over them and
  // tells of Caio.
  expect([others, room, room, room].map((players) => announceGoldenPlayers(game, players))).toEqual([0, 2, 1, 0]);
  expect(toasts.textContent).toContain('✦ Lia (Bilhete Dourado) está nesta sala');
  expect(sessionStorage.getItem('corvena.gtSeen')).toBe('["r:lia","r:duda","r:caio"]');
});
