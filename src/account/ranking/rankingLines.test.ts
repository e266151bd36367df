/*
 * Checks the wording of the player's own line against a full board, and the season countdown at
 * its limits. Each case of the first test names only the fields in which the player differs from
 * `NEW_PLAYER`.
 */
import { expect, test } from 'vitest';
import { tr } from '@/shell/text/texts';
import type { Board } from './boards';
import { myRankLine, type RankedUser } from './myRankLine';
import { seasonLeftText } from './seasonCard';

const NEW_PLAYER: RankedUser = {
  name: 'Ana',
  nameBlocked: false,
  hideRank: false,
  seasonBest: [],
  best: 0,
  bestChase: 0,
  bestFree: 0,
  odoSeason: 0,
  wins: 0,
};
/**
 * The values fall from 5099 to 5000, so 5,00 km is the mark to pass, and "Piloto 36" stands at 37º
 * with 5063.
 */
const FULL_LIST = Array.from({ length: 100 }, (_, index) => ({ name: `Piloto ${index}`, value: 5099 - index }));

const cases: [Board, Partial<RankedUser> | null, localBest: number, says: string][] = [
  ['solo', null, 1234, 'ranking. O recorde deste aparelho (1,23 km) não está no ranking'],
  ['solo', { hideRank: true, best: 9000 }, 0, 'Você escolheu não aparecer'],
  ['solo', {}, 0, 'Nenhuma corrida sua'],
  ['solo', { best: 4000 }, 0, 'Seu recorde na conta: 4,00 km. Para entrar no top 100 precisa passar de 5,00 km.'],
  ['solo', { best: 6000 }, 0, 'entra no ranking em alguns segundos'],
  ['km', { odoSeason: 6900 }, 0, 'Seus km nesta temporada: 6 km. Entram no ranking na sua próxima corrida.'],
  [
    'chase',
    { name: 'Piloto 36', bestChase: 5063 },
    8000,
    '37º lugar (5,06 km). O recorde deste aparelho (8,00 km) é maior',
  ],
];

test.each(cases)('the own line on %s for %o', (board, user, localBest, says) => {
  // A null user stays null through `&&`, which is how the first case tests a player without an
  // account.
  expect(
    myRankLine(board, FULL_LIST, user && { ...NEW_PLAYER, ...user }, { localBest, homeScreenApp: false }),
  ).toContain(says);
});

test("a season's time left is never less than a minute, and counts begun days", () => {
  const day = 86_400_000;
  // Minutes and hours are rounded down, days up: one millisecond past a full day already reads as
  // 2.
  const texts = [-5, 59_000, 90 * 60_000, day, day + 1].map(seasonLeftText);
  expect(texts).toEqual(['1 min', '1 min', '1 h', tr('rank.ssn.day1'), '2 dias']);
});
