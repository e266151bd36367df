/** Who is playing, as the lobby says it: the name and the wallet, or the invitation to sign in. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { goldHtml, updateWalletChip } from '@/economy/currency';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { markHadAccount } from './accountMarks';
import { guestGoldPending } from './client/runReports';

registerTexts({
  'menu.signIn': 'Entrar',
  'menu.accountNote': 'salva compras e ranking',
  'conta.goldWaiting': 'Você tem {ouro} de ouro esperando: crie sua conta para pegar',
});

const SIGN_IN_BUTTONS = ['modes-login', 'go-login'];
/** A longer name is written smaller where the plate and the icons share a phone's width. */
const SHORT_NAME_LETTERS = 12;

export function paintMenuAccount({ account: { user } }: Game): void {
  if (user) markHadAccount();
  const star = user?.vip && html`<span class="vip-star" aria-hidden="true">★</span>`;
  const plate = elById('menu-account');
  plate.classList.toggle('is-long', (user?.name.length ?? 0) > SHORT_NAME_LETTERS);
  setHtml(plate, user ? html`<span translate="no">${user.name}</span>${star}` : trHtml('menu.signIn'));
  paintGuestNote(user === null);
  setShown(elById('menu-wallet'), user !== null);
  updateWalletChip(elById('menu-wallet'), user);
  for (const id of SIGN_IN_BUTTONS) document.getElementById(id)?.classList.toggle('hidden', user !== null);
}

function paintGuestNote(isGuest: boolean): void {
  const note = elById('menu-account-note');
  const gold = isGuest ? guestGoldPending() : 0;
  setShown(note, isGuest);
  note.classList.toggle('acc-wait', gold > 0);
  setHtml(note, gold > 0 ? trHtml('conta.goldWaiting', { ouro: goldHtml(gold) }) : trHtml('menu.accountNote'));
}
