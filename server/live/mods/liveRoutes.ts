// What a game asks about live modifiers, again and again: those in force, the shows, and what a show has brought.
import type { LiveDone } from '@/live/liveRecords';
import { route } from '../../http/route';
import { DAY_MS, HOUR_MS, SECOND_MS } from '../../time/calendar';
import { goldInShow, showsBetween, tellShow, titleOf } from './liveShows';
import { spansBetween, spansOf, tellSpan } from './liveSpans';

/** A run on one's own learns of a new modifier in no other way. */
const ASK_AGAIN_MS = 30 * SECOND_MS;
const ANNOUNCED_MS = 8 * DAY_MS;
/** So long before a show the games know its modifiers, and so long after it how it went. */
const SOON_MS = HOUR_MS;
const REMEMBERED_MS = DAY_MS;

export const liveRoutes = {
  'POST /api/live': route({
    access: 'anyone',
    handle({ backEnd, account, now }) {
      const accountId = account?.id ?? null;
      const tell = (span: Parameters<typeof tellSpan>[1]) => tellSpan(backEnd, span, accountId, 'global');
      const shows = showsBetween(backEnd, now, now + ANNOUNCED_MS);
      const next = shows.filter(({ start }) => start > now && start <= now + SOON_MS);
      const ended = showsBetween(backEnd, now - REMEMBERED_MS, now).filter(({ until }) => until <= now);
      const done = ended.map((show): LiveDone => {
        const { id, theme, until } = show;
        return {
          id,
          ...titleOf(show),
          theme,
          until,
          gold: accountId === null ? 0 : goldInShow(backEnd, accountId, id),
        };
      });
      return {
        now,
        ttl: ASK_AGAIN_MS,
        mods: spansBetween(backEnd, now, now + 1).map(tell),
        soon: next.flatMap(spansOf).map(tell),
        shows: shows.map(tellShow),
        done,
        role: account?.role ?? '',
      };
    },
  }),
};
