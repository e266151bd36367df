// pads=1: the browser's list of gamepads is replaced by one that `window.pads` plugs devices into.
import { PadPorts, standardPad, steeringWheel } from '../../../tests/support/standIns/fakePads';
import type { Setup } from '../race';

declare global {
  interface Window {
    pads: { ports: PadPorts; standardPad: typeof standardPad; steeringWheel: typeof steeringWheel };
  }
}

export default (() => {
  window.pads = { ports: new PadPorts(), standardPad, steeringWheel };
}) satisfies Setup;
