// Which modifiers were in force when. Runs are reported late, so a modifier that has ended is kept for a while.
import { TICKET_LIFE_MS } from '@/account/runs/runRules';
import { fnv1a } from '@/base/hashes';
import { LIVE_MOD_NAMES } from '@/live/liveMods';
import type { LiveMod, LiveModId } from '@/live/liveRecords';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, worded } from '../../http/reasons';
import { DAY_MS } from '../../time/calendar';
import { forgetShowGold, type PlannedShow, showsBetween, titleReason } from './liveShows';
import { takenToday } from './liveTakings';
import { LIVE_PAY, SCRATCHES } from './liveTuning';

const reason = defineReasons(
  {
    'live.gem_tavexo': 'A cada {every} raspões, um diamante.',
    'live.gold_x2': 'Toda corrida paga o dobro de ouro.',
    'live.gold_x3': 'Toda corrida paga o triplo de ouro.',
    'live.gift_rain': 'Pegue os presentes na pista: cada um vale ouro.',
    'live.neon_night': 'A noite inteira acende em neon.',
    'live.police_vacation': 'As viaturas vestiram cor de praia.',
    'live.police_turbo': 'Viaturas pretas com brilho laranja.',
    'live.confetti_pass': 'Cada ultrapassagem solta confete.',
    'live.toy_traffic': 'O trânsito saiu da caixa de brinquedos.',
    'live.champion': 'Quem vence a corrida ganha uma festa.',
    'live.neon_rain': 'Está chovendo luz na rodovia.',
    'live.lava_road': 'As bordas da pista viraram lava.',
    'live.rainbow': 'Arco-íris no horizonte e atrás de cada carro.',
    'live.glitch': 'A rodovia está com defeito. Ou quase.',
    'live.toy_nitro': 'O nitro solta confete e assobia.',
    'live.police_parade': 'As viaturas desfilam em cores de festa.',
    'live.fireworks_storm': 'Fogos no céu, sem parar.',
    'live.snack_rain': 'Está chovendo coxinha. Não dá para comer.',
  },
  { every: SCRATCHES.every },
);

/** Ids that the game keeps are no longer than this. */
export const RANDOM_ID_DIGITS = 12;
const KEPT_MS = TICKET_LIFE_MS + DAY_MS;

export interface LiveSpan {
  id: string;
  mod: LiveModId;
  start: number;
  until: number;
  show?: PlannedShow;
  /** Whose event in a room it is. */
  host?: string;
}

/** A show's modifiers have the same ids before it starts, so that each game turns them on by itself. */
export function spansOf(show: PlannedShow): LiveSpan[] {
  const { id, start, until } = show;
  return show.mods.map((mod, index) => ({ id: `${id}.${index}`, mod, start, until, show }));
}

/** Those of all rooms that were in force at some moment of that time. */
export function spansBetween(backEnd: BackEnd, from: number, to: number): LiveSpan[] {
  const single = backEnd.store.all<LiveSpan>`SELECT * FROM live_mods WHERE until > ${from} AND start < ${to}`;
  return [...single, ...showsBetween(backEnd, from, to).flatMap(spansOf)];
}

export function startMod({ store, random, clock }: BackEnd, mod: LiveModId, lastsMs: number): LiveSpan {
  const start = Math.floor(clock.now());
  const span = { id: random.hex(RANDOM_ID_DIGITS), mod, start, until: start + lastsMs };
  store.insert('live_mods', span);
  return span;
}

/** Answers how many there were. */
export function stopMods({ store, clock }: BackEnd, mod: string): number {
  const now = Math.floor(clock.now());
  return store.run`UPDATE live_mods SET until = ${now} WHERE (mod = ${mod} OR id = ${mod}) AND until > ${now}`;
}

/** As a player's game shows it, with what that player has got of it today. */
export function tellSpan(backEnd: BackEnd, span: LiveSpan, accountId: number | null, scope: LiveMod['scope']): LiveMod {
  const { id, mod, start, until, show, host } = span;
  const pay = LIVE_PAY[mod];
  const got = pay && accountId !== null ? takenToday(backEnd, accountId, mod) : 0;
  // A guest could not be paid, and finds nothing to catch.
  const out = pay && pay.cap > 0 && (accountId === null || got >= pay.cap);
  const desc = reason(`live.${mod}`);
  const evt = show && titleReason(show);
  return {
    id,
    mod,
    name: LIVE_MOD_NAMES[mod],
    start,
    until,
    scope,
    kind: pay ? 'econ' : 'visual',
    ...(pay && { ...pay, got, out }),
    ...(show && { ev: show.id, evt: show.title, evc: show.theme }),
    ...(evt ? worded({ desc, evt }) : worded({ desc })),
    ...(host && { host, hue: fnv1a(host) % 360 }),
  };
}

/** Somebody with an account is in a room where gifts rain. */
export function noteRainGuest({ store }: BackEnd, accountId: number, { id, until }: LiveSpan, from: number): void {
  store.run`INSERT OR IGNORE INTO live_rain_guests VALUES (${id}, ${accountId}, ${Math.floor(from)}, ${until})`;
}

/** The player has left the rain, or for all of them it has stopped. */
export function endRain({ store }: BackEnd, id: string, now: number, accountId: number | null = null): void {
  const at = Math.floor(now);
  store.run`
    UPDATE live_rain_guests SET until = ${at}
    WHERE mod_id = ${id} AND until > ${at} AND (account_id = ${accountId} OR ${accountId} IS NULL)`;
}

/** The times that an account spent in rooms with gifts. */
export function rainBetween({ store }: BackEnd, accountId: number, from: number, to: number): LiveSpan[] {
  return store.all`
    SELECT mod_id AS id, 'gift_rain' AS mod, start, until FROM live_rain_guests
    WHERE account_id = ${accountId} AND until > ${from} AND start < ${to}`;
}

/** A run that began in them can no longer be reported. */
export function forgetOldLive(backEnd: BackEnd): boolean {
  const { store, clock } = backEnd;
  const before = clock.now() - KEPT_MS;
  return (
    forgetShowGold(backEnd, before) ||
    store.deleteSome`DELETE FROM live_mods WHERE until < ${before}` ||
    store.deleteSome`DELETE FROM live_shows WHERE until < ${before}` ||
    store.deleteSome`DELETE FROM live_rain_guests WHERE until < ${before}`
  );
}
