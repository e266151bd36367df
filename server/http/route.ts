// What a route is. A feature lists its routes under their method and path ('POST /api/shop/buy'); the server takes the
// checks from that entry, and the client its types.
import * as v from 'valibot';
import type { Account } from '../account/accounts';
import type { Session } from '../account/sessions';
import type { BackEnd } from '../BackEnd';
import type { Refusal } from './reasons';
import type { Limit } from './Tally';

/**
 * Who may call: a signed-in `player`; `anyone`, with or without a session; or `signedOutToo`, for results that were
 * queued under a session that has since been ended (see `session.endedAt`).
 */
export type Access = 'player' | 'anyone' | 'signedOutToo';

export interface RouteRequest<Body = unknown, Who extends Access = 'player'> {
  backEnd: BackEnd;
  /** The JSON body of a POST, or the query of a GET, with the `:named` parts of the path; checked by the schema. */
  body: Body;
  account: Who extends 'anyone' ? Account | null : Account;
  session: Who extends 'anyone' ? Session | null : Session;
  now: number;
  /** The caller's network address. */
  address: string;
  userAgent: string;
}

export interface Route<
  Schema extends v.GenericSchema = v.GenericSchema,
  Who extends Access = Access,
  Prepared = unknown,
  Reply = object,
  WithUser extends boolean = boolean,
> {
  /** `player` unless given. */
  access?: Who;
  /** With `anyone`: whoever brings a session that is over is told so, and not taken for a guest. */
  refusesEnded?: boolean;
  body?: Schema;
  /** 64 KB unless given. */
  maxBytes?: number;
  /** How often one account, or without one an address, may do this; refused requests do not count. */
  limit?: Limit;
  /** The answer carries the caller's user record as it is afterwards. */
  answersUser?: WithUser;
  /** What it writes can as well be written later: on a full disk it is answered all the same. */
  onlyNotes?: boolean;
  /** The key under which an account does this once: a repeat gets the first answer. No key, no memory. */
  once?(body: v.InferOutput<Schema>): string | null | undefined;
  /** The refusal for a key that comes again with another body. */
  whenKeyReused?(): Refusal;
  /**
   * Throws every refusal that needs no waiting: a right, a form, a limit. It runs before `prepare`, so that no refused
   * request costs a password hash, and again with `handle`, since other requests ran meanwhile.
   */
  check?(request: RouteRequest<v.InferOutput<Schema>, NoInfer<Who>>): void;
  /** What must be waited for (a password hash, an outside service). It runs outside the transaction. */
  prepare?(request: RouteRequest<v.InferOutput<Schema>, NoInfer<Who>>): Promise<Prepared>;
  /** Decides, writes and answers. For a POST it is one transaction. */
  handle(request: RouteRequest<v.InferOutput<Schema>, NoInfer<Who>>, prepared: Prepared): Reply | Refusal;
}

export const NO_BODY = v.object({});

/** Only ties the types of an entry together. */
export function route<
  Reply extends object,
  Schema extends v.GenericSchema = typeof NO_BODY,
  Who extends Access = 'player',
  Prepared = undefined,
  WithUser extends boolean = false,
>(entry: Route<Schema, Who, Prepared, Reply, WithUser>): Route<Schema, Who, Prepared, Reply, WithUser> {
  return entry;
}
