// The numbered rooms, and the ways into them: any public one, one by its number, a new private one, or a room that is
// gone and that a returning player brings back.
import { ROOM_NUMBERS, roomCode } from '@/online/roomCode';
import type { BackEnd } from '../../BackEnd';
import { Refusal } from '../../http/reasons';
import type { Limit } from '../../http/Tally';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import type { Heard, RaceMode } from '../frames/clientFrames';
import { roadFor } from '../identity';
import { type OnlineText, saying } from '../onlineTexts';
import type { Entrant } from '../Player';
import { FreeRoom } from './FreeRoom';
import { rememberFrontiers } from './Frontier';
import { Lobby } from './Lobby';
import { makePrivacy, type Privacy, passwordFault } from './privacy';
import { SEEDS } from './Room';

const MOST_ROOMS = 5000;
/** How much of the way a crash of the server may cost those who come back. */
const REMEMBERED_EVERY_MS = 10 * SECOND_MS;
/** After a restart hundreds behind one address may bring their rooms back. */
const NEW_ROOMS: Limit = { max: 100, perMs: 10 * MINUTE_MS, ofAddress: true };

/** A request for a room; with `race` for a new lobby. */
export type RoomRequest = Pick<Heard<'queue'>, 'room' | 'priv' | 're' | 'xt' | 'grp' | 'ride'> & { race?: RaceMode };

export class RoomList {
  private readonly rooms = new Map<number, FreeRoom | Lobby>();
  private readonly frontierRounds = new Rounds(REMEMBERED_EVERY_MS);

  constructor(private readonly backEnd: BackEnd) {}

  get size(): number {
    return this.rooms.size;
  }

  get publicRooms(): FreeRoom[] {
    return [...this.rooms.values()].filter((room): room is FreeRoom => !room.privacy);
  }

  /** Asks anew of everybody who rides along with somebody whether they may. */
  reviewRiders(now: number): void {
    for (const room of this.rooms.values()) if (room instanceof FreeRoom) room.rides.review(now);
  }

  tick(now: number): void {
    for (const room of this.rooms.values()) {
      room.tick(now);
      if (room.isOver(now)) this.rooms.delete(room.number);
    }
    if (this.rooms.size === 0 || !this.frontierRounds.begin(now)) return;
    rememberFrontiers(
      this.backEnd,
      [...this.rooms.values()].filter((room) => room instanceof FreeRoom),
    );
  }

  async enter(entrant: Entrant, request: RoomRequest): Promise<void> {
    try {
      await this.find(entrant, request);
    } catch (error) {
      // Too many passwords are being checked at the moment.
      if (!(error instanceof Refusal)) throw error;
      refuse(entrant, request, 'online.tooMany');
    }
  }

  private async find(entrant: Entrant, request: RoomRequest): Promise<void> {
    const { room: number, priv, re } = request;
    const isPrivate = number >= ROOM_NUMBERS.firstPrivate;
    const room = this.rooms.get(number);
    if (priv?.act === 'create') await this.openPrivate(entrant, { ...request, room: 0, re: undefined });
    else if (room?.privacy) await this.enterPrivate(entrant, request, room, room.privacy);
    else if (isPrivate && re) await this.openPrivate(entrant, request);
    else if (isPrivate || priv) refuse(entrant, request, 'online.noRoom');
    else if (number > 0 && re) this.goBack(entrant, request, re.seed);
    else if (room) this.seat(entrant, request, room);
    else this.enterAny(entrant, request);
  }

  /** To the player's own road, since their game keeps the distance. The room's number may have passed to another road. */
  private goBack(entrant: Entrant, request: RoomRequest, seed?: number): void {
    const numbered = this.rooms.get(request.room);
    const road = seed === undefined ? numbered : this.publicRooms.find((room) => room.seed === seed);
    if (road) this.seat(entrant, request, road);
    else this.open(entrant, { ...request, room: numbered ? 0 : request.room }, null);
  }

  /** The fullest room that has a place, for a party one for each, and a road that this player's game can show. */
  private enterAny(entrant: Entrant, request: RoomRequest): void {
    const { tk = 0, bm = 0 } = entrant.hello;
    const needed = request.grp?.n ?? 1;
    const [fullest] = this.publicRooms
      .filter(({ placesLeft, road }) => placesLeft >= needed && (road.tk ?? 0) <= tk && (road.bm ?? 0) <= bm)
      .sort((a, b) => b.members.size - a.members.size);
    if (request.room > 0) entrant.player.send({ t: 'notice', ...saying('online.roomGone') });
    if (fullest) this.seat(entrant, request, fullest);
    else this.open(entrant, { room: 0 }, null);
  }

