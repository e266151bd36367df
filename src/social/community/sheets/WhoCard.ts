/** The card of a message's author: what the player can do with them, down to a report and a block. */
import { html, type Markup } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { type ChatMessage, REPORT_WHYS } from '../../chat/chatRecords';
import { clanAct } from '../../clans/clanActs';
import { actOnFriend } from '../../friends/FriendList';
import { blockAct } from '../blocking';
import { authorHtml } from '../messages/authorHtml';
import { replyPreview } from '../messages/messageHtml';
import type { CommunityPanel } from '../panel/CommunityPanel';
import type { PanelPart } from '../panel/panelPart';
import { moderationHtml } from './StaffTools';

// Draws the sheet of one message's author and turns its buttons into actions. open puts the
// message on ui.player.sheetFor, and the handlers read it back from there, so the buttons carry
// just the name of their press. Simple presses go through act, which closes the sheet and then
// works on the message. A friend request keeps the sheet up until its answer is in, while a report
// swaps it for a sheet of reasons, whose buttons lead to report.
registerTexts({
  'soc.cm.reply': 'Responder',
  'soc.cm.viewProfile': 'Ver perfil',
  'soc.cm.addFriend': 'Adicionar amigo',
  'soc.cm.inviteParty': 'Convidar para o grupo',
  'soc.cm.inviteClan': 'Convidar para o clã [{tag}]',
  'soc.cm.report': 'Denunciar',
  'soc.cm.block': 'Bloquear',
  'soc.cm.unblock': 'Desbloquear',
  'soc.cm.close': 'Fechar',
  'soc.cm.failNow': 'Não deu agora.',
  'soc.cm.friendSent': 'Pedido de amizade enviado para {nome}.',
});

registerTexts({
  'soc.cm.reportWho': 'Denunciar {nome}',
  'soc.cm.reportSub': 'A mensagem e a conversa em volta vão para a equipe. Ninguém fica sabendo quem denunciou.',
  'soc.cm.rOfensa': 'Ofensa, palavrão ou preconceito',
  'soc.cm.rContato': 'Pediu contato, foto, endereço ou idade',
  'soc.cm.rSexual': 'Conteúdo sexual',
  'soc.cm.rGolpe': 'Golpe, aposta ou spam',
  'soc.cm.rOutro': 'Outro motivo',
  'soc.cm.blockToo': 'Bloquear {nome} também',
  'soc.cm.cancel': 'Cancelar',
  'soc.cm.reportFail': 'Não deu para denunciar agora.',
});

/**
 * The keys come from REPORT_WHYS, so the two have to change together. The buttons follow the order
 * of REPORT_WHYS, not the order here.
 */
const WHY_TEXTS: Readonly<Record<(typeof REPORT_WHYS)[number], TextKey>> = {
  ofensa: 'soc.cm.rOfensa',
  contato: 'soc.cm.rContato',
  sexual: 'soc.cm.rSexual',
  golpe: 'soc.cm.rGolpe',
  outro: 'soc.cm.rOutro',
};

export class WhoCard {
  /**
   * The keys are the data-cm values written by open and reportHtml, so a renamed press has to
   * change in both places.
   */
  readonly presses: PanelPart['presses'] = {
    'w-reply': () => this.act((message) => this.reply(message)),
    'w-profile': () => this.act(({ n }) => void this.panel.ui.game.screens.profile.ui.open(n)),
    'w-party': () => this.act(({ n }) => void this.panel.ui.game.screens.partyInvites.ui.invite(n)),
    'w-clan': () => this.act(({ n }) => void clanAct(this.panel, { act: 'invite', name: n }, { keepsPane: true })),
    'w-block': () => this.act(({ n }) => void blockAct(this.panel.ui, n, 'block')),
    'w-unblock': () => this.act(({ n }) => void blockAct(this.panel.ui, n, 'unblock')),
    'w-friend': (button) => void this.befriend(button as HTMLButtonElement),
    'w-report': () => this.askWhy(),
    // The reason travels in the button's data-why.
    rep: ({ dataset }) => this.report(dataset.why),
  };

  constructor(
    private readonly panel: CommunityPanel,
    private readonly reply: (message: ChatMessage) => void,
  ) {}

