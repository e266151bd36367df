// The touch controls and the HUD over a stand-in for the road, with a live input hub behind them.
import '@/shell/page/pageStyles';
import { elById } from '@/base/dom/elements';
import { writeText } from '@/base/storage';
import { setHudScale } from '@/hud/touch/hudScale';
import { applyCtlLayout } from '@/hud/touch/touchLayout';
import { afterCarStep, beforeCarStep, CambioHud, configureCambio, showCambio } from '@/player/gears/CambioHud';
import { InputHub, readInput, rearmInput, type SteerMode, setSteerMode, suspendInput } from '@/player/input/InputHub';
import { PlayerCar } from '@/player/PlayerCar';
import type { Scene, SceneParams } from '../../scene';

/**
 * The page is cut down to the canvas, HUD and controls, and classes on the controls choose the
 * steering mode and layout. The hub and the gearbox are made on the first picture and reused, so
 * each picture has to set their state again in full. Last, a small remote on `window` lets the
 * page's driver read the input that the hub reports, or suspend and rearm it.
 */
let hub: InputHub | undefined;
let cambio: CambioHud | undefined;

function remoteOf(input: InputHub) {
  return {
    /** The actions that a step would see now. */
    read() {
      const { steer, throttle, brake, boost } = readInput(input);
      // The sign of `steer` picks the side, and exactly 0 gives neither. A steer of -0.4 with the
      // throttle on reads as left and throttle.
      const down = { left: steer < 0, right: steer > 0, throttle, brake, boost };
      return Object.entries(down).flatMap(([action, on]) => (on ? [action] : []));
    },
    pause() {
      // The hub is suspended as well as hidden; resume() has to undo both.
      suspendInput(input);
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

/** `gear` is the speed in km/h at which the manual gearbox is shown. */
function showGearbox(input: InputHub, params: SceneParams): void {
  const unheard = (): void => {};
  const pad = () => ({ connected: false, wheel: false });
  // Nothing listens to the gearbox here: its callbacks do nothing, it is told that a race is on,
  // and no pad is connected.
  cambio ??= new CambioHud({ shift: unheard, denied: unheard, toast: unheard, racing: () => true, pad });
  const kmh = params.number('gear', 0);
  // From km/h to metres per second: 90 becomes 25.
  const car = Object.assign(new PlayerCar(), { speed: kmh / 3.6 });
  // Hidden while it is set up, because a reused gearbox may still be showing from the last
  // picture.
  showCambio(cambio, false);
  configureCambio(cambio, { active: kmh > 0, hint: true, touch: true, model: '' });
  cambio.seeded = false;
  cambio.tutorial.seen = !params.flag('card');
  showCambio(cambio, true);
  beforeCarStep(cambio, car, input.pad.state);
  afterCarStep(cambio);
  // Without a gear speed `kmh` is 0, and the display falls back to 180.
  elById('hud-speed').textContent = String(kmh || 180);
  elById('hud-distance').textContent = elById('hud-best').textContent = '12,34 km';
}

export default {
  about:
    'The touch controls (use --touch): steer (buttons, drag, tilt, wheel), manual, swap, size (small, normal, large), ' +
    'gear (km/h), card, hudScale (%), layout (a stored record)',
  reusable: true,
  show(params) {
    const [controls, canvas, hud] = [elById('controls'), elById('game'), elById('hud')];
    const steer = params.text<SteerMode>('steer', 'buttons');
    // Whatever else was in #app is removed. The kept elements are looked up beforehand and put
    // back in this order, with the controls last.
    elById('app').replaceChildren(...document.querySelectorAll('#app > svg'), canvas, hud, controls);
    hud.classList.remove('hidden');
    document.documentElement.classList.remove('booting');
    canvas.style.cssText = 'position:fixed;inset:0;width:100%;height:100%;touch-action:none';
    canvas.style.background = 'linear-gradient(#05060b, #3a2a1a 38%, #16171a 40%, #3c342b)';

    controls.classList.remove('hidden');
    // Each class is switched on or off explicitly, which clears the last picture's mode. 'buttons'
    // has no class here.
    for (const mode of ['drag', 'tilt', 'wheel']) controls.classList.toggle(`mode-${mode}`, steer === mode);
    controls.classList.toggle('auto-throttle', !params.flag('manual'));
    controls.classList.toggle('hud-swap', params.flag('swap'));
    controls.dataset.size = params.text('size', 'normal');
    controls.style.setProperty('--boost', '0.68');
    hub ??= new InputHub(controls);
    setSteerMode(hub, steer);
    showGearbox(hub, params);
    setHudScale(params.number('hudScale', 100) / 100);
    // Written before applyCtlLayout, which takes no argument and so relies on what is stored. An
    // empty value replaces the last picture's record.
    writeText('corvena.ctlLayout', params.text('layout', ''));
    applyCtlLayout();
    window.touchControls = remoteOf(hub);
  },
} satisfies Scene;
