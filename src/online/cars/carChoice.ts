/** Chooses which of a room's cars are drawn: the nearest few, however many there are. */
import type { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';

/** Cars that are `listed` are built and may have names. */
export const MOST_CARS = { listed: 8, drawnLite: 4 } as const;
/** In the lite mode a choice stands for a while, and then another car must be clearly nearer to take a place. */
const STICKY = { forS: 1.5, byM: 15 } as const;
/** A car whose run has ended stays in sight for this long. */
const SHOWN_OUT_S = 1.5;
const BEHIND_ALL_OTHERS = 1e9;

export class CarChoice {
  /** The best first, by `ranks`. */
  readonly order: RemoteCar[] = [];
  readonly ranks: number[] = [];
  /** When the lite mode last chose, on the receive clock. */
  at = Number.NEGATIVE_INFINITY;
}

export function isGone({ outAt }: RemoteCar, clock: number): boolean {
  return outAt >= 0 && clock - outAt > SHOWN_OUT_S;
}

export function chooseCars(remotes: RemoteCars, myD: number): void {
  const { cars, choice, lite, rc } = remotes;
  const most = lite ? MOST_CARS.drawnLite : MOST_CARS.listed;
  rankCars(remotes, myD);
  const chooses = !lite || rc.t - choice.at >= STICKY.forS || missesCars(remotes);
  for (let place = 0; place < cars.length; place++) {
    const car = choice.order[place];
    car.listed = place < MOST_CARS.listed;
    if (chooses) car.drawn = place < most;
  }
  if (chooses) choice.at = rc.t;
}

/** By insertion, which needs no list and no function of its own. */
function rankCars({ cars, choice: { order, ranks }, lite, rc }: RemoteCars, myD: number): void {
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    let rank = Math.abs(car.showD - myD);
    if (lite && car.drawn) rank -= STICKY.byM;
    if (isGone(car, rc.t)) rank += BEHIND_ALL_OTHERS;
    let place = i;
    for (; place > 0 && ranks[place - 1] > rank; place--) {
      order[place] = order[place - 1];
      ranks[place] = ranks[place - 1];
    }
    order[place] = car;
    ranks[place] = rank;
  }
  order.length = ranks.length = cars.length;
}

/** A place has become free. */
function missesCars({ cars, rc }: RemoteCars): boolean {
  let shown = 0;
  for (let i = 0; i < cars.length; i++) if (cars[i].drawn && !isGone(cars[i], rc.t)) shown++;
  return shown < MOST_CARS.drawnLite;
}
