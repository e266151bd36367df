/** The career's place in the running game: the attempt that is driven, and the map while it is shown. */
import type { GameRenderer } from '@/render/GameRenderer';
import type { CarreiraTentativa } from './careerAttempt';

/** What takes the place of the whole picture while it is shown. */
export interface MapView {
  /** Moves it by `dt` seconds, and answers whether it has to be drawn again. */
  frame(dt: number): boolean;
  render(renderer: GameRenderer): void;
}

export class CareerRun {
  /** Null outside the career. Only `crBegin` and `crEnd` set it. */
  crStart: CarreiraTentativa | null = null;
  crMap: MapView | null = null;

  /** On the number of cars. */
  get crTraffic(): number {
    return this.crStart?.fase.transito ?? 1;
  }

  get crPolice(): boolean {
    return this.crStart?.policia.modo !== 'sem';
  }

  /** On the wait for the next patrol. */
  get crPoliceMul(): number {
    return this.crStart?.policia.spawnMul ?? 1;
  }

  /** On how long a pursuit lasts. */
  get crPursuitMul(): number {
    return this.crStart?.fase.policia.duracao ?? 1;
  }
}
