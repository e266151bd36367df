/**
 * The manual gearbox as the player meets it. Keys, touch buttons and paddles only queue their presses; the gear
 * changes just before the car's step, and just after it the ring, the sound and the phone tell how the shift went.
 */
import type { Markup } from '@/base/dom/html';
import { mediaMatches, vibrate } from '@/shell/device';
import { tr, trHtml } from '@/shell/text/texts';
import { isTyping } from '../input/driveKeys';
import { isBound, setActionEnabled } from '../input/keyBindings';
import type { PadState } from '../input/pad/GamepadReader';
import type { PlayerCar } from '../PlayerCar';
import { cambioState, Gearbox } from './Gearbox';
import { GearPad } from './GearPad';
import { GearRing, type GearZone } from './GearRing';
import { gearCountOf, gearForSpeed } from './gearTables';
import { upshiftInstruction } from './gearTexts';
import { closeTut, GearTutorial, maybeTut } from './gearTutorial';

/** Below this, in m/s, the car stands and the box is in first. */
const STANDING_SPEED = 2;
const FIRST_GEAR_COUNT = 6;
const VIBRATION_MS = { shift: 8, perfect: 14, refused: 22 } as const;
const LIMITER = { warnAfterMs: 3500, longestSampleMs: 100 } as const;

export interface CambioHost {
  shift(direction: number, perfect: boolean): void;
  denied(): void;
  racing(): boolean;
  toast(message: Markup): void;
  /** `connected` is a pad or wheel that is ready to drive. */
  pad(): { connected: boolean; wheel: boolean };
}

export class CambioHud {
  readonly box = new Gearbox(FIRST_GEAR_COUNT);
  /** The player shifts; sees hints for it; has the touch buttons for it. */
  active = false;
  hint = true;
  touch = false;
  /** The car that the number of gears was taken from. */
  model = '';
  /** The race is running, so the ring may show. */
  vis = false;

  /** Presses that wait for the next step. */
  pendUp = 0;
  pendDown = 0;
  /** The box has been put in the gear that suits the car's speed. */
  seeded = false;
  /** How this step's shift went, and the perfect upshifts in a row. */
  lastPerfect = false;
  lastDenied = false;
  streak = 0;
  /** The revs at the last upshift, whether the engine was on its limiter, and whether the moment was right. */
  readonly upshift = { rpm: 0, limiter: false, perfect: false };

  /** Time on the limiter since the last shift, and when it was last looked at. */
  limMs = 0;
  limAt = 0;
  stuckWarned = false;

  readonly ring = new GearRing();
  readonly pad = new GearPad((direction) => queueShift(this, direction));
  readonly tutorial = new GearTutorial();

  constructor(readonly on: CambioHost) {
    addEventListener('keydown', (event) => onKeyDown(this, event));
  }
}

function queueShift(cambio: CambioHud, direction: number): void {
  if (direction > 0) cambio.pendUp++;
  else cambio.pendDown++;
}

function onKeyDown(cambio: CambioHud, event: KeyboardEvent): void {
  if (!cambio.active || event.repeat || isTyping(event) || !cambio.on.racing()) return;
  const direction = Number(isBound('gearUp', event.code)) - Number(isBound('gearDown', event.code));
  if (direction === 0) return;
  event.preventDefault();
  queueShift(cambio, direction);
}

export function setCambioAvailable(available: boolean): void {
  setActionEnabled('gearUp', available);
  setActionEnabled('gearDown', available);
}

export function configureCambio(
  cambio: CambioHud,
  options: Pick<CambioHud, 'active' | 'hint' | 'touch' | 'model'>,
): void {
  const { active, model } = options;
  cambio.active = active;
  cambio.hint = options.hint;
  cambio.touch = options.touch && mediaMatches('(pointer: coarse)');
  if (model !== cambio.model) cambio.box.setGears(gearCountOf(model));
  cambio.model = model;
  if (!active) {
    cambioState.on = cambio.seeded = false;
    cambio.box.reset();
  }
  cambio.ring.setInUse(active);
  cambio.pad.setInUse(active && cambio.touch);
  draw(cambio);
}

/** The car shifts by itself again. */
export function detachGearbox(cambio: CambioHud, car: PlayerCar): void {
  car.gearbox = null;
  cambioState.on = cambio.seeded = false;
  cambio.pendUp = cambio.pendDown = 0;
}

export function beforeCarStep(cambio: CambioHud, car: PlayerCar, { gear: presses }: PadState): void {
  if (!cambio.active) {
    detachGearbox(cambio, car);
    return;
  }
  const { box } = cambio;
  car.gearbox = box;
  seedGear(cambio, car.speed);
  box.step(car.speed);
  shiftUp(cambio, cambio.pendUp + Number(presses.up));
  shiftDown(cambio, cambio.pendDown + Number(presses.down));
  if (presses.h > 0) engage(cambio, presses.h - 1);
  cambio.pendUp = cambio.pendDown = presses.h = 0;
  presses.up = presses.down = false;
  box.step(car.speed);
}

