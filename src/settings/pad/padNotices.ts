/** Tells the player that a pad or a wheel has been noticed, long before the settings are first opened. */
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { renderSettings } from '../settingsEntry';

registerTexts({
  'jogo.pad.needSetup': '<strong>{nome}</strong> · configure em Ajustes → Controles',
  'jogo.pad.connected': '<strong>{nome}</strong> conectado',
});

export function bindPad(game: Game): void {
  game.input.pad.onChange = ({ connected, needsSetup, name }) => {
    renderSettings(game);
    if (!connected) return;
    showToast(game.hud, trHtml(needsSetup ? 'jogo.pad.needSetup' : 'jogo.pad.connected', { nome: name }));
  };
}
