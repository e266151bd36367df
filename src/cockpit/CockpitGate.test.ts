// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { login } from '@/account/api/signIn';
import { refresh } from '@/account/client/session';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { TEST_PASSWORD, TestServer } from '../../server/testing/TestServer';
import { CockpitGate } from './CockpitGate';
import { cockpitChosen } from './cockpitUse';
import type { CockpitDirector } from './director/CockpitDirector';

function gateOf(account = new AccountClient()) {
  const setEnabled = vi.fn((on: boolean) => director.onEnabledChange(on));
  const director = { on: false, setEnabled, onEnabledChange: () => {} } as unknown as CockpitDirector;
  const make = vi.fn(async () => Object.assign(director, { on: cockpitChosen() }));
  const host = { account, make, toast: vi.fn() };
  return { gate: new CockpitGate(host), director, host };
}

// Both the stored choices and the launch switches outlive a gate, so they are set afresh before
// each test.
beforeEach(() => {
  localStorage.clear();
  takeLaunchSwitches({ cockpit: true, enfeites: true });
});

test('the view loads when it is first switched on, and again after a download that failed', async () => {
  const { gate, director, host } = gateOf();
  host.make.mockRejectedValueOnce(new Error('offline'));
  gate.toggle();
  await vi.waitFor(() => expect(String(host.toast.mock.lastCall)).toContain('não carregou'));
  // The failed download does not undo the choice: this gate keeps it, and a second one reads it
  // from storage.
  expect([gate.on, gateOf().gate.on]).toEqual([true, true]);

  gate.toggle();
  expect(String(host.toast.mock.lastCall)).toContain('desligada');
  gate.toggle();
  await vi.waitFor(() => expect(director.setEnabled).toHaveBeenLastCalledWith(true));
  await gate.load();
  // One call failed and one succeeded. The load just above reuses the promise that the gate holds.
  expect(host.make).toHaveBeenCalledTimes(2);
});

// A device without a stored choice shows no button. One that has chosen shows it, even if it chose
// off, unless the button itself was put away.
test.each([
  [{}, false],
  [{ 'corvena.cockpit': '0' }, true],
  [{ 'corvena.cockpit': '1', 'corvena.cockpitBtn': '0' }, false],
])('a device that remembers %j has a button in the race: %j', (stored, shown) => {
  // Stored before the gate is made, because the gate reads both choices while it is constructed.
  for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  expect(gateOf().gate.btnOn).toBe(shown);
});

test("each car carries its player's horn, also before anything of the cabin is there", async () => {
  const server = new TestServer();
  vi.stubGlobal('fetch', server.fetch);
  const account = new AccountClient();
  const { gate } = gateOf(account);
  const ana = await server.signUp('Ana');
  server.give('Ana', { items: ['int:horn:duck'] });
  await ana.ok('POST /api/interior', { model: 'aero', interior: { horn: 'duck' } });
  await login(account, 'Ana', TEST_PASSWORD);
  gate.onUser();
  await vi.waitFor(() => expect(gate.hornFor('aero')).toBe('duck'));
  expect(gate.hornFor('kaze')).toBe('std');
  // Saved straight to the server, as from another device, so the gate learns of it only by asking
  // again.
  await ana.ok('POST /api/interior', { model: 'kaze', interior: { horn: 'duck' } });
  gate.renew();
  // Asked before the reply is in: the old horns stay until the new ones replace them.
  expect(gate.hornFor('aero')).toBe('duck');
  await vi.waitFor(() => expect(gate.hornFor('kaze')).toBe('duck'));

  await refresh(account);
  takeLaunchSwitches({ cockpit: true });
  // With its switch gone, the horn falls back to the standard one, though the player still owns
  // the other.
  expect(gate.hornFor('aero')).toBe('std');
});
