/**
 * The one object that owns the running game. It is state only: what the game does are the plain functions that
 * take it first. Fields that belong together are a record, declared in the module that runs them.
 */
import { Scene } from 'three';
import { loadLook } from '@/cars/look/lookStore';
import { Hud } from '@/hud/Hud';
import { BackfireGenerator } from '@/player/BackfireGenerator';
import { CameraRig } from '@/player/camera/CameraRig';
import { DriftScoreHud } from '@/player/drift/DriftScoreHud';
import type { InputHub } from '@/player/input/InputHub';
import type { PlayerCar } from '@/player/PlayerCar';
import type { GameRenderer } from '@/render/GameRenderer';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import type { WorldStreamer } from '@/road/world/WorldStreamer';
import type { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { loadSettings } from '@/shell/settings/settings';
import { MusicMixer } from '@/sound/music/MusicMixer';
import type { CopRadio } from '@/sound/radio/CopRadio';
import type { SoundEngine } from '@/sound/SoundEngine';
import type { HeliDirector } from '@/traffic/helicopter/HeliDirector';
import { BlitzRoadblock } from '@/traffic/police/BlitzRoadblock';
import { PoliceChaser } from '@/traffic/police/PoliceChaser';
import { PoliceManager } from '@/traffic/police/PoliceManager';
import { StreetRivals } from '@/traffic/rivals/StreetRivals';
import { TrafficManager } from '@/traffic/TrafficManager';
import { SoundState } from './audio/stepSound';
import { LookBackState } from './car/cameraTargets';
import type { EnfeitesControls } from './car/EnfeitesControls';
import { createCambio } from './car/manualGears';
import { PadStepState } from './car/PadStepState';
import type { RaceEffects } from './effects/RaceEffects';
import { Features } from './Features';
import { FrameLoopState } from './frame/FrameLoopState';
import { StartPreparation } from './frame/startPreparation';
import { ResultBackdrop } from './gameover/resultBackdrop';
import type { GameState } from './gameStates';
import { GraphicsState } from './graphics/GraphicsState';
import { DetectorState } from './race/police/radarDetector';
import { RoadSpecials } from './race/road/roadSpecials';
import { DraftState } from './race/slipstream';
import { PowersState } from './race/specialPowers';
import type { WeatherState } from './race/zone/weather';
import { ZoneState } from './race/zone/zoneUpdate';
import { SeasonState } from './run/eventScene';
import { LocalBests } from './run/localBests';
import { type RunMode, RunState } from './run/RunState';
import type { Batches } from './start/sceneWiring';
import { WarmState } from './start/WarmState';
import { RoadLookups } from './step/RoadLookups';
import { Tick } from './step/Tick';
import { ViewState } from './step/ViewState';

export class Game extends Features {
  /** Only `changeState` changes it. */
  readonly state: GameState = 'menu';
  /** The scene's clock in seconds: it slows down in a crash and stands in a pause. */
  time = 0;
  /** Metres of road that have passed under the car. The car itself stays at z = 0. */
  worldDistance = 0;

  readonly settings = loadSettings();
  /** The player's car as it was built and painted. Always this one object: see `replaceLook`. */
  readonly look = loadLook();
  readonly bests = new LocalBests();

  /** What the next start begins; it outlives the run, so that "again" repeats the mode. */
  runMode: RunMode = 'classic';
  /** A classic run on the road of the day. It has a ranking of its own, and no police. */
  dailyRun = false;
  run = new RunState();
  readonly tick = new Tick();
  readonly zone = new ZoneState();
  readonly season = new SeasonState();
  readonly powers = new PowersState();
  readonly draft = new DraftState();
  readonly detector = new DetectorState();
  readonly view = new ViewState();
  readonly lookBack = new LookBackState();
  readonly padButtons = new PadStepState();
  readonly sound = new SoundState();
  readonly lookups = new RoadLookups(this);

  readonly loop = new FrameLoopState();
  readonly preparation = new StartPreparation();
  readonly warm = new WarmState();
  readonly graphics = new GraphicsState();

  /** The road of the run, or of the menu. Every start makes a new one. */
  route = new RouteGenerator();
  readonly traffic = new TrafficManager();
  readonly police = new PoliceManager();
  readonly blitz = new BlitzRoadblock();
  /** The one police car of the chase mode. */
  readonly chase = new PoliceChaser();
  readonly rivals = new StreetRivals();
  /** The police helicopter, once it has been downloaded. */
  heli: HeliDirector | null = null;
  readonly specials = new RoadSpecials(this);
  readonly backfire = new BackfireGenerator(this.settings);
  readonly scene = new Scene();
  readonly backdrop = new ResultBackdrop();
  readonly hud = new Hud();
  readonly drift2Hud = new DriftScoreHud();
  /** The manual gearbox. */
  readonly cambio = createCambio(this);

  readonly rig: CameraRig;
  readonly music = new MusicMixer();

  // `furnishGame` makes these one after the other, since together they would hold the boot screen still.
  declare readonly renderer: GameRenderer;
  /** The sky and the night's light. */
  declare readonly env: SkyEnvironment;
  declare readonly world: WorldStreamer;
  declare readonly player: PlayerCar;
  declare readonly effects: RaceEffects;
  declare readonly weather: WeatherState;
  declare readonly batches: Batches;
  declare readonly audio: SoundEngine;
  declare readonly copRadio: CopRadio;
  /** The horn and the hazard lights. */
  declare readonly enfeites: EnfeitesControls;
  declare readonly input: InputHub;

  constructor(
    /** Its size is the size of the view. */
    readonly app: HTMLElement,
    readonly canvas: HTMLCanvasElement,
  ) {
    super();
    this.rig = new CameraRig(app.clientWidth / Math.max(1, app.clientHeight));
  }
}
