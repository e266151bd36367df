import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { STAND_IN_PUSH } from '@/account/push/pushTopics';
import { updateAccount } from '../../account/accounts';
import { readOutbox } from '../../standIns/outbox';
import { TestMember } from '../../testing/TestMember';
import { TestServer } from '../../testing/TestServer';
import { TestTalker } from '../../testing/TestTalker';
import { drive } from '../../testing/testRuns';
import { DAY_MS, MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { makeFriends } from '../friends/friendships';
import { conversationOf } from './channels';

async function setUp<Names extends string[]>(...names: Names) {
  const server = new TestServer();
  const players = await Promise.all(names.map((name) => server.signUp(name)));
  return { server, players, talkers: players.map((player) => new TestTalker(server, player)) };
}

test('a line reaches everybody, with its answer and mentions, and what breaks a rule gets its refusal', async () => {
  const { server, talkers } = await setUp('Ana', 'Beto', 'Caio Lima');
  const [ana, beto, caio] = talkers;
  expect(ana.say('Bora correr, @Caio Lima?', { mn: ['Caio Lima', 'Beto'] })).toBeUndefined();
  const first = beto.last('msg')?.m;
  expect(first).toMatchObject({ n: 'Ana', x: 'Bora correr, @Caio Lima?', mn: [{ n: 'Caio Lima' }] });
  expect([beto, caio].map((talker) => talker.last('mention')?.from)).toEqual([undefined, 'Ana']);
  expect(beto.say('<b>bora</b>', { replyTo: first?.id })).toBeUndefined();
  expect(ana.last('msg')?.m).toMatchObject({ x: '<b>bora</b>', q: { id: first?.id, n: 'Ana' } });

  expect(ana.say('mais uma')).toContain('3 segundos');
  server.advance(3 * SECOND_MS);
  for (const [line, refusal] of [
    ['x'.repeat(141), '140'],
    ['  ', '140'],
    ['Bora correr, @Caio Lima?', 'já mandou'],
    ['me liga 11 98765-4321', 'Sem contato'],
    ['me segue @ninguem_aqui', 'Sem contato'],
    ['@todos corram', 'Sem contato'],
  ]) {
    expect(ana.say(line), line).toContain(refusal);
  }
  expect(ana.say('Oi @beto')).toBeUndefined();
  expect(caio.heard).toHaveLength(3);
});

test('whoever keeps trying has to be quiet, and whoever has not accepted the terms is asked to', async () => {
  const { server, players, talkers } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  for (let count = 0; count < 9; count++) ana.say('zap 11 98765-4321');
  expect(ana.say('oi')).toContain('3 minutos');
  expect(ana.last('mute')?.until).toBe(server.backEnd.clock.now() + 3 * MINUTE_MS);
  server.advance(3 * MINUTE_MS);
  expect(ana.say('oi')).toBeUndefined();

  updateAccount(server.backEnd, players[1].id, { terms: '2020-01' });
  beto.say('oi');
  expect(beto.last('err')).toMatchObject({ terms: 1 });
});

test('when everybody writes at once, each has to wait longer, until the channel is calm', async () => {
  const { server, talkers } = await setUp(
    ...Array.from({ length: 20 }, (_, at) => `Dupla${String.fromCharCode(65 + at)}`),
  );
  const [first] = talkers;
  for (let round = 0; round < 3; round++) {
    for (const [index, talker] of talkers.entries()) talker.say(`linha ${round} de ${index}`);
    server.advance(3 * SECOND_MS);
  }
  server.backEnd.chat.tick();
  expect([first.last('slow')?.ms, first.say('mais uma')]).toEqual([10_000, expect.stringContaining('10 segundos')]);
  server.advance(MINUTE_MS);
  server.backEnd.chat.tick();
  expect([first.last('slow')?.ms, first.say('mais uma')]).toEqual([3000, undefined]);
});

test('fresh accounts of one address do not own the chat, and honest newcomers behind it are heard', async () => {
  const server = new TestServer({ env: { STAND_INS: '' } });
  const join = async (name: string) => {
    const player = await server.signUp(name);
    return { player, talker: new TestTalker(server, player) };
  };
  const madeUp = await Promise.all(Array.from({ length: 30 }, (_, at) => join(`Robo ${at}`)));
  const { talker: reader } = await join('Leitora');
  const flood = (text: string) => madeUp.filter(({ talker }) => talker.say(text) === undefined).length;
  expect(flood('compre ja')).toBe(20);
  server.advance(30 * SECOND_MS);
  // Some have spoken lately, and leave half of the room to the others.
  for (const { talker } of madeUp.slice(0, 15)) talker.say('de novo');
  expect(reader.heard).toHaveLength(30);
  expect(reader.say('oi, cheguei pela live')).toBeUndefined();
  expect(flood('mais uma')).toBe(9);

  const [{ player, talker }] = madeUp;
  expect(talker.say('e agora')).toContain('corra 10 km');
  await player.ok('POST /api/progress/run', await drive(server, player, 10_000));
  expect(talker.say('e agora')).toBeUndefined();
});

test('a block works both ways and at once, also in the history and in a conversation', async () => {
  const { server, players, talkers } = await setUp('Ana', 'Beto', 'Caio');
  const [ana, beto, caio] = talkers;
  const [anaPlayer, betoPlayer] = players;
  makeFriends(server.backEnd, anaPlayer.id, betoPlayer.id);
  const channel = conversationOf(anaPlayer.id, betoPlayer.id);
  const [anaAlone, betoAlone] = [anaPlayer, betoPlayer].map((player) => new TestTalker(server, player, channel));
  expect(anaAlone.say('segredo')).toBeUndefined();
  expect(betoAlone.heard).toEqual(['Ana: segredo']);
  expect(await betoPlayer.ok('GET /api/dm')).toMatchObject({
    list: [{ name: 'Ana', ch: channel, u: 1, x: 'segredo' }],
  });
  expect(await betoPlayer.ok('POST /api/dm', { act: 'seen', name: 'Ana' })).toMatchObject({ unread: 0 });
  const code = new TestMember(server, anaPlayer).send({ t: 'create' }).party?.code ?? '';
  await anaAlone.send({ t: 'party', code, cid: 'p1' });
  expect((await betoPlayer.ok('GET /api/dm')).list).toMatchObject([{ u: 1, x: 'Convite de grupo' }]);

  const { chat } = await betoPlayer.ok('POST /api/chat', { act: 'block', name: 'Ana' });
  expect(chat.blocks).toEqual(['Ana']);
  expect([anaAlone, betoAlone].map((talker) => [talker.isOpen, talker.last('denied') !== undefined])).toEqual([
    [false, true],
    [false, true],
  ]);
  server.advance(3 * SECOND_MS);
  ana.say('oi gente');
  beto.say('oi todo mundo');
  expect([ana.heard, beto.heard, caio.heard.length]).toEqual([['Ana: oi gente'], ['Beto: oi todo mundo'], 2]);
  expect(new TestTalker(server, anaPlayer).last('hello')?.hist.map(({ n }) => n)).toEqual(['Ana']);
  expect((await anaPlayer.ok('GET /api/dm')).list).toEqual([]);
});

test("nobody reads a conversation or a clan's channel by guessing its name", async () => {
  const { server, players } = await setUp('Ana', 'Beto', 'Caio');
  const [ana, beto, caio] = players;
  makeFriends(server.backEnd, ana.id, beto.id);
  const channel = conversationOf(ana.id, beto.id);
  new TestTalker(server, ana, channel).say('segredo');
  const names = [channel, `dm-${beto.id}-${ana.id}`, `dm-${ana.id}-${caio.id}`, 'clan-1', 'dm-', '', 'x'.repeat(5000)];
  for (const name of names) {
    const snoop = new TestTalker(server, caio, name);
    await snoop.send({ t: 'say', text: 'oi', cid: '1' });
    expect([snoop.isOpen, [...new Set(snoop.frames.map(({ t }) => t))]], name.slice(0, 20)).toEqual([
      false,
      ['denied'],
    ]);
  }
  // A line's id opens nothing from another channel.
  const [line] = new TestTalker(server, beto, channel).last('hello')?.hist ?? [];
  const spy = new TestTalker(server, caio);
  await spy.send({ t: 'report', id: line.id, why: 'outro' });
  await spy.send({ t: 'tr', id: line.id, to: 'en' });
  spy.say('oi', { replyTo: line.id });
  expect(spy.last('reported')?.ok).toBe(false);
  expect(JSON.stringify(spy.frames)).not.toContain('segredo');

  const reader = new TestTalker(server, beto, channel);
  await ana.ok('POST /api/friends', { act: 'remove', name: 'Beto' });
  expect(reader.isOpen).toBe(false);
});

test('an account reads a channel on as many sockets as it may have devices, and the oldest makes room', async () => {
  const { server, players, talkers } = await setUp('Ana', 'Beto');
  const more = Array.from({ length: 10 }, () => new TestTalker(server, players[0]));
  expect([talkers[0].isOpen, ...more.map(({ isOpen }) => isOpen)]).toEqual([false, ...more.map(() => true)]);
  talkers[1].say('oi');
  expect([talkers[0].heard, more[0].heard]).toEqual([[], ['Beto: oi']]);
});

test('only the heads of the staff call everybody and send pictures, which are known by their bytes', async () => {
  const { server, players, talkers } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  const picture = createCanvas(40, 20).toBuffer('image/jpeg').toString('base64');
  expect(ana.say('', { img: picture })).toContain('equipe');
  updateAccount(server.backEnd, players[0].id, { role: 'ceo' });
  expect(ana.say('', { img: Buffer.from('<svg onload=alert(1)>').toString('base64') })).toContain('lida');
  expect(ana.say('Manutenção às 20 h, @todos', { img: picture })).toBeUndefined();
  const m = beto.last('msg')?.m;
  expect(m).toMatchObject({ bc: 'all', r: 'ceo', im: { w: 40, h: 20, mime: 'image/jpeg' } });
  expect(beto.last('mention')).toMatchObject({ from: 'Ana', bc: 'all' });
  await beto.send({ t: 'img', id: m?.id ?? '' });
  server.backEnd.chat.tick();
  expect(beto.last('img')).toEqual({ t: 'img', id: m?.id, data: picture });
  expect(await players[1].ok('GET /api/mentions')).toMatchObject({ all: { id: m?.id, from: 'Ana' } });

  updateAccount(server.backEnd, players[0].id, { role: null });
  server.advance(3 * SECOND_MS);
  expect(ana.say('oi', { img: picture })).toContain('equipe');
});

test('who was away is told by a notice without the words, and finds the mention later', async () => {
  const { server, players, talkers } = await setUp('Ana');
  const beto = await server.signUp('Beto');
  const sub = { endpoint: `${STAND_IN_PUSH.origin}/beto`, keys: { p256dh: 'x'.repeat(87), auth: 'x'.repeat(22) } };
  await beto.ok('POST /api/push/sub', { sub });
  makeFriends(server.backEnd, players[0].id, beto.id);
  server.advance(10 * MINUTE_MS);
  talkers[0].say('cadê você @Beto', { mn: ['Beto'] });
  new TestTalker(server, players[0], conversationOf(players[0].id, beto.id)).say('palavra secreta');
  server.advance(3 * SECOND_MS);
  new TestTalker(server, players[0], conversationOf(players[0].id, beto.id)).say('palavra secreta');
  const notices = readOutbox(server.backEnd).filter(({ subject }) => subject.startsWith('Ana'));
  expect(notices.map(({ subject }) => subject).sort()).toEqual(['Ana mandou uma mensagem', 'Ana mencionou você']);
  expect(JSON.stringify(notices)).not.toMatch(/cadê|secreta/);
  expect((await beto.ok('GET /api/dm')).mn).toBe(1);
  await beto.ok('POST /api/mentions', { act: 'seen' });
  expect((await beto.ok('GET /api/mentions')).list).toMatchObject([{ from: 'Ana', ch: 'global', seen: true }]);
});

test('a report takes the talk around the line along', async () => {
  const { server, talkers } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  for (const line of ['oi', 'seu chato', 'tchau']) {
    ana.say(line);
    server.advance(3 * SECOND_MS);
  }
  await beto.send({ t: 'report', id: beto.all('msg')[1].m.id, why: 'ofensa' });
  expect(beto.last('reported')).toMatchObject({ ok: true });
  const report = server.backEnd.store.get<{ line: string; talk: unknown }>`SELECT line, talk FROM player_reports`;
  expect(report).toEqual({ line: 'seu chato', talk: ['oi', 'seu chato', 'tchau'].map((x) => ({ n: 'Ana', x })) });
});

test('lines end after a week, beyond the latest 200, and with their account', async () => {
  const { server, players, talkers } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  const history = () => new TestTalker(server, players[1]).last('hello')?.hist.map(({ x }) => x) ?? [];
  for (let count = 0; count < 205; count++) {
    expect(ana.say(`volta ${count}`)).toBeUndefined();
    server.advance(10 * SECOND_MS);
  }
  expect([history().length, history().at(-1)]).toEqual([60, 'volta 204']);
  expect(server.backEnd.store.count`SELECT COUNT(*) FROM chat_messages`).toBe(200);
  const { export: copy } = await players[0].ok('POST /api/account/export', { password: 'senha-de-teste' });
  expect(copy.tables.chat_messages).toHaveLength(200);
  await players[0].ok('POST /api/account/delete', { confirm: 'Ana' });
  expect([beto.last('purge')?.n, history()]).toEqual(['Ana', []]);
  beto.say('oi');
  server.advance(7 * DAY_MS);
  expect(history()).toEqual([]);
});

test('when the chat has been silent for a week, what a friend then writes is new', async () => {
  const { server, players } = await setUp('Ana', 'Beto');
  const [ana, beto] = players;
  makeFriends(server.backEnd, ana.id, beto.id);
  const talker = new TestTalker(server, ana, conversationOf(ana.id, beto.id));
  talker.say('bora correr?');
  await beto.ok('POST /api/dm', { act: 'seen', name: 'Ana' });
  server.advance(8 * DAY_MS);
  await beto.ok('GET /api/dm');
  talker.say('voltei!');
  expect((await beto.ok('GET /api/dm')).list).toMatchObject([{ u: 1, x: 'voltei!' }]);
});

test('the translator answers only as a stand-in', async () => {
  for (const [STAND_INS, answer] of [
    ['1', { x: '[en] oi' }],
    ['', { why: 'off' }],
  ] as const) {
    const server = new TestServer({ env: { STAND_INS } });
    const ana = new TestTalker(server, await server.signUp('Ana'));
    ana.say('oi');
    await ana.send({ t: 'tr', id: ana.last('msg')?.m.id ?? '', to: 'en' });
    expect(ana.last('tr')).toMatchObject(answer);
  }
});

test('hostile frames change nothing, and the others talk on', async () => {
  const { server, talkers } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  const honest = { t: 'say', text: 'oi', cid: '1' };
  const hostile: Record<string, unknown>[] = [
    { ...honest, text: { toString: 'x' } },
    { ...honest, cid: 'x'.repeat(1000) },
    { ...honest, mn: Array(1000).fill('Beto') },
    { ...honest, lg: '"><script>' },
    { ...honest, text: 'x'.repeat(9000) },
    { t: 'party', code: "' OR 1=1", cid: '1' },
    { t: 'comboio', code: 'ABCDEF', mode: '<img src=x>', cid: '1' },
    { t: 'qdone', id: '__proto__' },
    { t: 'img', id: '../../etc/passwd' },
    { t: 'msg', m: { n: 'Beto', x: 'oi' } },
    { t: '__proto__' },
  ];
  for (const frame of hostile.slice(0, 4))
    expect(await ana.send(frame), JSON.stringify(frame).slice(0, 80)).toBe(false);
  for (const frame of hostile.slice(5)) await ana.send(frame);
  // What a frame does not name, such as another author, is dropped.
  await ana.send({ ...honest, n: 'Beto', r: 'ceo', k: 'd', bc: 'all', approved: true });
  expect(beto.all('msg').map(({ m }) => [m.n, m.r, m.k, m.bc])).toEqual([['Ana', undefined, 't', undefined]]);
  await ana.send(hostile[4]);
  expect([ana.isOpen, beto.say('tudo bem?')]).toEqual([false, undefined]);
  expect(server.backEnd.store.count`SELECT COUNT(*) FROM chat_messages`).toBe(2);
});

test("a clan's channel is its members' alone, and ends at once for whoever is removed", async () => {
  const { server, players } = await setUp('Ana', 'Beto', 'Caio');
  const [ana, beto] = players;
  server.give('Ana', { gold: 5000 });
  const look = { desc: 'Só noturnas.', color: 'violet', icon: 'bolt', join: 'open' } as const;
  await ana.ok('POST /api/clan', { act: 'create', name: 'Curva Fechada', tag: 'CRV', ...look });
  const id = (await ana.ok('GET /api/chat')).chat.clan?.id ?? 0;
  await beto.ok('POST /api/clan', { act: 'join', id });
  const [leader, member] = [ana, beto].map((player) => new TestTalker(server, player, `clan-${id}`));
  expect(leader.say('Treino às 21 h, @Beto @Caio', { mn: ['Beto', 'Caio'] })).toBeUndefined();
  expect(member.last('msg')?.m).toMatchObject({ n: 'Ana', cl: { t: 'CRV', c: 'violet' }, mn: [{ n: 'Beto' }] });
  expect((await players[2].ok('GET /api/mentions')).list).toEqual([]);

  await ana.ok('POST /api/clan', { act: 'kick', name: 'Beto' });
  expect([member.isOpen, new TestTalker(server, beto, `clan-${id}`).last('hello')]).toEqual([false, undefined]);
  expect((await beto.ok('GET /api/mentions')).list).toEqual([]);
});
