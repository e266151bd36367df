// What the season pass gives to cars: vouchers, which raise a part for good, and kits, which raise a whole car for days.
import { type CarPerf, PART_MAX_LEVEL, PERF_PARTS, type PerfPart } from '@/cars/upgrades/carPerf';
import { withKit } from '@/cars/upgrades/timedKit';
import { PASSE2_CONFIG } from '@/progress/pass/passe2/passe2Config';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { DAY_MS } from '../time/calendar';
import { carPerfOf, setCarPerf } from './carPerf';

interface Kit {
  /** Its stage. */
  s: number;
  /** For how many days it works. */
  d: number;
}

interface RunningKit {
  s: number;
  until: number;
}

interface PerfExtras {
  vouchers: number;
  /** Not yet used, in the order in which they came. */
  kits: Kit[];
}

const reason = defineReasons({
  'kit.noVoucher': 'Você não tem vale-peça.',
  'kit.partMax': 'Essa peça já está no máximo.',
  'kit.gone': 'Esse kit não está mais na sua lista.',
  'kit.better': 'Este carro já está com um kit melhor.',
  'kit.noGain': 'Este carro já chegou ao estágio desse kit.',
});

export function perfExtrasOf({ store }: BackEnd, accountId: number): PerfExtras {
  const extras = store.get<PerfExtras>`SELECT vouchers, kits FROM perf_extras WHERE account_id = ${accountId}`;
  return extras ?? { vouchers: 0, kits: [] };
}

function saveExtras({ store }: BackEnd, accountId: number, { vouchers, kits }: PerfExtras): void {
  store.run`INSERT OR REPLACE INTO perf_extras VALUES (${accountId}, ${vouchers}, ${kits})`;
}

export function addVouchers(backEnd: BackEnd, accountId: number, count: number): void {
  const extras = perfExtrasOf(backEnd, accountId);
  saveExtras(backEnd, accountId, { ...extras, vouchers: extras.vouchers + count });
}

export function addKit(backEnd: BackEnd, accountId: number, [s, d]: readonly [stage: number, days: number]): void {
  const extras = perfExtrasOf(backEnd, accountId);
  saveExtras(backEnd, accountId, { ...extras, kits: [...extras.kits, { s, d }] });
}

export function useVoucher(backEnd: BackEnd, accountId: number, model: string, part: PerfPart): void {
  const extras = perfExtrasOf(backEnd, accountId);
  if (extras.vouchers < 1) throw refuse(reason('kit.noVoucher'), { status: 409 });
  const perf = carPerfOf(backEnd, accountId, model);
  if (perf[part] >= PART_MAX_LEVEL) throw refuse(reason('kit.partMax'), { status: 409 });
  setCarPerf(backEnd, accountId, model, { ...perf, [part]: perf[part] + 1 });
  saveExtras(backEnd, accountId, { ...extras, vouchers: extras.vouchers - 1 });
}

/**
 * Another kit of the same stage makes the running one last longer. A better one takes its place, and what is left of the
 * running one goes back to the list: a day that has begun counts as whole.
 * @param wanted kits that are alike are all the same to the player
 */
export function useKit(backEnd: BackEnd, accountId: number, model: string, wanted: Kit | undefined): void {
  const extras = perfExtrasOf(backEnd, accountId);
  const kit = extras.kits.find(({ s, d }) => s === wanted?.s && d === wanted.d);
  if (!kit) throw refuse(reason('kit.gone'), { status: 409 });
  const { s, d } = kit;
  const perf = carPerfOf(backEnd, accountId, model);
  if (PERF_PARTS.every((part) => perf[part] >= s)) throw refuse(reason('kit.noGain'), { status: 409 });
  const now = backEnd.clock.now();
  const running = runningKits(backEnd, accountId)[model];
  if (running && running.s > s) throw refuse(reason('kit.better'), { status: 409 });

  const goesOn = running?.s === s;
  const until = (goesOn ? running.until : now) + d * DAY_MS;
  backEnd.store.run`INSERT OR REPLACE INTO running_kits VALUES (${accountId}, ${model}, ${s}, ${until})`;
  const kits = extras.kits.filter((kept) => kept !== kit);
  if (running && !goesOn) kits.push({ s: running.s, d: Math.ceil((running.until - now) / DAY_MS) });
  saveExtras(backEnd, accountId, { ...extras, kits });
}

/** By model: the user record's `perfT`. */
export function runningKits({ store, clock }: BackEnd, accountId: number): Record<string, RunningKit> {
  const rows = store.all<RunningKit & { model: string }>`
    SELECT model, s, until FROM running_kits WHERE account_id = ${accountId} AND until > ${clock.now()}`;
  return Object.fromEntries(rows.map(({ model, s, until }) => [model, { s, until }]));
}

/** The tuning with which a run may have been driven that began then. */
export function racePerfOf(backEnd: BackEnd, accountId: number, model: string, startedAt: number): CarPerf {
  const perf = carPerfOf(backEnd, accountId, model);
  const kit = backEnd.store.get<RunningKit>`
    SELECT s, until FROM running_kits
    WHERE account_id = ${accountId} AND model = ${model} AND until > ${startedAt - PASSE2_CONFIG.kitGraceMs}`;
  return kit ? withKit(perf, kit.s) : perf;
}
