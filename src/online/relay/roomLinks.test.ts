/*
 * Plays a scripted relay against the tournament link under fake time. The tests join through
 * `joinTorneio`, let time pass, feed frames in or close the socket, and then compare the attempts,
 * the frames sent and the events told. Between them they cover coming back after a loss, leaving
 * for good, going elsewhere and being denied.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { guest, scripted } from '../../../tests/support/standIns/relayLink';
import { queue } from './requests';
import { joinTorneio, leaveTorneio } from './roomLinks';

const RACE = { t: 'match', id: 1, mode: 'finish', seed: 42, players: [{ id: 1 }, { id: 2 }] };

// The waits between attempts run to minutes, so the clock must be faked before each test sets up
// its link.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('the room of a tournament', () => {
  it('is entered again for as long as the player stays, each loss is told, and a word from it starts the waits anew', () => {
    const { mp, told, sent, attempts, relay, pass, say } = scripted();
    joinTorneio(mp, 'a b', { token: 't', look: guest('Ana').look });
    pass();
    expect([attempts[0].url, sent[0]]).toEqual([
      expect.stringMatching(/\/torneio\?id=a%20b$/),
      expect.objectContaining({ t: 'tn', act: 'join', token: 't' }),
    ]);
    relay.close();
    // Just longer than the first wait of 2 s, so exactly one return has begun.
    pass(2100);
    // Nobody has pressed for this one.
    expect(sent.map((frame) => frame.re)).toEqual([undefined, 1]);
    say({ t: 'tn', ev: 'sala' });
    // The word 'sala' has set `tries` from 1 back to 0.
    expect([attempts.length, mp.tn?.tries]).toEqual([2, 0]);
    relay.isUp = false;
    relay.close();
    pass(600_000);
    // Seconds between neighbouring attempts, rounded. The second 2 is the proof of the fresh
    // start: without it that wait would be 4.
    const waits = attempts.slice(1).map(({ at }, index) => Math.round((at - attempts[index].at) / 1000));
    expect([waits.slice(0, 6), waits.at(-1)]).toEqual([[2, 2, 4, 8, 15, 15], 15]);
    expect(told.map(([, msg]) => (msg as { ev: string }).ev)).toEqual([
      'caiu',
      'sala',
      ...Array(attempts.length - 1).fill('caiu'),
    ]);
  });

  it('gives its races to a player who searches for none, and closes without a word when it is left', () => {
    const { mp, told, relay, pass, say } = scripted();
    joinTorneio(mp, 'x', { token: null, look: guest('Ana').look });
    pass();
    say({ ...RACE, tn: { fase: 1 } });
    // Thirty cars are listed, but `gs` reads 24 at most.
    say({ t: 'gs', l: Array.from({ length: 30 }, (_, id) => ({ id, d: 1, x: 0, v: 9 })) });
    expect([told[0][0], told.filter(([event]) => event === 'onState').length]).toEqual(['onMatch', 24]);
    told.length = 0;
    leaveTorneio(mp);
    relay.close();
    pass(60_000);
    expect([told, mp.match]).toEqual([[], null]);
  });

  it('does not call a player back who has gone elsewhere meanwhile, and is over with all online play', () => {
    const { mp, told, attempts, relay, pass, say } = scripted();
    const enter = () => joinTorneio(mp, 'x', { token: 't', look: guest('Ana').look });
    enter();
    pass();
    relay.close();
    pass();
    queue(mp, guest('Ana'), { mode: 'free', size: 8 });
    pass(60_000);
    // One attempt for the tournament and one for free roam; a third would be the cancelled return.
    expect([attempts.length, mp.tn]).toEqual([2, null]);
    enter();
    pass();
    told.length = 0;
    say({ t: 'denied', dup: 1, text: 'Outro aparelho.' });
    expect([mp.tn, told]).toEqual([
      null,
      [
        ['onError', 'Outro aparelho.'],
        ['onTorneio', { t: 'tn', ev: 'erro', text: 'Outro aparelho.' }],
      ],
    ]);
  });
});
