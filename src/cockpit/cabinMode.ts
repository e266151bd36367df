/** What the game does differently while the player drives from inside: the world sounds dull, and is drawn for a cabin. */
import type { Game } from '@/core/Game';
import { setCabin as drawForCabin } from '@/render/renderQuality';
import { setCabin as muffle } from '@/sound/world/muffleStage';
import { COCKPIT_STATES } from './cockpitUse';

export function stepCabinMode({ rig, state, renderer, audio, settings, spectate }: Game): void {
  const inside = rig.inCockpit && COCKPIT_STATES.has(state);
  drawForCabin(renderer, inside);
  // Whoever rides along in another's car has it muffled by the ride.
  if (!spectate.specInsideNow) muffle(audio, inside && settings.cabinMuffle);
}
