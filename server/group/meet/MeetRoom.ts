// One room of the meet: cars in the pit, a queue for each trial, and one heat after the other. Whoever is cut off keeps
// their place and their time for a while; whoever leaves gives both up.
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import {
  MEET_PLACES,
  MEET_RULES,
  type MeetEvent,
  type MeetResult,
  type MeetRoomState,
  type MeetTrial,
  type PitEntry,
} from '@/group/meet/meetRecords';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { worded } from '../../http/reasons';
import type { Heard } from '../../online/frames/clientFrames';
import { identify } from '../../online/identity';
import type { Entrant, Hall, Player } from '../../online/Player';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { Heat } from './Heat';
import { isEligible, noteVisit } from './meetBests';
import type { Meet } from './meetCalendar';
import { CALL_MS, PLACE_NAMES, RETURN_MS, TRIALS } from './meetRules';
import { meetReason } from './meetTexts';
import type { NightBoards } from './NightBoards';

const RESULT_SHOWN_MS = 5 * SECOND_MS;
/** So long a heat waits for more drivers, since nobody wants to race alone. */
const GATHERING_MS = 10 * SECOND_MS;
const TOLD_EVERY_MS = SECOND_MS;
/** After the end of the night. */
const SHUTS_AFTER_MS = 15 * MINUTE_MS;
/** So many calls in a row may pass unanswered. */
const MOST_MISSED = 3;

interface Guest {
  accountId: number;
  entrant: Entrant;
  /** The place in the pit. */
  slot: number;
  dev: string;
  elig: boolean;
  /** When the connection was lost, while it is. */
  lostAt: number | null;
  /** The trial for which they wait, and since when. */
  prova: MeetTrial | '';
  since: number;
  missed: number;
}

/** Who was called to the line, and whether they are ready. */
type Call = Map<Guest, boolean>;

export interface Night {
  meet: Meet;
  seed: number;
  boards: NightBoards;
}

export function isBarred(entrant: Pick<Entrant, 'card'>): boolean {
  const tier = exclusiveTier(entrant.card.look.model);
  return tier === 'hyper' || tier === 'secret';
}

export class MeetRoom implements Hall {
  private st: MeetRoomState = 'livre';
  /** By account. */
  private readonly guests = new Map<number, Guest>();
  private call: Call = new Map();
  private heat: Heat | null = null;
  private readonly trials: readonly MeetTrial[];
  private trial: MeetTrial;
  /** When the state ends by itself. */
  private until = 0;
  private results: ReadonlyMap<number, MeetResult> | null = null;
  /** Whoever has left since the heat began, and given up the time that it may bring. */
  private readonly quitters = new Set<number>();
  private isChanged = false;
  private toldAt = 0;
  private boardShown = 0;
  private pitTold = '';

  constructor(
    private readonly backEnd: BackEnd,
    readonly night: Night,
    private readonly number: number,
  ) {
    this.trials = MEET_PLACES[night.meet.local];
    [this.trial] = this.trials;
  }

  get isFull(): boolean {
    return this.guests.size >= MEET_RULES.sala;
  }

  get isDeserted(): boolean {
    return this.guests.size === 0 && this.heat === null;
  }

  has(accountId: number | null): boolean {
    return accountId !== null && this.guests.has(accountId);
  }

  hasDevice(dev: string, accountId: number): boolean {
    return dev !== '' && [...this.guests.values()].some((guest) => guest.dev === dev && guest.accountId !== accountId);
  }

  admit(entrant: Entrant, account: Account, dev: string): void {
    const { id: accountId } = account;
    const known = this.guests.get(accountId);
    const taken = new Set(Array.from(this.guests.values(), ({ slot }) => slot));
    let slot = 0;
    while (taken.has(slot)) slot++;
    const fresh = { accountId, slot, prova: '', since: 0, missed: 0 } as const;
    this.guests.set(accountId, {
      ...fresh,
      ...known,
      entrant,
      dev,
      elig: isEligible(this.backEnd, account),
      lostAt: null,
    });
    entrant.player.hall = this;
    this.tellAll();
  }

  /** @param lost the player may come back; else the time of the night goes too */
  leave(player: Player, now: number, lost: boolean): void {
    player.hall = null;
    const guest = this.guestOf(player);
    if (!guest) return;
    this.call.delete(guest);
    this.isChanged = true;
    if (lost) guest.lostAt = now;
    else this.remove(guest);
  }

