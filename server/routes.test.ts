// What must hold for every route, also those that are added later.
import fc from 'fast-check';
import * as v from 'valibot';
import { expect, test, vi } from 'vitest';
import { isRecord } from '@/base/fields';
import { NO_BODY, type Route } from './http/route';
import { ROUTES } from './routes';
import { TestServer } from './testing/TestServer';

/** REQUESTS=10000 for a longer look. */
const REQUESTS = Number(process.env.REQUESTS ?? 1500);

/**
 * Splits keys such as `GET /api/leaderboard/:board` into method and path and fills each parameter
 * with `x`, which gives a path that can be requested.
 */
const routes = Object.entries<Route>(ROUTES).map(([name, route]) => {
  const [method, path] = name.split(' ');
  return { ...route, name, method, path: path.replace(/:\w+/g, 'x') };
});
const posts = routes.filter(({ method }) => method === 'POST');

/** The names of the fields that a schema reads, also inside its variants. */
function fieldsOf(schema: unknown): string[] {
  // Object schemas carry `entries`, unions and variants carry `options`. A picklist has options
  // too, but they are plain strings, which the filter drops. The fields of an object nested in an
  // entry are not followed.
  const { entries = {}, options = [] } = schema as { entries?: object; options?: unknown[] };
  return [...Object.keys(entries), ...options.filter(isRecord).flatMap(fieldsOf)];
}

const nastyValue = fc.oneof(
  fc.jsonValue({ maxDepth: 2 }),
  fc.constantFrom(-1, 0.5, 1e308, '', '__proto__', 'constructor', "'; DROP TABLE accounts; --", '\0', 'x'.repeat(5000)),
);
/**
 * Bodies that are no JSON object: empty, cut off, or valid JSON of another kind. The string of
 * 70,000 letters tries the size limit, which is why a refusal may also be a 413.
 */
const noObject = fc.oneof(fc.string(), fc.constantFrom('', 'null', '[]', '7', '{"a":', `"${'x'.repeat(70_000)}"`));

/**
 * The route is drawn first, because the field names must be ones that its schema reads; random
 * names would hardly get past the first check. `__proto__` keeps the choice from being empty for
 * routes without a body. Listing `wrongFields` twice makes objects twice as likely as other
 * bodies.
 */
const nastyPost = fc.constantFrom(...posts).chain((route) => {
  const field = fc.constantFrom('__proto__', ...fieldsOf(route.body ?? NO_BODY));
  const wrongFields = fc.dictionary(field, nastyValue).map((body) => JSON.stringify(body));
  return fc.record({ route: fc.constant(route), body: fc.oneof(noObject, wrongFields, wrongFields) });
});

/**
 * Divides the generated requests between the two tests below. Text that doesn't parse counts as
 * malformed, and a route without a schema is measured against `NO_BODY`.
 */
function isWellFormed(route: Route, text: string): boolean {
  try {
    const body: unknown = JSON.parse(text);
    return isRecord(body) && v.is(route.body ?? NO_BODY, body);
  } catch {
    return false;
  }
}

async function signedIn() {
  const server = new TestServer();
  const { token } = await server.signUp('Ana');
  const post = async (path: string, body: string) => {
    const response = await server.app.request(path, {
      method: 'POST',
      body,
      headers: { Authorization: `Bearer ${token}` },
    });
    return { httpStatus: response.status, ...(await response.json()) };
  };
  // `changes` is a function so that a test can read the store's counter before and after its
  // requests. The sign-up is already behind it then.
  return { server, post, changes: () => server.backEnd.store.changes };
}

test('a malformed request gets a JSON refusal and changes nothing', async () => {
  const { post, changes } = await signedIn();
  const before = changes();
  const malformed = nastyPost.filter(({ route, body }) => !isWellFormed(route, body));
  // The fixed seed draws the same requests each time, so a failure can be repeated. The filter is
  // part of the generator, so the full number of malformed requests is sent.
  for (const { route, body } of fc.sample(malformed, { numRuns: REQUESTS, seed: 1 })) {
    const { ok, status, httpStatus, error } = await post(route.path, body);
    const isRefusal = ok === false && status === httpStatus && [400, 413].includes(status) && error !== '';
    expect(isRefusal, `${route.name} ${body.slice(0, 200)}: ${status}`).toBe(true);
  }
  // Compared once at the end: a single write by any of the refused requests would show.
  expect(changes()).toBe(before);
});

test('nonsense that fits a schema is never a fault of the server', async () => {
  const faults = vi.spyOn(console, 'error');
  const { post } = await signedIn();
  // Filtered after sampling, unlike above, so fewer than `REQUESTS` are sent: only those that
  // happen to fit their schema.
  const wellFormed = fc
    .sample(nastyPost, { numRuns: REQUESTS, seed: 2 })
    .filter((each) => isWellFormed(each.route, each.body));
  // A sign-out would leave the others untried.
  for (const { route, body } of wellFormed.filter(({ route }) => route.path !== '/api/logout')) {
    expect((await post(route.path, body)).status, `${route.name} ${body.slice(0, 200)}`).toBeLessThan(500);
  }
  // Also catches a fault that was logged while the answer itself looked fine.
  expect(faults).not.toHaveBeenCalled();
});

test('without a session, only the routes for anyone answer', async () => {
  const { app } = new TestServer();
  for (const { name, method, path, access, refusesEnded = false } of routes) {
    // A GET request can't be built with a body, so only the POST routes get the empty object.
    const body = method === 'POST' ? '{}' : undefined;
    const { status } = await app.request(path, { method, body, headers: { Authorization: 'Bearer nobody' } });
    // Must hold both ways: a closed route answers 401, and an open one anything else below 500,
    // such as a 400 for the empty body. Routes with `refusesEnded` turn the unknown token away
    // even though anyone may call them.
    expect(status === 401, name).toBe(access !== 'anyone' || refusesEnded);
    expect(status, name).toBeLessThan(500);
  }
});
