/*
 * Plays the clan acts through the server's own routes, with three fresh players for each test, and
 * checks what is answered or refused. Most tests begin with `found`, which pays for a clan and
 * gives its id, then go on with `act` for what must succeed and `refusal` for what must not. The
 * clock is the test server's, so invitations run out and weeks turn by moving it. Steps within a
 * test build on each other: roles, members and requests left by one are what the next one starts
 * from.
 */
import { beforeEach, expect, test } from 'vitest';
import type { BodyOf } from '../../api';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { TestTalker } from '../../testing/TestTalker';
import { drive } from '../../testing/testRuns';
import { DAY_MS } from '../../time/calendar';
import { makeFriends } from '../friends/friendships';
import { CLAN_RULES } from './clanActs';
import { driveForClan } from './clanWeeks';

/**
 * What the forms must carry besides name and tag. Its open door lets the tests fill a clan with
 * plain joins.
 */
const LOOK = { desc: '', color: 'red', icon: 'wolf', join: 'open' } as const;

let server: TestServer;
let ana: TestPlayer;
let beto: TestPlayer;
let caio: TestPlayer;

beforeEach(async () => {
  server = new TestServer();
  [ana, beto, caio] = await Promise.all(['Ana', 'Beto', 'Caio'].map((name) => server.signUp(name)));
});

type Act = BodyOf<'POST /api/clan'>;

/**
 * For acts that answer the player's standing. `cost` is found only there, so the check also
 * narrows the type and stops a test that sends list or view by mistake.
 */
async function act(player: TestPlayer, body: Act) {
  const answer = await player.ok('POST /api/clan', body);
  if (!('cost' in answer)) throw new Error('This act answers no standing.');
  return answer;
}

/**
 * Gives the error's words, or undefined if the act went through, so that a `toContain` on it fails
 * when nothing was refused.
 */
const refusal = async (player: TestPlayer, body: Act) => {
  const answer = await player.call('POST /api/clan', body);
  return answer.ok ? undefined : answer.error;
};

/**
 * Hands over the price first, since founding is refused without it. `fields` comes last and so
 * replaces the usual name, tag or look; a second clan in the same test needs another name and tag.
 */
async function found(player: TestPlayer, fields: Partial<Extract<Act, { act: 'create' }>> = {}): Promise<number> {
  server.give(player.name, { gold: CLAN_RULES.price });
  const { clan } = await act(player, { act: 'create', name: 'Noite Veloz', tag: 'nv', ...LOOK, ...fields });
  return clan?.id ?? 0;
}

/**
 * Tag and role in one string, as 'NV lider', or null for a player without a clan.
 */
const standing = async (player: TestPlayer) => {
  const { clan } = await player.ok('GET /api/clan');
  return clan && `${clan.tag} ${clan.myRole}`;
};

test('founding takes gold, once, and a name, tag and description that nobody can abuse', async () => {
  const create = { act: 'create', name: 'Noite Veloz', tag: 'nv', ...LOOK } as const;
  // Asked before any gold is given, so that the price is what stands in the way.
  expect(await refusal(ana, create)).toContain('Ouro insuficiente');
  server.give('Ana', { gold: 2500 });
  server.give('Beto', { gold: 2500 });
  for (const [fields, words] of [
    [{ name: 'NV' }, '3 a 20'],
    [{ name: '<b>Noite</b>' }, '3 a 20'],
    [{ name: 'Equipe Corvena' }, 'não é permitido'],
    [{ name: 'zap 11987654321' }, 'não é permitido'],
    [{ tag: 'nv!' }, '2 a 4'],
    [{ tag: 'adm' }, 'não é permitida'],
    [{ desc: 'entre em discord.gg/noite' }, 'descrição'],
  ] as const) {
    // The fields go along as the message, to show which row of the table failed.
    expect(await refusal(ana, { ...create, ...fields }), JSON.stringify(fields)).toContain(words);
  }
  // Read after all the refused forms. Beto was given as much and is never charged, so the last
  // line of this test, which expects him to have this same sum, also shows that those forms cost
  // Ana nothing.
  const gold = ana.user().gold;
  const desc = '<img src=x onerror=alert(1)> Corremos à noite';
  // The name loses its outer and doubled spaces and the tag becomes upper case, but the
  // description comes back letter for letter, markup included.
  expect(await act(ana, { ...create, name: ' Equipe  Noite ', desc })).toMatchObject({
    clan: { name: 'Equipe Noite', tag: 'NV', desc, n: 1, myRole: 'lider' },
    gold: gold - 1000,
  });
  expect(await refusal(ana, { ...create, name: 'Outra', tag: 'OUT' })).toContain('já está em um clã');
  // The tag EN is free, so only the name is in the way, and it counts as the same in capitals.
  expect(await refusal(beto, { ...create, name: 'EQUIPE NOITE', tag: 'EN' })).toContain('esse nome');
  // Here it is the reverse: Ana's clan took another name in the end, so only the tag NV is taken.
  expect(await refusal(beto, create)).toContain('essa tag');
  expect([ana.user().gold, beto.user().gold]).toEqual([gold - 1000, gold]);
});

