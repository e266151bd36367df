/** The small meter beside the nitro bar that counts a drift's seconds, and then the nitro that it earns. */
import type { PlayerCar } from '../PlayerCar';
import { driftK } from './driftAssist';
import { DRIFT_TUNING } from './driftTuning';

const METER = { fromSeconds: 0.25, fromBank: 0.002, lingerMs: 1000, fillStep: 0.001 } as const;

export class DriftMeter {
  private readonly element = document.createElement('div');
  private readonly label = document.createElement('b');
  private readonly fill = document.createElement('i');
  /**
   * In the past from the outset, so the meter stays hidden until a drift is worth showing.
   */
  private shownUntilMs = -Infinity;
  /** What the page shows, so that it is only written to on a change. */
  private readonly drawn = { on: false, earn: false, paying: false, count: -1, fill: -1 };

  constructor() {
    const bar = document.createElement('span');
    this.element.className = 'drift-hud';
    this.element.setAttribute('aria-hidden', 'true');
    this.label.className = 'drift-hud-l';
    bar.className = 'drift-hud-bar';
    bar.append(this.fill);
    this.element.append(this.label, bar);
    // Without a nitro bar on the page the meter goes straight into the body.
    (document.getElementById('boost-bar')?.parentElement ?? document.body).append(this.element);
  }

  /** `car` is null while no drift assist drives. */
  update(car: PlayerCar | null, nowMs: number): void {
    // Once nothing is worth showing, or `car` is null, the last drawn values stay up for the
    // lingering second; the class below is still checked on each call.
    if (car && isWorthShowing(car)) {
      this.shownUntilMs = nowMs + METER.lingerMs;
      this.draw(car);
    }
    this.setClass('on', nowMs < this.shownUntilMs);
  }

  private draw(car: PlayerCar): void {
    const { drawn } = this;
    const { driftBank, driftEarned, driftTime } = car.driftAssist;
    const earning = driftTime >= DRIFT_TUNING.scoreMin || driftEarned > 0;
    // Rounding to whole units first limits how often the text changes: 1.24 s gives 12 and reads
    // "1,2 s", and 0.07 earned gives 7 and reads "+7%".
    const count = Math.round(earning ? 100 * driftEarned : 10 * driftTime);
    // The same count can mean tenths of a second or percent, so a change of mode has to redraw the
    // label too.
    if (count !== drawn.count || earning !== drawn.earn) {
      drawn.count = count;
      this.label.textContent = earning ? `DRIFT +${count}%` : `DRIFT ${Math.floor(count / 10)},${count % 10} s`;
    }
    this.setClass('earn', earning);
    this.setClass('paying', !car.boosting && driftBank > METER.fromBank);

    const fill = earning ? driftEarned / DRIFT_TUNING.scoreCap : driftTime / DRIFT_TUNING.scoreMin;
    // The comparison is with the last fill written, not the last one seen, so slow growth adds up
    // until it is drawn.
    if (Math.abs(fill - drawn.fill) < METER.fillStep) return;
    drawn.fill = fill;
    this.fill.style.transform = `scaleX(${fill.toFixed(3)})`;
  }

  private setClass(name: 'on' | 'earn' | 'paying', on: boolean): void {
    if (this.drawn[name] === on) return;
    this.drawn[name] = on;
    this.element.classList.toggle(name, on);
  }
}

function isWorthShowing(car: PlayerCar): boolean {
  const { driftBank, driftTime } = car.driftAssist;
  // Nitro still in the bank keeps the meter up after the slide itself has ended.
  return (driftK(car) > 0 && driftTime > METER.fromSeconds) || driftBank > METER.fromBank;
}
