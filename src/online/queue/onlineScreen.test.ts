// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { guestName } from '@/account/guestName';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { PartyClient } from '@/group/party/link/PartyClient';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { installPage } from '../../../tests/support/game/page';
import { pressAt } from '../../../tests/support/game/pageWords';
import type { PrivateRoom } from '../relay/relayRecords';
import { QueueBar } from './bar/QueueBar';
import { MultiplayerUi } from './MultiplayerUi';
import { OnlineQueue } from './OnlineQueue';
import { PrivateRoomDialog } from './privateRoom/PrivateRoomDialog';
import { enterFree, enterQueue, enterRace } from './queueEntry';

// Runs the online screen, the private room dialog and the bar of a folded search against a real
// page, with a faked clock and a faked server answer. The ways into a queue or room are mocked, so
// the tests check what they are called with and no search is ever started. Each test builds its
// own game with play, presses buttons or moves the clock, and then reads the texts on the page.
vi.mock('./queueEntry', () => ({ enterQueue: vi.fn(), enterRace: vi.fn(), enterFree: vi.fn() }));

const launch = { classico: true, racha: true };
/**
 * 40 drivers and 9 waiting are more than a room holds, so that the form has to cut both numbers.
 */
const stats = { ok: true, free: 40, queue: { 'finish-4': 9 }, restartAt: 0, restartIn: 0, launch };

