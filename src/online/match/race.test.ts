// Whole races of the real game against other clients of the real relay.
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { clear, refresh } from '@/account/client/session';
import { closeDialogs } from '@/base/dom/dialogs';
import { elById, isUnhidden } from '@/base/dom/elements';
import { takeLook } from '@/garage/look/applyLook';
import { raceAgain, visitParty } from '@/group/party/partyLaunch';
import { setLook } from '@/player/model/carModelSlot';
import { canWatch } from '@/replay/savedReplay';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { refreshFriends } from '@/social/friends/FriendList';
import { makeFriends } from '../../../server/social/friends/friendships';
import { setSilence } from '../../../server/social/staff/silences';
import { TestClient } from '../../../server/testing/TestRelay';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { enterQueue, enterRace } from '../queue/queueEntry';
import { quitRoom } from '../queue/roomEntry';
import { startRoomRace } from '../relay/clientMessages';
import type { RaceMode } from '../relay/relayRecords';
import { watchFriendsRace } from '../spectate/watchOnly';
import { mpStartAt } from './matchFlow';

/**
 * A rival reports ten times a second at 60 frames: at speed 48 each report moves it 48 * 6 / 60 =
 * 4.8 m on.
 */
const STATE_EVERY_FRAMES = 6;
const FRAME_MS = 1000 / 60;

const headless = useHeadlessGame({ account: 'Ana' });
/**
 * `rivalIn` and `openLobby` add to this list, and the hook of `driveAll` reads it anew each time,
 * so a rival who comes in mid-test is driven too. `afterEach` cuts and empties it.
 */
let rivals: TestClient[] = [];

/** From the go on the rivals drive at their speeds. Ana's lane stays free, so that only a test ends her run. */
function driveAll(): void {
  const drive = headless();
  const { game } = drive;
  let frames = 0;
  // Set anew before every test. A test that needs more per frame wraps this function and calls it
  // first, or its rivals would stand still.
  drive.beforeFrame = () => {
    // Only the menu and the countdown are left out. The rivals thus drive on while Ana has
    // finished, has crashed or is watching.
    const isUnderWay = game.online.match && !['menu', 'countdown'].includes(game.state);
    if (!isUnderWay) return;
    // The lane is taken once, from where Ana is in the first frame under way. `afterEach` sets it
    // back to null, or the next test would keep the lane of this one clear.
    drive.keepClearAt ??= game.player.x;
    game.traffic.sync.noScript = true;
    if (++frames % STATE_EVERY_FRAMES > 0) return;
    // A rival with speed 0 is skipped and sends no position of its own accord.
    for (const rival of rivals) if (rival.speed) rival.moveTo(rival.d + (rival.speed * STATE_EVERY_FRAMES) / 60);
  };
}

/**
 * The name sent counts only for a guest: with the `token` of an account the standings show that
 * account's name, as with Bia in the first test. Size 2 lets this one entry fill a queue in which
 * Ana already waits.
 */
async function rivalIn(mode: RaceMode, speed: number, token?: string): Promise<TestClient> {
  const rival = new TestClient(headless().backEnd);
  rivals.push(rival);
  await rival.send({ t: 'queue', mode, size: 2, name: 'Caio', token, fx: 1, tk: 1, bm: 3, cl: 1 });
  rival.speed = speed;
  return rival;
}

/**
 * Ana queues first and is seen to be counted before the rival comes, so the two are matched with
 * each other and she heads the roster. It returns in the state 'running', with the countdown
 * already over.
 */
