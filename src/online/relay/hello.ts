/** What every request for a place has in common, be it the first or a rejoin: its route, and who is asking. */
import { withNitroColor } from '@/cars/cosmetics/nitroChoice';
import type { CarLook } from '@/cars/look/carLook';
import { normalizeEngineKit } from '@/cars/upgrades/engineKit';
import { switchOn } from '@/shell/launch/launchSwitches';
import { regionQuery } from '../regions';
import type { Entrant } from './MpClient';
import type { MatchRecord } from './relayRecords';

/** Free roam and private rooms are always asked for in this size. */
export const ROOM_SIZE = 8;
const ROOM_DRIVERS_QUERY = '&b=3';

/** The protocol's version, and what this game can do. A room has a feature only when all its players can. */
// biome-ignore format: flags read better in rows
const CAPABILITIES = {
  pv: 2, fx: 1, nt: 1, rd: 2, ch: 1, tm: 1, ws: 1, lv: 1, sp: 1, hl: 1, ps: 1, xv: 1, gm: 1, tk: 1, bm: 3, cl: 1, cm: 1,
  ac: 1, wn: 1, sn: 1,
} as const;

export function hello({ name, look, token }: Entrant, radioEar: boolean) {
  const extras = {
    ...(switchOn('fantasma') && { fm: 1 }),
    ...(switchOn('radares') && { rr: 1 }),
    ...(switchOn('enfeites') && { en: 1 }),
    ...(!radioEar && { ear: 0 }),
  };
  return { name, look, token, ...CAPABILITIES, ...extras };
}

/** The look as the others see it. */
export function lookToSend(look: CarLook): CarLook {
  return normalizeEngineKit(withNitroColor(look));
}

/** A party meets on the home relay, whatever region each of them has chosen. `drivers`: the room's own are wanted. */
export function relayRoute(
  mode: MatchRecord['mode'],
  size: number,
  room = 0,
  { drivers = false, inParty = false } = {},
): string {
  const region = inParty ? '' : regionQuery();
  return `?m=${mode}&s=${size}${room ? `&r=${room}` : ''}${drivers ? ROOM_DRIVERS_QUERY : ''}${region}`;
}

/** A request for a room with computer drivers always takes a fresh socket. */
export function canReuseSocket(route: string): boolean {
  return !/[?&]b=/.test(route);
}
