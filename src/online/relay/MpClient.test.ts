// The client against a relay that the test speaks for, so that it can say what the real one never would.
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { randPick } from '@/base/maths';
import { perfLogSwitch } from '@/base/perfLog';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { guest, scripted } from '../../../tests/support/standIns/relayLink';
import { CROWDED_CODE } from '../roomRules';
import {
  fantasmaFinish,
  inviteTicket,
  requestInvite,
  requestRoom,
  sendPf,
  sendSay,
  sendSig,
  sendYield,
} from './clientMessages';
import { tryAtOnce } from './link/connection';
import { watchLink } from './link/linkWatch';
import { netStats, resetNetStats } from './link/netStats';
import { cancel, createRace, leave, leaveRoom, queue, tellWho } from './requests';
import { receive } from './serverMessages';
import { watch } from './spectators';
import { sendBot, sendState, sendStateNow, setLights } from './stateStream';

const DROPPED = ['onError', 'A conexão com o servidor caiu.'];
const DOWN = ['onError', 'Servidor do multiplayer fora do ar. Tente de novo em instantes.'];
const GAVE_UP = 'Não deu para voltar ao servidor.';
/**
 * What the client sends to give back a seat that it does not want.
 */
const LEFT = { t: 'done', d: 0, time: 0, reason: 'left' };
const FREE = { t: 'match', id: 1, mode: 'free', room: 7, seed: 42, bm: 3, players: [{ id: 1 }, { id: 2 }] };
const RACE = { ...FREE, mode: 'finish', room: undefined };
const LOBBY = { t: 'proom', room: 9, mode: 'racha', players: [] };
/**
 * More decimals than the client sends: d goes out as 10.13 and x as -1.
 */
const CAR = { d: 10.126, x: -1.004, v: 30, b: false, st: 'run' } as const;

