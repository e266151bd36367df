/** What is sent of a run: its report, its score, a guest's run, a revive. And the words for a result that was refused. */
import { DAY_MS } from '@/base/durations';
import { amountOr0, isOneOf } from '@/base/fields';
import { readText, removeKey, writeText } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { BodyOf } from '../accountUser';
import { REJECT_REASONS, type ReviveCurrency, RUN_MAX_SECONDS, TICKET_LIFE_MS } from '../runs/runRules';
import { deviceId } from './deviceId';
import type { RunPapers } from './RunPosts';
import { callSaved, type Earner, earnerNow, type QueuedPath, type QueuedResult } from './retryQueue';
import { lastTicket } from './runTickets';
import { askAgain, call, REPLY_FEATURES, SESSION_OVER } from './serverCall';
import { request, takeUser } from './session';

registerTexts({
  'srv.run.none':
    'a largada desta corrida não chegou ao servidor (a internet caiu no começo da corrida?). Corridas sem largada registrada não entram no ranking.',
  'srv.run.other': 'esta corrida começou em outra conta (trocou de conta no meio?).',
  'srv.run.time': 'a largada chegou atrasada ao servidor (internet lenta no começo da corrida).',
  'srv.run.used': 'este resultado já tinha sido enviado.',
  'srv.run.speed':
    'velocidade acima do possível para este carro. Se o jogo não foi alterado, avise o suporte no Discord.',
  'srv.run.numbers': 'resultado com números inválidos.',
  'srv.run.overlap': 'outra corrida desta conta estava acontecendo ao mesmo tempo.',
  'srv.run.signIn': 'sua sessão terminou. O resultado ficou guardado e entra assim que você entrar na sua conta.',
  'srv.err': 'erro no servidor.',
});
registerTexts(
  { 'srv.run.expired': 'o resultado chegou mais de {days} dias depois da corrida.' },
  { days: TICKET_LIFE_MS / DAY_MS },
);

/** Answered in the place of a result that waits in the queue. Callers compare with it, so it is never translated. */
export const RUN_QUEUED_TEXT =
  'Sem internet agora: o resultado ficou guardado e entra no ranking sozinho quando a conexão voltar.';

const GUEST_GOLD_KEY = 'corvena.ggold';
/** The gold may be gone already, but the player looks at a wreck meanwhile. */
const REVIVE = { tries: 5, timeoutMs: 5000 } as const;

export interface Score {
  distance: number;
  seconds: number;
  /** Of an earlier run; otherwise those of the last one that was started. */
  papers?: RunPapers;
}

/** Whether it was a record, or the text of why it did not get in. */
export type ScoreOutcome = boolean | string;

export type RunReport = Omit<BodyOf<'POST /api/progress/run'>, 'ticket' | 'car' | 'ft' | 'distance' | 'seconds'> &
  Score;

export function runRejectText(reply: { net?: boolean; status?: number; why?: unknown; error?: string }): string {
  if (reply.net) return RUN_QUEUED_TEXT;
  if (reply.status === SESSION_OVER) return tr('srv.run.signIn');
  return isOneOf(reply.why, REJECT_REASONS) ? tr(`srv.run.${reply.why}`) : reply.error || tr('srv.err');
}

/**
 * Who has earned what the run brings. It stays with the player who began it, also when their session ends on the way; and
 * a guest's goes to whoever is signed in by then. Null for a guest.
 */
export function runEarner(account: AccountClient): Earner | null {
  return account.user ? earnerNow(account) : (account.runs.papers.earner ?? null);
}

/** What the server counts of a run. */
function countedOf<Run extends Pick<Score, 'distance' | 'seconds'>>(run: Run): Run {
  const share = Math.min(1, RUN_MAX_SECONDS / run.seconds);
  return { ...run, distance: Math.floor(run.distance * share), seconds: Math.min(run.seconds, RUN_MAX_SECONDS) };
}

/**
 * Who earned it and the papers are taken at once: while the ticket is awaited, the player may sign out or start again.
 * Of a run whose start has not reached the server nothing is sent, since it could only be refused.
 */
