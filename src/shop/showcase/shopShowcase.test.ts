// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installShowcase } from './shopShowcase';
import { showcase } from './showcaseState';

/**
 * Mock factories are hoisted above the imports, so the state they read has to be hoisted too.
 * `opened` holds the resolvers of stages asked for and not yet delivered.
 */
const stage = vi.hoisted(() => ({ opened: [] as ((garage: unknown) => void)[], weak: false, quality: 'high' }));

vi.mock('@/scenery/stages/stageOptions', () => ({
  stageOptions: () => ({ quality: stage.quality }),
  weakStageDevice: () => stage.weak,
  stageStillUrl: (id: string) => `${id}.webp`,
}));
// The promise stays pending until a test calls its resolver, which lets the test close the shop
// while a stage is still loading.
vi.mock('@/scenery/stages/ShopGarage', () => ({
  ShopGarage: { create: () => new Promise((open) => stage.opened.push(open)) },
}));

/** Draws at once. */
function fakeGarage() {
  return {
    useCar: vi.fn(),
    park: vi.fn(),
    pause: vi.fn(),
    preview: vi.fn(),
    dispose: vi.fn(),
    go() {},
    stage() {},
    focus() {},
    setNeon() {},
    relayout() {},
    primeSoon() {},
    whenDrawn: (callback: () => void) => callback(),
  };
}

const car = { current: { group: {} } };
const preview = { kind: null as string | null };

const shop = () => document.getElementById('shop') as HTMLElement;
/**
 * Lets the batched update and the pending promises run. One call is far shorter than the 400 ms
 * refresh.
 */
const settle = () => vi.advanceTimersByTimeAsync(40);

async function setOpen(open: boolean): Promise<void> {
  shop().classList.toggle('hidden', !open);
  await settle();
}

/**
 * Null stands for a stage that could not be made.
 */
async function openWith(garage: unknown): Promise<void> {
  await setOpen(true);
  stage.opened.pop()?.(garage);
  await settle();
}

beforeEach(async () => {
  vi.useFakeTimers();
  // The watchers are bound only once, to this element, so every test has to reuse it.
  if (!document.getElementById('shop')) {
    document.body.innerHTML = `<section id="shop" class="hidden">
      <div id="shop-list"><div data-pane="destaques"></div><div data-pane="carros" hidden></div></div>
      <div id="shop-sheet" class="hidden"></div></section>`;
    installShowcase({
      car: () => car.current as never,
      carKey: () => 'key',
      preview: () => preview.kind,
      neon: () => null,
    });
  }
  await settle();
});

afterEach(async () => {
  // Closing parks the mounted stage, so the parked one is cleared only afterwards. Otherwise the
  // next test would be given it instead of asking for a new one.
  await setOpen(false);
  showcase.parkedGarage?.host.remove();
  showcase.parkedGarage = null;
  stage.opened.length = 0;
  vi.useRealTimers();
});

test('closing keeps the stage for the next opening, until the player changes its options', async () => {
  const garage = fakeGarage();
  await openWith(garage);
  expect([shop().className, showcase.shopGarageHost?.style.opacity]).toEqual(['sg-stage sg-on sg-cover', '1']);
  expect(garage.useCar).toHaveBeenCalledTimes(1);

  await setOpen(false);
  expect([garage.park.mock.lastCall, shop().className]).toEqual([[true], 'hidden']);
  await setOpen(true);
  expect([garage.park.mock.lastCall, stage.opened.length]).toEqual([[false], 0]);

  await setOpen(false);
  // The key is stored on closing, so the options have to change after that for the parked stage to
  // be refused.
  stage.quality = 'medium';
  await setOpen(true);
  expect([garage.dispose.mock.calls.length, stage.opened.length]).toEqual([1, 1]);
});

test('a stage that comes after the shop has closed is thrown away, and leaves a newer one alone', async () => {
  const [late, wanted] = [fakeGarage(), fakeGarage()];
  await setOpen(true);
  // Taken out now, so that `openWith` resolves the second request and not this one.
  const openLate = stage.opened.pop();
  await setOpen(false);
  await openWith(wanted);
  openLate?.(late);
  await settle();
  expect([late.dispose.mock.calls.length, showcase.shopGarageScene]).toEqual([1, wanted]);
});

test('a stage that fails is tried again only at the next opening', async () => {
  await openWith(null);
  // Any class change runs an update, but the showroom still counts as mounted, so no new stage is
  // requested.
  shop().classList.toggle('any-other-mark');
  await settle();
  expect([stage.opened.length, shop().classList.contains('sg-stage')]).toEqual([0, false]);
  await setOpen(false);
  await setOpen(true);
  expect(stage.opened.length).toBe(1);
});

test('an open sheet has the part framed beside it, or hides a showroom that has nothing to show', async () => {
  const garage = fakeGarage();
  await openWith(garage);
  preview.kind = 'wing';
  shop().classList.add('showcase');
  await settle();
  expect([garage.preview.mock.lastCall, garage.pause.mock.lastCall]).toEqual([['wing'], [false]]);
  preview.kind = null;
  // No markup changes here, so the refresh has to notice: at most 400 ms until it runs, then 380
  // ms until the pause, 780 in all.
  await vi.advanceTimersByTimeAsync(900);
  expect([garage.pause.mock.lastCall, shop().classList.contains('sg-cover')]).toEqual([[true], false]);
  shop().classList.remove('showcase');
  await settle();
  expect(garage.pause.mock.lastCall).toEqual([false]);
});

test('a weak device is shown a picture of the corner', async () => {
  stage.weak = true;
  await setOpen(true);
  // The still is already mounted, and later tests need a strong device. Without layout both sides
  // measure 0, and 0 > 1.2 * 0 is false, hence the tall picture.
  stage.weak = false;
  expect([stage.opened.length, showcase.showcaseStill?.style.backgroundImage]).toEqual([
    0,
    expect.stringContaining('garagem-destaques-t.webp'),
  ]);
});
