// What anybody may see of a player, and liking it.
import * as v from 'valibot';
import { MEDAL_GOLD, MEDAL_STEPS_KM, medalsFor } from '@/social/profile/kmMedals';
import { type Account, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { activeCount } from '../../economy/market/listings';
import { carPerfOf } from '../../garage/carPerf';
import { profileCarOf } from '../../garage/profileCars';
import { rankedStanding } from '../../group/ranked/rankedPlayers';
import { nameField } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { whereabouts } from '../../online/whereabouts';
import { achievementFigures } from '../../progress/achievements/achievements';
import { levelOf } from '../../progress/levels/accountLevels';
import { tellLiked } from '../../push/occasions';
import { rankingFields } from '../../ranking/rankingFields';
import { runTotals } from '../../runs/runLog';
import { DAY_MS } from '../../time/calendar';
import { areFriends, relationTo } from '../friends/friendships';
import { nameLines } from '../nameLines';
import { addLike, hasLikedToday, likesOf } from './likes';

/** Each is a row that stays for good. */
const LIKES = { max: 500, perMs: DAY_MS } as const;

const reason = defineReasons({
  'profile.nobody': 'Piloto não encontrado.',
  'like.self': 'Não dá para curtir o próprio perfil.',
  'like.again': 'Você já curtiu hoje. Amanhã dá para curtir de novo.',
});

/** A player whose name staff took away has no page for others until there is a new one. */
function playerCalled(backEnd: BackEnd, name: string, viewer: Account | null): Account {
  const player = accountByName(backEnd, name);
  if (!player || (player.nameBlocked && player.id !== viewer?.id))
    throw refuse(reason('profile.nobody'), { status: 404 });
  return player;
}

/** Records and wins stay with whoever hides from the rankings. */
function resultsOf(backEnd: BackEnd, { id, hideRank }: Account, races: number) {
  if (hideRank) return {};
  const { best, bestChase, bestFree, wins, seasonBest } = rankingFields(backEnd, id);
  return { stats: { best, bestChase, bestFree, wins, races }, seasonBest };
}

function pageOf(backEnd: BackEnd, player: Account) {
  const { id, createdAt, goldenSince, pf } = player;
  const { odo, races } = runTotals(backEnd, id);
  const look = profileCarOf(backEnd, player)?.look;
  const place = player.hideRank ? 0 : rankingFields(backEnd, id).pod;
  return {
    ...nameLines(backEnd, [id], new Map([[id, place]])).get(id),
    name: player.name,
    look,
    perf: look && carPerfOf(backEnd, id, look.model),
    since: createdAt,
    gtSince: goldenSince ?? undefined,
    pf,
    lv: levelOf(backEnd, id),
    rk: player.hideRank ? undefined : rankedStanding(backEnd, id),
    odo,
    medals: medalsFor(odo),
    extra: achievementFigures(backEnd, id, !player.hideRank),
    likes: likesOf(backEnd, id),
    /** How many cars the player has for sale. */
    listings: activeCount(backEnd, id),
    ...resultsOf(backEnd, player, races),
  };
}

export const publicProfileRoutes = {
  'GET /api/profile': route({
    access: 'anyone',
    body: v.object({ name: nameField }),
    handle({ backEnd, account, body }) {
      const player = playerCalled(backEnd, body.name, account);
      const rel = account ? relationTo(backEnd, account.id, player.id) : 'none';
      return {
        profile: pageOf(backEnd, player),
        /** The player's own car, for when a lent one on the profile has gone back. */
        own: (player.id === account?.id && profileCarOf(backEnd, player)?.own) || undefined,
        rel,
        where:
          account && areFriends(backEnd, account.id, player.id)
            ? whereabouts(backEnd, player, account.id).st
            : undefined,
        liked: account !== null && hasLikedToday(backEnd, account.id, player.id),
        medalSteps: MEDAL_STEPS_KM,
        medalGold: MEDAL_GOLD,
      };
    },
  }),

  'POST /api/profile/like': route({
    body: v.object({ name: nameField }),
    limit: LIKES,
    handle({ backEnd, account, body }) {
      const player = playerCalled(backEnd, body.name, account);
      if (player.id === account.id) throw refuse(reason('like.self'));
      const isNew = addLike(backEnd, account.id, player.id);
      if (isNew) tellLiked(backEnd, player.id);
      return {
        likes: likesOf(backEnd, player.id),
        repeat: !isNew,
        ...(!isNew && worded({ msg: reason('like.again') })),
      };
    },
  }),
};