// Waits and timeouts of the client pass only when a test moves the clock, so a minute of retries
// costs no real time.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a lost socket', () => {
  // The last column is all that the game may hear. Only a place with a room number to return to
  // gets onDrop, which leaves the way open for a rejoin. The others end with an error, and after a
  // refusal the close adds nothing.
  it.each([
    ['a search', undefined, [DROPPED]],
    ['a race', RACE, [DROPPED]],
    ['free roam without a room number', { ...FREE, room: 0 }, [DROPPED]],
    ['free roam', FREE, [['onDrop']]],
    ['a private lobby', LOBBY, [['onDrop']]],
    ['a search that was refused', { t: 'full' }, []],
  ])('in %s', (_, answer, expected) => {
    const { told, relay, pass, enter } = scripted();
    enter(answer);
    relay.close();
    pass();
    expect(told).toEqual(expected);
  });

  // An opening that takes 20 seconds counts as none. The full minute shows that the late socket
  // neither revives the search nor brings a second message.
  it.each([{ isUp: false }, { delayMs: 20_000 }])('that never opened says that the relay is down: %j', (fault) => {
    const { mp, told, relay, pass } = scripted();
    Object.assign(relay, fault);
    queue(mp, guest('Ana'), { mode: 'finish', size: 2 });
    pass(60_000);
    expect([told, mp.searching]).toEqual([[DOWN], false]);
  });

  it('that the relay has no room for says so', () => {
    const { mp, told, relay, pass } = scripted();
    queue(mp, guest('Ana'), { mode: 'finish', size: 2 });
    pass();
    relay.close(CROWDED_CODE);
    pass();
    expect(told).toEqual([['onError', expect.stringContaining('gente demais')]]);
  });

  it.each([
    [FREE, 'onRejoinFail'],
    [LOBBY, 'onRoomLost'],
  ])('is tried again for a minute, ever more slowly', (place, ending) => {
    const { mp, told, attempts, relay, pass, enter } = scripted();
    enter(place);
    relay.isUp = false;
    relay.close();
    pass(120_000);
    // Each attempt but the first is paired with the one before it: after slice(1), the index
    // points at the predecessor in the whole list.
    const waits = attempts.slice(1).map(({ at }, before) => (at - attempts[before].at) / 1000);
    // The waits may stray by up to 30 percent, so the one of 8 seconds may last from 5.6 to 10.4.
    for (const [index, wanted] of [1, 2, 4, 8, 16].entries())
      expect(Math.abs(waits[index] / wanted - 1)).toBeLessThan(0.3);
    // The first five waits add up to about 31 seconds, so the rest of the minute has room for only
    // a few more.
    expect(waits.length).toBeLessThan(8);
    // Two minutes have passed, so the ending is certain to have come. However many attempts
    // failed, the drop is told once.
    expect([told, mp.inMatch, mp.reconnecting]).toEqual([[['onDrop'], [ending, GAVE_UP]], false, false]);
  });

  it('rejoins the private room that was created, and takes only a refusal for an answer', () => {
    const { mp, told, sent, attempts, relay, pass, say } = scripted();
    mp.clockNow = () => 12.345;
    queue(mp, guest('Ana'), { mode: 'free', size: 8, priv: { act: 'create', pw: 'abcd' } });
    pass();
    say({ ...FREE, priv: { name: 'Nossa' } });
    say({ t: 'xinv', room: 7, k: 'ABC123' });
    relay.close();
    // The first retry comes after about a second; 1300 ms covers the longest that the 30 percent
    // allow.
    pass(1300);
    expect(attempts[1].url).toMatch(/\?m=free&s=8&r=7$/);
    // The rejoin is no copy of the first request: create has become join with the same password,
    // the name comes from the match and the ticket from xinv. The clock of 12.345 is rounded to
    // 12.35.
    expect(sent.at(-1)).toMatchObject({
      room: 7,
      re: { seed: 42, clock: 12.35, bm: 3 },
      priv: { act: 'join', pw: 'abcd', name: 'Nossa' },
      xt: 'ABC123',
    });

    // With retry set, these answers are not final: the client stays in its rejoin and makes a
    // third attempt after the next close. The privErr without it, further down, ends the rejoin
    // with its own text.
    for (const t of ['full', 'notice', 'privErr']) say({ t, retry: true });
    relay.close();
    pass(8000);
    expect(attempts).toHaveLength(3);
    say({ t: 'privErr', text: 'Senha errada.' });
    // Skips the one thing told before the drop. The second close brings no second onDrop.
    expect(told.slice(1)).toEqual([['onDrop'], ['onRejoinFail', 'Senha errada.']]);
  });

  it.each([
    [FREE, leave],
    [LOBBY, leaveRoom],
    [LOBBY, cancel],
  ])('is not tried again once the player has left', (place, quit) => {
    // The player quits between the drop and the first retry, so the attempt that is already due
    // has to be called off.
    const { mp, attempts, relay, pass, enter } = scripted();
    enter(place);
    relay.close();
    pass();
    quit(mp);
    pass(60_000);
    expect(attempts).toHaveLength(1);
  });

  it('may have swallowed what the relay must know, which is said again until it has been answered', () => {
    const { mp, sent, relay, pass, say, enter } = scripted();
    enter(FREE);
    // Cuts the line, lets the rejoin succeed and returns what is sent after that. The list is
    // emptied before the match is confirmed, so the rejoin request itself does not count.
    const cut = () => {
      relay.close();
      pass(1300);
      sent.length = 0;
      say(FREE);
      return sent;
    };
    fantasmaFinish(mp, 'win', 3000, 40);
    expect(cut()).toEqual([expect.objectContaining({ a: 'finish', result: 'win' })]);
    // Another fm frame does not settle the matter; only the result stops the finish from being
    // sent again.
    say({ t: 'fm', a: 'ghost' });
    expect(cut()).toHaveLength(1);
    say({ t: 'fm', a: 'result', result: 'win' });
    expect(cut()).toEqual([]);
  });

  it('is noticed when the relay gives no answer for 45 seconds, and is tried again as soon as there is a network', () => {
    vi.stubGlobal('document', { hidden: false });
    onTestFinished(() => void vi.unstubAllGlobals());
    const { mp, told, attempts, relay, pass, say, enter } = scripted();
    enter(FREE);
    const wait = (seconds: number) => {
      // The watch has no timer of its own here: it is called every 100 ms while the clock moves.
      for (let ms = 0; ms < seconds * 1000; ms += 100) {
        watchLink(mp);
        pass(100);
      }
    };
    // The pong starts the count afresh: 88 seconds pass without a drop, as neither stretch reaches
    // 45. The two seconds that follow bring the second stretch to 46.
    wait(44);
    say({ t: 'pong' });
    wait(44);
    expect(told).toEqual([]);
    relay.isUp = false;
    wait(2);
    expect(told).toEqual([['onDrop']]);
    // By now the waits have grown to about 16 seconds, so the attempt counted below comes from
    // tryAtOnce and not from the next retry falling due.
    pass(20_000);
    relay.isUp = true;
    const tries = attempts.length;
    tryAtOnce(mp);
    pass();
    expect(attempts).toHaveLength(tries + 1);
  });

  it('is final after a denial', () => {
    const { mp, told, attempts, pass, say, enter } = scripted();
    enter(FREE);
    say({ t: 'denied', dup: 1 });
    pass(60_000);
    expect([told, mp.dupKicked, attempts.length]).toEqual([[['onError', 'Sem acesso ao online agora.']], true, 1]);
  });
});

