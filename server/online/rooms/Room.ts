// Cars on one road. What free roam and a race have in common: who is there, and passing on what each of them does.
import type { BackEnd } from '../../BackEnd';
import { RoomRadio } from '../../group/radio/RoomRadio';
import { hushVoice, passSignal } from '../../group/voice/passSignal';
import { LiveRoom } from '../../live/mods/LiveRoom';
import { Allowance } from '../../sockets/Allowance';
import type { Link, Spare } from '../../sockets/service';
import { SECOND_MS } from '../../time/calendar';
import type { Visitor } from '../Encounters';
import type { Heard } from '../frames/clientFrames';
import type { RoadFeatures, RosterEntry, ServerFrame } from '../frames/serverFrames';
import { type Card, distinctName } from '../identity';
import type { Departure, Entrant, Player } from '../Player';
import { RoomChat } from './RoomChat';

const STATE_RATE = { perSecond: 30, burst: 600 } as const;
/** How far from the room's clock a yield may claim to have happened. */
const YIELD_WITHIN_SECONDS = 5;
const USUAL_HORN = 'std';
export const SEEDS = 2 ** 32;

export interface Car {
  entry: RosterEntry;
  card: Card;
  states: Allowance;
}

export interface Member extends Car, Entrant {
  /** The id of the car that they watch, or 0. */
  watching: number;
}

const voiceEnd = ({ entry, accountId, player }: Member) => ({ id: entry.id, accountId, peer: player });

/** Where a car drives is soon told again, and a horn is soon over; how a run ended is told once. */
export const spareOf = (frame: ServerFrame): Spare | undefined =>
  (frame.t === 'state' && frame.st === 'run') || (frame.t === 'sig' && frame.k === 'horn') ? 'passing' : undefined;

export abstract class Room {
  /** The humans, in the order in which they came. */
  readonly members = new Map<Player, Member>();
  /** Who is told what happens here: the members, and those who only watch. */
  readonly audience = new Set<Player>();
  /** Every car by its id, also the computer's. */
  protected readonly cars = new Map<number, Car>();
  private readonly visitors: Visitor[] = [];
  private readonly chat = new RoomChat(this);
  private readonly radio = new RoomRadio(this);
  protected readonly live = new LiveRoom(this);

  constructor(
    readonly backEnd: BackEnd,
    readonly seed: number,
    readonly road: RoadFeatures,
    /** When the room's clock, which places the traffic, stands at zero. */
    protected zeroAt: number,
  ) {}

  /** What reports call it. */
  abstract readonly place: string;
  abstract tick(now: number): void;
  protected abstract noteState(member: Member, state: Heard<'state'>, now: number): void;
  protected abstract noteDone(member: Member, done: Heard<'done'>, now: number): void;
  protected abstract noteGone(member: Member, now: number, how: Departure): void;

  broadcast(frame: ServerFrame, except?: Player): void {
    const text = JSON.stringify(frame);
    const spare = spareOf(frame);
    for (const player of this.audience) if (player !== except) player.link.send(text, spare);
  }

  hear(player: Player, frame: Heard, now: number): void {
    const member = this.members.get(player);
    if (!member) return;
    if (frame.t === 'state') this.passState(member, frame, now);
    else if (frame.t === 'done' && frame.reason === 'left') this.leave(player, now);
    else if (frame.t === 'done') this.noteDone(member, frame, now);
    else if (frame.t === 'sp') this.watch(member, frame.id);
    else if (frame.t === 'radio') this.radio.hear(member, frame, now);
    else if (frame.t === 'lv') this.live.hear(member, frame, now);
    else if (frame.t === 'rtc') this.passVoiceSignal(member, frame);
    else if (player.signals.take(now)) this.hearSignal(member, frame, now);
  }

  leave(player: Player, now: number, how: Departure = 'forGood'): void {
    const member = this.members.get(player);
    if (!member) return;
    this.members.delete(player);
    this.audience.delete(player);
    player.room = null;
    this.radio.leave(member);
    this.watch(member, 0);
    this.noteGone(member, now, how);
    // It may write, and with a full disk the player is gone all the same.
    this.live.leave(member, now);
  }

  get links(): Link[] {
    return Array.from(this.members.keys(), ({ link }) => link);
  }

