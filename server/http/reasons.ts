// What the server says to players. It writes pt-BR and sends the key and values along, so that a client in another
// language shows its own wording of `srv.<key>`.
import type { ContentfulStatusCode } from 'hono/utils/http-status';

/** In a list stands a word of the game's own, such as a ranking's name: each player reads it in their language. */
type GameWord = readonly [word: string];
type Params = Readonly<Record<string, string | number | GameWord>>;
type ReasonKey = [key: string, params?: Record<string, string | GameWord>];

export interface Reason {
  text: string;
  key: ReasonKey;
}

const PLACEHOLDER = /\{(\w+)(?:@brt)?\}/g;

/**
 * Takes a literal table, which the build collects for translation. Numbers get their digit groups: "1.500".
 * @param rules what the code decides by and these texts promise, such as a limit. Who gives a reason need not name it.
 */
export function defineReasons<Key extends string>(
  wordings: Readonly<Record<Key, string>>,
  rules: Readonly<Record<string, number>> = {},
) {
  return (key: Key, params?: Params): Reason => {
    const promised = Object.entries(rules).filter(([name]) => wordings[key].includes(`{${name}}`));
    const given = [...promised, ...Object.entries(params ?? {})];
    if (given.length === 0) return { text: wordings[key], key: [key] };
    const values = Object.fromEntries(
      given.map(([name, v]) => [name, typeof v === 'object' ? v : v.toLocaleString('pt-BR')]),
    );
    const text = wordings[key].replace(PLACEHOLDER, (whole, name) => String(values[name] ?? whole));
    return { text, key: [key, values] };
  };
}

/** Words that have no key and are never translated, such as a name of the catalogue or what the staff type. */
export const asWritten = (text: string): Reason => ({ text, key: [''] });

export type Worded<Member extends string> = Record<Member, string> & { i18n: Record<Member, ReasonKey> };

/** The members of an answer or a letter that are texts: `{ ...worded({ msg: reason('mail.sent') }) }`. */
export function worded<Member extends string>(members: Record<Member, Reason>): Worded<Member> {
  const pick = (part: keyof Reason) =>
    Object.fromEntries(Object.entries<Reason>(members).map(([member, reason]) => [member, reason[part]]));
  return { ...pick('text'), i18n: pick('key') } as Worded<Member>;
}

/** Words the members that are lists of texts. */
export function wordedList<Member extends string>(members: Record<Member, readonly Reason[]>) {
  const pick = (part: keyof Reason) =>
    Object.fromEntries(
      Object.entries<readonly Reason[]>(members).map(([member, list]) => [member, list.map((r) => r[part])]),
    );
  return { ...pick('text'), i18n: pick('key') } as Record<Member, string[]> & { i18n: Record<Member, ReasonKey[]> };
}

export class Refusal extends Error {
  constructor(
    readonly reason: Reason,
    readonly status: ContentfulStatusCode,
    readonly fields: object,
  ) {
    super(reason.text);
  }
}

/**
 * Thrown, a refusal undoes all that the request wrote. Returned from a route, it keeps it: for a wrong guess that
 * must be counted. The status 401 means "this session is over", and nothing else.
 */
export function refuse(
  reason: Reason,
  { status = 400, ...fields }: { status?: ContentfulStatusCode; [field: string]: unknown } = {},
): Refusal {
  return new Refusal(reason, status, fields);
}

export const commonReason = defineReasons({
  'http.invalid': 'Pedido inválido.',
  'http.tooLarge': 'Pedido grande demais.',
  'http.noRoute': 'Rota inexistente.',
  'http.signIn': 'Entre na sua conta para continuar.',
  'http.tooMany': 'Muitas tentativas. Espere um pouco e tente de novo.',
  'http.repeated': 'Este pedido já foi enviado com outros dados.',
  'http.fault': 'Erro no servidor. Tente de novo.',
});