  /** Moves on to another room, with the time. */
  release(accountId: number): void {
    const guest = this.guests.get(accountId);
    if (!guest) return;
    this.call.delete(guest);
    this.guests.delete(accountId);
    this.isChanged = true;
  }

  hear(player: Player, frame: Heard<'qn'>, now: number): void {
    const guest = this.guestOf(player);
    if (!guest) return;
    if (frame.act === 'sair') {
      this.tell(guest, { ev: 'saiu' });
      player.room?.leave(player, now);
      this.leave(player, now, false);
    } else if (frame.act === 'look') this.dress(guest, frame.look);
    else if (frame.act === 'pronto') {
      if (this.call.has(guest)) this.call.set(guest, true);
    } else if (!this.isBusy(guest)) {
      const prova = frame.act === 'fila' ? (frame.prova ?? this.trials[0]) : '';
      if (prova && !this.trials.includes(prova)) return;
      if (guest.prova !== prova) {
        guest.prova = prova;
        guest.since = now;
        guest.missed = 0;
      }
    }
    this.isChanged = true;
  }

  tick(now: number): void {
    this.forgetLost(now);
    this.moveOn(now);
    const { version } = this.night.boards;
    const isNews = this.isChanged || version !== this.boardShown || this.st === 'corrida';
    if (!isNews || now - this.toldAt < TOLD_EVERY_MS) return;
    this.toldAt = now;
    this.tellAll();
  }

  private moveOn(now: number): void {
    const { end } = this.night.meet;
    if (this.st === 'livre') {
      if (now >= end) this.turnTo('fim', end + SHUTS_AFTER_MS);
      else this.callNext(now);
    } else if (this.st === 'chamada') {
      const answers = [...this.call.values()];
      if (now >= this.until || answers.every(Boolean)) this.startHeat(now);
    } else if (this.st === 'largada' && this.heat?.race && now >= this.heat.race.goAt) this.turnTo('corrida');
    else if (this.st === 'resultado' && now >= this.until) this.turnTo('livre');
    else if (this.st === 'fim' && now >= this.until) this.shut(now);
    if (this.results) this.tellResults(now);
  }

  /** Whoever has waited longest is next, with the others in the same queue. */
  private callNext(now: number): void {
    const waiting = [...this.guests.values()].filter(({ prova, lostAt }) => prova && lostAt === null);
    const [first] = waiting.sort((a, b) => a.since - b.since);
    if (!first?.prova) return;
    const { prova } = first;
    const { cars, name } = TRIALS[prova];
    const called = waiting.filter((guest) => guest.prova === prova).slice(0, cars);
    if (called.length < cars && now - first.since < GATHERING_MS) return;
    this.trial = prova;
    this.call = new Map(called.map((guest) => [guest, false]));
    this.turnTo('chamada', now + CALL_MS);
    for (const guest of this.call.keys()) this.tell(guest, { ev: 'chamada', until: this.until, prova, nome: name });
  }

  private startHeat(now: number): void {
    const { backEnd, night, trial } = this;
    const drivers: Guest[] = [];
    for (const [guest, isReady] of this.call) {
      if (isReady) drivers.push(guest);
      else this.passOver(guest, now);
    }
    this.call = new Map();
    if (drivers.length === 0) {
      this.turnTo('livre');
      return;
    }
    for (const guest of drivers) {
      guest.prova = '';
      guest.missed = 0;
      guest.entrant.player.room?.leave(guest.entrant.player, now);
      noteVisit(backEnd, night.meet, guest.accountId);
    }
    const heat = new Heat(backEnd, trial, night.seed, (results) => {
      // Written before anybody is told.
      this.results = night.boards.enter(results);
    });
    const entrants = drivers.map(({ entrant }) => entrant);
    this.heat = heat;
    this.quitters.clear();
    heat.race = backEnd.relay.startRace({ mode: 'finish', entrants, computerDrivers: 0, contest: heat }, now);
    this.turnTo('largada');
  }

  private passOver(guest: Guest, now: number): void {
    guest.since = now;
    guest.missed++;
    const isOut = guest.missed >= MOST_MISSED;
    if (isOut) {
      guest.prova = '';
      guest.missed = 0;
    }
    this.tell(guest, { ev: 'aviso', ...worded({ text: meetReason(isOut ? 'meet.dropped' : 'meet.missed') }) });
  }

