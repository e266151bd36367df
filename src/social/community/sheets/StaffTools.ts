/**
 * What staff can do in the chat itself: take a line away, warn its author, and give something away. The server tests
 * every right anew; here the tools are only hidden from others. Claiming a giveaway is for everybody.
 */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { chatFetch } from '../../chat/chatFetch';
import type { ChatMessage } from '../../chat/chatRecords';
import { claimDrop, createDrop, dropFormHtml, followDropKind } from '../../chat/staffDrops';
import { REASON_LENGTH, termOf, WARNING_MINUTES } from '../../staff/staffRecords';
import type { ChatChannel } from '../channels/ChatChannel';
import { channelName } from '../channels/channelName';
import type { CommunityPanel } from '../panel/CommunityPanel';
import type { PanelPart } from '../panel/panelPart';

registerTexts({
  'soc.cm.modTitle': 'Moderação',
  'soc.cm.modDel': 'Apagar mensagem',
  'soc.cm.modWarn': 'Advertir',
  'soc.cm.modDelWho': 'Apagar a mensagem de {nome}?',
  'soc.cm.modDelSub': 'Ela some na hora para todo mundo no chat.',
  'soc.cm.modDelOk': 'Apagar',
  'soc.cm.modWarnWho': 'Advertir {nome}?',
  'soc.cm.modWarnSub': 'Cada advertência aumenta o tempo sem chat: {steps} e depois {last}.',
  'soc.cm.term.minute': '{n} min',
  'soc.cm.term.hour': '{n} h',
  'soc.cm.term.day': { one: '{n} dia', other: '{n} dias' },
  'soc.cm.term.week': { one: '{n} semana', other: '{n} semanas' },
  'soc.cm.modReason': 'Motivo (opcional)',
  'soc.cm.modDelToo': 'Apagar a mensagem também',
  'soc.cm.modWarnOk': 'Advertir',
  'soc.cm.modDone': 'Feito.',
  'soc.cm.failNow': 'Não deu agora.',
  'soc.cm.cancel': 'Cancelar',
});

registerTexts({
  'soc.cm.dropAlready': 'Você já resgatou esse drop.',
  'soc.cm.claimed': 'Resgatado!',
  'soc.cm.claimFail': 'Não deu para resgatar agora.',
  'soc.cm.dropOn': 'Drop no ar!',
});

/** Where staff moderates: clans and friends are among themselves. */
const PUBLIC = ['global', 'influ'];

/** The staff's part of the card of a message's author. */
export function moderationHtml({ k }: ChatMessage, { me, conn }: ChatChannel, isMine: boolean): Markup | null {
  // All three must hold: the channel has told that the player may moderate, it is a public one,
  // and the message's k is 't' or 'p'. Since me may not have arrived yet, the tools can be absent
  // at first.
  if (!me?.md || !PUBLIC.includes(conn.ch) || (k !== 't' && k !== 'p')) return null;
  const act = (press: string, text: TextKey) =>
    html`<button type="button" class="btn danger" data-cm="${press}">${tr(text)}</button>`;
  // One's own message can be deleted but not warned about, so the second button is left out there.
  return html`<h4 class="kicker">${tr('soc.cm.modTitle')}</h4>
    <div class="acts">${act('w-mdel', 'soc.cm.modDel')}${!isMine && act('w-mwarn', 'soc.cm.modWarn')}</div>`;
}

/**
 * Moderation takes two steps: a first press asks in the sheet, and the button in that question
 * sends the request. The message in question is kept in the player's sheetFor between the two.
 * Giveaways go their own way, through a form to make one and a button in the message to claim it.
 */
export class StaffTools {
  readonly presses: PanelPart['presses'] = {
    'w-mdel': () => this.ask(deleteHtml),
    'w-mwarn': () => this.ask(warnHtml),
    'md-del-ok': (button) => void this.moderate(button as HTMLButtonElement, 'delmsg'),
    'md-warn-ok': (button) => void this.moderate(button as HTMLButtonElement, 'warn'),
    'drop-new': () => this.panel.openSheet(dropFormHtml(channelName(this.panel.ui.curCh))),
    'drop-claim': (button) => void this.claim(button as HTMLButtonElement),
  };

  /**
   * Keyed by the form's id, which the panel looks up when a form is sent.
   */
  readonly forms: PanelPart['forms'] = { 'dp-form': (form) => void this.makeDrop(form) };

  constructor(
    private readonly panel: CommunityPanel,
    private readonly redraw: (id: string) => void,
  ) {}

  onChange({ form }: HTMLInputElement): void {
    // Changes in every field of the panel can come by here, also from fields without a form, hence
    // the optional id.
    if (form?.id === 'dp-form') followDropKind(form);
  }

  /**
   * The question's buttons carry no message id. They rely on sheetFor, which closeSheet empties;
   * without a message there is nothing to ask about.
   */
  private ask(questionHtml: (message: ChatMessage) => Markup): void {
    const { panel } = this;
    const { player } = panel.ui;
    const message = player.sheetFor;
    if (!message) return;
    panel.openSheet(questionHtml(message));
    player.sheetFor = message;
  }

