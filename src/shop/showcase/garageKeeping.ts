/**
 * Opens the showroom's stage behind the shop, keeps it alive off screen when the shop closes, and builds it ahead in a
 * quiet moment. Weak devices get a picture of the corner instead.
 */
import { gateTurn, warmTimed } from '@/base/loading/warmGate';
import type { ShopGarage } from '@/scenery/stages/ShopGarage';
import { stageOptions, stageStillUrl, weakStageDevice } from '@/scenery/stages/stageOptions';
import { fadeInShowcase, forgetShowcaseFades } from './showcaseFades';
import { currentShopPane, type ShopPane, type ShowcaseSource, showcase, stageOptionsKey } from './showcaseState';
import './showcase.lazy.css';

/** From this ratio of width to height the wide picture fits better. */
const WIDE_FROM = 1.2;
const MARKS = ['sg-on', 'sg-low', 'sg-dragged', 'sg-stage', 'sg-cover'] as const;

function makeHost(...classes: string[]): HTMLElement {
  const host = document.createElement('div');
  host.classList.add('sg-gl', ...classes);
  host.setAttribute('aria-hidden', 'true');
  return host;
}

/** Null when the stage cannot be had. The module is downloaded on first use. */
async function createGarage(host: HTMLElement, pane: ShopPane): Promise<ShopGarage | null> {
  try {
    const { ShopGarage } = await import('@/scenery/stages/ShopGarage');
    return await ShopGarage.create(host, stageOptions(), pane);
  } catch {
    return null;
  }
}

/** The stage that was kept, unless the player has changed what it was made for. */
function takeParked(): typeof showcase.parkedGarage {
  const parked = showcase.parkedGarage;
  showcase.parkedGarage = null;
  if (!parked || parked.key === stageOptionsKey()) return parked;
  parked.garage.dispose();
  parked.host.remove();
  return null;
}

/** Does nothing while the showroom is mounted, even if its stage has failed: that is tried again at the next opening. */
export function mountShowcase(shop: HTMLElement, onOpen: () => void): void {
  if (showcase.showcaseMounted) return;
  showcase.showcaseMounted = true;
  const turn = ++showcase.showcaseMountSeq;
  if (weakStageDevice()) {
    mountStill(shop);
    return;
  }
  shop.classList.add('sg-stage');
  const parked = takeParked();
  if (!parked) {
    void openGarage(shop, turn, onOpen);
    return;
  }
  const { garage, host } = parked;
  host.classList.remove('is-parked');
  shop.prepend(host);
  garage.relayout();
  garage.park(false);
  show(shop, garage, host);
}

function show(shop: HTMLElement, garage: ShopGarage, host: HTMLElement): void {
  showcase.shopGarageScene = garage;
  showcase.shopGarageHost = host;
  shop.classList.add('sg-on');
  fadeInShowcase(garage, host);
}

async function openGarage(shop: HTMLElement, turn: number, onOpen: () => void): Promise<void> {
  const host = makeHost();
  shop.prepend(host);
  const garage = await createGarage(host, currentShopPane());
  if (turn !== showcase.showcaseMountSeq || !garage) {
    garage?.dispose();
    host.remove();
    if (turn === showcase.showcaseMountSeq) shop.classList.remove('sg-stage');
    return;
  }
  show(shop, garage, host);
  onOpen();
  void garage.primeSoon();
}

function mountStill(shop: HTMLElement): void {
  showcase.showcaseStill = makeHost('sg-still');
  shop.prepend(showcase.showcaseStill);
  shop.classList.add('sg-on', 'sg-low');
  const { parkedGarage } = showcase;
  parkedGarage?.garage.dispose();
  parkedGarage?.host.remove();
  showcase.parkedGarage = null;
}

export function showStill(still: HTMLElement, pane: ShopPane): void {
  const isWide = still.clientWidth > WIDE_FROM * still.clientHeight;
  const picture = `url("${stageStillUrl(`garagem-${pane}-${isWide ? 'w' : 't'}`)}")`;
  if (still.dataset.picture === picture) return;
  still.dataset.picture = picture;
  still.style.backgroundImage = picture;
  still.classList.toggle('is-tall', !isWide);
}

/** The shop has closed. Its stage is kept, with its models and its shaders. */
export function parkShowcase(shop: HTMLElement): void {
  if (!showcase.showcaseMounted) return;
  const { shopGarageScene: garage, shopGarageHost: host } = showcase;
  showcase.showcaseMounted = false;
  showcase.showcaseMountSeq++;
  showcase.showcaseStill?.remove();
  showcase.showcaseStill = showcase.shopGarageScene = showcase.shopGarageHost = showcase.shownCar = null;
  showcase.shownCarKey = '';
  forgetShowcaseFades();
  shop.classList.remove(...MARKS);
  if (garage && host) keep(garage, host);
}

function keep(garage: ShopGarage, host: HTMLElement): void {
  if (showcase.parkedGarage) {
    garage.dispose();
    host.remove();
    return;
  }
  garage.pause(false);
  garage.park(true);
  host.removeAttribute('style');
  host.classList.add('is-parked');
  document.body.append(host);
  garage.relayout();
  showcase.parkedGarage = { garage, host, key: stageOptionsKey() };
}

/** Builds the stage while nobody waits for it, one shader at a time. */
export async function prewarmShowcase(source: ShowcaseSource): Promise<void> {
  if (showcase.parkedGarage || showcase.garagePrewarming || showcase.showcaseMounted || weakStageDevice()) return;
  showcase.garagePrewarming = true;
  const garage = await buildAhead(source);
  showcase.garagePrewarming = false;
  if (garage) await compileAhead(garage);
}

/** Until it is done, or the shop has opened. */
async function compileAhead(garage: ShopGarage): Promise<void> {
  do await gateTurn(2);
  while (showcase.parkedGarage?.garage === garage && !warmTimed(() => garage.warmStep()));
}

async function buildAhead(source: ShowcaseSource): Promise<ShopGarage | null> {
  const key = stageOptionsKey();
  await import('@/scenery/stages/ShopGarage').catch(() => {});
  await gateTurn(2);
  if (showcase.showcaseMounted || weakStageDevice()) return null;
  const host = makeHost('is-parked');
  document.body.append(host);
  const garage = await createGarage(host, 'destaques');
  if (!garage || showcase.showcaseMounted) {
    garage?.dispose();
    host.remove();
    return null;
  }
  garage.park(true);
  showcase.parkedGarage = { garage, host, key };
  // With the car its shaders are compiled too.
  const car = source.car();
  if (car) warmTimed(() => garage.useCar(car, source.carKey()));
  return garage;
}
