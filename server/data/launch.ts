// The launch switches that the local back end sends.

/** On from the start, since the game holds their features. */
export const LAUNCH = {
  /** Slow trucks in the traffic. */
  tk: true,
  /** The training mode. */
  treino: true,
  /** The police helicopter. */
  heli: true,
  /** The road: biomes, the snow pass, the avenue with its exit, islands and bumps, and the descent, tunnel and bridge. */
  biomes: true,
  bioNeve: true,
  velmirReal: true,
  quebraMolas: true,
  biomas3: true,
  /** Forks, more of them in a solo run and on straight road too, and mountain passes. */
  forks2: true,
  biomasMp: true,
  forksRetas: true,
  touge: true,
  /** Tuning, tyre smoke, skid marks and burnouts. */
  perf: true,
  /** The tyre model with its handbrake and score, for cars on drift tyres, and the manual gearbox. */
  drift2: true,
  cambio: true,
  /** The cars of the second season pass. */
  s2: true,
  /** The wheelbarrow kart. */
  carriola: true,
  /** The sheet after a crash in free roam. */
  telaBateu: true,
  /** A full room has places left for VIPs, supporters and invited players. */
  xv: true,
  /** With what the other players drive. */
  plataforma: true,
  /** Survival as the classic race, with its marks; the street duel; a search that folds away. */
  classico: true,
  racha: true,
  filaLivre: true,
  /** The golden tickets of invited influencers. */
  bilheteDourado: true,
  /** A party stands side by side in the menu, and goes into any mode from there. */
  squad: true,
  /** Its leader calls strangers into it through the chat. */
  comboio: true,
  /** The lobby calls for a friend: ranked duels bring more in a party. */
  duoXp: true,
  /** The career, with its map. */
  carreira: true,
  /** Friends may watch each other's races. */
  assistir: true,
  /** The weekly meet, also in the iPhone app. */
  quinta: true,
  quintaIos: true,
  /** The voice chat: the volume of each player, and whom one does not want to hear. */
  voz: true,
  /** The volunteers of Support, and their panel. */
  suporte: true,
  /** The influencers' tournaments. */
  torneios: true,
  /** The siege at the petrol station, which may stand behind the lobby. */
  cerco: true,
  /** The ghost car that challenges drivers in free roam. */
  fantasma: true,
  /** In a duel, a car in Halloween's colours curses the slipstream behind it. */
  halloween26: true,
  /** The haunted road: terror stretches before dawn, and glitch zones. */
  bioTerror: true,
  bioGlitch: true,
  /** The run beyond 500 km that all players watch. */
  evento500: true,
  /** Corvena Live: what viewers of a live do reaches the race of whoever streams it. */
  streamer: true,
  /** Its runs have lives, and the police are after the streamer. */
  streamerProcurado: true,
  /** The horn and the hazard lights, and what hangs from the mirror. */
  enfeites: true,
  /** The view from inside the car, with the garage's tab for it; and friends who ride along. */
  cockpit: true,
  passageiros: true,
  /** The player's own music files. */
  minhaMusica: true,
  /** The calendar of night skies. */
  conquistas: true,
  /** English and Spanish, and the flags of the players' countries. */
  idiomas: true,
  /** The lobby's popups wait in one queue. */
  avisos: true,
  /** The boxes that tell a returning player of a new release. */
  chegou: true,
  /** The ultra-light graphics may turn on by themselves on the weakest devices. */
  micro: true,
  /** Creator codes, and the monthly boards. */
  criadores2: true,
  rankMensal: true,
  /** The recorders of driving style and skill, and which runs they send. */
  botsHumanos: true,
  metricasEstilo: true,
  metricasCfg: { pct: 10, porDia: 6, maxKb: 16 },
  /** Skill is recorded, and the computer fills the queues of whoever waits alone. */
  ia: { perfil: true, corrida: true, fila: true },
  /** The change of nickname, and the popup that asks an account without a password for one. */
  rename: true,
  senhaObrig: true,
  /** The colours of the interface. */
  perso2: true,
  /** The theme lines in the garage. */
  perso2Temas: true,
  /** Stickers on cars. */
  adesivos: true,
  /** The parts that used to be free are sold for gold, after a trial. */
  pecasBasicas: true,
  /** The paid nitro colours, which other players see. */
  corNitro: true,
  /** Sound parts: ECU, air filter, turbo and exhaust fire. */
  escape2: true,
  /** The club, the offers of the day, in the menu and in the shop, and the reminder of an unpaid Pix. */
  clube: true,
  ofertaDia: true,
  ofertaLoja: true,
  pixLembrete: true,
  /** The trunk, containers after runs, and the weekly warehouse. */
  portamalas: true,
  containers: true,
  mercado: true,
  /** Prizes follow schedules and merit; without it, they are drawn. */
  merito: true,
  /** The accounts' levels, the cars that wait for them, and the journey of the first ten races. */
  niveis: true,
  progCarros: true,
  jornada10: true,
} as const;

/** Those that turn on by the server's clock, on the first minute of a Brasília day. */
export const LAUNCH_FROM = {
  /** The second season pass, in the place of the classic one. */
  passe2: '2026-10-19',
} as const;

/** Off until the admin tool sets them. */
// biome-ignore format: a list of names reads better in rows
export const NOT_LAUNCHED = [
  'avaliacao', 'cartao', 'chatTradutor', 'clube30', 'clubeIos', 'clubePlay', 'googleApp', 'minApp', 'noite',
  'ofertaDiaIos', 'ofertaDiaPlay', 'pixPagador', 'playBilling', 'precosOuroEm', 'radares', 'regioes', 'renamePromo',
  'semDiamanteGratis', 'streamerAndroid', 'streamerIos', 'streamerSegue', 'testerList', 'testerOpen',
] as const;
