/**
 * The duel for the mark of a classic race, told to everybody in it: one player has set a distance, and another has a
 * few seconds to drive past it.
 */
import { elById } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ClassicMarkInfo } from './relay/relayRecords';
import './classicMark.lazy.css';

registerTexts({
  'race.cm.markOf': 'Marca de {name}: {d} m',
  'race.cm.pass': 'Passe a marca',
  'race.cm.mine': 'Sua marca: {d} m',
  'race.cm.has': '{name} tem {s} s',
  'race.cm.toPassYours': 'para passar sua marca',
  'race.cm.toPass': 'para passar a marca',
});

const REFRESH_MS = 250;
const LONGEST_NAME = 20;

const shortName = (name: string): string => name.trim().slice(0, LONGEST_NAME) || tr('race.pilot');

export class ClassicMark {
  private readonly el = Object.assign(document.createElement('div'), { className: 'rk-mark', role: 'status' });
  private timer = 0;
  private shown = '';

  /** A later mark takes the place of the one before. */
  show(mark: ClassicMarkInfo, myId: number): void {
    const deadline = performance.now() + Math.max(0, mark.in);
    window.clearInterval(this.timer);
    this.el.classList.toggle('is-chase', mark.surv === myId);
    if (!this.el.isConnected) elById('hud-stack').append(this.el);
    const refresh = (): void => {
      const seconds = Math.max(0, Math.ceil((deadline - performance.now()) / 1000));
      if (seconds > 0) this.render(wordsOf(mark, myId, seconds));
      else this.clear();
    };
    this.timer = window.setInterval(refresh, REFRESH_MS);
    refresh();
  }

  clear(): void {
    window.clearInterval(this.timer);
    this.el.remove();
  }

  private render(words: Markup): void {
    if (words.toString() === this.shown) return;
    this.shown = words.toString();
    setHtml(this.el, words);
  }
}

/** For whoever has to pass the mark, for whoever set it, and for all the others. */
function wordsOf({ d, surv, survName, holder, holderName }: ClassicMarkInfo, myId: number, s: number): Markup {
  const metres = fmtInt(Math.round(d));
  const markOf = tr('race.cm.markOf', { name: shortName(holderName), d: metres });
  if (surv === myId) return html`<small>${markOf}</small><b>${tr('race.cm.pass')}</b><span>${s} s</span>`;
  const isMine = holder === myId;
  const heading = isMine ? tr('race.cm.mine', { d: metres }) : markOf;
  const chase = tr('race.cm.has', { name: shortName(survName), s });
  return html`<small>${heading}</small><b>${chase}</b><span>${tr(isMine ? 'race.cm.toPassYours' : 'race.cm.toPass')}</span>`;
}
