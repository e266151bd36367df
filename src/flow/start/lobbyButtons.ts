/** What each button of the lobby does, by its id. What follows the press is the feature's own business. */
import { onClick } from '@/base/dom/elements';
import { toggleMusic } from '@/core/audio/raceMusic';
import type { Game } from '@/core/Game';
import { openMarket } from '@/economy/market/marketEntrance';
import { openSpin } from '@/economy/spin/spinEntry';
import { openContainersRoom } from '@/economy/trunk/containersEntry';
import { openGarage } from '@/garage/garageEntry';
import { openGroup } from '@/group/squad/squadLobbyFlow';
import { showScreen } from '@/hud/Hud';
import { play } from '@/lobby/home/menuEntries';
import { goOnline, leaveForOnline } from '@/lobby/home/onlineNudges';
import { openNews } from '@/lobby/news/newsButton';
import { enterFree, openOnline } from '@/online/queue/queueEntry';
import { openGemShop, openShop } from '@/shop/shopEntrance';
import { openAccount } from '../accountScreen';
import { startDaily, startMode } from '../run/runStart';
import { toggleFullscreen } from './pageKeys';

const PRESSES: Readonly<Record<string, (game: Game) => unknown>> = {
  // The bar at the top of `lobby.html`
  'btn-account': openAccount,
  'menu-wallet': openGemShop,
  'btn-community': ({ screens }) => screens.community.ui.open(),
  'btn-friends': ({ screens }) => screens.friends.ui.openFriends(),
  'btn-mail': ({ screens }) => screens.mail.ui.open(),
  'btn-music': toggleMusic,
  'btn-settings': ({ screens }) => screens.settings.ui.open(),

  // The column on the left
  'btn-shop': openShop,
  'btn-pass': ({ screens }) => screens.pass.ui.open(),
  'btn-garage': openGarage,
  'btn-spin': openSpin,
  'btn-market': openMarket,
  'btn-containers': openContainersRoom,

  // The column on the right
  'btn-ranking': ({ screens }) => screens.ranking.ui.open(),
  'btn-multiplayer': openOnline,
  'btn-squad': openGroup,
  'btn-start': play,

  // The dock at the bottom
  'btn-news': openNews,
  'btn-roadmap': ({ screens }) => screens.roadmap.ui.open(),
  'btn-bug': ({ screens }) => screens.roadmap.ui.openBugReport(),
  'btn-fullscreen': toggleFullscreen,
  'hot-mode': enterFree,
  'mp-invite': goOnline,

  // The modes that "Jogar" leads to, in `modes.html`
  'modes-back': ({ hud }) => showScreen(hud, 'menu'),
  'mode-classic': (game) => startMode(game, 'classic'),
  'mode-chase': (game) => startMode(game, 'chase'),
  'mode-daily': startDaily,
  'mode-treino': ({ screens }) => screens.treinoOptions.ui.openOptions(),
  'mr-solo': ({ screens }) => screens.ranking.ui.open('solo'),
  'mr-chase': ({ screens }) => screens.ranking.ui.open('chase'),
  'modes-login': openAccount,

  // Their like in the race, the pause and the summary
  'btn-music-hud': toggleMusic,
  'btn-settings-pause': ({ screens }) => screens.settings.ui.open(),
  'btn-fullscreen-pause': toggleFullscreen,
  'treino-change': ({ screens }) => screens.treinoOptions.ui.openOptions(),
  'go-login': openAccount,
  'go-mp': leaveForOnline,
};

export function bindLobbyButtons(game: Game): void {
  for (const [id, press] of Object.entries(PRESSES)) onClick(id, () => press(game));
}
