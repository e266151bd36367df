// @vitest-environment happy-dom
import { IDBFactory } from 'fake-indexeddb';
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sleep } from '@/base/frames';
import { fillThumbsFromCache, initThumbs, pauseThumbs, queueThumbsAhead } from './carThumbs';
import { type NoPicture, ThumbJob } from './ThumbJob';
import { ThumbQueue } from './ThumbQueue';
import { thumbHash, thumbKey } from './thumbKey';
import { ThumbStore } from './thumbStore';
import type { ThumbRenderer } from './thumbStudio';

vi.mock('./thumbStudio', () => ({
  buildThumbStudio: () => ({}),
  renderThumb: async () => ({ url: 'data:image/webp;ahead' }),
}));

const RENDER_MS = 100;
const pictureOf = (name: string) => `data:image/webp;${name}`;

beforeEach(() => {
  document.body.replaceChildren();
  vi.stubGlobal('IntersectionObserver', undefined);
  vi.stubGlobal('indexedDB', undefined);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance', 'Date'] });
});
afterEach(() => vi.useRealTimers());

/** A queue without a database, whose studio notes the models that it is asked for. */
function openQueue(outcomes: Record<string, NoPicture | Error> = {}) {
  const queue = new ThumbQueue();
  const asked: string[] = [];
  queue.host = {
    allowedNow: () => true,
    async render({ model }) {
      asked.push(model);
      await sleep(RENDER_MS);
      const outcome = outcomes[model];
      if (outcome instanceof Error) throw outcome;
      return outcome ?? { url: pictureOf(model) };
    },
  };
  const place = (model: string, top = 0) => {
    const element = document.body.appendChild(document.createElement('div'));
    element.dataset.thumb = thumbKey({ model });
    element.getBoundingClientRect = () => new DOMRect(0, top, 240, 140);
    queue.watch(element);
    return element;
  };
  return { queue, asked, place };
}

test('a key is made of what the sanitiser keeps', () => {
  expect(thumbHash('abc')).toBe('7aigaz');
  expect(thumbKey({ model: 'ryu', rim: 'square', extra: 1 })).toBe(thumbKey({ model: 'ryu' }));
  expect(thumbKey({ model: 'ryu', paint: 'red' })).not.toBe(thumbKey({ model: 'ryu' }));
});

test('nothing starts while the player scrolls; then what is seen, then the rest, then what may come', async () => {
  const { queue, asked, place } = openQueue();
  queue.noteActivity();
  void queue.lookAhead([thumbKey({ model: 'vento' })]);
  const elements = [place('ryu', 5000), place('kaze'), place('kaze')];
  for (let turn = 0; turn < 10; turn++) {
    await vi.advanceTimersByTimeAsync(400);
    queue.noteActivity();
  }
  expect(asked).toEqual([]);
  await vi.advanceTimersByTimeAsync(2400);
  expect(asked).toEqual(['kaze']);
  await vi.advanceTimersByTimeAsync(6000);
  expect(asked).toEqual(['kaze', 'ryu', 'vento']);
  expect(elements.map((element) => element.querySelector('img')?.src)).toEqual(['ryu', 'kaze', 'kaze'].map(pictureOf));
});

test('a stale picture shows until its fresh one comes, after the empty places', async () => {
  const { queue, asked, place } = openQueue();
  queue.store.memory.set(thumbKey({ model: 'ryu' }), { url: pictureOf('old'), fresh: false });
  queue.noteActivity();
  const [stale] = [place('ryu'), place('kaze')];
  await vi.advanceTimersByTimeAsync(500);
  expect([asked, stale.dataset.thumbDone]).toEqual([[], 'old']);
  await vi.advanceTimersByTimeAsync(5000);
  expect([asked, stale.dataset.thumbDone, stale.childElementCount]).toEqual([['kaze', 'ryu'], '1', 1]);
});

test('a failed build is tried once, a failed download when asked again, and a failed renderer ends it all', async () => {
  const { asked, place } = openQueue({ ryu: 'unbuildable', kaze: 'unavailable', vento: new Error('GPU') });
  for (const model of ['ryu', 'kaze', 'ryu', 'kaze', 'vento', 'aero']) {
    place(model);
    await vi.advanceTimersByTimeAsync(10_000);
  }
  expect(asked).toEqual(['ryu', 'kaze', 'kaze', 'vento']);
  expect(document.querySelector('img')).toBeNull();
});

test('a picture made ahead, once nothing pauses it, is there for a screen that may not render', async () => {
  const screen = document.createElement('div');
  screen.innerHTML = `<p data-thumb="${thumbKey({ model: 'ryu' })}"></p>`;
  const shownAfterAWhile = async () => {
    await vi.advanceTimersByTimeAsync(10_000);
    await vi.dynamicImportSettled();
    await fillThumbsFromCache(screen);
    return screen.querySelector('img')?.src;
  };
  initThumbs({} as ThumbRenderer, () => true);
  pauseThumbs(true);
  queueThumbsAhead([{ model: 'ryu' }]);
  expect(await shownAfterAWhile()).toBeUndefined();
  pauseThumbs(false);
  expect(await shownAfterAWhile()).toBe(pictureOf('ahead'));
});

test('a job ends when its build throws, and when it is no longer allowed', async () => {
  vi.useRealTimers();
  function* build(fails: boolean): Generator<void, object> {
    while (!fails) yield;
    throw new Error('no body');
  }
  const outcome = (fails: boolean) => new ThumbJob('', () => fails).build(build(fails));
  expect([await outcome(true), await outcome(false)]).toEqual(['unbuildable', 'later']);
});

test('the database keeps the 96 pictures that were used last, for the next visit', async () => {
  vi.stubGlobal('indexedDB', new IDBFactory());
  const first = new ThumbStore();
  for (let nth = 0; nth < 96; nth++) {
    await first.keep(`car${nth}`, pictureOf(`${nth}`));
    vi.advanceTimersByTime(1);
  }
  const second = new ThumbStore();
  expect(await second.find('car0')).toEqual({ url: pictureOf('0'), fresh: true });
  await vi.advanceTimersByTimeAsync(3000);
  await second.keep('newest', pictureOf('new'));

  const third = new ThumbStore();
  const database = await third.open();
  await database?.put('shots', { key: 'car2', url: pictureOf('2'), v: '0.9', at: 0 });
  await database?.put('shots', { key: 'car3', url: 'https://elsewhere.example/', v: '0.9', at: 0 });
  const found = await Promise.all(['car0', 'car1', 'car2', 'car3'].map((key) => third.find(key)));
  expect(found.map((shot) => shot?.fresh)).toEqual([true, undefined, false, undefined]);
});
