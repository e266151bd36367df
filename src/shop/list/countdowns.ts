/**
 * The running times of the shop, by the server's clock. A countdown is an empty element that carries its end, and only
 * this module writes into one: so a passing second changes no markup, and nothing is drawn anew for it.
 */
import { isUnhidden } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { SECOND_MS } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { countdownText } from '@/cars/owned/rainbowSale';
import { tr } from '@/shell/text/texts';

const [MINUTE_S, HOUR_S, DAY_S] = [60, 3600, 86_400];

/** Offers and the exclusive cars' window; the RAINBOW sale; the rotating window. */
export type CountdownKind = 'deal' | 'rb' | 'vs';

const clockText = (seconds: number) =>
  [seconds / HOUR_S, (seconds % HOUR_S) / MINUTE_S, seconds % MINUTE_S]
    .map((part) => twoDigits(Math.floor(part)))
    .join(':');
const secondsLeft = (ends: number) => Math.max(0, Math.floor((ends - serverNow()) / SECOND_MS));

/** "26:04:09": the hours are not folded into days. */
export function dealLeftText(ends: number): string {
  return clockText(secondsLeft(ends));
}

/** "2d 03:04:05" */
export function rotatingLeftText(ends: number): string {
  const seconds = secondsLeft(ends);
  const hms = clockText(seconds % DAY_S);
  return seconds < DAY_S ? hms : tr('perso.vs.leftDays', { d: Math.floor(seconds / DAY_S), hms });
}

const TEXTS: Readonly<Record<CountdownKind, (ends: number) => string>> = {
  deal: dealLeftText,
  rb: countdownText,
  vs: rotatingLeftText,
};

export function countdownHtml(kind: CountdownKind, ends: number): Markup {
  return html`<b class="left" data-${kind}-ends="${ends}"></b>`;
}

/** Writes the times, and answers which kinds have one that is up. */
export function paintCountdowns(root: ParentNode): Set<CountdownKind> {
  const over = new Set<CountdownKind>();
  const now = serverNow();
  for (const kind of ['deal', 'rb', 'vs'] as const) {
    for (const element of root.querySelectorAll(`[data-${kind}-ends]`)) {
      const ends = Number(element.getAttribute(`data-${kind}-ends`));
      setText(element, TEXTS[kind](ends));
      if (ends <= now) over.add(kind);
    }
  }
  return over;
}

/** Every second, while the screen is shown on a visible page. `whenOver` hears of a kind for as long as it is up. */
export function runCountdowns(screen: Element, whenOver: (kind: CountdownKind) => void): void {
  setInterval(() => {
    if (!isUnhidden(screen) || document.hidden) return;
    for (const kind of paintCountdowns(screen)) whenOver(kind);
  }, SECOND_MS);
}
