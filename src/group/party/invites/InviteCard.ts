/** The card on which another player asks for an answer. One shows at a time, for a while; the others wait behind it. */
import { onClickIn, setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { registerTexts, tr } from '@/shell/text/texts';
import { letterAvatar } from '@/social/avatar/letterAvatar';
import './inviteCard.lazy.css';

registerTexts({
  'soc.party.invTitle': 'Convite para o grupo',
  'soc.party.invFriend': 'Seu amigo quer correr com você agora',
  'soc.party.invDriver': 'Um piloto quer correr com você agora',
  'soc.party.invAria': '{nome} te chamou para o grupo',
  'soc.party.askTitle': 'Pedido para entrar',
  'soc.party.askText': 'quer entrar no seu grupo',
  'soc.party.askTextSolo': 'quer correr com você',
  'soc.party.askAria': '{nome} pediu para entrar no seu grupo',
  'soc.party.decline': 'Recusar',
  'soc.party.accept': 'Aceitar',
});

const SHOWN_SECONDS = 25;
const BETWEEN_MS = 400;

export interface Question {
  kind: 'inv' | 'ask';
  from: string;
  /** Of an invitation. */
  code: string;
  isFriend: boolean;
  answer(accepted: boolean): void;
}

export class InviteCard {
  private readonly card = mountMarkup(
    html`<div class="notice pt-invite hidden" role="alertdialog" aria-live="polite" aria-labelledby="pti-title"></div>`,
  );
  private waiting: Question[] = [];
  private shown: Question | null = null;
  private timer: ReturnType<typeof setInterval> | undefined;

  /**
   * @param isInParty the question of somebody who wants to be let in is worded by it
   * @param stillStands whether a question that has waited is still one
   */
  constructor(
    private readonly isInParty: () => boolean,
    private readonly stillStands: (question: Question) => boolean,
  ) {
    onClickIn(this.card, 'button', ({ value }) => {
      const { shown } = this;
      // Others may have called into the same party. Whoever refuses a stranger has not refused a friend.
      const isAnswered = ({ code, isFriend }: Question) =>
        code !== '' && code === shown?.code && (value === 'yes' || shown.isFriend || !isFriend);
      this.waiting = this.waiting.filter((question) => !isAnswered(question));
      this.hide();
      shown?.answer(value === 'yes');
    });
  }

  ask(question: Question): void {
    if (this.shown) this.waiting.push(question);
    else this.show(question);
  }

  /** Nobody is left to be asked. */
  drop(): void {
    this.waiting = [];
    if (this.shown) this.hide();
  }

  private show(question: Question): void {
    const { kind, from, isFriend } = question;
    const isInvite = kind === 'inv';
    this.shown = question;
    const invite = isFriend ? 'soc.party.invFriend' : 'soc.party.invDriver';
    const ask = this.isInParty() ? 'soc.party.askText' : 'soc.party.askTextSolo';
    this.card.ariaLabel = tr(isInvite ? 'soc.party.invAria' : 'soc.party.askAria', { nome: from });
    setHtml(
      this.card,
      html`${letterAvatar(from, true)}
        <p><span class="kicker" id="pti-title">${tr(isInvite ? 'soc.party.invTitle' : 'soc.party.askTitle')}</span>
          <b translate="no">${from}</b><small>${tr(isInvite ? invite : ask)}</small></p>
        <div class="acts">
          <button type="button" class="ghost" value="no">${tr('soc.party.decline')}</button>
          <button type="button" class="primary" value="yes">${tr('soc.party.accept')} <span class="num" aria-hidden="true">${SHOWN_SECONDS}</span></button>
        </div>`,
    );
    setShown(this.card, true);
    this.countDown();
  }

  private countDown(): void {
    const count = this.card.querySelector('.num');
    let left = SHOWN_SECONDS;
    clearInterval(this.timer);
    this.timer = setInterval(() => {
      left -= 1;
      if (count) count.textContent = String(left);
      if (left <= 0) this.hide();
    }, 1000);
  }

  private hide(): void {
    clearInterval(this.timer);
    this.shown = null;
    setShown(this.card, false);
    setTimeout(() => {
      if (this.shown) return;
      this.waiting = this.waiting.filter((question) => this.stillStands(question));
      const next = this.waiting.shift();
      if (next) this.show(next);
    }, BETWEEN_MS);
  }
}
