/** The call to a convoy: an open invitation in the global chat, by which anybody joins the player's party. */
import { html, type Markup } from '@/base/dom/html';
import { isFiniteNumber } from '@/base/fields';
import { clockText } from '@/base/maths';
import { readRecord, writeJson } from '@/base/storage';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { ensureParty } from '../../party/link/partyIdentity';
import type { SquadMode } from '../squadModes';
import { squadSearch } from '../squadSearch';

registerTexts({
  'soc.cb.call': 'Chamar comboio',
  'soc.cb.callAria': 'Chamar comboio: convite aberto no chat Global para entrarem no seu grupo',
  'soc.cb.sending': 'Chamando…',
  'soc.cb.again': 'De novo em {tempo}',
  'soc.cb.againAria': 'Você pode chamar o comboio de novo em {tempo}',
  'soc.cb.sent': 'Comboio no chat Global! Quem tocar em ENTRAR cai no seu grupo.',
  'soc.cb.fail': 'Não deu para chamar o comboio: {text}',
  'race.q.chatOff': 'Chat indisponível agora.',
});

/** Until when this device must wait, and whose call it was. */
const KEY = 'corvena.cbAt';
/**
 * `rest` follows a call that went out, and also caps a wait that comes from a refusal or from
 * storage. `forParty` is how long a press waits for its party.
 */
const MS = { rest: 180_000, forParty: 8000 } as const;

/** Convoys are called, and their members managed, only while the server allows it. */
export const convoysOn = (): boolean => switchOn('comboio') && switchOn('squad');

/**
 * A press either sends at once or waits until `follow()` sees the party. The rest between calls
 * belongs to a player, not to the device, and is counted down only as far as the owner of this
 * object keeps calling `tick()`.
 */
export class ConvoyCall {
  private isSending = false;
  /** The call waits for the party that is being made for it. */
  private awaitsParty = false;
  /** In epoch ms. */
  private restsUntil = 0;
  /** Who has to wait until then; null until the device was asked. */
  private restOf: string | null = null;
  /**
   * The seconds at the last redraw by `tick()`, which spares redraws while the number stands
   * still.
   */
  private shownRest = 0;

  /**
   * `mode` is a function so that the pick is read when the call goes out, which may be seconds
   * after the press.
   */
  constructor(
    private readonly game: Game,
    private readonly mode: () => SquadMode,
    private readonly onChange: () => void,
  ) {}

  /** Its button; null where there is nothing to call for. */
  html(): Markup | null {
    if (!this.isOffered) return null;
    const tempo = clockText(this.restS);
    // Buttons are disabled unless told otherwise; the last one below passes false and is the one
    // that can be pressed.
    const button = (text: string, label = text, isResting = true) =>
      html`<button type="button" class="btn sq-convoy" data-sq="comboio" aria-label="${label}" ${isResting && 'disabled'}>${icon('convoy')}${text}</button>`;
    if (this.isSending) return button(tr('soc.cb.sending'));
    if (this.restS > 0) return button(tr('soc.cb.again', { tempo }), tr('soc.cb.againAria', { tempo }));
    return button(tr('soc.cb.call'), tr('soc.cb.callAria'), false);
  }

  press(): void {
    if (this.isSending || this.restS > 0 || !this.isOffered) return;
    if (ensureParty(this.game)) void this.send();
    else {
      // The party is not there yet, and `follow()` takes over. Marking the call as sending
      // meanwhile disables the button and turns away a second press.
      this.awaitsParty = true;
      this.setSending(true);
      // `follow()` clears the flag first, so a call that is already on its way is not undone by
      // this timer.
      setTimeout(() => this.awaitsParty && this.drop(), MS.forParty);
    }
  }

  /** The party has changed. */
  follow(): void {
    const { party } = this.game;
    // The flag falls before the sending, or the next change of the party would send the call
    // again.
    if (!this.awaitsParty || !party.inParty) return;
    this.awaitsParty = false;
    // The player may have ended up in somebody else's party, which is not theirs to open.
    if (party.isLeader) void this.send();
    else this.drop();
  }

  /** The clock on the button. */
  tick(): void {
    if (!this.isOffered || this.restS === this.shownRest) return;
    this.shownRest = this.restS;
    this.onChange();
  }

  private get isOffered(): boolean {
    const { party, account } = this.game;
    // Without a party anybody may call, as one is made on the press. In a party it takes the
    // leader and a free place: 3 of 4 will do, 4 of 4 will not.
    const hasPlace = !party.state || (party.isLeader && party.state.members.length < party.state.max);
    return convoysOn() && account.user !== null && hasPlace && squadSearch(this.game) === null;
  }

  /**
   * Reading this has an effect: when the player has changed, the rest of the new one is fetched
   * from the device first.
   */
  private get restS(): number {
    if (this.restOf !== this.owner) {
      this.restOf = this.owner;
      this.restsUntil = this.storedRest();
    }
    // Rounded up, so 200 ms left still count as 1 second and 0 means that the wait is really over.
    return Math.max(0, Math.ceil((this.restsUntil - Date.now()) / 1000));
  }

  private get owner(): string {
    return this.game.account.playerKey;
  }

  private storedRest(): number {
    const { n, u } = readRecord(KEY);
    // Another player's entry counts as none. The cap guards against a clock that was set back: an
    // entry one hour ahead becomes three minutes.
    return n === this.owner && isFiniteNumber(u) ? Math.min(u, Date.now() + MS.rest) : 0;
  }

  private async send(): Promise<void> {
    const { party, screens, hud } = this.game;
    // Taken before the waiting, so the rest falls to the player who called even if the account
    // changes meanwhile.
    const { owner } = this;
    this.setSending(true);
    await screens.community.warm();
    const failure = { ok: false, error: tr('race.q.chatOff'), wait: 0 } as const;
    // Without an instance after the warm-up the failure stands in, and its wait of 0 lets the
    // player try again at once.
    const answer = (await screens.community.inst?.callConvoy({ code: party.code, mode: this.mode() })) ?? failure;
    const restMs = answer.ok ? MS.rest : Math.min(MS.rest, answer.wait ?? 0);
    if (restMs > 0) {
      // Setting the owner too keeps `restS` from reading the device again and overwriting the new
      // time.
      this.restOf = owner;
      this.restsUntil = Date.now() + restMs;
      writeJson(KEY, { n: owner, u: this.restsUntil });
    }
    // After the rest is set, so that this redraw shows the countdown and not a button that can be
    // pressed.
    this.setSending(false);
    const text = answer.ok ? tr('soc.cb.sent') : tr('soc.cb.fail', { text: answer.error });
    showToast(hud, trHtml('soc.party.toast', { text }));
  }

  private drop(): void {
    this.awaitsParty = false;
    this.setSending(false);
  }

  private setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.onChange();
  }
}
