// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { login } from '@/account/api/signIn';
import { refresh } from '@/account/client/session';
import { seededRandom } from '@/base/seededGenerators';
import { setLastLookUser } from '@/cars/sync/lookSync';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { AvatarStore, avatarLevelMap, currentAvatar, followAvatar, loadStoredAvatar, saveAvatar } from './AvatarStore';
import { avatarToDollLook } from './avatarLook';
import { lockedAvatarItems, stripLockedAvatar } from './avatarPieces';
import { AVATAR_DEFAULTS, type AvatarRecord, randomAvatar, sanitizeAvatar } from './avatarRecord';

let server: TestServer;
const network = vi.fn<typeof fetch>();

beforeEach(() => {
  localStorage.clear();
  server = new TestServer();
  // The reset also drops recorded calls and a rejection that was queued but not used, so that no
  // test sees the network of the one before.
  vi.stubGlobal('fetch', network.mockReset().mockImplementation(server.fetch));
});

const doll = (choices: Partial<AvatarRecord> = {}): AvatarRecord => ({ ...AVATAR_DEFAULTS, ...choices });

/** A device on which that player is signed in. */
async function deviceOf(name: string): Promise<AvatarStore> {
  const store = new AvatarStore(new AccountClient());
  // Set before the sign-in, so that the user record it brings already goes through `followAvatar`,
  // as in the game.
  store.account.onChange = () => followAvatar(store);
  expect(await login(store.account, name, TEST_PASSWORD)).toBeNull();
  return store;
}

/** What the server holds once everything on its way has arrived. */
const onServer = (player: { user(): { avatar?: AvatarRecord } }) =>
  vi.waitFor(() => {
    // Throws until the doll is there, and `waitFor` tries again after each throw.
    const { avatar } = player.user();
    expect(avatar).toBeDefined();
    return avatar;
  });

test('a doll from outside is made sound', () => {
  for (const none of [null, undefined, 'm', 7]) expect(sanitizeAvatar(none)).toBeNull();
  // A wrong field does not spoil the doll: a value out of range, a fraction or a string falls back
  // to its default, and unknown names are dropped.
  expect(sanitizeAvatar({ b: 'F', sk: 8, hc: 1.5, xt: 0, tt: 0, mk: 6, xl: '1', name: 'x' })).toEqual(AVATAR_DEFAULTS);
  const whole = doll({ b: 'f', sk: 7, mk: 5, tt: 5, xt: 9 });
  expect(sanitizeAvatar({ ...whole, constructor: 1 })).toEqual(whole);
});

test('a random doll is a valid one, without special pieces; no woman has a beard', () => {
  // The fixed seed gives the same 300 dolls on every run, so the count below cannot fail by
  // chance.
  const random = seededRandom(5);
  const dolls = Array.from({ length: 300 }, () => randomAvatar(random));
  // A valid doll passes through `sanitizeAvatar` unchanged, so equality proves all of them valid.
  expect(dolls.map(sanitizeAvatar)).toEqual(dolls);
  expect(dolls.filter(({ b, fa }) => b === 'f' && fa > 0)).toEqual([]);
  expect(dolls.filter(({ tt }) => tt).length).toBeGreaterThan(40);
  expect(dolls.some((one) => 'xt' in one || 'mk' in one)).toBe(false);
});

test.each<[string, Partial<AvatarRecord>, object]>([
  ['a beanie over an afro', { hat: 2, ha: 3 }, { hair: 'gorro' }],
  ['a special cap over a beanie', { hat: 2, xh: 1 }, { hair: 'bone', hatColor: 0x8b3dff }],
  ['a suit with its trim', { xt: 3, to: 1 }, { clothing: 'terno', clothColor: 0x101014, accentColor: 0x8b3dff }],
  ['a raised hood', { xt: 5 }, { clothing: 'moletom', top: 'capuz' }],
  ['shorts and crocs', { xl: 1, xs: 2, pa: 4 }, { legs: 'cargo', pants: 0x4a4a3c, feet: 'crocs', shoes: 0x151518 }],
  ['a plain mask', { mk: 1 }, { mask: { kind: 'balaclava', color: 0x111214, trim: 0x111214 } }],
])('the look of %s', (_, choices, look) => {
  // Compares only the members that a row names; the rest of the look is free.
  expect(avatarToDollLook(doll(choices))).toMatchObject(look);
});

