// The API as the client sees it. Only types: nothing of the server is in the game's download.
import type { InferInput } from 'valibot';
import type { UserRecord } from './account/userRecord';
import type { Refusal } from './http/reasons';
import type { ROUTES } from './routes';

export type { UserRecord };

type Routes = typeof ROUTES;

/** A method and a path: 'POST /api/login'. */
export type RouteName = keyof Routes;

export type BodyOf<Name extends RouteName> = InferInput<NonNullable<Routes[Name]['body']>>;

export type ReplyOf<Name extends RouteName> = Exclude<ReturnType<Routes[Name]['handle']>, Refusal> &
  (true extends Routes[Name]['answersUser'] ? { user?: UserRecord; userTurn?: number } : unknown);

export interface Refused {
  ok: false;
  /** Shown to the player as it is. */
  error: string;
  status?: number;
  /** Of too little money: how much is missing, and of what. */
  need?: number;
  currency?: string;
  /** Whatever else a route tells with its refusal. */
  [field: string]: unknown;
}

/** A refusal may carry parts of the answer too, as they stand: the price that has changed, the offer that is gone. */
export type AnswerOf<Name extends RouteName> =
  ({ ok: true; status: number } & ReplyOf<Name>) | (Refused & Partial<ReplyOf<Name>>);
