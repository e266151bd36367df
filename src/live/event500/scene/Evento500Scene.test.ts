// @vitest-environment happy-dom
import { PerspectiveCamera, Scene } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { resetA11y, setA11y } from '@/shell/a11y/a11yState';
import { objectsPerCall } from '../../../../tests/support/allocations';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { setE5State } from '../event500State';
import { Evento500Scene } from './Evento500Scene';

installCanvas();

const STEP_S = 0.05;
/**
 * At speed 0 the leader stays where the report puts them, so the seconds watched add no metres.
 */
const REPORT = { n: 'Piloto', d: 500_000, v: 0, st: 'live', more: 0 };

/** The scene at a race, with all that it has sounded and shown so far. */
class Watcher {
  readonly camera = new PerspectiveCamera(70, 16 / 9, 0.1, 900);
  readonly cues: string[] = [];
  readonly skies: boolean[] = [];
  /**
   * A set keeps each text once, in the order of first appearance, so many steps with the same
   * label leave one entry.
   */
  readonly labels = new Set<string>();
  readonly scene = new Evento500Scene(
    new Scene(),
    false,
    (cue) => this.cues.push(cue),
    (on) => this.skies.push(on),
  );

  constructor() {
    this.camera.position.y = 4;
  }

  /**
   * Moves the page's clock and the scene's `dt` on together, since the age of a report is read
   * from the first and the phases run on the second. The step count is rounded because 2.3 / 0.05
   * need not come out whole.
   */
  watch(seconds: number, inRace = true): this {
    for (let step = 0; step < Math.round(seconds / STEP_S); step++) {
      vi.advanceTimersByTime(STEP_S * 1000);
      this.scene.update(STEP_S, this.camera, inRace, 0);
      this.labels.add(elById('e5-tag').textContent);
    }
    return this;
  }

  /** How many clusters have broken out beside the crown. */
  get clusters(): number {
    // An age below 0 marks a cluster that has not broken out yet. One is taken off for the crown,
    // which sits in the same list.
    return this.scene.crystals.sprout.filter((age) => age >= 0).length - 1;
  }
}

const NITRO_BOTTOM = 90;

/** Reports at once that the nitro is on the screen. */
class NitroObserver {
  constructor(private readonly tell: IntersectionObserverCallback) {}
  /**
   * Answers within the call itself, so no waiting is needed. The box begins at 82 and is 8 high,
   * which puts its bottom at 90.
   */
  observe(target: Element): void {
    target.getBoundingClientRect = () => new DOMRect(0, NITRO_BOTTOM - 8, 100, 8);
    this.tell([{ target, isIntersecting: true } as unknown as IntersectionObserverEntry], this as never);
  }
  disconnect(): void {}
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('IntersectionObserver', NitroObserver);
  document.body.innerHTML = '<div id="boost-bar"></div>';
});
afterEach(() => {
  vi.unstubAllGlobals();
  // The modules are not loaded anew between these tests, so the last report would otherwise reach
  // the next one.
  setE5State(null);
  resetA11y();
  vi.useRealTimers();
});

const report = (change: object) => setE5State({ ...REPORT, ...change });

test('the rock is counted in, breaks out, grows with the run and explodes at its end', () => {
  const watcher = new Watcher();
  report({});
  watcher.watch(2.3);
  // The text content joins the label's parts without spaces: the name, the count of 3 and "500
  // km".
  expect([...watcher.labels]).toEqual(['Piloto3500 km', 'Piloto2500 km', 'Piloto1500 km']);
  expect(watcher.cues).toEqual(['tick', 'tick', 'tick']);

  report({ d: 730_000, more: 2 });
  watcher.watch(4);
  // The counts here fit one cluster for each full 50 km beyond 500: 230 km give 4, and 250 km give
  // 5 further down.
  expect([watcher.scene.phase, watcher.clusters]).toEqual(['live', 4]);
  // `splice(0)` empties the list for the next check, and `slice(3)` drops the three ticks already
  // seen.
  expect(watcher.cues.splice(0).slice(3)).toEqual(['go', 'crack', 'rumble']);
  expect(elById('e5-banner').textContent).toBe('EVENTO GLOBAL · Piloto passou de 500 km!');
  watcher.watch(4);
  expect(elById('e5-tag').textContent).toBe('Piloto730.000 m+2 acima de 500 km');

  report({ d: 750_000 });
  watcher.watch(0.2);
  expect([watcher.clusters, watcher.cues.splice(0)]).toEqual([5, ['crack', 'chime']]);

  report({ d: 1_000_000, st: 'boom' });
  watcher.watch(3);
  expect([...watcher.labels].at(-1)).toBe('Piloto1.000 KM!');
  watcher.watch(5);
  // The finished report still stands, but `doneKey` now holds its runner and state, so the
  // explosion does not start over.
  expect([watcher.scene.phase, watcher.scene.rock.root.visible]).toEqual(['off', false]);
  expect([watcher.cues, watcher.skies]).toEqual([['boom'], [true, false]]);
});

test('a run that ends early takes the rock with it, but only one that was there', () => {
  const watcher = new Watcher();
  report({});
  watcher.watch(1);
  report({ st: 'end' });
  watcher.watch(1);
  // During the count there is no rock yet, so the scene hides at once and no crumbling is heard.
  expect([watcher.scene.phase, watcher.cues.splice(0)]).toEqual(['off', ['tick', 'tick']]);

  // A live report clears `doneKey`, which lets the same runner's event begin again from the count.
  report({});
  watcher.watch(7);
  report({ st: 'end' });
  watcher.watch(1);
  expect(watcher.scene.phase).toBe('crumble');
  watcher.watch(5);
  expect([watcher.scene.phase, watcher.cues.at(-1)]).toEqual(['off', 'crumble']);
});

