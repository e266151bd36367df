/*
 * Plays the rules for staff and Support through the server's own routes, chat and relay, with
 * simulated players in place of browsers. Each test builds a server of its own, so accounts,
 * quotas and review numbers start afresh. Roles, invitations and decisions on reviews come from
 * the admin tool, and the effects are read from the messages and letters that players receive.
 * Within a test the order matters: later expectations count on the silences, log entries and
 * elapsed time left by earlier steps.
 */
import { expect, test } from 'vitest';
import { TestMember } from '../../testing/TestMember';
import { TestRelay } from '../../testing/TestRelay';
import { TEST_PASSWORD, TEST_TIME, type TestPlayer, TestServer } from '../../testing/TestServer';
import { TestTalker } from '../../testing/TestTalker';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../time/calendar';

const WHY = 'Ofendeu um piloto.';

/**
 * One fixed name for each role. Some tests write these names out in their requests, so a change
 * here has to be made there too.
 */
const STAFF = { mod: 'Marta', admin: 'Alba', ceo: 'Clara' } as const;

/**
 * Answers the players in the order of the roles asked for, so the result can be destructured.
 * `Promise.all` keeps that order even though the sign-ups run together.
 */
async function staffOf(server: TestServer, ...roles: (keyof typeof STAFF)[]) {
  const players = await Promise.all(roles.map((role) => server.signUp(STAFF[role])));
  for (const [at, role] of roles.entries()) await server.admin('role', players[at].name, role);
  return players;
}

const letters = async (player: TestPlayer) => (await player.ok('GET /api/mail')).mail;

test('a warned line goes, each warning lasts longer than the last, and a review brings both back', async () => {
  const server = new TestServer();
  const [mod] = await staffOf(server, 'mod');
  const ana = await server.signUp('Ana');
  // The moderator reads the same chat as the player, which is how the test gets the id of the line
  // to warn for.
  const [talker, reader] = [new TestTalker(server, ana), new TestTalker(server, mod)];
  const now = () => server.backEnd.clock.now();
  talker.say('bora, lerdos');
  const { id, x } = reader.last('msg')?.m ?? { id: '', x: '' };
  // The name and the text are wrong on purpose. Only the id is real, and the server has to find
  // the writer and the words from it.
  const warning = { act: 'warn', name: 'quem for', ch: 'global', id, x: 'forjado', reason: '' } as const;
  expect(await mod.ok('POST /api/equipe', { ...warning, del: true })).toMatchObject({ left: { acts: 29 } });
  // The first warning takes the line away from readers and silences its writer for 3 minutes.
  expect([reader.last('del')?.id, talker.last('mute')?.until]).toEqual([id, now() + 3 * MINUTE_MS]);
  expect(talker.say('oi')).toContain('silenciado');
  // Moves to the exact end of the silence. `silenceOf` wants an end later than now, so at that
  // very moment the player can write again.
  server.advance(3 * MINUTE_MS);
  expect(talker.say('oi')).toBeUndefined();

  // This warning has no line, so the name decides whom it is for. Being the second, it lasts 30
  // minutes.
  await mod.ok('POST /api/equipe', { act: 'warn', name: 'Ana', reason: 'De novo.' });
  expect(talker.last('mute')?.until).toBe(now() + 30 * MINUTE_MS);
  const look = await mod.ok('POST /api/equipe', { act: 'look', name: 'ana' });
  const { warns, canUnwarn } = look.act === 'look' ? look : { warns: [], canUnwarn: undefined };
  // The newest comes first. The second warning has no line to show, and the first shows what was
  // really written, not the forged text.
  expect(warns.map(({ min, x }) => [min, x])).toEqual([
    [30, undefined],
    [3, x],
  ]);
  // The look and the route must agree that a moderator cannot withdraw warnings.
  expect([canUnwarn, (await mod.call('POST /api/equipe', { act: 'unwarn', name: 'Ana', all: true })).ok]).toEqual([
    false,
    false,
  ]);

  const mail = await letters(ana);
  expect(mail.slice(0, 2).map(({ action }) => action)).toEqual(['revisao', 'revisao']);
  expect(JSON.stringify(mail)).not.toContain(mod.name);
  await ana.ok('POST /api/suporte', { act: 'review', note: 'Era brincadeira.' });
  // A second request is refused while the first still waits.
  expect((await ana.call('POST /api/suporte', { act: 'review' })).ok).toBe(false);
  expect(await server.admin('reviews')).toContain('Era brincadeira.');
  await server.admin('reviews', '1', 'yes');
  server.advance(3 * SECOND_MS);
  // Only seconds of the 30 minutes have passed, so it is the accepted review that lets the player
  // write.
  expect(talker.say('obrigada')).toBeUndefined();
  await ana.call('POST /api/suporte', { act: 'review' });
  await server.admin('reviews', '2', 'yes');
  // The history arrives with the greeting of a new connection, hence another talker. The line from
  // the first warning is in it again, with its own text and marked as approved.
  const back = new TestTalker(server, ana).last('hello')?.hist.find((message) => message.id === id);
  expect(back).toMatchObject({ x, approved: true });
});

