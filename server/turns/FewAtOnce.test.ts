/*
 * Drives the password line with hashes that the test ends by hand, so that the order of turns can
 * be read without real hashing. A second test sends requests through the server's API and spies on
 * its `passwordHashes`, to see that refused ones never get that far.
 */
import { expect, test, vi } from 'vitest';
import { passwordLine } from '../secrets';
import { TEST_PASSWORD, type TestPlayer, TestServer } from '../testing/TestServer';

/** Hashes that end when the test says so. */
function startLine() {
  const line = passwordLine();
  const running: { who: string; end(): void }[] = [];
  const hash = (address: string, who = address) =>
    line.run([address, who], () => new Promise<string>((resolve) => running.push({ who, end: () => resolve(who) })));
  const next = async () => {
    running.shift()?.end();
    // The pause lets the ended hash free its place and the next one enter `running`; without it,
    // the following call could find nothing to end.
    await new Promise(setImmediate);
  };
  return { hash, next, running: () => running.map(({ who }) => who) };
}

test('two hashes run at once, callers take turns, and whoever floods the line is turned away', async () => {
  const { hash, next, running } = startLine();
  const flood = Array.from({ length: 250 }, (_, nth) => hash('flood', `flood ${nth}`).catch(({ status }) => status));
  const ana = hash('ana');
  const bia = hash('bia');
  await new Promise(setImmediate);
  expect(running()).toEqual(['flood 0', 'flood 1']);
  // Ana and bia join level with what flood has paid by then, so flood 2, ana and bia begin in that
  // order. The five ends are flood 0, flood 1, flood 2, ana and bia.
  for (let turn = 0; turn < 5; turn++) await next();
  expect(await Promise.all([ana, bia])).toEqual(['ana', 'bia']);
  // Without this, those still in line would never settle. Flood's own calls push out 48, and ana
  // and bia one more each.
  while (running().length > 0) await next();
  // Two ran at once, and of 250 others two hundred could wait.
  expect((await Promise.all(flood)).filter((answer) => answer === 429)).toHaveLength(50);
});

test('what can be refused without a password is refused before one is hashed', async () => {
  const server = new TestServer();
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  await server.admin('role', 'Bia', 'influencer');
  const cfg = { mode: 'survival', traffic: 'normal', police: 'normal', biome: 'com' } as const;
  const plan = { title: 'Noite', max: 8, cfg, car: 'cars:br', pw: 'segredo', now: true } as const;
  const { t } = await bia.ok('POST /api/torneios/criar', plan);
  const form = { name: 'Caio', password: TEST_PASSWORD };
  // The spy comes after the sign-ups and the tournament with a password, so whatever they hash is
  // not counted.
  const hashes = vi.spyOn(server.backEnd.passwordHashes, 'run');

  const refused: ((player: TestPlayer) => Promise<{ ok: boolean }>)[] = [
    (player) => player.call('POST /api/torneios/criar', { ...plan, title: 'x' }),
    () => ana.call('POST /api/torneios/criar', plan),
    () => bia.call('POST /api/torneios/entrar', { id: t.id, pw: 'segredo' }),
    (player) => player.call('POST /api/register', form),
    (player) => player.call('POST /api/password/set', { password: TEST_PASSWORD }),
    (player) =>
      player.call('POST /api/recovery/reset', { name: 'Ana', code: 'AAAA-BBBB-CCCC', password: 'outra-senha' }),
    (player) => player.call('POST /api/recovery', { act: 'email-set', email: 'x', password: TEST_PASSWORD }),
    (player) => player.call('POST /api/recovery', { act: 'email-remove-ask', password: TEST_PASSWORD }),
    (player) => player.call('POST /api/recovery', { act: 'email-verify', code: '123456' }),
  ];
  // Entries that take a player run as Bia; the two others choose their caller.
  for (const request of refused) expect((await request(bia)).ok).toBe(false);
  expect(hashes).not.toHaveBeenCalled();
});
