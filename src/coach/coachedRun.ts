/** The coach and the film in a run: how they start, take the controls, forgive a crash, and end. */
import type { Game } from '@/core/Game';
import { isPractice } from '@/core/gameQueries';
import { hitFlash, showToast } from '@/hud/race/Notices';
import { addShake } from '@/player/camera/cameraShake';
import type { DriveInput } from '@/player/input/DriveInput';
import { isPadReady } from '@/player/input/pad/GamepadReader';
import { mediaMatches, vibrate } from '@/shell/device';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { playBreak } from '@/sound/cues/gameCues';
import { clearTraffic } from '@/traffic/trafficSpawning';
import type { CoachAssist } from './coachAssist';
import { stopFilmAndCamera } from './film/filmDirection';
import { beginFilm, driveFilm, exitFilm, releaseFilm } from './film/TutorialFilm';
import { quit, settle } from './firstRun';
import {
  type CoachStart,
  crashed,
  forgive,
  playerActs,
  setHold,
  startCoach,
  stopCoach,
  updateCoach,
} from './Onboarding';

registerTexts({
  'race.tut.crash': '<strong>Bateu!</strong> No tutorial não conta',
  'race.tut.wall': '<strong>Bateu no muro!</strong> Na curva, não encoste no muro · no tutorial não conta',
});

const FORGIVEN = { ghostS: 2, speedKeep: 0.6, shake: 0.5, vibrationMs: 40 } as const;
/** The film opens on a car that is under way. */
const FILM_COUNTDOWN_S = 0.02;
const INSIDE_TUNNEL_M = 6;

/** The run that is starting is the tutorial with its film, on a road of its own. */
export function isFilmRun(game: Game): boolean {
  const { onb, runMode, dailyRun, careerRun } = game;
  return onb.wanted && runMode === 'chase' && !dailyRun && !isPractice(game) && !careerRun.crStart;
}

function coachDevice({ input }: Game): CoachStart['device'] {
  if (isPadReady(input.pad)) return 'pad';
  return mediaMatches('(hover: hover) and (pointer: fine)') ? 'keys' : 'touch';
}

/** Once the road, the car and the traffic of a run stand. Only a plain solo run is coached. */
export function beginCoaching(game: Game): void {
  const { onb, film } = game;
  if (game.dailyRun || isPractice(game) || game.online.match || game.careerRun.crStart) {
    onb.armed = false;
    return;
  }
  startCoach(onb, {
    manual: game.player.rules.manualThrottle,
    steerMode: game.settings.steer,
    device: coachDevice(game),
    chase: game.runMode === 'chase',
    film: isFilmRun(game),
  });
  if (!onb.filmOn) return;
  beginFilm(film, !onb.resumed);
  // Also without the opening: it is the release that tells the film which lesson the run resumes at.
  setHold(onb, true);
  if (!film.holdChase) return;
  game.run.countdown = FILM_COUNTDOWN_S;
  game.run.lastCount = 1;
  clearTraffic(game.traffic);
}

export function endCoaching(game: Game): void {
  stopCoach(game.onb);
  stopFilmAndCamera(game);
}

/** On the way to the menu. */
export function leaveCoaching(game: Game): void {
  quit(game.onb);
  endCoaching(game);
  settle(game.onb);
}

/** Lets the film and the coach put their hands over the player's. */
export function coachControls(game: Game, controls: DriveInput): void {
  const { onb, film } = game;
  if (!onb.active) return;
  readRoad(game);
  if (film.cinema) {
    takeOver(controls, driveFilm(film, onb.view), true);
    controls.boost = controls.brake = controls.handbrake = false;
  }
  setHold(onb, film.phase === 'intro');
  readPlayer(game, controls);
  const command = updateCoach(onb, game.tick.dt);
  if (command) obey(controls, command);
  else if (!film.cinema && playerActs(onb)) releaseFilm(film);
  if (onb.filmEnd) exitFilm(film);
}

function readRoad({ onb: { view }, film, player, traffic, worldDistance }: Game): void {
  const marked = film.tunnelAt >= 0;
  view.px = player.x;
  view.cars = traffic.cars;
  view.yields = traffic.flashYields;
  view.tunnel = marked ? film.tunnelAt - worldDistance : -1;
  view.inTunnel = marked && view.tunnel < -INSIDE_TUNNEL_M;
}

function readPlayer({ onb, player }: Game, controls: DriveInput): void {
  const { input } = onb;
  input.steer = controls.steer;
  input.throttle = controls.throttle === true;
  input.boost = controls.boost;
  input.brake = controls.brake;
  input.flash = player.lights.flashing && !onb.assistFlash;
  input.boosting = player.boosting;
  input.manual = player.rules.manualThrottle;
}

function obey(controls: DriveInput, { steer, throttle, boost }: CoachAssist): void {
  takeOver(controls, steer, throttle);
  controls.boost ||= boost;
}

/** A pad's pedal at rest would otherwise win over the throttle. */
function takeOver(controls: DriveInput, steer: number | null, throttle: boolean): void {
  if (steer !== null) controls.steer = steer;
  if (!throttle) return;
  controls.throttle = true;
  controls.throttleAmount = undefined;
}

/** A learner's crash costs speed and nothing else. Answers whether this one was forgiven. */
export function forgiveCrash(game: Game, into: 'car' | 'wall'): boolean {
  const { onb, run, hud } = game;
  if (!forgive(onb)) return false;
  if (run.ghost > 0) return true;
  run.ghost = FORGIVEN.ghostS;
  showToast(hud, into === 'car' ? trHtml('race.tut.crash') : trHtml('race.tut.wall'));
  if (game.state !== 'running') return true;
  game.player.speed *= FORGIVEN.speedKeep;
  addShake(game.rig, FORGIVEN.shake);
  hitFlash(hud);
  playBreak(game.audio);
  vibrate(FORGIVEN.vibrationMs);
  crashed(onb);
  return true;
}
