/*
 * Posts reports to the inbox's route through Hono's own request call, with a temporary folder as
 * the store, and checks both the answers and what lies on disk.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { perfInbox } from './perfInbox';

const folder = mkdtempSync(join(tmpdir(), 'perf-inbox-'));
afterAll(() => rmSync(folder, { recursive: true }));

const post = (body: object, type = 'application/json') =>
  perfInbox(folder).request('/__perf', {
    method: 'POST',
    headers: { 'Content-Type': type },
    body: JSON.stringify(body),
  });

test('it keeps a report under a name of its own, and nothing else', async () => {
  const report = { schema: 'corvena-perf/1', at: '../../escape', file: '../../escape' };
  // Two million characters pass the limit of 1024 * 1024 bytes; an empty object has no schema, and
  // a plain text body is not even parsed.
  const refused = [post({ ...report, padding: 'x'.repeat(2e6) }), post({}), post(report, 'text/plain')];
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([413, 400, 400]);
  const answer = await (await post(report)).json();
  expect(answer).toEqual({ ok: true, file: expect.stringMatching(/^\d{4}-[\w.-]+\.json$/) });
  // A single name here also shows that no refused report was written.
  expect(readdirSync(folder)).toEqual([answer.file]);
});
