/** What the leader can do with a member of the squad, whom a convoy may have brought from anywhere. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { isUnhidden, onPressIn, within } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { CONVOY_BAN } from '@/group/party/partyCode';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { PartyMember } from '../../party/link/PartyClient';
import { send } from '../../party/link/partyLink';
import { cancelSquadSearch } from '../../party/partyLaunch';
import { squadSearch } from '../squadSearch';
import '../../party/partyTexts';

// One dialog serves every member: `open` stores an id, and the `member` getter looks the person up
// again for each drawing and each press. `draw` fills the card with the choices or, while
// `isAsking` is set, with the question whether to remove. `follow` has to be called when the party
// changes, so that an open sheet is redrawn or closed.
registerTexts({
  'soc.cb.profile': 'Ver perfil',
  'soc.cb.remove': 'Remover do grupo',
  'soc.cb.removeQ': 'Remover {nome} do grupo?',
  'soc.cb.removeYes': 'Remover',
  'soc.cb.cancel': 'Cancelar',
  'soc.cb.removed': '{nome} saiu do grupo.',
});
registerTexts(
  { 'soc.cb.removeText': 'Quem sai volta para o posto e só entra de novo pelo comboio depois de {minutes} minutos.' },
  CONVOY_BAN,
);

type Press = 'close' | 'profile' | 'ask' | 'kick';

export class MemberSheet {
  private readonly root = mountMarkup(
    html`<div class="support hidden" id="sq-member"><div class="dialog" role="dialog" aria-modal="true" aria-labelledby="sq-member-title"></div></div>`,
  );
  private readonly card = within(this.root, '.dialog');
  private id = 0;
  /** The second look, before somebody is sent away. */
  private isAsking = false;

  /** What the buttons do, by their `data-sqm`. */
  private readonly presses: Readonly<Record<Press, (member: PartyMember) => unknown>> = {
    close: () => this.close(),
    profile: ({ name }) => {
      this.close();
      void this.game.screens.profile.ui.open(name);
    },
    ask: () => {
      // The dialog stays open and only its card changes; the kick itself hangs on the button of
      // the question.
      this.isAsking = true;
      this.draw();
    },
    kick: (member) => {
      this.close();
      this.sendAway(member);
    },
  };

  constructor(private readonly game: Game) {
    onPressIn(this.root, 'data-sqm', this.presses, () => this.member ?? null);
  }

  open(id: number): void {
    const close = () => this.close();
    this.id = id;
    // Without this, a sheet closed at the question would open at the question for the next member.
    this.isAsking = false;
    // The card has to be drawn before the dialog opens, because the button that gets the focus is
    // looked up in it.
    this.draw();
    openDialog(this.root, {
      focus: this.card.querySelector<HTMLElement>('[data-sqm="close"]'),
      onEscape: close,
      onBackdrop: close,
    });
  }

  close(): void {
    closeDialog(this.root);
  }

  /** The party has changed: the member may have left it, or another one leads. */
  follow(): void {
    if (!isUnhidden(this.root)) return;
    // `isAsking` is left as it is, so a leader who is at the question stays there, with the text
    // brought up to date if `busy` has changed.
    if (this.member) this.draw();
    else this.close();
  }

  private get member(): PartyMember | undefined {
    const { party } = this.game;
    // Losing the lead gives the same answer as the member leaving: undefined, which makes `follow`
    // close the sheet.
    return party.isLeader ? party.member(this.id) : undefined;
  }

  private draw(): void {
    const { member } = this;
    if (member) redraw(this.card, this.isAsking ? questionHtml(member) : choicesHtml(member));
  }

  /** Somebody in a race leaves when it is over, and nobody has to wait for that. */
  private sendAway({ id, name: nome, busy }: PartyMember): void {
    const { game } = this;
    // A running search is called off before the kick is sent, but only for a member who is not
    // busy. For a busy one the search goes on, and no toast says that they have left.
    if (!busy && squadSearch(game)) cancelSquadSearch(game);
    send(game.party, { t: 'kick', id });
    if (!busy) showToast(game.hud, trHtml('soc.party.toast', { text: tr('soc.cb.removed', { nome }) }));
  }
}

const buttonHtml = (press: Press, look: string, text: TextKey): Markup =>
  html`<button type="button" class="${look}" id="sqm-${press}" data-sqm="${press}">${tr(text)}</button>`;

function choicesHtml({ name, guest }: PartyMember): Markup {
  // A guest gets no profile button. The title keeps the same id here and in the question, since
  // the dialog's `aria-labelledby` points to it.
  return html`<h2 id="sq-member-title" translate="no">${name}</h2>
    <div class="acts">${!guest && buttonHtml('profile', 'btn', 'soc.cb.profile')}${buttonHtml('ask', 'btn danger', 'soc.cb.remove')}${buttonHtml('close', 'ghost', 'soc.cb.cancel')}</div>`;
}

function questionHtml({ name, busy }: PartyMember): Markup {
  // The name goes in as markup of its own, so that a page translator leaves it alone inside the
  // translated sentence.
  const nome = html`<span translate="no">${name}</span>`;
  return html`<h2 id="sq-member-title">${trHtml('soc.cb.removeQ', { nome })}</h2>
    <p>${tr(busy ? 'soc.cb.removeRace' : 'soc.cb.removeText')}</p>
    <div class="acts">${buttonHtml('close', 'ghost', 'soc.cb.cancel')}${buttonHtml('kick', 'btn danger', 'soc.cb.removeYes')}</div>`;
}
