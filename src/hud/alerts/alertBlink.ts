/**
 * Blinks the police alerts red and blue. A timer that flips a class repaints four times a second; an endless CSS
 * animation would keep the page's compositor busy on every frame of the pursuit.
 */
import { elById, isUnhidden } from '@/base/dom/elements';

const PHASE_MS = 225;
const BLUE = 'gf-azul';

class PoliceBlinker {
  private on = false;
  private startedAt = 0;
  private timer = 0;

  constructor(
    private readonly element: Element,
    private readonly isActive: () => boolean,
  ) {}

  sync(): void {
    if (this.isActive() === this.on) return;
    this.on = !this.on;
    this.startedAt = performance.now();
    window.clearTimeout(this.timer);
    if (this.on) this.tick();
    else this.element.classList.remove(BLUE);
  }

  /** The phase follows the clock, so a late timer does not shift the rhythm. */
  private readonly tick = (): void => {
    const elapsedMs = performance.now() - this.startedAt;
    const phase = Math.floor(elapsedMs / PHASE_MS);
    this.element.classList.toggle(BLUE, phase % 2 === 1);
    this.timer = window.setTimeout(this.tick, (phase + 1) * PHASE_MS - elapsedMs);
  };
}

export function installAlertBlink(): void {
  const hud = elById('hud');
  const pursuit = elById('pursuit');
  const rearAlert = elById('rear-alert');
  const onScreen = (element: Element): boolean => isUnhidden(hud) && isUnhidden(element);
  const blinkers = [
    new PoliceBlinker(pursuit, () => onScreen(pursuit)),
    new PoliceBlinker(rearAlert, () => onScreen(rearAlert) && rearAlert.classList.contains('police')),
  ];
  const syncAll = (): void => {
    for (const blinker of blinkers) blinker.sync();
  };
  const observer = new MutationObserver(syncAll);
  for (const element of [hud, pursuit, rearAlert]) {
    observer.observe(element, { attributes: true, attributeFilter: ['class'] });
  }
  syncAll();
}
