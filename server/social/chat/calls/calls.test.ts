/*
 * Plays calls from the chat, to a party, a queue and a convoy, through a whole relay whose clock
 * the tests move by hand. One player calls while another reads the chat, so each test checks both
 * the caller's answer and the card that the others see. The party, queue or convoy has to exist
 * before its call. What happens to it afterwards reaches the card when the chat ticks, so the
 * tests let time pass before they look at the card again.
 */
import { expect, test } from 'vitest';
import { TestMember } from '../../../testing/TestMember';
import { TestRelay } from '../../../testing/TestRelay';
import { TestTalker } from '../../../testing/TestTalker';
import { MINUTE_MS } from '../../../time/calendar';

/**
 * Players and talkers keep the order of the names, so the same index is the same person in both.
 */
async function setUp(...names: string[]) {
  const relay = new TestRelay();
  const { server } = relay;
  const players = await Promise.all(names.map((name) => server.signUp(name)));
  const talkers = players.map((player) => new TestTalker(server, player));
  /** Time for the races and queues, and then for the chat's look at them. */
  const pass = (seconds: number) => {
    relay.pass(seconds);
    server.backEnd.chat.tick();
  };
  return { relay, server, players, talkers, pass };
}

test("a party's card needs a member, leads there, and is over with the party", async () => {
  const { server, players, talkers, pass } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  const leader = new TestMember(server, players[0]).send({ t: 'create' });
  const code = leader.party?.code ?? '';
  // The code is that of a real party, but Beto is not in it, so knowing a code is not enough to
  // call.
  await beto.send({ t: 'party', code, cid: 'p1' });
  expect(beto.last('err')).toMatchObject({ cid: 'p1', error: 'Você não está mais nesse grupo.' });
  await ana.send({ t: 'party', code, mode: '', size: 4, cid: 'p2' });
  await ana.send({ t: 'party', code, mode: '', size: 4, cid: 'p3' });
  // Both answers are looked up at once: the first call went through, and its repeat at the same
  // moment was refused.
  expect([ana.last('ok')?.cid, ana.last('err')?.cid]).toEqual(['p2', 'p3']);
  const card = beto.last('msg')?.m;
  expect(card).toMatchObject({ k: 'p', p: { code, exp: server.backEnd.clock.now() + 10 * MINUTE_MS } });

  leader.send({ t: 'leave' });
  pass(1);
  // The end moves from ten minutes ahead back to the card's own time, which a second later is
  // already past.
  expect(beto.last('pc')).toMatchObject({ id: card?.id, exp: card?.at });
  // A talker who connects now gets the card from the history, so the end must be kept there and
  // not only sent to whoever was listening.
  expect(new TestTalker(server, players[1]).last('hello')?.hist).toMatchObject([{ p: { exp: card?.at } }]);
});

test("a queue's card counts along, shows the start, and goes when its caller gives up", async () => {
  const { relay, players, talkers, pass } = await setUp('Ana', 'Beto');
  const [ana, beto] = talkers;
  const call = { t: 'queue', mode: 'finish', size: 2, n: 1, cid: 'q1' } as const;
  await ana.send(call);
  expect(ana.last('err')?.error).toContain('Entre na fila');
  const searching = await relay.enter({ mode: 'finish', size: 2, token: players[0].token });
  await ana.send(call);
  expect(beto.last('msg')?.m.fq).toMatchObject({ mode: 'finish', size: 2, n: 1 });
  await searching.send({ t: 'cancel' });
  // Leaving the queue comes first, then the caller's own frame takes the card away for everybody.
  await ana.send({ t: 'qdone', id: ana.last('ok')?.id ?? '' });
  expect(beto.last('del')?.id).toBe(ana.last('ok')?.id);

  await relay.enter({ mode: 'finish', size: 2, token: players[0].token });
  await ana.send(call);
  // The second player fills the race of two, so the card reports its start instead of being
  // deleted.
  await relay.enter({ mode: 'finish', size: 2, token: players[1].token });
  pass(1);
  expect(beto.last('fq')).toMatchObject({ id: ana.last('ok')?.id, done: true });
});

test('a convoy can be joined from its card without a code, until it leaves, and called every three minutes', async () => {
  const { server, players, talkers, pass } = await setUp('Ana', 'Beto', 'Caio');
  const [ana, beto] = talkers;
  const leader = new TestMember(server, players[0]).send({ t: 'create' });
  const code = leader.party?.code ?? '';
  pass(1);
  await ana.send({ t: 'comboio', code, mode: 'free', cid: 'c1' });
  const card = beto.last('msg')?.m;
  expect(card?.cb).toMatchObject({ mode: 'free', n: 1, max: 4, st: 'open' });
  // All that Beto received is searched, since the code in any frame would let him in without the
  // card.
  expect(JSON.stringify(beto.frames)).not.toContain(code);
  await ana.send({ t: 'comboio', code, mode: 'free', cid: 'c2' });
  // No time has passed since the first call, so the whole three minutes are left.
  expect(ana.last('err')).toMatchObject({ cid: 'c2', wait: 3 * MINUTE_MS });

  const friend = new TestMember(server, players[1]).send({ t: 'join', cb: card?.id });
  expect(leader.shown).toBe('Ana*, Beto');
  pass(1);
  expect(ana.last('cb')).toMatchObject({ id: card?.id, n: 2, st: 'open' });
  leader.send({ t: 'kick', id: friend.party?.me ?? 0 });
  expect(friend.last('kicked')).toMatchObject({ by: 'Ana' });
  // The card is still open to others, but whoever was kicked is turned away as if it were gone;
  // five minutes later the same card lets him in again.
  expect(friend.send({ t: 'join', cb: card?.id }).last('perr')).toMatchObject({ gone: true });
  pass(5 * 60);
  friend.send({ t: 'join', cb: card?.id });
  expect(leader.shown).toBe('Ana*, Beto');
  friend.send({ t: 'leave' });

  leader.send({ t: 'start', mode: 'free' });
  pass(1);
  expect(ana.last('cb')).toMatchObject({ st: 'go' });
  // Caio was never kicked, so here it is the start that closes the card.
  expect(new TestMember(server, players[2]).send({ t: 'join', cb: card?.id }).last('perr')).toMatchObject({
    gone: true,
  });
});
