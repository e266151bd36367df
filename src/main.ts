/** The game's entry: sets up the page around the game, then hands over to the boot. */
import { installMenuNav } from '@/shell/menu/menuNav';
import '@/shell/page/pageStyles';
import { sleep } from '@/base/frames';
import { bootMark } from '@/base/perfLog';
import { bootBar } from '@/boot/bootBar';
import { fatalMessage, installOptional } from '@/boot/bootFailure';
import { bootGame } from '@/boot/bootGame';
import type { Game } from '@/core/Game';
import { installAlertBlink } from '@/hud/alerts/alertBlink';
import { installLobbyLayout } from '@/lobby/layout/lobbyLayout';
import { installErrorCapture } from '@/shell/errorRing';
import { installFocusRing } from '@/shell/menu/focusRing';
import { installVisClasses } from '@/shell/menu/visClasses';
import { installSpokenMessages } from '@/shell/page/spokenMessages';
import { installFieldMinHeight } from '@/shell/page/touchGuards';
import { installViewportFix } from '@/shell/page/viewportFix';
import { installLanguages } from '@/shell/text/languageSwitch';
import { tr } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';

bootMark('js');
funnel('js');

/** The running game, or null when it could not start. The workbench takes it from here. */
export const booted = boot();

async function boot(): Promise<Game | null> {
  // Running all modules is one long task already.
  await sleep(0);
  installOptional(
    bootBar,
    installViewportFix,
    installErrorCapture,
    installFieldMinHeight,
    installVisClasses,
    installLobbyLayout,
    installAlertBlink,
    installMenuNav,
    installFocusRing,
    installSpokenMessages,
    installLanguages,
  );
  document.documentElement.classList.remove('booting');

  const app = document.getElementById('app');
  const canvas = document.getElementById('game');
  if (app && canvas instanceof HTMLCanvasElement) return bootGame(app, canvas);
  fatalMessage(tr('boot.fatalPage'));
  return null;
}
