/** Offers the game as a desktop app: through the browser's own prompt, or on Windows as an installer. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { mediaMatches, userAgent } from '@/shell/device';
import { platformKind } from '@/shell/deviceKind';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { PC_SETUP_LINK } from '@/shell/update/storeLinks';

registerTexts({ 'race.pcInstalled': '<strong>Corvena instalado</strong> · abra pelo ícone na área de trabalho' });

/** A browser that can install the game has said so by then. */
const PROMPT_COMES_MS = 4000;

interface BrowserPrompt extends Event {
  /** Completes when the player has answered. */
  prompt(): Promise<unknown>;
}

let kept: BrowserPrompt | null = null;

function runsInstalled(): boolean {
  const fillsScreen = mediaMatches('(display-mode: fullscreen)') && !document.fullscreenElement;
  return fillsScreen || mediaMatches('(display-mode: standalone)');
}

export function bindPcInstall(game: Game): void {
  if (platformKind() !== 'web' || runsInstalled()) return;
  const button = elById('btn-pc-install');
  const installer = elById<HTMLAnchorElement>('btn-pc-exe');
  const offerInstaller = setTimeout(() => {
    if (!PC_SETUP_LINK || !userAgent().includes('Windows')) return;
    installer.href = PC_SETUP_LINK;
    setShown(installer, true);
  }, PROMPT_COMES_MS);

  addEventListener('beforeinstallprompt', (event) => {
    event.preventDefault();
    kept = event as BrowserPrompt;
    clearTimeout(offerInstaller);
    setShown(button, true);
    setShown(installer, false);
  });
  addEventListener('appinstalled', () => {
    setShown(button, false);
    showToast(game.hud, trHtml('race.pcInstalled'));
  });
  onClick(button.id, () => {
    // A prompt shows once. The browser sends another when it is willing to ask again.
    kept?.prompt().catch(() => undefined);
    kept = null;
    setShown(button, false);
  });
}