test('nobody acts above their role or their hour, and the log keeps every attempt', async () => {
  const server = new TestServer();
  const [mod, admin, ceo] = await staffOf(server, 'mod', 'admin', 'ceo');
  const other = await server.signUp('Mila');
  // A second moderator, to test equal rank and to read the log without having acted.
  await server.admin('role', 'Mila', 'mod');
  const ana = await server.signUp('Ana');
  const mute = { act: 'mute', reason: WHY, kind: 'chat', dur: '1h' } as const;
  // Success becomes an empty string, so one comparison can tell a refusal's text from an act that
  // went through.
  const refusal = async (player: TestPlayer, body: Parameters<typeof player.call<'POST /api/equipe'>>[1]) => {
    const answer = await player.call('POST /api/equipe', body);
    return answer.ok ? '' : answer.error;
  };
  // Each row breaks one rule: no role, own account, equal rank, the owner, too long a term, too
  // short a reason, and an act kept for the administration.
  for (const [player, body, why] of [
    [ana, { ...mute, name: 'Marta' }, 'não tem cargo'],
    [mod, { ...mute, name: 'Marta' }, 'própria conta'],
    [mod, { ...mute, name: 'Mila' }, 'igual ou maior'],
    [admin, { ...mute, name: 'Clara' }, 'dono'],
    [mod, { ...mute, name: 'Ana', dur: 'perm' }, 'tão longo'],
    [mod, { ...mute, name: 'Ana', reason: 'oi' }, 'motivo'],
    [mod, { act: 'restore', name: 'Ana', reason: WHY }, 'administração'],
  ] as const) {
    expect(await refusal(player, body), why).toContain(why);
  }
  expect(await refusal(admin, { ...mute, name: 'Ana', dur: 'perm' })).toBe('');
  // The silence with no end came from an admin, rank 3, so a moderator, rank 2, may not replace
  // it. The owner may lift it.
  expect(await refusal(mod, { ...mute, name: 'Ana' })).toContain('não pode mudar');
  expect(await refusal(ceo, { act: 'unmute', name: 'Ana', kind: 'chat', reason: WHY })).toBe('');

  const { list = [] } = await other.ok('POST /api/equipe', { act: 'log' });
  // Newest first: the lifted silence, the moderator's refusal, the admin's silence, then the seven
  // refusals of the table, ten entries in all.
  expect(list.map(({ ok }) => ok)).toEqual([true, false, true, ...Array(7).fill(false)]);
  expect(list.at(-1)).toMatchObject({ act: 'eqmute', by: 'Ana', tgt: 'Marta', role: '' });
  const filtered = await other.ok('POST /api/equipe', { act: 'log', name: 'CLARA' });
  // The filter finds the name on both sides: once as the target of the admin's refused act, once
  // as the one who lifted the silence.
  expect(filtered.list).toHaveLength(2);

  // The moderator already has six refused attempts in this hour, and all 30 acts still go through,
  // so refusals do not use up the quota.
  for (let count = 0; count < 30; count++) await mod.ok('POST /api/equipe', { ...mute, name: 'Ana' });
  expect(await refusal(mod, { ...mute, name: 'Ana' })).toContain('nesta hora');
  server.advance(HOUR_MS + SECOND_MS);
  expect(await refusal(mod, { ...mute, name: 'Ana' })).toBe('');
});

