/** The player's day, its missions, the two season passes, levels and achievements. */
import type { AchievementList } from '@/progress/achievements/achievementRecords';
import type { LevelTable } from '@/progress/levels/levelRecords';
import type { Passe2State } from '@/progress/pass/passe2/passe2Records';
import type { PassTrack, ProgressState } from '@/progress/pass/passRecords';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { BodyOf, RouteName } from '../accountUser';
import { call, REPLY_FEATURES } from '../client/serverCall';
import { request } from '../client/session';
import { withNonce } from '../client/withNonce';

type ProgressRoute = Extract<RouteName, `POST /api/progress/${'daily' | 'mission' | `pass${string}`}`>;

/** Asked for again after a lost answer, a claim gets that answer. What is refused, another device may have collected. */
async function claim<Name extends ProgressRoute>(account: AccountClient, name: Name, body: BodyOf<Name>) {
  const what = JSON.stringify([name, account.progressState?.day, body]);
  const reply = await withNonce(account, what, (nonce) => request(account, name, { ...body, nonce }));
  if (!reply.ok && !reply.net) await progress(account);
  return reply;
}

/** Null when there is no telling. */
export async function progress(account: AccountClient): Promise<ProgressState | null> {
  const reply = await request(account, 'GET /api/progress');
  return reply.ok ? reply.progress : null;
}

export function claimDaily(account: AccountClient) {
  return claim(account, 'POST /api/progress/daily', {});
}

export function claimMission(account: AccountClient, id: string) {
  return claim(account, 'POST /api/progress/mission', { id });
}

/** A level may give a reward and its gold at once; `got` names both. */
export async function claimPass(account: AccountClient, tier: number, track: PassTrack) {
  const reply = await claim(account, 'POST /api/progress/pass', { tier, track, ft: REPLY_FEATURES });
  return reply.ok ? { ...reply, got: reply.got.join(' + ') } : reply;
}

export function claimPassAll(account: AccountClient) {
  return claim(account, 'POST /api/progress/pass/all', {});
}

export function claimPassExtra(account: AccountClient) {
  return claim(account, 'POST /api/progress/pass/extra', {});
}

/** The second pass; without an answer, or before its first season, it is not `on`. */
export async function passe2(account: AccountClient): Promise<Passe2State> {
  const { token } = account;
  const reply = await call(account, 'GET /api/passe2');
  if (!reply.ok) return { on: false };
  if (token === account.token) keepPasse2(account, reply);
  return reply;
}

function keepPasse2(account: AccountClient, state?: Passe2State): void {
  if (state?.on) account.passe2State = state;
}

type Passe2Route = Extract<RouteName, `POST /api/passe2/${string}`>;

/** What an act on the second pass answers; each act tells its own part of it. */
export interface Passe2Answer {
  ok: boolean;
  error?: string;
  net?: boolean;
  /** In words, all that was given. */
  got?: string[];
  gold: number;
  gems: number;
  /** How many things were collected. */
  n?: number;
  levels?: number;
  need?: number;
  passe2?: Passe2State;
}

async function act<Name extends Passe2Route>(account: AccountClient, name: Name, body: BodyOf<Name>) {
  const { token } = account;
  const reply = (await request(account, name, body)) as Partial<Passe2Answer> & { ok: boolean };
  if (token === account.token) keepPasse2(account, reply.passe2);
  const answer: Passe2Answer = { ...reply, gold: reply.gold ?? 0, gems: reply.gems ?? 0 };
  return answer;
}

export function passe2Claim(account: AccountClient, tier: number, track: PassTrack) {
  return act(account, 'POST /api/passe2/claim', { tier, track });
}

export function passe2ClaimAll(account: AccountClient) {
  return act(account, 'POST /api/passe2/claimAll', {});
}

/** As it was shown, and at which of the player's levels: after a lost answer the next try is the same purchase. */
export type Passe2Order = Omit<BodyOf<'POST /api/passe2/buy'>, 'nonce'> & { tier?: number };
export type Passe2Purchase = Passe2Order['kind'];

export function passe2Buy(account: AccountClient, shown: Passe2Order) {
  const { tier, ...order } = shown;
  return withNonce(account, `passe2 ${JSON.stringify(shown)}`, (nonce) =>
    act(account, 'POST /api/passe2/buy', { ...order, nonce }),
  );
}

export function passe2Vale(account: AccountClient, car: string, part: BodyOf<'POST /api/passe2/vale'>['part']) {
  return withNonce(account, `voucher ${car} ${part}`, (nonce) =>
    act(account, 'POST /api/passe2/vale', { car, part, nonce }),
  );
}

/** @param kit as it was shown, at that place of the list */
export function passe2Kit(account: AccountClient, car: string, i: number, kit?: { s: number; d: number }) {
  return withNonce(account, `kit ${car} ${kit?.s} ${kit?.d}`, (nonce) =>
    act(account, 'POST /api/passe2/kit', { car, i, kit, nonce }),
  );
}

type MissionKind = BodyOf<'POST /api/passe2/missao'>['kind'];

export function passe2Mission(account: AccountClient, kind: MissionKind, id: string, week: number) {
  return act(account, 'POST /api/passe2/missao', { kind, id, week });
}

export function passe2MissionsAll(account: AccountClient) {
  return act(account, 'POST /api/passe2/missoesAll', {});
}

export function passe2Bonus(account: AccountClient) {
  return act(account, 'POST /api/passe2/bonus', {});
}

export function passe2Pack(account: AccountClient, week: number) {
  return act(account, 'POST /api/passe2/pacote', { week });
}

/** @param id of the mission that was shown in that place */
export function passe2Swap(account: AccountClient, kind: MissionKind, slot: number, id: string, week: number) {
  return withNonce(account, `swap ${kind} ${week} ${slot} ${id}`, (nonce) =>
    act(account, 'POST /api/passe2/trocar', { kind, slot, id, week, nonce }),
  );
}

/** The trail of levels, with the player's own progress when somebody is signed in. */
export async function levels(account: AccountClient): Promise<LevelTable | null> {
  const reply = await call(account, 'GET /api/levels');
  return reply.ok && Array.isArray(reply.levels?.rows) ? reply.levels : null;
}

/** Starts the next saved "2x XP", or adds it to the one that runs. */
export async function levelsBoost(account: AccountClient) {
  if (!account.hasSession) return { ok: false, error: tr('conta.signIn') };
  const reply = await withNonce(account, 'xp boost', (nonce) => request(account, 'POST /api/levels/boost', { nonce }));
  return reply.ok ? { ok: true, min: reply.min, until: reply.until } : { ok: false, error: reply.error };
}

export async function achievements(account: AccountClient): Promise<AchievementList | null> {
  if (!account.hasSession) return null;
  const reply = await call(account, 'GET /api/achievements');
  return reply.ok ? reply.ach : null;
}
