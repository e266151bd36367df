// The trail of levels, and the boosts that it brings.
import * as v from 'valibot';
import { brasiliaDay } from '@/base/brasilia';
import type { LevelRow, LevelTable } from '@/progress/levels/levelRecords';
import type { BackEnd } from '../../BackEnd';
import { nonceField } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { switchOn } from '../../status/switches';
import { MINUTE_MS } from '../../time/calendar';
import { accountLevel, levelState, saveAccountLevel, xpOnDay } from './accountLevels';
import { giftsOf, rarityOf } from './levelGifts';
import { HIGHEST_LEVEL, levelStart, XP_DAY } from './xpRules';

const reason = defineReasons({ 'level.noBoost': 'Você não tem 2x XP guardado.' });

/** What a level gives stays secret until somebody has reached it. */
function levelRows(backEnd: BackEnd, own: number): LevelRow[] {
  const withCars = switchOn(backEnd, 'progCarros');
  const reached = backEnd.store.count`SELECT MAX(level) FROM level_firsts`;
  const pioneers = pioneerNames(backEnd);
  return Array.from({ length: HIGHEST_LEVEL - 1 }, (_, index) => {
    const l = index + 2;
    const row = { l, x: levelStart(l) };
    if (l > Math.max(reached, own)) return { ...row, st: 'hidden' };
    const p = giftsOf(l, withCars);
    return { ...row, st: l <= own ? 'got' : 'locked', r: rarityOf(l, p), p, by: pioneers.get(l) };
  });
}

/** Without those who hide from rankings. */
function pioneerNames({ store }: BackEnd): Map<number, string> {
  const firsts = store.all<{ level: number; name: string }>`
    SELECT level, name FROM level_firsts JOIN accounts ON id = account_id WHERE NOT hide_rank AND NOT name_blocked`;
  return new Map(firsts.map(({ level, name }) => [level, name]));
}

function ownProgress(backEnd: BackEnd, accountId: number): NonNullable<LevelTable['me']> {
  const { n, xp, a, b, x2u } = levelState(backEnd, accountId);
  const eff = xpOnDay(backEnd, accountId, brasiliaDay(backEnd.clock.now()));
  return { n, xp, a, b, x2u, x2: accountLevel(backEnd, accountId).boosts, day: { eff, ...XP_DAY } };
}

export const levelRoutes = {
  'GET /api/levels': route({
    access: 'anyone',
    handle({ backEnd, account }): { levels: LevelTable } {
      const me = account ? ownProgress(backEnd, account.id) : undefined;
      return { levels: { me, rows: levelRows(backEnd, me?.n ?? 0), max: HIGHEST_LEVEL } };
    },
  }),

  'POST /api/levels/boost': route({
    body: v.object({ nonce: nonceField }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, now }) {
      const level = accountLevel(backEnd, account.id);
      const [min, ...boosts] = level.boosts;
      if (!min) throw refuse(reason('level.noBoost'));
      const isRunning = level.boostUntil > now;
      const until = (isRunning ? level.boostUntil : now) + min * MINUTE_MS;
      const boostFrom = isRunning ? level.boostFrom : now;
      saveAccountLevel(backEnd, account.id, { ...level, boosts, boostFrom, boostUntil: until });
      return { lv: levelState(backEnd, account.id), min, until };
    },
  }),
};
