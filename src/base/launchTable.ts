/**
 * The launch switches, by which the server tells every page what is live: all that there are, and what becomes of each.
 * `server/status/switches.ts` sends them, with what the admin tool has set; `shell/launch/launchSwitches.ts` keeps them
 * for the page and its next start, and its `switchOn` asks one. The table stands in `base`, since server and page both
 * load it.
 */
import { DAY_MS } from './durations';

interface LaunchRow {
  /** What the server sends until the admin tool sets something else. A switch without it is off until then. */
  readonly sent?: unknown;
  /** What it holds, where that is more than on or off. */
  readonly holds?: 'string' | 'number' | 'object';
  /** In place of `sent`: the first Brasília day on which the server sends `true`. */
  readonly from?: string;
  /**
   * The record on the device by which the next start of the page knows the switch before the server answers. Without one
   * it begins as off, unless its feature keeps it in a way of its own (`boot/launchReceivers.ts`).
   */
  readonly record?: string;
  /** How long that record is trusted, in place of a few hours. */
  readonly trustMs?: number;
  /** The record goes when the last of its switches is off. */
  readonly goes?: true;
  /** The switch's field in that record; `on` when absent, but in the one of `COMMON` its name. */
  readonly field?: string;
  /** The switch is off while that one is. */
  readonly needs?: 'clube' | 'ofertaDia' | 'perso2' | 'quinta';
  /**
   * The parameter of the address that turns it on, or off with "0", on a developer's machine: its own name, or the first
   * of these that is given.
   */
  readonly param?: true | readonly string[];
  /** Whoever listens to `onLaunchFlags` is told when the switch changes. */
  readonly tells?: true;
}

/** How most switches are kept. */
export const COMMON = { record: 'corvena.launch', tells: true } as const;
const NEWS = { record: 'corvena.launchGm', goes: true, tells: true } as const;
/** Small features that one parameter turns on or off together. */
const SMALL = { record: 'corvena.fr', param: ['fr'] } as const;
/** A car that only the server's word takes away: who comes back offline after weeks still finds it in the garage. */
const CAR = { trustMs: 30 * DAY_MS, goes: true } as const;