  private tellResults(now: number): void {
    for (const [accountId, result] of this.results ?? []) {
      const guest = this.guests.get(accountId);
      if (guest) this.tell(guest, { ev: 'res', ...result });
      else if (this.quitters.has(accountId)) this.night.boards.wipe(accountId);
    }
    this.results = null;
    this.heat = null;
    this.turnTo('resultado', now + RESULT_SHOWN_MS);
  }

  private forgetLost(now: number): void {
    for (const guest of this.guests.values()) {
      if (guest.lostAt !== null && now - guest.lostAt >= RETURN_MS) this.remove(guest);
    }
  }

  private remove({ accountId }: Guest): void {
    this.guests.delete(accountId);
    this.isChanged = true;
    if (this.backEnd.clock.now() >= this.night.meet.end) return;
    this.quitters.add(accountId);
    this.night.boards.wipe(accountId);
  }

  private shut(now: number): void {
    for (const guest of this.guests.values()) {
      this.tell(guest, { ev: 'saiu' });
      this.leave(guest.entrant.player, now, false);
    }
  }

  private dress(guest: Guest, look: unknown): void {
    const { entrant } = guest;
    const dressed = { ...entrant, ...identify(this.backEnd, { ...entrant.hello, look }, entrant.player.link.address) };
    if (isBarred(dressed)) this.tell(guest, { ev: 'aviso', ...worded({ text: meetReason('meet.noHyper') }) });
    else guest.entrant = dressed;
  }

  private turnTo(st: MeetRoomState, until = 0): void {
    this.st = st;
    this.until = until;
    this.isChanged = true;
    this.toldAt = 0;
  }

  private guestOf(player: Player): Guest | undefined {
    return [...this.guests.values()].find(({ entrant }) => entrant.player === player);
  }

  private queueOf(trial: MeetTrial): Guest[] {
    const waiting = [...this.guests.values()].filter((guest) => guest.prova === trial && !this.call.has(guest));
    return waiting.sort((a, b) => a.since - b.since);
  }

  private isRacing({ accountId }: Guest): boolean {
    return this.heat?.race?.racers.some((racer) => racer.accountId === accountId && racer.reason === null) ?? false;
  }

  private isBusy(guest: Guest): boolean {
    return this.call.has(guest) || this.isRacing(guest);
  }

  private tellAll(): void {
    const { night, st, trials, heat } = this;
    const { local, end } = night.meet;
    this.isChanged = false;
    this.boardShown = night.boards.version;
    const queues = new Map(trials.map((trial) => [trial, this.queueOf(trial)]));
    const named = (guests: readonly Guest[]) => guests.map(({ entrant }) => entrant.card.name);
    const filas = Object.fromEntries([...queues].map(([trial, queue]) => [trial, named(queue)]));
    const called = [...this.call.keys()];
    const room = {
      sala: this.number,
      local,
      nome: PLACE_NAMES[local],
      seed: night.seed,
      st,
      end,
      n: this.guests.size,
      max: MEET_RULES.sala,
      provas: trials.map((id) => ({ id, goal: TRIALS[id].goal })),
      ...(trials.length > 1 ? { filas } : { fila: filas[trials[0]] }),
      heat: heat?.shown ?? [],
      hprova: heat?.prova,
    };
    for (const guest of this.guests.values()) {
      const { accountId, prova, elig, entrant } = guest;
      const pos = prova ? (queues.get(prova)?.indexOf(guest) ?? -1) + 1 : 0;
      const call = called.length > 0 && {
        call: { me: this.call.has(guest), ok: this.call.get(guest) ?? false, names: named(called) },
      };
      const me = { id: entrant.player.id, ...night.boards.bestsFor(accountId), racing: this.isRacing(guest), elig };
      this.tell(guest, { ev: 'sala', ...room, prova, pos, ...call, board: night.boards.boardFor(accountId), me });
    }
    this.tellPit();
  }

  /** Thirty looks are long, so they are told only when something in the pit has changed. */
  private tellPit(): void {
    const list = Array.from(this.guests.values(), (guest): PitEntry => {
      const { entrant, slot } = guest;
      const { name, look } = entrant.card;
      return { id: entrant.player.id, name, look, slot, st: this.isRacing(guest) ? 'pista' : 'pit' };
    });
    const text = JSON.stringify(list);
    if (text === this.pitTold) return;
    this.pitTold = text;
    for (const guest of this.guests.values()) this.tell(guest, { ev: 'pit', list });
  }

  private tell({ entrant, lostAt }: Guest, event: MeetEvent): void {
    if (lostAt === null) entrant.player.send({ t: 'qn', now: this.backEnd.clock.now(), ...event });
  }
}
