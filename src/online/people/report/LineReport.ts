/** What can be done about somebody's chat line: a card over the open chat that asks, and then asks why. */
import { isUnhidden, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { type ChatMessage, nameHue } from '@/online/people/roomChat/ChatLog';
import type { Outgoing } from '@/online/relay/relayRecords';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';

// Shows a card about one chat line and turns the button pressed into a call on the host, which
// does the actual work. Opening it remembers the line and draws the first choices; each press goes
// through choose, which either draws the reasons for a report or closes the card and calls the
// host. The remembered message links the two steps, and is null while no line is being asked
// about.
registerTexts({
  'soc.cm.report': 'Denunciar',
  'soc.cm.reportWho': 'Denunciar {nome}',
  'soc.cm.cancel': 'Cancelar',
  'soc.room.rOfensa': 'Ofensa ou preconceito',
  'soc.room.rContato': 'Pediu contato, foto ou endereço',
  'soc.cm.rSexual': 'Conteúdo sexual',
  'soc.room.rGolpe': 'Golpe ou spam',
  'soc.cm.rOutro': 'Outro motivo',
  'soc.room.voiceOn': 'Ouvir a voz',
  'soc.room.voiceMute': 'Silenciar a voz',
  'soc.cm.block': 'Bloquear',
});

export type LineFault = NonNullable<Outgoing<'say'>['why']>;

/**
 * The keys serve as button values and as the reasons handed to the host, and their order is that
 * of the buttons. The type demands a text for each fault, so a new one without a text does not
 * compile.
 */
const FAULTS: Readonly<Record<LineFault, TextKey>> = {
  ofensa: 'soc.room.rOfensa',
  contato: 'soc.room.rContato',
  sexual: 'soc.cm.rSexual',
  golpe: 'soc.room.rGolpe',
  outro: 'soc.cm.rOutro',
};

/** What else can be done about whoever wrote a line. */
interface LineHost {
  report(message: ChatMessage, fault: LineFault): void;
  /** Null for a voice about which nothing can be done. */
  isSilenced(id: number): boolean | null;
  toggleVoice(message: ChatMessage): void;
  /**
   * Read each time a card is drawn, so a change of rights shows with the next line that is opened.
   */
  readonly canBlock: boolean;
  block(message: ChatMessage): void;
  readonly canModerate: boolean;
  moderate(message: ChatMessage): void;
}

export class LineReport {
  private message: ChatMessage | null = null;

  constructor(
    private readonly card: HTMLElement,
    private readonly host: LineHost,
  ) {
    // One listener on the card serves both steps, since draw replaces the buttons. A button's
    // value alone says what was chosen.
    onClickIn(card, 'button', (button) => this.choose(button.value));
  }

  get open(): boolean {
    return isUnhidden(this.card);
  }

  /**
   * May be called while the card is open: the new line then takes the place of the old one, even
   * if its reasons were being shown.
   */
  show(message: ChatMessage): void {
    this.message = message;
    const { n, x } = message;
    const { canBlock, canModerate } = this.host;
    const aria = tr('race.mod.aria', { name: n });
    this.draw(
      html`<b style="--hue:${nameHue(n)}" translate="no">${n}</b> <q translate="no">${x}</q>`,
      html`<button type="button" class="btn danger" value="ask">${tr('soc.cm.report')}</button>
        ${canBlock && html`<button type="button" class="btn" value="block">${tr('soc.cm.block')}</button>`}${this.voiceHtml(message)}
        ${canModerate && html`<button type="button" class="btn" value="mod" aria-label="${aria}">${tr('race.mod.btn')}</button>`}`,
    );
  }

  close(): void {
    this.message = null;
    setShown(this.card, false);
  }

  private choose(choice: string): void {
    const { message } = this;
    if (message && choice === 'ask') {
      const faults = Object.entries(FAULTS).map(
        ([fault, text]) => html`<button type="button" class="btn" value="${fault}">${tr(text)}</button>`,
      );
      this.draw(html`${tr('soc.cm.reportWho', { nome: message.n })}`, html`${faults}`);
      // The card stays open and the message is kept, because the reason pressed next needs it.
      return;
    }
    // Closing forgets the message, which is why it was read into a variable first. It comes before
    // the calls to the host, so that whatever the host opens is not closed again. Cancel has an
    // empty value, which matches no branch below, and so does nothing more than close.
    this.close();
    if (!message) return;
    if (choice === 'voice') this.host.toggleVoice(message);
    else if (choice === 'block') this.host.block(message);
    else if (choice === 'mod') this.host.moderate(message);
    else if (choice in FAULTS) this.host.report(message, choice as LineFault);
  }

  private voiceHtml({ id }: ChatMessage): Markup | null {
    const isSilenced = this.host.isSilenced(id);
    // Null leaves the button out, while false offers to mute and true to listen again; a plain
    // test for falsehood would mix up the first two.
    if (isSilenced === null) return null;
    const text = tr(isSilenced ? 'soc.room.voiceOn' : 'soc.room.voiceMute');
    return html`<button type="button" class="btn" value="voice">${text}</button>`;
  }

  /**
   * Serves both steps, so each of them ends with a way to cancel.
   */
  private draw(title: Markup, choices: Markup): void {
    const cancel = html`<button type="button" class="ghost" value="">${tr('soc.cm.cancel')}</button>`;
    setHtml(this.card, html`<p id="rc-quote">${title}</p><div class="acts">${choices}${cancel}</div>`);
    setShown(this.card, true);
  }
}