async function startRace(mode: RaceMode, rivalSpeed: number, rivalToken?: string) {
  const drive = headless();
  const { game } = drive;
  Object.assign(game.queue.prefs, { mode, size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  await drive.until(({ queue }) => queue.mpQueueCount === 1);
  await drive.advance(0.5);
  const rival = await rivalIn(mode, rivalSpeed, rivalToken);
  await drive.until(({ state }) => state === 'running', 20);
  return { drive, game, rival };
}

/**
 * Functions, not values: the text is read at the moment of each expectation.
 */
const toasts = () => headless().game.hud.notices.toasts.textContent;
const popup = () => headless().game.hud.notices.popupTitle.textContent;

beforeAll(async () => {
  // In the plain survival the last one on the road wins, with no mark to pass.
  headless().backEnd.setSwitch('classico', false);
  // Fetched after the switch is set, so that the page and the server agree on it.
  await fetchLaunch();
});

beforeEach(driveAll);

// The relay and the game outlive a single test. A rival left open could still be in a queue or a
// match when the next test begins, hence the cut; those who have closed already are passed over.
afterEach(() => {
  const { game } = headless();
  for (const rival of rivals) if (rival.isOpen) rival.cut();
  rivals = [];
  headless().keepClearAt = null;
  game.commands.toMenu();
});

test('two players start together, cross the line, and get the same standings and results', async () => {
  const { backEnd } = headless();
  backEnd.setSwitch('jornada10', true);
  const other = await backEnd.signUp('Bia');
  const { drive, game, rival } = await startRace('finish', 48, other.token);
  // At the go nothing has been driven yet, though the world already stands at 75: the two counts
  // differ from the start.
  expect([game.run.distance, game.worldDistance]).toEqual([0, 75]);
  await drive.until(({ state }) => state === 'finished', 90);
  expect(popup()).toBe('Chegada!');
  // Having crossed first, Ana watches the one who still drives until the race is decided.
  await drive.until(({ state }) => state === 'spectating', 5);
  expect(game.spectate.specName).toBe('Bia');
  // The test client does not notice the goal itself. The test waits for 3000 m and then reports
  // the finish, with the time that fits the speed: 3000 / 48 = 62.5 s.
  await drive.until(() => rival.d >= 3000, 30);
  rival.done('finish', rival.d / 48);
  await drive.until(({ state }) => state === 'gameover', 5);
  expect(game.hud.current).toBe('mpresults');
  expect(game.online.mpStandings).toMatchObject([
    { name: 'Ana', place: 1, finished: true },
    { name: 'Bia', place: 2, finished: true },
  ]);
  expect(rival.last('standings')?.list.map(({ name }) => name)).toEqual(['Ana', 'Bia']);
  // No `mpWinWhy` means an ordinary win, the kind after which `refreshAfterWin` loads the account
  // again.
  expect([game.online.mpOver, game.online.mpWinWhy]).toEqual([true, null]);
  // What the race did for the journey was known long before the results, but their line is only now loaded.
  await drive.until(() => document.getElementById('mpr-j10')?.textContent?.includes('Prêmio') === true);
  backEnd.setSwitch('jornada10', false);

  // The results outlast the line, and lead back to the queue of this race, whatever the form says by now.
  game.mp.ws?.close();
  await drive.advance(1);
  // `onError` finds the match decided and the state not 'menu', so it gives up the room but leaves
  // the results on the screen.
  expect([game.hud.current, game.mp.match]).toEqual(['mpresults', null]);
  // The form now says something else than the race just driven. The queue that follows must still
  // be for 'finish' and two players.
  game.queue.prefs.mode = 'free';
  raceAgain(game);
  expect([game.hud.current, game.mp.searching, game.online.match]).toEqual(['mp', true, null]);
  expect(game.mp.lastQueue).toMatchObject({ mode: 'finish', size: 2 });
});

test('a player whose new car is late reads the same count as the others, and gets away with them', async () => {
  const { game, beforeFrame } = headless();
  const { player, hud } = game;
  const counted: string[] = [];
  // Wraps the hook from `beforeEach`, which still has to drive the rival.
  headless().beforeFrame = () => {
    beforeFrame();
    const { shown } = player.slot;
    // A wanted car with another key than the shown one looks like a build that never ends. It is
    // set again in every countdown frame, so nothing can settle it before the go.
    if (game.state === 'countdown' && shown) player.slot.want = { ...shown, key: 'on its way' };
    const digit = hud.notices.countdown.textContent;
    // A digit stays for many frames; only a change is noted, so a full count gives exactly three
    // entries. A skipped or repeated digit would show.
    if (digit && digit !== counted.at(-1)) counted.push(digit);
  };
  await startRace('finish', 50);
  // Ends the pretended wait, which would otherwise last into the following tests.
  player.slot.want = null;
  expect(counted).toEqual(['3', '2', '1']);
  // In the next frame, by a clock that counts whole milliseconds.
  expect(performance.now() - mpStartAt(game)).toBeLessThan(FRAME_MS + 1);
});

test('a newcomer without any car yet gets away with the others, and has it as soon as it is there', async () => {
  const { game } = headless();
  const { player, look } = game;
  // Kept before the slot is emptied below, as it is what the slot is then said to be building.
  const { shown } = player.slot;
  player.model?.group.removeFromParent();
  player.visual.removeFromParent();
  player.model = null;
  // `building` with nothing shown is the state of a first visit: a car is wanted, and none is
  // there to stand in for it.
  Object.assign(player.slot, { building: true, arriving: false, shown: null, want: shown });
  await startRace('finish', 50);
  expect(performance.now() - mpStartAt(game)).toBeLessThan(FRAME_MS + 1);
  player.slot.want = null;
  // Asking for the look again brings the car in while the run is already on; within a second it
  // must hang on the player's root.
  setLook(player, look);
  await headless().until(() => player.visual.parent === player.root, 1);
});

test('after a crash the player watches the others, until the race is decided', async () => {
  const { drive, game, rival } = await startRace('finish', 60);
  await drive.advance(4);
  game.commands.pause();
  // A match cannot be paused, since the others drive on: the state stays 'running' and a toast
  // says why.
  expect([game.state, toasts()]).toEqual(['running', expect.stringContaining('não dá para pausar')]);
  game.commands.crash({ x: 2, z: -1 });
  await drive.until(({ state }) => state === 'spectating', 3);
  // The match is not over yet, and whoever still drives stands above whoever has crashed.
  expect(rival.last('standings')?.list).toMatchObject([{ name: 'Caio' }, { name: 'Ana', reason: 'crash' }]);
  // With the last driver out the match is decided. `onStandings` then meets the state 'spectating'
  // and ends the watching, which leads to the results.
  rival.done('crash');
  await drive.until(({ hud }) => hud.current === 'mpresults', 3);
  expect(game.online.mpStandings).toMatchObject([{ name: 'Caio' }, { name: 'Ana' }]);
});

test('the last one on the road has won, and cannot crash any more', async () => {
  const { drive, game, rival } = await startRace('survival', 40);
  await drive.advance(4);
  rival.done('crash');
  // The rival's crash decides the match while Ana still drives, so `onStandings` calls `endMatch`.
  // That marks her out with the reason 'end', and `mpDone` ignores any later crash.
  await drive.until(({ state }) => state === 'finished', 1);
  expect(popup()).toBe('Você venceu!');
  await drive.until(({ hud }) => hud.current === 'mpresults', 3);
  // A win with a reason such as 'solo' is not an ordinary one, and `refreshAfterWin` does not load
  // the account for it.
  expect(game.online.mpWinWhy).toBe('solo');
});

test('in survival the police come for whoever falls behind', async () => {
  const { drive, game } = await startRace('survival', 100);
  const crawl = drive.beforeFrame;
  // The cap comes after the rivals have moved, in every frame, as the car would speed up again by
  // itself. At 12 against 100 Ana falls back by about 88 m each second.
  drive.beforeFrame = () => {
    crawl();
    game.player.speed = Math.min(game.player.speed, 12);
  };
  await drive.until(({ sound }) => sound.siren.level > 0, 20);
  expect(toasts()).toContain('Polícia na sua cola');
  await drive.until(({ state }) => state === 'busted', 20);
  await drive.until(({ hud }) => hud.current === 'mpresults', 5);
  // Busted counts as being out, so Ana is last in the list, with the reason told to the relay by
  // `mpDone`.
  expect(game.online.mpStandings.at(-1)).toMatchObject({ name: 'Ana', reason: 'busted' });
});

// Both faults end in `loseMatch`, which differs only in the reason it names: the first closes the
// socket, the second brings the same account in from another client. The shared ending of the
// toast says that the run is saved.
test.each([
  ['a lost link', 'A conexão caiu · a corrida acabou aqui', () => headless().game.mp.ws?.close()],
  [
    'the account on another device',
    'Sua conta entrou em outro aparelho · a corrida acabou aqui',
    () => void rivalIn('finish', 0, headless().game.account.token ?? undefined),
  ],
])('%s ends the race in the menu, and it is paid once', async (_fault, told, cut) => {
  const { drive, game, rival } = await startRace('finish', 50);
  const gold = () => game.account.user?.gold ?? 0;
  const before = gold();
  // Long enough for the run to be reported. `reportCutRace` answers false below its least time,
  // and the toast would then not promise the gold.
  await drive.advance(20);
  // Held from before the cut, so that the pay below is compared with the distance of this race.
  const { run } = game;
  cut();
  await drive.until(({ state }) => state === 'menu', 3);
  expect(toasts()).toContain(told);
  expect([game.online.match, game.remotes.cars, game.hud.current]).toEqual([null, [], 'menu']);
  await drive.advance(8);
  // One gold for each full 100 m: 950 m give 9. A second report of the same run would double it
  // and fail here.
  expect(gold() - before).toBe(Math.floor(run.distance / 100));
  // For the rival the race goes on: Ana is listed as having left, and nothing is decided.
  expect(rival.last('standings')).toMatchObject({
    over: false,
    list: [{ name: 'Caio' }, { name: 'Ana', reason: 'left' }],
  });
});

test('a suspended player is told so, and not that the line was cut', async () => {
  const { drive } = await startRace('finish', 50);
  await drive.advance(4);
  const { backEnd } = drive.backEnd;
  const [ana] = backEnd.store.column<number>`SELECT id FROM accounts WHERE name = 'Ana'`;
  const suspendedS = 6;
  // The clock counts milliseconds, so six seconds are 6000 added to the server's own time, not to
  // that of the page.
  const until = backEnd.clock.now() + 1000 * suspendedS;
  setSilence(backEnd, ana, { id: null, role: 'panel' }, { kind: 'online', until, reason: '' });
  await drive.until(({ state }) => state === 'menu', 6);
  // The relay's sentence replaces the usual reason. `lossToast` takes off its last full stop, so
  // that the text runs on into the dot.
  expect(toasts()).toContain('Sua conta está suspensa do online. Veja até quando no correio · a corrida acabou aqui');
  // Waits the suspension out. The same account goes online again in the tests that follow.
  await drive.advance(suspendedS);
});

test('alone in the queue the player gets the computer to race, and a duel leaves nothing behind', async () => {
  const drive = headless();
  const { game } = drive;
  Object.assign(game.queue.prefs, { mode: 'racha', size: 4 });
  game.commands.openOnline();
  enterQueue(game);
  await drive.until(({ state }) => state === 'running', 30);
  // Four seats and one person leave three for the computer. The longer limit above allows for the
  // search that comes before they are added.
  expect(game.online.match?.players.filter(({ bot }) => bot)).toHaveLength(3);
  await drive.advance(3);
  // The duel has rules of its own, an empty road and double nitro, and it is these that must not
  // reach the next run.
  expect([game.traffic.cars, game.player.rules.dualNitro]).toEqual([[], true]);

  game.commands.toMenu();
  // An ordinary run right after the duel is the proof: whatever the match set on traffic, rules,
  // radars or the clock has to be back at its default.
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running', 5);
  expect(game.traffic).toMatchObject({ external: [], synced: false, sync: { noScript: false }, densityScale: 1 });
  expect([game.player.rules.dualNitro, game.world.radars, game.rivals.enabled]).toEqual([false, [], true]);
  expect(game.traffic.cars.length).toBeGreaterThan(0);
  expect([game.mp.match, game.online.timed, game.run.startOffset]).toEqual([null, false, 0]);
});

test('a folded search lets the player into the garage, keeps other runs out, and is found again', async () => {
  const drive = headless();
  const { game } = drive;
  // On a slow machine its download would outlast the search.
  await Promise.all([game.screens.garage.warm(), game.screens.online.warm()]);
  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  await drive.advance(0.5);
  elById('mp-back').click();
  // Back only folds this search: the menu is shown, while the relay goes on looking.
  expect([game.hud.current, game.queue.queueMin, game.mp.searching]).toEqual(['menu', 'mp', true]);
  game.commands.startMode('classic');
  // A run started now could be cut off by the match, so it is refused and the state stays 'menu'.
  expect([game.state, toasts()]).toEqual(['menu', expect.stringContaining('Você está na fila')]);
  elById('btn-garage').click();
  await drive.until(({ garage }) => garage.garageOpen);
  takeLook(game, { ...game.look, paint: 'lime' });
  // Gives the changed look time to reach the relay before a rival completes the match. The roster
  // is what the others see, and it must carry the lime paint.
  await drive.advance(1.5);
  const rival = await rivalIn('finish', 50);
  await drive.until(({ online }) => online.match, 2);
  expect(rival.last('match')?.players[0]).toMatchObject({ name: 'Ana', look: { paint: 'lime' } });
  // The match closes the garage and unfolds the search, through `queueFound` in `onMatch`.
  expect([game.hud.current, game.queue.queueMin, game.garage.garageOpen]).toEqual(['mp', null, false]);
  await drive.until(({ state }) => state === 'running', 12);
});

test('a found match and a lobby are left only on purpose, and a race to be watched for anything else', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  await drive.clock.runUntil(game.screens.party.warm());
  // Tries three ways out: a visit to the party, a run of another mode and a replay. The replay and
  // the run must be refused both in a lobby and in a found match.
  const tryToLeave = async () => {
    visitParty(game);
    game.commands.startMode('classic');
    expect([canWatch(game), game.state]).toEqual([false, 'menu']);
    await drive.advance(0.2);
  };
  game.commands.openOnline();
  enterRace(game, 'finish', { act: 'create', pw: 'abcd', name: 'Turma' });
  await drive.until(({ mp }) => mp.proom, 3);
  await tryToLeave();
  // In a lobby the party may be opened over it, and the lobby is still there behind.
  expect([game.mp.proom?.name, isUnhidden(elById('party')), toasts()]).toEqual([
    'Turma',
    true,
    expect.stringContaining('Você está numa sala'),
  ]);
  // The party's dialog is still open, and would be taken for a newly opened one in the next
  // attempt.
  closeDialogs();
  quitRoom(game);
  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  enterQueue(game);
  await rivalIn('finish', 50);
  await drive.until(({ online }) => online.match, 3);
  await tryToLeave();
  // Once a match is found even the party stays shut.
  expect([game.online.match?.mode, isUnhidden(elById('party'))]).toEqual(['finish', false]);
  game.commands.toMenu();

  const { token } = await backEnd.signUp('Duda');
  makeFriends(backEnd.backEnd, backEnd.idOf('Ana'), backEnd.idOf('Duda'));
  // Duda and a guest fill a race of their own, which gives Ana a friend's race to watch.
  await rivalIn('finish', 50, token);
  await rivalIn('finish', 50);
  await refreshFriends(game);
  const duda = game.social.view?.friends.find(({ name }) => name === 'Duda');
  // The check is there for the type. If Duda were not in the list, the wait for `watchOnly` would
  // run out and fail the test.
  if (duda) watchFriendsRace(game, duda);
  await drive.until(({ online }) => online.watchOnly, 3);
  game.commands.openOnline();
  enterQueue(game);
  await drive.advance(0.5);
  const rival = await rivalIn('finish', 50);
  await drive.until(({ state }) => state === 'running', 20);
  // Queueing has ended the watching: Ana has a car again and is in the roster of a race of her
  // own.
  expect([game.online.carless, rival.last('match')?.players[0].name]).toEqual([false, 'Ana']);
});

/** Ana opens it, and a friend comes in. */
async function openLobby() {
  const drive = headless();
  const { game } = drive;
  // The last lobby has to let her go.
  await drive.advance(0.2);
  game.commands.openOnline();
  enterRace(game, 'finish', { act: 'create', pw: 'abcd', name: 'Turma' });
  await drive.until(({ mp }) => mp.proom, 3);
  const room = game.mp.proom?.room ?? 0;
  const friend = new TestClient(drive.backEnd);
  rivals.push(friend);
  // It is the room's number and the password that let him in; his mode is not the one with which
  // Ana opened the lobby.
  await friend.send({ t: 'queue', mode: 'free', size: 8, room, name: 'Caio', priv: { act: 'join', pw: 'abcd' } });
  await drive.until(({ mp }) => mp.proom?.players.length === 2, 3);
  return { drive, game, friend, room };
}

test('friends race twice from a private lobby, which outlives the race, and its results the line', async () => {
  const { drive, game, friend, room } = await openLobby();
  for (const race of [1, 2]) {
    // The host can start only when everybody is back. The friend stays busy after the first race
    // until his 'left' below has arrived.
    await drive.until(({ mp }) => mp.proom?.players.every(({ busy }) => !busy), 3);
    startRoomRace(game.mp);
    friend.speed = 40;
    // Without this the friend would begin the second race at the distance where the first one
    // ended.
    friend.d = 0;
    await drive.until(({ state }) => state === 'running', 12);
    expect([race, game.online.match?.prace?.name]).toEqual([race, 'Turma']);
    await drive.advance(2);
    friend.done('crash');
    game.commands.crash({ x: 2, z: -1 });
    await drive.until(({ hud }) => hud.current === 'mpresults', 5);
    // Only the second race loses its line, so the same steps are checked with and without it.
    if (race === 2) game.mp.ws?.close();
    await drive.advance(3);
    expect(game.hud.current).toBe('mpresults');
    raceAgain(game);
    // Ana is back in the lobby before the friend is, which must not cost her the place of host.
    void friend.send({ t: 'done', d: 0, time: 0, reason: 'left' });
    expect([game.hud.current, game.online.match]).toEqual(['mp', null]);
    await drive.until(({ mp }) => mp.proom, 3);
    expect(game.mp.proom).toMatchObject({ room, host: game.mp.proom?.me });
  }
});

// The toast depends on whether there is a run left to pay. Before the start there is none, and
// after a crash it has been reported already (`mpOut`), so both say only that the link is lost. In
// the middle case `reportCutRace` still has a run to save.
test.each([
  ['is about to start', 'Sem conexão', async () => {}],
  ['is on', 'a corrida acabou aqui', () => headless().until(({ run }) => run.raceTime > 4, 16)],
  [
    'goes on without the player',
    'Sem conexão',
    async () => {
      await headless().until(({ run }) => run.raceTime > 4, 16);
      headless().game.commands.crash({ x: 2, z: -1 });
      await headless().until(({ state }) => state === 'spectating', 3);
    },
  ],
])('whose link is lost while a private race %s is back in its lobby, the host as host', async (_, told, reach) => {
  const { drive, game, friend, room } = await openLobby();
  startRoomRace(game.mp);
  friend.speed = 40;
  // Waits for the match only, not for the go, so that the first case is cut while the state is
  // still 'menu'.
  await drive.until(({ online }) => online.match, 3);
  await reach();
  game.mp.ws?.close();
  await drive.advance(0.2);
  expect(toasts()).toContain(told);
  // `backFromMatch` has kept the room, since `proom` was set, and `onError` opens its page at
  // once, before the link is back.
  expect([game.state, game.hud.current, game.online.match, isUnhidden(elById('mp-room'))]).toEqual([
    'menu',
    'mp',
    null,
    true,
  ]);
  await drive.until(({ mp }) => !mp.reconnecting, 5);
  const { proom } = game.mp;
  // After the reconnect Ana is free and still host, while Caio is busy with the race that she has
  // lost.
  expect(proom).toMatchObject({ room, host: proom?.me, players: [{ name: 'Ana' }, { name: 'Caio', busy: true }] });
});

test('a race that has run its course while the page slept does not begin', async () => {
  const { game, backEnd, server } = headless();
  Object.assign(game.queue.prefs, { mode: 'survival', size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  await headless().advance(0.5);
  const rival = await rivalIn('survival', 0);
  // Only the server's clock moves here, a second at a time, and no frame of the page is drawn. The
  // rival crashes after eleven of the fifty seconds, so the race is decided while Ana's page has
  // not begun it.
  for (let seconds = 0; seconds < 50; seconds++) {
    backEnd.advance(1000);
    server.tick();
    if (seconds === 10) rival.done('crash');
  }
  expect(rival.last('standings')?.over).toBe(true);
  await headless().advance(10);
  // The page gets the final standings in the state 'menu', and `missRace` drops the match instead
  // of letting the start timer begin it. There is no lobby behind this race, so the queue's form
  // is what remains.
  expect([game.state, game.online.match, game.hud.current]).toEqual(['menu', null, 'mp']);
  expect(isUnhidden(elById('mp-form'))).toBe(true);
});

test('back from the way into a free roam ends it', async () => {
  const { game } = headless();
  await game.screens.online.warm();
  Object.assign(game.queue.prefs, { mode: 'free', size: 8 });
  game.commands.openOnline();
  enterQueue(game);
  elById('mp-back').click();
  // Unlike the search for a race, this one is not folded: nothing stays minimised and nothing is
  // searched for.
  expect([game.hud.current, game.queue.queueMin, game.mp.searching]).toEqual(['menu', null, false]);
});

test('whoever signs out gives up what they waited for: a search, also a folded one, or a race in a lobby', async () => {
  const { game } = headless();
  // Kept here because signing out takes it from the account, and each round has to sign in anew.
  const { token } = game.account;
  await game.screens.online.warm();
  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  const search = async () => {
    enterQueue(game);
    // 1 is the open state of a WebSocket, so the sign-out meets a live connection and not one
    // still being made.
    await headless().until(({ mp }) => mp.ws?.readyState === 1);
  };
  const fold = async () => {
    await search();
    elById('mp-back').click();
    expect(game.queue.queueMin).toBe('mp');
  };
  // Hides the helper of the same name above: here Ana is alone in the lobby, as no friend is
  // needed.
  const openLobby = async () => {
    enterRace(game, 'finish', { act: 'create', pw: 'abcd', name: 'Turma' });
    await headless().until(({ mp }) => mp.proom, 3);
  };
  // Each round signs in, begins one kind of wait and signs out. The same three values must be
  // empty at once after `clear`, with no frame in between.
  for (const wait of [search, fold, openLobby]) {
    game.account.token = token;
    await refresh(game.account);
    game.commands.openOnline();
    await wait();
    clear(game.account);
    expect([game.queue.queueMin, game.mp.searching, game.mp.proom]).toEqual([null, false, null]);
    game.commands.toMenu();
  }
});
