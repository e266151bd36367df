// Prizes being won: the reveal of a vault or a gift, and the containers' hall with one container being opened. The clock
// is turned on to the moment asked for, since a machine without a GPU would never get there in time.
import { html, setHtml, trustedMarkup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { ContainersPanel } from '@/economy/containers/ContainersPanel';
import { cxIconSvg } from '@/economy/containers/containerIcons';
import type { ContainerRecord, ContainerTier } from '@/economy/containers/containerRecords';
import { PANEL_PARTS, renderContainers } from '@/economy/containers/containersView';
import { playOpen } from '@/economy/containers/openingStage';
import { GEM_ICON_HTML } from '@/economy/currency';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { studiosAlive } from '@/render/stage/Studio3D';
import { ContainerRoom3d } from '@/scenery/stages/ContainerRoom3d';
import * as reveal3d from '@/scenery/stages/prize/prizeReveal';
import * as revealStill from '@/scenery/stages/prize/stillReveal';
import type { PrizeModel, StageIntro, StageSpec } from '@/scenery/stages/rewardStage';
import { a11yState, setA11y } from '@/shell/a11y/a11yState';
import type { Scene, SceneParams } from '../../scene';
import '@/shell/page/pageStyles';
import '@/economy/containers/containersPanel.lazy.css';
import '@/economy/trunk/trunk.lazy.css';

/**
 * Plays a prize reveal or the containers' hall on a page emptied for it. `show` prepares the page,
 * the clock and the motion and photo settings, then hands over to `showHall`, to `showPrize`, or
 * to `leftBy`, which repeats a visit and counts the studios alive after each. Settings come before
 * the handover because both routes read them from `a11yState`. The single showings skip ahead by
 * raising `clock.aheadMs` once an animation has begun, and then let a few frames pass so that the
 * jump is drawn.
 */
const TIERS: readonly ContainerTier[] = ['mochila', 'caixote', 'container', 'cheio'];
const NAMES = { mochila: 'Mochila', caixote: 'Caixote', container: 'Container', cheio: 'Container cheio' } as const;
const RARITIES = { mochila: 'comum', caixote: 'raro', container: 'épico', cheio: 'lendário' } as const;

/** The hall's last change is drawn by then. */
const SETTLED_FRAMES = 60;

/**
 * Shared by the two patched functions and by the scenes that skip ahead: `aheadMs` is how far the
 * page's time runs before the real one.
 */
const clock = { aheadMs: 0, installed: false };

/**
 * Shifts `performance.now` and the frame timestamps by the same amount, so code that compares the
 * two sees no gap. `Date.now` and timers keep real time. The flag matters: patching twice would
 * wrap the first patch and add `aheadMs` twice.
 */
function installClock(): void {
  if (clock.installed) return;
  clock.installed = true;
  // The method needs its `performance` object and throws when called without it, hence the bind.
  const now = performance.now.bind(performance);
  const request = requestAnimationFrame;
  performance.now = () => now() + clock.aheadMs;
  // The offset is read when the frame fires, not when it is requested, so a jump also reaches
  // callbacks that are already waiting.
  window.requestAnimationFrame = (callback) => request((at) => callback(at + clock.aheadMs));
}

const frames = async (count: number) => {
  for (let n = 0; n < count; n++) await new Promise((drawn) => requestAnimationFrame(drawn));
};

/**
 * Tests before the first wait, so a condition that already holds costs no frame. There is no time
 * limit: a condition that never comes true keeps the scene waiting.
 */
async function until(test: () => boolean): Promise<void> {
  while (!test()) await frames(1);
}

function record(r: ContainerTier, n: number, still: boolean): ContainerRecord {
  // The place decides the state, so a full hall shows ready, opening, idle and ready side by side.
  // With `still` they are all idle.
  const state = still ? 'idle' : (['ready', 'opening', 'idle', 'ready'] as const)[n % 4];
  const contents = { gold: 300 * (n + 1), alt: 200, options: [{ id: 'rim-star5', name: 'Roda Estrela' }] };
  // The id follows the place in TIERS, and `showHall` builds the same id again to name the
  // container to open: 'container' is c2.
  return {
    id: `c${n}`,
    r,
    name: NAMES[r],
    rarity: RARITIES[r],
    state,
    left: 5_400_000,
    total: 14_400_000,
    from: '',
    contents,
  };
}

async function showHall(params: SceneParams): Promise<unknown> {
  const room =
    mountMarkup(html`<div class="support cx-room go"><div class="cx-room-scene"></div><div class="cx-room-ui">
    <header><h1>Containers</h1></header><div class="cx-room-mount cx-panel"></div></div></div>`);
  const body = room.querySelector<HTMLElement>('.cx-room-mount');
  const scene = room.querySelector<HTMLElement>('.cx-room-scene');
  if (!body || !scene) return;
  // Only `account` and `audio` exist on this object. The cast hides that from the type checker, so
  // panel code that reads another member of Game finds undefined here.
  const panel = new ContainersPanel({ account: { user: { name: 'Ana', gold: 900 } }, audio: {} } as Game);
  panel.el = body;
  panel.list = TIERS.slice(0, params.number('full', 4)).map((r, n) => record(r, n, params.flag('still')));
  panel.stamp = Date.now();
  setHtml(body, PANEL_PARTS);
  const { reduceMotion: calm, photo } = a11yState;
  const visits = params.number('visits', 0);
  // Repeated visits end here: each creates the hall, renders the containers into it, draws three
  // frames and disposes it. `tier` and `at` play no part.
  if (visits > 0) {
    return leftBy(visits, async () => {
      panel.room3d = await ContainerRoom3d.create(scene, { quality: 'high', calm, photo });
      renderContainers(panel);
      await frames(3);
      panel.room3d?.dispose();
    });
  }
  const hall = await ContainerRoom3d.create(scene, { quality: 'high', calm, photo });
  panel.room3d = hall;
  // Set before the containers are rendered, so the first rendering already sees whether there is a
  // 3D hall.
  panel.ready3d = hall ? 'yes' : 'no';
  room.classList.add(hall ? 'gl-on' : 'no-gl');
  renderContainers(panel);
  await frames(4);
  const tier = params.text<ContainerTier | ''>('tier', '');
  if (tier) {
    const items = [
      { kind: 'gold' as const, amount: 450 },
      { kind: 'item' as const, id: 'rim-star5', name: 'Roda Estrela', cat: 'rim', tk: true },
    ];
    // The id has to belong to a container in the list: with full=2 there are just c0 and c1, so
    // tier=container would name one that was not put there.
    playOpen(panel, { r: tier, name: NAMES[tier], rarity: RARITIES[tier], items }, `c${TIERS.indexOf(tier)}`);
    // Raised after the opening has started, so that its own time moves on. A jump made earlier
    // would merely shift the start.
    clock.aheadMs += 1000 * params.number('at', 1.2);
    await frames(3);
  }
  if (!hall || !params.flag('still')) return hall?.stats;
  // The first wait lets late changes be drawn. The count is then taken as a plain number, and what
  // the second wait adds to it is what the hall draws while nothing moves.
  await frames(SETTLED_FRAMES);
  const { draws } = hall.stats;
  await frames(SETTLED_FRAMES);
  return { ...hall.stats, drawsWhileStill: hall.stats.draws - draws };
}

/** What each visit leaves on the GPU. */
async function leftBy(visits: number, visit: () => Promise<void>): Promise<ReturnType<typeof studiosAlive>[]> {
  const left = [];
  for (let n = 0; n < visits; n++) {
    // Awaited one at a time, so the count below belongs to a visit that has ended.
    await visit();
    left.push(studiosAlive());
  }
  return left;
}

/** The parcel opens over a sheet, and there is time enough to take its picture. */
function sheetToOpen(): StageIntro {
  const rows = ['1.500 diamantes', 'VIP por 30 dias', '1 carro dourado'].map(
    (row) => html`<li class="row gift-row">${row}</li>`,
  );
  const sheet = mountMarkup(html`<div class="support"><div class="dialog"><h2>Pacote</h2><ul>${rows}</ul></div></div>`);
  const panel = sheet.firstElementChild as HTMLElement;
  // Both times say ten minutes, one as a length and one as a moment. The moment comes from
  // `Date.now`, which the patched clock leaves alone, so skipping ahead does not bring it closer
  // by that measure.
  return {
    sheet,
    panel,
    rows: [...panel.querySelectorAll<HTMLElement>('li')],
    ms: 600_000,
    until: Date.now() + 600_000,
  };
}

function prizeSpec(params: SceneParams): StageSpec {
  const model = params.text('model', 'cofre_m') as PrizeModel;
  const { reduceMotion: calm, photo } = a11yState;
  const isGift = model === 'presente';
  const big = isGift ? html`Roda Estrela` : html`+1.300 <em>diamantes</em>`;
  const icon = isGift ? cxIconSvg('rim') : GEM_ICON_HTML;
  // Building the spec for a 'pacote' also mounts its sheet on the page, so a spec should be made
  // once per showing.
  const intro = model === 'pacote' ? sheetToOpen() : undefined;
  // The model picks the variant: 'presente' comes with 8 coins, no gems and an item picture, and
  // the others with 14 gems and no coins. 'cofre_l' differs from the rest of those only in colour.
  return {
    intro,
    model,
    color: isGift ? 0xb46cff : model === 'cofre_l' ? 0xffb02e : 0x5fe3ff,
    title: isGift ? 'Presente de Bia' : 'Diamantes',
    tag: isGift ? undefined : 'Compra confirmada',
    items: [{ icon, big, small: isGift ? 'Já está na sua garagem' : 'Saldo: 1.520 diamantes', kind: 'gems' }],
    gems: isGift ? 0 : 14,
    coins: isGift ? 8 : 0,
    itemSvg: isGift ? cxIconSvg('rim') : undefined,
    quality: 'high',
    calm,
    photo,
  };
}

async function winAndClose(spec: StageSpec): Promise<void> {
  // The promise is kept and awaited at the end, because the reveal closes after the click below.
  // Awaiting it here would stop the function before that click.
  const closed = reveal3d.playStage(spec);
  await until(() => document.querySelector('.st3-canvas') !== null);
  await frames(3);
  document.querySelector<HTMLElement>('.st3-go')?.click();
  await closed;
}

async function showPrize(params: SceneParams): Promise<void> {
  const { playStage } = params.flag('still') ? revealStill : reveal3d;
  // Not awaited, so the scene can move the clock and return while the reveal is still on the page.
  void playStage(prizeSpec(params));
  // One of the three signs is enough, so a still or a page without 3D gets past this wait as well
  // as a canvas does.
  await until(() => document.querySelector('.st3-canvas, .st3-still, .no-gl') !== null);
  await frames(4);
  clock.aheadMs += 1000 * params.number('at', 3.6);
  await frames(3);
}

export default {
  about:
    'Prizes: model, still, or hall=1 with full (containers), tier; at (seconds), calm, photo; visits (what they leave)',
  async show(params) {
    installWorldBend();
    installClock();
    document.documentElement.classList.remove('booting');
    document.body.classList.remove('booting');
    setA11y('motion', params.flag('calm') ? 'on' : 'off');
    setA11y('photo', params.flag('photo'));
    // The markup string is finished before the body is replaced, so the page's first svg is copied
    // from the old content into the new.
    setHtml(document.body, trustedMarkup(`<div id="app"></div>${document.querySelector('svg')?.outerHTML ?? ''}`));
    if (params.flag('hall')) return showHall(params);
    const visits = params.number('visits', 0);
    return visits > 0 ? leftBy(visits, () => winAndClose(prizeSpec(params))) : showPrize(params);
  },
} satisfies Scene;