  /**
   * canWrite decides just the reply. On the player's own message the friend, party, clan, report
   * and block buttons drop out, which leaves the reply, the profile, the close button and whatever
   * moderationHtml adds in a channel.
   */
  open(message: ChatMessage, canWrite: boolean): void {
    const { ui } = this.panel;
    const { player, tab, channel } = ui;
    const { n } = message;
    const isMe = player.isMe(n);
    // The third argument replaces the class instead of adding to it, which is why the red buttons
    // spell out "btn cm-refuse".
    const act = (press: string, text: string, look = 'btn') =>
      html`<button type="button" class="${look}" data-cm="${press}">${text}</button>`;
    const isBlocked = player.isBlocked(n);
    // Kind "t" shows its own text, other kinds the preview that a reply would quote. Empty words
    // leave the quote out.
    const words = message.k === 't' ? message.x : replyPreview(message);
    this.panel.openSheet(html`
      <p class="cm-who">${authorHtml(message)}</p>
      ${words && html`<q class="cm-words" translate="no">${words}</q>`}
      <div class="acts">
        ${canWrite && act('w-reply', tr('soc.cm.reply'))}${act('w-profile', tr('soc.cm.viewProfile'))}
        ${!isMe && tab !== 'dm' && act('w-friend', tr('soc.cm.addFriend'))}
        ${!isMe && act('w-party', tr('soc.cm.inviteParty'))}
        ${!isMe && this.mayRecruit(n) && act('w-clan', tr('soc.cm.inviteClan', { tag: player.mine?.clan?.tag ?? '' }))}
      </div>
      ${
        !isMe &&
        html`<div class="acts">${act('w-report', tr('soc.cm.report'), 'btn cm-refuse')}${isBlocked ? act('w-unblock', tr('soc.cm.unblock')) : act('w-block', tr('soc.cm.block'), 'btn cm-refuse')}</div>`
      }
      ${channel && moderationHtml(message, channel, isMe)}
      ${act('sheet-close', tr('soc.cm.close'), 'ghost')}`);
    // Set after openSheet, as in askWhy, so the value stands whatever opening a sheet does to it.
    player.sheetFor = message;
  }

  /** Only who leads a clan calls others into it. */
  private mayRecruit(name: string): boolean {
    const { player } = this.panel.ui;
    // Without a clan the list is empty, the role stays undefined and the answer is no.
    const members = player.mine?.clan?.members ?? [];
    const role = members.find(({ n }) => player.isMe(n))?.r;
    // Compared without regard to case: "ana" is already a member when the clan lists "Ana".
    const isMember = members.some(({ n }) => n.toLowerCase() === name.toLowerCase());
    return (role === 'lider' || role === 'sub') && !isMember;
  }

  private act(todo: (message: ChatMessage) => void): void {
    const message = this.panel.ui.player.sheetFor;
    this.panel.closeSheet();
    if (message) todo(message);
  }

  /**
   * Does not use act, because the sheet stays up while the server is asked.
   */
  private async befriend(button: HTMLButtonElement): Promise<void> {
    const { panel } = this;
    const { game, player } = panel.ui;
    const nome = player.sheetFor?.n;
    if (!nome) return;
    // Keeps a second press from sending the request twice. It is not enabled again here, since the
    // sheet closes on either answer.
    button.disabled = true;
    const outcome = await actOnFriend(game, 'add', nome);
    // Another player may have taken over during the wait, and this answer is not theirs.
    if (panel.ui.player !== player) return;
    // By name, so a card opened for somebody else in the meantime stays.
    if (player.sheetFor?.n === nome) panel.closeSheet();
    const isDone = outcome?.done === true;
    // The server's own words come first. With done true and an empty text, the player reads
    // friendSent with the name filled in.
    panel.say(outcome?.text || tr(isDone ? 'soc.cm.friendSent' : 'soc.cm.failNow', { nome }), isDone ? 'note' : 'bad');
  }

  private askWhy(): void {
    const { panel } = this;
    const { player } = panel.ui;
    const message = player.sheetFor;
    if (!message) return;
    panel.openSheet(reportHtml(message));
    player.sheetFor = message;
  }

  private report(why: string | undefined): void {
    const { ui } = this.panel;
    const { channel } = ui;
    // Read before act, which closes the sheet that holds the checkbox.
    const isBlocking = this.panel.root.querySelector<HTMLInputElement>('#cm-rep-block')?.checked === true;
    this.act(({ id, n }) => {
      // A missing or unknown reason goes out as "outro". Without a channel isSent is undefined,
      // which counts as a failure below.
      const isSent = channel?.conn.send({ t: 'report', id, why: isOneOf(why, REPORT_WHYS) ? why : 'outro' });
      if (!isSent) this.panel.say(tr('soc.cm.reportFail'), 'bad');
      // Does not depend on isSent: the block goes ahead even when the report could not be sent.
      if (isBlocking) void blockAct(ui, n, 'block', { isQuiet: true });
    });
  }
}

/**
 * The name is markup that page translators leave alone, so the texts around it need trHtml instead
 * of tr. The checkbox starts checked: whoever just picks a reason blocks the author as well.
 */
function reportHtml({ n }: ChatMessage): Markup {
  const nome = html`<span translate="no">${n}</span>`;
  const reasons = REPORT_WHYS.map(
    (why) => html`<button type="button" class="btn" data-cm="rep" data-why="${why}">${tr(WHY_TEXTS[why])}</button>`,
  );
  return html`<h3>${trHtml('soc.cm.reportWho', { nome })}</h3>
    <p>${tr('soc.cm.reportSub')}</p>
    <div class="cm-reasons">${reasons}</div>
    <label class="check"><input type="checkbox" id="cm-rep-block" checked><span>${trHtml('soc.cm.blockToo', { nome })}</span></label>
    <button type="button" class="ghost" data-cm="sheet-close">${tr('soc.cm.cancel')}</button>`;
}
