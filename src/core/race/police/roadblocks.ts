/** The roadblocks of the route: when one goes up, and what comes of meeting it. */
import { firstAbove } from '@/base/maths';
import { showBarrierBreak } from '@/core/effects/impacts';
import { markSound } from '@/core/effects/replayMarks';
import type { Game } from '@/core/Game';
import { bigPopup, showToast } from '@/hud/race/Notices';
import { addShake } from '@/player/camera/cameraShake';
import { vibrate } from '@/shell/device';
import { tr, trHtml } from '@/shell/text/texts';
import { playBreak } from '@/sound/cues/gameCues';
import { type BlitzRoadblock, releaseChaser, spawnRoadblock, updateRoadblock } from '@/traffic/police/BlitzRoadblock';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { holdRivals } from '@/traffic/rivals/StreetRivals';
import { removeCar } from '@/traffic/trafficPool';
import { removeForBlitz, spawnAt } from '@/traffic/trafficSpawning';

/** In metres from the player. */
const APPROACH = {
  /** A roadblock is still the next one this far behind. */
  passed: 20,
  /** No new traffic from here on, so that the road has run empty by then. */
  quietFrom: 900,
  putUpFrom: 420,
  putUpTo: 120,
  /** Traffic is taken away only beyond `keepCars`, and all of it beyond `clearCars`. */
  keepCars: 120,
  clearCars: 330,
} as const;
export const RIVALS_WAIT_S = 4;
const CONTACT_Z = -2.5;
const BREAK = { shake: 0.7, vibrationMs: [40, 30, 60] } as const;
const CHASER = { z: 14, speedShare: 0.75 } as const;

/** Neither in a fase without police, nor in a training without obstacles, nor on a haunted road. */
export function hasRoadblockAt({ careerRun, treino, lenda }: Game, at: number): boolean {
  return careerRun.crPolice && treino.obstacles && !lenda.inst?.calmAt(at);
}

/** Not on a road that others drive too, nor in a first lesson: there nobody who breaks through is followed either. */
export function policeBlockRoad(game: Game, at: number): boolean {
  return hasRoadblockAt(game, at) && !game.dailyRun && !game.onb.active && !game.online.match;
}

/** The road distance of the route's first roadblock beyond `distance`; infinite when none will stand there. */
export function roadblockAfter(game: Game, distance: number): number {
  const next = firstAbove(game.route.blitzes, distance) ?? Number.POSITIVE_INFINITY;
  return policeBlockRoad(game, next) ? next : Number.POSITIVE_INFINITY;
}

/** Lets the road run empty before a roadblock. Call it after the zone has set the traffic's density. */
export function quietBeforeRoadblock(game: Game): void {
  const { worldDistance, traffic, rivals, blitz } = game;
  const ahead = roadblockAfter(game, worldDistance - APPROACH.passed) - worldDistance;
  // One that viewers have called for is not on the route.
  if (ahead >= APPROACH.quietFrom && blitz.z >= 0) return;
  traffic.densityScale = 0;
  holdRivals(rivals, RIVALS_WAIT_S);
}

function putUpNextRoadblock(game: Game): void {
  const { worldDistance, blitz } = game;
  const at = roadblockAfter(game, worldDistance - APPROACH.passed);
  const ahead = at - worldDistance;
  if (at === blitz.distance || ahead <= APPROACH.putUpTo || ahead >= APPROACH.putUpFrom) return;
  putUpRoadblock(game, at);
}

/** At this road distance, which the player has not reached yet. */
export function putUpRoadblock(game: Game, at: number): void {
  const { route, worldDistance, blitz, traffic, player, treino, hud, commands } = game;
  spawnRoadblock(blitz, at, route.segmentAt(at).shoulder);
  if (treino.police) commands.tip('blitz');
  else showToast(hud, trHtml('race.blitz.ahead'));
  removeForBlitz(traffic, at - worldDistance, player.speed, APPROACH.keepCars, APPROACH.clearCars);
}

/** One step of a running race. */
export function updateBlitz(game: Game): void {
  putUpNextRoadblock(game);
  const events = updateRoadblock(game.blitz, game.tick.dt, game.worldDistance, game.player, true);
  if (events.crash && !game.tick.isSafe) game.commands.crash({ x: events.crashX, z: CONTACT_Z });
  else if (events.broke) blitzBroke(game, events.breakX, game.blitz, tr('race.blitz.broke'), true);
}

/** The player went through a barrier of `roadblock` at `x`. With `policeFollow`, one of its cruisers gives chase. */
export function blitzBroke(
  game: Game,
  x: number,
  roadblock: BlitzRoadblock,
  title: string,
  policeFollow: boolean,
): void {
  playBreak(game.audio);
  markSound(game, 'impact');
  addShake(game.rig, BREAK.shake);
  showBarrierBreak(game, x);
  vibrate(BREAK.vibrationMs);
  if (!policeFollow || !game.treino.police) {
    bigPopup(game.hud, title, tr(policeFollow ? 'race.blitz.noCops' : 'race.blitz.skimmed'), 'escape');
    return;
  }
  bigPopup(game.hud, title, tr('race.blitz.onTail'), 'police');
  game.commands.tip('brokeBlitz');
  const released = releaseChaser(roadblock);
  if (released && game.police.status !== 'arrest' && game.runMode !== 'chase') giveChase(game, released.x);
}

function giveChase({ police, traffic, player }: Game, x: number): void {
  if (police.cruiser) removeCar(traffic, police.cruiser);
  police.cruiser = null;
  startPursuit(police, spawnAt(traffic, 'police', x, CHASER.z, CHASER.speedShare * player.speed));
}
