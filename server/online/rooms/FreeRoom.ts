// Free roam: an endless road that players join and leave at any time. Its two room drivers are driven by one of the
// players' games, and pass to the next when that one leaves or falls silent.
import { clamp } from '@/base/maths';
import { roomCode } from '@/online/roomCode';
import { FREE_ROOM } from '@/online/roomRules';
import { laneX } from '@/track/tuning';
import type { BackEnd } from '../../BackEnd';
import { Rides } from '../../cockpit/rides/Rides';
import { GhostDuels } from '../../group/ghostDuel/GhostDuels';
import { RoomGlitches } from '../../live/legend/RoomGlitches';
import { LiveItems } from '../../live/mods/LiveItems';
import { ITEM } from '../../live/mods/liveTuning';
import { FASTEST_CAR } from '../../runs/fastestCar';
import { areFriends } from '../../social/friends/friendships';
import { HOUR_MS, SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import { computerCards } from '../computerCards';
import type { Heard } from '../frames/clientFrames';
import type { RoadFeatures } from '../frames/serverFrames';
import { saying } from '../onlineTexts';
import type { Departure, Entrant, Player } from '../Player';
import { drivenOn, Frontier, rememberFrontier } from './Frontier';
import { HeldSeats } from './HeldSeats';
import type { Privacy } from './privacy';
import { type Member, Room } from './Room';

const EXTRA_PLACES = 4;
const DRIVER_START = { gap: 30, speed: 30 } as const;
const ENTRY_BEHIND_LEADER = 40;
/** In metres. The game of whoever comes lays the road from its start, and a phone takes long for more than this. */
const LONG_ROAD = 2_000_000;
const SILENT_MS = 5 * SECOND_MS;
/** In metres. For whoever has driven less no place is kept, or a few who come and hang up would fill the room. */
const REALLY_DRIVEN = 500;
/** How much of the way a crash of the server may cost those who come back. */
const REMEMBERED_EVERY_MS = 10 * SECOND_MS;
/** On a road that has been brought back, a rider who is there first waits so long for their driver. */
const DRIVER_RETURNS_MS = 20 * SECOND_MS;
const TICKET = { alphabet: '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ', length: 10, goodMs: HOUR_MS } as const;

export interface FreeRoomPlan {
  number: number;
  seed: number;
  road: RoadFeatures;
  zeroAt: number;
  privacy: Privacy | null;
}

/** With how far the car has driven here, in all its lives. */
type Position = Pick<Heard<'state'>, 'd' | 'x' | 'v' | 'st'> & { at: number; driven: number };

export class FreeRoom extends Room {
  readonly number: number;
  readonly privacy: Privacy | null;
  readonly held: HeldSeats;
  readonly rides = new Rides(this);
  private readonly ghosts: GhostDuels;
  /** Only on a road with biomes. */
  private readonly glitches: RoomGlitches | null;
  /** Where each car was last seen, by its id. */
  private readonly positions = new Map<number, Position>();
  private readonly driverIds: number[] = [];
  private readonly openedAt: number;
  private readonly frontier: Frontier;
  private readonly frontierRounds = new Rounds(REMEMBERED_EVERY_MS);
  /** Whose game drives the room drivers, and when it last did. */
  private keeper: Player | null = null;
  private keptAt = 0;
  /** The last two invitations: the older one is still good for the rest of its hour. */
  private tickets: { k: string; until: number }[] = [];

  constructor(backEnd: BackEnd, { number, seed, road, zeroAt, privacy }: FreeRoomPlan, now: number) {
    super(backEnd, seed, road, zeroAt);
    this.number = number;
    this.privacy = privacy;
    this.openedAt = now;
    this.frontier = new Frontier(now, drivenOn(backEnd, seed));
    this.held = new HeldSeats(now);
    this.live.items = new LiveItems(this);
    this.glitches = road.bm ? new RoomGlitches(this) : null;
    this.ghosts = new GhostDuels(this);
    this.live.goOn();
    for (const card of computerCards(backEnd.random, !privacy || privacy.npc ? FREE_ROOM.ownDrivers : 0)) {
      const { id, slot } = this.addCar(backEnd.relay.nextId(), { ...card, hb: true }).entry;
      this.driverIds.push(id);
      this.positions.set(id, {
        d: DRIVER_START.gap * (slot + 1),
        x: laneX(slot),
        v: DRIVER_START.speed,
        st: 'run',
        at: now,
        driven: 0,
      });
    }
  }

  get place(): string {
    return `free ${this.number}`;
  }

  get placesLeft(): number {
    return FREE_ROOM.places - this.cars.size - this.held.count;
  }

  /** Newcomers are sent to another one, and this one empties in time. */
  get isLong(): boolean {
    return this.frontier.driven.metres > LONG_ROAD;
  }

  get hasExtraPlace(): boolean {
    return this.placesLeft + EXTRA_PLACES > 0;
  }

  /** Of a driver's car: the riders' seats that are taken, and all of them. */
  seatsOf(driver: Player): [used: number, seats: number] | undefined {
    const member = this.members.get(driver);
    return member && this.cars.has(driver.id) ? this.rides.seatsOf(member) : undefined;
  }

  isOver(now: number): boolean {
    return this.members.size === 0 && this.held.hasWaited(this.privacy ? 'private' : 'public', now);
  }

  /** Somebody who comes back has sat in a car that may still be on its way here. */
  awaitsDriver({ re, ride }: Pick<Heard<'queue'>, 're' | 'ride'>, now: number): boolean {
    return Boolean(re && ride) && now - this.openedAt < DRIVER_RETURNS_MS && !this.rides.isHere(ride ?? '');
  }

  /** Answers whether there was a place. */
  admit(entrant: Entrant, { xt, re, ride }: Pick<Heard<'queue'>, 'xt' | 're' | 'ride'>, now: number): boolean {
    if (re) {
      this.dropDeadTwin(entrant, now);
      this.frontier.welcomeBack(now);
    }
    if (ride && this.admitRider(entrant, ride, now)) return true;
    const wasHeld = this.held.claim(entrant.key) !== null;
    const needsExtra = this.placesLeft <= 0;
    if (needsExtra && !wasHeld && !(this.hasExtraPlace && this.isWelcome(entrant, xt, now))) return false;

    const spawnD = Math.max(0, this.leaderDistance() - ENTRY_BEHIND_LEADER);
    const member = this.addDriver(entrant);
    const { entry, player } = member;
    if (needsExtra && !wasHeld) entry.xs = true;
    this.positions.set(entry.id, { d: spawnD, x: 0, v: 0, st: 'run', at: now, driven: wasHeld ? REALLY_DRIVEN : 0 });
    this.ghosts.enter(member, spawnD, re !== undefined);
    this.sendMatch(player, spawnD, now);
    this.broadcast({ t: 'join', player: entry }, player);
    this.rides.enter(member, now);
    this.findKeeper(now);
    return true;
  }

  /** A rider takes no place on the road. Whoever may not get in is told why, and drives. */
  private admitRider(entrant: Entrant, driverName: string, now: number): boolean {
    const driver = this.rides.driverFor(entrant, driverName);
    if (typeof driver === 'string') {
      entrant.player.send({ t: 'notice', ...saying(driver) });
      return false;
    }
    const { id } = driver.entry;
    const rider = this.addRider(entrant);
    this.sendMatch(entrant.player, this.positions.get(id)?.d ?? this.leaderDistance(), now, id);
    this.rides.board(rider, driver, now);
    return true;
  }

  tick(now: number): void {
    this.held.expire(now);
    this.findKeeper(now);
    this.rides.tick(now);
    this.ghosts.tick(now);
    // Whatever writes comes last, since that may fail.
    this.glitches?.tick(now);
    this.live.tick(now);
    if (this.frontierRounds.begin(now)) rememberFrontier(this.backEnd, this.seed, this.frontier);
  }

  override hear(player: Player, frame: Heard, now: number): void {
    if ((frame.t === 'state' || frame.t === 'botState') && !this.frontier.admits(frame.d, now)) return;
    if (frame.t === 'fm') this.hearDuel(player, frame, now);
    else if (frame.t === 'botState') this.hearRoomDriver(player, frame, now);
    else super.hear(player, frame, now);
  }

  private hearRoomDriver(player: Player, frame: Heard<'botState'>, now: number): void {
    if (player !== this.keeper || !this.driverIds.includes(frame.id)) return;
    if (!this.cars.get(frame.id)?.states.take(now)) return;
    this.keptAt = now;
    this.positions.set(frame.id, { ...frame, at: now, driven: 0 });
    this.broadcast({ ...frame, t: 'state' }, player);
  }

  private hearDuel(player: Player, frame: Heard<'fm'>, now: number): void {
    const member = this.members.get(player);
    if (member) this.ghosts.hear(member, frame, now);
  }

  /** For the games it is another player. */
  override rename(player: Player): void {
    super.rename(player);
    const member = this.members.get(player);
    if (!member) return;
    const { entry } = member;
    if (this.cars.has(entry.id)) {
      this.broadcast({ t: 'leave', id: entry.id }, player);
      this.broadcast({ t: 'join', player: entry }, player);
    }
    this.rides.rename(member);
  }

  protected override hearSignal(member: Member, frame: Heard, now: number): void {
    if (frame.t === 'pa' || frame.t === 'rideKick') this.rides.hear(member, frame, now);
    else if (frame.t === 'lg') this.glitches?.hear(member, frame, now);
    else if (frame.t === 'xinv') member.player.send({ t: 'xinv', room: this.number, k: this.ticket(now) });
    else super.hearSignal(member, frame, now);
  }

  protected noteState(member: Member, state: Heard<'state'>, now: number): void {
    const { d, x, v, st } = state;
    this.positions.set(member.entry.id, { d, x, v, st, at: now, driven: this.drivenWith(member.entry.id, d, now) });
    this.ghosts.noteState(member, state, now);
    this.glitches?.noteState(member, state, now);
  }

  protected noteDone(): void {
    // A crash ends only a life here.
  }

  protected noteGone(member: Member, now: number, how: Departure): void {
    const { entry, key, player } = member;
    const hadCar = this.cars.delete(entry.id);
    const last = this.positions.get(entry.id);
    const hasDriven = last !== undefined && last.driven >= REALLY_DRIVEN;
    if (last && how === 'mayReturn') this.frontier.noteLost({ metres: last.d, at: last.at });
    this.ghosts.leave(player);
    this.glitches?.leave(member, how);
    this.positions.delete(entry.id);
    this.held.noteLeft(key, now, hadCar && hasDriven ? how : 'forGood');
    this.broadcast({ t: 'leave', id: entry.id });
    this.rides.leave(member, now, how);
    if (player === this.keeper) this.keeper = null;
    this.findKeeper(now);
  }

  private sendMatch(player: Player, spawnD: number, now: number, ride?: number): void {
    const { number: room, seed, road, privacy, roster: players } = this;
    const priv = privacy ? { ...privacy.shown, npc: privacy.npc, code: roomCode(room) } : undefined;
    const times = { clock: this.secondsAt(now), startIn: 0 };
    player.send({
      t: 'match',
      id: player.id,
      mode: 'free',
      room,
      seed,
      ...road,
      ...times,
      goal: 0,
      spawnD,
      players,
      priv,
      ride,
    });
  }

  /** Who gets an extra place: VIPs and supporters, whoever was invited, and friends of somebody here. */
  private isWelcome({ privileged, accountId }: Entrant, ticket: string | undefined, now: number): boolean {
    if (privileged || this.tickets.some(({ k, until }) => k === ticket && now < until)) return true;
    return [...this.members.values()].some((member) => areFriends(this.backEnd, accountId, member.accountId));
  }

  /** A leap, as to where a new life begins, is no driving. */
  private drivenWith(id: number, d: number, now: number): number {
    const last = this.positions.get(id);
    if (!last) return 0;
    const possible = (FASTEST_CAR * Math.abs(now - last.at)) / SECOND_MS;
    return last.driven + clamp(d - last.d, 0, possible);
  }

  private leaderDistance(): number {
    const all = [...this.positions.values()];
    const running = all.filter(({ st }) => st === 'run');
    return Math.max(0, ...(running.length > 0 ? running : all).map(({ d }) => d));
  }

  /** Where a car is by now, if it goes on as it was last seen. */
  placeNow(id: number, now: number): Pick<Position, 'd' | 'x' | 'st'> | undefined {
    const last = this.positions.get(id);
    if (!last) return undefined;
    const seconds = clamp(now - last.at, 0, ITEM.carriedMs) / SECOND_MS;
    return { d: last.d + last.v * seconds, x: last.x, st: last.st };
  }

  private isSilent({ id }: Player, now: number): boolean {
    return now - (this.positions.get(id)?.at ?? 0) >= SILENT_MS;
  }

  /**
   * A game may notice a cut line before the relay does, and come back beside its own dead socket. Two guests may seem to
   * be one, so nobody whose line is alive has to go.
   */
  private dropDeadTwin({ key }: Entrant, now: number): void {
    const isDead = ({ player }: Member) =>
      this.isSilent(player, now) && (player.link.silentMs?.() ?? SILENT_MS) >= SILENT_MS;
    const twin = [...this.members.values()].find((member) => member.key === key && isDead(member));
    if (!twin) return;
    this.leave(twin.player, now, 'mayReturn');
    twin.player.link.close();
  }

  private findKeeper(now: number): void {
    const { keeper } = this;
    if (this.driverIds.length === 0) return;
    if (keeper && (now - this.keptAt < SILENT_MS || !this.isSilent(keeper, now))) return;
    const players = [...this.members.keys()];
    const next = players.find((player) => !this.isSilent(player, now)) ?? keeper ?? players[0];
    if (!next || next === keeper) return;
    keeper?.send({ t: 'bot', on: false, bots: [] });
    this.keeper = next;
    this.keptAt = now;
    const drivers = [...this.positions].filter(([id]) => this.driverIds.includes(id));
    next.send({ t: 'bot', on: true, bots: drivers.map(([id, { d, x, v }]) => ({ id, d, x, v })) });
  }

  /** Whoever asks gets one that is good for an hour at least. */
  private ticket(now: number): string {
    const [newest] = this.tickets;
    if (newest && newest.until - now >= TICKET.goodMs) return newest.k;
    const fresh = { k: this.backEnd.random.code(TICKET.alphabet, TICKET.length), until: now + 2 * TICKET.goodMs };
    this.tickets = [fresh, ...this.tickets.slice(0, 1)];
    return fresh.k;
  }
}