const ROWS = {
  /** Slow trucks in the traffic. */
  tk: { sent: true, ...COMMON, param: true },
  /** The training mode. */
  treino: { sent: true, ...COMMON },
  /** The police helicopter. */
  heli: { sent: true, ...COMMON, param: true },
  /** The road: biomes, the snow pass, the avenue with its exit, islands and bumps, and the descent, tunnel and bridge. */
  biomes: { sent: true, ...COMMON },
  bioNeve: { sent: true, ...COMMON },
  velmirReal: { sent: true, record: 'corvena.rr', param: true },
  quebraMolas: { sent: true, record: 'corvena.qm', param: true },
  biomas3: { sent: true, record: 'corvena.biomas3', param: true },
  /** Forks, more of them in a solo run and on straight road too, and mountain passes. */
  forks2: { sent: true, ...COMMON },
  biomasMp: { sent: true, record: 'corvena.biomasMp', param: true },
  forksRetas: { sent: true, record: 'corvena.forksRetas', param: true },
  touge: { sent: true, record: 'corvena.touge', param: true },
  /** Tuning, tyre smoke, skid marks and burnouts. */
  perf: { sent: true, ...COMMON },
  /** The tyre model with its handbrake and score, for cars on drift tyres, and the manual gearbox. */
  drift2: { sent: true, ...COMMON },
  cambio: { sent: true, ...COMMON },
  /** The cars of the second season pass. */
  s2: { sent: true, record: 'corvena.s2cars', ...CAR },
  /** The wheelbarrow kart. */
  carriola: { sent: true, record: 'corvena.carriola', ...CAR, tells: true },
  /** The sheet after a crash in free roam. */
  telaBateu: { sent: true, ...SMALL, field: 'telaBateu', param: ['tb', 'fr'] },
  /** A full room has places left for VIPs, supporters and invited players. */
  xv: { sent: true, ...COMMON },
  /** Players see with what the others drive. */
  plataforma: { sent: true, record: 'corvena.plataforma', param: true },
  /** Survival as the classic race, with its marks; the street duel; a search that folds away. */
  classico: { sent: true, ...COMMON },
  racha: { sent: true, ...COMMON },
  filaLivre: { sent: true },
  /** The golden tickets of invited influencers. */
  bilheteDourado: { sent: true, ...COMMON },
  /** A party stands side by side in the menu, and goes into any mode from there. */
  squad: { sent: true, ...COMMON },
  /** A party's leader calls strangers into it through the chat. */
  comboio: { sent: true, record: 'corvena.cb', param: true },
  /** The lobby calls for a friend: ranked duels bring more in a party. */
  duoXp: { sent: true, record: 'corvena.duoxp', field: 'duo', param: true },
  /** The career, with its map. */
  carreira: { sent: true, record: 'corvena.cr', param: true },
  /** Friends may watch each other's races. */
  assistir: { sent: true },
  /** The weekly meet, also in the iPhone app. */
  quinta: { sent: true, ...COMMON },
  quintaIos: { sent: true, ...COMMON, needs: 'quinta' },
  /** The voice chat: the volume of each player, and whom one does not want to hear. */
  voz: { sent: true },
  /** The volunteers of Support, and their panel. */
  suporte: { sent: true },
  /** The influencers' tournaments. */
  torneios: { sent: true, ...COMMON },
  /** The siege at the petrol station, which may stand behind the lobby. */
  cerco: { sent: true, ...COMMON },
  /** The ghost car that challenges drivers in free roam. */
  fantasma: { sent: true, ...COMMON },
  /** In a duel, a car in Halloween's colours curses the slipstream behind it. */
  halloween26: { sent: true, param: true },
  /** The haunted road: terror stretches before dawn, and glitch zones. */
  bioTerror: { sent: true, record: 'corvena.lendas', field: 't' },
  bioGlitch: { sent: true, record: 'corvena.lendas', field: 'g' },
  /** The run beyond 500 km that all players watch. */
  evento500: { sent: true, ...SMALL, field: 'evento500', param: ['e5', 'evento500', 'fr'] },
  /** Corvena Live: what viewers of a live do reaches the race of whoever streams it. */
  streamer: { sent: true },
  /** The runs of Corvena Live have lives, and the police are after the streamer. */
  streamerProcurado: { sent: true },
  /** The horn and the hazard lights, and what hangs from the mirror. */
  enfeites: { sent: true, ...COMMON },
  /** The view from inside the car, with the garage's tab for it; and friends who ride along. */
  cockpit: { sent: true, ...COMMON },
  passageiros: { sent: true, ...COMMON },
  /** The player's own music files. */
  minhaMusica: { sent: true, tells: true },
  /** Achievements, and the calendar of night skies. */
  conquistas: { sent: true, tells: true },
  /** English and Spanish, and the flags of the players' countries. */
  idiomas: { sent: true, ...COMMON },
  /** The lobby's popups wait in one queue, and news may be pushed. */
  avisos: { sent: true, record: 'corvena.avisos' },
  /** The boxes that tell a returning player of a new release. */
  chegou: { sent: true, ...NEWS, field: 'c' },
  /** The ultra-light graphics may turn on by themselves on the weakest devices. */
  micro: { sent: true, ...COMMON },
  /** Creator codes, and the monthly boards. */
  criadores2: { sent: true, tells: true },
  rankMensal: { sent: true, record: 'corvena.rkm', field: 'v' },
  /** The recorders of driving style and skill, and which runs they send. */
  botsHumanos: { sent: true, record: 'corvena.bh', param: true },
  metricasEstilo: { sent: true },
  metricasCfg: { holds: 'object', sent: { pct: 10, porDia: 6, maxKb: 16 } },
  /** Skill is recorded, and the computer fills the queues of whoever waits alone. */
  ia: { holds: 'object', sent: { perfil: true, corrida: true, fila: true } },
  /** The change of nickname, and the popup that asks an account without a password for one. */
  rename: { sent: true },
  senhaObrig: { sent: true, ...COMMON },
  /** The second generation of what a car and the interface are decorated with, and its theme lines. */
  perso2: { sent: true, record: 'corvena.perso2', tells: true, param: true },
  perso2Temas: { sent: true, record: 'corvena.perso2Temas', needs: 'perso2', tells: true, param: true },
  /** Stickers on cars. */
  adesivos: { sent: true, ...COMMON },
  /** The parts that used to be free are sold for gold, after a trial. */
  pecasBasicas: { sent: true, record: 'corvena.pecasBasicas', param: true },
  /** The paid nitro colours, which other players see. */
  corNitro: { sent: true, record: 'corvena.corNitro', param: true },
  /** Sound parts: ECU, air filter, turbo and exhaust fire. */
  escape2: { sent: true, ...COMMON },
  /** The club, the offers of the day, in the menu and in the shop, and the reminder of an unpaid Pix. */
  clube: { sent: true, record: 'corvena.clube', param: true },
  ofertaDia: { sent: true, record: 'corvena.od', param: ['od'] },
  ofertaLoja: { sent: true, ...SMALL, field: 'ofertaLoja' },
  pixLembrete: { sent: true, ...SMALL, field: 'pixLembrete' },
  /** The trunk, containers after runs, and the weekly warehouse. */
  portamalas: { sent: true, ...COMMON },
  containers: { sent: true, ...COMMON },
  mercado: { sent: true, ...NEWS, field: 'm' },
  /** Prizes follow schedules and merit; without it, they are drawn. */
  merito: { sent: true, ...COMMON },
  /** The accounts' levels, the cars that wait for them, and the journey of the first ten races. */
  niveis: { sent: true },
  progCarros: { sent: true, record: 'corvena.prog', param: ['prog'] },
  jornada10: { sent: true, ...SMALL, field: 'jornada10' },
  /** The second season pass, in the place of the classic one. */
  passe2: { from: '2026-10-19', record: 'corvena.passe2', param: true },

  /** The store apps may ask for a rating. */
  avaliacao: { record: 'corvena.avaliacaoKey' },
  /** The provider of card payments: "pagbank", or the other one. */
  cartao: { holds: 'string' },
  /** The chat translates what is written in another language. */
  chatTradutor: { ...SMALL, field: 'chatTradutor' },
  /** The club in the phone apps, and a pass of 30 days there in place of the subscription. */
  clubeIos: { record: 'corvena.clube', field: 'ios', needs: 'clube', param: ['clube'] },
  clubePlay: { record: 'corvena.clube', field: 'play', needs: 'clube', param: ['clube'] },
  clube30: {},
  /** Signing in with Google from the phone apps. */
  googleApp: COMMON,
  /** The oldest builds of the apps that may play. */
  minApp: { holds: 'object' },
  /** The kind of special night, in place of the calendar's. */
  noite: { holds: 'string' },
  /** The offer of the day in the phone apps. */
  ofertaDiaIos: { record: 'corvena.od', field: 'ios', needs: 'ofertaDia', param: ['od'] },
  ofertaDiaPlay: { record: 'corvena.od', field: 'play', needs: 'ofertaDia', param: ['od'] },
  /** A Pix asks for the payer's name and CPF. */
  pixPagador: {},
  /** Purchases through Google in its app. */
  playBilling: { record: 'corvena.playBilling' },
  /** When the shop stops taking gold for looks, in ms. */
  precosOuroEm: { holds: 'number' },
  /** Speed cameras in online races. */
  radares: { record: 'corvena.radares', param: true },
  /** The choice of a region to play in. */
  regioes: COMMON,
  /** A lower price for the change of nickname, in gems. */
  renamePromo: { holds: 'number' },
  /** Playing earns gold only. */
  semDiamanteGratis: { param: ['sdg'] },
  /** Corvena Live in the phone apps. */
  streamerAndroid: {},
  streamerIos: {},
  /** Kept with the other switches of Corvena Live, but nothing asks for it yet. */
  streamerSegue: {},
  /** The store's closed test takes sign-ups; it has begun. */
  testerList: {},
  testerOpen: {},
} satisfies Record<string, LaunchRow>;

export type LaunchSwitch = keyof typeof ROWS;

export const LAUNCH_TABLE: Readonly<Record<LaunchSwitch, LaunchRow>> = ROWS;

/** What the server answers: a switch is on when it is exactly `true`, and a few members are values. */
export type LaunchAnswer = { readonly [name in LaunchSwitch]?: unknown };
