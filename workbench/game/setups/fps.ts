// fps=1: the frame counter is on, with the frame time.
import { setFpsHudPrefs } from '@/hud/fps/fpsHud';
import type { Setup } from '../race';

export default ((_drive, params) =>
  setFpsHudPrefs({ on: params.flag('fps'), ms: true, k: 'm' }, false)) satisfies Setup;