test('whoever hears of it outside the race finds the rock standing there', () => {
  const watcher = new Watcher();
  const toast = elById('e5-toast');
  report({ d: 612_900 });
  // Steps outside a race set `seenOutside`, and the next race then skips the count and goes
  // straight to the live phase.
  watcher.watch(1, false);
  expect([toast.className, toast.firstElementChild?.textContent]).toEqual([
    'e5-toast on',
    'Evento global · Piloto · 612 km',
  ]);
  watcher.watch(0.1);
  expect([watcher.scene.phase, watcher.clusters, toast.className]).toEqual(['live', 2, 'e5-toast']);

  watcher.watch(0.1, false);
  expect([watcher.scene.rock.root.visible, watcher.skies]).toEqual([false, [true, false]]);
  // Closing the toast holds for this runner, even at a new distance; another name opens it again.
  toast.querySelector('button')?.click();
  report({ d: 640_000 });
  watcher.watch(0.1, false);
  expect(toast.className).toBe('e5-toast');
  report({ n: 'Outra' });
  watcher.watch(0.1, false);
  expect(toast.className).toBe('e5-toast on');
});

test('it stands far ahead, follows a turn slowly and never leaves the view', () => {
  const watcher = new Watcher();
  const { camera, scene } = watcher;
  // One metre short of the goal the rock is practically full-grown while the run is still live.
  report({ d: 1_000_000 - 1 });
  watcher.watch(20);
  const { position } = scene.rock.root;
  // Measured from straight ahead, which is negative z, and growing to the right. The camera stands
  // at x = z = 0, so the rock's position serves directly.
  const bearing = () => Math.atan2(position.x, -position.z);
  expect([Math.hypot(position.x, position.z), bearing(), scene.fit]).toEqual([
    expect.closeTo(520),
    expect.closeTo(0.2),
    expect.closeTo(0.54, 1),
  ]);
  camera.rotation.y = -1;
  // With a `dt` of 0 the slow following covers no ground, so just the limit moves the rock. The
  // camera turned right by 1, which puts the full bearing at 1.2; the rock may lag by 0.45 and
  // lands at 0.75 instead of staying at 0.2.
  scene.update(0, camera, true, 0);
  expect(bearing()).toBeCloseTo(0.2 + 1 - 0.45);
});

test('label and banner hang below the nitro, and the label below the banner', () => {
  const watcher = new Watcher();
  const { overlay } = watcher.scene;
  // Reads the vertical part of the translation in pixels. For the label that is its middle, hence
  // the half height taken off below.
  const topOf = (element: HTMLElement) => Number(/,([\d.]+)px/.exec(element.style.transform)?.[1]);
  // Looking down pushes the horizon up the screen, which drives the label against its upper limit.
  watcher.camera.rotation.x = -0.4;
  report({});
  watcher.watch(2);
  expect(topOf(overlay.label) - overlay.labelH / 2).toBe(NITRO_BOTTOM + 6);
  watcher.watch(3.5);
  expect(topOf(overlay.banner)).toBe(NITRO_BOTTOM + 8);
  expect(topOf(overlay.label) - overlay.labelH / 2).toBeCloseTo(NITRO_BOTTOM + 8 + overlay.bannerH + 6);
  // The banner's time is over, and it is parked above the screen by 140% of its own height.
  watcher.watch(3);
  expect(overlay.banner.style.transform).toBe('translate(-50%,-140%)');
});

test.each(['motion', 'photo'] as const)('with %s calmed nothing shakes or flashes', (field) => {
  if (field === 'photo') setA11y(field, true);
  else setA11y(field, 'on');
  const watcher = new Watcher();
  report({});
  // Three seconds lead past the count into the breaking out, where shaking and flashing would
  // show.
  watcher.watch(3);
  const { body, flash } = watcher.scene.rock;
  expect([watcher.scene.phase, Math.hypot(body.position.x, body.position.z), flash.visible]).toEqual([
    'emerge',
    0,
    false,
  ]);
});

test('an event that begins during the warm-up waits until everything is compiled', async () => {
  const watcher = new Watcher();
  let finish = () => {};
  const compiled = new Promise<void>((resolve) => {
    finish = resolve;
  });
  // The promise stays open until `finish` is called, so the scene remains in its warm-up although
  // an event is already reported.
  watcher.scene.startWarm(() => compiled);
  report({});
  watcher.watch(1);
  expect(watcher.scene.phase).toBe('off');
  finish();
  // The async form also lets promise callbacks run, which the end of the warm-up depends on.
  await vi.advanceTimersByTimeAsync(1);
  watcher.watch(0.3);
  expect([watcher.scene.phase, watcher.scene.rock.root.scale.x]).toEqual(['count', expect.closeTo(0.72)]);
});

test('a step makes no objects', async () => {
  const watcher = new Watcher();
  report({ d: 990_000 });
  watcher.watch(12);
  vi.useRealTimers();
  // An average below 0.5 means fewer than one new object in two steps, which leaves room for a
  // stray one but not for one per step.
  expect(await objectsPerCall(() => watcher.scene.update(1 / 60, watcher.camera, true, 0))).toBeLessThan(0.5);
});