function seedGear(cambio: CambioHud, speed: number): void {
  const { box } = cambio;
  if (speed < STANDING_SPEED) {
    if (box.gear > 0) box.reset();
    cambio.pendUp = cambio.pendDown = 0;
    cambio.seeded = false;
  } else if (!cambio.seeded) {
    box.reset();
    box.gear = gearForSpeed(speed, box.gears).gear;
    cambio.seeded = true;
  }
}

/** Of several upshifts in one step only the first can have been well timed. */
function shiftUp(cambio: CambioHud, presses: number): void {
  const { box } = cambio;
  const perfect = box.perfectNow;
  noteRevs(cambio);
  if (presses > 0 && box.goto(box.gear + presses)) judgeUpshift(cambio, perfect);
}

function shiftDown(cambio: CambioHud, presses: number): void {
  const { box } = cambio;
  for (let press = 0; press < presses; press++) {
    if (box.gear > 0 && !box.down()) cambio.lastDenied = true;
  }
}

/** An H-shifter names the gear itself. */
function engage(cambio: CambioHud, target: number): void {
  const { box } = cambio;
  const from = box.gear;
  const perfect = target === from + 1 && box.perfectNow;
  noteRevs(cambio);
  const changed = box.goto(target);
  if (changed && target > from) judgeUpshift(cambio, perfect);
  else if (!changed && target < from) cambio.lastDenied = true;
}

/** Before the gear changes, and the revs with it. */
function noteRevs({ box, upshift }: CambioHud): void {
  upshift.rpm = box.rpm;
  upshift.limiter = box.limiter;
  upshift.perfect = box.perfectNow;
}

function judgeUpshift(cambio: CambioHud, perfect: boolean): void {
  cambio.lastPerfect = perfect;
  cambio.streak = perfect ? cambio.streak + 1 : 0;
}

/** Answers the direction of a shift in this step. */
export function afterCarStep(cambio: CambioHud): number {
  if (!cambio.active) return 0;
  publishReadout(cambio);
  const direction = cambio.box.takeShift();
  if (direction !== 0) announceShift(cambio, direction);
  if (cambio.lastDenied) announceRefusal(cambio);
  cambio.lastPerfect = cambio.lastDenied = false;
  watchLimiter(cambio);
  draw(cambio);
  return direction;
}

function publishReadout({ box, hint }: CambioHud): void {
  cambioState.on = true;
  cambioState.gear = box.gear;
  cambioState.rpm = box.rpm;
  cambioState.limiter = box.limiter;
  cambioState.upHint = hint && box.shiftUpHint;
  cambioState.downHint = hint && box.shiftDownHint;
}

function announceShift(cambio: CambioHud, direction: number): void {
  const perfect = direction > 0 && cambio.lastPerfect;
  cambio.on.shift(direction, perfect);
  if (cambio.touch) vibrate(perfect ? VIBRATION_MS.perfect : VIBRATION_MS.shift);
  if (perfect) cambio.ring.pop('ok', tr('ctl.g.perfect'), cambio.streak > 1 ? `×${cambio.streak}` : '');
  cambio.limMs = 0;
  closeTut(cambio, false);
}

function announceRefusal({ on, touch, ring }: CambioHud): void {
  on.denied();
  if (touch) vibrate(VIBRATION_MS.refused);
  ring.pop('no', tr('ctl.g.high'));
}

/** A player who forgot that the gearbox is manual wonders why the car will not go faster. */
function watchLimiter(cambio: CambioHud): void {
  const now = performance.now();
  const sampleMs = cambio.limAt > 0 ? Math.min(LIMITER.longestSampleMs, now - cambio.limAt) : 0;
  cambio.limAt = now;
  if (cambio.box.zone !== 'cut') return;
  cambio.streak = 0;
  cambio.limMs += sampleMs;
  if (cambio.limMs <= LIMITER.warnAfterMs || cambio.stuckWarned) return;
  cambio.stuckWarned = true;
  cambio.on.toast(trHtml('ctl.g.stuck', { how: upshiftInstruction(cambio) }));
}

/** Called in every step, whatever the game's state. */
export function showCambio(cambio: CambioHud, running: boolean, countingDown = false): void {
  const changed = running !== cambio.vis;
  cambio.vis = running;
  if (!running) cambioState.on = false;
  if (countingDown) maybeTut(cambio);
  else if (!running) closeTut(cambio, false);
  if (!changed) return;
  if (running) {
    cambio.limMs = cambio.limAt = cambio.streak = 0;
    cambio.stuckWarned = false;
    maybeTut(cambio);
  }
  draw(cambio);
}

function zoneOf({ box, hint }: CambioHud): GearZone {
  if (box.limiter) return 'lim';
  return hint || box.zone === 'cut' ? box.zone : '';
}

function draw(cambio: CambioHud): void {
  const shown = cambio.active && cambio.vis;
  const zone = shown ? zoneOf(cambio) : '';
  cambio.ring.setLit(shown);
  if (shown) cambio.ring.draw(cambio.box, zone, cambio.hint);
  cambio.pad.draw(zone);
}
