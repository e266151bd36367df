// The live state of one room: its own modifiers, who wears a crown in it, and who may do something to it. The players are
// told at every change.
import type { LiveMod, LiveRoomState } from '@/live/liveRecords';
import { findAccountById } from '../../account/accounts';
import type { Heard } from '../../online/frames/clientFrames';
import { accountOfToken } from '../../online/identity';
import { type OnlineText, saying } from '../../online/onlineTexts';
import type { Player } from '../../online/Player';
import { keepHappening, keptHappening } from '../../online/rooms/happenings';
import type { Member, Room } from '../../online/rooms/Room';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import type { LiveItems } from './LiveItems';
import { endRain, type LiveSpan, noteRainGuest, RANDOM_ID_DIGITS, tellSpan } from './liveSpans';
import { ROOM_RAIN_MS, type RoomPowers, USUAL_MINUTES } from './liveTuning';
import { crownOf, powersOf, tellPowers } from './roomPowers';

const LOOK_MS = SECOND_MS;
/**
 * For each kind of crown, not for all together.
 */
const MOST_CROWNS = 16;

/**
 * What needs powers. hear deals with pick and crown itself, so the switch in act need not know
 * them.
 */
type Act = Exclude<Heard<'lv'>, { act: 'pick' | 'crown' }>;

/**
 * The starter's account decides whose limit the modifier counts towards and which host may stop
 * it.
 */
interface RoomMod extends LiveSpan {
  startedBy: number;
}

/**
 * tick, start, stop and a crown frame all end in tell, which works out the state for each player
 * and sends it only where it differs from the last one sent.
 */
