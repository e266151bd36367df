// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { dropScreenWish, lazyUi, screenOnItsWay } from './lazyUi';

/**
 * `open` has the prefix that makes a call subject to the player's latest wish; `take` lacks it and
 * has to arrive in any case.
 */
class Mail {
  owner = '';
  unread = 3;
  readonly opened: string[] = [];

  open(letter: string): number {
    if (letter === 'torn') throw new Error('torn');
    // `push` answers the new length, so a letter's answer also tells its place in the order of
    // replay.
    return this.opened.push(`${this.owner}:${letter}`);
  }

  take(letter: string): void {
    this.opened.push(letter);
  }

  hide(): void {}
}

function lazyMail() {
  const load = vi.fn(async () => Mail);
  // The stub says 0 and the real screen 3, which tells an answer from before the load from one
  // after it.
  return { load, mail: lazyUi(load, (Screen) => new Screen(), ['hide'], { unread: 0 }) };
}

it('downloads nothing for stubs, no-ops, or being awaited', async () => {
  const { load, mail } = lazyMail();
  expect([mail.ui.unread, mail.ui.hide(), Reflect.get(mail.ui, Symbol.iterator)]).toEqual([0, undefined, undefined]);
  expect((await mail.ui) === mail.ui).toBe(true);
  expect(load).not.toHaveBeenCalled();
});

it('replays writes, then calls in order; one that throws fails alone', async () => {
  const { load, mail } = lazyMail();
  mail.preload();
  const calls = [mail.ui.open('a'), mail.ui.open('torn'), mail.ui.open('b')];
  // Written after the calls, yet all letters carry the name: writes are laid on the new screen
  // before the queue is replayed.
  mail.ui.owner = 'ana';
  expect(await Promise.allSettled(calls)).toMatchObject([{ value: 1 }, { status: 'rejected' }, { value: 2 }]);
  const { open } = mail.ui;
  expect([open('c'), mail.ui.unread]).toEqual([3, 3]);
  expect(mail.inst?.opened).toEqual(['ana:a', 'ana:b', 'ana:c']);
  expect(load).toHaveBeenCalledOnce();
});

it('is on its way only while somebody who asked for it waits', async () => {
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  const { load, mail } = lazyMail();
  load.mockRejectedValueOnce(new Error('offline'));
  const showsWaiting = () => document.documentElement.matches('.awaits-screen');
  const failed = mail.fetch();
  expect([screenOnItsWay(), showsWaiting()]).toEqual([true, true]);
  await failed;
  // The failed fetch has dropped the wish, and `warm` sets none, so this second load shows no sign
  // of waiting.
  const quietly = mail.warm();
  expect([screenOnItsWay(), showsWaiting()]).toEqual([false, false]);
  await Promise.all([quietly, mail.fetch()]);
  expect([screenOnItsWay(), showsWaiting(), mail.ready]).toEqual([false, false, true]);
});

it('has arrived when the call that asked for it is made', async () => {
  const door = lazyUi(
    async () => ({ openIfFree: () => !screenOnItsWay() }),
    (made) => made,
  );
  expect(await door.ui.openIfFree()).toBe(true);
});

it('opens nothing over what was asked for later, but loses no data', async () => {
  const [asked, shop, ready] = [lazyMail().mail, lazyMail().mail, lazyMail().mail];
  await ready.warm();
  // Another screen's fetch, an `open` on one that is ready, and leaving outright each replace the
  // wish.
  const others = [() => shop.fetch(), () => ready.ui.open('b'), dropScreenWish];
  for (const goElsewhere of others) {
    const { mail } = lazyMail();
    const late = [mail.fetch(), mail.ui.open('a'), mail.ui.take('news')];
    await goElsewhere();
    // The third is undefined because `take` returns nothing; the next check shows that it did run.
    expect(await Promise.all(late)).toEqual([undefined, undefined, undefined]);
    expect(mail.inst?.opened).toEqual(['news']);
  }
  void shop.fetch();
  expect(await asked.fetch()).toBe(asked.inst);
});

it('keeps its queue over a failed load', async () => {
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  const { load, mail } = lazyMail();
  load.mockRejectedValueOnce(new Error('offline'));
  const early = mail.ui.open('a');
  await mail.warm();
  expect(mail.ready).toBe(false);
  // The failure dropped the wish of the first call. Opening 'b' sets it again for the same screen,
  // so 'a' is still replayed, and first.
  expect([await mail.ui.open('b'), await early]).toEqual([2, 1]);
});
