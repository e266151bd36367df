// What the game shows of the events, the prizes of their missions, and their gold shop.
import * as v from 'valibot';
import type { EventProgress, EventRecord, EventsState } from '@/progress/events/eventRecords';
import type { BackEnd } from '../../BackEnd';
import { deviceField, text } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { pricesNow } from '../../shop/reducedPrices';
import { DAY_MS, MINUTE_MS } from '../../time/calendar';
import { giveItem, owns } from '../../wallet/items';
import { spend } from '../../wallet/ledger';
import { EVENTS, isRunning, type PlannedEvent } from './eventList';
import { previewedEvent } from './eventPreview';
import { CLAIM_MS, eventProgress, payEventPrize } from './eventProgress';

const ANNOUNCED_MS = 7 * DAY_MS;
const REFRESH_MS = 5 * MINUTE_MS;

const reason = defineReasons({
  'event.closed': 'Este evento já acabou.',
  'event.notYet': 'Esta missão ainda não está completa.',
  'event.unknown': 'Isto não está neste evento.',
});

type EventsReply = Omit<EventsState, 'at'>;

/** What it has on offer costs what the shop takes at this moment. */
function tellEvent(backEnd: BackEnd, planned: PlannedEvent, state: string): EventRecord {
  const { missions, shop, onOffer, pack, ...event } = planned;
  const { catalog, atEvent } = pricesNow(backEnd);
  const offers = atEvent
    .filter(({ id }) => onOffer.includes(id))
    .map(({ id: item, gems = 0, wasGems = 0, ...offer }) => ({ item, gems, wasGems, ...offer }));
  const price = catalog.find(({ id }) => id === pack.item)?.price;
  const told = missions.map(({ text, ...mission }) => ({ ...mission, ...worded({ text }) }));
  return {
    ...event,
    state,
    priority: 1,
    missions: told,
    offers,
    packs: price ? [{ ...pack, price }] : [],
    shop: [...shop],
  };
}

/** The last event, while the player has a prize of it to collect. */
function leftoverOf(backEnd: BackEnd, accountId: number, now: number): EventsReply['leftover'] {
  const event = EVENTS.find(({ end }) => now >= end && now < end + CLAIM_MS);
  if (!event) return null;
  const progress = eventProgress(backEnd, accountId, event);
  if (!progress.missions.some(({ done, claimed }) => done && !claimed)) return null;
  return { ...tellEvent(backEnd, event, 'over'), progress, claimUntil: event.end + CLAIM_MS };
}

function findEvent(id: string, now: number, afterEndMs: number): PlannedEvent {
  const event = EVENTS.find((each) => each.id === id);
  if (!event || now < event.start) throw refuse(reason('event.unknown'));
  if (now >= event.end + afterEndMs) throw refuse(reason('event.closed'));
  return event;
}

interface Claim {
  got: { gold?: number; item?: string; name?: string };
  repeat: boolean;
  progress: EventProgress;
}

export const eventRoutes = {
  'POST /api/events': route({
    access: 'anyone',
    body: v.object({ pv: v.optional(text(24), ''), d: deviceField }),
    handle({ backEnd, account, now, body }): EventsReply {
      const previewed = previewedEvent(backEnd, body.pv, body.d);
      const event = previewed ?? EVENTS.find((each) => isRunning(each, now));
      const next = EVENTS.find(({ start }) => start > now && start - now <= ANNOUNCED_MS);
      return {
        event: event ? tellEvent(backEnd, event, previewed ? 'preview' : 'live') : null,
        progress: event && account ? eventProgress(backEnd, account.id, event) : null,
        next: next ? { id: next.id, name: next.name, start: next.start } : null,
        leftover: account && leftoverOf(backEnd, account.id, now),
        preview: previewed !== undefined,
        serverNow: now,
        ttl: REFRESH_MS,
      };
    },
  }),

  'POST /api/events/claim': route({
    body: v.object({ event: text(40), mission: text(40) }),
    answersUser: true,
    handle({ backEnd, account, now, body }): Claim {
      const event = findEvent(body.event, now, CLAIM_MS);
      const mission = event.missions.find(({ id }) => id === body.mission);
      const state = eventProgress(backEnd, account.id, event).missions.find(({ id }) => id === body.mission);
      if (!mission || !state) throw refuse(reason('event.unknown'));
      if (!state.done) throw refuse(reason('event.notYet'));
      const isFirst = payEventPrize(backEnd, account.id, event, mission);
      return { got: mission.reward, repeat: !isFirst, progress: eventProgress(backEnd, account.id, event) };
    },
  }),

  'POST /api/events/buy': route({
    body: v.object({ event: text(40), item: text(64) }),
    answersUser: true,
    handle({ backEnd, account, now, body }) {
      const event = findEvent(body.event, now, 0);
      const offer = event.shop.find(({ item }) => item === body.item);
      if (!offer) throw refuse(reason('event.unknown'));
      const { item, name, gold } = offer;
      const repeat = owns(backEnd, account.id, item);
      if (!repeat) {
        spend(backEnd, account.id, 'gold', gold, `event:${item}`);
        giveItem(backEnd, account.id, item, `event:${event.id}`);
      }
      return { name, repeat };
    },
  }),
};