export class LiveRoom {
  /** On a road without a race. */
  items: LiveItems | null = null;
  private mods: RoomMod[] = [];
  /** What each player was last told, without its time. */
  private readonly told = new Map<Player, string>();
  /**
   * This far back, the first tick is certain to look.
   */
  private lookedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly room: Room) {}

  /** After a restart of the server. */
  goOn(): void {
    // The kept list is written at a start and a stop, not when a modifier runs out, so it can
    // bring back ended ones. The first look drops them.
    this.mods = keptHappening(this.room, 'mods') ?? [];
  }

  tick(now: number): void {
    // Stands before the early return, because items need every tick and not just one look per
    // LOOK_MS.
    this.items?.tick(now);
    // A player without an entry in told is new. tell makes the entry and leave deletes it, so
    // whoever comes back is a newcomer again.
    const newcomers = [...this.room.members.values()].filter(({ player }) => !this.told.has(player));
    // The clock may be set back.
    if (newcomers.length === 0 && Math.abs(now - this.lookedAt) < LOOK_MS) return;
    // Ended modifiers go first, so that no newcomer is noted for a rain that is over.
    this.mods = this.mods.filter(({ until }) => until > now);
    for (const member of newcomers) {
      for (const rain of this.rains) this.noteGuest(member, rain, now);
      this.items?.showTo(member.player);
    }
    this.tell(now);
  }

  leave({ player, accountId }: Member, now: number): void {
    this.told.delete(player);
    // Ends the rain for this account only. The modifier itself stays in mods for those who remain,
    // whereas stop names no account.
    if (accountId !== null) for (const { id } of this.rains) endRain(this.room.backEnd, id, now, accountId);
  }

  hear(member: Member, frame: Heard<'lv'>, now: number): void {
    // Picks use up no signal, since a game repeats them while it is near an item. Other frames
    // beyond what signals allows are dropped without an answer.
    if (frame.act === 'pick') this.items?.pick(member, frame.i, now);
    else if (!member.player.signals.take(now)) return;
    else if (frame.act === 'crown') this.tell(now);
    else {
      const fault = this.act(member, frame, now);
      if (fault) member.player.send({ t: 'lverr', ...saying(fault) });
    }
  }

  private get rains(): RoomMod[] {
    return this.mods.filter(({ mod }) => mod === 'gift_rain');
  }

  /** Answers why not, or null. */
  private act(member: Member, frame: Act, now: number): OnlineText | null {
    // Account and powers are looked up again for each act. In a contest nobody has any powers.
    const account = accountOfToken(this.room.backEnd, member.hello.token);
    const powers = this.room.isContest ? null : powersOf(account);
    if (!account || !powers) return 'online.live.no';
    switch (frame.act) {
      case 'fx': {
        const { fx, e } = frame;
        if (!powers.fx.includes(fx)) return 'online.live.no';
        // Nothing is stored, so those who come later do not learn of the effect.
        this.room.broadcast({ t: 'lvfx', fx, n: member.entry.name, e });
        return null;
      }
      case 'start':
        return this.start(member, account.id, powers, frame, now);
      case 'stop':
        return this.stop(account.id, powers, frame.id, now);
      case 'trail':
      case 'hammer':
        return powers.zoeira && this.items ? this.items.drop(member, frame, now) : 'online.live.no';
    }
  }

  private start(
    member: Member,
    accountId: number,
    { mods, brand, atOnce, longestMs }: RoomPowers,
    { mod, min = USUAL_MINUTES }: Extract<Act, { act: 'start' }>,
    now: number,
  ): OnlineText | null {
    // mods may hold ended ones until the next look. Without this filter they would still block
    // their own kind and count towards atOnce.
    const running = this.mods.filter(({ until }) => until > now);
    if (!mods.includes(mod)) return 'online.live.no';
    if (running.some((other) => other.mod === mod)) return 'online.live.on';
    if (running.filter(({ startedBy }) => startedBy === accountId).length >= atOnce) return 'online.live.atOnce';
    const start = Math.floor(now);
    // A rain has its fixed length, whatever min says. Others are cut to longestMs: 10 minutes
    // asked for with a longestMs of 300000 gives 5.
    const until = start + (mod === 'gift_rain' ? ROOM_RAIN_MS : Math.min(min * MINUTE_MS, longestMs));
    const id = this.room.backEnd.random.hex(RANDOM_ID_DIGITS);
    const started = { id, mod, start, until, startedBy: accountId, host: brand ? member.entry.name : undefined };
    this.mods = [...running, started];
    keepHappening(this.room, 'mods', this.mods);
    // Notes those who are here already; tick does it for newcomers while the rain lasts.
    if (mod === 'gift_rain') for (const guest of this.room.members.values()) this.noteGuest(guest, started, now);
    this.tell(now);
    return null;
  }

  /** Staff may stop all, and a host what is theirs. */
  private stop(accountId: number, { brand }: RoomPowers, id: string, now: number): OnlineText | null {
    const stopped = this.mods.find((mod) => mod.id === id);
    // An id that is no longer there counts as stopped, not as a fault.
    if (!stopped) return null;
    if (brand && stopped.startedBy !== accountId) return 'online.live.no';
    if (stopped.mod === 'gift_rain') endRain(this.room.backEnd, id, now);
    this.mods = this.mods.filter((mod) => mod !== stopped);
    keepHappening(this.room, 'mods', this.mods);
    this.tell(now);
    return null;
  }

  private noteGuest({ accountId }: Member, rain: LiveSpan, now: number): void {
    if (accountId !== null) noteRainGuest(this.room.backEnd, accountId, rain, now);
  }

  private tell(now: number): void {
    const { backEnd, members, isContest } = this.room;
    // A tell from start, stop or a crown frame also puts off the next look of tick.
    this.lookedAt = now;
    const people = [...members.values()].map(({ player, entry, accountId }) => {
      // Read anew at each tell, so a changed crown or power reaches the room with the next look.
      const account = accountId === null ? null : findAccountById(backEnd, accountId);
      const powers = isContest ? null : powersOf(account);
      return { player, accountId, id: entry.id, crown: account && crownOf(backEnd, account), powers };
    });
    // Everybody gets the same list, cut after the first MOST_CROWNS wearers in the order of
    // members.
    const wearing = (crown: string) =>
      people.flatMap((person) => (person.crown === crown ? [person.id] : [])).slice(0, MOST_CROWNS);
    const crowns = { ceo: wearing('ceo'), adm: wearing('adm'), inf: wearing('inf') };
    for (const { player, accountId, powers } of people) {
      // Told per account, so two players in one room may get different news.
      const mods = this.mods.map((mod): LiveMod => tellSpan(backEnd, mod, accountId, 'room'));
      const can = powers ? tellPowers(powers, this.items !== null) : undefined;
      const news: Omit<LiveRoomState, 'now'> = { mods, ...crowns, can };
      // The time is left out of the comparison, or every look would send the whole state to
      // everybody.
      const key = JSON.stringify(news);
      if (this.told.get(player) === key) continue;
      this.told.set(player, key);
      player.send({ t: 'lv', now, ...news });
    }
  }
}