describe('requests', () => {
  it('reuse a socket on the same route, unless they want room drivers, and say the platform first', () => {
    const { mp, told, sent, attempts, pass } = scripted();
    // Said before there is a socket, it is kept and goes out first on each one that opens.
    sendPf(mp, 'c');
    for (const mode of ['finish', 'finish', 'free', 'free'] as const) {
      queue(mp, guest('Ana'), { mode, size: 8, xt: 'ABCDEF' });
      pass();
    }
    // Four requests make three sockets: the second finish shares the first, while each free one
    // opens its own, even on an equal address.
    expect(attempts.map(({ url }) => new URL(url).search)).toEqual([
      '?m=finish&s=8',
      '?m=free&s=8&b=3',
      '?m=free&s=8&b=3',
    ]);
    expect(sent.map(({ t }) => t).join()).toBe('pf,queue,queue,pf,queue,pf,queue');
    // Replacing a socket is not told as a drop, and a ticket without a room to use it for is left
    // out.
    expect([told, sent[1].xt]).toEqual([[], undefined]);
  });

  it('tell once who waits now, and a rejoin knows it', () => {
    const { mp, sent, pass, say, enter } = scripted();
    enter();
    const bia = { ...guest('Bia'), token: 'b' };
    // Ana is already the one who waits, so nothing is sent for her, and the repeated Bia goes out
    // once. Caio comes after the match has begun and changes neither the relay's record nor
    // lastQueue.
    for (const entrant of [guest('Ana'), bia, bia]) tellWho(mp, entrant);
    pass();
    say(RACE);
    tellWho(mp, guest('Caio'));
    expect(sent).toEqual([{ t: 'who', ...bia, look: expect.anything() }]);
    expect(mp.lastQueue).toMatchObject({ name: 'Bia', token: 'b', mode: 'finish', size: 2 });
  });

  it('that were cancelled give back the seat that still comes', () => {
    const { mp, told, sent, say, enter } = scripted();
    enter();
    cancel(mp);
    // These answers crossed with the cancel. The game hears of neither, but each seat has to be
    // given back in its own way, or the relay would go on counting the player in.
    say(RACE);
    say(LOBBY);
    expect([told, sent]).toEqual([[], [{ t: 'cancel' }, LEFT, { t: 'proom', act: 'leave' }]]);
  });

  it('for a private room take no public one, and wait nine seconds for a lobby', () => {
    const { mp, told, sent, pass, say } = scripted();
    createRace(mp, guest('Ana'), 'racha', { pw: 'abcd' });
    pass();
    // A public match in answer to a private request is left at once, and the player is told that
    // private rooms did not work.
    say(FREE);
    expect(sent.at(-1)).toEqual(LEFT);
    createRace(mp, guest('Ana'), 'racha', { pw: 'abcd' });
    // One millisecond short of the nine seconds, the only message is still that of the first
    // request.
    pass(8999);
    expect(told).toEqual([['onPrivErr', expect.stringContaining('Salas privadas'), '', false]]);
    pass();
    expect(told[1]).toEqual(['onPrivErr', expect.stringContaining('Corrida privada'), '', false]);
  });
});

