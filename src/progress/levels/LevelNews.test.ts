import { afterEach, expect, it, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { setNoticeQueueOn } from '@/lobby/noticeQueue';
import { LevelNews } from './LevelNews';

vi.mock('@/core/gameQueries', async (original) => ({
  ...(await original<object>()),
  isMenuFree: ({ state }: Game) => state === 'menu',
}));

afterEach(() => vi.useRealTimers());

it('joins the levels and the cars of two runs when no popup could show between them', () => {
  vi.useFakeTimers();
  setNoticeQueueOn(true);
  const game = { state: 'menu', account: { playerKey: 'ana' } } as unknown as Game;
  const news = new LevelNews();
  const shown: unknown[] = [];
  const tell = (from: number, model: string) => {
    const common = { player: 'ana', keep: () => {}, show: (what: unknown) => shown.push(what) };
    news.level.tell(game, { ...common, what: { from, to: from + 1, credited: 0 } });
    news.cars.tell(game, { ...common, what: [model] });
  };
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
  expect(shown).toEqual([['hachi', 'kaze']]);
});
