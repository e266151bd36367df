/** One step of a running race: drive, move on, meet the traffic and the police, and score what was dared. */
import { coachControls, forgiveCrash } from '@/coach/coachedRun';
import { nearMiss } from '@/coach/Onboarding';
import { updateEngineEvents } from '@/core/audio/engineEvents';
import { showPoliceBump, showWallScrape } from '@/core/effects/impacts';
import { markSound } from '@/core/effects/replayMarks';
import type { Game } from '@/core/Game';
import { NO_INPUT } from '@/core/gameStates';
import { updateChaseAndRivals } from '@/core/race/chaseAndRivals';
import { updateImmunity } from '@/core/race/immunity';
import { scoreNearMisses } from '@/core/race/nearMisses';
import { chaseHit } from '@/core/race/police/chaseMode';
import { updateRachaRadar } from '@/core/race/police/radarDetector';
import { updateBlitz } from '@/core/race/police/roadblocks';
import { updateTouge } from '@/core/race/road/roadSpecials';
import { updatePhantom } from '@/core/race/specialPowers';
import { stepFreeze } from '@/core/race/zoeira';
import { countsForRecord, RECORD_WORTH_CHASING_M } from '@/core/run/localBests';
import { duelControls } from '@/group/ghostDuel/ghostInRace';
import { raceStep, shiftNote } from '@/group/meet/meetRace';
import { bigPopup, hitFlash } from '@/hud/race/Notices';
import { lendaControls } from '@/live/legendLoader';
import { crossFinish } from '@/online/match/matchEnd';
import { addShake } from '@/player/camera/cameraShake';
import { updateCar } from '@/player/carPhysics';
import { clearWall, sideOf } from '@/player/carWalls';
import { afterCarStep, beforeCarStep } from '@/player/gears/CambioHud';
import type { DriveInput } from '@/player/input/DriveInput';
import { readInput, settleBoost } from '@/player/input/InputHub';
import { forksAfterPlayer } from '@/road/forks/ForkRuntime';
import { vibrate } from '@/shell/device';
import { tr } from '@/shell/text/texts';
import { playBreak, playNearMiss } from '@/sound/cues/gameCues';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { bumpPolice } from '@/traffic/police/PoliceManager';
import { animateTraffic, updateTraffic } from '@/traffic/TrafficManager';
import { crCross, crossesCareerLine } from '../run/careerRun';
import { busted } from '../run/crash';
import { hitObstacle, procFrame } from '../run/liveStreamHits';
import { recordStep } from '../run/runRecording';

const SHAKE = { shoulder: 0.012, shoulderFromSpeed: 15, scrape: 0.02 } as const;
/** The point of a crash into the wall, from the car's centre. */
const WALL_CONTACT = { beside: 2, z: -1 } as const;
const POLICE_BUMP = { shake: 0.6, vibrationMs: 40 } as const;
const NEW_RECORD = { chimeCombo: 5, vibrationMs: [30, 40, 30] } as const;

const RACE_STEPS: readonly ((game: Game) => void)[] = [
  drive,
  ({ specials, worldDistance, tick }) => forksAfterPlayer(specials.forks, worldDistance, tick.dt),
  updateRachaRadar,
  (game) => updateEngineEvents(game, game.tick.dt),
  moveOn,
  crossLine,
  meetTraffic,
  // Before those who drive by computer, and have to steer round it.
  updateBlitz,
  updateTouge,
  (game) => updateChaseAndRivals(game, speedAskedFor(game)),
  procFrame,
  scoreStep,
];

/** A line that is crossed, a crash and an arrest end the race, and the step with it. */
export function updateRace(game: Game): void {
  for (let i = 0; i < RACE_STEPS.length && game.state === 'running'; i++) RACE_STEPS[i](game);
}

/** By this stretch of road. */
function speedAskedFor({ tick, zone }: Game): number {
  return tick.cruise + (zone.autobahn ? PLAYER_CAR_TUNING.noLimitExtra : 0);
}

function drive(game: Game): void {
  const { player, input, cambio, rig, tick, effects, run } = game;
  const targetSpeed = speedAskedFor(game);
  const frozen = stepFreeze(game);
  const controls = frozen ? NO_INPUT : driverControls(game, targetSpeed);
  beforeCarStep(cambio, player, input.pad.state);
  updateCar(player, tick.dt, controls, targetSpeed, true);
  if (afterCarStep(cambio) > 0) shiftNote(game);
  if (frozen) player.speed = run.zoeira.zoeiraV;
  effects.burn.burnIn = controls.brake && controls.boost;
  settleBoost(input, player.boosting);
  if (player.onShoulder && player.speed > SHAKE.shoulderFromSpeed) addShake(rig, SHAKE.shoulder);
}

