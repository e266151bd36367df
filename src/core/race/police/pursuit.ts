/** The police pursuit as the player lives it: the alarm, the meter, escape or arrest. */
import { msToKmh } from '@/base/maths';
import type { Game } from '@/core/Game';
import { bigPopup } from '@/hud/race/Notices';
import { setPursuit, setRearAlert } from '@/hud/race/RaceWidgets';
import { addBoost } from '@/player/carNitro';
import { vibrate } from '@/shell/device';
import { tr } from '@/shell/text/texts';
import { playEscape } from '@/sound/cues/gameCues';
import { reportPolice } from '@/sound/radio/CopRadio';
import { POLICE_TUNING } from '@/track/tuning';
import { fadePolice, patrolRoad, updatePolice } from '@/traffic/police/PoliceManager';
import { tnHasPolice, tnPatrolWait } from '../phaseRules';

const ALARM_VIBRATION_MS = [30, 40, 30] as const;
/** In bottles: for outlasting a pursuit, and for shaking it off early. */
const ESCAPE_NITRO = { survived: 0.6, lostThem: 0.35 } as const;

/**
 * The chase mode sends no patrols and keeps the meter for its chaser, but a speed camera still calls a unit there. On an
 * empty road only the cameras call the police.
 */
export function updatePursuit(game: Game, targetSpeed: number): void {
  // The factors are written to `police` first, then the pursuit is stepped, and only then may a
  // patrol be sent; the step's events are announced last.
  const { police, player, traffic, tick, online, careerRun } = game;
  const isForbidden = game.lenda.inst?.noPolice ?? false;
  if (isForbidden) fadePolice(police, traffic);
  // Two separate questions: `metered` decides whether this function touches the meter at all,
  // `patrolled` whether patrols are sent. An empty road, for instance, has no patrols but can
  // still show the meter.
  const metered = game.runMode !== 'chase' && !game.dailyRun && game.treino.police;
  const patrolled = metered && !online.emptyRoad && !isForbidden && tnHasPolice(game) && careerRun.crPolice;
  const { proc } = game.streamer;
  // The factors multiply: a tournament with `muita` police gives 0.5, and a career factor of 1
  // with no `proc` leaves it at 0.5.
  police.spawnMul = tnPatrolWait(game) * careerRun.crPoliceMul * (proc?.tune.spawnMul ?? 1);
  police.pursuitMul = careerRun.crPursuitMul;
  police.unitsCap = proc?.tune.unitsCap ?? POLICE_TUNING.maxUnits;
  police.liveBoost = proc?.tune.liveBoost ?? 0;
  const events = updatePolice(police, tick.dt, player, traffic, targetSpeed);
  if (patrolled) patrolRoad(police, tick.dt, player, traffic, tick.ramp);
  reportPolice(game.copRadio, events);
  if (events.triggered) announcePursuit(game, events.radar);
  if (events.escaped) rewardEscape(game, events.survived);
  // Leaves before the meter is drawn, so this step does not put it back on screen after the arrest
  // command. An escape in the same step has been rewarded by then.
  if (events.busted) {
    game.commands.busted();
    return;
  }
  if (events.backup) soundAlarm(game, tr('race.cop.backup'), tr('race.cop.backupSub'));
  // Passing null instead of a value takes the meter away, both when no pursuit is on and while the
  // streamer's `proc` is set.
  const isShown = police.status === 'pursuit' && !proc;
  if (metered) setPursuit(game.hud, isShown ? police.bust : null, police.remaining, police.count);
}

/**
 * Clears the rear alert as well, which the chase mode sets along with the meter.
 */
export function hidePursuit({ hud }: Game): void {
  setPursuit(hud, null);
  setRearAlert(hud, null);
}

export function soundAlarm({ hud }: Game, title: string, sub: string): void {
  bigPopup(hud, title, sub, 'police');
  vibrate(ALARM_VIBRATION_MS);
}

function announcePursuit(game: Game, byRadar: boolean): void {
  // Read at the moment the pursuit is announced, in whole km/h; only the radar's text uses it.
  const kmh = Math.round(msToKmh(game.player.speed));
  if (byRadar) soundAlarm(game, tr('race.cop.radar'), tr('race.cop.caughtAt', { kmh }));
  else soundAlarm(game, tr('race.cop.chase'), tr('race.cop.run'));
  game.commands.tip(byRadar ? 'radar' : 'pursuit');
}

/**
 * Both kinds of escape count the same in `run.escapes`; they differ in the nitro and the text.
 */
function rewardEscape({ run, player, hud, audio }: Game, survived: boolean): void {
  run.escapes++;
  addBoost(player, survived ? ESCAPE_NITRO.survived : ESCAPE_NITRO.lostThem);
  if (survived) bigPopup(hud, tr('race.cop.escaped'), tr('race.cop.escapedSub'), 'escape');
  else bigPopup(hud, tr('race.cop.lost'), tr('race.cop.lostSub'), 'escape');
  playEscape(audio);
}
