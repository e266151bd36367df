/*
 * Runs the news notices of levels and cars against the real notice queue, with fake timers and
 * bare objects in place of a game. One test lets news pile up while the lobby is busy or belongs
 * to another player, and the other checks the toast shown to a party.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { setNoticeQueueOn } from '@/lobby/noticeQueue';
import { LevelNews } from './LevelNews';

vi.mock('@/core/gameQueries', async (original) => ({
  ...(await original<object>()),
  // Reads just these two fields, so the small objects below can stand in for a game.
  isMenuFree: ({ state, siege }: Game) => state === 'menu' && !siege.squadOpen,
}));

// The hud handed in is itself the array, so a toast ends up as a string in it.
vi.mock('@/hud/race/Notices', () => ({ showToast: (toasts: string[], text: unknown) => toasts.push(String(text)) }));

afterEach(() => vi.useRealTimers());

it('joins the levels and the cars of two runs when no popup could show between them', () => {
  vi.useFakeTimers();
  setNoticeQueueOn(true);
  const siege = { squadOpen: false };
  const game = { state: 'menu', account: { playerKey: 'ana' }, siege } as unknown as Game;
  const news = new LevelNews();
  const shown: unknown[] = [];
  const tell = (from: number, model: string) => {
    const common = { player: 'ana', keep: () => {}, show: (what: unknown) => shown.push(what) };
    news.level.tell(game, { ...common, what: { from, to: from + 1, credited: 0 } });
    news.cars.tell(game, { ...common, what: [model] });
  };
  // Offered to the queue at once, but its popup waits for a timer, and by then the state is
  // "running".
  tell(4, 'hachi');
  Object.assign(game, { state: 'running' });
  vi.advanceTimersByTime(60_000);
  tell(5, 'kaze');
  // Somebody else has signed in meanwhile.
  Object.assign(game, { state: 'menu', account: { playerKey: 'bia' } });
  vi.advanceTimersByTime(10_000);
  expect(shown).toEqual([]);
  Object.assign(game, { account: { playerKey: 'ana' } });
  vi.advanceTimersByTime(10_000);
  // One popup with both models: the second tell found the first still waiting and joined it. The
  // cars have prio 55 against 50 for the level.
  expect(shown).toEqual([['hachi', 'kaze']]);
});

it('is told at once among friends, where no popup opens', () => {
  const toasts: string[] = [];
  const hud = Object.assign(toasts, { current: 'menu' });
  const game = { state: 'menu', account: { playerKey: 'ana' }, siege: { squadOpen: true }, hud } as unknown as Game;
  const keep = vi.fn();
  new LevelNews().cars.tell(game, { player: 'ana', keep, show: () => {}, what: ['kaze'] });
  expect([toasts.length, toasts[0], keep.mock.calls.length]).toEqual([
    1,
    expect.stringContaining('Novo carro liberado!'),
    1,
  ]);
});
