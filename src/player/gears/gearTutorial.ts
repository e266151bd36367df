/** The card that explains the manual gearbox. It returns with every start until it has been up long enough to read. */
import { elById } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { isReadable, readText, writeText } from '@/base/storage';
import { tr, trHtml } from '@/shell/text/texts';
import type { CambioHud } from './CambioHud';
import { shiftInstructions } from './gearTexts';

/**
 * Any stored value counts as seen; a new key would show the card again to everyone.
 */
const SEEN_KEY = 'corvena.cambioTut';
const CARD = { readAfterMs: 2500, leavesAfterMs: 11_000 } as const;

export class GearTutorial {
  card: HTMLElement | null = null;
  openedAt = 0;
  timer?: ReturnType<typeof setTimeout>;
  /** A device that cannot remember would show the card for ever, so there it counts as seen. */
  seen = readText(SEEN_KEY) !== null || !isReadable(SEEN_KEY);
}

/**
 * Can be called repeatedly: an open card or one already seen stops it.
 */
export function maybeTut(cambio: CambioHud): void {
  const { tutorial } = cambio;
  if (cambio.active && !tutorial.card && !tutorial.seen) openCard(cambio);
}

function openCard(cambio: CambioHud): void {
  const { tutorial } = cambio;
  const card = document.createElement('div');
  card.className = 'cambio-tut panel';
  card.setAttribute('role', 'status');
  setHtml(
    card,
    html`<h3><i aria-hidden="true">2</i>${tr('ctl.g.manual')}</h3>
      <p>${shiftInstructions(cambio)}</p>
      <ul>
        <li class="is-go">${trHtml('ctl.g.green')}</li>
        <li class="is-cut">${trHtml('ctl.g.red')}</li>
        <li class="is-low">${trHtml('ctl.g.yellow')}</li>
      </ul>
      <footer><small>${tr('ctl.g.foot')}</small><button type="button" class="btn">${tr('ctl.g.ok')}</button></footer>`,
  );
  // The timer shares this with the button, so a card that stayed its full 11 seconds counts as
  // read as well.
  const dismiss = (): void => closeTut(cambio, true);
  card.querySelector('button')?.addEventListener('click', dismiss);
  elById('hud').append(card);
  tutorial.card = card;
  tutorial.openedAt = performance.now();
  tutorial.timer = setTimeout(dismiss, CARD.leavesAfterMs);
}

export function closeTut({ tutorial, vis }: CambioHud, byPlayer: boolean): void {
  if (!tutorial.card) return;
  const read = byPlayer || performance.now() - tutorial.openedAt >= CARD.readAfterMs;
  // While `vis` holds, an unread card stays up. Otherwise it goes, but `seen` stays false: closed
  // after 1 second it returns at the next start, after 3 seconds it does not.
  if (vis && !read) return;
  // A timer left running would dismiss a later card early and mark it as read.
  clearTimeout(tutorial.timer);
  tutorial.card.remove();
  tutorial.card = null;
  tutorial.seen = read;
  if (read) writeText(SEEN_KEY, '1');
}
