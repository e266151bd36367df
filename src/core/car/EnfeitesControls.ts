/**
 * The horn and the hazard lights, by key, touch button or gamepad. Each is an option of the settings, and both exist
 * only while the server's switch is on. Presses only set flags: the horn sounds from the step, on the game's clock.
 */
import { setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { HazardLamps } from '@/cars/effects/HazardLamps';
import { isTyping } from '@/player/input/driveKeys';
import { followHeldKey } from '@/player/input/heldKeys';
import { isPressOf, setActionEnabled } from '@/player/input/keyBindings';
import type { PlayerCar } from '@/player/PlayerCar';
import { mediaMatches } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { drawnIcon } from '@/shell/look/icon';
import type { Settings } from '@/shell/settings/settings';
import { tr } from '@/shell/text/texts';
import { playHornAt } from '@/sound/cues/gameCues';
import { HORN_LENGTHS, type HornId } from '@/sound/cues/horns';
import type { SoundEngine } from '@/sound/SoundEngine';

/** A held horn sounds again just before it ends, but never sooner than this many seconds. */
const HORN_MIN_GAP = 0.4;
/** So often the hazard lights are told of again, in seconds: at the others' they go out by themselves. */
const HAZARD_RESEND = 2;
const HORN = { level: 0.9, repeatsAtShare: 0.95 } as const;

const HORN_BUTTON_ICON = html`<path d="M4 9.5h3.5L12 6v12l-4.5-3.5H4zM15.5 9.5a3.5 3.5 0 0 1 0 5M18 7a7 7 0 0 1 0 10"/>`;
const HAZARD_BUTTON_ICON = html`<path d="M12 3.5 21.5 20h-19zM12 10.5l3.4 6H8.6z"/>`;

/** What the others on the road see and hear. */
export type CarSignal = { k: 'horn'; h: HornId } | { k: 'haz'; on: 0 | 1 };

export interface EnfeitesHost {
  readonly audio: SoundEngine;
  readonly player: Pick<PlayerCar, 'root' | 'model'>;
  readonly opts: Readonly<Pick<Settings, 'hornButton' | 'hazardButton'>>;
  /** The player has the wheel. */
  racing(): boolean;
}

export class EnfeitesControls {
  /** The server's switch and the two options, as last applied. */
  on = false;
  optHorn = false;
  optHaz = false;
  /** Whether the touch buttons were last shown for a race; null when they must be looked at again. */
  shown: boolean | null = null;
  buttons: { horn: HTMLElement; hazard: HTMLElement } | null = null;

  /** Seconds of play. */
  clock = 0;
  hornHeld = false;
  padHeld = false;
  nextHorn = 0;

  hazard = false;
  /** When the others were last told of it. */
  hazSentAt = 0;
  /** Made when first switched on. */
  hazLights: HazardLamps | null = null;

  onSignal: (signal: CarSignal) => void = () => {};
  /** Which one the present car carries. */
  horn: () => HornId = () => 'std';

  constructor(readonly host: EnfeitesHost) {
    listenToKeys(this);
  }
}

function listenToKeys(controls: EnfeitesControls): void {
  followHeldKey('horn', (down) => {
    controls.hornHeld = down;
  });
  window.addEventListener('keydown', (event) => {
    if (!event.repeat && !isTyping(event) && isPressOf('hazard', event)) toggleHazard(controls);
  });
}

/** Whether the gamepad's horn button is down. */
export function padHorn(controls: EnfeitesControls, held: boolean): void {
  controls.padHeld = held && controls.optHorn && controls.host.racing();
}

/** Called every step, with `dt` 0 in a pause. */
export function updateEnfeites(controls: EnfeitesControls, dt: number): void {
  const racing = controls.host.racing();
  followSwitch(controls);
  followOptions(controls);
  showButtons(controls, racing);
  controls.clock += dt;
  if (!racing || !controls.optHaz) setHazard(controls, false);
  if (racing && dt > 0 && (controls.hornHeld || controls.padHeld) && controls.clock >= controls.nextHorn)
    honk(controls);
  if (controls.hazard && controls.clock - controls.hazSentAt >= HAZARD_RESEND) tellHazard(controls);
  blink(controls);
}

function followSwitch(controls: EnfeitesControls): void {
  if (switchOn('enfeites') === controls.on) return;
  controls.on = !controls.on;
  if (controls.on) controls.buttons ??= buildButtons(controls);
}

function followOptions(controls: EnfeitesControls): void {
  const horn = controls.on && controls.host.opts.hornButton;
  const hazard = controls.on && controls.host.opts.hazardButton;
  if (horn === controls.optHorn && hazard === controls.optHaz) return;
  controls.optHorn = horn;
  controls.optHaz = hazard;
  controls.shown = null;
  setActionEnabled('horn', horn);
  setActionEnabled('hazard', hazard);
  if (!horn) controls.hornHeld = controls.padHeld = false;
}

function showButtons(controls: EnfeitesControls, racing: boolean): void {
  if (!controls.buttons || racing === controls.shown) return;
  controls.shown = racing;
  setShown(controls.buttons.horn, racing && controls.optHorn);
  setShown(controls.buttons.hazard, racing && controls.optHaz);
}

function buildButtons(controls: EnfeitesControls): EnfeitesControls['buttons'] {
  const column = document.getElementById('hud-rcol');
  if (!column || !mediaMatches('(pointer: coarse)')) return null;
  const horn = touchButton('enf-horn', tr('ctl.k.horn'), HORN_BUTTON_ICON, () => {
    controls.hornHeld = true;
  });
  for (const type of ['pointerup', 'pointercancel', 'pointerleave']) {
    horn.addEventListener(type, () => {
      controls.hornHeld = false;
    });
  }
  const hazard = touchButton('enf-haz', tr('ctl.k.hazard'), HAZARD_BUTTON_ICON, () => toggleHazard(controls));
  column.append(horn, hazard);
  return { horn, hazard };
}

function touchButton(name: string, label: string, icon: Markup, onPress: () => void): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = `hud-btn lights-btn enf-btn ${name} hidden`;
  button.setAttribute('aria-label', label);
  setHtml(button, drawnIcon(icon));
  button.addEventListener('pointerdown', (event) => {
    // The finger must not begin to steer.
    event.preventDefault();
    event.stopPropagation();
    onPress();
  });
  return button;
}

function honk(controls: EnfeitesControls): void {
  const horn = controls.horn();
  playHornAt(controls.host.audio, horn, HORN.level, 0);
  controls.onSignal({ k: 'horn', h: horn });
  controls.nextHorn = controls.clock + Math.max(HORN_MIN_GAP, HORN.repeatsAtShare * HORN_LENGTHS[horn]);
}

function toggleHazard(controls: EnfeitesControls): void {
  if (controls.host.racing()) setHazard(controls, !controls.hazard);
}

function setHazard(controls: EnfeitesControls, on: boolean): void {
  if (on === controls.hazard) return;
  controls.hazard = on;
  controls.buttons?.hazard.classList.toggle('on', on);
  tellHazard(controls);
}

function tellHazard(controls: EnfeitesControls): void {
  controls.hazSentAt = controls.clock;
  controls.onSignal({ k: 'haz', on: controls.hazard ? 1 : 0 });
}

function blink(controls: EnfeitesControls): void {
  const { root, model } = controls.host.player;
  if (controls.hazard) controls.hazLights ??= new HazardLamps(root);
  const lamps = controls.hazLights;
  if (!lamps) return;
  if (model) lamps.fit(model.length, model.width);
  lamps.on = controls.hazard;
  lamps.update(controls.clock);
}