  /** A duel, a tournament's phase or a heat, which nobody may disturb. */
  get isContest(): boolean {
    return false;
  }

  protected secondsAt(now: number): number {
    return (now - this.zeroAt) / SECOND_MS;
  }

  protected get roster(): RosterEntry[] {
    return Array.from(this.cars.values(), (car) => car.entry);
  }

  protected addCar(id: number, card: Card): Car {
    const car = this.makeCar(id, card);
    this.cars.set(id, car);
    return car;
  }

  private makeCar(id: number, card: Card): Car {
    const { roster } = this;
    const { line, ...shown } = card;
    let slot = 0;
    while (roster.some((entry) => entry.slot === slot)) slot++;
    const entry = { ...line, ...shown, id, slot, name: distinctName(this.backEnd, card, roster) };
    return { entry, card, states: new Allowance(STATE_RATE) };
  }

  protected addDriver(entrant: Entrant): Member {
    return this.welcome(this.addCar(entrant.player.id, entrant.card), entrant);
  }

  /** A rider has a name here, but no car on the road. */
  protected addRider(entrant: Entrant): Member {
    return this.welcome(this.makeCar(entrant.player.id, entrant.card), entrant);
  }

  private welcome(car: Car, entrant: Entrant): Member {
    const member = this.seat(car, entrant);
    member.entry.pf = entrant.player.platform;
    this.noteVisitor(member);
    return member;
  }

  private noteVisitor({ accountId, player, entry: { name } }: Member): void {
    const somebody = { accountId, address: player.link.address };
    this.backEnd.relay.encounters.noteEntry(somebody, { name, place: this.place }, this.visitors);
  }

  /** The player's card has another name now. */
  rename(player: Player): void {
    const member = this.members.get(player);
    if (!member) return;
    const others = this.roster.filter((entry) => entry !== member.entry);
    member.entry.name = distinctName(this.backEnd, member.card, others);
    this.noteVisitor(member);
  }

  /** At the wheel of a car that is in the room already. */
  protected seat(car: Car, entrant: Entrant): Member {
    const { player } = entrant;
    const member = { ...entrant, entry: car.entry, card: car.card, states: car.states, watching: 0 };
    this.members.set(player, member);
    this.audience.add(player);
    player.room = this;
    return member;
  }

  protected hearSignal(member: Member, frame: Heard, now: number): void {
    const { player, entry } = member;
    if (frame.t === 'say') this.chat.hear(member, frame);
    else if (frame.t === 'pf') {
      entry.pf = frame.c;
      this.broadcast({ ...frame, id: entry.id }, player);
    } else if (frame.t === 'sig') {
      const h = entry.owned.includes(`int:horn:${frame.h}`) ? frame.h : USUAL_HORN;
      this.broadcast({ ...frame, id: entry.id, h }, player);
    } else if (frame.t === 'yield' && Math.abs(frame.at - this.secondsAt(now)) <= YIELD_WITHIN_SECONDS) {
      this.broadcast(frame, player);
    }
  }

  protected tellState(state: ServerFrame<'state'>, driver: Player): void {
    this.broadcast(state, driver);
  }

  private passState(member: Member, state: Heard<'state'>, now: number): void {
    if (!this.cars.has(member.entry.id) || !member.states.take(now)) return;
    this.tellState({ ...state, id: member.entry.id }, member.player);
    this.noteState(member, state, now);
  }

  /** The staff has silenced the player's voice. */
  hushVoice(player: Player): void {
    const member = this.members.get(player);
    if (member) hushVoice(this.backEnd, voiceEnd(member), Array.from(this.members.values(), voiceEnd));
  }

  private passVoiceSignal(member: Member, frame: Heard<'rtc'>): void {
    passSignal(this.backEnd, voiceEnd(member), Array.from(this.members.values(), voiceEnd), frame);
  }

  private watch(watcher: Member, id: number): void {
    const before = watcher.watching;
    watcher.watching = id === watcher.entry.id ? 0 : id;
    if (watcher.watching === before) return;
    const members = [...this.members.values()];
    for (const { player, entry } of members) {
      if (entry.id !== before && entry.id !== watcher.watching) continue;
      player.send({ t: 'sp', n: members.filter(({ watching }) => watching === entry.id).length });
    }
  }
}
