/** Calls the player to the line: the box that has to be confirmed in time, and the lights of the start. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { a11yState, isCalm } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { tr, trHtml } from '@/shell/text/texts';
import './meetTexts';

const VIBRATION_MS = 120;
/** The box stays this long after its time, since the relay has the last word. */
const GRACE_S = 1.5;
const LIGHTS = { shownMs: 3200, everyMs: 100, idleMs: 500, afterMs: 1200 } as const;

export class MeetCall {
  private readonly box = elById('qn-call');
  private readonly lamps = elById('qn-lights');
  private lampTimer: ReturnType<typeof setTimeout> | undefined;
  /** By the server's clock; 0 while nobody calls. */
  private until = 0;

  constructor(onReady: () => void) {
    setHtml(elById('qn-call-text'), trHtml('quinta.confirmIn', { secs: html`<b class="num" id="qn-call-secs"></b>` }));
    setText(elById('qn-pronto'), tr('quinta.ready'));
    onClick('qn-pronto', onReady);
    elById('hud-stack').prepend(this.lamps);
  }

  get isOn(): boolean {
    return isUnhidden(this.box);
  }

  /** `trial` is what they are called for; empty when nobody needs to be told. */
  show(trial: string, until: number, now: number): void {
    this.until = until;
    setText(elById('qn-call-title'), trial ? tr('quinta.yourTurnP', { prova: trial }) : tr('quinta.yourTurn'));
    this.box.classList.toggle('is-calm', isCalm());
    openDialog(this.box, { focus: elById('qn-pronto') });
    if (!a11yState.photo) vibrate(VIBRATION_MS);
    this.tick(now);
  }

  hide(): void {
    this.until = 0;
    closeDialog(this.box);
  }

  tick(now: number): void {
    if (!this.isOn) return;
    const leftS = (this.until - now) / 1000;
    setText(elById('qn-call-secs'), String(Math.max(0, Math.ceil(leftS))));
    if (leftS < -GRACE_S) this.hide();
  }

  /** The lamps come on one by one, and go green with the start in `ms`. */
  lights(ms: number): void {
    clearTimeout(this.lampTimer);
    const startAt = performance.now() + ms;
    const paint = (): void => {
      const left = startAt - performance.now();
      const isOver = left < -LIGHTS.afterMs;
      const isShown = left <= LIGHTS.shownMs && !isOver;
      setShown(this.lamps, isShown);
      if (isOver) return;
      if (isShown) this.paintLamps(left / 1000);
      const wait = isShown ? LIGHTS.everyMs : Math.min(LIGHTS.idleMs, left - LIGHTS.shownMs);
      this.lampTimer = setTimeout(paint, Math.max(LIGHTS.everyMs, wait));
    };
    paint();
  }

  private paintLamps(leftS: number): void {
    const lit = leftS <= 0 ? 0 : Math.max(1, 3 - Math.floor(leftS));
    for (const [index, lamp] of this.lamps.querySelectorAll('i').entries()) lamp.classList.toggle('on', index < lit);
    this.lamps.querySelector('b')?.classList.toggle('on', leftS <= 0);
  }
}
