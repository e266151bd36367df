// What the showroom behind the shop costs after it has been warmed: in flights, while it is parked, and over many visits.
import '@/shell/page/pageStyles';
import { html, setHtml } from '@/base/dom/html';
import { warmGateStart } from '@/base/loading/warmGate';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { lookFrom } from '@/cars/owned/pageLooks';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { studiosAlive } from '@/render/stage/Studio3D';
import { setStageQuality } from '@/scenery/stages/stageOptions';
import { prewarmShowcase } from '@/shop/showcase/garageKeeping';
import { installShowcase } from '@/shop/showcase/shopShowcase';
import { SHOP_PANES, type ShopPane, showcase } from '@/shop/showcase/showcaseState';
import { BenchClock } from '../../game/BenchClock';
import type { Scene } from '../../scene';

/**
 * Taken in turn by the visits. The return at the end picks its two visits by a step of 3, so that
 * number has to follow the length of this list.
 */
const CARS = ['kaze', 'ryu', 'falke'];
/**
 * Counted in frames, so 1.5 * SECOND is a run of 90 frames.
 */
const SECOND = 60;

/**
 * Replaces the whole body with a bare shop. The section and its panes all start hidden: `go`
 * uncovers one pane and hides the others, while the caller toggles the section's class.
 */
function showShop(): { shop: HTMLElement; go(pane: ShopPane): void } {
  setHtml(
    document.body,
    html`<section id="shop" class="hidden" style="position:fixed;inset:0">
      <div id="shop-list">${SHOP_PANES.map((pane) => html`<div data-pane="${pane}" hidden></div>`)}</div>
      <div id="shop-sheet" class="hidden"></div></section>`,
  );
  const panes = document.querySelectorAll<HTMLElement>('[data-pane]');
  const go = (pane: ShopPane) => {
    for (const element of panes) element.hidden = element.dataset.pane !== pane;
  };
  return { shop: document.getElementById('shop') as HTMLElement, go };
}

const modelOf = (model: string) => buildPlayerModel(lookFrom({ ...CAR_SPECS[model].signature, model }), 'high');

export default {
  about: 'Costs of the showroom behind the shop: visits (20), each with a newly built car',
  async show(params) {
    installWorldBend();
    setStageQuality(() => 'high');
    const clock = new BenchClock();
    const run = async (frames: number) => {
      for (let frame = 0; frame < frames; frame++) await clock.frame();
    };
    // The simplifier and the unique parts are loaded before the first car, because modelOf builds
    // in one go and cannot wait for them.
    await clock.runUntil(Promise.all([loadSimplifier(), loadUniqueParts()]));
    const { shop, go } = showShop();
    go('destaques');
    let car = modelOf(CARS[0]);
    let built = 0;
    // The functions read `car` and `built` at the time of the call, so replacing the car and
    // raising the count is all a visit has to do. The key differs on each visit, even when the
    // same model comes round again.
    const source = { car: () => car, carKey: () => String(built), preview: () => null, neon: () => null };
    warmGateStart();
    await clock.runUntil(prewarmShowcase(source));
    installShowcase(source);

    // Without a garage scene the spread adds nothing, and only the contexts are left.
    const measure = () => ({ ...showcase.shopGarageScene?.stats(), contexts: studiosAlive().contexts });
    const visit = async (open: boolean, frames: number) => {
      shop.classList.toggle('hidden', !open);
      await run(frames);
    };
    await visit(true, SECOND);
    const warmed = measure();
    // Ends on the pane it started from, so `warmed` and `flown` are taken in front of the same
    // one.
    for (const pane of [...SHOP_PANES, 'destaques'] as const) {
      go(pane);
      await run(1.5 * SECOND);
    }
    const flown = measure();

    // Five frames to leave the shop before the counting starts, so that the last draws of the
    // visit are not taken for parked ones.
    await visit(false, 5);
    let draws = 0;
    showcase.parkedGarage?.garage.whenDrawn(() => draws++);
    await run(SECOND);
    // Copied now, because the callback stays registered and `draws` may go on rising during the
    // visits below.
    const parkedDraws = draws;

    const visits: ReturnType<typeof measure>[] = [];
    for (let nth = 0; nth < params.number('visits', 20); nth++) {
      disposeCarModel(car);
      // The count rises before it is used, so the first visit shows CARS[1]. With 20 visits,
      // `first` is index 2 (built 3) and `last` is index 20 - 2 - 1 = 17 (built 18); both are
      // multiples of 3 and give CARS[0].
      car = modelOf(CARS[++built % CARS.length]);
      await visit(true, SECOND / 2);
      visits.push(measure());
      await visit(false, 5);
    }
    // The same car stands there in both.
    return { warmed, flown, parkedDraws, first: visits[2], last: visits[visits.length - (visits.length % 3) - 1] };
  },
} satisfies Scene;
