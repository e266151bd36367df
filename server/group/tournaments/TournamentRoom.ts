// The room of one tournament: drivers wait in it from phase to phase, and its creator and all who are out watch. What
// it has decided stands in the store before anybody is told, so after a restart the next phase follows.
import type { PhaseEnd, RoomState, TournamentEvent, TournamentMatch } from '@/group/tournaments/tournamentRecords';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { type Reason, worded } from '../../http/reasons';
import type { Entrant, Hall, Player } from '../../online/Player';
import { suspendedIds } from '../../social/staff/silences';
import type { Link } from '../../sockets/service';
import { logFault } from '../../status/logFault';
import { SECOND_MS } from '../../time/calendar';
import { Phase, type Placed } from './Phase';
import { namedPodium, ownerName } from './tournamentPage';
import { cutsOf, TOURNAMENT } from './tournamentRules';
import {
  type Entry,
  entriesOf,
  findTournament,
  placeEntry,
  type StoredTournament,
  updateTournament,
} from './tournaments';
import { tournamentReason } from './tournamentTexts';

const BETWEEN_PHASES_MS = 60 * SECOND_MS;
const TOLD_EVERY_MS = { room: SECOND_MS, live: 500 } as const;
/** Whoever drove to the end sees the result of the race first. */
const RESULT_SHOWN_MS = 4 * SECOND_MS;
/** A room that nobody has opened before its hour, as after a restart, waits so long for its drivers. */
const GATHERING_MS = 30 * SECOND_MS;
/** Whoever was cut off so shortly before a phase is on its grid, and may be back for the go. */
const RETURN_MS = 15 * SECOND_MS;
/** So far a driver must have come in the first phase to count for the size of the field. */
const REAL_METRES = 300;

export class TournamentRoom implements Hall {
  private st: RoomState;
  /** By account. */
  private readonly present = new Map<number, Entrant>();
  private readonly cutOff = new Map<number, Entrant & { lostAt: number }>();
  private entries = new Map<number, Entry>();
  private phase: Phase | null = null;
  private lastEnd: PhaseEnd | null = null;
  /** How far the drivers of the last phase had come, if they all fell silent together. */
  private broken: readonly Placed[] = [];
  /** When the phase's end is told. */
  private endToldAt = Number.POSITIVE_INFINITY;
  private nextStart: number;
  private why: Reason | null = null;
  private isChanged = false;
  private readonly owner: string;
  private readonly toldAt = { room: 0, live: 0 };

  constructor(
    private readonly backEnd: BackEnd,
    private tournament: StoredTournament,
    now: number,
  ) {
    const { state, at } = tournament;
    this.readEntries();
    this.st = state === 'agendado' ? 'espera' : state === 'andamento' ? 'intervalo' : 'fim';
    this.nextStart = this.st === 'espera' ? Math.max(at, now + GATHERING_MS) : now + BETWEEN_PHASES_MS;
    this.owner = ownerName(backEnd, tournament);
  }

  get links(): Link[] {
    return Array.from(this.present.values(), ({ player }) => player.link);
  }

  get isDeserted(): boolean {
    return this.present.size === 0 && this.st === 'fim';
  }

  /** Answers why not, or null. */
  admit(entrant: Entrant, now: number): Reason | null {
    const { accountId, player } = entrant;
    const { state, openAt, accountId: ownerId } = this.tournament;
    if (accountId === null) return tournamentReason('tournament.signIn');
    if (state === 'cancelado' || state === 'expirado') return tournamentReason('tournament.over');
    if (state === 'agendado' && now < openAt) return tournamentReason('tournament.notOpen');
    // Somebody may have signed up since.
    if (this.st === 'espera') this.readEntries();
    if (accountId !== ownerId && !this.entries.has(accountId)) return tournamentReason('tournament.notIn');
    this.present.set(accountId, entrant);
    this.cutOff.delete(accountId);
    player.hall = this;
    this.tellRoom([entrant]);
    this.phase?.race?.readmitToGrid(accountId, player, now);
    if (this.st === 'intervalo' && this.lastEnd) this.tell(player, { ev: 'fase', ...this.lastEnd });
    this.isChanged = true;
    return null;
  }

  leave(player: Player, now: number): void {
    player.hall = null;
    for (const [accountId, entrant] of this.present) {
      if (entrant.player !== player) continue;
      this.present.delete(accountId);
      this.cutOff.set(accountId, { ...entrant, lostAt: now });
    }
    this.isChanged = true;
  }

  /** Its creator need not wait for the hour. */
  startEarly(player: Player, now: number): void {
    if (player.accountId !== this.tournament.accountId || this.st !== 'espera') return;
    if (this.drivers.length >= TOURNAMENT.fewestDrivers) this.startPhase(now);
    else this.tell(player, { ev: 'aviso', ...worded({ text: tournamentReason('tournament.needFour') }) });
  }

