// The tournaments as they are stored: who made them, who drives, and how far they have come.
import type { TournamentConfig, TournamentPreset, TournamentState } from '@/group/tournaments/tournamentRecords';
import type { BackEnd } from '../../BackEnd';
import { suspendedIds } from '../../social/staff/silences';

export interface StoredTournament {
  id: number;
  /** Whoever made it; null once that account is gone. */
  accountId: number | null;
  createdAt: number;
  /** The key under which its creator's page asked for it. */
  nonce: string | null;
  title: string;
  at: number;
  openAt: number;
  max: number;
  pub: boolean;
  passwordHash: string | null;
  cfg: TournamentConfig;
  /** The first prize. */
  car: string;
  /** "aberto" is never stored: it follows from the clock. */
  state: Exclude<TournamentState, 'aberto'>;
  cuts: number[];
  phasesDone: number;
  drivers: number;
  endedAt: number | null;
}

export interface Entry {
  accountId: number;
  outPhase: number | null;
  place: number | null;
}

type NewTournament = Pick<
  StoredTournament,
  'accountId' | 'title' | 'at' | 'openAt' | 'max' | 'pub' | 'passwordHash' | 'cfg' | 'car'
> & { nonce?: string };

export function findTournament({ store }: BackEnd, id: number): StoredTournament | undefined {
  return store.get`SELECT * FROM tournaments WHERE id = ${id}`;
}

export function tournamentByNonce({ store }: BackEnd, accountId: number, nonce: string): StoredTournament | undefined {
  return store.get`SELECT * FROM tournaments WHERE account_id = ${accountId} AND nonce = ${nonce}`;
}

export function addTournament({ store, clock }: BackEnd, tournament: NewTournament): number {
  return store.insert('tournaments', { ...tournament, createdAt: clock.now() });
}

export function updateTournament(
  { store }: BackEnd,
  id: number,
  changes: Partial<Pick<StoredTournament, 'state' | 'cuts' | 'phasesDone' | 'drivers' | 'endedAt'>>,
): void {
  store.update('tournaments', id, changes);
}

/** The tournament will not be held, and whoever waits in its room is told. */
export function callOff(backEnd: BackEnd, id: number): void {
  updateTournament(backEnd, id, { state: 'cancelado', endedAt: backEnd.clock.now() });
  backEnd.store.afterCommit(() => backEnd.relay.tournaments.cancel(id));
}

/** Before an account is deleted. What has begun goes on to its end. */
export function callOffAllOf(backEnd: BackEnd, accountId: number): void {
  const planned = backEnd.store.column<number>`
    SELECT id FROM tournaments WHERE account_id = ${accountId} AND state = 'agendado'`;
  for (const id of planned) callOff(backEnd, id);
}

/** Those that are still to come or running, the next one first, and then those that ended since that time. */
export function tournamentsSince({ store }: BackEnd, endedSince: number): StoredTournament[] {
  return store.all`
    SELECT * FROM tournaments
    WHERE state IN ('agendado', 'andamento') OR (state IN ('fim', 'expirado') AND ended_at >= ${endedSince})
    ORDER BY ended_at IS NOT NULL, state = 'agendado', at, id`;
}

/** Whose hour has come, or which a restart of the server has cut off. */
export function tournamentsDue({ store }: BackEnd, now: number): number[] {
  return store.column`
    SELECT id FROM tournaments WHERE state = 'andamento' OR (state = 'agendado' AND at <= ${now}) ORDER BY at`;
}

export function countMadeSince({ store }: BackEnd, accountId: number, since: number): number {
  return store.count`SELECT COUNT(*) FROM tournaments WHERE account_id = ${accountId} AND created_at >= ${since}`;
}

export function endedTournaments({ store }: BackEnd, since: number): number[] {
  return store.column`SELECT id FROM tournaments WHERE state = 'fim' AND ended_at >= ${since} ORDER BY ended_at`;
}

export function entriesOf({ store }: BackEnd, id: number): Entry[] {
  return store.all`
    SELECT account_id, out_phase, place FROM tournament_entries WHERE tournament_id = ${id} ORDER BY at, account_id`;
}

export function countEntries({ store }: BackEnd, id: number): number {
  return store.count`SELECT COUNT(*) FROM tournament_entries WHERE tournament_id = ${id}`;
}

export function isEntered({ store }: BackEnd, id: number, accountId: number): boolean {
  return (
    store.count`SELECT COUNT(*) FROM tournament_entries WHERE tournament_id = ${id} AND account_id = ${accountId}` > 0
  );
}

/** Answers false when that device has an entry already. */
export function addEntry({ store, clock }: BackEnd, id: number, accountId: number, dev: string): boolean {
  return (
    store.run`
      INSERT OR IGNORE INTO tournament_entries (tournament_id, account_id, dev, at)
      VALUES (${id}, ${accountId}, ${dev}, ${clock.now()})` > 0
  );
}

export function removeEntry({ store }: BackEnd, id: number, accountId: number): void {
  store.run`DELETE FROM tournament_entries WHERE tournament_id = ${id} AND account_id = ${accountId}`;
}

/** After a phase: the place in it, and for whoever fell its number. */
export function placeEntry({ store }: BackEnd, id: number, { accountId, outPhase, place }: Entry): void {
  store.run`
    UPDATE tournament_entries SET out_phase = ${outPhase}, place = ${place}
    WHERE tournament_id = ${id} AND account_id = ${accountId}`;
}

/**
 * Places run on from phase to phase, so those who fell in the last but one follow the finalists. In the place of whoever is
 * suspended the next one moves up.
 */
export function podiumOf(backEnd: BackEnd, id: number, places: number): { accountId: number; place: number }[] {
  const suspended = suspendedIds(backEnd);
  const placed = backEnd.store.column<number>`
    SELECT tournament_entries.account_id FROM tournament_entries JOIN tournaments ON id = tournament_id
    WHERE id = ${id} AND state = 'fim' AND place NOT NULL ORDER BY place`;
  const ranked = placed.filter((accountId) => !suspended.includes(accountId)).slice(0, places);
  return ranked.map((accountId, index) => ({ accountId, place: index + 1 }));
}

export function presetsOf({ store }: BackEnd, accountId: number): TournamentPreset[] {
  return store.column`SELECT preset FROM tournament_presets WHERE account_id = ${accountId} ORDER BY name`;
}

export function savePreset({ store }: BackEnd, accountId: number, preset: TournamentPreset): void {
  store.run`INSERT OR REPLACE INTO tournament_presets VALUES (${accountId}, ${preset.name}, ${preset})`;
}

export function deletePreset({ store }: BackEnd, accountId: number, name: string): void {
  store.run`DELETE FROM tournament_presets WHERE account_id = ${accountId} AND name = ${name}`;
}
