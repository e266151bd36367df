/** Lays the 3D road under the track of levels, keeps it there through every redraw, and clears it away. */
import { elById } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText } from '@/base/storage';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { PAINTS } from '@/cars/cosmetics/paints';
import { paintOf } from '@/cars/look/carLook';
import { pauseThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { isLite } from '@/core/graphics/GraphicsState';
import { stageOptions } from '@/scenery/stages/stageOptions';
import type { ClaimedCell, PassRoad3d } from './PassRoad3d';
import './road.lazy.css';

/** "on" lays the road on weak devices too. */
const FORCE_KEY = 'corvena.passRoad';
/** The road has faded in by then. */
const SHOWN_MS = 320;
const BAKE_MS = { first: 12_000, every: 8000 } as const;

/** Whether this device is spared the 3D of the passes. */
export function passStageWeak(game: Game): boolean {
  return isLite(game) && readText(FORCE_KEY) !== 'on';
}

const carOf = ({ player }: Game) => (player.slot.want ? null : player.model);

export class RoadUnderTrack {
  private road: PassRoad3d | null = null;
  private host: HTMLElement | null = null;
  /** Counts the loads and the clearings: a road that comes too late is thrown away. */
  private turn = 0;
  private loading = false;
  private attachedAt = 0;
  /** The lights come on once for each opening of the screen. */
  private fresh = true;
  private bakedKey = '';
  private readonly sizes = new ResizeObserver(() => this.fit());

  constructor(private readonly game: Game) {
    setTimeout(() => void this.bakeAhead(), BAKE_MS.first);
  }

  get covers(): boolean {
    return this.road !== null && performance.now() - this.attachedAt > SHOWN_MS;
  }

  startFresh(): void {
    this.fresh = true;
  }

  /** After every drawing of the levels. */
  sync(): void {
    if (passStageWeak(this.game)) return;
    this.host ??= mountMarkup(html`<div class="pr3d" aria-hidden="true"></div>`);
    if (this.road) this.attach(this.road);
    else {
      trackWrap()?.prepend(this.host);
      this.fit();
      if (!this.loading) void this.load(this.host);
    }
  }

  celebrate(cells: readonly ClaimedCell[]): void {
    if (cells.length > 0) this.road?.celebrate(cells);
  }

  drop(): void {
    if (!this.host) return;
    this.turn++;
    this.loading = false;
    this.sizes.disconnect();
    this.road?.dispose();
    this.road = null;
    this.host.remove();
    this.host = null;
    trackWrap()?.classList.remove('road-on');
    pauseThumbs(false);
  }

  private async load(host: HTMLElement): Promise<void> {
    const { game } = this;
    const turn = ++this.turn;
    this.loading = true;
    const module = await import('./PassRoad3d').catch(() => null);
    const road = turn === this.turn && module ? await module.PassRoad3d.create(host, this.options()) : null;
    if (turn !== this.turn || game.hud.current !== 'pass') {
      road?.dispose();
      return;
    }
    this.loading = false;
    this.road = road;
    if (!road) return;
    this.attachedAt = performance.now();
    this.attach(road);
  }

  private options() {
    const { look } = this.game;
    return {
      ...stageOptions(),
      paint: colorEntry(PAINTS, paintOf(look, CAR_SPECS[look.model]?.fixedPaint)).hex,
      car: () => carOf(this.game),
      carKey: JSON.stringify(look),
    };
  }

  /** Two 3D jobs at once would disturb each other, so no pictures of cars are made ahead meanwhile. */
  private attach(road: PassRoad3d): void {
    const wrap = trackWrap();
    if (!wrap || !this.host) return;
    wrap.prepend(this.host);
    wrap.classList.add('road-on');
    this.fit();
    pauseThumbs(true);
    const track = elById('pass-track');
    road.setTrack(track, this.fresh);
    this.fresh = false;
    this.sizes.disconnect();
    this.sizes.observe(track);
  }

  /** Exactly over the track. */
  private fit(): void {
    const track = document.getElementById('pass-track');
    if (!track || !this.host) return;
    const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = track;
    const box = { left, top, width, height };
    for (const [side, px] of Object.entries(box)) this.host.style.setProperty(side, `${px}px`);
    this.road?.requestLayout();
  }

  /** The car is baked while the lobby is quiet, so that the road has it at once. */
  private async bakeAhead(): Promise<void> {
    const { game } = this;
    const car = carOf(game);
    const key = JSON.stringify(game.look);
    const isQuiet = game.state === 'menu' && game.hud.current !== 'pass' && !document.hidden;
    if (car && isQuiet && key !== this.bakedKey && !passStageWeak(game)) {
      this.bakedKey = key;
      // Without it, the road bakes the car itself.
      await import('@/cars/lite/liteCar').then(({ liteCar }) => liteCar(car, key)).catch(() => null);
    }
    setTimeout(() => void this.bakeAhead(), BAKE_MS.every);
  }
}

const trackWrap = () => document.querySelector<HTMLElement>('#pass-body .track-wrap');
