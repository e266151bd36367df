/*
 * Checks which screens hear of a change to the signed-in account, and that nobody is told without
 * need. One headless game serves all the tests: five screens are loaded and their follow methods
 * wrapped once, so that each call leaves the screen's name in a shared set. The tests then buy,
 * sign out, register and refresh, and look at that set or at the page. The last one hands the
 * followers a recording user instead, to compare what they read with what they declare. Order
 * matters, since later tests use the player whom an earlier one registered.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { login, register } from '@/account/api/signIn';
import { clear, refresh } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { HOUR_MS } from '@/base/durations';
import { isOneOf } from '@/base/fields';
import { openSpin } from '@/economy/spin/spinEntry';
import { openGarage } from '@/garage/garageEntry';
import { onlineStats } from '@/online/publicStatus';
import { renderShop } from '@/shop/list/shopPanes';
import { openShop } from '@/shop/shopEntrance';
import { TestMember } from '../../server/testing/TestMember';
import { TEST_PASSWORD } from '../../server/testing/TestServer';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { press } from '../../tests/support/game/pageWords';
import { EVERY_ANSWER, FOLLOWERS } from './accountChange';

// With spy, the real panes are still painted and the calls are merely recorded.
vi.mock('@/shop/list/shopPanes', { spy: true });

const headless = useHeadlessGame({ account: 'Ana' });
const FOLLOWED_BY = ['career', 'mail', 'market', 'shop', 'spin'] as const;

/** The screens that have been told of the account since the last look. */
const told = new Set<string>();

beforeAll(async () => {
  const { clock, game } = headless();
  for (const name of FOLLOWED_BY) {
    // The instance must exist before its method can be wrapped. The wrapper is set on the instance
    // itself and hides the class's method, hence the bind.
    await clock.runUntil(game.screens[name].warm());
    const screen = game.screens[name].inst as unknown as Record<string, () => void>;
    // A screen with both methods, such as mail, is watched through followAccount.
    const method = 'followAccount' in screen ? 'followAccount' : 'refresh';
    const follow = screen[method].bind(screen);
    screen[method] = () => {
      told.add(name);
      follow();
    };
  }
});

beforeEach(() => told.clear());

test('a purchase paints the shop once, and is told to nobody whom it does not concern', async () => {
  const { backEnd, clock, game } = headless();
  backEnd.give('Ana', { gems: 500 });
  await clock.runUntil(openShop(game, 'rim:blade'));
  // Opening the shop may paint and tell by itself, so both records start afresh just before the
  // purchase.
  told.clear();
  vi.mocked(renderShop).mockClear();
  press('sheet-buy-coins');
  await headless().until(() => isUnhidden(elById('sheet-done')));
  await headless().advance(0.5);
  // The receipt is closed before the count, so a second paint on closing would show too.
  press('sheet-close');
  expect(game.account.owned).toContain('rim:blade');
  expect([...told].sort()).toEqual(['market', 'shop']);
  expect(renderShop).toHaveBeenCalledOnce();
});

test('a sign-out and another player concern everybody, and the same record once more nobody', async () => {
  const { backEnd, clock, game } = headless();
  // This screen is not among the wrapped five; the invitation on the page shows whether it
  // followed.
  await clock.runUntil(game.screens.partyInvites.warm());
  const caio = await backEnd.signUp('Caio');
  const party = new TestMember(backEnd, caio).send({ t: 'create' }).party;
  await caio.ok('POST /api/party/invite', { to: 'Ana', code: party?.code ?? '' });
  const invitation = () => document.querySelector('.pt-invite:not(.hidden)');
  await headless().until(() => invitation()?.textContent?.includes('Caio'));
  told.clear();
  clear(game.account);
  // No clock runs in between, so the invitation has to go within clear itself.
  expect(invitation()).toBeNull();
  expect(told.size).toBe(FOLLOWED_BY.length);
  told.clear();
  await clock.runUntil(register(game.account, 'Bia', TEST_PASSWORD, true));
  expect(told.size).toBe(FOLLOWED_BY.length);
  // Lets what the registration set going come to rest, so that it isn't taken for an effect of the
  // refresh.
  await headless().advance(1);
  told.clear();
  // It brings the launch switches, as they were.
  await clock.runUntil(onlineStats());
  await clock.runUntil(refresh(game.account));
  expect([...told]).toEqual([]);
});

test('a guest whose phone wakes is told nothing of an account', async () => {
  const { game } = headless();
  clear(game.account);
  // The spy still passes through while the argument is worked out, so Date.now then stands still
  // at one hour ahead until it is restored.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + HOUR_MS);
  document.dispatchEvent(new Event('visibilitychange'));
  await headless().advance(0.5);
  later.mockRestore();
  expect(game.account.progressState).toBeNull();
});

test('the gift that greets a new player is not left open for the next', async () => {
  const { clock, game } = headless();
  const gift = () => document.getElementById('welcome-gift');
  await clock.runUntil(register(game.account, 'Duda', TEST_PASSWORD, true));
  await headless().until(() => gift() !== null);
  clear(game.account);
  expect(gift()).toBeNull();
  // Bia was registered in an earlier test. Signing in here also leaves a user for unnamedReads,
  // which throws without one.
  await clock.runUntil(login(game.account, 'Bia', TEST_PASSWORD));
});

/** What the followers read of the user now, and don't name: it may change, and nobody would tell them. */
function unnamedReads(): string[] {
  const { account } = headless().game;
  const { user } = account;
  if (!user) throw new Error('Nobody is signed in.');
  const unnamed = FOLLOWERS.flatMap(([follow, ...livesOn]) => {
    // A follower that names one of EVERY_ANSWER is exempt, whatever it reads.
    if (livesOn.some((need) => isOneOf(need, EVERY_ANSWER))) return [];
    const read = new Set<string | symbol>();
    // Records top-level fields only. The loop never awaits, so a read counts only if it happens
    // before follow returns.
    account.user = new Proxy(user, {
      get(record, field) {
        read.add(field);
        return Reflect.get(record, field);
      },
    });
    follow(headless().game, false);
    // Everyone may read id and name. A follower that declares only gems but reads id, gems and
    // owned is reported for owned.
    for (const named of ['id', 'name', ...livesOn]) read.delete(named);
    return [...read].map((field) => `${String(field)}, by ${follow}`);
  });
  account.user = user;
  return unnamed;
}

test('a follower names what it reads of the user, also while its screen is open', async () => {
  const { clock, game } = headless();
  const openings = [
    () => openGarage(game, 'perf'),
    () => game.screens.trunk.ui.open(),
    () => openShop(game),
    () => openSpin(game),
  ];
  // The screens open in turn because a follower may read more while its own is showing.
  for (const open of openings) {
    await clock.runUntil(Promise.resolve(open()));
    expect(unnamedReads(), `on ${game.hud.current}`).toEqual([]);
  }
  // Proves that the last opening took effect, so its check did not run over another screen.
  expect(game.hud.current).toBe('spin');
});
