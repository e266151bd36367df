// The squad's lobby in the whole game, on the real back end: friends gather, go somewhere together, and come back.
import { beforeAll, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { showScreen } from '@/hud/Hud';
import { closeMp, enterRace } from '@/online/queue/queueEntry';
import { PartyService } from '../../../server/group/party/PartyService';
import { logRun } from '../../../server/runs/runLog';
import { TestMember } from '../../../server/testing/TestMember';
import type { TestPlayer, TestServer } from '../../../server/testing/TestServer';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { wordsAt } from '../../../tests/support/game/pageWords';
import { send } from '../party/link/partyLink';
import { playCasual } from '../ranked/rankedQueue';
import { ConvoyCall } from './lobby/ConvoyCall';
import { openGroup } from './squadLobbyFlow';
import { squadModeCaption, squadRoomSize, squadSizeWord } from './squadModes';

/**
 * One game and one back end serve the whole run, so the tests depend on their order: the party
 * made in the first lobby test is joined again by its code in the next two.
 */
const headless = useHeadlessGame({ account: 'Ana' });
const game = () => headless().game;
let beto: TestPlayer;

/** The main button counts a press only when its meaning has stood for a moment. */
async function press(id: string): Promise<void> {
  // The element is looked up after the wait, so a button that was redrawn in the meantime is still
  // the one that gets the click.
  await headless().advance(1);
  elById(id).click();
}

/** Ana makes a party, and Beto comes in. */
async function gather(): Promise<TestMember> {
  const drive = headless();
  game().screens.squad.inst?.openInvite();
  // Opening the invitation is what creates the party, and Beto can only join once it has a code.
  await drive.until(({ party }) => party.inParty);
  elById('sq-sheet-close').click();
  const friend = new TestMember(drive.backEnd, beto).send({ t: 'join', code: game().party.code });
  await drive.until(({ party }) => party.online.length === 2);
  return friend;
}

/** All are ready, and the leader gives the order. */
async function start(mode: string, friend: TestMember): Promise<void> {
  await press('sq-mode');
  await press(`sq-m-${mode}`);
  friend.send({ t: 'ready', on: true });
  // The leader's button reads "Esperando" until the friend's ready has come back through the
  // server; a press before that would not start anything.
  await headless().until(() => wordsAt('#sq-main') === 'Iniciar');
  await press('sq-main');
}

/** Without a few races behind them nobody gets into a ranked duel. */
function driveSomeRaces(server: TestServer, name: string): void {
  const accountId = server.idOf(name);
  const run = { distance: 1000, seconds: 30, nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 };
  // Three runs with the start times 1, 2 and 3 count as three separate races.
  for (let startedAt = 1; startedAt <= 3; startedAt++) {
    logRun(server.backEnd, { ...run, mode: 'classic', model: 'falke', accountId, startedAt }, 0);
  }
}

beforeAll(async () => {
  const drive = headless();
  beto = await drive.backEnd.signUp('Beto');
  for (const screen of ['squad', 'online', 'partyInvites'] as const) {
    await drive.clock.runUntil(drive.game.screens[screen].warm());
  }
  // A module is loaded once and then cached, so the lobby's own import of the stage finds it there
  // already.
  await import('./scene/squadStage');
});

test('a caption tells the team, the room and who goes', () => {
  const told = (['ranked', 'survival', 'free', 'private'] as const).map((mode) => {
    const { title, word, sub } = squadModeCaption(mode, 3);
    return `${title} ${word}, ${sub}`;
  });
  expect(told).toEqual([
    'Ranqueada Trio, 3x3 · vale PR',
    'Sobrevivência Trio, sala de 8',
    'Pista livre Trio, o grupo entra junto',
    'Sala privada Trio, só o grupo na sala',
  ]);
  // Sizes outside the range are expected to fall on its ends, 0 on Solo and 9 on Squad, and a
  // broken one is rounded: 2.6 gives Trio.
  expect([0, 2.6, 9].map(squadSizeWord)).toEqual(['Solo', 'Trio', 'Squad']);
  expect([squadRoomSize('ranked', 6), squadRoomSize('free', 2)]).toEqual([4, 0]);
});

test('after a reload whoever has called a convoy has to wait, though they sign in later; the next player has not', () => {
  const { account } = game();
  const { user } = account;
  // The wait is stored with the caller's name in small letters and its end, here a minute ahead,
  // just as a reload would find it.
  localStorage.setItem('corvena.cbAt', JSON.stringify({ n: 'ana', u: Date.now() + 60_000 }));
  const convoy = new ConvoyCall(
    game(),
    () => 'free',
    () => {},
  );
  account.user = null;
  // A tick while nobody is signed in must not throw the stored wait away, as it has to hold again
  // once Ana is back.
  convoy.tick();
  account.user = user;
  expect(String(convoy.html())).toContain('De novo em');
  account.user = user && { ...user, id: undefined, name: 'Bia' };
  expect(String(convoy.html())).not.toContain('De novo em');
  // Later tests go on with the same account and storage, so both are put back.
  account.user = user;
  localStorage.removeItem('corvena.cbAt');
});

test('a friend who joins opens the lobby; the leader waits for them, and both go to the road and back', async () => {
  const drive = headless();
  elById('btn-squad').click();
  // The plain siege can occupy the same place behind the menu; a scene that has `squad` shows that
  // the squad's own one is standing there.
  await drive.until(({ siege }) => siege.cercoOn && siege.cerco?.scene.squad !== undefined);
  const friend = await gather();
  await drive.until(() => wordsAt('#sq-main') === 'Esperando');
  expect(isUnhidden(elById('sq-lobby'))).toBe(true);
  await press('sq-mode');
  // A click beside the picker closes it and takes it out of the page, so it has to be opened
  // afresh for the real choice.
  elById('menu').click();
  expect(document.getElementById('sq-picker')).toBeNull();
  await press('sq-mode');
  await press('sq-m-free');
  await drive.until(() => friend.party?.sel?.mode === 'free');
  friend.send({ t: 'ready', on: true });
  await drive.until(() => wordsAt('#sq-main') === 'Iniciar');
  await press('sq-main');
  await drive.until(({ online }) => online.match?.mode === 'free');
  await drive.until(() => friend.last('go')?.room !== undefined);
  // Leaving for the road closes the lobby, and both must have been sent to the same room.
  expect([game().siege.squadOpen, friend.last('go')?.room]).toEqual([false, game().online.match?.room]);
  game().commands.toMenu();
  expect(game().siege.squadOpen).toBe(true);
});

test('a queue folds away over the cars, and whoever cancels it lets all go', async () => {
  const drive = headless();
  const friend = new TestMember(drive.backEnd, beto).send({ t: 'join', code: game().party.code });
  await press('sq-mode');
  await press('sq-m-finish');
  // Ana has just come back from the road, and the party counts her as busy until the server has
  // heard of it.
  await drive.until(({ party }) => party.me?.busy === false);
  friend.send({ t: 'ready', on: true });
  await drive.until(() => wordsAt('#sq-main') === 'Iniciar');
  await press('sq-main');
  await drive.until(({ queue }) => queue.queueMin === 'mp');
  await drive.until(() => wordsAt('#sq-main') === 'Cancelar');
  expect([game().hud.current, game().siege.squadOpen, friend.last('go')?.mode]).toEqual(['menu', true, 'finish']);
  // The friend calls it off here, not the leader: a cancel from either side has to end the
  // leader's search as well.
  friend.send({ t: 'cancel' });
  await drive.until(({ queue, mp }) => queue.queueMin === null && !mp.searching);
  expect([game().siege.squadOpen, game().party.partyGo]).toEqual([true, null]);
});

test('a ranked search is refused, then called off; a private room tells the others its password', async () => {
  const drive = headless();
  const friend = new TestMember(drive.backEnd, beto).send({ t: 'join', code: game().party.code });
  await start('ranked', friend);
  // Ana has no races yet, so her own game turns the search down, and Beto is told by a cancel in
  // her name.
  await drive.until(() => friend.last('cancel')?.by === 'Ana');
  expect([game().party.partyGo, game().siege.squadOpen]).toEqual([null, true]);

  driveSomeRaces(drive.backEnd, 'Ana');
  // The refusal above left a cancel among Beto's frames. With them emptied, the check further down
  // can prove that changing to a casual race sends none.
  friend.frames.length = 0;
  await start('ranked', friend);
  await drive.until(({ queue }) => queue.queueMin === 'rk');
  expect(friend.last('go')).toMatchObject({ mode: 'ranked', size: 2, n: 2 });
  // With nobody of their level there, all of them turn to a casual race.
  playCasual(game());
  await drive.until(({ queue }) => queue.queueMin === 'mp');
  expect([friend.last('go')?.mode, game().mp.lastQueue?.mode, friend.last('cancel')]).toEqual([
    'finish',
    'finish',
    undefined,
  ]);
  await drive.until(() => wordsAt('#sq-main') === 'Cancelar');
  await press('sq-main');
  await drive.until(({ mp, queue }) => !mp.searching && queue.queueMin === null);
  await drive.until(() => friend.last('cancel')?.by === 'Ana');

  await start('private', friend);
  await drive.until(() => friend.last('go')?.room !== undefined);
  expect(friend.last('go')).toMatchObject({ mode: 'private', pw: expect.stringMatching(/^[a-z2-9]{8}$/) });
  // The private room is left and the squad's lobby brought back, since the next test reads its
  // main button.
  closeMp(game());
  openGroup(game());
});

test('a kick and a restarted server leave nobody in a dead party', async () => {
  const drive = headless();
  const { party } = game();
  const { backEnd } = drive.backEnd;
  // A fresh service knows none of the old parties, as after a restart. Closing the socket then
  // makes the client connect again and find that its party is gone.
  Object.assign(backEnd, { parties: new PartyService(backEnd) });
  party.line.socket?.close();
  await drive.until(() => !party.inParty);
  await drive.until(() => wordsAt('#sq-main') === 'Jogar');

  const host = new TestMember(drive.backEnd, beto).send({ t: 'create' });
  elById('sq-lobby').querySelector<HTMLElement>('.sq-plus')?.click();
  elById<HTMLInputElement>('sq-code').value = host.party?.code ?? '';
  // Unlike `submit()`, `requestSubmit()` fires the submit event, so the form's own handler gets
  // the code.
  elById('sq-code').closest('form')?.requestSubmit();
  await drive.until(() => party.online.length === 2);
  await drive.until(() => wordsAt('#sq-main') === 'Estou pronto');
  // Beto made this party and leads it, which is why Ana's button offered "Estou pronto" and why he
  // may send her away.
  host.send({ t: 'kick', id: party.state?.me ?? 0 });
  await drive.until(() => !party.inParty);
  await drive.until(() => wordsAt('#sq-main') === 'Jogar');
});

test('over the results the friends say that they are ready, and "again" leads back to the cars', async () => {
  const drive = headless();
  await drive.clock.runUntil(game().screens.results.warm());
  const friend = await gather();
  // The state is set by hand to reach the results without driving a race.
  Object.assign(game(), { state: 'gameover' });
  showScreen(game().hud, 'mpresults');
  // The leader counts as ready without saying so, which makes it 1 of 2 before Beto has answered.
  await drive.until(() => wordsAt('#mpr-squad p') === '1 de 2 prontos para jogar de novo com o grupo · Esperando Beto');
  friend.send({ t: 'ready', on: true, sq: 1 });
  await drive.until(() => wordsAt('#mpr-squad p') === '2 de 2 prontos para jogar de novo com o grupo');
  await press('mpr-again');
  expect([game().state, game().siege.squadOpen]).toEqual(['menu', true]);
  await drive.until(() => isUnhidden(elById('sq-lobby')));
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape' }));
  expect(game().siege.squadOpen).toBe(false);

  // Whoever follows somebody else has a button for it, and is ready until something else begins.
  const { party } = game();
  // With the lead handed to Beto, Ana is now the follower, and the results offer her the ready
  // button.
  send(party, { t: 'lead', id: party.others[0].id });
  Object.assign(game(), { state: 'gameover' });
  showScreen(game().hud, 'mpresults');
  await drive.until(() => document.getElementById('mpr-squad-ready') !== null);
  await press('mpr-squad-ready');
  await drive.until(() => party.me?.ready && !party.me.busy);
  expect(game().state).toBe('menu');
  enterRace(game(), 'finish', { act: 'create', pw: 'abcd' });
  // Entering a private room withdraws the ready she gave before; the start below depends on that.
  await drive.until(({ mp }) => mp.proom && !party.me?.ready);
  friend.send({ t: 'start', mode: 'free', only: 'ready' });
  // Nothing is expected to happen, so there is no change to wait for. Time simply passes, in which
  // a wrong order to go could have pulled her out of her room.
  await drive.advance(1);
  expect(game().mp.proom).not.toBeNull();
  closeMp(game());
});
