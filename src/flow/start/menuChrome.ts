/** Everything that dresses the menus once the lobby stands. The game runs without any of it. */
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { revealAudioOf } from '@/economy/reveal/revealAudio';
import { watchWallets } from '@/economy/wallet/walletCounters';
import { mountRotateHint } from '@/lobby/home/notes/rotateHint';
import { installArrival } from '@/lobby/news/arrivalLauncher';
import { installNewsButton, openNews } from '@/lobby/news/newsButton';
import { installScrollMemory } from '@/shell/menu/backNavigation';
import { installMenuMotion } from '@/shell/menu/menuMotion';
import { watchPauseExtras } from '@/shell/menu/visClasses';
import { openShop } from '@/shop/shopEntrance';

/** The installers, in their order. */
export function menuChrome(game: Game): (() => void)[] {
  return [
    () => installNewsButton(game),
    () => announceArrivals(game),
    mountRotateHint,
    watchPauseExtras,
    () => installMenuMotion(watchWallets),
    installScrollMemory,
  ];
}

function announceArrivals(game: Game): void {
  installArrival({
    account: game.account,
    audio: () => revealAudioOf(game.audio),
    menuFree: () => isMenuFree(game),
    popupsAllowed: () => game.onb.popupsAllowed,
    openNews: () => void openNews(game),
    openShop: () => void openShop(game),
    openGalpao: () => void game.screens.galpao.ui.open(),
    onLogin: () => void game.commands.openAccount(),
  });
}
