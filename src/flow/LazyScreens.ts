/** Every screen that is downloaded on first use. A feature opens another's screen through its holder here. */
import { lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { toggleSilence } from '@/online/match/raceVoice';
import { loadFeatureTexts } from '@/shell/text/languages';

export class LazyScreens {
  readonly graphicsPick = lazyUi(
    () => import('@/lobby/home/graphics/GraphicsPick'),
    ({ GraphicsPick }) => new GraphicsPick(this.game),
  );

  readonly treinoOptions = lazyUi(
    () => import('@/coach/training/TreinoDialog'),
    ({ TreinoDialog }) => new TreinoDialog(this.game),
  );

  readonly news = lazyUi(
    () => import('@/lobby/news/NewsDialog'),
    ({ NewsDialog }) => new NewsDialog(),
  );

  readonly guides = lazyUi(
    () => import('@/lobby/guides/Guides'),
    ({ Guides }) => new Guides(),
    ['close'],
  );

  readonly account = lazyUi(
    () => import('@/account/screen/AccountUi'),
    ({ AccountUi }) => new AccountUi(this.game),
    ['render', 'showError'],
  );
  readonly pushOffer = lazyUi(
    () => import('@/account/push/PushOffer'),
    ({ PushOffer }) => new PushOffer(this.game),
  );
  readonly tester = lazyUi(
    () => import('@/account/tester/TesterUi'),
    ({ TesterUi }) => new TesterUi(this.game),
  );
  readonly ranking = lazyUi(
    () => import('@/account/ranking/RankingBoards'),
    ({ RankingBoards }) => new RankingBoards(this.game),
  );
  readonly settings = lazyUi(
    () => import('@/settings/SettingsScreen'),
    ({ SettingsScreen }) => new SettingsScreen(this.game),
  );
  readonly controlsEditor = lazyUi(
    () => import('@/settings/controls/editor/HudEditor'),
    ({ HudEditor }) => new HudEditor(this.game),
  );
  readonly garage = lazyUi(
    () => import('@/garage/panel/GaragePanel'),
    ({ GaragePanel }) => new GaragePanel(this.game),
  );
  readonly trunk = lazyUi(
    () => import('@/economy/trunk/TrunkController'),
    ({ TrunkController }) => new TrunkController(this.game),
    ['forceClose', 'followAccount'],
  );
  readonly shop = lazyUi(
    () => import('@/shop/ShopUi'),
    ({ ShopUi }) => new ShopUi(this.game),
    ['refresh'],
  );
  readonly market = lazyUi(
    () => import('@/economy/market/MarketUi'),
    ({ MarketUi }) => new MarketUi(this.game),
    ['refresh'],
  );
  /** Prizes for merit; and the wheel, which stands in their place while the server has merit switched off. */
  readonly spin = lazyUi(
    () => import('@/economy/spin/SpinUi'),
    ({ SpinUi }) => new SpinUi(this.game),
    ['refresh'],
  );
  readonly spinOld = lazyUi(
    () => import('@/economy/spin/SpinUiOld'),
    ({ SpinUiOld }) => new SpinUiOld(this.game),
    ['refresh'],
  );
  readonly galpao = lazyUi(
    () => import('@/economy/galpao/GalpaoUi'),
    ({ GalpaoUi }) => new GalpaoUi(this.game),
  );
  readonly mail = lazyUi(
    () => import('@/social/mail/MailUi'),
    ({ MailUi }) => new MailUi(this.game),
    ['refresh', 'hide', 'followAccount', 'followScreen'],
  );
  readonly gifts = lazyUi(
    () => import('@/economy/gifts/GiftUi'),
    ({ GiftUi }) => new GiftUi(this.game),
  );
  readonly pass = lazyUi(
    () => import('@/progress/pass/PassUi'),
    ({ PassUi }) => new PassUi(this.game),
    ['refresh', 'followScreen'],
  );
  readonly daily = lazyUi(
    () => import('@/progress/daily/DailyPopup'),
    ({ DailyPopup }) => new DailyPopup(this.game),
  );
  /** The level in the lobby's top bar, the trail of levels, and the moment of a new one. */
  readonly levels = lazyUi(
    () => import('@/progress/levels/LevelScreens'),
    ({ LevelScreens }) => new LevelScreens(this.game),
  );
  readonly goals = lazyUi(
    () => import('@/progress/goals/FirstGoalsPanel'),
    ({ FirstGoalsPanel }) => new FirstGoalsPanel(this.game),
  );
  readonly achievements = lazyUi(
    () => import('@/progress/achievements/AchievementsSheet'),
    ({ AchievementsSheet }) => new AchievementsSheet(this.game),
  );
  /** What is coming, and the form for bugs and ideas. */
  readonly roadmap = lazyUi(
    () => import('@/progress/roadmap/RoadmapUi'),
    ({ RoadmapUi }) => new RoadmapUi(this.game),
  );
  readonly earn = lazyUi(
    () => import('@/economy/earn/EarnUi'),
    ({ EarnUi }) => new EarnUi(this.game),
  );
  readonly starter = lazyUi(
    () => import('@/coach/starter/StarterUi'),
    ({ StarterUi }) => new StarterUi(this.game),
  );
  readonly online = lazyUi(
    () => import('@/online/queue/MultiplayerUi'),
    ({ MultiplayerUi }) => new MultiplayerUi(this.game),
  );
  readonly results = lazyUi(
    () => import('@/online/screens/RaceResults'),
    ({ RaceResults }) => new RaceResults(this.game),
  );
  readonly queueBar = lazyUi(
    () => import('@/online/queue/bar/QueueBar'),
    ({ QueueBar }) => new QueueBar(this.game),
    ['hide', 'lost'],
    { visible: false },
  );
  readonly privateRoom = lazyUi(
    () => import('@/online/queue/privateRoom/PrivateRoomDialog'),
    ({ PrivateRoomDialog }) => new PrivateRoomDialog(this.game),
    ['close'],
  );

  /** The banner of a live show in the menu, the count to its start, its splash and its end. */
  readonly liveNight = lazyUi(
    () => import('@/live/liveNight'),
    ({ LiveNight }) => new LiveNight(),
  );

  /** The chat's channels, which count what is new while the panel is closed. It downloads the panel itself. */
  readonly community = lazyUi(
    () => import('@/social/community/CommunityUi'),
    ({ CommunityUi }) => new CommunityUi(this.game),
    ['syncPeek', 'follow', 'followScreen'],
    { isOpen: () => false, isBlocked: () => false },
  );
  /** The panels of the staff and of Support, and a player's request for a review. */
  readonly equipe = lazyUi(
    () => import('@/social/staff/EquipePanel'),
    ({ EquipePanel }) => new EquipePanel(this.game.account),
  );
  readonly suporte = lazyUi(
    () => import('@/social/staff/SuportePanel'),
    ({ SuportePanel }) => new SuportePanel(this.game.account),
  );
  readonly review = lazyUi(
    () => import('@/social/staff/reviewRequest'),
    ({ openReview }) => ({ open: () => openReview(this.game.account) }),
  );
  readonly friends = lazyUi(
    () => import('@/social/friends/SocialPanel'),
    ({ SocialPanel }) => new SocialPanel(this.game),
  );
  readonly avatar = lazyUi(
    () => import('@/social/avatar/AvatarEditor'),
    ({ AvatarEditor }) => new AvatarEditor(this.game.avatar),
  );
  readonly party = lazyUi(
    () => import('@/group/party/PartyUi'),
    ({ PartyUi }) => new PartyUi(this.game),
    ['paint', 'close'],
  );
  /** Shows the invitations of friends, and listens for them. */
  readonly partyInvites = lazyUi(
    () => import('@/group/party/invites/PartyInvites'),
    ({ PartyInvites }) => new PartyInvites(this.game),
    ['followParty'],
  );
  /** Corvena Live: its card on the modes screen, and the panel that joins the game to a live and starts its runs. */
  readonly streamerCard = lazyUi(
    () => import('@/live/stream/StreamerCard'),
    ({ StreamerCard }) => new StreamerCard(this.game),
  );
  readonly streamer = lazyUi(
    () => import('@/live/stream/StreamerPanel'),
    ({ StreamerPanel }) => new StreamerPanel(this.game),
    ['followAccount'],
  );
  /** The career's card on the modes screen, and its map, from which the fases start. */
  readonly careerCard = lazyUi(
    () => import('@/career/CarreiraCard'),
    ({ CarreiraCard }) => new CarreiraCard(this.game),
    ['followAccount'],
  );
  readonly career = lazyUi(
    async () => {
      const [module] = await Promise.all([import('@/career/screen/CarreiraUi'), loadFeatureTexts('carreira')]);
      return module;
    },
    ({ CarreiraUi }) => new CarreiraUi(this.game),
    ['followAccount'],
  );
  /** Its room goes on while the player drives. */
  readonly tournaments = lazyUi(
    () => import('@/group/tournaments/TorneiosUi'),
    ({ TorneiosUi }) => new TorneiosUi(this.game),
  );
  /** The weekly meet: its card, the panel in its pit, and what hangs over its heats. */
  readonly meet = lazyUi(
    () => import('@/group/meet/screen/QuintaUi'),
    ({ QuintaUi }) => new QuintaUi(this.game),
  );
  /** The hub of the ranked duel, its search, and its result. */
  readonly ranked = lazyUi(
    () => import('@/group/ranked/hub/RankedUi'),
    ({ RankedUi }) => new RankedUi(this.game),
    ['netError', 'close', 'clearResult'],
  );
  /** The player's emblem in the lobby, and the drive that opens the ranked duel. */
  readonly rankedLobby = lazyUi(
    () => import('@/group/ranked/lobby/RankedLobby'),
    ({ RankedLobby }) => new RankedLobby(this.game),
  );
  /** What lies over the party's cars in the menu. */
  readonly squad = lazyUi(
    () => import('@/group/squad/lobby/SquadLobbyUi'),
    ({ SquadLobbyUi }) => new SquadLobbyUi(this.game),
  );
  readonly profile = lazyUi(
    () => import('@/social/profile/ProfileUi'),
    ({ ProfileUi }) => new ProfileUi(this.game),
  );
  readonly goldenCard = lazyUi(
    () => import('@/social/golden/GoldenLiveCard'),
    ({ GoldenLiveCard }) => new GoldenLiveCard(this.game),
    ['close'],
  );
  /** Dresses the menu for the event that runs. */
  readonly events = lazyUi(
    () => import('@/progress/events/EventsUi'),
    ({ EventsUi }) => new EventsUi(this.game),
  );
  readonly gift = lazyUi(
    () => import('@/lobby/gift/GiftOffer'),
    ({ GiftOffer }) => new GiftOffer(this.game),
    ['refresh'],
  );
  readonly liveFeed = lazyUi(
    () => import('@/lobby/feed/LiveFeed'),
    ({ LiveFeed }) => new LiveFeed(this.game),
  );
  readonly lobbyHome = lazyUi(
    () => import('@/lobby/home/LobbyHome'),
    ({ LobbyHome }) => new LobbyHome(this.game),
  );

  readonly specEye = lazyUi(
    () => import('@/hud/race/SpecEye'),
    ({ SpecEye }) => new SpecEye(),
  );
  readonly spectateBar = lazyUi(
    () => import('@/online/spectate/SpectateBar'),
    ({ SpectateBar }) => new SpectateBar(this.game),
  );
  readonly crashSheet = lazyUi(
    () => import('@/online/crashSheet/CrashSheet'),
    ({ CrashSheet }) => new CrashSheet(this.game),
  );
  readonly freeBoard = lazyUi(
    () => import('@/online/screens/FreeRoomBoard'),
    ({ FreeRoomBoard }) => new FreeRoomBoard(),
    ['stop', 'update'],
  );

  readonly replayBar = lazyUi(
    () => import('@/replay/instant/ReplayBar'),
    ({ ReplayBar }) => new ReplayBar(this.game),
  );
  readonly replays = lazyUi(
    () => import('@/replay/screen/ReplaysList'),
    ({ ReplaysList }) => new ReplaysList(this.game),
  );
  readonly replayControls = lazyUi(
    () => import('@/replay/screen/ReplayControls'),
    ({ ReplayControls }) => new ReplayControls(this.game),
  );
  readonly roomChat = lazyUi(
    () => import('@/online/people/roomChat/RoomChatUi'),
    ({ RoomChatUi }) => new RoomChatUi(this.game),
  );
  /** The buttons and the list of the voice chat. */
  readonly voices = lazyUi(
    () => import('@/group/voice/VoicesUi'),
    ({ VoicesUi }) => new VoicesUi(this.game),
  );
  /** The push-to-talk radio of a match. */
  readonly radio = lazyUi(
    () => import('@/group/radio/RadioBox'),
    ({ RadioBox }) => new RadioBox(this.game),
    ['applyVolume', 'refreshMutes'],
  );
  /** Who rides along in a shared car, and who talks there. */
  readonly crew = lazyUi(
    () => import('@/cockpit/crew/CrewUi'),
    ({ CrewUi }) => new CrewUi(this.game),
  );
  readonly pauseRoom = lazyUi(
    () => import('@/online/people/PauseRoom'),
    ({ PauseRoom }) => new PauseRoom(this.game),
  );
  readonly report = lazyUi(
    () => import('@/online/people/report/ReportDialog'),
    ({ ReportDialog }) => new ReportDialog(this.game),
  );
  /** What hangs over an online race: the grid before it, the live board, the mark of a classic one. */
  readonly entrada = lazyUi(
    () => import('@/online/entry/EntradaDirector'),
    ({ EntradaDirector }) => new EntradaDirector(this.game),
    ['stop'],
  );
  readonly liveBoard = lazyUi(
    () => import('@/online/screens/LiveBoard'),
    ({ LiveBoard }) => new LiveBoard(this.game.settings.mpBoard, (id) => toggleSilence(this.game, id)),
    ['clear', 'setBoardMode'],
  );
  readonly classicMark = lazyUi(
    () => import('@/online/ClassicMark'),
    ({ ClassicMark }) => new ClassicMark(),
    ['clear'],
  );

  constructor(private readonly game: Game) {}
}
