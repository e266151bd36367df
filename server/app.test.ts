import { mkdirSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { listen, requirePort } from './listen';
import { readSettings } from './settings';
import { TestServer } from './testing/TestServer';

const home = mkdtempSync(join(tmpdir(), 'corvena-site-'));
for (const folder of ['assets', 'ponte']) mkdirSync(join(home, 'site', folder), { recursive: true });
const pages = ['site/index.html', 'site/ponte/index.html', 'site/ponte/overlay.html'];
for (const file of ['secret.txt', 'site/.stamp', 'site/assets/a-1.js', 'site/assets/a-1.js.br', ...pages]) {
  writeFileSync(join(home, file), file);
}
writeFileSync(join(home, 'site/song.m4a'), '0123456789');
afterAll(() => rmSync(home, { recursive: true }));

const server = new TestServer({
  siteFolder: join(home, 'site'),
  env: { PAGE_ORIGINS: 'https://app.example' },
  newcomers: true,
});
const { app } = server;
const ask = async (path: string, init?: RequestInit) => (await app.request(path, init)).json();

test('the online count carries the switches and forgets a page that stopped asking, also once the clock is set back', async () => {
  await ask('/api/online?d=first');
  server.advance(60_000);
  expect(await ask('/api/online?d=second')).toMatchObject({ ok: true, players: 2, online: 2, launch: { heli: true } });
  server.advance(60_000);
  expect(await ask('/api/online?d=second')).toMatchObject({ online: 1 });
  server.advance(-3_600_000);
  expect(await ask('/api/online?d=third')).toMatchObject({ online: 1 });
});

test.each([
  ['{}', 200],
  ['{"broken', 400],
  ['[]', 400],
  [`{"a":"${'x'.repeat(70_000)}"}`, 413],
])('body %#: the status stands in the answer', async (body, status) => {
  expect(await ask('/api/live', { method: 'POST', body })).toMatchObject({ ok: status === 200, status });
});

test('a large body is read for whoever is signed in, and holds no more things than a small one', async () => {
  const { token } = await server.signUp('Ana');
  const send = async (data: unknown, Authorization = `Bearer ${token}`) => {
    const body = JSON.stringify({ id: 1, n: 0, data });
    return (await ask('/api/feedback/img', { method: 'POST', headers: { Authorization }, body })).status;
  };
  const things = Array(100_000).fill(0);
  const picture = 'x'.repeat(200_000);
  expect([await send(picture), await send(things), await send(things, '')]).toEqual([400, 413, 401]);
});

test.each(['/api/nothing', '/assets', '/.stamp', '/..%2fsecret.txt', '/%2e%2e%5csecret.txt', '/a%00.js', '/%zz'])(
  '%s is refused',
  async (path) => {
    expect(await ask(path)).toMatchObject({ ok: false, status: 404, error: 'Rota inexistente.' });
  },
);

test('hashed files come compressed and are cached for good, a version for a day; the page is asked for again', async () => {
  const script = await app.request('/assets/a-1.js', { headers: { 'Accept-Encoding': 'gzip, br' } });
  expect(await script.text()).toBe('site/assets/a-1.js.br');
  expect(script.headers.get('Content-Encoding')).toBe('br');
  expect(script.headers.get('Content-Type')).toContain('javascript');
  expect(script.headers.get('Cache-Control')).toContain('immutable');

  const lifetime = async (path: string) => (await app.request(path)).headers.get('Cache-Control');
  expect(await lifetime('/song.m4a?v=1')).toBe('public, max-age=86400');
  // A page that has to be new is asked for in this way.
  expect(await lifetime('/?v=1a2b3c')).toBe('no-cache');

  const page = await app.request('/');
  expect(page.headers.get('Cache-Control')).toBe('no-cache');
  const again = await app.request('/', { headers: { 'If-None-Match': page.headers.get('ETag') ?? '' } });
  expect(again.status).toBe(304);
});

test('the long list of the shop comes compressed, and what fits into a packet does not', async () => {
  const request = { headers: { 'Accept-Encoding': 'gzip' } };
  expect((await app.request('/api/goal', request)).headers.get('Content-Encoding')).toBeNull();
  const { headers, body } = await app.request('/api/shop', request);
  expect(headers.get('Content-Encoding')).toBe('gzip');
  const unpacked = new Response(body?.pipeThrough(new DecompressionStream('gzip')));
  expect(await unpacked.json()).toMatchObject({ ok: true, catalog: expect.any(Array) });
});

test('a folder is answered by its page, at an address that ends with the slash', async () => {
  expect((await app.request('/ponte?a=1&b=%2F')).headers.get('Location')).toBe('/ponte/?a=1&b=%2F');
  expect(await (await app.request('/ponte/')).text()).toBe('site/ponte/index.html');
});

test('other sites may frame the overlay, and not the bridge', async () => {
  const policy = async (path: string) => (await app.request(path)).headers.get('Content-Security-Policy');
  expect(await policy('/ponte/')).toBe("frame-ancestors 'none'");
  expect(await policy('/ponte/overlay.html')).toBeNull();
});

test.each([
  ['bytes=2-4', 206, '234'],
  ['bytes=7-', 206, '789'],
  ['bytes=-2', 206, '89'],
  ['bytes=8-11', 206, '89'],
  ['bytes=50-', 200, '0123456789'],
  ['bytes=4-2', 200, '0123456789'],
])('music is served by the range %s', async (Range, status, bytes) => {
  const song = await app.request('/song.m4a', { headers: { Range } });
  expect([song.status, song.headers.get('Content-Type'), await song.text()]).toEqual([status, 'audio/mp4', bytes]);
});

test('a download breaks off when an update replaces its file, so that nobody keeps half of each', async () => {
  const replace = (letter: string, date: number) => {
    writeFileSync(join(home, 'site/words.json'), letter.repeat(200_000));
    utimesSync(join(home, 'site/words.json'), date, date);
  };
  replace('a', 1);
  const { body } = await app.request('/words.json');
  const pieces = body?.getReader();
  expect((await pieces?.read())?.value).toHaveLength(64 * 1024);
  replace('b', 2);
  await expect(pieces?.read()).rejects.toThrow('replaced');
});

test.each([
  ['/c/rafa47/', '/?apoio=rafa47'],
  ['/c/%2F%2Fevil.example', '/?apoio=%2F%2Fevil.example'],
])('the link %s leads to %s', async (link, target) => {
  expect((await app.request(link)).headers.get('Location')).toBe(target);
});

test('only the pages that the settings name may call from elsewhere', async () => {
  const allowed = async (Origin: string) =>
    (await app.request('/api/me', { method: 'OPTIONS', headers: { Origin } })).headers.get(
      'Access-Control-Allow-Origin',
    );
  expect(await allowed('https://app.example')).toBe('https://app.example');
  expect(await allowed('https://evil.example')).toBeNull();
});

test.each([{ HOST: '0.0.0.0' }, { BEHIND_PROXY: '1' }])('stand-ins are refused with %o', (open) => {
  expect(() => readSettings(open)).not.toThrow();
  expect(() => readSettings({ ...open, STAND_INS: '1' })).toThrow('STAND_INS');
});

test('every module that a stand-in page imports is served', async () => {
  const { app: withStandIns } = new TestServer({ env: { STAND_INS: '1' } });
  const met = new Set(['http://here/api/stand-ins/app', 'http://here/api/stand-ins/followers']);
  const missing: string[] = [];
  for (const address of met) {
    const reply = await withStandIns.request(address);
    if (reply.status !== 200) missing.push(address);
    for (const [, path] of (await reply.text()).matchAll(/(?:from|src=) ?["'](\.[^"']+)["']/g))
      met.add(new URL(path, address).href);
  }
  expect(met.size).toBeGreaterThan(10);
  expect(missing).toEqual([]);
});

test('on one line the next request may come early, but no more than one', async () => {
  const listening = await listen(app, 0);
  if (!listening.ok) throw new Error(listening.error);
  onTestFinished(() => listening.close());
  /** Answers how many of the requests are answered, which are sent together. */
  const ask = async (requests: number) => {
    const line = connect(Number(new URL(listening.url).port), '127.0.0.1');
    const head = 'GET /ping HTTP/1.1\r\nHost: localhost\r\n';
    line.write(`${`${head}\r\n`.repeat(requests - 1)}${head}Connection: close\r\n\r\n`);
    return (await text(line)).match(/200 OK/g)?.length;
  };
  expect([await ask(2), await ask(3)]).toEqual([2, undefined]);
});

test('a body may come in chunks, but not in thousands of crumbs', async () => {
  const listening = await listen(app, 0);
  if (!listening.ok) throw new Error(listening.error);
  onTestFinished(() => listening.close());
  const send = async (chunks: readonly string[]) => {
    const line = connect(Number(new URL(listening.url).port), '127.0.0.1').on('error', () => {});
    const head = 'POST /api/progress/start HTTP/1.1\r\nHost: localhost\r\nTransfer-Encoding: chunked\r\n\r\n';
    line.write(head + chunks.map((chunk) => `${chunk.length.toString(16)}\r\n${chunk}\r\n`).join(''));
    line.write('0\r\n\r\n');
    return (await text(line).catch(() => '')).slice(9, 12);
  };
  const crumbs = Array.from({ length: 5000 }, () => ' ');
  expect([await send(['{"dev":', '""}']), await send(['{}', ...crumbs])]).toEqual(['200', '']);
});

test('a taken port is told before anything is changed that its server may be using', async () => {
  const first = await listen(app, 0);
  if (!first.ok) throw new Error(first.error);
  const settings = readSettings({ PORT: new URL(first.url).port });
  await expect(requirePort(settings)).rejects.toThrow('is taken');
  first.close();
});