async function postResult<Path extends QueuedPath>(
  account: AccountClient,
  path: Path,
  { papers = account.runs.papers, ...run }: Score,
  more: object,
): Promise<QueuedResult<Path>> {
  const earner = runEarner(account) ?? undefined;
  const ticket = await lastTicket(account, papers);
  if (!ticket) return { ok: false, error: '', why: 'none' } as QueuedResult<Path>;
  const body = { ...countedOf(run), ...more, car: papers.car, ticket };
  return callSaved(account, path, body as BodyOf<`POST ${Path}`>, earner, papers.due);
}

async function submitScore(
  account: AccountClient,
  board: '' | '/chase' | '/free',
  score: Score,
): Promise<ScoreOutcome> {
  const free = board === '/free';
  const reply = await postResult(account, `/api/score${board}`, score, free ? {} : { perf: 'normal' });
  return reply.ok ? reply.record : runRejectText(reply);
}

export const submitSolo = (account: AccountClient, score: Score) => submitScore(account, '', score);
export const submitChase = (account: AccountClient, score: Score) => submitScore(account, '/chase', score);
export const submitFree = (account: AccountClient, score: Score) => submitScore(account, '/free', score);

/** Answers the player's standing in the challenge, or the text of why there is none. */
export async function submitDaily(account: AccountClient, score: Score) {
  const reply = await postResult(account, '/api/score/daily', score, { perf: 'normal' });
  return reply.ok ? reply : runRejectText(reply);
}

type Untied<Request> = Request extends unknown ? Omit<Request, 'ticket'> : never;
export type LendaAct = Untied<BodyOf<'POST /api/lenda'>>;

/** Answers what the run brought, or null when that is not known: refused, queued, or nobody signed in. */
export async function postRunReport(account: AccountClient, report: RunReport) {
  const reply = await postResult(account, '/api/progress/run', report, { ft: REPLY_FEATURES });
  return reply.ok ? reply : null;
}

/** The gold that waits on the server for this device's guest. */
export function guestGoldPending(): number {
  return amountOr0(Number(readText(GUEST_GOLD_KEY)));
}

function setGuestGoldPending(gold: number): void {
  if (gold > 0) writeText(GUEST_GOLD_KEY, String(gold));
  else removeKey(GUEST_GOLD_KEY);
}

export async function guestRun(account: AccountClient, run: Omit<BodyOf<'POST /api/guest/run'>, 'ticket' | 'dev'>) {
  const ticket = runEarner(account) ? null : await lastTicket(account, account.runs.papers);
  if (!ticket) return null;
  const reply = await call(account, 'POST /api/guest/run', { ...countedOf(run), ticket, dev: deviceId() });
  if (!reply.ok) return null;
  const pending = amountOr0(reply.pending);
  setGuestGoldPending(pending);
  return { gold: amountOr0(reply.gold), pending };
}

/** Hands the guest's gold to the account, and answers how much it was. */
export async function guestClaim(account: AccountClient): Promise<number> {
  if (!account.user || guestGoldPending() === 0) return 0;
  const reply = await call(account, 'POST /api/guest/claim', { dev: deviceId() });
  if (reply.net) return 0;
  // Before the user is installed, so that the labels painted then no longer speak of waiting gold.
  setGuestGoldPending(0);
  takeUser(account, reply);
  return reply.ok ? amountOr0(reply.gold) : 0;
}

/** What a solo run asks of the haunted road, or claims for having come through. The ticket is that run's own. */
export async function lenda(account: AccountClient, act: LendaAct, ticket: string | null, due?: number) {
  const earner = runEarner(account);
  if (!earner || !ticket) return { ok: false } as const;
  const body = { ...act, ticket };
  if (act.act === 'peek') return request(account, 'POST /api/lenda', body);
  return callSaved(account, '/api/lenda', body, earner, due);
}

/**
 * `n` is the number of revives bought before in this run. Asking twice for the same one is free, and the run waits: so
 * a lost answer is asked for again.
 */
export async function payRevive(account: AccountClient, n: number, currency: ReviveCurrency) {
  const ticket = await lastTicket(account, account.runs.papers);
  return askAgain(() => request(account, 'POST /api/revive', { ticket, currency, n }, REVIVE), REVIVE.tries);
}