test('a withdrawn warning takes its silence along, and acts without the role are refused and logged', async () => {
  let passed = 0;
  // Each reading of the time is a millisecond later than the last. A warning and its silence are
  // matched by an equal `at`, so this test fails if the silence takes a time of its own.
  const server = new TestServer({ realTime: () => TEST_TIME + passed++ });
  const [mod, admin, ceo] = await staffOf(server, 'mod', 'admin', 'ceo');
  const [ana, duda] = await Promise.all(['Ana', 'Duda'].map((name) => server.signUp(name)));
  const talker = new TestTalker(server, ana);
  await mod.ok('POST /api/equipe', { act: 'warn', name: 'Ana' });
  expect(talker.say('oi')).toContain('silenciado');
  await ceo.ok('POST /api/equipe', { act: 'unwarn', name: 'Ana', all: true });
  // Zero is how the chat is told that no silence is left.
  expect(talker.last('mute')?.until).toBe(0);

  await admin.ok('POST /api/equipe', { act: 'mute', name: 'Ana', kind: 'chat', dur: '1h', reason: WHY });
  const meant = talker.last('mute')?.until;
  // Leaves 10 of the 60 minutes, so that a warning of 30 minutes reaches beyond the end of the
  // admin's silence.
  server.advance(50 * MINUTE_MS);
  for (let count = 0; count < 2; count++) await mod.ok('POST /api/equipe', { act: 'warn', name: 'Ana' });
  // A moderator may not replace the admin's silence, so the warnings prolong it and it stays the
  // admin's.
  expect(talker.last('mute')?.until).toBeGreaterThan(Number(meant));
  await ceo.ok('POST /api/equipe', { act: 'unwarn', name: 'Ana', all: true });
  // Without the warnings the silence returns to the exact end the admin gave it, instead of ending
  // at once.
  expect(talker.last('mute')?.until).toBe(meant);

  const mute = { act: 'mute', name: 'Ana', minutes: 60, reason: WHY } as const;
  // The same request is sent at every stage of the volunteer's standing, and only the status is
  // kept.
  const forge = async () => (await duda.call('POST /api/suporte', mute)).status;
  const tried: unknown[] = [await forge()];
  await server.admin('support', 'Duda', 'invite');
  tried.push(await forge());
  await duda.ok('POST /api/suporte', { act: 'accept', agree: true, v: 1 });
  // Once the terms are accepted, the volunteer still may not act on their own account, a moderator
  // or the owner.
  for (const name of ['Duda', 'Marta', 'Clara'])
    tried.push((await duda.call('POST /api/suporte', { ...mute, name })).status);
  // A silence on the volunteer, even on the radio alone, pauses their work for Support, so the
  // next attempt fails too.
  await mod.ok('POST /api/equipe', { act: 'mute', name: 'Duda', kind: 'radio', dur: '1h', reason: WHY });
  tried.push(await forge());
  // One attempt before the invitation, one while invited, three on guarded accounts and one while
  // paused make six.
  expect(tried).toEqual(Array(6).fill(403));
  const { list = [] } = await mod.ok('POST /api/equipe', { act: 'log', name: 'Duda' });
  // Newest first. The paused volunteer is still logged as `sup`; the two attempts from before the
  // terms were accepted have an empty role. The filter leaves out the moderator's own act, which
  // succeeded.
  expect(list.filter(({ ok }) => !ok).map(({ role, tgt }) => [role, tgt])).toEqual([
    ['sup', 'Ana'],
    ['sup', 'Clara'],
    ['sup', 'Marta'],
    ['sup', 'Duda'],
    ['', 'Ana'],
    ['', 'Ana'],
  ]);
});

