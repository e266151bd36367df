/** The fields of `Game` that belong to the floors above. `flow` makes them, and `core` knows them only by type. */
import type { AccountClient } from '@/account/AccountClient';
import type { RankGoalBoard } from '@/account/boards/RankGoalBoard';
import type { Standings } from '@/account/runs/Standings';
import type { LazyUi } from '@/base/loading/lazyUi';
import type { CareerRun } from '@/career/race/CareerRun';
import type { TutorialFilm } from '@/coach/film/TutorialFilm';
import type { Onboarding } from '@/coach/Onboarding';
import type { StarterState } from '@/coach/starter/StarterState';
import type { Tips } from '@/coach/tips/Tips';
import type { TreinoRun } from '@/coach/training/TreinoRun';
import type { CockpitGate } from '@/cockpit/CockpitGate';
import type { RideState } from '@/cockpit/crew/RideState';
import type { CockpitDirector } from '@/cockpit/director/CockpitDirector';
import type { WebAds } from '@/economy/ads/WebAds';
import type { ContainerWatch } from '@/economy/trunk/containerWatch';
import type { CarAccessories } from '@/flow/car/carAccessories';
import type { LazyScreens } from '@/flow/LazyScreens';
import type { RunRecording } from '@/flow/run/runRecording';
import type { GarageState } from '@/garage/GarageState';
import type { AccountCarState } from '@/garage/look/accountCar';
import type { EngineKitState } from '@/garage/look/engineKits';
import type { EnginePreview } from '@/garage/look/enginePreview';
import type { LookPresetStore } from '@/garage/presets/LookPresetStore';
import type { VitrineFloor } from '@/garage/showroom/VitrineFloor';
import type { GhostDuelState } from '@/group/ghostDuel/ghostInRace';
import type { QuintaGlue } from '@/group/meet/QuintaGlue';
import type { PartyClient } from '@/group/party/link/PartyClient';
import type { RankedState } from '@/group/ranked/RankedState';
import type { SquadState } from '@/group/squad/SquadState';
import type { GameVoice } from '@/group/voice/GameVoice';
import type { Event500 } from '@/live/event500/runTicks';
import type { LendaDirector } from '@/live/legend/LendaDirector';
import type { LiveGame } from '@/live/mods/LiveGame';
import type { StreamerMode } from '@/live/stream/StreamerMode';
import type { HalloweenDraft } from '@/live/wither/halloweenDraft';
import type { MenuIdle } from '@/lobby/home/MenuIdle';
import type { InstallPrompt } from '@/lobby/install/InstallPrompt';
import type { CineState } from '@/lobby/scenes/CineState';
import type { SiegeBackdrop } from '@/lobby/scenes/SiegeBackdrop';
import type { RemoteCars } from '@/online/cars/RemoteCars';
import type { FreeRoamState } from '@/online/freeRoam/FreeRoamState';
import type { OnlineMatch } from '@/online/match/OnlineMatch';
import type { RestartNotice } from '@/online/notices/RestartNotice';
import type { OnlineQueue } from '@/online/queue/OnlineQueue';
import type { MpClient } from '@/online/relay/MpClient';
import type { SpectateState } from '@/online/spectate/SpectateState';
import type { TouchControlsHider } from '@/player/input/TouchControlsHider';
import type { EventsClient } from '@/progress/events/eventsClient';
import type { LevelNews } from '@/progress/levels/LevelNews';
import type { ReplayState } from '@/replay/ReplayState';
import type { SettingsUi } from '@/settings/settingsEntry';
import type { AvatarStore } from '@/social/avatar/AvatarStore';
import type { FriendList } from '@/social/friends/FriendList';
import type { Commands } from './Commands';

export abstract class Features {
  declare readonly commands: Commands;
  declare readonly screens: LazyScreens;
  declare readonly account: AccountClient;
  declare readonly accountCar: AccountCarState;
  declare readonly standings: Standings;
  declare readonly rankGoal: RankGoalBoard;
  /** The recorders of the player's driving. */
  declare readonly recording: RunRecording;

  /** The connection to the relay. */
  declare readonly mp: MpClient;
  declare readonly online: OnlineMatch;
  declare readonly queue: OnlineQueue;
  /** An announced restart of the relay. */
  declare readonly restart: RestartNotice;
  declare readonly freeRoam: FreeRoamState;
  declare readonly spectate: SpectateState;
  /** Friends in one another's cars. */
  declare readonly rides: RideState;
  /** The other players' cars. */
  declare readonly remotes: RemoteCars;
  declare readonly social: FriendList;
  /** The player's doll. */
  declare readonly avatar: AvatarStore;
  declare readonly party: PartyClient;
  declare readonly voice: GameVoice;
  declare readonly squad: SquadState;
  /** The player's standing in ranked duels, and the drive that opens them. */
  declare readonly ranked: RankedState;
  /** The ghost car that challenges drivers in free roam. */
  declare readonly fantasma: GhostDuelState;
  /** The weekly meet. */
  declare readonly qnGlue: QuintaGlue;

  /** The limited events, as far as they need the server. */
  declare readonly events: EventsClient;
  /** What the live modifiers do to a race. It is downloaded in the menu's idle time, or with the first run. */
  declare readonly live: LazyUi<LiveGame, 'raceEnd' | 'leaveRoom' | 'onWin'>;
  /** The lendas of the road. They are downloaded for the first run that may meet one. */
  declare readonly lenda: LazyUi<LendaDirector>;
  /** What a car of the season does to the slipstream of a duel. */
  declare readonly halloween: HalloweenDraft;
  /** The run beyond 500 km that all players watch. */
  declare readonly event500: Event500;

  /** The last seconds of the run, and what plays of them. */
  declare readonly replay: ReplayState;

  /** The coach of the first run, and the film around it. */
  declare readonly onb: Onboarding;
  declare readonly film: TutorialFilm;
  /** The training mode. */
  declare readonly treino: TreinoRun;
  /** The runs for the viewers of the player's own live. */
  declare readonly streamer: StreamerMode;
  /** The career's fase that is being driven. */
  declare readonly careerRun: CareerRun;

  /** The run behind the menu, and its camera. */
  declare readonly cine: CineState;
  /** The other scene that may stand there. */
  declare readonly siege: SiegeBackdrop;
  declare readonly menuIdle: MenuIdle;
  declare readonly ctlHide: TouchControlsHider;
  declare readonly tips: Tips;
  declare readonly install: InstallPrompt;
  declare readonly garage: GarageState;
  declare readonly starter: StarterState;
  declare readonly kit: EngineKitState;
  declare readonly accessories: CarAccessories;
  /** A rev of the engine in the menu. */
  declare readonly rev: EnginePreview;
  declare readonly ads: WebAds;
  /** The containers that the player holds. */
  declare readonly containerWatch: ContainerWatch;
  /** What a new level brings, until it has been told. */
  declare readonly levelNews: LevelNews;
  declare readonly presetStore: LookPresetStore;
  declare readonly settingsUi: SettingsUi;
  declare readonly vitrine: VitrineFloor;

  /** The view from inside the car: what is always there of it, once the server allows it, and the rest, once loaded. */
  declare ckGate: CockpitGate | null;
  declare cockpit: CockpitDirector | null;
}
