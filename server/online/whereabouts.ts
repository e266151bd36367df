// Where a player is and what a friend may do about it.
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { mayRide } from '../cockpit/rides/rideRules';
import { RankedDuel } from '../group/ranked/duel/RankedDuel';
import type { RaceMode } from './frames/clientFrames';
import { Race } from './race/Race';
import { FreeRoom } from './rooms/FreeRoom';
import { opensTo, type Privacy } from './rooms/privacy';

export interface Whereabouts {
  /** Free roam or a private lobby, a race, a queue, elsewhere in the game, or not in it. */
  st: 'free' | 'race' | 'queue' | 'menu' | 'off';
  /** Of a race. */
  mode?: RaceMode;
  /** The number of the room or the race. */
  room?: number;
  /** A private room: the mode that its lobby is for, and whether the friend may enter without the password. */
  priv?: boolean;
  race?: RaceMode;
  open?: boolean;
  /** No usual place is left; nor an extra one. */
  full?: boolean;
  xfull?: boolean;
  /** Of their car in free roam: the riders' seats that are taken, all of them, and whom the driver lets in. */
  car?: [used: number, seats: number, mode: Account['rideMode']];
  /** The relay on which the race is watched. */
  lb?: string;
  /** Nobody may watch the race. */
  nw?: boolean;
  /** A ranked duel, which is shown late. */
  rk?: boolean;
}

const THIS_RELAY = '1';

export function whereabouts(backEnd: BackEnd, { id, watchMode, rideMode }: Account, friendId: number): Whereabouts {
  const privacyFields = (privacy: Privacy | null) =>
    privacy ? { priv: true, open: opensTo(backEnd, privacy, friendId) } : {};

  const player = backEnd.relay.find(id);
  const { room, lobby, queue } = player ?? {};
  if (room instanceof Race && !room.over) {
    const { mode, number, privacy, contest } = room;
    const nw = watchMode === 'off' || (privacy !== null && !opensTo(backEnd, privacy, friendId));
    return { st: 'race', mode, room: number, lb: THIS_RELAY, nw, rk: contest instanceof RankedDuel || undefined };
  }
  if (room instanceof FreeRoom) {
    const places = { full: room.placesLeft <= 0, xfull: !room.hasExtraPlace };
    const seats = player && room.seatsOf(player);
    // Somebody of the driver's party need not be told that only the party gets in.
    const mode = mayRide(backEnd, id, friendId) ? 'friends' : rideMode;
    // Some cars have room for the driver alone.
    const car: Whereabouts['car'] = seats?.[1] ? [...seats, mode] : undefined;
    return { st: 'free', room: room.number, ...places, car, ...privacyFields(room.privacy) };
  }
  if (lobby) {
    const full = lobby.placesLeft <= 0;
    return { st: 'free', room: lobby.number, race: lobby.mode, full, xfull: full, ...privacyFields(lobby.privacy) };
  }
  if (queue) return { st: 'queue' };
  return { st: room || backEnd.presence.players.has(id, backEnd.clock.now()) ? 'menu' : 'off' };
}
