// Which achievements an account has, and what new ones bring: the tag at once, the gold by letter.
import type { Achievement, AchievementList, EarnedAchievement } from '@/progress/achievements/achievementRecords';
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { defineReasons, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { grant } from '../../wallet/rewards';
import { ACHIEVEMENTS } from './achievementList';
import { bestsOf, deedsOf } from './deeds';

const reason = defineReasons({
  'ach.title': 'Prêmio de conquista',
  'ach.text': 'Conquistas novas na sua conta: {n}. O ouro está nesta carta.',
});

function earnedIds({ store }: BackEnd, accountId: number): Set<string> {
  return new Set(store.column<string>`SELECT id FROM achievements WHERE account_id = ${accountId}`);
}

/** Awards whatever has been reached, and answers what is new: the game has to show its medal. */
export function awardAchievements(backEnd: BackEnd, accountId: number): EarnedAchievement[] {
  const earned = earnedIds(backEnd, accountId);
  const deeds = deedsOf(backEnd, accountId);
  const fresh = ACHIEVEMENTS.filter(({ id, deed, goal }) => deeds[deed] >= goal && !earned.has(id));
  if (fresh.length === 0) return [];
  for (const { id, tag } of fresh) {
    backEnd.store.insert('achievements', { accountId, id, at: backEnd.clock.now() });
    grant(backEnd, accountId, { tag }, `achievement:${id}`);
  }
  sendLetter(backEnd, accountId, {
    source: `achievement:${fresh[0].id}`,
    title: reason('ach.title'),
    text: reason('ach.text', { n: fresh.length }),
    reward: { gold: fresh.reduce((sum, { gold }) => sum + gold, 0) },
  });
  return fresh.map(({ id, name, gold, tag }) => ({ id, name, gold, tag }));
}

/** One that was earned stays, whatever its count does later. */
function achievementList(backEnd: BackEnd, accountId: number): AchievementList {
  const earned = earnedIds(backEnd, accountId);
  const deeds = deedsOf(backEnd, accountId);
  const list = ACHIEVEMENTS.map(({ deed, how, ...shown }): Achievement => {
    const done = earned.has(shown.id);
    return { ...shown, ...worded({ how }), v: done ? shown.goal : Math.min(deeds[deed], shown.goal), done };
  });
  return { list, done: list.filter(({ done }) => done).length, total: list.length };
}

/** What a player's profile tells of it. Whoever hides from the rankings keeps the bests to themselves. */
export function achievementFigures(backEnd: BackEnd, accountId: number, showsBests: boolean) {
  const ids = earnedIds(backEnd, accountId);
  return {
    ach: ACHIEVEMENTS.filter(({ id }) => ids.has(id)).length,
    achTotal: ACHIEVEMENTS.length,
    ...(showsBests && bestsOf(backEnd, accountId)),
  };
}

export const achievementRoutes = {
  'GET /api/achievements': route({
    handle: ({ backEnd, account }) => ({ ach: achievementList(backEnd, account.id) }),
  }),
};
