// The way of every request through its route: who is asking, is it well formed, may it be done, do it, answer.
import type { Context } from 'hono';
import * as v from 'valibot';
import { WALLET_HEADER } from '@/account/walletHeader';
import { isRecord } from '@/base/fields';
import { accountById } from '../account/accounts';
import { sessionOf } from '../account/sessions';
import { userRecord } from '../account/userRecord';
import type { BackEnd } from '../BackEnd';
import { SetupFault } from '../SetupFault';
import { pretendMarks } from '../standIns/pretendShell';
import { logFault } from '../status/logFault';
import { explained } from '../store/fileFaults';
import { walletOf } from '../wallet/ledger';
import { addressOf } from './callerAddress';
import { onceOnly } from './onceOnly';
import { readBody } from './readBody';
import { commonReason, Refusal, refuse } from './reasons';
import { type Access, NO_BODY, type Route, type RouteRequest } from './route';
import { type Count, countsFrom, type Limit } from './Tally';

type AnyRequest = RouteRequest<unknown, Access>;

const MOST_ROWS_IN_MS = 1000;

export async function serveRoute(backEnd: BackEnd, name: string, route: Route, c: Context): Promise<object> {
  // Whoever has to sign in first is told so before more of the body is read.
  const { account, address } = identify(backEnd, route, c);
  const takeTurn = () => backEnd.turns.take('requests', address, account?.id ?? 'guests');
  const isPost = c.req.method === 'POST';
  const sent = isPost ? await readBody(backEnd, c, takeTurn, route.maxBytes) : c.req.query();
  if (!isPost) await takeTurn();
  const body = checkBody(route, sent, c.req.param());
  // Asked again after every wait: the session may be over, the account changed, the limit spent.
  const requestNow = (): AnyRequest => {
    const request = { backEnd, ...identify(backEnd, route, c), body };
    checkLimit(name, route, request);
    return request;
  };

  let prepared: unknown;
  if (route.prepare) {
    const request = requestNow();
    route.check?.(request);
    prepared = await route.prepare(request);
    await takeTurn();
  }

  const request = requestNow();
  const work = () => {
    const reply = handle(name, route, request, prepared);
    if (reply instanceof Refusal) return reply;
    if (route.limit) backEnd.tally.addAll(countsOf(name, route.limit, request));
    return withUser(route, request, reply, c);
  };
  // One transaction, also for what only reads: many short queries take a fraction of the time in it.
  return route.onlyNotes ? evenUnwritten(backEnd, work) : backEnd.store.transaction(work);
}

/** That the disk is full shows only when all is done, and the answer known. */
function evenUnwritten(backEnd: BackEnd, work: () => object): object {
  const replies: object[] = [];
  try {
    backEnd.store.transaction(() => replies.push(work()));
  } catch (error) {
    const isDiskFault = explained(error, backEnd.settings.database) instanceof SetupFault;
    if (replies.length === 0 || !isDiskFault) throw error;
    logFault(backEnd, 'What an answer notes could not be written.', error);
  }
  return replies[0];
}

/** Tells signed-in players what they have now, as far as the route does. */
function withUser({ answersUser }: Route, { backEnd, session }: AnyRequest, reply: object, c: Context): object {
  if (!session || session.endedAt !== null) return reply;
  if (!answersUser) {
    // Much is paid while nobody asks: by the relay, at a closing, or when another player turns a gift down.
    const { gold, gems, tickets } = walletOf(backEnd, session.accountId);
    c.header(WALLET_HEADER, [gold, gems, tickets].join());
    return reply;
  }
  return { ...reply, user: userRecord(backEnd, session.accountId), userTurn: turnNow(backEnd) };
}

/**
 * Answers overtake each other on their way, and of two user records the client keeps the newer. This rises with every
 * row that is written, and over a restart too: no process writes as many rows as that in a ms, not even in a migration.
 */
function turnNow({ startedAt, store }: BackEnd): number {
  return startedAt * MOST_ROWS_IN_MS + store.changes;
}

function identify(
  backEnd: BackEnd,
  { access = 'player', refusesEnded = false }: Route,
  c: Context,
): Omit<AnyRequest, 'backEnd' | 'body'> {
  const token = c.req.header('Authorization')?.replace(/^Bearer /, '');
  const session = token ? sessionOf(backEnd, token, { endedToo: access === 'signedOutToo' }) : null;
  const asGuest = access === 'anyone' && !(token && refusesEnded);
  if (!session && !asGuest) throw refuse(commonReason('http.signIn'), { status: 401 });
  const now = backEnd.clock.now();
  if (session?.endedAt === null) backEnd.presence.players.note(session.accountId, now);
  return {
    session,
    account: session && accountById(backEnd, session.accountId),
    now,
    address: addressOf(backEnd.settings, c),
    userAgent: `${c.req.header('User-Agent') ?? ''} ${pretendMarks(backEnd, c.req.header('Referer'))}`,
  };
}

function checkBody(route: Route, sent: unknown, pathParts: object): unknown {
  const fields = isRecord(sent) ? { ...sent, ...pathParts } : null;
  const result = v.safeParse(route.body ?? NO_BODY, fields, { abortEarly: true });
  if (!result.success) throw refuse(commonReason('http.invalid'));
  return result.output;
}

/** An account is counted wherever it is, and a guest by the address. */
function countsOf(name: string, limit: Limit, { account, address }: AnyRequest): Count[] {
  return account ? [[`${name} ${account.id}`, limit]] : countsFrom(address, limit, (network) => `${name} ${network}`);
}

function checkLimit(name: string, { limit }: Route, request: AnyRequest): void {
  const { settings, tally } = request.backEnd;
  if (!limit || settings.standIns || !tally.isAnySpent(countsOf(name, limit, request))) return;
  throw refuse(commonReason('http.tooMany'), { status: 429 });
}

function handle(name: string, route: Route, request: AnyRequest, prepared: unknown): object {
  const { backEnd, account, body } = request;
  const work = () => {
    route.check?.(request);
    return route.handle(request, prepared);
  };
  const key = route.once?.(body);
  if (!key || !account) return work();
  return onceOnly(backEnd, { accountId: account.id, route: name, key, body, whenKeyReused: route.whenKeyReused }, work);
}