test('a removed name is gone for all but its owner, who signs in with it, until an admin gives it back', async () => {
  const server = new TestServer();
  const [mod, admin] = await staffOf(server, 'mod', 'admin');
  const ana = await server.signUp('Ana');
  const { name = '' } = await mod.ok('POST /api/equipe', { act: 'rename', name: 'Ana', reason: WHY });
  expect([name, ana.user().name]).toEqual([expect.stringMatching(/^Piloto \d+$/), name]);
  server.advance(365 * DAY_MS);
  // A year later the removed name is still taken, in lower case as well.
  await expect(server.signUp('ana')).rejects.toThrow('em uso');
  // The owner signs in with the old name, but the account that answers carries the neutral one.
  expect(await server.guest.ok('POST /api/login', { name: 'Ana', password: TEST_PASSWORD })).toMatchObject({
    user: { name },
  });
  expect(await ana.ok('POST /api/rename', { name: 'Aninha', price: 0 })).toMatchObject({ user: { name: 'Aninha' } });
  const look = await mod.ok('POST /api/equipe', { act: 'look', name: 'Aninha' });
  // Choosing a new name lifts the block, yet the old name is still kept for a return. A moderator
  // sees it but cannot give it back.
  expect(look).toMatchObject({ nameBlocked: false, removed: { from: 'Ana', canRestore: false } });
  const back = await admin.ok('POST /api/equipe', { act: 'restore', name: 'Aninha', reason: WHY });
  expect([back.name, ana.user().name]).toEqual(['Ana', 'Ana']);

  // Removes the name once more and then deletes the account, to show that the name is still held
  // when its owner is gone. The deletion has to be confirmed with the neutral name.
  await mod.ok('POST /api/equipe', { act: 'rename', name: 'Ana', reason: WHY });
  await ana.ok('POST /api/account/delete', { confirm: ana.user().name });
  await expect(server.signUp('Ana')).rejects.toThrow('em uso');
});

test('a removed name goes from the road and the party too', async () => {
  const relay = new TestRelay();
  const { server } = relay;
  const [mod] = await staffOf(server, 'mod');
  const ana = await server.signUp('Ana');
  const party = new TestMember(server, ana).send({ t: 'create' });
  const driver = await relay.enter({ token: ana.token });
  const other = await relay.enter({ name: 'Beto' });
  // By the one that takes its place others can still block the player.
  const { name } = await mod.ok('POST /api/equipe', { act: 'rename', name: 'Ana', reason: WHY });
  // To the other driver the rename looks like one player leaving and another joining under the
  // neutral name.
  expect([other.last('leave')?.id, other.last('join')?.player]).toMatchObject([driver.id, { name }]);
  await driver.send({ t: 'say', c: '1', x: 'e agora?' });
  // The new name also has to reach what the player says on the road and the party's list.
  expect([other.last('say'), party.shown]).toMatchObject([{ n: name }, `${name}*`]);
});

