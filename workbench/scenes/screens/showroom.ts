// The showroom behind the shop, without the shop: a corner, a flight to it, or a part on the car beside an open sheet.
import '@/shell/page/pageStyles';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { lookFrom } from '@/cars/owned/pageLooks';
import { fitGapcam, loadGapcamParts } from '@/cockpit/gapcam/gapcamDoor';
import { installWorldBend } from '@/render/bend/installWorldBend';
import type { RenderTier } from '@/render/pixelRatio';
import { ShopGarage } from '@/scenery/stages/ShopGarage';
import type { StageFrame, StageSlot } from '@/shop/showcase/showcaseLayout';
import type { ShopPane } from '@/shop/showcase/showcaseState';
import { BenchClock } from '../../game/BenchClock';
import { offerPicture } from '../../remote';
import type { Scene, SceneParams } from '../../scene';
import { emptyPage } from '../../stage';

const STILL_QUALITY = 0.74;
/** The stage draws every other one, and the floor mirrors only from the second on. */
const FRAMES_AT_REST = 5;

/**
 * Outlives a single show, because the scene is reusable: the next show disposes of this garage
 * before it empties the page and opens another.
 */
let garage: ShopGarage | null = null;
/**
 * Made on the first show and kept for the later ones, unlike the garage.
 */
let clock: BenchClock | undefined;

/** As the list of a phone's shop keeps it free, lying and upright. Above the cars' slot stand the filters. */
function usualSlot(pane: ShopPane): StageSlot {
  const [w, h] = [innerWidth, innerHeight];
  const below = pane === 'carros';
  // Lying means wider than 1.2 times the height, so a square window counts as upright. At 1000 ×
  // 500 the slot is 780 × 150 around x 580, with y at 210 for the cars and 160 for the other
  // panes.
  return w > 1.2 * h
    ? { cx: 0.58 * w, cy: (below ? 0.42 : 0.32) * h, w: 0.78 * w, h: 0.3 * h, show: true }
    : { cx: 0.5 * w, cy: (below ? 0.29 : 0.23) * h, w: 0.78 * w, h: 0.3 * h, show: true };
}

/**
 * Lying, the car gets the left 58% of the window, as a centre at 0.29 with a width of 0.58 starts
 * at the edge. Upright, it gets the band from 3% to 45% of the height.
 */
function besideSheet(): StageFrame {
  const [w, h] = [innerWidth, innerHeight];
  return w > 1.2 * h ? { cx: 0.29 * w, cy: h / 2, w: 0.58 * w, h } : { cx: w / 2, cy: 0.24 * h, w, h: 0.42 * h };
}

function dressedCar(params: SceneParams) {
  const model = params.text('car', 'kaze');
  const asked = Object.fromEntries(params.query);
  // Later spreads win: the query overrides the car's signature look field by field, and the model
  // is put last so that nothing replaces it. It is set again outside, on what lookFrom returns.
  const look = { ...lookFrom({ ...CAR_SPECS[model].signature, ...asked, model }), model };
  const dressed = buildPlayerModel(look, 'high');
  fitGapcam(dressed, look.gc ?? null, look.gt ?? null);
  return dressed;
}

function offerStill(params: SceneParams, host: HTMLElement): void {
  const picture = host.querySelector('canvas');
  // Plain width against height decides here, not the 1.2 of the slots: 1100 × 1000 is named w
  // although its slot is the upright one. A default still that lies is
  // loja3d/garagem-destaques-w.webp.
  const form = innerWidth > innerHeight ? 'w' : 't';
  const name = `loja3d/garagem-${params.text('pane', 'destaques')}-${form}.webp`;
  if (picture) offerPicture(name, picture, STILL_QUALITY);
}

/**
 * The garage opens at the pane to fly from, which is the target itself unless from is given. Car,
 * neon, framing and part are all set before go, so the flight starts with the stage complete.
 */
async function open(params: SceneParams, host: HTMLElement): Promise<ShopGarage> {
  const pane = params.text<ShopPane>('pane', 'destaques');
  const start = params.text<ShopPane>('from', pane);
  const options = { quality: params.text<RenderTier>('quality', 'high'), calm: start === pane, photo: false };
  const opened = await ShopGarage.create(host, options, start);
  if (!opened) throw new Error('The showroom did not open.');
  if (params.text('car', '') !== 'none') {
    // dressedCar builds the model without waiting for anything, so its loaders have to be finished
    // first.
    await Promise.all([loadSimplifier(), loadUniqueParts(), loadGapcamParts()]);
    opened.useCar(dressedCar(params), 'car');
    const neon = params.text('neon', '');
    // One parameter serves as both id and colour: ff8800 is kept as text and also read as
    // 0xff8800, so it must be hexadecimal without a leading sign.
    if (neon) opened.setNeon({ id: neon, hex: Number.parseInt(neon, 16) });
  }
  // The sheet's framing wins over the slot. The slot is on by default, so slot has to be switched
  // off to leave the stage unframed.
  if (params.flag('sheet')) opened.focus(besideSheet());
  else if (params.flag('slot', true)) opened.stage(usualSlot(pane));
  const part = params.text('part', '');
  if (part) opened.preview(part);
  opened.go(pane);
  return opened;
}

export default {
  about:
    'The showroom behind the shop: pane, car (none for the cloth) with any field of its look, part (tried on), sheet, ' +
    'slot, neon (a colour), quality, files (offer the still), and from with at (seconds into the flight from that pane)',
  reusable: true,
  async show(params) {
    installWorldBend();
    clock ??= new BenchClock();
    garage?.dispose();
    const host = emptyPage();
    garage = await clock.runUntil(open(params, host));
    if (params.flag('files')) garage.whenDrawn(() => offerStill(params, host));
    // For a flight, at is turned into frames at 60 a second: the default 0.4 gives 24, which stops
    // the car midway. Without from, the five frames at rest are run.
    const frames = params.text('from', '') ? Math.round(60 * params.number('at', 0.4)) : FRAMES_AT_REST;
    for (let frame = 0; frame < frames; frame++) await clock.frame();
    return { view: garage.debugView(), walking: garage.walking, ...garage.stats() };
  },
} satisfies Scene;
