/** The ring beside the speed: the gear in the middle, the revs around it, and a green window for the next shift. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { clamp } from '@/base/maths';
import { CUT_RPM, type Gearbox } from './Gearbox';

/** Shift up now, shift down, the engine cuts, on the limiter. */
export type GearZone = 'go' | 'low' | 'cut' | 'lim' | '';

const RADIUS = 19;
const CIRCLE = 2 * Math.PI * RADIUS;
/** The dial is open at the bottom, and starts at a quarter of the revs. */
const DIAL = { length: 0.75 * CIRCLE, fromRpm: 0.25, fillSteps: 80 } as const;
const POP_MS = 900;

function ringFrac(rpm: number): number {
  return clamp((rpm - DIAL.fromRpm) / (1 - DIAL.fromRpm), 0, 1);
}

/** `from` and `to` are shares of the dial. */
function drawArc(circle: Element, from: number, to: number): void {
  circle.setAttribute('stroke-dasharray', `${(Math.max(0, to - from) * DIAL.length).toFixed(2)} ${CIRCLE.toFixed(2)}`);
  circle.setAttribute('stroke-dashoffset', (-from * DIAL.length).toFixed(2));
}

export class GearRing {
  private readonly root = elById('hud-gear');
  private readonly number = elById('hg-n');
  private readonly shiftWindow = elById('hg-win');
  private readonly fill = elById('hg-fill');
  private readonly label = elById('hg-pop');
  private popTimer?: ReturnType<typeof setTimeout>;
  private readonly drawn = { gear: -1, windowFrom: -1, fill: -1, zone: '' as GearZone };

  constructor() {
    drawArc(elById('hg-track'), 0, 1);
    drawArc(elById('hg-red'), ringFrac(CUT_RPM), 1);
  }

  /** In use, the ring keeps its room even while unlit, so that the speed does not jump at the start. */
  setInUse(inUse: boolean): void {
    setShown(this.root, inUse);
    elById('hud').classList.toggle('has-gear', inUse);
  }

  setLit(lit: boolean): void {
    this.root.classList.toggle('is-lit', lit);
  }

  draw(box: Gearbox, zone: GearZone, hint: boolean): void {
    const { drawn, root } = this;
    const windowFrom = hint ? ringFrac(box.upOk()) : 1;
    const fill = Math.round(ringFrac(box.rpm) * DIAL.fillSteps) / DIAL.fillSteps;
    if (box.gear !== drawn.gear) setText(this.number, String(box.gear + 1));
    if (windowFrom !== drawn.windowFrom) drawArc(this.shiftWindow, windowFrom, ringFrac(CUT_RPM));
    if (fill !== drawn.fill) drawArc(this.fill, 0, fill);
    if (zone !== drawn.zone) root.dataset.z = zone;
    root.classList.toggle('is-top', box.gear === box.gears - 1);
    drawn.gear = box.gear;
    drawn.windowFrom = windowFrom;
    drawn.fill = fill;
    drawn.zone = zone;
  }

  /** A word about the last shift. Its markup is new each time, which is what starts its animation again. */
  pop(style: 'ok' | 'no', text: string, suffix = ''): void {
    const { label } = this;
    setHtml(label, html`<span>${text}${suffix && html`<small>${suffix}</small>`}</span>`);
    label.className = `hg-pop is-${style}`;
    clearTimeout(this.popTimer);
    this.popTimer = setTimeout(() => setShown(label, false), POP_MS);
  }
}