  private async moderate(button: HTMLButtonElement, act: 'delmsg' | 'warn'): Promise<void> {
    const { panel } = this;
    const { ui } = panel;
    // Channel and message are read before the request, so it names the place where the question
    // was asked even if the player moves on meanwhile.
    const { player, curCh: ch } = ui;
    const message = player.sheetFor;
    if (!message) return;
    const { id, n } = message;
    // The quoted words are cut to the same limit as the reason.
    const x = message.x.slice(0, REASON_LENGTH.most);
    // The reason and the box exist only in the warning's sheet, so they are read for 'warn' alone,
    // and before closeSheet removes them.
    const reason = act === 'warn' ? elById<HTMLInputElement>('cm-md-reason').value : '';
    const del = act === 'warn' && elById<HTMLInputElement>('cm-md-del').checked;
    // Stops a second press from sending the same act twice. It is not enabled again because
    // success and failure both close the sheet, and the button goes with it.
    button.disabled = true;
    const reply = await chatFetch(
      ui.game.account,
      'POST /api/equipe',
      act === 'warn' ? { act, name: n, ch, id, x, reason, del } : { act, ch, id, n, x },
    );
    if (ui.player !== player) return;
    panel.closeSheet();
    if (reply.ok) panel.say(reply.msg || tr('soc.cm.modDone'));
    else panel.say(reply.error || tr('soc.cm.failNow'), 'bad');
  }

  private async makeDrop(form: HTMLFormElement): Promise<void> {
    const { panel } = this;
    const { ui } = panel;
    const go = elById<HTMLButtonElement>('dp-go');
    go.disabled = true;
    const made = await createDrop(ui.game.account, form, ui.curCh);
    // Enabled again whatever came back: after a refusal the form stays open with its entries, so
    // the player can correct and resend it.
    go.disabled = false;
    // The form has left the page if its sheet was closed or replaced meanwhile. Going on would
    // close a sheet that has nothing to do with this giveaway.
    if (!form.isConnected) return;
    if ('error' in made) {
      setText(elById('dp-err'), made.error);
      setShown(elById('dp-err'), true);
      return;
    }
    panel.closeSheet();
    panel.say(tr('soc.cm.dropOn'));
  }

  /**
   * Brings the messages up to date after a failed claim too, since the answer may carry a newer
   * state of the giveaway.
   */
  private async claim(button: HTMLButtonElement): Promise<void> {
    const { panel } = this;
    const { ui } = panel;
    // The channel is held from before the request, so the right messages are updated even if
    // another one is open by the time the answer comes.
    const { player, channel } = ui;
    const { id, ok, already, text, drop } = await claimDrop(ui.game.account, button);
    if (ui.player !== player) return;
    if (ok) player.dropsMine.add(id);
    for (const message of channel?.msgs ?? []) {
      // The loop goes on after a match, so every message that shows this giveaway is updated.
      if (message.d?.id !== id) continue;
      // Written into the existing object, so whatever else refers to it sees the new state as
      // well.
      Object.assign(message.d, drop);
      // The messages of a channel that is no longer open are changed in memory only; there is
      // nothing on screen to redraw.
      if (ui.channel === channel) this.redraw(message.id);
    }
    // A repeated claim can count as ok, and its own wording then goes before any text from the
    // answer.
    if (ok) panel.say(already ? tr('soc.cm.dropAlready') : text || tr('soc.cm.claimed'));
    else panel.say(text || tr('soc.cm.claimFail'), 'bad');
  }
}

/**
 * A message without words gives an empty string, so no empty quotation marks appear in the
 * question.
 */
const quoteHtml = ({ x }: ChatMessage): Markup | '' => (x ? html`<q class="cm-words" translate="no">${x}</q>` : '');

/**
 * Cancelling uses the panel's own 'sheet-close', which also forgets the message; only the other
 * button's press differs between the questions.
 */
function answersHtml(press: string, text: string): Markup {
  return html`<div class="acts"><button type="button" class="ghost" data-cm="sheet-close">${tr('soc.cm.cancel')}</button>
    <button type="button" class="btn danger" data-cm="${press}">${text}</button></div>`;
}

/**
 * Markup rather than a string, so that the name keeps its translate="no" inside the translated
 * sentence and page translators leave it alone.
 */
const nameHtml = ({ n }: ChatMessage): Markup => html`<span translate="no">${n}</span>`;

function deleteHtml(message: ChatMessage): Markup {
  return html`<h3>${trHtml('soc.cm.modDelWho', { nome: nameHtml(message) })}</h3><p>${tr('soc.cm.modDelSub')}</p>
    ${quoteHtml(message)}${answersHtml('md-del-ok', tr('soc.cm.modDelOk'))}`;
}

function warnHtml(message: ChatMessage): Markup {
  const reason = tr('soc.cm.modReason');
  // Each duration becomes a number and a unit, and the unit picks the text: n 1 with unit 'day'
  // reads "1 dia", n 3 reads "3 dias". A unit without a 'soc.cm.term.' text would have no words.
  const terms = WARNING_MINUTES.map(termOf).map(({ n, unit }) => tr(`soc.cm.term.${unit}`, { n }));
  // The last step is set apart from the rest: steps of 5 min, 1 h and 1 dia would read "5 min, 1 h
  // e depois 1 dia". The list needs at least two steps for the sentence to make sense.
  const ladder = tr('soc.cm.modWarnSub', { steps: terms.slice(0, -1).join(', '), last: terms[terms.length - 1] });
  return html`<h3>${trHtml('soc.cm.modWarnWho', { nome: nameHtml(message) })}</h3><p>${ladder}</p>
    ${quoteHtml(message)}
    <input class="field" id="cm-md-reason" maxlength="${REASON_LENGTH.most}" placeholder="${reason}" aria-label="${reason}" autocomplete="off">
    <label class="check"><input type="checkbox" id="cm-md-del" checked><span>${tr('soc.cm.modDelToo')}</span></label>
    ${answersHtml('md-warn-ok', tr('soc.cm.modWarnOk'))}`;
}
