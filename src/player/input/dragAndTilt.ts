/** The two analog ways to steer on a phone: dragging a thumb along a rail, and tilting the phone like a wheel. */
import { clamp } from '@/base/maths';
import type { InputHub } from './InputHub';

const RAIL = { pageShare: 0.16, widestHalfPx: 110, deadZone: 0.08, halfHeightPx: 3, knobRadiusPx: 26 } as const;
const TILT = { fullLockDeg: 16, deadZoneDeg: 2.5 } as const;

export class DragRail {
  readonly zone: HTMLElement | null;
  readonly railEl: HTMLElement | null;
  readonly knobEl: HTMLElement | null;
  /** The pointer that owns the rail. */
  dragId: number | null = null;
  /** The middle of the rail, where the finger is, and half the rail's width. */
  dragStart = 0;
  dragX = 0;
  dragY = 0;
  halfWidth = 0;

  constructor(controls: HTMLElement) {
    this.zone = controls.querySelector('#steer-zone');
    this.railEl = controls.querySelector('.steer-rail');
    this.knobEl = controls.querySelector('.steer-knob');
  }
}

export class Tilt {
  /** Degrees; `tiltZero` is straight ahead, taken from the next reading when null. */
  tiltRaw = 0;
  tiltZero: number | null = null;
  /** A reading has arrived. Until then the arrows are on screen. */
  tiltOn = false;
  /** The screen's rotation at the last reading. */
  tiltAngle = Number.NaN;
  needle: HTMLElement | null = null;
  tiltShown = 0;
}

export function listenToDragRail(hub: InputHub): void {
  const { rail } = hub;
  const { zone } = rail;
  if (!zone) return;
  zone.addEventListener('pointerdown', (event) => {
    if (hub.mode !== 'drag') return;
    zone.setPointerCapture(event.pointerId);
    zone.classList.add('active');
    anchorRail(hub, event);
    dragOn(hub);
  });
  zone.addEventListener('pointermove', ({ pointerId, clientX }) => {
    if (pointerId !== rail.dragId) return;
    rail.dragX = clientX;
    dragOn(hub);
  });
  const release = (event: PointerEvent) => {
    if (event.pointerId === rail.dragId) releaseDragRail(hub);
  };
  zone.addEventListener('pointerup', release);
  zone.addEventListener('pointercancel', release);
}

function anchorRail({ rail, feel }: InputHub, event: PointerEvent): void {
  const halfWidth = Math.min(RAIL.pageShare * window.innerWidth, RAIL.widestHalfPx) / feel.scale;
  if (rail.railEl && halfWidth !== rail.halfWidth) rail.railEl.style.width = `${2 * halfWidth}px`;
  rail.halfWidth = halfWidth;
  rail.dragId = event.pointerId;
  rail.dragStart = rail.dragX = event.clientX;
  rail.dragY = event.clientY;
}

/** Steers by where the finger on the rail is, if there is one. */
export function dragOn(hub: InputHub): void {
  const { rail } = hub;
  const { dragX: x } = rail;
  if (rail.dragId === null) return;
  // Past its end the rail comes along, so that turning back answers at once.
  rail.dragStart = clamp(rail.dragStart, x - rail.halfWidth, x + rail.halfWidth);
  const value = clamp((x - rail.dragStart) / rail.halfWidth, -1, 1);
  hub.analog = Math.abs(value) < RAIL.deadZone ? 0 : value;
  moveTo(rail.railEl, rail.dragStart - rail.halfWidth, rail.dragY - RAIL.halfHeightPx);
  moveTo(rail.knobEl, x - RAIL.knobRadiusPx, rail.dragY - RAIL.knobRadiusPx);
}

function moveTo(element: HTMLElement | null, x: number, y: number): void {
  if (element) element.style.transform = `translate(${x}px, ${y}px)`;
}

export function releaseDragRail(hub: InputHub): void {
  hub.rail.dragId = null;
  hub.rail.zone?.classList.remove('active');
  if (hub.mode === 'drag') hub.analog = 0;
}

export function listenToTilt(hub: InputHub): void {
  hub.tilt.needle = hub.controls.querySelector('#tilt-meter > *');
  window.addEventListener('deviceorientation', ({ beta, gamma }) => {
    if (hub.mode === 'tilt' && beta !== null && gamma !== null) steerByTilt(hub, beta, gamma);
  });
  // Some phones give readings only when asked from within a tap, and an online race begins long after the last one.
  window.addEventListener('click', () => {
    if (hub.mode === 'tilt' && !hub.tilt.tiltOn) void askForReadings();
  });
}

async function askForReadings(): Promise<void> {
  const readings: object | undefined = globalThis.DeviceOrientationEvent;
  if (!readings || !('requestPermission' in readings) || typeof readings.requestPermission !== 'function') return;
  try {
    await readings.requestPermission();
  } catch {
    // The arrows stay, and the next tap asks again.
  }
}

function steerByTilt(hub: InputHub, frontBackDeg: number, leftRightDeg: number): void {
  const { tilt } = hub;
  const screenAngle = window.screen.orientation?.angle ?? 0;
  if (screenAngle === 90) tilt.tiltRaw = frontBackDeg;
  else tilt.tiltRaw = screenAngle === -90 || screenAngle === 270 ? -frontBackDeg : leftRightDeg;
  if (tilt.tiltZero === null || screenAngle !== tilt.tiltAngle) tilt.tiltZero = tilt.tiltRaw;
  tilt.tiltAngle = screenAngle;
  if (!tilt.tiltOn) hub.controls.classList.add('mode-tilt');
  tilt.tiltOn = true;

  const degrees = tilt.tiltRaw - tilt.tiltZero;
  hub.analog = Math.abs(degrees) < TILT.deadZoneDeg ? 0 : clamp((degrees * hub.feel.scale) / TILT.fullLockDeg, -1, 1);
  if (!tilt.needle || hub.analog === tilt.tiltShown) return;
  tilt.tiltShown = hub.analog;
  tilt.needle.style.transform = `translateX(${hub.analog * 100}%)`;
}
