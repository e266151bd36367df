/**
 * A saved replay on the game's own road: the route and the traffic are made again from the race's seed, and the cars
 * drive by what was recorded. It begins and ends in the menu, and changes nothing that is stored.
 */
import { closeDialogs } from '@/base/dom/dialogs';
import { asRecord } from '@/base/fields';
import type { CarLook } from '@/cars/look/carLook';
import { clampLook } from '@/cars/owned/clampLook';
import { rightsOf } from '@/cars/owned/pageLooks';
import { showRecordedCrash } from '@/core/effects/impacts';
import { showOwnCar, showRaceGroups } from '@/core/effects/RaceEffects';
import type { Game } from '@/core/Game';
import { rkTraffic } from '@/core/race/rankedRoad';
import { roadExtras } from '@/core/race/road/roadSpecials';
import { clearRoad } from '@/core/run/clearRoad';
import { RunState } from '@/core/run/RunState';
import { resetRoute } from '@/core/run/routeReset';
import { changeState } from '@/core/stateChange';
import { closeGarage } from '@/garage/garageEntry';
import { wearLook } from '@/garage/look/applyLook';
import { dropPreviews } from '@/garage/preview/dropPreviews';
import { showScreen } from '@/hud/Hud';
import { stopCinematic } from '@/lobby/scenes/sceneSwitch';
import { clearRemotes, setupRemotes } from '@/online/cars/remoteRoster';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { readRosterEntry } from '@/online/relay/relayRecords';
import { blankPose } from '@/player/CarPose';
import { flushLook } from '@/player/model/carModelSlot';
import { prepareNow } from '@/render/warmup/shaderWarmup';
import { matchBiomeMode, matchRouteOptions } from '@/road/biomes/matchBiomes';
import type { RouteOptions } from '@/road/route/RouteGenerator';
import { closeSettings } from '@/settings/settingsEntry';
import { playCrash } from '@/sound/cues/gameCues';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { setSync } from '@/traffic/schedule/syncedCars';
import type { TrafficSchedule } from '@/traffic/schedule/trafficSchedule';
import { syncYield } from '@/traffic/schedule/trafficYields';
import type { ReplayMeta } from './file/replayStore';
import type { ReplayData, ReplayHeader } from './file/replayTypes';
import { OWN_CAR, ReplayPlayer } from './ReplayPlayer';
import { savedFrame } from './savedFrame';
import type { CanvasVideo } from './screen/replayVideo';

export class SavedViewing {
  /** Plays the replay. */
  readonly sr: ReplayPlayer;
  /** What the recorded player's car wears. */
  readonly look: CarLook;
  /** The traffic of the race. */
  readonly sch: TrafficSchedule;
  /** The video under way. */
  video: CanvasVideo | null = null;
  /** The recorded player was watching the others, so that there is no car. */
  hidden = false;
  readonly pose = blankPose();
  /** Which car the last frame followed: an index into the others, or `OWN_CAR`. And how it was. */
  followed: number = OWN_CAR;
  readonly focus = { x: 0, yaw: 0, v: 0 };
  /** Made once, since every frame hands them on. */
  readonly onYield: (car: number, dir: number, at: number) => void;
  readonly onCrash: (x: number, z: number, side: number) => void;

  constructor(
    private readonly game: Game,
    data: ReplayData,
    readonly meta: ReplayMeta,
  ) {
    this.sr = new ReplayPlayer(data);
    this.look = ownLook(data.header) ?? game.look;
    this.sch = scheduleOf(data.header);
    this.onYield = (car, dir, at) => void syncYield(game.traffic, car, dir, at);
    this.onCrash = (x, z, side) => {
      showRecordedCrash(game, { x, z: z + game.player.root.position.z }, side, this.look);
      playCrash(game.audio);
    };
  }

  frame(): void {
    savedFrame(this.game, this);
  }

  /** Back to the menu, and to the list unless a match is waiting. */
  exit(toList = true): void {
    exitSaved(this.game, toList);
  }
}

const rosterOf = ({ players }: ReplayHeader) => players.map((entry) => readRosterEntry(asRecord(entry)));

/** A file may hold anything for a look: what its player could not wear is taken off. */
function ownLook(header: ReplayHeader): CarLook | null {
  const own = rosterOf(header).find(({ id }) => id === header.me);
  return own ? clampLook(own.look, rightsOf(Boolean(own.vip), own.owned)) : null;
}

function routeOf({ seed, biomes, bm }: ReplayHeader): RouteOptions & { seed: number } {
  return matchRouteOptions({ seed, fx: { biomes }, bm });
}

function scheduleOf(header: ReplayHeader): TrafficSchedule {
  if (!header.rf) return new SyncTraffic(header.seed, header.tk === 1);
  return rkTraffic(routeOf(header));
}

/** Whoever waits for others is told so. */
export function canWatch(game: Game): boolean {
  return game.state === 'menu' && releasePlayer(game, { strictly: true });
}

export async function watchSaved(game: Game, data: ReplayData, meta: ReplayMeta): Promise<void> {
  const { replayControls } = game.screens;
  if (!canWatch(game)) return;
  const controls = await replayControls.fetch();
  if (!controls || !canWatch(game)) return;
  leaveMenuScene(game);
  const viewing = new SavedViewing(game, data, meta);
  game.replay.saved = viewing;
  setUpCars(game, viewing);
  layRoad(game, viewing);
  changeState(game, 'replay');
  showScreen(game.hud, 'viewer');
  controls.open(viewing);
}

function leaveMenuScene(game: Game): void {
  // The list may have been opened over another dialog.
  closeDialogs();
  closeGarage(game);
  closeSettings(game);
  dropPreviews(game);
  stopCinematic(game);
  showRaceGroups(game);
}

function setUpCars(game: Game, { sr }: SavedViewing): void {
  const { remotes, player, renderer } = game;
  const { header } = sr.data;
  wearLook(game);
  flushLook(player);
  setupRemotes(remotes, rosterOf(header), header.me);
  // In the menu their shaders would wait for an idle moment, and a replay has none. Nobody is to be late in it.
  for (const { group } of remotes.cars) remotes.group.add(group);
  prepareNow(renderer, remotes.group);
  remotes.hold = remotes.rc.sim = true;
}

function layRoad(game: Game, { sr, sch }: SavedViewing): void {
  const { traffic, rivals } = game;
  const { header } = sr.data;
  const isDuel = header.mode === 'racha';
  clearRoad(game);
  game.run = new RunState();
  game.run.wdOffset = header.wdo;
  resetRoute(game, routeOf(header), isDuel || header.rr === 1);
  rivals.enabled = false;
  traffic.slowTrucks = header.tk === 1;
  traffic.sync.noScript = isDuel;
  setSync(traffic, sch);
  roadExtras(game, { inRoom: matchBiomeMode(header.bm, false).on, onSchedule: true });
}

function exitSaved(game: Game, toList: boolean): void {
  const { replay, remotes, traffic, rivals, player, hud, screens } = game;
  if (!replay.saved) return;
  replay.saved.video?.cancel();
  replay.saved = null;
  replay.rplSound.on = false;
  screens.replayControls.inst?.close();

  clearRemotes(remotes);
  remotes.hold = remotes.rc.sim = false;
  remotes.watchId = null;
  clearRoad(game);
  traffic.sync.noScript = false;
  rivals.enabled = true;
  player.root.position.z = 0;
  showOwnCar(game, true);
  wearLook(game);
  game.run = new RunState();
  resetRoute(game);

  changeState(game, 'menu');
  showScreen(hud, 'menu');
  if (toList) screens.replays.ui.open();
}
