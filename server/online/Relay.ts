// The play relay: everybody who is online, and the queues, rooms and races that they are in. It knows no socket and no
// timer, only frames and the back end's clock.
import { isOneOf } from '@/base/fields';
import { FREE_ROOM, PLACE_KEPT_MS } from '@/online/roomRules';
import { accountByName } from '../account/accounts';
import { sessionOf } from '../account/sessions';
import type { BackEnd } from '../BackEnd';
import { MeetRooms } from '../group/meet/MeetRooms';
import { RankedDuels } from '../group/ranked/RankedDuels';
import { TournamentRooms } from '../group/tournaments/TournamentRooms';
import { commonReason, worded } from '../http/reasons';
import { isSuspended, suspendedIds } from '../social/staff/silences';
import { type Conversation, type Duty, dutyOf, type Link, readFrame, SocketService, tellAll } from '../sockets/service';
import { SECOND_MS } from '../time/calendar';
import { Rounds } from '../time/Rounds';
import { Encounters } from './Encounters';
import { CLIENT_FRAMES, type Heard, type RaceMode } from './frames/clientFrames';
import type { ServerFrame } from './frames/serverFrames';
import { accountOfToken, type Hello, type Identity, identify } from './identity';
import { type OnlineText, saying } from './onlineTexts';
import { type Entrant, Player } from './Player';
import { plannedRestart } from './plannedRestart';
import { isLeaver } from './race/leavers';
import { Queue } from './race/Queue';
import { Race, type RacePlan } from './race/Race';
import { RoomList } from './rooms/RoomList';

/** A socket that is nowhere for so long is closed. The game opens another when it needs one. */
const IDLE_MS = 30 * SECOND_MS;
/** How often those whom the staff has suspended meanwhile are shown out. */
const SUSPENSIONS_MS = 5 * SECOND_MS;
/** How often everybody hears of the run that all watch. */
const LONG_RUN_MS = 10 * SECOND_MS;
const MOST_GOLDEN_SHOWN = 3;
/** Sockets for a tournament's room, and for one of the meet. */
const HALLS = ['/torneio', '/quinta'] as const;
/** Only a game that can do all this knows the way there. */
const HALL_HELLO = { name: '', fx: 1, tk: 1, bm: 3 } as const;

/** How ids go on from one process to the next: none comes again for eleven days. */
const IDS = { aSecond: 10, most: 1e7 } as const;

/** An account plays on one device, and this is what the other one hears. */
const ELSEWHERE = { dup: 1, ...saying('online.elsewhere') } as const;

const isIdle = ({ activeAt }: Player, now: number) => now - activeAt >= IDLE_MS;

export class Relay extends SocketService {
  readonly encounters = new Encounters();
  private readonly players = new Set<Player>();
  /** The socket on which an account plays. */
  private readonly playerOf = new Map<number, Player>();
  /** By mode and size, as "finish-4": the usual one, and the one of those who leave most races. */
  private readonly queues = new Map<string, readonly [usual: Queue, ofLeavers: Queue]>();
  private readonly races = new Set<Race>();
  readonly rooms: RoomList;
  readonly ranked: RankedDuels;
  readonly tournaments: TournamentRooms;
  readonly meets: MeetRooms;
  private lastId = 0;
  /** The restart that the players have been told of, or 0. */
  private restartAt = 0;
  private readonly suspensionRounds = new Rounds(SUSPENSIONS_MS);
  private readonly longRunRounds = new Rounds(LONG_RUN_MS);
  /** The players have been told of a long run. */
  private showsLongRun = false;

  constructor(backEnd: BackEnd) {
    super(backEnd);
    this.rooms = new RoomList(backEnd);
    this.ranked = new RankedDuels(backEnd);
    this.tournaments = new TournamentRooms(backEnd);
    this.meets = new MeetRooms(backEnd);
  }

  serves({ pathname, searchParams }: URL): boolean {
    return pathname === '/' ? searchParams.has('m') || searchParams.has('w') : isOneOf(pathname, HALLS);
  }

  connect(link: Link, url?: URL): Conversation {
    const { clock } = this.backEnd;
    const player = new Player(this.nextId(), link, clock.now());
    this.players.add(player);
    const restart = plannedRestart(this.backEnd, player.activeAt);
    if (restart.at) player.send({ t: 'restart', ...restart });
    return {
      hear: async (text) => {
        const frame = readFrame(CLIENT_FRAMES, text);
        if (!frame || !this.players.has(player)) return frame !== null;
        if (frame.t === 'tn' || frame.t === 'qn') this.hearInHall(player, frame, clock.now(), url);
        else await this.hear(player, frame, clock.now());
        return frame !== null;
      },
      closed: () => this.drop(player, clock.now()),
      accountId: () => player.session?.accountId,
    };
  }

