// The tables of devices on their way to a playing account, and of the steps that each has taken.
import { brasiliaDay } from '@/base/brasilia';
import type { Campaign, FunnelOrigin, FunnelStep } from '@/site/funnelTable';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';

/** After its last report. */
const KEPT_MS = 365 * DAY_MS;

interface StepReport {
  dev: string;
  step: FunnelStep;
  seg: FunnelOrigin;
  utm?: Campaign;
  /** In ms. */
  took?: number;
  /** The model that was chosen. */
  car?: string;
}

export function isKnownDevice({ store }: BackEnd, dev: string): boolean {
  return store.count`SELECT COUNT(*) FROM funnel_devices WHERE dev = ${dev}` > 0;
}

/** When its first page reported; null for one that never did. */
export function deviceSince({ store }: BackEnd, dev: string): number | null {
  return store.column<number>`SELECT first_at FROM funnel_devices WHERE dev = ${dev}`[0] ?? null;
}

/** A device's origin is that of its first report, and a step counts once. */
export function noteStep({ store, clock }: BackEnd, { dev, step, seg, utm, took, car }: StepReport): void {
  const now = clock.now();
  const lastAt = store.column<number>`SELECT last_at FROM funnel_devices WHERE dev = ${dev}`[0];
  const isNewDay = lastAt !== undefined && brasiliaDay(lastAt) !== brasiliaDay(now);
  store.run`
    INSERT INTO funnel_devices (dev, seg, utm, first_at, last_at) VALUES (${dev}, ${seg}, ${utm}, ${now}, ${now})
    ON CONFLICT DO UPDATE SET last_at = ${now}, days = days + ${isNewDay}, utm = COALESCE(utm, excluded.utm)`;
  store.run`INSERT OR IGNORE INTO funnel_steps VALUES (${dev}, ${step}, ${now}, ${took}, ${car})`;
}

/** An account was made there, which is where the funnel ends. */
export function noteSignUp({ store }: BackEnd, dev: string): void {
  store.run`UPDATE funnel_devices SET signed_up = 1 WHERE dev = ${dev}`;
}

/** Devices that came the same way. */
export interface OriginFigures {
  src: string;
  cmp: string;
  devices: number;
  /** Seen on a second day. */
  returned: number;
  /** On which somebody made an account. */
  accounts: number;
}

/** Of the devices that were first seen since then; the most frequent origin first. */
export function funnelOrigins({ store }: BackEnd, since: number): OriginFigures[] {
  return store.all<OriginFigures>`
    SELECT seg ->> 'src' AS src, seg ->> 'cmp' AS cmp, COUNT(*) AS devices, SUM(days > 1) AS returned,
      SUM(signed_up) AS accounts
    FROM funnel_devices WHERE first_at >= ${since} GROUP BY 1, 2 ORDER BY devices DESC, src, cmp`;
}

export interface StepFigures {
  step: FunnelStep;
  /** Null for a step that chooses none. */
  car: string | null;
  devices: number;
  /** On average, in ms; null for a step that has no length. */
  took: number | null;
}

export function funnelSteps({ store }: BackEnd, { src, cmp }: OriginFigures, since: number): StepFigures[] {
  return store.all<StepFigures>`
    SELECT step, car, COUNT(*) AS devices, AVG(took) AS took FROM funnel_steps JOIN funnel_devices USING (dev)
    WHERE first_at >= ${since} AND seg ->> 'src' = ${src} AND seg ->> 'cmp' = ${cmp} GROUP BY step, car ORDER BY devices DESC, car`;
}

/** A daily sweep. */
export function forgetOldDevices({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM funnel_devices WHERE last_at <= ${clock.now() - KEPT_MS}`;
}
