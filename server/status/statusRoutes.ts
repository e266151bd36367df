// What a client asks and tells without an account: the switches, who is online, usage counts.
import * as v from 'valibot';
import { brasiliaDay } from '@/base/brasilia';
import { route } from '../http/route';
import { plannedRestart } from '../online/plannedRestart';
import { PAGE_LIFE_MS } from './Presence';
import { launchSwitches } from './switches';

const PAGE_ID = /^[\w-]{1,64}$/;
/** From one address, however many ids somebody makes up. A page in the menu asks three times in its life. */
const PAGE_CALLS = { max: 900, perMs: PAGE_LIFE_MS, ofAddress: true } as const;

// biome-ignore format: a list of names reads better in a row
const USAGE_EVENTS = ['offerOpen', 'share', 'pushAsk', 'pushYes', 'pushNo', 'pushOpen', 'reviveOffer', 'reviveDecline'] as const;

export const statusRoutes = {
  'GET /api/launch': route({ access: 'anyone', handle: ({ backEnd }) => ({ launch: launchSwitches(backEnd) }) }),

  'GET /api/online': route({
    access: 'anyone',
    body: v.object({ d: v.optional(v.string(), '') }),
    handle({ backEnd, body, now, address }) {
      const isPage = PAGE_ID.test(body.d) && backEnd.tally.takeFrom(address, PAGE_CALLS, 'pages');
      if (isPage) backEnd.presence.pages.note(body.d, now);
      const restart = plannedRestart(backEnd, now);
      const { relay } = backEnd;
      const rooms = { ...relay.counts(), gtLive: relay.goldenPlayers(), restartAt: restart.at, restartIn: restart.in };
      // A client takes an answer without `launch` to mean that every switch is off.
      const online = backEnd.presence.pages.count(now);
      // Whoever races others does not ask, but is remembered for a while: a sum would count them twice.
      const players = Math.max(rooms.players, online);
      return { ...rooms, players, online, e5: backEnd.longRuns.state(now), launch: launchSwitches(backEnd) };
    },
  }),

  'POST /api/stat': route({
    access: 'anyone',
    body: v.object({ e: v.picklist(USAGE_EVENTS) }),
    handle({ backEnd, body, now }) {
      backEnd.store.run`
        INSERT INTO usage_counts VALUES (${brasiliaDay(now)}, ${body.e}, 1) ON CONFLICT DO UPDATE SET count = count + 1`;
      return {};
    },
  }),
};
