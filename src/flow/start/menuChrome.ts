/** Everything that dresses the menus once the lobby stands. The game runs without any of it. */
import type { Game } from '@/core/Game';
import { watchWallets } from '@/economy/wallet/walletCounters';
import { mountRotateHint } from '@/lobby/home/notes/rotateHint';
import { installArrival } from '@/lobby/news/arrivalLauncher';
import { installNewsButton } from '@/lobby/news/newsButton';
import { installScrollMemory } from '@/shell/menu/backNavigation';
import { installMenuMotion } from '@/shell/menu/menuMotion';
import { watchPauseExtras } from '@/shell/menu/visClasses';

/** The installers, in their order. */
export function menuChrome(game: Game): (() => void)[] {
  return [
    () => installNewsButton(game),
    () => installArrival(game),
    mountRotateHint,
    watchPauseExtras,
    () => installMenuMotion(watchWallets),
    installScrollMemory,
  ];
}
