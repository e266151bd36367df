/** The steering wheel on the screen. It turns by exactly the finger's sweep around its hub, and springs back. */
import { html, type Markup, setHtml } from '@/base/dom/html';
import { screenBox } from '@/base/dom/screenBox';
import { booleanOr, numberIn } from '@/base/fields';
import { clamp } from '@/base/maths';
import { readRecord, writeJson } from '@/base/storage';
import { vibrate } from '@/shell/device';

const STORAGE_KEY = 'corvena.touchWheel';

export interface TouchWheelSettings {
  /** Percent of the usual size. */
  size: number;
  /** Degrees to turn for full steering. */
  rot: number;
  /** The wheel stays where it was left. */
  hold: boolean;
  haptic: boolean;
}

export const TOUCH_WHEEL_DEFAULTS: Readonly<TouchWheelSettings> = { size: 100, rot: 90, hold: false, haptic: true };

const TURN = { deadZoneDeg: 4, leastLockDeg: 30, mostLockDeg: 240, hubShare: 0.16, leastRadiusPx: 10 } as const;
const SPRING = { seconds: 0.065, restsBelowDeg: 0.4, longestStep: 0.1 } as const;
/** Each tick is armed again only some degrees away, so that a trembling thumb does not buzz. */
const TICKS = { centreMs: 6, offCentreDeg: 6, lockMs: 14, lockWithinDeg: 0.5, unlockBeyondDeg: 3 } as const;
const LOCK_MARK = { radius: 97, halfDeg: 7, leastDeg: 10, mostDeg: 180 } as const;
const DRAWN_STEPS_PER_DEG = 4;
const DEG = Math.PI / 180;

export function loadTouchWheel(): TouchWheelSettings {
  const raw = readRecord(STORAGE_KEY);
  return {
    size: Math.round(numberIn(raw.size, 70, 140, TOUCH_WHEEL_DEFAULTS.size)),
    rot: Math.round(numberIn(raw.rot, 45, 180, TOUCH_WHEEL_DEFAULTS.rot)),
    hold: booleanOr(raw.hold, TOUCH_WHEEL_DEFAULTS.hold),
    haptic: booleanOr(raw.haptic, TOUCH_WHEEL_DEFAULTS.haptic),
  };
}

export function saveTouchWheel(settings: TouchWheelSettings): void {
  writeJson(STORAGE_KEY, settings);
}

/** The path of the mark that shows where full steering is reached; `side` is −1 left, 1 right. */
function wheelLockArc(side: number, lockDeg: number): string {
  const { radius, halfDeg, leastDeg, mostDeg } = LOCK_MARK;
  const at = clamp(lockDeg, leastDeg, mostDeg);
  const point = (degrees: number): string =>
    `${(radius * Math.sin(side * degrees * DEG)).toFixed(1)} ${(-radius * Math.cos(degrees * DEG)).toFixed(1)}`;
  return `M${point(at - halfDeg)}A${radius} ${radius} 0 0 ${side > 0 ? 1 : 0} ${point(Math.min(mostDeg, at + halfDeg))}`;
}

function drawing(): Markup {
  return html`
    <svg viewBox="-100 -100 200 200" aria-hidden="true">
      <circle class="sw-track" r="${LOCK_MARK.radius}" />
      <path class="sw-lock sw-lock-l" /><path class="sw-lock sw-lock-r" />
    </svg>
    <div class="sw-rot" aria-hidden="true">
      <svg viewBox="-100 -100 200 200">
        <path class="sw-spoke" d="M-74-11-26-13-18 17-74 9z" /><path class="sw-spoke" d="M74-11 26-13 18 17 74 9z" />
        <path class="sw-spoke" d="M-14 22h28L8 74H-8z" />
        <circle class="sw-rim-shadow" r="80" /><circle class="sw-rim" r="80" /><circle class="sw-rim-hi" r="80" />
        <circle class="sw-hub" r="27" /><circle class="sw-hub-ring" r="21" /><text class="sw-logo" y="10">C</text>
        <path class="sw-mark" d="M-9-96H9L7-66H-7z" />
      </svg>
    </div>`;
}

export class TouchWheel {
  /** Degrees, positive to the right. */
  angle = 0;
  /** The steering feel's scale: the more sensitive, the less turning. */
  sensScale = 1;

  /** The pointer that holds the wheel, and the wheel's place on screen when it took hold. */
  private id: number | null = null;
  private cx = 0;
  private cy = 0;
  private radius = 0;
  /** The finger's last angle around the hub; null while it is inside the hub. */
  private lastA: number | null = null;
  /** How far a resting wheel is turned under the finger that holds it. */
  private restA: number | null = null;
  private wasSide = 0;
  private wasLock = false;
  private el: HTMLElement | null = null;
  private rot: HTMLElement | null = null;
  private drawn = Number.NaN;

