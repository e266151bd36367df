// The recordings that players' games send of their driving: skill profiles, style traces and the sampled metrics. The
// latest of each kind are kept, and nothing reads them yet.
import * as v from 'valibot';
import { brasiliaDay } from '@/base/brasilia';
import { asRecord } from '@/base/fields';
import { RECORDING_MODES } from '@/player/recorders/drivingSample';
import { sanitizeStyleMetricsCfg } from '@/player/recorders/styleSampling';
import type { BackEnd } from '../BackEnd';
import { text } from '../http/fields';
import { commonReason, defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { launchSwitches, switchOn } from '../status/switches';

/**
 * Counted per player and kind, whatever the label, so the metrics of several days share the same
 * fifty places.
 */
const KEPT_OF_A_KIND = 50;
const PROFILE_BYTES = 4096;

const reason = defineReasons({ 'sample.unwanted': 'Esta gravação não foi pedida.' });

const trace = v.array(v.number());
/**
 * Loose, so fields that aren't named here pass and are stored with the rest; the version and the
 * mode are what must fit.
 */
const profileField = v.looseObject({ v: v.literal(1), m: v.picklist(RECORDING_MODES) });
const styleField = v.looseObject({ v: v.literal(1), modo: v.picklist(RECORDING_MODES), x: trace, sp: trace, f: trace });

/**
 * The label is what `countOf` counts by: the `mid` sent with a profile, and a day for the other
 * two kinds.
 */
interface Sample {
  accountId: number;
  kind: 'perfil' | 'estilo' | 'metricas';
  label: string;
}

function countOf({ store }: BackEnd, { accountId, kind, label }: Sample): number {
  return store.count`
    SELECT COUNT(*) FROM driving_samples WHERE account_id = ${accountId} AND kind = ${kind} AND label = ${label}`;
}

/**
 * The new sample goes in before the old ones are cleared, so it is among the newest: with fifty
 * held, the fifty-first pushes out the oldest.
 */
function keep({ store }: BackEnd, sample: Sample, record: object): void {
  store.insert('driving_samples', { ...sample, record });
  store.keepNewest(KEPT_OF_A_KIND)`
    DELETE FROM driving_samples WHERE account_id = ${sample.accountId} AND kind = ${sample.kind}`;
}

function refuseUnless(wanted: boolean): void {
  if (!wanted) throw refuse(reason('sample.unwanted'));
}

export const sampleRoutes = {
  'POST /api/bots/perfil': route({
    body: v.object({ s: profileField, mid: text(48) }),
    maxBytes: PROFILE_BYTES,
    handle({ backEnd, account, body }) {
      // `asRecord` allows for a switch that isn't an object, and just a literal true opens the
      // route; a missing or merely truthy value refuses.
      refuseUnless(asRecord(launchSwitches(backEnd).ia).perfil === true);
      const sample = { accountId: account.id, kind: 'perfil', label: body.mid } as const;
      // One profile per `mid`: a second is dropped without an error and the first stays. Once that
      // one has been pushed out by newer profiles, the same `mid` is accepted again.
      if (countOf(backEnd, sample) === 0) keep(backEnd, sample, body.s);
      return {};
    },
  }),

  'POST /api/bots/estilo': route({
    body: v.object({ run: styleField }),
    handle({ backEnd, account, body, now }) {
      refuseUnless(switchOn(backEnd, 'botsHumanos'));
      // Labelled with the server's day, not one the game sends. No daily limit applies here, so
      // just the fifty newest bound the number.
      keep(backEnd, { accountId: account.id, kind: 'estilo', label: brasiliaDay(now) }, body.run);
      return {};
    },
  }),

  'POST /api/metricas/corrida': route({
    body: v.object({ run: styleField, dia: text(10) }),
    handle({ backEnd, account, body, now }) {
      const { maxKb, porDia, modos } = sanitizeStyleMetricsCfg(launchSwitches(backEnd).metricasCfg);
      const sample = { accountId: account.id, kind: 'metricas', label: body.dia } as const;
      refuseUnless(switchOn(backEnd, 'metricasEstilo') && modos.includes(body.run.modo));
      // The day sent must be today in Brasília, so a run labelled before midnight and sent after
      // it is refused. With `porDia` at 3, counts of 0, 1 and 2 pass and the fourth sample is
      // refused.
      refuseUnless(body.dia === brasiliaDay(now) && countOf(backEnd, sample) < porDia);
      // Measures the parsed run written out again, so spaces in the request don't count. With
      // `maxKb` at 2, a text of 2048 characters passes and one of 2049 gets a 413.
      if (JSON.stringify(body.run).length > maxKb * 1024) throw refuse(commonReason('http.tooLarge'), { status: 413 });
      keep(backEnd, sample, body.run);
      return {};
    },
  }),
};
