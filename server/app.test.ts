import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { createApp } from './app';
import { LAUNCH } from './data/launch';
import { listen } from './listen';

const home = mkdtempSync(join(tmpdir(), 'corvena-site-'));
mkdirSync(join(home, 'site/assets'), { recursive: true });
for (const file of ['secret.txt', 'site/.stamp', 'site/index.html', 'site/assets/a-1.js', 'site/assets/a-1.js.br']) {
  writeFileSync(join(home, file), file);
}
afterAll(() => rmSync(home, { recursive: true }));

let clock = 0;
const app = createApp({ siteFolder: join(home, 'site'), now: () => clock });
const ask = async (path: string, init?: RequestInit) => (await app.request(path, init)).json();

test('the online count carries the switches and forgets a page that stopped asking', async () => {
  await ask('/api/online?d=first');
  clock += 60_000;
  expect(await ask('/api/online?d=second')).toMatchObject({ ok: true, online: 2, launch: LAUNCH });
  clock += 60_000;
  expect(await ask('/api/online?d=second')).toMatchObject({ online: 1 });
});

test.each([
  ['{}', 200],
  ['{"broken', 400],
  ['[]', 400],
  [`{"a":"${'x'.repeat(70_000)}"}`, 413],
])('body %#: the status stands in the answer', async (body, status) => {
  expect(await ask('/api/live', { method: 'POST', body })).toMatchObject({ ok: status === 200, status });
});

test.each(['/api/nothing', '/assets', '/.stamp', '/..%2fsecret.txt', '/%2e%2e%5csecret.txt', '/a%00.js', '/%zz'])(
  '%s is refused',
  async (path) => {
    expect(await ask(path)).toEqual({ ok: false, status: 404, error: 'Rota inexistente.' });
  },
);

test('hashed files come compressed and are cached for good; the page is asked for again', async () => {
  const script = await app.request('/assets/a-1.js', { headers: { 'Accept-Encoding': 'gzip, br' } });
  expect(await script.text()).toBe('site/assets/a-1.js.br');
  expect(script.headers.get('Content-Encoding')).toBe('br');
  expect(script.headers.get('Content-Type')).toContain('javascript');
  expect(script.headers.get('Cache-Control')).toContain('immutable');

  const page = await app.request('/');
  expect(page.headers.get('Cache-Control')).toBe('no-cache');
  const again = await app.request('/', { headers: { 'If-None-Match': page.headers.get('ETag') ?? '' } });
  expect(again.status).toBe(304);
});

test('a taken port is told apart from other failures', async () => {
  const first = await listen(app, 0);
  if (!first.ok) throw new Error(first.error);
  expect(await listen(app, Number(new URL(first.url).port))).toMatchObject({ ok: false, portTaken: true });
  first.close();
});
