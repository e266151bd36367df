/** Choosing and buying a colour for the interface. A choice shows at once, and is taken back if the server refuses. */
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, tr, trKnown } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { buyWithCoins } from '../api/money/shop';
import { request } from '../client/session';
import { endUiColourPreview, syncUiColourFromAccount } from './uiColours';

registerTexts({
  'uic.n.roxo': 'Roxo Corvena',
  'uic.n.ciano': 'Ciano',
  'uic.n.vermelho': 'Vermelho',
  'uic.n.verde': 'Verde neon',
  'uic.n.laranja': 'Laranja',
  'uic.n.rosa': 'Rosa',
  'uic.n.dourado': 'Dourado',
  'uic.bought': 'Cor {nome} liberada!',
  'uic.packBought': 'Todas as cores da interface liberadas!',
  'uic.saved': 'Interface em {nome}.',
  'uic.login': 'Entre na sua conta para comprar cores da interface.',
  'uic.fail': 'Não deu para trocar a cor: {text}',
  'uic.error': 'Erro',
});

/**
 * The colour's id is the last part of the text key, and also what is handed over for an id without
 * a text.
 */
export function uiColourName(id: string): string {
  return trKnown(`uic.n.${id}`, id);
}

/**
 * Resolves to null once the server has taken the colour, otherwise to the reason. An empty error
 * is replaced by a general text, so a refusal always has something to show.
 */
async function setUiCor(account: AccountClient, cor: string): Promise<string | null> {
  const reply = await request(account, 'POST /api/uicor', { cor });
  return reply.ok ? null : reply.error || tr('uic.error');
}

/** Choices go to the server one after the other, and only the answer to the latest counts. */
export async function chooseUiColour(game: Game, id: string): Promise<void> {
  const { account, hud, screens } = game;
  const { colour } = game.settingsUi;
  // Compared before `current` is overwritten. Pressing the colour already worn only ends a trial
  // and sends no request.
  const isNew = id !== colour.current;
  colour.current = id;
  endUiColourPreview(colour);
  screens.settings.inst?.renderSettings();
  if (!isNew) return;

  const { token } = account;
  const samePlayer = (): boolean => account.token === token;
  // The token is checked when this choice's turn comes, not when it is made: after a sign-out in
  // the meantime nothing is sent for the next player.
  const saving = Promise.resolve(colour.saving).then(() => (token && samePlayer() ? setUiCor(account, id) : null));
  colour.saving = saving;
  const refusal = await saving;
  // A later choice has put its own promise here, or a sign-out has cleared it. Either way this
  // answer no longer decides what is shown.
  if (colour.saving !== saving) return;
  // Cleared before the sync, which does nothing for a signed-in player while a choice is being
  // saved. After a refusal the sync brings back the colour the account still has.
  colour.saving = null;
  syncUiColourFromAccount(game);
  screens.settings.inst?.renderSettings();
  if (!samePlayer()) return;
  showToast(hud, refusal === null ? tr('uic.saved', { nome: uiColourName(id) }) : tr('uic.fail', { text: refusal }));
}

/** `id` is the colour that the item unlocks, or null for the pack. */
export async function buyUiColour(game: Game, item: string, id: string | null): Promise<void> {
  const { account, hud, screens } = game;
  const { colour } = game.settingsUi;
  if (!account.loggedIn) {
    showToast(hud, tr('uic.login'));
    return game.commands.openAccount();
  }
  const { token } = account;
  const reply = await colour.purchase.run(() => {
    screens.settings.inst?.renderSettings();
    return buyWithCoins(account, item, 'gems');
  });
  screens.settings.inst?.renderSettings();
  if (!reply || account.token !== token) return;
  if (!reply.ok) {
    showToast(hud, reply.error || tr('uic.error'));
    return;
  }
  showToast(hud, id ? tr('uic.bought', { nome: uiColourName(id) }) : tr('uic.packBought'));
  // The pack has no colour of its own, so the one on trial is put on; without a trial the worn
  // colour stays.
  const toWear = id ?? colour.preview;
  if (toWear) await chooseUiColour(game, toWear);
}
