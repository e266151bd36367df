/** Joins the road's specials to a run: forks, mountain passes, the avenue's islands and its speed bumps. */
import { Group, type Object3D } from 'three';
import type { Game } from '@/core/Game';
import { isPlainRun } from '@/core/gameQueries';
import { bigPopup } from '@/hud/race/Notices';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { FORK_PCT, MATCH_FORKS, matchBiomeMode } from '@/road/biomes/matchBiomes';
import { FORK_TUNING, type ForkRules } from '@/road/forks/ForkPlanner';
import { attachForks, detachForks, ForkRuntime } from '@/road/forks/ForkRuntime';
import { AvenueIslands, attachIslands, detachIslands } from '@/road/hazards/AvenueIslands';
import { SpeedBumps } from '@/road/hazards/SpeedBumps';
import { attachTouge, detachTouge, TougeDirector, tougeEvents } from '@/road/touge/TougeDirector';
import { setSkyDense } from '@/scenery/sky/skyAir';
import { switchOn } from '@/shell/launch/launchSwitches';
import { tr } from '@/shell/text/texts';
import { playDetectorAlert } from '@/sound/cues/gameCues';
import { holdRivals } from '@/traffic/rivals/StreetRivals';
import { soundAlarm } from '../police/pursuit';
import { blitzBroke, hasRoadblockAt, policeBlockRoad, RIVALS_WAIT_S } from '../police/roadblocks';
import { RoadRelief } from './roadRelief';

const PREPARE_LIMIT_MS = 3000;

export class RoadSpecials {
  readonly forks = new ForkRuntime();
  readonly touge = new TougeDirector();
  readonly islands = new AvenueIslands();
  /** The speed bumps. */
  readonly qm = new SpeedBumps();
  readonly relief: RoadRelief;
  /** What they show besides the road itself. */
  readonly group = new Group().add(this.touge.group, this.islands.group, this.qm.group);

  constructor(game: Game) {
    this.relief = new RoadRelief(game);
  }
}

/** Whether others see the same road: in a room with biomes, and wherever the traffic keeps to a schedule. */
interface SharedRoad {
  inRoom: boolean;
  onSchedule: boolean;
}

function sharedRoad(game: Game): SharedRoad {
  return { inRoom: hasRoomBiomes(game), onSchedule: game.dailyRun || game.online.match !== null };
}

/** At the start of a run, once its route is laid. */
export function roadExtras(game: Game, { inRoom, onSchedule }: SharedRoad = sharedRoad(game)): void {
  const { specials, route, world, traffic, police, rivals, player } = game;
  const shared = {
    route,
    traffic,
    player,
    drivers: [police, rivals],
    holdRivals: () => holdRivals(rivals, RIVALS_WAIT_S),
  };
  traffic.sync.hideSticky = onSchedule && !inRoom;
  const forks = inRoom ? MATCH_FORKS : onSchedule ? null : soloForks(game);
  if (forks) {
    const host = {
      ...shared,
      world,
      police,
      follow: [game.weather.rain.group, ...game.effects.followers],
      onRadar: (kmh: number) => flashRadar(game, kmh),
    };
    attachForks(specials.forks, host, forks);
  }
  attachTouge(specials.touge, {
    ...shared,
    low: world.lowScenery,
    synced: onSchedule,
    replayed: game.replay.saved !== null,
    hasRoadblockAt: (at) => hasRoadblockAt(game, at),
    isHauntedAt: (at) => game.lenda.inst?.calmAt(at) === true,
    setDense: (level) => setSkyDense(game.env, level),
    popup: (title, text) => bigPopup(game.hud, title, text, 'escape'),
    prepare: (object) => prepareForRoute(game, object),
  });
  attachIslands(specials.islands, shared);
}

/** The player is in a match whose road has biomes, and with them forks and passes. The weekly meet's never has. */
export function hasRoomBiomes({ online: { match } }: Game): boolean {
  return match !== null && matchBiomeMode(match.bm, Boolean(match.qn)).on;
}

/** Training, a live stream and the career's fases keep to the road that they were laid out for. */
function soloForks(game: Game): ForkRules | null {
  if (!switchOn('forks2') || !isPlainRun(game)) return null;
  return { straight: switchOn('forksRetas'), pct: switchOn('biomasMp') ? FORK_PCT.solo : FORK_TUNING.pct, radar: true };
}

export function detachRoadExtras({ specials }: Game): void {
  detachIslands(specials.islands);
  detachForks(specials.forks);
  detachTouge(specials.touge);
}

/** Compiles what the route will show further on, without waiting for it. */
export function prepareForRoute({ renderer }: Game, object: Object3D): void {
  prepareObject(renderer, object, PREPARE_LIMIT_MS).catch((error) => console.warn('[aquecimento]', error));
}

function flashRadar(game: Game, kmh: number): void {
  soundAlarm(game, tr('race.cop.radar'), tr('race.cop.radarExpress', { kmh }));
  playDetectorAlert(game.audio);
}

/** The mountain pass in a running step: its cars and its roadblock can be hit, unless the player's car is immune. */
export function updateTouge(game: Game): void {
  const { tick, specials } = game;
  const { touge } = specials;
  const met = tougeEvents(touge, tick.dt, game.worldDistance, true);
  if (met.crash && !tick.isSafe) game.commands.crash(met.crash);
  else if (met.broke !== null) {
    blitzBroke(game, met.broke, touge.block, tr('race.blitz.brokeBlock'), policeBlockRoad(game, touge.block.distance));
  }
}
