// The eyes and hands of the button walk. The development server hands this module to the page, where it lives as
// `window.probe`.
import { aimAt, findControls, type SeenControl, setControl } from './controls';
import { beginPress, effectsOfPress, untilRest, watchEffects } from './effects';
import { findFlaws } from './flaws';
import { pressPad } from './pad';
import { type Aim, labelOf, shows } from './sight';

const LAYERS = '#app > .screen:not(.hidden), .support:not(.hidden), [role="dialog"]:not(.hidden), dialog[open]';

export interface Sight {
  controls: SeenControl[];
  /** The screens and dialogs that show, from the lowest to the topmost. */
  layers: string[];
  /** What has changed since the last press; empty when nothing has. */
  effects: string[];
  /** Bare text keys, "undefined", pictures that are missing, and controls without a name. */
  flaws: string[];
}

const probe = {
  /** Waits until the page has come to rest, and looks. */
  async look(patienceMs: number): Promise<Sight> {
    await untilRest(patienceMs);
    const controls = findControls();
    const nameless = controls.filter(({ name }) => !name).map(({ key }) => `no name on ${key}`);
    return {
      controls,
      layers: [...document.querySelectorAll(LAYERS)].filter(shows).map(labelOf),
      effects: effectsOfPress(),
      flaws: [...new Set([...findFlaws(), ...nameless])],
    };
  },
  /** Where to press the control; null when it has gone. What happens from now on is the press's doing. */
  aim(key: string): Aim | null {
    const aim = aimAt(key);
    if (aim?.covered === null) beginPress();
    return aim;
  },
  set: setControl,
  pressPad,
};

declare global {
  interface Window {
    probe: typeof probe;
  }
}

watchEffects();
window.probe = probe;
