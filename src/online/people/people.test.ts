// The people of a free-roam room: the real game among other clients of the real relay.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clear, refresh } from '@/account/client/session';
import { elById, isUnhidden } from '@/base/dom/elements';
import { playHornAt } from '@/sound/cues/gameCues';
import { updateAccount } from '../../../server/account/accounts';
import { TestClient } from '../../../server/testing/TestRelay';
import { DAY_MS } from '../../../server/time/calendar';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { enterFree } from '../queue/queueEntry';

// Plays a headless game, signed in as Ana, against a test back end, with Beto as a bare client
// whose relay messages are written by hand. Each test starts on the road of a free room with Beto
// in it and the room chat loaded. Input goes in through the page or as messages, and results are
// read from the page, the game, the back end and what Beto received. Answers take time, so a test
// advances the drive or waits with until before it looks. The mock keeps the sound module and
// replaces playHornAt alone, so that its calls can be examined.
vi.mock('@/sound/cues/gameCues', async (load) => ({ ...(await load<object>()), playHornAt: vi.fn() }));

const headless = useHeadlessGame({ account: 'Ana', params: { 'set.hazardButton': 'true' } });
let beto: TestClient;

/**
 * Clicks in the order given and looks each selector up just before its click, so a later one can
 * name a button that an earlier click has drawn. A selector that finds nothing is passed over in
 * silence and shows up in a later expectation.
 */
const press = (...selectors: string[]) =>
  selectors.map((selector) => document.querySelector<HTMLElement>(selector)?.click());
const toasts = () => headless().game.hud.notices.toasts.textContent;
/**
 * Leaves hidden lines out: these are the lines in view, not all that the log keeps.
 */
const log = () => [...document.querySelectorAll('#rc-log > li:not(.hidden)')].map(({ textContent }) => textContent);

function type(text: string): void {
  const input = elById<HTMLInputElement>('rc-input');
  input.value = text;
  // Setting a value from code fires no input event, so it is sent by hand.
  input.dispatchEvent(new Event('input'));
}

beforeEach(async () => {
  const drive = headless();
  enterFree(drive.game);
  // Ana must be driving before Beto queues for the same mode and size, so that he comes into a
  // room that is already there.
  await drive.until(({ state }) => state === 'running', 20);
  drive.keepClearAt = drive.game.player.x;
  drive.game.traffic.sync.noScript = true;
  beto = new TestClient(drive.backEnd);
  await beto.send({ t: 'queue', mode: 'free', size: 8, name: 'Beto', fx: 1, tk: 1, bm: 3 });
  beto.moveTo(70);
  await drive.until(({ screens }) => screens.roomChat.ready);
  await drive.advance(1);
});

afterEach(() => {
  beto.cut();
  // Back to the menu, from where the next test enters a room again.
  headless().game.commands.toMenu();
});

test('a line reaches the room with whom it calls, a refused one comes back, and old ones leave the road', async () => {
  const drive = headless();
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyT' }));
  type('Bora @Be');
  elById('rc-input').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  elById('rc-form').dispatchEvent(new Event('submit', { cancelable: true }));
  await drive.advance(0.3);
  expect(beto.last('say')).toMatchObject({ a: 'msg', n: 'Ana', x: 'Bora @Beto', mn: ['Beto'] });
  type('www.exemplo.com');
  elById('rc-form').dispatchEvent(new Event('submit', { cancelable: true }));
  await drive.advance(0.3);
  expect([elById<HTMLInputElement>('rc-input').value, elById('rc-note').textContent]).toEqual([
    'www.exemplo.com',
    'Sem contato, @ ou link.',
  ]);

  // With the chat closed, the rules for lines in the race apply again.
  dispatchEvent(new KeyboardEvent('keydown', { code: 'Escape' }));
  const fromOther = { t: 'say', a: 'msg', id: 9, n: '<img>', mn: ['ANA'] as string[] } as const;
  for (const mid of [7, 8, 8]) drive.game.mp.events.onSay?.({ ...fromOther, mid, x: `<b>${mid}</b> @ana` });
  expect([log(), toasts()]).toEqual([
    ['Ana Bora @Beto', '<img> <b>7</b> @ANA', '<img> <b>8</b> @ANA'],
    expect.stringContaining('<img> mencionou você'),
  ]);
  // Ten seconds are more than the nine that a line stands in the race.
  await drive.advance(10);
  expect(log()).toEqual([]);
});

