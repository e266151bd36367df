/** Brings up a Pix that the player has left unpaid, with its code to copy once more. */
import { request } from '@/account/client/session';
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { MINUTE_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { fmtBRL } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { funnel } from '@/site/funnelSteps';
import type { PixReminderRecord } from '../catalogue/paymentRecords';

// Asks the server for an unpaid Pix, either on a repeated check or for the charge named in a
// letter, and both ways end in the same dialog with the code and the minutes left. The server
// sends a remaining time, which is turned into a moment on the server clock once, and every
// repaint counts from that. The instance holds the root of the open dialog, so a new one replaces
// the old, and the repainting timer is tied to the dialog's abort signal.
registerTexts({
  'fr.px.kick': 'Pix esperando',
  'fr.px.title': 'Seu Pix ainda não foi pago',
  'fr.px.text': 'O Pix de {name} ({value}) está esperando. Copie o código e pague no app do seu banco.',
  'fr.px.left': 'Vale por mais {min} min',
  'fr.px.gone': 'Esse Pix já venceu. Gere outro na loja.',
  'fr.px.codeAria': 'Código Pix copia e cola',
  'fr.px.copy': 'Copiar código de novo',
  'fr.px.copied': 'Código copiado!',
  'fr.px.copyManual': 'Toque no código e copie',
  'fr.px.later': 'Agora não',
  'fr.px.mailBtn': 'Copiar código do Pix',
});

const ASK_EVERY_MS = 90_000;
const PAINT_EVERY_MS = 15_000;

/**
 * Rounds up and never goes below 1: 61 s left reads as 2 minutes, 20 s as 1. That the time is over
 * is decided in show, not by this number.
 */
const minutesLeft = (expires: number) => Math.max(1, Math.ceil((expires - serverNow()) / MINUTE_MS));

function dialogHtml({ name, value, code }: PixReminderRecord): Markup {
  const text = tr('fr.px.text', { name: dataText(name), value: fmtBRL(value) });
  return html`<div class="support hidden" id="pxl">
    <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="pxl-title">
      <p class="kicker">${tr('fr.px.kick')}</p>
      <h2 id="pxl-title">${tr('fr.px.title')}</h2>
      <p>${text}</p>
      <p role="timer"><b id="pxl-left"></b></p>
      <p><textarea class="field" id="pxl-code" rows="3" readonly translate="no" aria-label="${tr('fr.px.codeAria')}">${code}</textarea></p>
      <div class="acts">
        <button type="button" class="ghost" id="pxl-later">${tr('fr.px.later')}</button>
        <button type="button" class="primary" id="pxl-copy">${tr('fr.px.copy')}</button>
      </div>
    </div>
  </div>`;
}

/** An app of a store may not lead to another way of paying. */
export const pixReminderOn = () => switchOn('pixLembrete') && !isStoreBuild();

export class PixLembrete {
  private root: HTMLElement | null = null;
  /**
   * Lets the first check through, whatever the page's clock says: now minus -Infinity is Infinity,
   * which is not below the interval.
   */
  private askedAt = -Infinity;

  constructor(private readonly game: Game) {}

  get on(): boolean {
    return pixReminderOn() && this.game.account.loggedIn;
  }

  /** Called every second; asks the server at most every 90. */
  async check(): Promise<void> {
    const { game } = this;
    if (!this.on || !isMenuFree(game) || performance.now() - this.askedAt < ASK_EVERY_MS) return;
    // Set before the request, so the calls that come each second while it is under way return
    // early. A failed request also waits the full 90 seconds for its next try.
    this.askedAt = performance.now();
    const { playerKey } = game.account;
    const reply = await request(game.account, 'POST /api/shop/pixlembrete', { act: 'check' });
    // Both are looked at again after the wait: by now a race may have begun or another player
    // signed in, and the reply belongs to the one who asked.
    const stands = isMenuFree(game) && game.account.playerKey === playerKey;
    if (!reply.ok || !reply.pix || !stands) return;
    this.show(reply.pix);
    funnel('pxl');
  }

  /** The code that a letter speaks of. Answers why there is none, or null. */
  async fromMail(charge: string): Promise<string | null> {
    const { account } = this.game;
    const { token } = account;
    const reply = await request(account, 'POST /api/shop/pixlembrete', { act: 'code', tx: charge });
    if (!reply.ok) return reply.error || tr('fr.px.gone');
    if (!reply.pix) return reply.msg || tr('fr.px.gone');
    // If the session has changed meanwhile, the code is not shown to the new one. The answer is
    // still null, as the request itself did not fail.
    if (account.token === token) this.show(reply.pix);
    return null;
  }

  show(pix: PixReminderRecord): void {
    // The dialog's parts are found by id, so an older dialog has to leave the document before the
    // new one is mounted.
    this.close();
    // A negative remainder counts as 0, and the dialog then opens with the expired text and a
    // disabled copy button.
    const expires = serverNow() + Math.max(0, pix.left);
    this.root = mountMarkup(dialogHtml(pix));
    const code = elById<HTMLTextAreaElement>('pxl-code');
    const copy = elById<HTMLButtonElement>('pxl-copy');
    const close = () => this.close();
    const signal = openDialog(this.root, { onBackdrop: close, onEscape: close, isOwn: true });
    onClick('pxl-later', close);
    code.addEventListener('click', () => code.select());
    copy.addEventListener('click', async () => {
      // Where copying fails, the code is selected instead and the button's text asks the player to
      // copy it by hand.
      const copied = await copyText(pix.code);
      if (copied) funnel('pxc');
      else code.select();
      setText(copy, tr(copied ? 'fr.px.copied' : 'fr.px.copyManual'));
    });

    const paint = (): void => {
      const isOver = expires <= serverNow();
      setText(elById('pxl-left'), isOver ? tr('fr.px.gone') : tr('fr.px.left', { min: minutesLeft(expires) }));
      copy.disabled = isOver;
      // Once expired, nothing changes any more, so the timer stops while the dialog stays until it
      // is closed.
      if (isOver) clearInterval(timer);
    };
    const timer = setInterval(paint, PAINT_EVERY_MS);
    signal.addEventListener('abort', () => clearInterval(timer));
    // Must stay below the declaration of timer: for a Pix already over, paint reads timer at once,
    // and reading a const before its declaration throws.
    paint();
  }

  /**
   * May be called with nothing open: show does so on a new instance, where root is still null.
   */
  close(): void {
    dropDialog(this.root);
    this.root = null;
  }
}