test('the saved doll is there on another device, without what the player has not won', async () => {
  const ana = await server.signUp('Ana');
  server.give('Ana', { items: ['av:mask_top2'] });
  const phone = await deviceOf('Ana');
  // Ana owns only the piece behind mk 3. The server takes the save but leaves out xt 3, which she
  // has not won, and the phone then shows the server's doll instead of the one it sent.
  expect(await saveAvatar(phone, doll({ sk: 6, xt: 3, xl: 1, mk: 3 }))).toBeNull();
  expect(ana.user().avatar).toEqual(doll({ sk: 6, xl: 1, mk: 3 }));
  expect(currentAvatar(phone)).toEqual(ana.user().avatar);

  // Without the storage the doll can only come from the server, as on a second device.
  localStorage.clear();
  expect(currentAvatar(await deviceOf('Ana'))).toEqual(doll({ sk: 6, xl: 1, mk: 3 }));
});

test('a doll that could not be sent stays the account’s, and is sent again', async () => {
  const ana = await server.signUp('Ana');
  await server.signUp('Bia');
  await ana.ok('POST /api/avatar', { avatar: doll({ sk: 1 }) });
  const phone = await deviceOf('Ana');
  // Only the next request fails; the ones after it reach the server again.
  network.mockRejectedValueOnce(new TypeError('offline'));
  expect(await saveAvatar(phone, doll({ sk: 5 }))).toMatch(/Sem conexão/);

  // The answer brings the old doll with sk 1, but the unsent one goes before it. It is not sent
  // again yet, because less than 30 s have passed since the last attempt; that is why the server
  // still has sk 1 below.
  await refresh(phone.account);
  expect(currentAvatar(phone)).toEqual(doll({ sk: 5 }));
  expect(ana.user().avatar).toEqual(doll({ sk: 1 }));

  // Whoever borrows the phone does not send it for them, and what another device has chosen meanwhile stays.
  await deviceOf('Bia');
  await ana.ok('POST /api/avatar', { avatar: doll({ sk: 2, to: 4 }) });
  // A new store has no last attempt, so it sends the doll again at once. The unsent doll is shown
  // first. It was made from sk 1, so only sk counts as the player's change: sk 5 replaces the 2
  // chosen elsewhere, and to 4 stays.
  const reloaded = await deviceOf('Ana');
  expect(currentAvatar(reloaded)).toEqual(doll({ sk: 5 }));
  await vi.waitFor(() => expect(currentAvatar(reloaded)).toEqual(doll({ sk: 5, to: 4 })));
  expect(ana.user().avatar).toEqual(doll({ sk: 5, to: 4 }));
});

test('a doll that is made before the account has answered is the account’s too', async () => {
  const ana = await server.signUp('Ana');
  await ana.ok('POST /api/avatar', { avatar: doll({ sk: 1 }) });
  await deviceOf('Ana');
  // The new client has a session but no user yet. The last player's name decides whose doll this
  // is, so the save is kept as unsent under "ana" and goes out with the first user record.
  setLastLookUser('ana');
  const reloaded = new AvatarStore(new AccountClient());
  reloaded.account.onChange = () => followAvatar(reloaded);
  await saveAvatar(reloaded, doll({ sk: 4 }));
  await refresh(reloaded.account);
  await vi.waitFor(() =>
    expect([currentAvatar(reloaded), ana.user().avatar]).toEqual([doll({ sk: 4 }), doll({ sk: 4 })]),
  );
});

test('a guest’s doll goes to an account without one, once', async () => {
  const guest = new AvatarStore(new AccountClient());
  expect(currentAvatar(guest)).toBeNull();
  // Null although nothing was sent: a guest has no account to reach, and keeping the doll on the
  // device is all there is to do.
  expect(await saveAvatar(guest, doll({ hat: 1, mk: 5 }))).toBeNull();
  expect(loadStoredAvatar()).toEqual(doll({ hat: 1, mk: 5 }));
  expect(lockedAvatarItems(doll({ mk: 5 }), [])).toEqual(['Máscara Challenger']);
  expect(stripLockedAvatar(doll({ mk: 5 }), ['av:mask_challenger'])).toEqual(doll({ mk: 5 }));

  const ana = await server.signUp('Ana');
  const store = await deviceOf('Ana');
  // The offer goes out without being awaited, hence the wait. The mask of mk 5 is not won on this
  // account and is left out; hat 1 stays.
  expect(await onServer(ana)).toEqual(doll({ hat: 1 }));
  // A second user record must not bring a second offer. The guest's save made no request either,
  // so exactly one call remains.
  await refresh(store.account);
  const sent = network.mock.calls.filter(([url]) => String(url).includes('/api/avatar'));
  expect(sent).toHaveLength(1);
});

test('the server tells which level gives a piece', async () => {
  const { id } = await server.signUp('Ana');
  server.backEnd.store.insert('level_firsts', { level: 60, accountId: id, at: 0 });
  const levels = await avatarLevelMap(await deviceOf('Ana'));
  // The keys have the form in which an account's items are listed, "av:" and the id, so that the
  // editor can look up a locked piece by its `own`.
  expect(levels.get('av:lv_bone_neon')).toBe(20);
});
