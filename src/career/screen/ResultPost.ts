/**
 * Brings results to the server. One that could not be told waits on the device for its own account, and is told when the
 * career opens again. The server pays it once, however often it comes.
 */
import type { AccountClient } from '@/account/AccountClient';
import { type CareerAnswer, finishCareerRun } from '@/account/api/career';
import { HOUR_MS } from '@/base/durations';
import { asRecord, numberIn, oneOf, textOr } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import type { CarreiraResultado } from '../rules/phaseRecord';

const KEY = 'corvena.cr.pend';
const KEPT_MS = 2 * HOUR_MS;
/** Signed out, and too many requests: the server has not looked at the result. */
const UNREAD: ReadonlySet<number | undefined> = new Set([401, 429]);
const ENDS = ['chegou', 'bateu', 'preso', 'desistiu'] as const;
const LIMITS = { text: 64, measure: 1e7, rivals: 4 } as const;

interface UnsentResult {
  tentativa: string;
  r: CarreiraResultado;
  at: number;
  /** Whose run it was. */
  user: string;
}

const isUndecided = (reply: CareerAnswer): boolean => !reply.ok && (reply.net === true || UNREAD.has(reply.status));

export class ResultPost {
  private flushing: Promise<void> | null = null;

  constructor(
    private readonly account: AccountClient,
    private readonly onAnswer: (reply: CareerAnswer) => void,
  ) {}

  async send(tentativa: string, r: CarreiraResultado, user: string): Promise<CareerAnswer> {
    const reply = await finishCareerRun(this.account, tentativa, r);
    if (isUndecided(reply)) writeJson(KEY, { tentativa, r, at: Date.now(), user } satisfies UnsentResult);
    this.onAnswer(reply);
    return reply;
  }

  /** Tells what is left of an earlier run. Whoever asks meanwhile waits for the same answer. */
  flush(): Promise<void> {
    this.flushing ??= this.flushOnce().finally(() => {
      this.flushing = null;
    });
    return this.flushing;
  }

  private async flushOnce(): Promise<void> {
    const unsent = readUnsent();
    if (!unsent) return;
    if (Date.now() - unsent.at > KEPT_MS) {
      removeKey(KEY);
      return;
    }
    if (unsent.user !== this.account.user?.name) return;
    const reply = await finishCareerRun(this.account, unsent.tentativa, unsent.r);
    // Meanwhile a later run may have taken its place.
    if (!isUndecided(reply) && readUnsent()?.tentativa === unsent.tentativa) removeKey(KEY);
    this.onAnswer(reply);
  }
}

function readUnsent(): UnsentResult | null {
  const { tentativa, r, at, user } = readRecord(KEY);
  const { fim, rivais, ...measures } = asRecord(r);
  const end = oneOf(fim, ENDS, null);
  if (typeof tentativa !== 'string' || !tentativa || !end) return null;
  const measure = (value: unknown) => numberIn(value, 0, LIMITS.measure, 0);
  return {
    tentativa: tentativa.slice(0, LIMITS.text),
    r: {
      fim: end,
      d: measure(measures.d),
      t: measure(measures.t),
      raspoes: measure(measures.raspoes),
      nitro: measure(measures.nitro),
      fugas: measure(measures.fugas),
      ...(Array.isArray(rivais) && { rivais: rivais.slice(0, LIMITS.rivals).map(measure) }),
    },
    at: numberIn(at, 0, Number.MAX_SAFE_INTEGER, 0),
    user: textOr(user, LIMITS.text, ''),
  };
}
