// The touch controls over a stand-in for the road, with a live input hub behind them.
import '@/shell/page/pageStyles';
import { elById } from '@/base/dom/elements';
import { clearInput, InputHub, readInput, rearmInput, type SteerMode, setSteerMode } from '@/player/input/InputHub';
import type { Scene } from '../scene';

/**
 * Kept between pictures, so a second one reuses the hub instead of putting another on the same
 * controls.
 */
let hub: InputHub | undefined;

/**
 * Wraps the hub in a small handle for use from outside the module. Its read gives the names of the
 * actions that are on: a steer of -0.4 with the throttle down gives left and throttle.
 */
function remoteOf(input: InputHub) {
  return {
    /** The actions that a step would see now. */
    read() {
      const { steer, throttle, brake, boost } = readInput(input);
      // Only the sign of steer counts here, and at zero neither side is listed.
      const down = { left: steer < 0, right: steer > 0, throttle, brake, boost };
      return Object.entries(down).flatMap(([action, on]) => (on ? [action] : []));
    },
    pause() {
      clearInput(input, true);
      input.controls.classList.add('hidden');
    },
    resume() {
      rearmInput(input);
      input.controls.classList.remove('hidden');
    },
  };
}

declare global {
  interface Window {
    touchControls: ReturnType<typeof remoteOf>;
  }
}

export default {
  about: 'The touch controls (use --touch): steer (buttons, drag, tilt), manual, swap, size (small, normal, large)',
  reusable: true,
  show(params) {
    const [controls, canvas] = [elById('controls'), elById('game')];
    const steer = params.text<SteerMode>('steer', 'buttons');
    // The canvas and the controls are looked up before this and put back, while everything else in
    // the app element is dropped.
    elById('app').replaceChildren(canvas, controls);
    document.documentElement.classList.remove('booting');
    canvas.style.cssText = 'position:fixed;inset:0;width:100%;height:100%;touch-action:none';
    canvas.style.background = 'linear-gradient(#05060b, #3a2a1a 38%, #16171a 40%, #3c342b)';

    // Assigning the whole class name clears the mode of the last picture and a hidden class left
    // by a pause. The toggles must come after it, or they would be wiped too.
    controls.className = `mode-${steer}`;
    controls.classList.toggle('auto-throttle', !params.flag('manual'));
    controls.classList.toggle('hud-swap', params.flag('swap'));
    controls.dataset.size = params.text('size', 'normal');
    controls.style.setProperty('--boost', '0.68');
    hub ??= new InputHub(controls);
    setSteerMode(hub, steer);
    window.touchControls = remoteOf(hub);
  },
} satisfies Scene;
