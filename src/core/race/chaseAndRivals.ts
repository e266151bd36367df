/** The player's company in one step of a race: the police, the street rivals and their wake, and who is behind. */
import type { Object3D } from 'three';
import { sleep } from '@/base/frames';
import { rivalCue } from '@/hud/a11yCues';
import { LiveText } from '@/hud/race/LiveText';
import { showToast } from '@/hud/race/Notices';
import { setRearAlert } from '@/hud/race/RaceWidgets';
import { sideOf } from '@/player/carWalls';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { tagModeOf } from '@/shell/settings/settings';
import { trHtml } from '@/shell/text/texts';
import { playRivalPass } from '@/sound/cues/gameCues';
import { updateRivals } from '@/traffic/rivals/StreetRivals';
import { markSound } from '../effects/replayMarks';
import type { Game } from '../Game';
import { RUN_STATES } from '../gameStates';
import { updateChaseMode } from './police/chaseMode';
import { updatePursuit } from './police/pursuit';
import { updateDraft } from './slipstream';

/**
 * Compared with the unrounded distance: a unit at 24.6 m is shown as 25 and is already urgent.
 */
const URGENT_WITHIN_M = 25;
const RUN_POLL_MS = 500;

const policeBehindText = new LiveText('race.cop.rear', 'm');
const rivalComingText = new LiveText('race.rival.coming', 'name');

/** Moves police and rivals, which may end the run with an arrest. */
export function updateChaseAndRivals(game: Game, targetSpeed: number): void {
  const chased = game.runMode === 'chase';
  if (chased && !game.film.holdChase) updateChaseMode(game);
  // Runs in every mode, since a unit can also be after the player outside the chase mode's own
  // update.
  updatePursuit(game, targetSpeed);
  // An arrest has ended the run by now, and neither rivals nor warnings may go on in it.
  if (game.state !== 'running') return;

  // The rivals move before the wake is worked out, so the draft is judged by where they are in
  // this step.
  driveRivals(game, game.tick.dt, true);
  updateDraft(game, game.tick.dt, targetSpeed);
  announceRivals(game);
  if (!chased) warnOfWhoIsBehind(game);
}

/**
 * Mode and fading are set again before each update, so a changed setting counts from the next
 * step. Without a running `lenda.inst` the rivals do not fade.
 */
export function driveRivals({ rivals, settings, player, traffic, lenda }: Game, dt: number, live: boolean): void {
  rivals.tagMode = tagModeOf(settings);
  rivals.fading = lenda.inst?.noPolice ?? false;
  updateRivals(rivals, dt, player, traffic, live);
}

function announceRivals(game: Game): void {
  const { rivals, player, audio, hud } = game;
  for (let i = 0; i < rivals.passed.length; i++) {
    const { mode, x } = rivals.passed[i];
    // Other kinds of passing stay silent. An arrival is told three ways: by sound, by a mark for
    // the replay and by a cue for accessibility, all with the same side.
    if (mode !== 'arrive') continue;
    const side = sideOf(x - player.x);
    playRivalPass(audio, side);
    markSound(game, 'rivalPass', side);
    rivalCue(side);
  }
  for (let i = 0; i < rivals.raceStarted.length; i++) {
    showToast(hud, trHtml('race.rival.wants', { name: rivals.raceStarted[i].name }));
  }
}

/**
 * There is one alert for both, and the police come first: an approaching rival is named only while
 * no unit is behind. With nobody there, the call still goes out with an empty value in place of
 * the text.
 */
function warnOfWhoIsBehind({ police, rivals, hud }: Game): void {
  const unit = police.behind;
  if (unit) setRearAlert(hud, policeBehindText.with(Math.round(unit.z)), 'police', unit.z < URGENT_WITHIN_M);
  else setRearAlert(hud, rivals.approaching && rivalComingText.with(rivals.approaching.name), 'rival');
}

/** Behind the summary too: a player who only ever presses "again" would otherwise never meet a rival. */
export async function prepareBetweenRuns(game: Game, object: Object3D): Promise<void> {
  // Looks twice a second, so the work may start up to half a second after the run ends. Outside a
  // run it starts without waiting.
  while (RUN_STATES.has(game.state)) await sleep(RUN_POLL_MS);
  await prepareObject(game.renderer, object);
}
