// The glitch zones of a free-roam room. One opens ahead of whoever leads, now and then, and the first to come out of it
// gets the gems that they picked up. The game reports the end; that it was driven to is judged by what the relay saw.
import type { GlitchNews } from '@/live/legend/legendRecords';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';
import type { Heard } from '../../online/frames/clientFrames';
import { isAccountKey } from '../../online/identity';
import type { Departure, Player } from '../../online/Player';
import type { FreeRoom } from '../../online/rooms/FreeRoom';
import { keepHappening, keptHappening } from '../../online/rooms/happenings';
import type { Member } from '../../online/rooms/Room';
import { FASTEST_CAR } from '../../runs/fastestCar';
import { switchOn } from '../../status/switches';
import { takeCall } from '../../store/staffCalls';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import { placeZone } from './glitchBlocks';
import { gemsPassed, giveGlitchTag, payGlitchGems } from './glitchPrizes';

const { first, every, signs: SIGNS_M, length, gems: GEMS, peekLead } = LENDA_TUNING.glitch;
const CHANCE = 1 / 20;
const LASTS_MS = 15 * MINUTE_MS;
/** The game reports the end for so long after it. The last state may lie a little in front. */
const END = { metresAfter: 1500, metresShort: 60 } as const;
const CALL = { everyMs: SECOND_MS, metresAhead: 1400 } as const;

type Span = Pick<Extract<GlitchNews, { a: 'on' }>, 'signs' | 'start' | 'end'>;

interface Zone extends Span {
  k: string;
  by: string;
  until: number;
  told: Set<Player>;
  /** Where and when each player was first seen on its road, warnings included; by the key of whoever may come back. */
  entries: Map<string, Entry>;
}

interface Entry {
  d: number;
  at: number;
}

/** As the store has it. */
type KeptZone = Omit<Zone, 'told' | 'entries'> & { entries: [string, Entry][] };

/** Guests' keys hold their addresses, and they win no gems. */
function asKept({ told: _, entries, ...zone }: Zone): KeptZone {
  return { ...zone, entries: [...entries].filter(([key]) => isAccountKey(key)) };
}

export class RoomGlitches {
  private zone: Zone | null;
  private nextBlock = first / every;
  private readonly looks = new Rounds(CALL.everyMs);

  constructor(private readonly room: FreeRoom) {
    const kept = keptHappening<KeptZone>(room, 'zone');
    this.zone = kept && { ...kept, told: new Set(), entries: new Map(kept.entries) };
  }

  noteState(member: Member, { d, st }: Pick<Heard<'state'>, 'd' | 'st'>, now: number): void {
    if (st === 'run') this.reachBlock(member, d, now);
    const { zone } = this;
    if (!zone || d < zone.signs || d > zone.end || zone.entries.has(member.key)) return;
    zone.entries.set(member.key, { d, at: now });
    this.keep();
  }

  /** The game of whoever is cut off drives on through the zone. */
  leave({ player, key }: Member, how: Departure): void {
    this.zone?.told.delete(player);
    if (how === 'forGood') this.zone?.entries.delete(key);
  }

  tick(now: number): void {
    if (!this.looks.begin(now)) return;
    this.followCall(now);
    if (!this.zone) return;
    if (now >= this.zone.until || this.isBehindAll(this.zone, now)) this.close(this.zone);
    else this.tell(this.zone);
  }

  /** Whoever reports the end of the zone first has won it, if the relay saw them drive through. */
  hear(member: Member, { k, n }: Heard<'lg'>, now: number): void {
    const { zone } = this;
    const entry = zone?.entries.get(member.key);
    if (!zone || zone.k !== k || !entry) return;
    const d = this.room.placeNow(member.entry.id, now)?.d ?? 0;
    const fastestMs = ((zone.end - entry.d) / FASTEST_CAR) * SECOND_MS;
    if (d < zone.end - END.metresShort || now - entry.at < fastestMs) return;
    const prize = this.reward(member, Math.min(n, GEMS - gemsPassed(zone.start, entry.d)));
    const { name } = member.entry;
    for (const { player } of this.room.members.values()) {
      player.send({ t: 'lg', a: 'win', k, name, me: player === member.player, ...prize });
    }
    this.close(zone);
  }

  private reachBlock({ entry }: Member, d: number, now: number): void {
    const k = Math.floor((d + peekLead) / every);
    if (k < this.nextBlock) return;
    this.nextBlock = k + 1;
    const { backEnd, seed } = this.room;
    // Once for each road, however often and in however many rooms it is brought back.
    const isNew =
      backEnd.store.run`UPDATE driven_roads SET drawn_block = ${k} WHERE seed = ${seed} AND drawn_block < ${k}` > 0;
    // Whoever drove on without a line may already be in the middle of the block.
    if (!isNew || this.zone || k * every < d || backEnd.random.fraction() >= CHANCE) return;
    this.open(placeZone(backEnd, k), entry.name, now);
  }

  private open({ signs, start, end }: Span, by: string, now: number): void {
    if (!switchOn(this.room.backEnd, 'bioGlitch')) return;
    // Never that of an earlier zone, also after a restart: a game takes no notice of one that it knows.
    const k = `${this.room.number}-${Math.floor(now)}`;
    this.zone = { k, signs, start, end, by, until: now + LASTS_MS, told: new Set(), entries: new Map() };
    this.tell(this.zone);
    this.keep();
  }

  /** Also to whoever has come since. */
  private tell({ k, signs, start, end, by, told }: Zone): void {
    for (const player of this.room.members.keys()) {
      if (told.has(player)) continue;
      told.add(player);
      player.send({ t: 'lg', a: 'on', k, signs, start, end, by });
    }
  }

  private close({ k, told }: Zone): void {
    for (const player of told) player.send({ t: 'lg', a: 'off', k });
    this.zone = null;
    this.keep();
  }

  private keep(): void {
    keepHappening(this.room, 'zone', this.zone && asKept(this.zone));
  }

  private isBehindAll({ end }: Zone, now: number): boolean {
    const places = Array.from(this.room.members.values(), ({ entry }) => this.room.placeNow(entry.id, now));
    return places.length > 0 && places.every((place) => (place?.d ?? Number.POSITIVE_INFINITY) > end + END.metresAfter);
  }

  /** A guest wins the honour. */
  private reward({ accountId }: Member, gems: number): { gems: number; tag: boolean } {
    const { backEnd, number } = this.room;
    if (accountId === null) return { gems: 0, tag: false };
    return backEnd.store.transaction(() => ({
      gems: payGlitchGems(backEnd, accountId, gems, `glitch:room-${number}`),
      tag: giveGlitchTag(backEnd, accountId, 'glitch:room'),
    }));
  }

  private followCall(now: number): void {
    if (this.zone) return;
    takeCall(this.room.backEnd, 'glitch', (accountId) => {
      const player = this.room.backEnd.relay.find(accountId);
      const member = player && this.room.members.get(player);
      const place = member && this.room.placeNow(member.entry.id, now);
      if (!place) return false;
      const signs = Math.round(place.d) + CALL.metresAhead;
      this.open({ signs, start: signs + SIGNS_M, end: signs + SIGNS_M + length }, member.entry.name, now);
      return this.zone !== null;
    });
  }
}