  private async enterPrivate(entrant: Entrant, request: RoomRequest, room: FreeRoom | Lobby, privacy: Privacy) {
    const fault = await passwordFault(this.backEnd, entrant, { number: room.number, privacy }, request.priv?.pw);
    if (!stillAsks(entrant)) return;
    if (fault) refuse(entrant, request, fault);
    else if (this.rooms.get(room.number) === room) this.seat(entrant, request, room);
    else await this.enter(entrant, request);
  }

  private async openPrivate(entrant: Entrant, request: RoomRequest): Promise<void> {
    if (!this.mayOpen(entrant)) return refuse(entrant, request, 'online.tooMany');
    const privacy = request.priv && (await makePrivacy(this.backEnd, entrant, request.priv));
    if (!stillAsks(entrant)) return;
    if (!privacy) refuse(entrant, request, 'online.badPassword');
    // After a restart all its players bring the room back at once: the first one does, and the others knock.
    else if (this.rooms.has(request.room)) await this.enter(entrant, request);
    else this.open(entrant, request, privacy);
  }

  private mayOpen({ player }: Entrant): boolean {
    return this.rooms.size < MOST_ROOMS && this.backEnd.tally.take(`new room ${player.link.address}`, NEW_ROOMS);
  }

  private open(entrant: Entrant, request: RoomRequest, privacy: Privacy | null): void {
    if (!privacy && !this.mayOpen(entrant)) {
      refuse(entrant, request, 'online.tooMany');
      return;
    }
    const { backEnd } = this;
    const now = backEnd.clock.now();
    const { re } = request;
    const number = request.room || this.unusedNumber(privacy !== null);
    const mode = request.race ?? re?.race;
    const road = roadFor(backEnd, re ? [entrant.hello, { ...re, fx: re.fx ? 1 : 0 }] : [entrant.hello]);
    road.fx = { biomes: road.fx.biomes && re?.fx?.biomes !== false, perf: road.fx.perf && re?.fx?.perf !== false };
    const seed = re?.seed ?? backEnd.random.below(SEEDS);
    const zeroAt = now - (re?.clock ?? 0) * SECOND_MS;
    const room =
      mode && privacy
        ? new Lobby(backEnd, number, mode, privacy, now)
        : new FreeRoom(backEnd, { number, seed, road, zeroAt, privacy }, now);
    this.rooms.set(number, room);
    this.seat(entrant, request, room);
  }

  private unusedNumber(isPrivate: boolean): number {
    const { firstPrivate, last } = ROOM_NUMBERS;
    let number = 0;
    do number = isPrivate ? firstPrivate + this.backEnd.random.below(last + 1 - firstPrivate) : number + 1;
    while (this.rooms.has(number));
    return number;
  }

  private seat(entrant: Entrant, request: RoomRequest, room: FreeRoom | Lobby): void {
    const now = this.backEnd.clock.now();
    if (room instanceof FreeRoom && room.awaitsDriver(request, now)) {
      refuse(entrant, request, 'online.ride.gone');
      return;
    }
    if (room.admit(entrant, request, now)) return;
    const { number } = room;
    const sup = room instanceof FreeRoom && room.hasExtraPlace;
    // A game that is coming back listens for no "full".
    if (request.re) refuse(entrant, request, 'online.full');
    else {
      const text = saying(sup ? 'online.fullButExtra' : 'online.full');
      entrant.player.send({ t: 'full', room: number, code: codeOf(number), sup, ...text });
    }
  }
}

function codeOf(number: number): string {
  return number >= ROOM_NUMBERS.firstPrivate ? roomCode(number) : '';
}

function stillAsks(entrant: Entrant): boolean {
  return entrant.player.request === entrant;
}

function refuse({ player }: Entrant, { room }: RoomRequest, why: OnlineText): void {
  const need = why === 'online.needPassword' || why === 'online.wrongPassword';
  const retry = why === 'online.tooMany' || why === 'online.ride.gone';
  player.send({ t: 'privErr', code: codeOf(room), need, retry, ...saying(why) });
}