/** What the player asks for, and after them whoever may take the wheel. */
function driverControls(game: Game, targetSpeed: number): DriveInput {
  const controls = readInput(game.input);
  duelControls(game, controls, targetSpeed);
  coachControls(game, controls);
  lendaControls(game, controls);
  return controls;
}

function moveOn(game: Game): void {
  const { run, player } = game;
  const { dt } = game.tick;
  run.distance += player.speed * dt;
  game.worldDistance += player.speed * dt;
  run.raceTime += dt;
  if (player.boosting) run.boostTime += dt;
  if (!run.recordShown && passesRecord(game)) announceRecord(game);
}

function crossLine(game: Game): void {
  if (raceStep(game) || passesGoal(game)) crossFinish(game);
  else if (crossesCareerLine(game)) crCross(game);
}

/** Every row of the grid drives the same distance. */
function passesGoal({ online, run }: Game): boolean {
  const { match, mpOut } = online;
  if (!match || match.goal <= 0 || mpOut || match.qn?.kind === 'voltas') return false;
  return run.distance - run.startOffset >= match.goal;
}

function passesRecord(game: Game): boolean {
  const { best } = game.bests;
  return (
    game.runMode === 'classic' && best > RECORD_WORTH_CHASING_M && game.run.distance > best && countsForRecord(game)
  );
}

function announceRecord({ run, hud, audio }: Game): void {
  run.recordShown = true;
  bigPopup(hud, tr('race.newRec'), tr('race.newRecSub'), 'escape');
  playNearMiss(audio, 0, NEW_RECORD.chimeCombo);
  vibrate(NEW_RECORD.vibrationMs);
}

function meetTraffic(game: Game): void {
  const { traffic, player, tick } = game;
  animateTraffic(traffic, game.time, tick.dt);
  const met = updateTraffic(traffic, tick.dt, player, tick.ramp, true);
  if (game.lenda.inst?.ghostTraffic) met.crashWith = null;
  tick.isSafe = isProtected(game, met.crashWith);
  if (tick.isSafe) met.crashWith = null;
  // The phantom must not spend its one pass on a hit that does not count.
  updatePhantom(game, tick.dt, met);
  settleHits(game, met.crashWith);
}

/** Whether the car was put where it is by the game, so that no hit counts in this step, whatever it is that is hit. */
function isProtected(game: Game, hitCar: TrafficVehicle | null): boolean {
  // Touching a police car is no crash.
  const isImmune = updateImmunity(game, hitCar !== null && hitCar.kind !== 'police');
  return isImmune || game.fantasma.fmLock;
}

/** When a car and the wall are hit in one step, the car decides. */
function settleHits(game: Game, hitCar: TrafficVehicle | null): void {
  const { player, tick } = game;
  const wallSide = player.road.wallHit;
  if (wallSide !== 0) clearWall(player);
  if (tick.isSafe) return;
  if ((hitCar || wallSide !== 0) && forgiveCrash(game, hitCar ? 'car' : 'wall')) return;
  if (hitCar && game.chase.active) chaseHit(game, hitCar);
  else if (hitCar?.kind === 'police') bumpIntoPolice(game, hitCar);
  else if (hitCar) hitObstacle(game, hitCar);
  else if (wallSide !== 0) hitObstacle(game, { x: player.x + wallSide * WALL_CONTACT.beside, z: WALL_CONTACT.z });
}

/** Touching a police car is no crash, but it brings the arrest nearer. */
function bumpIntoPolice(game: Game, car: TrafficVehicle): void {
  showPoliceBump(game, car, bumpPolice(game.police, game.player, car));
  addShake(game.rig, POLICE_BUMP.shake);
  playBreak(game.audio);
  markSound(game, 'impact');
  hitFlash(game.hud);
  vibrate(POLICE_BUMP.vibrationMs);
  if (game.police.bust >= 1) busted(game);
}

function scoreStep(game: Game): void {
  const { nearMisses } = game.traffic.result;
  recordStep(game, nearMisses);
  scoreNearMisses(game, nearMisses);
  if (nearMisses.length > 0 && !game.hud.quiet) nearMiss(game.onb);
  tellLive(game, nearMisses.length);
  if (game.player.scraping) scrapeWall(game);
}

/** Some live modifiers cheer for what is dared. */
function tellLive({ live: { inst }, rivals }: Game, grazes: number): void {
  if (!inst) return;
  for (let i = 0; i < grazes; i++) inst.onNearMiss();
  for (let i = 0; i < rivals.passed.length; i++) inst.onPass();
}

function scrapeWall(game: Game): void {
  const outward = sideOf(game.player.x);
  showWallScrape(game, game.specials.forks.innerScrape ? -outward : outward);
  addShake(game.rig, SHAKE.scrape);
}
