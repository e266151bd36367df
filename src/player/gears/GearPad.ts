/** The two gear buttons among the touch controls. A thumb that lands between them shifts by the half that it hit. */
import { elById } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { onLangChange, tr } from '@/shell/text/texts';
import type { GearZone } from './GearRing';

const PRESSED_MS = 400;

export class GearPad {
  private readonly root = elById('gear-pad');
  private readonly up = elById('gp-up');
  private readonly down = elById('gp-dn');
  private releaseTimer?: ReturnType<typeof setTimeout>;
  private zone: GearZone = '';

  /** `onShift` gets 1 for up and −1 for down. */
  constructor(private readonly onShift: (direction: number) => void) {
    this.root.addEventListener('pointerdown', (event) => this.press(event));
    for (const type of ['pointerup', 'pointercancel', 'pointerleave']) {
      this.root.addEventListener(type, () => this.showPressed(null));
    }
    this.nameButtons();
    onLangChange(() => this.nameButtons());
  }

  /** The touch layout is fitted again whenever this attribute is written, so only a change writes it. */
  setInUse(inUse: boolean): void {
    const { dataset } = elById('controls');
    if (!inUse) delete dataset.gear;
    else if (!dataset.gear) dataset.gear = '1';
  }

  draw(zone: GearZone): void {
    if (zone !== this.zone) this.root.dataset.z = zone;
    this.zone = zone;
  }

  private press(event: PointerEvent): void {
    event.stopPropagation();
    event.preventDefault();
    const { top, height } = screenBox(this.root);
    const button = [this.up, this.down].find((candidate) => event.composedPath().includes(candidate));
    const up = button ? button === this.up : event.clientY < top + height / 2;
    this.showPressed(up ? this.up : this.down);
    this.onShift(up ? 1 : -1);
  }

  private showPressed(button: HTMLElement | null): void {
    this.up.classList.toggle('pressed', button === this.up);
    this.down.classList.toggle('pressed', button === this.down);
    clearTimeout(this.releaseTimer);
    if (button) this.releaseTimer = setTimeout(() => this.showPressed(null), PRESSED_MS);
  }

  private nameButtons(): void {
    this.root.setAttribute('aria-label', tr('ctl.g.aria'));
    this.up.setAttribute('aria-label', tr('ctl.k.gearUp'));
    this.down.setAttribute('aria-label', tr('ctl.k.gearDown'));
  }
}