test('each way in: an open door, a request that is answered, and an invitation of a friend for three days', async () => {
  const id = await found(ana);
  expect(await act(beto, { act: 'join', id })).toMatchObject({ clan: { id, n: 2 } });

  await act(ana, { act: 'edit', ...LOOK, join: 'request' });
  // At a door with requests, joining only leaves one: the player is still in no clan, and the
  // clan's id stands among what was asked.
  expect(await act(caio, { act: 'join', id })).toMatchObject({ clan: null, requests: [id] });
  // A member sees no requests, and answers none.
  expect((await beto.ok('GET /api/clan')).clan?.requests).toBeUndefined();
  expect(await refusal(beto, { act: 'accept', name: 'Caio' })).toContain('líder');
  expect((await act(ana, { act: 'decline', name: 'Caio' })).clan?.requests).toEqual([]);
  // A declined player may ask again at once.
  await act(caio, { act: 'join', id });
  expect(await act(ana, { act: 'accept', name: 'Caio' })).toMatchObject({ clan: { n: 3, requests: [] } });

  await act(ana, { act: 'edit', ...LOOK, join: 'invite' });
  const duda = await server.signUp('Duda');
  expect(await refusal(duda, { act: 'join', id })).toContain('convite');
  expect(await refusal(ana, { act: 'invite', name: 'Duda' })).toContain('amigos');
  makeFriends(server.backEnd, ana.id, duda.id);
  expect(await act(ana, { act: 'invite', name: 'Duda' })).toMatchObject({ clan: { invited: ['Duda'] } });
  expect((await duda.ok('GET /api/clan')).invites).toMatchObject([{ id, by: 'Ana', n: 3 }]);
  // Exactly three days later the invitation is already over, so the limit itself no longer counts.
  server.advance(3 * DAY_MS);
  expect((await duda.ok('GET /api/clan')).invites).toEqual([]);
  expect(await refusal(duda, { act: 'inv-accept', id })).toContain('não vale mais');
  // One that has run out does not stand in the way of a new one. With Duda the clan has four: Ana,
  // Beto, Caio and her.
  await act(ana, { act: 'invite', name: 'Duda' });
  expect(await act(duda, { act: 'inv-accept', id })).toMatchObject({ clan: { n: 4 }, invites: [] });
});

test('of a form that was opened hours ago only what the leader has changed in it counts', async () => {
  await found(ana);
  await act(ana, { act: 'edit', ...LOOK, desc: 'Só de noite' });
  // The form was opened with LOOK, so its empty description equals `was` and leaves the newer 'Só
  // de noite' alone. Only `join` differs, open against invite, and is written.
  const { clan } = await act(ana, { act: 'edit', ...LOOK, join: 'invite', was: LOOK });
  expect(clan).toMatchObject({ ...LOOK, desc: 'Só de noite', join: 'invite' });
});

test('a full clan takes nobody, whichever way they come', async () => {
  const id = await found(ana);
  // Counts from 1 because the founder already holds a place.
  for (let count = 1; count < CLAN_RULES.members; count++) {
    await act(await server.signUp(`Piloto ${count}`), { act: 'join', id });
  }
  expect(await refusal(beto, { act: 'join', id })).toContain('cheio');
  await act(ana, { act: 'edit', ...LOOK, join: 'request' });
  // A full clan still takes a request; the places are counted when it is accepted.
  await act(beto, { act: 'join', id });
  expect(await refusal(ana, { act: 'accept', name: 'Beto' })).toContain('cheio');
  // The request still waits for a free place.
  expect((await ana.ok('GET /api/clan')).clan?.requests).toEqual(['Beto']);
});

test('roles hold on the server, and whoever is removed can no longer read the channel', async () => {
  const id = await found(ana);
  const duda = await server.signUp('Duda');
  for (const player of [beto, caio, duda]) await act(player, { act: 'join', id });
  for (const body of [
    { act: 'kick', name: 'Caio' },
    { act: 'promote', name: 'Beto' },
    { act: 'edit', ...LOOK },
    { act: 'disband', confirm: 'NV' },
  ] as const) {
    expect(await refusal(beto, body), body.act).toContain('líder');
  }
  // Two sub-leaders are needed to show that one cannot remove the other, nor the leader.
  await act(ana, { act: 'promote', name: 'Beto' });
  await act(ana, { act: 'promote', name: 'Caio' });
  expect(await refusal(beto, { act: 'kick', name: 'Caio' })).toContain('Só o líder');
  expect(await refusal(beto, { act: 'kick', name: 'Ana' })).toContain('Só o líder');

  // Both listen before Duda is removed, so the test sees an open channel being closed, not just a
  // new one refused.
  const [anaTalks, dudaTalks] = [ana, duda].map((player) => new TestTalker(server, player, `clan-${id}`));
  expect(anaTalks.say('treino às nove')).toBeUndefined();
  await act(beto, { act: 'kick', name: 'Duda' });
  expect([dudaTalks.isOpen, dudaTalks.last('denied') !== undefined]).toEqual([false, true]);
  server.advance(3000);
  anaTalks.say('ficou só a equipe');
  // She keeps what was said while she belonged, and nothing of what came after. A fresh connection
  // gets no greeting either.
  expect(dudaTalks.heard).toEqual(['Ana: treino às nove']);
  expect(new TestTalker(server, duda, `clan-${id}`).last('hello')).toBeUndefined();

  await act(ana, { act: 'transfer', name: 'Caio' });
  // Handing over the lead makes the old leader a sub-leader, and the other roles stay as they
  // were.
  expect(await Promise.all([ana, beto, caio, duda].map(standing))).toEqual(['NV sub', 'NV sub', 'NV lider', null]);
  expect(await refusal(ana, { act: 'disband', confirm: 'NV' })).toContain('Só o líder');
  expect(await refusal(caio, { act: 'disband', confirm: 'NX' })).toContain('Digite NV');
  // The tag to confirm may be typed in small letters, while a wrong one is refused above.
  expect(await act(caio, { act: 'disband', confirm: 'nv' })).toMatchObject({ clan: null });
  expect(anaTalks.isOpen).toBe(false);
  // The same name and tag can be founded again, so ending a clan frees both. The 0 that `found`
  // gives on failure would not pass either.
  expect(await found(ana)).toBeGreaterThan(id);
});