  tick(now: number): void {
    if (this.st === 'espera' && now >= this.nextStart) this.startAtTheHour(now);
    else if (this.st === 'intervalo' && now >= this.nextStart) this.startPhase(now);
    else if (this.st === 'largada' && this.phase?.race && now >= this.phase.race.goAt) this.turnTo('corrida');
    if (now >= this.endToldAt) this.tellEnd();
    if (this.st === 'corrida' && now - this.toldAt.live >= TOLD_EVERY_MS.live) this.tellLive(now);
    if (!this.isChanged || now - this.toldAt.room < TOLD_EVERY_MS.room) return;
    this.isChanged = false;
    this.toldAt.room = now;
    this.tellRoom(this.present.values());
  }

  /** The tournament will not be held, or not to its end. */
  close(state: 'cancelado' | 'expirado', why: Reason): void {
    if (state === 'expirado') this.save({ state, endedAt: this.backEnd.clock.now() });
    this.why = why;
    this.turnTo('fim');
    this.tellAll({ ev: 'fim', ...worded({ why }) });
  }

  /** Who is here and still in. */
  private get drivers(): Entrant[] {
    return this.stillIn(this.present);
  }

  private stillIn<Each extends Entrant>(entrants: ReadonlyMap<number, Each>): Each[] {
    return [...entrants].flatMap(([id, entrant]) => (this.entries.get(id)?.outPhase === null ? [entrant] : []));
  }

  private cutOffAt(now: number): Entrant[] {
    return this.stillIn(this.cutOff).filter(({ lostAt }) => now - lostAt < RETURN_MS);
  }

  private startAtTheHour(now: number): void {
    const count = this.drivers.length + this.cutOffAt(now).length;
    if (count >= TOURNAMENT.fewestDrivers) this.startPhase(now);
    else this.close('expirado', tournamentReason('tournament.few'));
  }

  private startPhase(now: number): void {
    const { tournament } = this;
    const cutOff = this.cutOffAt(now);
    const drivers = [...this.drivers, ...cutOff];
    const { cfg, phasesDone } = tournament;
    const fase = phasesDone + 1;
    const planned = cutsOf(drivers.length, TOURNAMENT.mostPhases - phasesDone);
    const [passa = 0] = planned;
    this.save({ state: 'andamento', cuts: [...tournament.cuts.slice(0, phasesDone), ...planned] });
    const match = { cfg, fase, total: fase + planned.length, n: drivers.length, passa, final: passa === 0 };
    if (drivers.length === 0) {
      // If nobody is here to drive it again, the broken phase counts.
      this.endPhase(match, this.broken);
      return;
    }
    const phase = new Phase(match, (placed, isBroken) => this.endPhase(match, placed, isBroken));
    for (const { player } of drivers) player.room?.leave(player, now);
    this.phase = phase;
    phase.race = this.backEnd.relay.startRace({ mode: cfg.mode, entrants: drivers, contest: phase }, now);
    for (const { player } of cutOff) phase.race.leave(player, now, 'mayReturn');
    this.nextStart = phase.race.goAt;
    this.lastEnd = null;
    this.turnTo('largada');
  }

  /** Writes who goes on and who is out. If the phase is broken, or that fails, it is driven again. */
  private endPhase(match: TournamentMatch, results: readonly Placed[], isBroken = false): void {
    const now = this.backEnd.clock.now();
    this.nextStart = now + RESULT_SHOWN_MS + BETWEEN_PHASES_MS;
    this.endToldAt = now + RESULT_SHOWN_MS;
    this.broken = isBroken ? results : [];
    if (isBroken) return;
    const placed = this.withAbsent(results);
    try {
      this.backEnd.store.transaction(() => this.writePhase(match, placed, now));
      const top = placed.map(({ name, d, reason }, index) => ({ place: index + 1, name, d, reason }));
      const { fase, total, passa, n } = match;
      this.lastEnd = { fase, total, passa, n, top };
      this.tournament = findTournament(this.backEnd, this.tournament.id) ?? this.tournament;
      this.readEntries();
    } catch (error) {
      logFault(this.backEnd, 'A phase could not be written.', error);
      this.lastEnd = null;
    }
  }

  private readEntries(): void {
    const entries = entriesOf(this.backEnd, this.tournament.id);
    this.entries = new Map(entries.map((entry) => [entry.accountId, entry]));
  }

