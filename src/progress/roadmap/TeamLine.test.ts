// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { TestServer } from '../../../server/testing/TestServer';
import { ROADMAP_ITEMS } from './roadmapItems';
import { beingMade, reportsHtml, withoutLuck } from './roadmapLists';
import { TeamLine } from './TeamLine';

/**
 * The tag in the text is there on purpose: the first test checks that the list shows it escaped.
 */
const WRITTEN = { type: 'bug', text: 'O som some <b>quando</b> bato.', repro: '', freq: '', dev: null } as const;
const JPEG = Uint8Array.of(0xff, 0xd8, 0xff, 0xe0, 1, 2, 3, 0xff, 0xd9);
const picture = () => ({ blob: new Blob([JPEG]), w: 4, h: 3 });

afterEach(() => vi.unstubAllGlobals());

/** Ana's line to a real server. `meddle` may answer in its place. */
async function lineOf(meddle: (path: string) => Response | null = () => null) {
  const server = new TestServer();
  const { token } = await server.signUp('Ana');
  // The token is set directly, which spares the tests the sign-in screens.
  const account = Object.assign(new AccountClient(), { token });
  const sent: { path: string; init: RequestInit }[] = [];
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // The base address lets a relative URL be parsed; just the path is used afterwards.
    const path = new URL(url, 'http://corvena.test').pathname;
    // Noted before anything answers, so requests that `meddle` takes over are counted too.
    sent.push({ path, init });
    return meddle(path) ?? server.fetch(url, init);
  });
  return { server, account, line: new TeamLine(account), sent };
}

test('a report goes out with its pictures, and its reward comes back', async () => {
  const { server, account, line } = await lineOf();
  const said: string[] = [];
  // The empty note means that both pictures got through.
  expect(await line.send(WRITTEN, [picture(), picture()], (text) => said.push(text))).toEqual({ sent: true, note: '' });
  expect(said).toEqual(['Enviando imagem 1 de 2…', 'Enviando imagem 2 de 2…']);
  await server.admin('feedback', '1', 'reward', '300');
  // The list held since sending does not know of the reward yet.
  await line.reload();
  const shown = reportsHtml(line.ownReports).toString();
  expect(shown).toContain('Ajudou! +300');
  expect(shown).not.toContain('<b>quando');

  // Changing the token is enough to hide Ana's reports, with no reload in between.
  account.token = (await server.signUp('Bia')).token;
  expect(line.ownReports).toEqual([]);
});

test('pictures that are lost do not lose the report: the network is tried twice, a refusal once', async () => {
  // Once the leading null is shifted off, the first picture meets the two HTML answers, which use
  // up both its tries. The second meets the refusal and is not tried again: 2 + 1 = 3 requests.
  // Both pictures failed, hence the note in the plural.
  const answers = [null, new Response('<html>'), new Response('<html>'), Response.json({ ok: false, error: 'não' })];
  const { line, sent } = await lineOf((path) => (path.endsWith('/img') ? (answers.shift() ?? null) : null));
  answers.shift();
  const outcome = await line.send(WRITTEN, [picture(), picture()], () => {});
  expect(outcome).toEqual({ sent: true, note: 'As imagens não foram, mas o seu relato chegou.' });
  expect(sent.filter(({ path }) => path.endsWith('/img'))).toHaveLength(3);
});

test('after the session has ended the same text goes out as a guest, without pictures', async () => {
  const { account, line, sent } = await lineOf();
  // The server does not know this token. The refusal must also end the session in the client, or
  // the second attempt would fail in the same way.
  account.token = 'gone';
  expect(await line.send(WRITTEN, [picture()], () => {})).toMatchObject({ sent: false });
  expect(line.isSignedIn).toBe(false);
  expect(await line.send(WRITTEN, [picture()], () => {})).toEqual({ sent: true, note: '' });
  // Index 0 is the refused attempt, index 1 the guest's. `imgs` is undefined there, and JSON
  // leaves such keys out.
  const { headers, body } = sent[1].init;
  expect(new Headers(headers).has('Authorization')).toBe(false);
  expect(JSON.parse(String(body))).not.toHaveProperty('imgs');
});

test('the list that comes with the game, with luck and without', () => {
  const ids = withoutLuck(ROADMAP_ITEMS).map(({ id }) => id);
  // The two 13s count different things: items being made in the full list, and all items left once
  // those of luck are taken out.
  expect([beingMade(ROADMAP_ITEMS), ids.length, ids.includes('containers')]).toEqual([13, 13, false]);
});
