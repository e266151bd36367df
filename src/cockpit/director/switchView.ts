/** The player switches the view from inside on or off, in the menu or in the middle of a race. */
import { showToast } from '@/hud/race/Notices';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { dropCabin } from '../cabin/dropCabin';
import { COCKPIT_STATES, storeCockpitChosen } from '../cockpitUse';
import type { CockpitDirector } from './CockpitDirector';

registerTexts({ 'race.ck.preparing': '<strong>Câmera interna</strong> preparando…' });

export function setEnabled(director: CockpitDirector, on: boolean): void {
  if (on === director.on) return;
  const { cabin, preview, lastState, game } = director;
  director.on = on;
  storeCockpitChosen(on);
  if (on) {
    if (!cabin.parts) showToast(game.hud, trHtml('race.ck.preparing'));
  } else {
    // Whoever only has a look outside finds the cabin still there.
    const isRacing = cabin.parts !== null && lastState !== null && COCKPIT_STATES.has(lastState);
    if (!preview.active && !isRacing) dropCabin(director);
  }
  director.onEnabledChange(on);
}