test('a player blocks the writer of a line, whose lines go, and staff opens its panel on them', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  await Promise.all(['Caio', 'Duda'].map((name) => backEnd.signUp(name)));
  await backEnd.admin('role', 'Ana', 'mod');
  // The role was given on the server; the game's account learns of it by this refresh.
  await refresh(game.account);
  await Promise.all([game.screens.community.warm(), game.screens.equipe.warm()]);
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyT' }));
  const say = (n: string, mid: number) => game.mp.events.onSay?.({ t: 'say', a: 'msg', id: mid, mid, n, x: 'oi' });
  // The lines are numbered 20 to 22, and the first and last are Caio's. Blocking him from the last
  // must take both away and leave Duda's.
  for (const [at, name] of ['Caio', 'Duda', 'Caio'].entries()) say(name, 20 + at);
  press('#rc-log li:last-child', '#rc-sheet [value="block"]');
  await drive.until(() => log().length === 1, 3);
  // A line that comes after the block must not appear either.
  say('Caio', 30);
  expect(log()).toEqual(['Duda oi']);
  press('#rc-log li:last-child', '#rc-sheet [value="mod"]');
  await drive.until(() => document.querySelector('#equipe .st-who')?.textContent?.startsWith('Duda') === true, 5);
  game.screens.equipe.inst?.close();
});

test('horns and hazard lights pass between the cars, as loud as they are near', async () => {
  const drive = headless();
  const { game } = drive;
  const [car] = game.remotes.cars.filter(({ name }) => name === 'Beto');
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyJ' }));
  await drive.advance(2.5);
  // One key press, yet two messages that say "on" within 2.5 s: the state is repeated while the
  // lights blink, not told just once.
  expect(beto.all('sig').map(({ k, on }) => [k, on])).toEqual([
    ['haz', 1],
    ['haz', 1],
  ]);

  const horns = vi.mocked(playHornAt).mock.calls;
  // A horn carries 140 m, so 200 m is silent and 50 m is heard. The half second before each round
  // is longer than the 300 ms gap between two horns of one car, so the silent round does not
  // swallow the next.
  for (const behindM of [200, 50]) {
    beto.moveTo(game.run.distance - behindM);
    await drive.advance(0.5);
    // The client asks for "truck", but "std" is expected to sound: the name that a client sends is
    // not played as it stands.
    for (const k of ['haz', 'horn', 'horn'] as const) await beto.send({ t: 'sig', k, h: 'truck', on: 1 });
    await drive.advance(0.1);
  }
  // Too far, then near; and a horn that sounds twice at once is one.
  expect([car.lights.hazard?.on, horns.length, horns[0][1]]).toEqual([true, 1, 'std']);
  // At 50 m the nearness is 1 - 50/140, about 0.64, which gives a loudness of about 0.39.
  expect(horns[0][2]).toBeLessThan(0.75);
});

test('staff gives something away in the room, and it is claimed from the race', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  backEnd.advance(DAY_MS);
  const boss = await backEnd.signUp('Chefia');
  updateAccount(backEnd.backEnd, boss.id, { role: 'admin' });
  const { drop } = await boss.ok('POST /api/drop', {
    act: 'create',
    ch: 'room',
    kind: 'gems',
    amount: 5,
    n: 2,
    minutes: 9,
  });
  const client = new TestClient(backEnd);
  const hello = { mode: 'free', size: 8, fx: 1, tk: 1, bm: 3 } as const;
  await client.send({ t: 'queue', ...hello, name: 'Chefia', token: boss.token });
  // The message carries the giveaway's id and not its amount, so the "5 diamantes" awaited next
  // cannot come from the sender's words.
  await client.send({ t: 'say', a: 'drop', id: drop?.id, c: 'd' });
  await drive.until(() => log().some((line) => line?.includes('5 diamantes')));
  press('#rc-log [data-drop]');
  await drive.until(() => toasts()?.includes('Você ganhou 5 diamantes!'));
  // Two can claim it and Ana is the first, hence 1/2.
  expect(log().at(-1)).toContain('1/2 resgatados');
  expect(game.account.user?.gems).toBe(5);
  client.cut();
});

test('a player is reported, and whoever signs out on the road goes on as a guest', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  game.commands.pause();
  // The room talks on, and a tap may wake its voices.
  expect([game.state, game.audio.holdWhile()]).toEqual(['paused', false]);
  await drive.until(({ screens }) => screens.pauseRoom.ready);
  press('#btn-report');
  await drive.until(({ screens }) => screens.report.ready);
  const people = [...document.querySelectorAll('#report-players button')];
  // Ana herself must be missing from the list.
  expect(people.map(({ textContent }) => textContent)).toEqual(['Beto']);
  press('#report-players button', '#report-reasons [value="cheat"]');
  await drive.until(() => toasts()?.includes('Denúncia enviada'), 3);
  expect(await backEnd.admin('reports')).toMatch(/free 1 +Beto +cheat/);

  press('#btn-resume');
  // Signs out in the middle of the drive, without leaving the room. Beto has to be told of a guest
  // before the name in Ana's own match is looked at.
  clear(game.account);
  await drive.until(() => beto.all('join').some(({ player }) => player.guest), 5);
  await drive.advance(0.2);
  expect(game.online.match?.players.find(({ id }) => id === game.online.match?.id)?.name).toBe('Piloto');
  expect(isUnhidden(elById('btn-chat'))).toBe(true);
});
