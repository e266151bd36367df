// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { installPage } from '../../../tests/support/game/page';
import { LiveBoard } from './LiveBoard';
import { updateMpBoard } from './liveBoardFeed';

const ME = 1;

// The board folds by itself after a time, so the tests move the clock by hand.
beforeEach(() => {
  vi.useFakeTimers();
  // A phone that lies.
  vi.stubGlobal('matchMedia', (query: string) => ({ matches: query.includes('max-height') }));
  installPage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A race over 5 km. The others are as far along the road as told, and the player at 1,000 m. */
function race(others: readonly number[], mode: 'compact' | 'hidden' = 'compact') {
  const silence = vi.fn();
  const board = new LiveBoard(mode, silence);
  // Only player 2 has a voice. `isSilenced` reads the field at each call, so a test silences
  // somebody by setting `silenced`.
  const chat = { silenced: 0, hasVoice: (id: number) => id === 2, isSilenced: (id: number) => id === chat.silenced };
  // Ids begin at 2, after the player's own: the first distance belongs to P2, the second to P3.
  const cars = others.map((showD, n) => ({ id: n + 2, name: `P${n + 2}`, entry: {}, showD, st: 'run' }));
  const online = {
    mode: 'finish',
    match: { id: ME, goal: 5000, players: [{ id: ME }] },
    mpBoardTimer: 0,
    mpOut: false,
    myFinalD: 0,
    mpStandings: [] as { id: number; out: boolean; finished?: boolean }[],
  };
  // The stub holds just a part of a Game, hence the cast in `update`. The name contains a tag, to
  // show that names are written as text and not as markup.
  const game = {
    online,
    state: 'running',
    run: { distance: 1000, startOffset: -10 },
    remotes: { cars },
    account: { user: { name: '<i>Ana' } },
    freeRoam: { crown: { rule: { holder: null } } },
    spectate: { specD: -1 },
    screens: { liveBoard: { inst: board } },
    voice: { room: { inst: undefined as object | undefined } },
  };
  const el = elById('mp-board');
  // Feeds the board once and returns its rows as text, cells joined by a space, without the line
  // that unfolds it.
  const update = () => {
    updateMpBoard(game as unknown as Game, 1);
    const lines = [...el.querySelectorAll('.row:not(.more)')];
    return lines.map(({ children }) => [...children].map(({ textContent }) => textContent).join(' '));
  };
  // A selector that finds nothing is passed over silently; a missing button shows only in what is
  // expected afterwards.
  const press = (selector: string) => el.querySelector<HTMLElement>(selector)?.click();
  return { board, game, online, el, update, press, chat, silence };
}

test('the board follows the race: who drives before who is out, and the player in any place', () => {
  // P3 is level with the player at 1,000 m, and the player is placed before them.
  const { game, online, el, update } = race([1250, 1000, 640, 900, 1100]);
  expect(update()).toEqual(['1 P2 +250 m', '2 P6 +100 m', '3 <i>Ana 1,00 km']);
  // The start offset counts too: 5000 - (1000 + 10) leaves 3,990 m.
  expect(el.querySelector('.goal')?.textContent).toBe('Chegada em 3,99 km');
  // P2 is out without finishing and falls behind those who still drive, though 1,250 m is the
  // longest way. P6 has finished and keeps the lead.
  online.mpStandings = [
    { id: 2, out: true },
    { id: 6, out: true, finished: true },
  ];
  expect(update()).toEqual(['1 P6 +100 m', '2 <i>Ana 1,00 km', '3 P3 +0 m']);
  game.run.distance = 500;
  // At 500 m the player is 5th. P4, who is 4th with 640 m, is left out, and the player's row
  // carries `cut` to mark the jump.
  expect(update()).toEqual(['1 P6 +600 m', '2 P3 +500 m', '3 P5 +400 m', '5 <i>Ana 500 m']);
  expect(el.querySelector('.me.cut')).not.toBeNull();
  game.state = 'spectating';
  // For a spectator the leader's row gives the distance driven instead of a gap to the player.
  expect(update()[0]).toBe('1 P6 1,10 km');
  expect(el.querySelector('i')).toBeNull();
});

test('a touch opens the board for a while, and folds it into the place of the player', () => {
  // Seven drivers with the player 3rd: three rows leave +4, the opened board shows four and leaves
  // +3.
  const { board, el, update, press } = race([1250, 1100, 640, 900, 800, 700]);
  expect(update()).toHaveLength(3);
  press('.row');
  expect([update().length, el.querySelector('.more')?.textContent]).toEqual([4, '+3 · Fechar']);
  vi.advanceTimersByTime(7000);
  expect([update().length, el.querySelector('.more')?.textContent]).toEqual([3, '+4']);
  press('.mp-hide');
  expect([update().length, el.textContent]).toEqual([0, '3º/7']);
  press('.mp-chip');
  expect(update()).toHaveLength(3);

  // In hidden mode the chip is the resting state: a press opens the rows, and they fold back into
  // it by themselves.
  board.setBoardMode('hidden');
  expect(el.textContent).toBe('3º/7');
  press('.mp-chip');
  expect(update()).toHaveLength(3);
  vi.advanceTimersByTime(5000);
  expect(el.textContent).toBe('3º/7');
  board.clear();
  expect(isUnhidden(el)).toBe(false);
});

test('what one match has unfolded is folded in the next, and a passenger reads the place of their driver', () => {
  const { board, game, update, press, el } = race([1250, 1100, 640, 900]);
  update();
  press('.row');
  board.clear();
  vi.advanceTimersByTime(7000);
  expect(update()).toHaveLength(3);

  // A passenger has no car of their own, so the place is that of P3, the watched driver: 1,100 m
  // is 2nd of four.
  Object.assign(game.online, { carless: true });
  Object.assign(game.remotes, { watchId: 3 });
  board.setBoardMode('hidden');
  update();
  expect(el.textContent).toBe('2º/4');
  // With P3 gone there is nobody to take the place from, and a dash stands for it.
  game.remotes.cars.splice(1, 1);
  update();
  expect(el.textContent).toBe('–/3');
});

test.each(['compact', 'hidden'] as const)('an open board (%s) silences a voice, and stays open', (mode) => {
  const { game, update, press, el, chat, silence } = race([1250, 1100], mode);
  game.voice.room.inst = chat;
  update();
  // Only the hidden board has a chip to press; for the compact one this does nothing, and both go
  // on from the same state.
  press('.mp-chip');
  expect([el.querySelector('.mp-voice'), el.querySelector('.more')?.textContent]).toEqual([null, 'Vozes']);
  press('.more');
  update();
  vi.advanceTimersByTime(5000);
  press('.mp-voice');
  // The callback is a mock and silences nobody, so the test sets the outcome itself. Ten seconds
  // have then passed since the board was opened, but the press halfway kept it open.
  chat.silenced = 2;
  vi.advanceTimersByTime(5000);
  update();
  expect(silence).toHaveBeenCalledExactlyOnceWith(2);
  expect(el.querySelector('.mp-voice.off')?.getAttribute('aria-label')).toBe('Ouvir P2');
});