  *due(now: number): Iterable<Duty> {
    yield* this.tournaments.due();
    // A room of the meet outlives its last guest, who may come back.
    yield* this.meets.due();
    if (this.isAsleep) return;
    yield { of: this, links: [], work: (time) => this.followRestart(time) };
    yield { of: this.suspensionRounds, links: [], work: (time) => this.followSuspensions(time) };
    yield { of: this.longRunRounds, links: [], work: (time) => this.followLongRun(time) };
    for (const queue of [...this.queues.values()].flat()) if (queue.count > 0) yield dutyOf(queue);
    yield* this.ranked.due();
    for (const race of this.races) {
      if (race.over && race.gallery.isClosed) this.races.delete(race);
      else yield dutyOf(race);
    }
    yield* this.rooms.due(now);
    for (const player of this.players) {
      if (player.isPlaying || player.gallery) player.activeAt = now;
      else if (isIdle(player, now))
        yield { of: player, links: [player.link], work: (time) => this.closeIdle(player, time) };
    }
  }

  /** They may have asked for a place meanwhile. */
  private closeIdle(player: Player, now: number): void {
    if (isIdle(player, now)) this.dismiss(player, now);
  }

  /** Nobody is here, and nothing is left to end. */
  private get isAsleep(): boolean {
    return this.players.size === 0 && this.rooms.size === 0 && this.races.size === 0 && this.restartAt === 0;
  }

  /** Where an account plays, if it does. */
  find(accountId: number): Player | undefined {
    return this.playerOf.get(accountId);
  }

  /** The staff has taken the account's name away, or given it back. */
  rename(accountId: number): void {
    const player = this.find(accountId);
    if (!player?.request) return;
    const { hello, card } = player.request;
    card.name = identify(this.backEnd, hello, player.link.address).card.name;
    player.lobby?.rename(player);
    player.room?.rename(player);
  }

  /** Asks anew whether they may of those who watch or ride along: with one account, or of two one with the other. */
  reviewViewers(...accountIds: number[]): void {
    this.rooms.reviewRiders(accountIds, this.backEnd.clock.now());
    for (const race of this.races) race.gallery.review(accountIds);
  }

  /** The account is deleted, and its friendships with it. */
  forget(accountId: number): void {
    const player = this.find(accountId);
    if (player) this.dismiss(player, this.backEnd.clock.now());
    this.reviewViewers(accountId);
  }

  reviewSessions(accountId: number): void {
    for (const player of this.players) {
      const { session } = player;
      if (session?.accountId !== accountId || accountOfToken(this.backEnd, session.token)) continue;
      this.showOut(player, worded({ text: commonReason('http.signIn') }), this.backEnd.clock.now());
    }
  }

  /** For a player, a computer driver, or somebody's place in a party. Games go by it, also over a restart of ours. */
  nextId(): number {
    this.lastId ||= Math.floor((this.backEnd.startedAt / SECOND_MS) * IDS.aSecond) % IDS.most;
    return ++this.lastId;
  }

  startRace(plan: RacePlan, now: number): Race {
    const race = new Race(this.backEnd, plan, now);
    this.races.add(race);
    return race;
  }

  /** What the lobby shows. Free roam always has its two drivers: a room opens for whoever comes. */
  counts() {
    const freeHumans = this.rooms.publicRooms.reduce((sum, room) => sum + room.members.size, 0);
    const queues = [...this.queues].map(([key, [{ count }]]) => [key, count] as const);
    const waiting = [...queues, ...this.ranked.waiting].filter(([, count]) => count > 0);
    return {
      free: freeHumans + FREE_ROOM.ownDrivers,
      freeHumans,
      players: [...this.players].filter(({ isPlaying }) => isPlaying).length,
      queue: Object.fromEntries(waiting),
    };
  }

  /** The first few golden-ticket players in free roam, so that others can join them. */
  goldenPlayers(): { n: string; room: number }[] {
    const golden = this.rooms.publicRooms.flatMap((room) =>
      [...room.members.values()].flatMap(({ entry }) => (entry.gt ? [{ n: entry.name, room: room.number }] : [])),
    );
    return golden.slice(0, MOST_GOLDEN_SHOWN);
  }