beforeEach(() => {
  // The fake clock also drives Date.now, which the bar's time is worked out from.
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => Response.json(stats));
  // A name or choice kept by one test must not reach the next.
  localStorage.clear();
  applyLaunch(launch);
  installPage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function play() {
  const queue = new OnlineQueue();
  const game = {
    queue,
    hud: { screens: {}, current: 'mp' },
    account: { user: null },
    look: { model: 'aero' },
    mp: { queueEst: -2 },
    party: new PartyClient(),
    screens: { ranked: { warm: async () => {} } },
  };
  // The cast hides that this is only a part of a Game. Code under test that reads another field
  // finds undefined, so a test that needs more adds it.
  return { game: game as unknown as Game, queue };
}

const text = (id: string) => elById(id).textContent;
const shown = (...ids: string[]) => ids.filter((id) => isUnhidden(elById(id)));

function type(id: string, value: string): void {
  const field = elById<HTMLInputElement>(id);
  field.value = value;
  // Setting a value by script fires no event, so the input handlers need this one.
  field.dispatchEvent(new Event('input'));
}

test('the form counts who is there, follows the switches, and names a nameless guest', async () => {
  const { game, queue } = play();
  const ui = new MultiplayerUi(game);
  ui.showForm();
  pressAt('[data-mode="racha"]');
  pressAt('[data-size="4"]');
  // The first count waits 200 ms. The async form also lets the awaited status arrive before the
  // labels are read.
  await vi.advanceTimersByTimeAsync(200);
  const labels = [...document.querySelectorAll('#mp-modes small')].map(({ textContent }) => textContent);
  // Only finish has players at size 4: its 9 are cut to 4, and the 40 on the free road to 16.
  expect(labels).toEqual(['16/16 na sala', '0/4 na fila', '4/4 na fila', '0/4 na fila']);

  // Racha was the chosen mode, so with its switch off the button must go and the choice must fall
  // back to finish.
  applyLaunch({});
  expect([queue.prefs.mode, shown('mp-mode-racha')]).toEqual(['finish', []]);
  pressAt('#mp-queue');
  // The name field was left empty, so entering the queue had to make a name up and store it.
  expect(guestName()).toMatch(/^Piloto\d{3}$/);
  expect(enterQueue).toHaveBeenCalledExactlyOnceWith(game);
});

test('a search tells a lone player to confirm, and keeps its mode when the relay only counts', () => {
  const { game } = play();
  const ui = new MultiplayerUi(game);
  // The relay's count of 0 must still read as 1, for the player who is waiting.
  ui.showSearching({ n: 0, size: 2, mode: 'survival' });
  expect([text('mp-count'), text('mp-ready-text')]).toEqual(['1 de 2 na pista', 'Confirme para largar sozinho agora']);
  // This update carries no mode; the text must go on naming the one from the call before.
  ui.showSearching({ n: 2, size: 2, ready: 1, meReady: true });
  expect(text('mp-search-text')).toMatch(/^Clássico\./);
  expect([text('mp-ready'), elById('mp-slots').querySelectorAll('.on').length]).toEqual([
    'Confirmado · toque para desfazer',
    2,
  ]);
  // A text of its own replaces the description of the mode, and a way into a free room offers
  // neither confirming nor folding away.
  ui.showSearching({ n: 1, size: 8, mode: 'free', text: 'Criando a sala privada…' });
  expect([text('mp-search-text'), shown('mp-ready', 'mp-ready-text', 'mp-min')]).toEqual([
    'Criando a sala privada…',
    [],
  ]);
  ui.showError('Caiu');
  expect(shown('mp-form', 'mp-search', 'mp-error')).toEqual(['mp-form', 'mp-error']);
});

/**
 * The index serves as id, so Ana is player 0 and the only host.
 */
const [ana, bia, caio] = ['Ana', '<b>Bia', 'Caio'].map((name, id) => ({ id, name, host: id === 0, busy: false }));

// canStart means a button that is both shown and enabled. The lone host sees it disabled, and the
// plain guest doesn't see it. In the last row host 9 is not among the players, so a waiting guest
// takes over.
test.each<[who: string, room: Pick<PrivateRoom, 'host' | 'me' | 'players'>, canStart: boolean, hint: RegExp]>([
  ['the host', { host: 0, me: 0, players: [ana, bia] }, true, /^2 pilotos prontos/],
  ['a lone host', { host: 0, me: 0, players: [ana] }, false, /^Mande o código/],
  ['a guest', { host: 0, me: 1, players: [ana, bia] }, false, /^Esperando Ana começar a corrida\.$/],
  [
    'a guest of a host who still races',
    { host: 0, me: 1, players: [{ ...ana, busy: true }, bia, caio] },
    true,
    /1 piloto ainda/,
  ],
  ['a guest of nobody', { host: 9, me: 1, players: [bia, caio] }, true, /^2 pilotos prontos/],
])('in a private lobby %s may start, or is told why not', (_who, room, canStart, hint) => {
  const { game } = play();
  new MultiplayerUi(game).showRoom({ ...room, name: 'Turma', code: '7K2QF9', mode: 'finish', max: 8 } as PrivateRoom);
  const start = elById<HTMLButtonElement>('mproom-start');
  expect(isUnhidden(start) && !start.disabled).toBe(canStart);
  expect(text('mproom-hint')).toMatch(hint);
});

test('the dialog lets no invalid room through, and cleans what it does', () => {
  const { game, queue } = play();
  // The dialog takes its mode from the online screen, and this is the mode that enterRace must get
  // below.
  queue.prefs.mode = 'racha';
  const dialog = new PrivateRoomDialog(game);
  dialog.openCreate();
  // Too short, with a space inside, and one letter too long; each must leave the dialog with its
  // error and enter nothing.
  for (const password of ['abc', 'com espaço', 'a'.repeat(13)]) {
    type('priv-pw', password);
    pressAt('#priv-create-go');
    expect(text('priv-error')).toMatch(/^A senha precisa/);
  }
  // Letters with accents count as letters, and four of them are enough.
  type('priv-pw', 'maçã');
  type('priv-name', ' <Turma> da "madrugada" de sexta ');
  pressAt('#priv-create-go');
  // The brackets and quotes go first, then the outer spaces, and what is left is cut to 20
  // characters, in the middle of the last words.
  const room = expect.objectContaining({ pw: 'maçã', name: 'Turma da madrugada d' });
  expect(enterRace).toHaveBeenCalledExactlyOnceWith(game, 'racha', room);

  dialog.openJoin({ code: '', message: 'Senha errada.' });
  expect(text('priv-error')).toBe('Senha errada.');
  // Small letters, a hyphen, and o and i among the digits must still come out as room 33. The
  // missing password is reported next, which shows that the code was accepted.
  type('priv-code', 'o0o-0i1x');
  pressAt('#priv-join-go');
  expect(text('priv-error')).toBe('Digite a senha da sala.');
  type('priv-jpw', 'noite47');
  pressAt('#priv-join-go');
  expect(enterFree).toHaveBeenCalledExactlyOnceWith(game, { room: 33, priv: { act: 'join', pw: 'noite47' } });

  // Clears the fields of both forms, also those of the tab that isn't open.
  dialog.forgetPlayer();
  dialog.openJoin();
  expect(['priv-code', 'priv-jpw', 'priv-pw'].map((id) => elById<HTMLInputElement>(id).value)).toEqual(['', '', '']);
});

test('the bar of a folded search counts, says how it ended and goes', () => {
  const { game, queue } = play();
  const bar = new QueueBar(game);
  // The bar's tick calls queueTick, which reaches back to the bar through the screens and looks at
  // the match.
  Object.assign(game, { screens: { queueBar: { ui: bar } }, online: { match: null } });
  Object.assign(queue, { queueMin: 'mp' });
  // Otherwise the first tick would take the search for ended.
  Object.assign(game.mp, { searching: true });
  // Nothing is shown yet, so there is no bar in which to tell of a loss.
  bar.lost('A conexão caiu');
  expect(bar.visible).toBe(false);
  // The minutes run on past 60 and don't turn into hours.
  bar.show(Date.now() - 75 * 60_000);
  expect(text('qbar-clock')).toBe('75:00');
  game.mp.queueEst = 44;
  vi.advanceTimersByTime(1000);
  expect(text('qbar-clock')).toBe('75:01 · menos de 1 min');

  bar.lost('A conexão caiu');
  vi.advanceTimersByTime(1000);
  // Comes one second into the 3.2 seconds of the ending. The old timer had 2.2 seconds left, so
  // the 4 seconds below would hide the bar if show didn't cancel it.
  bar.show();
  vi.advanceTimersByTime(4000);
  expect([bar.visible, text('qbar-end')]).toEqual([true, '']);
  // The next tick finds the bar folded but nothing searching, and ends it by itself.
  Object.assign(game.mp, { searching: false });
  vi.advanceTimersByTime(1000);
  expect(text('qbar-end')).toBe('Busca encerrada');
  vi.advanceTimersByTime(3200);
  expect([bar.visible, document.documentElement.classList.contains('qbar-on')]).toEqual([false, false]);
});
