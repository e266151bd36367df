/** Training: a solo run on the player's own terms, which asks for no ticket and earns no record, gold or rank. */
import type { Markup } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { showToast } from '@/hud/race/Notices';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { CHUNK_LENGTH, type RouteSegment } from '@/track/routeModel';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { easeTimeFactor } from '../timeFactor';
import { loadTreinoOpts, type TreinoOpts } from './treinoOptions';

registerTexts({ 'treino.toast': '<strong>Treino</strong> · não vale prêmio nem recorde' });

const LIGHT_TRAFFIC = 0.5;
const EASING = { rate: 2.4, snap: 0.002 } as const;
const PITCH_FOLLOWS = 0.5;
/** The roadblock that a training meets early: its window on the road, and what it needs of its stretch. */
const OBSTACLE = { fromM: 1500, toM: 2400, leastStretchM: 384, clearOfEndsM: 144, share: 0.3 } as const;
const OBSTACLE_ZONES = new Set(['open', 'city', 'beach']);

export class TreinoRun {
  opts = loadTreinoOpts();
  /** The next start is a training. It stays set through the run, so that "again" is one too. */
  armed = false;
  active = false;
  /** The time factor. */
  k = 1;
  /** This run's roadblock has been placed. */
  extraDone = false;
  /** While a benchmark borrows the mode: the player's own options, and what it says at the start. */
  bench: { saved: TreinoOpts; toast: Markup } | null = null;
  /** The benchmark drives. */
  perfBot = false;

  constructor(readonly game: Game) {}

  /** The run may have police. */
  get police(): boolean {
    return !this.active || this.opts.police;
  }
  get obstacles(): boolean {
    return !this.active || this.opts.obstacles;
  }
  get trafficScale(): number {
    return this.active && this.opts.traffic === 'light' ? LIGHT_TRAFFIC : 1;
  }
}

/** At every start. Answers whether this run is a training. */
export function beginTreino(treino: TreinoRun, allowed: boolean): boolean {
  treino.armed &&= allowed && (switchOn('treino') || treino.bench !== null);
  treino.active = treino.armed;
  treino.extraDone = false;
  setFactor(treino, 1);
  if (treino.active) showToast(treino.game.hud, treino.bench?.toast ?? trHtml('treino.toast'));
  return treino.active;
}

export function armBench(treino: TreinoRun, opts: TreinoOpts, toast: Markup): void {
  treino.bench = { saved: treino.bench?.saved ?? treino.opts, toast };
  treino.opts = opts;
  treino.armed = true;
}

export function endTreino(treino: TreinoRun): void {
  treino.active = treino.armed = treino.perfBot = false;
  setFactor(treino, 1);
  treino.opts = treino.bench?.saved ?? treino.opts;
  treino.bench = null;
}

/** Light traffic is light from the first metre: every other car leaves, counted from the back. */
export function afterPopulate(treino: TreinoRun, traffic: TrafficManager): void {
  if (treino.trafficScale === 1) return;
  const backToFront = [...traffic.cars].sort((a, b) => b.z - a.z);
  for (let index = 0; index < backToFront.length; index += 2) removeCar(traffic, backToFront[index]);
}

/** Once a frame, with its real length. Answers the factor by which the game's time passes. */
export function treinoWarp(treino: TreinoRun, state: GameState, dt: number): number {
  if (!treino.active) return 1;
  if (!treino.extraDone) bringRoadblockForward(treino.game.route);
  treino.extraDone = true;
  if (state === 'paused') return 1;
  setFactor(
    treino,
    state === 'running' ? easeTimeFactor(treino.k, treino.opts.slow, EASING.rate * dt, EASING.snap) : 1,
  );
  return treino.k;
}

function setFactor(treino: TreinoRun, k: number): void {
  if (k === treino.k) return;
  treino.k = k;
  treino.game.audio.timeWarp = 1 - (1 - k) * PITCH_FOLLOWS;
}

function bringRoadblockForward({ blitzes, highways, segments }: RouteGenerator): void {
  const at = treinoBlitzAt(segments);
  if (at === null) return;
  const later = blitzes.filter((distance) => distance >= highways[0].end);
  blitzes.splice(0, blitzes.length, at, ...later);
}

/** The middle of a chunk, early on the first highway, with a long clear view. */
export function treinoBlitzAt(segments: readonly RouteSegment[]): number | null {
  for (const { highway, start, end, type, prof, biomeGap } of segments) {
    if (highway !== 0 || start > OBSTACLE.toM) break;
    if (prof || biomeGap || !OBSTACLE_ZONES.has(type) || end - start < OBSTACLE.leastStretchM) continue;
    const from = Math.max(start + OBSTACLE.clearOfEndsM, OBSTACLE.fromM);
    const to = Math.min(end - OBSTACLE.clearOfEndsM, OBSTACLE.toM);
    if (from <= to) return (Math.round((from + OBSTACLE.share * (to - from)) / CHUNK_LENGTH) + 0.5) * CHUNK_LENGTH;
  }
  return null;
}