test('a clan never stands without a leader, also when an account is deleted, and the last one ends it', async () => {
  const id = await found(ana);
  await act(beto, { act: 'join', id });
  // Makes Beto the longer-standing member, so that Caio can only inherit the lead by being
  // sub-leader, not by his date of joining.
  server.advance(1000);
  await act(caio, { act: 'join', id });
  await act(ana, { act: 'promote', name: 'Caio' });
  await ana.ok('POST /api/account/delete', { confirm: 'Ana' });
  expect(await Promise.all([beto, caio].map(standing))).toEqual(['NV membro', 'NV lider']);
  const { export: copy } = await caio.ok('POST /api/account/export', { password: 'senha-de-teste' });
  expect(copy.tables.clan_members).toMatchObject([{ clanId: id, role: 'lider' }]);
  // No sub-leader is left now, so the lead falls to Beto as the one who remains.
  await act(caio, { act: 'leave' });
  expect(await standing(beto)).toBe('NV lider');
  await act(beto, { act: 'leave' });
  expect(await beto.ok('POST /api/clan', { act: 'list', q: '' })).toMatchObject({ clans: [] });
});

test('runs and wins count in the week of the clan, which begins on Monday, and the tag stands before the name', async () => {
  const id = await found(ana, { color: 'cyan' });
  // NFD splits À into A and its accent, and the accent is no letter and is dropped, so the tag
  // sent is a plain AS.
  await found(beto, { name: 'Ás do Túnel', tag: 'ÀS'.normalize('NFD').replace(/\P{L}/gu, '') });
  await act(caio, { act: 'join', id });
  // 4250 metres at one point for each 100 make 42 points, the half being cut off. Ana's win adds
  // 50, which gives the 92 below.
  await caio.ok('POST /api/progress/run', await drive(server, caio, 4250));
  driveForClan(server.backEnd, { accountId: ana.id, startedAt: server.backEnd.clock.now(), wins: 1 });
  expect(await beto.ok('POST /api/clan', { act: 'view', id })).toMatchObject({
    clan: {
      week: 92,
      weekM: 4250,
      members: [
        { n: 'Ana', pts: 50 },
        { n: 'Caio', pts: 42 },
      ],
    },
  });
  const list = async (q: string) => {
    const answer = await caio.ok('POST /api/clan', { act: 'list', q });
    return 'clans' in answer && answer.clans.map(({ pos, tag, pts, n }) => [pos, tag, pts, n]);
  };
  expect(await list('')).toEqual([
    [1, 'NV', 92, 2],
    [2, 'AS', 0, 1],
  ]);
  // A search keeps the place in the whole ranking, so the only clan found is still second. 'tunel'
  // finds Túnel without its accent, and '%' is a plain character, not a wildcard.
  expect([await list('tunel'), await list('as'), await list('%')]).toEqual([[[2, 'AS', 0, 1]], [[2, 'AS', 0, 1]], []]);
  server.setTime('2026-10-18 23:59');
  expect(await list('nv')).toEqual([[1, 'NV', 92, 2]]);
  // One minute later it is Monday. The points start from 0 but the members stay, and since no clan
  // has driven yet, the lower id puts NV first.
  server.setTime('2026-10-19 00:00');
  expect(await list('nv')).toEqual([[1, 'NV', 0, 2]]);

  expect(caio.user().clan).toEqual({ t: 'NV', c: 'cyan' });
  const talker = new TestTalker(server, caio);
  talker.say('bora');
  expect(talker.last('msg')?.m.cl).toEqual({ t: 'NV', c: 'cyan' });
  // Turning the tag off works on what is said from then on, through the connection that is already
  // open.
  await caio.ok('POST /api/chat', { act: 'settings', clanTag: false });
  server.advance(3000);
  talker.say('sem tag');
  expect(talker.last('msg')?.m.cl).toBeUndefined();
});