describe('in a match', () => {
  it('only there does the client talk of it', () => {
    const { mp, sent, pass, say, enter } = scripted();
    takeLaunchSwitches({ enfeites: true });
    // Tries every kind of talk and empties the list of sent frames, so that each call shows only
    // its own round. requestRoom sends nothing in any round, for none of them has a lobby.
    const talk = () => {
      sendSay(mp, { q: 1 });
      sendSig(mp, { k: 'haz', on: 1 });
      sendYield(mp, 5, -1, 2);
      requestInvite(mp);
      requestRoom(mp);
      sendBot(mp, 3, 0.01, CAR);
      pass();
      return sent.splice(0).map(({ t }) => t);
    };
    enter();
    expect(talk()).toEqual([]);
    say(FREE);
    expect(talk()).toEqual(['say', 'sig', 'yield', 'xinv', 'botState']);
    // Only the first ticket is taken: the second is for another room, the third is not in
    // capitals. Once it is held, requestInvite has nothing left to ask.
    for (const [room, k] of [
      [7, 'ABC123'],
      [8, 'OTHER1'],
      [7, 'abc123'],
    ])
      say({ t: 'xinv', room, k });
    expect([inviteTicket(mp), talk()]).toEqual(['ABC123', ['say', 'sig', 'yield']]);
  });

  it('a state waits for its turn, unless the lights changed or the run has ended', () => {
    const { mp, sent, pass, enter } = scripted();
    enter(RACE);
    sendState(mp, 0.01, CAR);
    sendState(mp, 0.01, CAR);
    setLights(mp, true, 2);
    sendState(mp, 0.01, CAR);
    sendStateNow(mp, { ...CAR, st: 'crash', w: 21 });
    pass();
    const state = { t: 'state', ...CAR, d: 10.13, x: -1, f: true, hc: 2 };
    // Four states make three frames. The second is held back, the third goes out because the
    // lights differ from those last sent, and the crash does not wait.
    expect(sent).toEqual([{ ...state, f: false, hc: 0 }, state, { ...state, st: 'crash', w: 21 }]);
  });

  it('the watched car is reported at most every 400 ms, and the count of watchers when it changes', () => {
    const { mp, told, sent, pass, say, enter } = scripted();
    enter(RACE);
    // At 0 ms car 2 is reported; 3 and 4 come too early, at 150 and 300. At 450 the player's own
    // id 1 goes out as 0, and its repetition sends nothing.
    for (const id of [2, 3, 4, 1, 1]) {
      watch(mp, id);
      pass(150);
    }
    // 500 is cut to 99, so the 99 that follows is no change. Leaving sets the count back to 0.
    for (const n of [500, 99]) say({ t: 'sp', n });
    leave(mp);
    expect([sent.map(({ id }) => id), told]).toEqual([
      [2, 0],
      [
        ['onSpec', 99],
        ['onSpec', 0],
      ],
    ]);
  });

  it('a stall shows in the figures as a gap and a burst', () => {
    const { mp, pass, enter } = scripted();
    enter(RACE);
    perfLogSwitch.on = true;
    // The switch is shared by the whole module, so it is turned off again even if the test fails.
    onTestFinished(() => void Object.assign(perfLogSwitch, { on: false }));
    resetNetStats(mp);
    // Five frames have four gaps between them: 40, 500, 0 and 0. The 460 before the first is not
    // counted, and the two zeros are the bursts.
    for (const gap of [460, 40, 500, 0, 0]) {
      pass(gap);
      receive(mp, JSON.stringify({ t: 'state', id: 2, ...CAR }));
    }
    expect(netStats(mp)).toMatchObject({ gapMs: { max: 500, over250: 1, n: 4 }, bursts: 2, inByType: { state: 5 } });
  });
});

describe('junk', () => {
  // Some of these are valid JSON with a trap: names that every object inherits must not pass for
  // message types, and 1e999 is parsed as Infinity, which is still of type number.
  it.each([
    '',
    '{',
    'null',
    '[]',
    '{"t":"constructor"}',
    '{"t":"__proto__"}',
    '{"t":"match"}',
    '{"t":"join","player":1}',
    '{"t":"state","id":2,"d":1e999,"x":0,"v":0}',
    '{"t":"state","id":2,"d":1,"x":"0","v":0}',
    '{"t":"proom","room":1.5,"players":[]}',
  ])('tells the game nothing: %s', (text) => {
    const { mp, told, enter } = scripted();
    enter(RACE);
    receive(mp, text);
    expect(told).toEqual([]);
  });

  it('never throws, and hands on no number that is not finite', () => {
    const types =
      'pong queue match proom privErr denied full notice restart pf state join leave bot sig yield say sp standings cmk xinv rk vai tn tv qn gs fm';
    const fields =
      'id d x v k c s a n at on text room seed players player list bots priv prace fx look clan tags owned name mn';
    // An object whose toString is 1 throws when it is turned into text. HUGE stands in for 1e999,
    // since JSON.stringify would write Infinity as null.
    const leaves: unknown[] = [null, true, 7, -1, 'HUGE', 'msg', '', { toString: 1 }, { t: 'AB', c: { toString: 1 } }];
    const record = (depth: number): object =>
      Object.fromEntries(
        fields
          .split(' ')
          .map((field) => [field, depth > 0 && Math.random() < 0.3 ? nested(depth - 1) : randPick(leaves)]),
      );
    const nested = (depth: number): object => (Math.random() < 0.5 ? record(depth) : [record(depth), null]);
    const { mp, told, enter } = scripted();
    enter();
    const hears = (t: string, frame: object, searching: boolean): void => {
      // A match is only taken while searching, so the flag is raised first to put the client into
      // one. Then it is set as the round wants it, to try the frame both ways.
      mp.searching = true;
      receive(mp, JSON.stringify(FREE));
      mp.searching = searching;
      // The type and the mode come last, so that no random field can replace them.
      receive(mp, JSON.stringify({ ...frame, t, mode: 'free' }).replaceAll('"HUGE"', '1e999'));
      // The replacer sees each number before it becomes null, at any depth. Emptying the list lets
      // each frame answer for itself.
      JSON.stringify(told.splice(0), (_, value) => {
        if (typeof value === 'number' && !Number.isFinite(value)) throw new Error(`${value} got through`);
        return value;
      });
    };
    for (let round = 0; round < 100; round++) {
      for (const type of types.split(' ')) hears(type, record(1), round % 2 === 0);
    }
  });
});
