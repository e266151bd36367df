// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { guest, scripted } from '../../../../tests/support/standIns/relayLink';
import { done } from '../clientMessages';
import { watchLink } from '../link/linkWatch';
import { queueRanked } from '../requests';

const DROPPED = ['onError', 'A conexão com o servidor caiu.'];
const RACE = { t: 'match', id: 1, mode: 'finish', seed: 42, players: [{ id: 1 }, { id: 2 }] };

beforeEach(() => {
  vi.useFakeTimers();
  // The records of a running or lost duel outlive a client, and would be reported by the next
  // test's search.
  localStorage.clear();
});
afterEach(() => void vi.useRealTimers());

describe('a lost ranked duel', () => {
  // Sixteen hex digits, the only form that the drop records accept.
  const id = '0123456789abcdef';
  // Without the ticket in `rt` a lost link would not be restored.
  const DUEL = { ...RACE, rk: { id, T: 1, rt: 'ticket', lw: 1, teams: [[1], [2]] } };
  const BACK = { t: 'rk', a: 'back', ok: 1 };

  function inDuel() {
    const world = scripted();
    queueRanked(world.mp, guest('Ana'), 1);
    world.pass();
    world.say(DUEL);
    // Emptied in place, so that the tests see only what follows the start of the duel. `attempts`
    // still holds the first connection.
    world.told.length = world.sent.length = 0;
    return world;
  }

  it('is returned to with its ticket, and then hears how the run ended meanwhile', () => {
    const { mp, told, sent, attempts, relay, pass, say } = inDuel();
    relay.isUp = false;
    relay.close();
    pass(2000);
    // The run ends while there is no link. It is said only after the relay has let the player in,
    // with the distance rounded to two places.
    done(mp, 1234.567, 30, 'crash');
    relay.isUp = true;
    // Longer than the longest wait between attempts, one second.
    pass(1100);
    expect(attempts.at(-1)?.url).toMatch(/\?m=ranked&s=1$/);
    expect(sent).toEqual([expect.objectContaining({ t: 'rkback', id, rt: 'ticket' })]);
    say(BACK);
    expect([told, sent.at(-1)]).toEqual([
      [['onRkDrop'], ['onRkBack', false]],
      { t: 'done', d: 1234.57, time: 30, reason: 'crash' },
    ]);
    expect(localStorage.getItem('corvena.rkDq')).toBeNull();
  });

  it.each([
    ['after twenty seconds', (world: ReturnType<typeof inDuel>) => Object.assign(world.relay, { isUp: false }), 21_000],
    ['when the relay refuses', ({ say }: ReturnType<typeof inDuel>) => say({ ...BACK, ok: 0 }), 500],
  ])('is given up %s', (_, fault, afterMs) => {
    const world = inDuel();
    // A relay that is down must be so before the close. A refusal needs a return under way, so it
    // comes 400 ms after the close, past the first wait of 300.
    if (afterMs > 1000) fault(world);
    world.relay.close();
    world.pass(400);
    if (afterMs <= 1000) fault(world);
    world.pass(afterMs);
    expect([world.told, world.mp.inMatch, world.mp.rkReconnecting]).toEqual([[['onRkDrop'], DROPPED], false, false]);
    const tries = world.attempts.length;
    world.pass(30_000);
    expect(world.attempts).toHaveLength(tries);
  });

  it('counts as lost when the relay is silent while frames go on, but not after the result', () => {
    const { mp, told, pass, say, relay } = inDuel();
    const drive = (seconds: number) => {
      // Steps of 100 ms pass for frames; one above 500 would count as a stall and clear the
      // suspicion.
      for (let ms = 0; ms < seconds * 1000; ms += 100) {
        watchLink(mp);
        pass(100);
      }
    };
    // Silence is noticed after 6 seconds and must last 1 more in a duel: nothing is told by 6.9,
    // and the loss by 7.3.
    drive(6.9);
    expect(told).toEqual([]);
    drive(0.4);
    expect(told).toEqual([['onRkDrop']]);
    pass();
    say(BACK);
    say({ t: 'rk', a: 'res', id, me: { won: true } });
    told.length = 0;
    // Longer than the 7 seconds that lose a running duel.
    drive(9);
    relay.close();
    pass(1000);
    expect(told).toEqual([]);
  });

  it('is reported by the next search when the whole game was closed with it', () => {
    const { mp, sent, pass } = inDuel();
    // No close is seen, only the mark of a running duel stays in storage. Its age of 60,000 ms
    // becomes `e: 60` in the next request.
    vi.advanceTimersByTime(60_000);
    queueRanked(mp, guest('Ana'), 1);
    pass();
    expect(sent.at(-1)).toMatchObject({ t: 'queue', mode: 'ranked', size: 1, dq: { id, why: 'morto', e: 60 } });
  });
});
