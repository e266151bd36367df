// The way of every request through its route: who is asking, is it well formed, may it be done, do it, answer.
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';
import * as v from 'valibot';
import { isRecord } from '@/base/fields';
import { accountById } from '../account/accounts';
import { sessionOf } from '../account/sessions';
import { userRecord } from '../account/userRecord';
import type { BackEnd } from '../BackEnd';
import { pretendMarks } from '../standIns/pretendShell';
import { callerAddress } from './callerAddress';
import { onceOnly } from './onceOnly';
import { commonReason, Refusal, refuse } from './reasons';
import { type Access, NO_BODY, type Route, type RouteRequest } from './route';

type AnyRequest = RouteRequest<unknown, Access>;

export async function serveRoute(backEnd: BackEnd, name: string, route: Route, c: Context): Promise<object> {
  const sent = c.req.method === 'POST' ? parseJson(await c.req.text()) : c.req.query();
  const caller = identify(backEnd, route, c);
  let request: AnyRequest = { backEnd, ...caller, body: checkBody(route, sent, c.req.param()) };
  checkLimit(name, route, request);

  let prepared: unknown;
  if (route.prepare) {
    prepared = await route.prepare(request);
    // Other requests ran meanwhile: the session may be over, the account changed, the limit spent.
    request = { ...request, ...identify(backEnd, route, c) };
    checkLimit(name, route, request);
  }

  const work = () => handle(name, route, request, prepared);
  const reply = c.req.method === 'POST' ? backEnd.store.transaction(work) : work();
  if (reply instanceof Refusal) return reply;
  if (route.limit) backEnd.tally.add(`${name} ${request.address}`, route.limit.perMs);
  const { session } = request;
  const tellsUser = route.answersUser && session && session.endedAt === null;
  if (!tellsUser) return reply;
  return { ...reply, user: userRecord(backEnd, session.accountId), userTurn: turnNow(backEnd) };
}

/**
 * Answers overtake each other on their way, and of two user records the client keeps the newer. This rises with every
 * row that is written, and over a restart too.
 */
function turnNow({ startedAt, store }: BackEnd): number {
  return startedAt + store.count`SELECT total_changes()`;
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
    address: addressOf(backEnd, c),
    userAgent: `${c.req.header('User-Agent') ?? ''} ${pretendMarks(backEnd, c.req.header('Referer'))}`,
  };
}

function addressOf({ settings }: BackEnd, c: Context): string {
  const peer = (c.env as Partial<HttpBindings> | undefined)?.incoming?.socket.remoteAddress;
  return callerAddress(settings, c.req.header('X-Forwarded-For'), peer);
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

function checkBody(route: Route, sent: unknown, pathParts: object): unknown {
  const fields = isRecord(sent) ? { ...sent, ...pathParts } : null;
  const result = v.safeParse(route.body ?? NO_BODY, fields, { abortEarly: true });
  if (!result.success) throw refuse(commonReason('http.invalid'));
  return result.output;
}

function checkLimit(name: string, { limit }: Route, { backEnd, address }: AnyRequest): void {
  if (!limit || backEnd.settings.standIns || !backEnd.tally.isSpent(`${name} ${address}`, limit)) return;
  throw refuse(commonReason('http.tooMany'), { status: 429 });
}

function handle(name: string, route: Route, request: AnyRequest, prepared: unknown): object {
  const { backEnd, account, body } = request;
  const work = () => route.handle(request, prepared);
  const key = route.once?.(body);
  if (!key || !account) return work();
  return onceOnly(backEnd, { accountId: account.id, route: name, key, body, whenKeyReused: route.whenKeyReused }, work);
}
