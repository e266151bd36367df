/** The reel of the prize wheel: a row of tiles that slides under a marker, ticking, and stops. A press stops it at once. */
import { html, setHtml } from '@/base/dom/html';
import { nextFrame, sleep } from '@/base/frames';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { motionCalm } from '@/shell/menu/motionGates';
import type { WheelPrize } from './spinRecords';
import { fillerPrize, tileHtml, wheelTile } from './wheelTiles';

const SLIDE = { seconds: 4.6, easing: 'cubic-bezier(0.08, 0.72, 0.12, 1)', landedMs: 4750, calmMs: 400 } as const;
/** The tile that wins, among so many. At rest there are fewer, which still reach past both sides of a wide screen. */
const TILES = { count: 46, winner: 38, idle: 24, idleCentre: 11 } as const;
/** The marker stops this much off the tile's middle at most, in widths of a tile. */
const JITTER = 0.3;
/** In pixels a millisecond: from here on a tick cannot sound faster. */
const FASTEST = 3;

/** The others of several prizes pass by just before the winner. */
function placeOfOther(nth: number): number {
  return TILES.winner - 1 - 2 * nth - (nth > 4 ? 1 : 0);
}

export class WheelReel {
  /** @param onTick hears how fast the tiles pass, 0 to 1 */
  constructor(
    private readonly list: HTMLElement,
    private readonly window: HTMLElement,
    private readonly onTick: (pace: number) => void,
  ) {}

  /** Nothing has been won yet. */
  idle(): void {
    this.fill(Array.from({ length: TILES.idle }, fillerPrize));
    this.centre(TILES.idleCentre, 0);
  }

  /** Resolves once the best of them stands under the marker. Answers its tile. */
  async spin(best: WheelPrize, others: readonly WheelPrize[]): Promise<HTMLElement> {
    const prizes = Array.from({ length: TILES.count }, fillerPrize);
    for (const [nth, prize] of others.entries()) prizes[placeOfOther(nth)] = prize;
    prizes[TILES.winner] = best;
    this.fill(prizes);
    if (motionCalm()) {
      this.centre(TILES.winner, 0);
      await sleep(SLIDE.calmMs);
    } else await this.slide();
    const winner = this.list.children[TILES.winner] as HTMLElement;
    winner.classList.add('won');
    scanThumbs(winner);
    return winner;
  }

  private fill(prizes: readonly WheelPrize[]): void {
    this.list.style.transition = 'none';
    this.list.style.transform = 'none';
    setHtml(this.list, html`${prizes.map((prize) => tileHtml(wheelTile(prize)))}`);
  }

  /** The list starts at the marker, whatever the width of the screen. */
  private centre(index: number, jitter: number): void {
    const tile = this.list.children[index] as HTMLElement;
    this.list.style.transform = `translateX(${-tile.offsetLeft - tile.offsetWidth * (0.5 + jitter)}px)`;
  }

  private async slide(): Promise<void> {
    const { list, window } = this;
    const sliding = new AbortController();
    const pressed = new Promise<void>((resolve) => {
      window.addEventListener('pointerdown', () => resolve(), { signal: sliding.signal });
      const onKey = ({ key, repeat }: KeyboardEvent) => key === 'Enter' && !repeat && resolve();
      document.addEventListener('keydown', onKey, { signal: sliding.signal });
    });
    // Reading the width lays the new tiles out, so that they start from rest.
    if (window.clientWidth > 0) list.style.transition = `transform ${SLIDE.seconds}s ${SLIDE.easing}`;
    this.centre(TILES.winner, (2 * Math.random() - 1) * JITTER);
    void this.tickAlong(sliding.signal);
    await Promise.race([sleep(SLIDE.landedMs), pressed]);
    sliding.abort();
    list.style.transition = 'none';
  }

  private async tickAlong(signal: AbortSignal): Promise<void> {
    const { list } = this;
    const [first, second] = [...list.children] as HTMLElement[];
    const pitch = second.offsetLeft - first.offsetLeft;
    const firstEdge = first.offsetLeft + (first.offsetWidth - pitch) / 2;
    let last: { at: number; x: number; index: number } | null = null;
    while (!signal.aborted) {
      const at = performance.now();
      const x = -new DOMMatrixReadOnly(getComputedStyle(list).transform).m41;
      const index = Math.floor((x - firstEdge) / pitch);
      if (last && index !== last.index) {
        this.onTick(Math.min(1, Math.abs(x - last.x) / Math.max(1, at - last.at) / FASTEST));
      }
      last = { at, x, index };
      await nextFrame();
    }
  }
}
