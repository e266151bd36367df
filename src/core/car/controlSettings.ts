/** Hands the settings of throttle and steering to the car, its input and the touch controls. */
import { setHudScale } from '@/hud/touch/hudScale';
import { setSteerFeel, setSteerMode } from '@/player/input/InputHub';
import type { Game } from '../Game';

/** The throttle, the way of steering and the touch controls that go with them. */
export function applyAccelMode({ settings, player, input, hud }: Game): void {
  const { classList, dataset } = hud.controls;
  player.rules.manualThrottle = settings.accel === 'manual';
  player.rules.assist = settings.steerAssist;
  setSteerMode(input, settings.steer);
  classList.toggle('auto-throttle', settings.accel !== 'manual');
  for (const mode of ['drag', 'wheel']) classList.toggle(`mode-${mode}`, settings.steer === mode);
  // The first reading switches it on as well.
  classList.toggle('mode-tilt', settings.steer === 'tilt' && input.tilt.tiltOn);
  classList.toggle('hud-swap', settings.hudSide === 'swap');
  dataset.size = settings.hudSize;
}

/** The player's own sizes and steering feel. */
export function applyControlFeel({ settings, input, hud }: Game): void {
  setSteerFeel(input, settings.steerSens, settings.steerSmooth);
  hud.controls.style.setProperty('--wheel-k', String(input.wheel.settings.size / 100));
  setHudScale(settings.hudScale / 100);
}