  constructor(public settings = loadTouchWheel()) {}

  get touching(): boolean {
    return this.id !== null;
  }

  get maxDeg(): number {
    return clamp(this.settings.rot / (this.sensScale || 1), TURN.leastLockDeg, TURN.mostLockDeg);
  }

  /** The steering, −1 to 1. */
  get value(): number {
    const beyond = Math.abs(this.angle) - TURN.deadZoneDeg;
    return beyond > 0 ? Math.sign(this.angle) * Math.min(1, beyond / (this.maxDeg - TURN.deadZoneDeg)) : 0;
  }

  attach(element: HTMLElement): void {
    if (!element.querySelector('.sw-rot')) setHtml(element, drawing());
    this.el = element;
    this.rot = element.querySelector('.sw-rot');
    element.addEventListener('pointerdown', (event) => this.takeHold(element, event));
    element.addEventListener('pointermove', (event) => {
      if (event.pointerId === this.id) this.track(event);
    });
    for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
      element.addEventListener(type, (event) => {
        if (event.pointerId === this.id) this.endTouch();
      });
    }
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    this.paintLocks();
  }

  /** Springs back, draws, and answers the steering. */
  step(dt: number): number {
    if (!this.touching && !this.settings.hold) {
      this.angle *= Math.exp(-clamp(dt, 0, SPRING.longestStep) / SPRING.seconds);
      if (Math.abs(this.angle) < SPRING.restsBelowDeg) this.angle = 0;
    }
    this.draw();
    return this.value;
  }

  release(): void {
    if (this.id !== null && this.el?.hasPointerCapture(this.id)) this.el.releasePointerCapture(this.id);
    this.endTouch();
    this.rest();
  }

  /** Steers nothing until the finger that may hold it moves, or `wake` is called. */
  rest(): void {
    if (this.touching) this.restA ??= this.angle;
    if (!this.settings.hold) this.angle = 0;
    this.draw();
  }

  wake(): void {
    this.angle = this.restA ?? this.angle;
    this.restA = null;
  }

  paintLocks(): void {
    this.el?.querySelector('.sw-lock-l')?.setAttribute('d', wheelLockArc(-1, this.maxDeg));
    this.el?.querySelector('.sw-lock-r')?.setAttribute('d', wheelLockArc(1, this.maxDeg));
  }

  private takeHold(element: HTMLElement, event: PointerEvent): void {
    event.stopPropagation();
    event.preventDefault();
    if (this.touching) return;
    const { left, top, width, height } = screenBox(element);
    this.id = event.pointerId;
    this.cx = left + width / 2;
    this.cy = top + height / 2;
    this.radius = Math.max(TURN.leastRadiusPx, Math.min(width, height) / 2);
    // The spring has moved the wheel since the last touch, and that must not tick.
    this.noteTicks();
    this.track(event);
    element.classList.add('is-active');
    try {
      element.setPointerCapture(event.pointerId);
    } catch {
      // Moves over the wheel itself still arrive.
    }
  }

  private track({ clientX, clientY }: PointerEvent): void {
    this.wake();
    const dx = clientX - this.cx;
    const dy = clientY - this.cy;
    const before = this.lastA;
    this.lastA = Math.hypot(dx, dy) < TURN.hubShare * this.radius ? null : Math.atan2(dx, -dy) / DEG;
    if (before === null || this.lastA === null) return;
    const sweep = ((this.lastA - before + 540) % 360) - 180;
    this.angle = clamp(this.angle + sweep, -this.maxDeg, this.maxDeg);
    const tickMs = this.noteTicks();
    if (tickMs > 0 && this.settings.haptic) vibrate(tickMs);
  }

  /** Answers the length of the tick that the wheel has just passed, or 0. */
  private noteTicks(): number {
    const { wasSide, wasLock, maxDeg } = this;
    const turned = Math.abs(this.angle);
    if (turned <= TURN.deadZoneDeg) this.wasSide = 0;
    else if (turned > TICKS.offCentreDeg) this.wasSide = Math.sign(this.angle);
    if (turned >= maxDeg - TICKS.lockWithinDeg) this.wasLock = true;
    else if (turned < maxDeg - TICKS.unlockBeyondDeg) this.wasLock = false;

    if (wasSide !== 0 && this.wasSide !== wasSide) return TICKS.centreMs;
    return this.wasLock && !wasLock ? TICKS.lockMs : 0;
  }

  private endTouch(): void {
    this.id = this.lastA = this.restA = null;
    this.el?.classList.remove('is-active');
  }

  private draw(): void {
    const degrees = Math.round(this.angle * DRAWN_STEPS_PER_DEG) / DRAWN_STEPS_PER_DEG;
    if (degrees === this.drawn || !this.rot) return;
    this.drawn = degrees;
    this.rot.style.transform = `rotate(${degrees}deg)`;
  }
}