test('a volunteer accepts the terms, reads a report with its talk, silences for a while and suggests a suspension', async () => {
  const server = new TestServer();
  const [sup, ana, beto] = await Promise.all(['Duda', 'Ana', 'Beto'].map((name) => server.signUp(name)));
  const state = async () => (await sup.ok('GET /api/suporte')).state;
  const [talker, reader] = [new TestTalker(server, ana), new TestTalker(server, beto)];
  reader.say('oi gente');
  talker.say('cala a boca, seu lerdo');
  await reader.send({ t: 'report', id: reader.last('msg')?.m.id, why: 'ofensa' });

  expect((await sup.call('POST /api/suporte', { act: 'reports' })).ok).toBe(false);
  await server.admin('support', 'Duda', 'invite');
  expect(await state()).toBe('invited');
  // The invitation lasts exactly 7 days, so at that moment it is already over and has to be sent
  // again.
  server.advance(7 * DAY_MS);
  expect(await state()).toBe('none');
  await server.admin('support', 'Duda', 'invite');
  expect((await letters(sup))[0]).toMatchObject({ action: 'suporte' });
  // Version 0 is not the one in force, so agreeing to it does not count. Version 1 is, and brings
  // the tag of Support.
  expect((await sup.call('POST /api/suporte', { act: 'accept', agree: true, v: 0 })).ok).toBe(false);
  expect((await sup.ok('POST /api/suporte', { act: 'accept', agree: true, v: 1 })).user?.tagsOwned).toContain('sup');

  const reports = await sup.ok('POST /api/suporte', { act: 'reports' });
  // The report carries the talk around the line, including what the other player wrote before it.
  // `who` is keyed by the name in lower case.
  expect(reports).toMatchObject({
    list: [
      {
        target: 'Ana',
        reason: 'Ofensa ou preconceito',
        chat: { where: 'chat Global', ctx: [{ n: 'Beto' }, { n: 'Ana' }] },
      },
    ],
    who: { ana: { guard: false, open: 1 } },
  });
  const report = reports.act === 'reports' ? reports.list[0].id : 0;
  expect(await sup.ok('POST /api/suporte', { act: 'repmark', id: report })).toMatchObject({ seen: { by: 'Duda' } });

  const mute = { act: 'mute', name: 'Ana', minutes: 60, reason: WHY, report } as const;
  // 5000 minutes is more than Support may give, and the refusal leaves the report open for the
  // next try.
  expect((await sup.call('POST /api/suporte', { ...mute, minutes: 5000 })).ok).toBe(false);
  await sup.ok('POST /api/suporte', mute);
  expect(talker.say('oi')).toContain('silenciado');
  // The silence named the report, and that settles it: the list is empty afterwards.
  expect(await sup.ok('POST /api/suporte', { act: 'reports' })).toMatchObject({ list: [] });
  await sup.ok('POST /api/suporte', { act: 'suggest', name: 'Ana', days: 3, reason: WHY });
  await sup.ok('POST /api/suporte', { act: 'unmute', name: 'Ana' });
  expect(await sup.ok('POST /api/suporte', { act: 'mylog' })).toMatchObject({ left: { acts: 17, mutes: 9, sugs: 4 } });

  await server.admin('support', 'terms', 'Agora com café.');
  // New terms suspend the volunteer's standing until version 2 is accepted.
  expect(await state()).toBe('reaccept');
  await sup.ok('POST /api/suporte', { act: 'accept', agree: true, v: 2 });
  const [mod] = await staffOf(server, 'mod');
  // A silence on the volunteer's voice is enough to pause them.
  await mod.ok('POST /api/equipe', { act: 'mute', name: 'Duda', kind: 'voz', dur: '1h', reason: WHY });
  expect(await state()).toBe('paused');
});

test('whoever talks or drives is silenced in mid-sentence, and suspended off the road', async () => {
  const relay = new TestRelay();
  const { server } = relay;
  const [mod] = await staffOf(server, 'mod');
  const [ana, sup] = await Promise.all(['Ana', 'Duda'].map((name) => server.signUp(name)));
  const talker = await relay.enter({ token: ana.token });
  const listener = await relay.enter({ name: 'Beto' });
  // The player has the radio open and has announced their voice before the measures fall, so both
  // must be cut while in use.
  await talker.send({ t: 'radio', a: 'on' });
  await talker.send({ t: 'rtc', to: 'all', data: { hi: true, v: 2, tx: 1, rx: 1 } });
  for (const kind of ['radio', 'voz'] as const) {
    await mod.ok('POST /api/equipe', { act: 'mute', name: 'Ana', kind, dur: '1h', reason: WHY });
  }
  await talker.send({ t: 'radio', a: 'au', d: 'VVVV' });
  // The listener hears the radio go off, and the sound sent afterwards comes back to the talker as
  // muted.
  expect([listener.last('radio')?.a, talker.last('radio')]).toEqual(['off', expect.objectContaining({ why: 'muted' })]);
  // The listener first gets the talker's own announcement with `tx` 1, then one with 0 when the
  // silence on voice begins.
  expect(listener.all('rtc').map(({ data }) => 'tx' in data && data.tx)).toEqual([1, 0]);

  await server.admin('support', 'Duda', 'invite');
  await sup.ok('POST /api/suporte', { act: 'accept', agree: true, v: 1 });
  await sup.ok('POST /api/suporte', { act: 'suggest', name: 'Ana', days: 1, reason: WHY });
  // Accepting the suggestion is what suspends the player; the volunteer only asked for it.
  await server.admin('reviews', '1', 'yes');
  relay.pass(6);
  expect([talker.isOpen, talker.last('denied')?.text]).toEqual([false, expect.stringContaining('suspensa')]);
  const again = await relay.enter({ token: ana.token });
  // Coming back with the same token is denied before any match begins.
  expect([again.last('match'), again.last('denied') !== undefined]).toEqual([undefined, true]);
});
