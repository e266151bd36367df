/** Leaves the view: what hangs on a cabin goes with it, and car, road and effects are as they were before. */
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorParts } from '../interior/interiorRecords';
import { clearGlows } from '../materials/cabinLight';
import { disposePassenger } from '../people/crewDolls';
import { crewActive } from '../people/crewInfo';
import { resetVoiceLocal } from '../people/voiceProps';
import { disposeGhost, disposeSpecDolls } from '../people/watchedCrew';
import { dropRear, dropSideMirrors, hookMirrors } from '../view/mirrorPass';
import { cancelBuild } from './CabinSlot';

/**
 * Showing and hiding share the first steps; only hiding goes on to clear the glows and restore
 * `body` and `watched.whole`. With null `parts` the rest of the view still switches.
 */
export function showCabin(director: CockpitDirector, parts: InteriorParts | null, shown: boolean): void {
  const { game, wheel, body, watched } = director;
  director.shown = shown;
  game.effects.outside.visible = !shown;
  wheel.spinFresh = true;
  if (parts) parts.root.visible = shown;
  hookMirrors(director);
  if (shown) return;
  clearGlows();
  body.restore();
  watched.whole.restore();
}

/** Flames from the bonnet would blind whoever sits behind it, in whichever car that is. */
export function markInside(director: CockpitDirector): void {
  const { shown, watched, game } = director;
  const { exhaust } = game.player;
  const watchedExhaust = shown ? (watched.spec?.exhaust ?? null) : null;
  if (exhaust) exhaust.inside = shown && !watched.spec;
  // `insideOf` remembers the exhaust marked last. When the watched car changes from A to B, A is
  // unmarked before B is marked, or A would keep its mark for good.
  if (director.insideOf === watchedExhaust) return;
  if (director.insideOf) director.insideOf.inside = false;
  director.insideOf = watchedExhaust;
  if (watchedExhaust) watchedExhaust.inside = true;
}

export function dropCabin(director: CockpitDirector): void {
  const { cabin, choices, crew, game, mirrors } = director;
  // With the view on, a build under way survives, as it may be the one about to take this cabin's
  // place. This comes before the return below because a build can run while no cabin stands.
  if (!director.on) cancelBuild(cabin);
  if (!cabin.parts) return;
  // Comes before `markInside`, which reads `shown` to decide whose exhaust is still marked.
  if (director.shown) showCabin(director, cabin.parts, false);
  markInside(director);
  if (game.rig.cockpit === director) game.rig.cockpit = null;
  disposeGhost(director);
  disposeSpecDolls(director);
  disposePassenger(director);
  crew.panel?.setVisible(false);
  if (!crewActive(crew)) resetVoiceLocal();
  choices.charm?.dispose();
  choices.charm = null;

  dropSideMirrors(mirrors);
  dropRear(mirrors);
  director.rain?.dispose();
  director.rain = null;
  cabin.parts.root.removeFromParent();
  cabin.parts.dispose();
  // Parts and key go together: `ensureCabin` counts a cabin as standing only while there are parts
  // and the key fits.
  cabin.parts = null;
  cabin.key = '';
  cabin.warmQ = null;
}
