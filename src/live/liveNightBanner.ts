/** The show's banner in the menu, above the buttons that lead into a race: what runs, or is coming, and how long. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setText, stripMarkup } from '@/base/dom/html';
import { activeLang, registerTexts, tr } from '@/shell/text/texts';
import { GOLD_MODS } from './liveMods';
import type { LiveShow } from './liveRecords';
import { fmtCountdown, fmtEventTime, liveModChips, liveThemeColors, makeShowPiece } from './liveShow';

registerTexts({
  'show.liveNow': 'Ao vivo agora · todas as salas',
  'show.coming': '⚡ Noite de evento · {time}',
  'show.endsIn': 'termina em',
  'show.startsIn': 'começa em',
  'show.gold': 'OURO x{mult}',
  'show.liveAria': '{title}: ao vivo agora',
  'show.comingAria': '{title}: começa {time}',
});

/**
 * The banner that hangs in the menu, with the key of what it was built from; null while there is
 * none.
 */
let banner: { element: HTMLElement; key: string } | null = null;

/** May be called every second: the page is written only where something has changed. */
export function paintShowBanner(show: LiveShow | null | undefined, now: number): void {
  // A change in any of these builds the banner anew, for instance when the start is reached and
  // the third part turns from false to true. The time left is not among them, or it would be
  // rebuilt every second.
  const key = show ? [show.id, show.title, show.start <= now, show.mods, show.mult, activeLang()].join(':') : '';
  if (key !== (banner?.key ?? '')) {
    // The old one goes first, because the new one brings the same ids, by which the lines below
    // find their elements.
    banner?.element.remove();
    banner = show ? { element: hangBanner(show, now), key } : null;
  }
  if (!show || !banner) return;
  const isLive = show.start <= now;
  const time = fmtEventTime(show.start);
  const left = fmtCountdown((isLive ? show.until : show.start) - now);
  setText(elById('lvs-left'), left);
  // With a day or more to go the time left is an empty text, and "starts in" would stand there
  // with nothing after it.
  setShown(elById('lvs-way'), left !== '');
  const title = stripMarkup(show.title);
  const label = isLive ? tr('show.liveAria', { title }) : tr('show.comingAria', { title, time });
  // The label names the start and not the seconds left, so it mostly stays as it is and is not
  // written again.
  if (banner.element.ariaLabel !== label) banner.element.ariaLabel = label;
}

/**
 * Builds the parts that stay the same from second to second and puts them into the page. The time
 * left is still empty then; paintShowBanner fills it in the same call, which works because the
 * element already hangs in the document.
 */
function hangBanner({ title, theme, start, mods, mult }: LiveShow, now: number): HTMLElement {
  const isLive = start <= now;
  const element = makeShowPiece(
    'lvs-banner',
    liveThemeColors(theme),
    html`
      <p class="lvs-when">
        <span>${isLive ? tr('show.liveNow') : tr('show.coming', { time: fmtEventTime(start) })}</span>
        <span id="lvs-way">${isLive ? tr('show.endsIn') : tr('show.startsIn')}</span>
      </p>
      <p class="lvs-what"><strong>${stripMarkup(title)}</strong><b class="lvs-t" id="lvs-left"></b></p>
      <p class="lvs-chips">
        ${mult && html`<b class="lvs-mult">${tr('show.gold', { mult })}</b>`}
        ${liveModChips(mods.filter((mod) => !GOLD_MODS.includes(mod)))}
      </p>`,
  );
  element.id = 'lvs-banner';
  element.role = 'status';
  element.classList.toggle('on', isLive);
  // Placed beside the list as its sibling, not inside it.
  elById('menu-list').before(element);
  return element;
}
