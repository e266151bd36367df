// The real game of one player and the clients of her friends, on the real back end: asking, finding, joining, watching.
import { beforeAll, expect, test, vi } from 'vitest';
import { clear } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { TestClient } from '../../../server/testing/TestRelay';
import type { TestPlayer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { press, wordsOf } from '../../../tests/support/game/pageWords';

/**
 * Plays Ana's headless game against a test back end, with Beto and other drivers as simulated
 * clients. The tests share one game, one Beto and one set of racers, and they build on each other:
 * the first makes Ana and Beto friends, which the later ones need, and the last signs Ana out.
 * Time passes only as the tests advance it, so each step is followed by enough of it for the
 * answer to arrive. The hook set in beforeAll keeps the racers driving meanwhile.
 */
const STATE_EVERY_FRAMES = 6;
/**
 * Constant for all racers, so distance and race time can be worked out from each other.
 */
const SPEED = 50;

const headless = useHeadlessGame({ account: 'Ana' });
let beto: TestPlayer;
/**
 * Read by the frame hook, so a new race replaces the drivers it moves.
 */
let racers: TestClient[] = [];

const toasts = () => headless().game.hud.notices.toasts.textContent;

/** The list as the server tells it now. */
async function openFriends(): Promise<void> {
  const drive = headless();
  const { friends } = drive.game.screens;
  // The dialog has to be loaded before its ui can be used.
  await drive.clock.runUntil(friends.warm());
  friends.ui.openFriends();
  // Time for the refresh that opening starts to come back.
  await drive.advance(0.5);
}

async function race(...players: Partial<Parameters<TestClient['send']>[0] & { token: string }>[]): Promise<void> {
  racers = players.map(() => new TestClient(headless().backEnd));
  for (const [index, racer] of racers.entries()) {
    // Each player's own fields come last and win over these. An empty object therefore races as
    // "Caio", and a token brings in a signed-up player.
    await racer.send({
      t: 'queue',
      mode: 'finish',
      size: 2,
      name: 'Caio',
      fx: 1,
      tk: 1,
      bm: 3,
      ...players[index],
    } as never);
    racer.speed = SPEED;
  }
}

beforeAll(async () => {
  const drive = headless();
  beto = await drive.backEnd.signUp('Beto');
  await drive.clock.runUntil(drive.game.screens.spectateBar.warm());
  let frames = 0;
  drive.beforeFrame = () => {
    const now = drive.backEnd.backEnd.clock.now();
    // Lets every sixth frame through, so the racers move less often than the game draws.
    if (++frames % STATE_EVERY_FRAMES > 0) return;
    for (const racer of racers) {
      // Before a match goAt is Infinity, which makes the distance negative and max turn it into 0.
      // At 2000 ms after the start it is 50 * 2000 / 1000 = 100.
      const goAt = racer.last('match')?.goAt ?? Infinity;
      if (racer.speed) racer.moveTo(Math.max(0, (SPEED * (now - goAt)) / 1000));
    }
  };
});

test('a request lights the dot, and is answered in the dialog', async () => {
  const { game, backEnd } = headless();
  const isDotLit = () => document.documentElement.classList.contains('has-friend-asks');
  await beto.ok('POST /api/friends', { act: 'add', name: 'Ana' });
  // Still dark: Ana's game learns of the request when the opened dialog asks for the list.
  expect(isDotLit()).toBe(false);
  await openFriends();
  expect([isDotLit(), wordsOf('fr-incoming')]).toEqual([true, expect.stringMatching(/Beto.*quer ser seu amigo/)]);
  press('fr-accept-Beto');
  await headless().advance(0.5);
  expect([isDotLit(), isUnhidden(elById('fr-incoming')), wordsOf('fr-list')]).toEqual([
    false,
    false,
    expect.stringContaining('Beto'),
  ]);
  // The name tags compare in lower case, hence "beto".
  expect([...game.remotes.friends]).toEqual(['beto']);
  expect((await beto.ok('GET /api/friends')).friends).toMatchObject([{ name: 'Ana', st: 'menu' }]);

  await backEnd.signUp('Duda');
  // The player herself, a name that nobody has, and a real player. Only the last leaves a request
  // waiting.
  for (const [name, told] of [
    ['Ana', 'Esse é você'],
    ['Ninguem', 'Não existe piloto'],
    ['Duda', 'Pedido enviado para Duda'],
  ]) {
    elById<HTMLInputElement>('fr-name').value = name;
    press('fr-add-go');
    await headless().advance(0.5);
    expect(wordsOf('fr-msg')).toContain(told);
  }
  expect(wordsOf('fr-outgoing')).toContain('Duda');
});

test("a friend's race is watched until it ends, without a word into it", async () => {
  const drive = headless();
  const { game } = drive;
  await race({ token: beto.token }, {});
  // Long enough for the race to be well under way before it is watched.
  await drive.advance(20);
  await openFriends();
  expect(wordsOf('fr-list')).toContain('correndo · Chegada');
  press('fr-watch-Beto');
  await drive.until(({ state }) => state === 'spectating', 10);
  await drive.advance(2);
  const [driver, other] = racers;
  expect([game.spectate.specName, wordsOf('spec-leave'), driver.last('watchers')?.n]).toEqual(['Beto', 'Sair', 1]);
  // The watched car may trail the driver's true place a little, so the distance is only held
  // within a margin.
  expect(Math.abs(game.run.distance - driver.d)).toBeLessThan(12);
  expect(game.worldDistance - game.run.distance).toBeCloseTo(75);
  // At a steady 50, a distance of 1000 means 20 s on the clock. Zero digits allow half a second of
  // difference.
  expect(game.run.raceClock).toBeCloseTo(driver.d / SPEED, 0);
  // The other racer hears states from the driver alone, so the spectator sends none into the race.
  expect(other.all('state').every(({ id }) => id === driver.id)).toBe(true);

  // With Beto out, the view passes to the racer who is still driving. The race ends for the
  // spectator when he is out too.
  driver.done('crash');
  await drive.until(({ spectate }) => spectate.specName === 'Caio', 3);
  other.done('crash');
  await drive.until(({ state }) => state === 'gameover', 3);
  await drive.advance(40);
  // Two standings: the spectator is not counted among the racers.
  expect([game.hud.current, game.online.mpStandings.length]).toEqual(['mpresults', 2]);
  // Back between runs, or the next test would find no button to watch with.
  game.commands.toMenu();
});

test('whoever may no longer watch is back in the menu, and is not let in again', async () => {
  const drive = headless();
  const { game } = drive;
  await race({ token: beto.token }, {});
  await drive.advance(10);
  await openFriends();
  press('fr-watch-Beto');
  await drive.until(({ state }) => state === 'spectating', 10);
  // Changed while Ana is already watching, so this covers being sent away, not just being refused.
  await beto.ok('POST /api/watchmode', { mode: 'off' });
  await drive.until(({ state }) => state === 'menu', 3);
  expect(toasts()).toContain('Só amigos podem assistir');
  expect([game.online.match, game.mp.match, game.remotes.cars.length]).toEqual([null, null, 0]);
  await openFriends();
  // The button is still drawn, disabled, since Beto is racing but lets nobody watch.
  expect(elById<HTMLButtonElement>('fr-watch-Beto').disabled).toBe(true);
  // Takes Beto out of the race, so that the next test can put him in a room.
  for (const racer of racers) racer.cut();
});

test('a private room that is open to friends is entered without its password', async () => {
  const drive = headless();
  const { game } = drive;
  const host = new TestClient(drive.backEnd);
  const priv = { act: 'create', pw: 'abcd', friends: true } as const;
  await host.send({ t: 'queue', mode: 'free', size: 8, token: beto.token, fx: 1, tk: 1, bm: 3, priv });
  await drive.until(() => host.last('match'), 3);
  await openFriends();
  expect(wordsOf('fr-list')).toContain('na Pista livre · sala privada');
  press('fr-join-Beto');
  await drive.until(({ state }) => state === 'running', 20);
  // The same room as the host's, not just any open road, and no password was typed on the way.
  expect(game.online.match?.room).toBe(host.last('match')?.room);
  game.commands.toMenu();
  host.cut();
});

test('parting takes two presses, and nobody sees the list of the player before them', async () => {
  const drive = headless();
  const { game } = drive;
  await openFriends();
  press('fr-remove-Beto');
  expect([wordsOf('fr-remove-Beto'), game.social.view?.friends.length]).toEqual(['Confirmar', 1]);
  // Longer than the 3 s for which the first press counts.
  await drive.advance(4);
  expect(wordsOf('fr-remove-Beto')).toBe('Remover');
  press('fr-remove-Beto');
  // Placed between the presses, because only the second one sends a request and uses up the single
  // failure.
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('offline'));
  press('fr-remove-Beto');
  await drive.advance(0.5);
  // A removal that failed leaves the friend in the list and the button back at its first state.
  expect([wordsOf('fr-remove-Beto'), game.social.view?.friends.length]).toEqual(['Remover', 1]);

  elById<HTMLInputElement>('fr-name').value = 'Duda';
  press('fr-add-go');
  await drive.clock.runUntil(game.screens.profile.warm());
  void game.screens.profile.ui.open('Duda');
  await drive.advance(0.5);
  expect([wordsOf('fr-msg'), wordsOf('pf-friend')]).toEqual(['Pedido enviado para Duda.', 'Pedido enviado']);
  clear(game.account);
  // Checked without advancing the clock: the list, the name tags and the dialog's body must go at
  // once on signing out.
  expect([game.social.view, game.remotes.friends.size, isUnhidden(elById('fr-body'))]).toEqual([null, 0, false]);
  await drive.advance(0.5);
  // The message and the profile's button must forget what the last player asked for as well.
  expect([wordsOf('fr-msg'), wordsOf('pf-friend')]).toEqual(['', 'Adicionar amigo']);
});
