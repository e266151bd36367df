/** The chase mode as the player lives it: the police are behind from the start, and the first crash is only a warning. */
import { type Contact, showStumble } from '@/core/effects/impacts';
import { markSound } from '@/core/effects/replayMarks';
import type { Game } from '@/core/Game';
import { RUN_TIMING } from '@/core/gameStates';
import { changeState } from '@/core/stateChange';
import { LiveText } from '@/hud/race/LiveText';
import { bigPopup, hitFlash } from '@/hud/race/Notices';
import { setPursuit, setRearAlert } from '@/hud/race/RaceWidgets';
import { addShake } from '@/player/camera/cameraShake';
import { sideOf } from '@/player/carWalls';
import { vibrate } from '@/shell/device';
import { tr } from '@/shell/text/texts';
import { playBreak } from '@/sound/cues/gameCues';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { CHASE_TIMES, glueChaser, judgeCrash, startChaser, updateChaser } from '@/traffic/police/PoliceChaser';
import { bumpCar } from '@/traffic/TrafficManager';
import { hidePursuit } from './pursuit';

const STUMBLE = { speedKeep: 0.55, shake: 0.9, vibrationMs: [40, 30, 40] } as const;

const onYouText = new LiveText('race.cop.onYou', 's');

export function updateChaseMode(game: Game): void {
  const { chase, traffic, player, hud } = game;
  if (!chase.active) {
    startChaser(chase, traffic, player);
    if (!game.onb.active) bigPopup(hud, tr('race.cop.chase'), tr('race.cop.chaseRules'), 'police');
    game.commands.tip('chaseMode');
  }
  updateChaser(chase, game.tick.dt, player, traffic);
  if (chase.heat === 0) {
    hidePursuit(game);
    return;
  }
  setRearAlert(hud, onYouText.with(Math.ceil(chase.heat)), 'police', true);
  setPursuit(hud, 1 - chase.heat / CHASE_TIMES.heat, chase.heat, 1);
}

/** The player ran into `car`: once is a stumble, and again with the police on their tail is the end. */
export function chaseHit(game: Game, car: TrafficVehicle): void {
  const verdict = judgeCrash(game.chase, car);
  if (verdict === 'caught') getCaught(game, car);
  else if (verdict === 'stumble') {
    stumble(game, car, tr('race.cop.careful'), tr('race.cop.touched', { s: CHASE_TIMES.heat }));
  }
}

/** A crash that only costs speed. The title and the line below it tell the player what it means. */
export function stumble(game: Game, obstacle: TrafficVehicle | Contact, title: string, sub: string): void {
  const { player, hud } = game;
  const side = sideOf(obstacle.x - player.x);
  if ('kind' in obstacle) bumpCar(obstacle, side);
  player.speed *= STUMBLE.speedKeep;
  player.boosting = false;

  showStumble(game, obstacle, side);
  addShake(game.rig, STUMBLE.shake);
  hitFlash(hud);
  playBreak(game.audio);
  markSound(game, 'impact');
  bigPopup(hud, title, sub, 'police');
  vibrate(STUMBLE.vibrationMs);
}

function getCaught(game: Game, car: TrafficVehicle): void {
  game.commands.crash(car);
  changeState(game, 'busted');
  glueChaser(game.chase, RUN_TIMING.bustEnds);
  hidePursuit(game);
  bigPopup(game.hud, tr('race.go.busted'), tr('race.cop.bustedAgain'), 'police');
}