  private async hear(player: Player, frame: Heard, now: number): Promise<void> {
    switch (frame.t) {
      case 'ping':
        player.pingedAt = now;
        return player.send({ t: 'pong', c: frame.c, s: now });
      case 'queue':
        return this.hearQueue(player, frame, now);
      case 'proom':
        return this.hearLobby(player, frame, now);
      case 'who':
        return this.introduceAnew(player, frame, now);
      case 'ready':
        if (player.signals.take(now)) player.queue?.setReady(player, frame.on, now);
        return;
      case 'cancel':
        player.stopWaiting(now);
        break;
      case 'rkback':
        if (player.requests.take(now)) this.ranked.takeBack(player, frame, now);
        return;
      case 'watch':
        return this.hearWatch(player, frame, now);
      case 'unwatch':
        return player.gallery?.leave(player);
      case 'pf':
        player.platform = frame.c;
    }
    player.room?.hear(player, frame, now);
  }

  private async hearQueue(player: Player, frame: Heard<'queue'>, now: number): Promise<void> {
    const entrant = this.greet(player, frame, now);
    if (!entrant) return;
    if (frame.mode === 'free' || frame.priv) await this.rooms.enter(entrant, frame);
    else if (frame.mode === 'ranked') this.ranked.join(entrant, frame, now);
    else this.queueFor(entrant, frame.mode, frame).join(entrant, now, frame.grp);
  }

  /** Its address says which tournament a socket is for, or which room of the meet. */
  private hearInHall(player: Player, frame: Heard<'tn' | 'qn'>, now: number, url?: URL): void {
    if (frame.act !== 'join') {
      if (!player.signals.take(now)) return;
      if (frame.t === 'tn') this.tournaments.startEarly(player, now);
      else this.meets.hear(player, frame, now);
      return;
    }
    const entrant = this.greet(player, { ...HALL_HELLO, ...frame }, now);
    if (!entrant) return;
    if (frame.t === 'tn') this.tournaments.enter(entrant, Number(url?.searchParams.get('id')), now);
    else this.meets.enter(entrant, Number(url?.searchParams.get('s')), frame.dev ?? '', now);
  }

  private async hearLobby(player: Player, frame: Heard<'proom'>, now: number): Promise<void> {
    if (frame.act === 'create') {
      const entrant = this.greet(player, frame, now);
      if (entrant)
        await this.rooms.enter(entrant, { room: 0, race: frame.mode, priv: { ...frame.priv, act: 'create' } });
    } else if (frame.act === 'leave') player.stopWaiting(now);
    else if (!player.signals.take(now)) return;
    else if (frame.act === 'start') player.lobby?.start(player, now);
    else player.lobby?.showTo(player);
  }

  /** Watching is not playing: the account may do that elsewhere meanwhile. */
  private hearWatch(player: Player, { who, token }: Heard<'watch'>, now: number): void {
    player.stopWaiting(now);
    const fault = player.requests.take(now) ? this.watch(player, who, token, now) : 'online.tooMany';
    if (fault) player.send({ t: 'wend', ...saying(fault) });
  }

  private watch(player: Player, who: string, token: Hello['token'], now: number): OnlineText | null {
    const viewer = accountOfToken(this.backEnd, token);
    if (!viewer) return 'online.watchSignIn';
    player.session = { accountId: viewer.id, token };
    const friend = accountByName(this.backEnd, who);
    const driver = friend && this.find(friend.id);
    if (!(driver?.room instanceof Race)) return 'online.watchGone';
    return driver.room.show({ player, accountId: viewer.id }, driver, now);
  }

  /**
   * Whoever waits may sign in, or change the car. The turn and the room stay theirs, but never pass to another account. A
   * hall has rules of its own for cars.
   */
  private introduceAnew(player: Player, who: Heard<'who'>, now: number): void {
    const { request } = player;
    if (!request || player.room || player.hall || !player.signals.take(now)) return;
    const identity = identify(this.backEnd, { ...request.hello, ...who }, player.link.address);
    if (request.accountId !== null && request.accountId !== identity.accountId) return;
    Object.assign(request, identity);
    this.takeAccount(player, identity, now);
    player.lobby?.rename(player);
  }