  /** Whoever missed the start, or has been suspended, comes after all who drove, in the order of the last phase. */
  private withAbsent(results: readonly Placed[]): Placed[] {
    const suspended = suspendedIds(this.backEnd);
    const placed = results.filter(({ reason, accountId }) => reason !== 'wo' && !suspended.includes(accountId));
    const drove = new Set(placed.map(({ accountId }) => accountId));
    const absent = [...this.entries.values()]
      .filter(({ accountId, outPhase }) => outPhase === null && !drove.has(accountId))
      .sort((a, b) => (a.place ?? 0) - (b.place ?? 0))
      .flatMap(({ accountId }) => {
        const account = findAccountById(this.backEnd, accountId);
        return account ? [{ accountId, name: account.name, d: 0, reason: 'wo' } as const] : [];
      });
    return [...placed, ...absent];
  }

  private writePhase({ fase, passa }: TournamentMatch, placed: readonly Placed[], now: number): void {
    const { backEnd } = this;
    const { id } = this.tournament;
    placed.forEach(({ accountId, reason }, index) => {
      const drove = reason !== 'wo';
      const outPhase = drove && index < passa ? null : fase;
      // Somebody who never drove has no place, or a small field would give them a prize.
      placeEntry(backEnd, id, { accountId, outPhase, place: drove || fase > 1 ? index + 1 : null });
    });
    const isOver = passa === 0;
    updateTournament(backEnd, id, {
      phasesDone: fase,
      drivers: fase === 1 ? placed.filter(({ d }) => d >= REAL_METRES).length : undefined,
      state: isOver ? 'fim' : undefined,
      endedAt: isOver ? now : undefined,
    });
  }

  private save(changes: Partial<Pick<StoredTournament, 'state' | 'cuts' | 'endedAt'>>): void {
    updateTournament(this.backEnd, this.tournament.id, changes);
    Object.assign(this.tournament, changes);
  }

  private turnTo(st: RoomState): void {
    this.st = st;
    this.isChanged = true;
    this.toldAt.room = 0;
  }

  private tellEnd(): void {
    this.endToldAt = Number.POSITIVE_INFINITY;
    this.phase = null;
    const isOver = this.tournament.state === 'fim';
    this.turnTo(isOver ? 'fim' : 'intervalo');
    if (this.lastEnd) this.tellAll({ ev: 'fase', ...this.lastEnd });
    else {
      const text = tournamentReason(this.broken.length > 0 ? 'tournament.broken' : 'tournament.again');
      this.tellAll({ ev: 'aviso', ...worded({ text }) });
    }
    if (isOver) this.tellAll({ ev: 'fim', podium: namedPodium(this.backEnd, this.tournament.id) });
  }

  private tellLive(now: number): void {
    const { phase } = this;
    if (!phase?.race) return;
    this.toldAt.live = now;
    const el = (now - phase.race.goAt) / SECOND_MS;
    const text = JSON.stringify({ t: 'tv', l: phase.cars, el });
    for (const entrant of this.present.values())
      if (this.onlyWatches(entrant)) entrant.player.link.send(text, 'passing');
  }

  private onlyWatches({ accountId }: Entrant): boolean {
    return accountId === null || this.entries.get(accountId)?.outPhase !== null;
  }

  private tellRoom(receivers: Iterable<Entrant>): void {
    const room = this.sharedState();
    const cars = this.phase?.race?.racers.map(({ car }) => ({ id: car.entry.id, name: car.entry.name })) ?? [];
    for (const entrant of receivers) {
      const spec = this.onlyWatches(entrant);
      const own = this.entries.get(entrant.accountId ?? 0);
      const me = own && { vivo: own.outPhase === null, out: own.outPhase ?? undefined, place: own.place ?? undefined };
      this.tell(entrant.player, { ev: 'sala', ...room, spec, me, list: spec ? cars : [] });
    }
  }

  /** What all in the room are told alike. */
  private sharedState() {
    const { tournament, owner, st, phase, why, drivers } = this;
    const { id, title, cfg, at, cuts, phasesDone } = tournament;
    const isWaiting = st === 'espera';
    const plan = isWaiting ? cutsOf(Math.max(drivers.length, TOURNAMENT.fewestDrivers)) : cuts;
    const { fase = phasesDone, n = drivers.length, passa = 0, final = false } = phase?.match ?? {};
    return {
      title,
      owner,
      cfg,
      total: plan.length + 1,
      st,
      at,
      cuts: plan,
      fase,
      n,
      passa,
      final,
      on: drivers.length,
      min: TOURNAMENT.fewestDrivers,
      names: isWaiting ? drivers.map(({ card }) => card.name) : [],
      next: st === 'largada' || st === 'intervalo' ? this.nextStart : undefined,
      podium: st === 'fim' && !why ? namedPodium(this.backEnd, id) : undefined,
      ...(why && worded({ why })),
    };
  }

  private tellAll(event: TournamentEvent): void {
    for (const { player } of this.present.values()) this.tell(player, event);
  }

  private tell(player: Player, event: TournamentEvent): void {
    player.send({ t: 'tn', now: this.backEnd.clock.now(), ...event });
  }
}
