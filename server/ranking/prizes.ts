// The end of a day, a month and a season: the first of each board get their prizes by letter.
import {
  BOARD_NAMES,
  BOARD_ROWS,
  BOARDS,
  type Board,
  DAILY_WINNER,
  PODIUM_PLACES,
  PRIZE_PLACES,
  SEASON_BOARDS,
  type SeasonInfo,
} from '@/account/ranking/boards';
import { monthTagId } from '@/account/tags/boardTags';
import { keysOf } from '@/base/fields';
import { SEASON_TIERS, seasonRecord, seasonReward } from '@/cars/cosmetics/rankingSeasons';
import type { BackEnd } from '../BackEnd';
import { sendLetter } from '../economy/letters';
import { defineReasons } from '../http/reasons';
import { countDeed } from '../progress/achievements/deeds';
import { tellNews } from '../social/feed/news';
import { switchOn } from '../status/switches';
import { MINUTE_MS } from '../time/calendar';
import { type Closing, isClosed } from '../time/closings';
import { giveItem } from '../wallet/items';
import { endedPeriods, keepPlace, mainPeriod, type PeriodKind, topScores } from './scores';

export const PRIZES = [
  { ...SEASON_TIERS.camp, season: 'camp', daily: DAILY_WINNER, monthGold: 3000 },
  { ...SEASON_TIERS.pod, season: 'pod', daily: { gold: 1000, gems: 15, tickets: 5 }, monthGold: 1500 },
  { ...SEASON_TIERS.top, season: 'top', daily: { gold: 300, gems: 5, tickets: 1 }, monthGold: 500 },
] as const;
/** The first season's podiums bring a tag that no later one does. Wins are counted for all time. */
const FIRST_PODIUM = { season: 's1', tag: 'tag:pros1', boards: ['solo', 'chase', 'free', 'wins'] } as const;
/** A run counts for the day on which it began, so the prizes wait for those that were on the road at its end. */
const LATE_RUNS_MS = 15 * MINUTE_MS;
const PODIUM_MASKS = ['av:mask_top1', 'av:mask_top2', 'av:mask_top3'] as const;

const reason = defineReasons({
  'prize.dayTitle': 'Desafio do dia: {place}º lugar',
  'prize.dayText': 'Você terminou o Desafio de {day} em {place}º, com {metres} m. Hoje a pista já é outra!',
  'prize.monthTitle': 'Ranking mensal: {place}º lugar',
  'prize.monthText': 'Você fechou o mês {month} em {place}º no ranking {board}.',
  'prize.seasonTitle': 'Temporada {season}: {place}º lugar',
  'prize.seasonText': 'Você fechou a temporada em {place}º no ranking {board}. Estes itens são seus para sempre.',
});

const prizeOf = (place: number) => PRIZES.find(({ to }) => place <= to) ?? PRIZES[PRIZES.length - 1];

/** "2026-10-31" as "31/10/2026". */
const dateOf = (period: string) => period.split('-').reverse().join('/');

const monthTag = (month: string, place: number) => monthTagId(month, prizeOf(place).season);

/** What the monthly boards show under their list. */
export function monthPrizes(month: string) {
  return PRIZES.map(({ to, label, monthGold }) => ({ label, gold: monthGold, id: monthTag(month, to) }));
}

/** A hidden player is told their place in the challenge like anybody else, so they are paid for it too. */
function closeDay(backEnd: BackEnd, day: string): void {
  const withoutGems = switchOn(backEnd, 'semDiamanteGratis');
  topScores(backEnd, 'daily', day, PRIZE_PLACES, { hiddenToo: true }).forEach(({ accountId, value }, index) => {
    const place = index + 1;
    const { gems, ...others } = prizeOf(place).daily;
    countDeed(backEnd, accountId, 'dailyTops');
    if (place === 1) countDeed(backEnd, accountId, 'dailyFirsts');
    if (place === 1) tellNews(backEnd, accountId, { t: 'rec', board: 'daily', pos: 1, value });
    sendLetter(backEnd, accountId, {
      source: `daily:${day}`,
      title: reason('prize.dayTitle', { place }),
      text: reason('prize.dayText', { place, day: dateOf(day), metres: value }),
      reward: withoutGems ? others : { ...others, gems },
    });
  });
}

/** Every board pays its gold, but only a player's best place brings a tag. */
function closeMonth(backEnd: BackEnd, month: string): void {
  const winners = BOARDS.flatMap((board) => placesOf(backEnd, board, month, PRIZE_PLACES));
  const tagged = new Set<number>();
  for (const { board, accountId, place } of winners.sort((a, b) => a.place - b.place)) {
    sendLetter(backEnd, accountId, {
      source: `month:${month}:${board}`,
      title: reason('prize.monthTitle', { place }),
      text: reason('prize.monthText', { place, month: dateOf(month), board: [BOARD_NAMES[board]] }),
      reward: { gold: prizeOf(place).monthGold, tag: tagged.has(accountId) ? undefined : monthTag(month, place) },
    });
    tagged.add(accountId);
  }
}

function closeSeason(backEnd: BackEnd, id: string): void {
  const season = id.slice(1);
  const placed = keysOf(SEASON_BOARDS).flatMap((board) => placesOf(backEnd, board, id, BOARD_ROWS));
  for (const { board, accountId, place } of placed) {
    keepPlace(backEnd, board, id, accountId, place);
    if (place > PRIZE_PLACES) continue;
    sendLetter(backEnd, accountId, {
      source: `season:${id}:${board}`,
      title: reason('prize.seasonTitle', { place, season }),
      text: reason('prize.seasonText', { place, board: [BOARD_NAMES[board]] }),
      reward: { items: seasonReward(season, prizeOf(place).season)?.items, item: PODIUM_MASKS.at(place - 1) },
    });
  }
  if (id === FIRST_PODIUM.season) rewardFirstPodium(backEnd);
}

function rewardFirstPodium(backEnd: BackEnd): void {
  const { season, tag, boards } = FIRST_PODIUM;
  for (const board of boards) {
    const period = mainPeriod(board, seasonRecord(1).end);
    for (const { accountId } of topScores(backEnd, board, period, PODIUM_PLACES)) {
      giveItem(backEnd, accountId, tag, `season:${season}:${board}`);
    }
  }
}

function placesOf(backEnd: BackEnd, board: Board, period: string, rows: number) {
  return topScores(backEnd, board, period, rows).map(({ accountId }, index) => ({
    board,
    accountId,
    place: index + 1,
  }));
}

/** The season that has just ended, until its prizes have gone out. */
export function closingSeason(backEnd: BackEnd, now: number): SeasonInfo['closing'] {
  const id = endedPeriods(backEnd, 'season', now).find((season) => !isClosed(backEnd, 'season', season));
  return id ? { id, name: seasonRecord(id.slice(1)).name } : undefined;
}

function closing(what: PeriodKind, close: (backEnd: BackEnd, period: string) => void): Closing {
  return { what, due: (backEnd, now) => endedPeriods(backEnd, what, now - LATE_RUNS_MS), close };
}

export const PRIZE_CLOSINGS = [closing('day', closeDay), closing('month', closeMonth), closing('season', closeSeason)];