  /**
   * Every request for a place says anew who asks, and gives up the place that the player had.
   * @param hello with `re` when the game comes back by itself
   */
  private greet(player: Player, hello: Hello & { re?: unknown }, now: number): Entrant | null {
    player.stopWaiting(now);
    player.hall?.leave(player, now, 'mayReturn');
    player.room?.leave(player, now);
    if (!player.requests.take(now)) {
      player.send({ t: 'privErr', code: '', retry: true, ...saying('online.tooMany') });
      return null;
    }
    const entrant = { ...identify(this.backEnd, hello, player.link.address), player };
    if (isSuspended(this.backEnd, entrant.accountId)) {
      player.send({ t: 'denied', ...saying('online.suspended') });
      return null;
    }
    if (hello.re && this.isPlayedElsewhere(entrant)) {
      this.showOut(player, ELSEWHERE, now);
      return null;
    }
    player.request = entrant;
    player.activeAt = now;
    this.takeAccount(player, entrant, now);
    return entrant;
  }

  /** Somebody who was cut off is back, maybe before the old socket is known to be dead. Answers whether they may be. */
  resume(player: Player, identity: Identity, now: number): boolean {
    player.stopWaiting(now);
    player.room?.leave(player, now);
    if (this.isPlayedElsewhere(identity)) {
      this.showOut(player, ELSEWHERE, now);
      return false;
    }
    this.takeAccount(player, identity, now);
    return true;
  }

  /**
   * Whether the account waits or drives on another device. A game that comes back by itself, as a phone's does hours later
   * when it wakes, takes nothing out of the player's hands there. Whoever has just signed in on the road comes back like
   * that too, but has pressed for it.
   */
  isPlayedElsewhere({ accountId, hello: { token } }: Identity): boolean {
    const other = accountId === null ? undefined : this.find(accountId);
    if (!token || !other?.isPlaying || other.session?.token === token) return false;
    const { createdAt = 0 } = sessionOf(this.backEnd, token) ?? {};
    return this.backEnd.clock.now() - createdAt > PLACE_KEPT_MS.inFreeRoam;
  }

  private takeAccount(player: Player, { accountId, hello }: Identity, now: number): void {
    this.releaseAccount(player);
    const other = accountId !== null && this.playerOf.get(accountId);
    if (other) this.showOut(other, ELSEWHERE, now);
    player.session = { accountId, token: hello.token };
    player.accountId = accountId;
    if (accountId !== null) this.playerOf.set(accountId, player);
  }

  private releaseAccount(player: Player): void {
    if (player.accountId !== null) this.playerOf.delete(player.accountId);
    player.accountId = null;
  }

  private followSuspensions(now: number): void {
    if (!this.suspensionRounds.begin(now)) return;
    for (const id of suspendedIds(this.backEnd)) {
      const player = this.find(id);
      if (player) this.showOut(player, saying('online.suspended'), now);
    }
  }

  private followLongRun(now: number): void {
    if (!this.longRunRounds.begin(now)) return;
    const e5 = this.backEnd.longRuns.state(now);
    if (e5 || this.showsLongRun) this.tellPlayers({ t: 'e5', e5 });
    this.showsLongRun = e5 !== null;
  }

  private followRestart(now: number): void {
    const restart = plannedRestart(this.backEnd, now);
    if (restart.at === this.restartAt) return;
    const isDue = restart.at === 0 && now >= this.restartAt;
    this.restartAt = restart.at;
    // Everybody drives on until the process really ends, which may take a while yet, or have been before.
    if (!isDue) this.tellPlayers({ t: 'restart', ...restart });
  }

  private tellPlayers(news: ServerFrame): void {
    tellAll(this.players, JSON.stringify(news));
  }

  /** A party waits together, where the first one of it does. */
  private queueFor(entrant: Entrant, mode: RaceMode, { size, grp }: Heard<'queue'>): Queue {
    const { backEnd } = this;
    const key = `${mode}-${size}`;
    const queues = this.queues.get(key) ?? [new Queue(backEnd, mode, size), new Queue(backEnd, mode, size)];
    this.queues.set(key, queues);
    const [usual, ofLeavers] = queues;
    return queues.find((queue) => queue.partyAwaiting(grp)) ?? (isLeaver(backEnd, entrant) ? ofLeavers : usual);
  }

  private showOut(player: Player, why: Omit<ServerFrame<'denied'>, 't'>, now: number): void {
    player.send({ t: 'denied', ...why });
    this.dismiss(player, now);
  }

  private dismiss(player: Player, now: number): void {
    this.drop(player, now);
    player.link.close();
  }

  private drop(player: Player, now: number): void {
    this.players.delete(player);
    player.isGone = true;
    this.releaseAccount(player);
    player.stopWaiting(now, 'mayReturn');
    player.hall?.leave(player, now, 'mayReturn');
    player.room?.leave(player, now, 'mayReturn');
  }
}
