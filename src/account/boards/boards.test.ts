// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { FreeRoomBoard } from '@/online/screens/FreeRoomBoard';
import { installPage } from '../../../tests/support/game/page';
import { RankGoalBoard } from './RankGoalBoard';

/** P1 leads, and the last has driven 100 m. */
const ranking = (count: number) =>
  Array.from({ length: count }, (_, n) => ({ name: `P${n + 1}`, value: 100 * (count - n) })).reverse();
const text = (id: string) => elById(id).textContent;

beforeEach(() => {
  // The cheer measures its wait with `performance.now` and ends it with `setTimeout`, so both have
  // to follow the test's clock.
  vi.useFakeTimers();
  installPage();
});
afterEach(() => vi.useRealTimers());

describe('the goal board', () => {
  const shown = () => [text('rg-pos'), ...[...elById('rg-lines').children].map(({ textContent }) => textContent)];

  // With twelve players at 150 m, P11 stands at 200 m: 200 - 150 + 1 leaves 51 m. At 300 m the
  // player only ties with P10, so the place is still 11th and 1 m is missing.
  test.each([
    [12, 150, ['12º', '51 m para passar P11 (11º)', '151 m para o top 10', '1,05 km para o 1º, P1']],
    [12, 300, ['11º', '1 m para passar P10 (10º)', '901 m para o 1º, P1']],
    [12, 1150, ['2º', '51 m para passar P1 (1º)', 'No top 10']],
    [12, 1201, ['1º', 'Você é o 1º do ranking!']],
    [100, 0, ['100+', '101 m para passar P100 (100º)', '9,10 km para o top 10', '10,00 km para o 1º, P1']],
  ])('of %s players, at %s m', (count, metres, expected) => {
    const board = new RankGoalBoard(() => {});
    board.start(ranking(count), null);
    // One second is more than the board's refresh interval of 0.25 s, so this single update is
    // drawn.
    board.update(1, metres);
    expect(shown()).toEqual(expected);
  });

  test('knows the player from the list or from the daily record, and hides when nobody else is on it', () => {
    const board = new RankGoalBoard(() => {});
    // P2's own 200 m leave the list and become the personal best. At 0 m both others are ahead,
    // which makes 3rd place, with 201 m to go to the record.
    board.start(ranking(3), 'P2');
    expect(shown().slice(0, 2)).toEqual(['3º', '201 m para o seu recorde (você é 2º)']);
    // Ana is not among the fifty, so her best and rank come from the daily record. As 500 players
    // are more than the 50 listed, place 51 is only a lower bound and gets a plus.
    board.start(ranking(50), 'Ana', { players: 500, me: { value: 40, pos: 321 } });
    expect(shown().slice(0, 2)).toEqual(['51+', '41 m para o seu recorde (você é 321º)']);
    // The only entry is the player's own, which leaves nobody to chase.
    board.start(ranking(1), 'P1');
    expect(isUnhidden(elById('rank-goal'))).toBe(false);
  });

  test('tells passes from the top 20 on, cheers at most every 800 ms, and keeps its lines between passes', () => {
    const onPass = vi.fn();
    const board = new RankGoalBoard(onPass);
    const sparks = () => elById('rg-burst').childElementCount;
    board.start(ranking(35), null);
    // 150 m passes P35 and makes 35th place: too far down to be told, but worth a cheer of 12
    // sparks.
    board.update(1, 150);
    expect([onPass.mock.calls, sparks()]).toEqual([[], 12]);
    const line = elById('rg-lines').firstElementChild;
    board.update(1, 170);
    // Still 35th, so the very same element must be there, with only its distance rewritten.
    expect(elById('rg-lines').firstElementChild).toBe(line);

    vi.advanceTimersByTime(300);
    // This one update passes everybody else, yet only the name at the new place is told. The
    // telling is immediate; the cheer has 500 ms left to wait, so the old 12 sparks are still
    // there.
    board.update(1, 3501);
    expect([onPass.mock.calls, sparks()]).toEqual([[['P1', 1]], 12]);
    vi.advanceTimersByTime(500);
    // At 700 ms the first burst was cleared, and at 800 ms the waiting cheer for 1st place brought
    // its 18.
    expect(sparks()).toBe(18);
  });
});

describe('the board of free roam', () => {
  // The same sums hold here: tenth of twelve has 300 m, so 201 m are missing at 100 m. P1's own
  // 500 m do not count against P1, who leads from 401 m on.
  test.each([
    [12, 'Ana', 100, 'Top 10 · faltam 201 m'],
    [0, null, 100, 'Crie conta para entrar no top 10'],
    [5, 'Ana', 100, '1º: 500 m numa vida só'],
    [5, 'Ana', 250, 'Você: 4º agora · 1º em 251 m'],
    [5, 'P1', 401, 'Você é o 1º da pista livre!'],
    [5, null, 501, 'Você: 1º agora · crie conta para valer'],
  ])('of %s players, for %s at %s m: %s', (count, name, metres, goal) => {
    const board = new FreeRoomBoard();
    board.start(ranking(count), name);
    board.update(1, metres);
    expect(text('fb-goal')).toBe(goal);
  });

  test('counts the room, and rotates from the tenth to the first and round', () => {
    const board = new FreeRoomBoard();
    board.start(ranking(12), 'Ana');
    // The place is read before each step, so the first one is what `start` shows. Eleven readings
    // cover ten places and the return to the tenth.
    const places = Array.from({ length: 11 }, () => {
      const place = elById('fb-row').firstElementChild?.textContent;
      board.update(3, 0, 20);
      vi.advanceTimersByTime(260);
      return place;
    });
    expect(places.join(' ')).toBe('10º 9º 8º 7º 6º 5º 4º 3º 2º 1º 10º');
    // Twenty in a room of sixteen are written as full, plus four.
    expect([text('fb-room'), elById('fb-room').matches('.is-full')]).toEqual(['Na sala 16/16 +4', true]);
  });
});

test('a name never becomes markup', () => {
  const entries = [{ name: '<img src=x>', value: 900 }];
  new RankGoalBoard(() => {}).start(entries, null);
  new FreeRoomBoard().start(entries, null);
  // No image element means that the name was not parsed; the check below makes sure that it was
  // not simply dropped.
  expect(elById('hud-lcol').querySelector('img')).toBeNull();
  for (const id of ['rg-lines', 'fb-row']) expect(text(id)).toContain('<img src=x>');
});
