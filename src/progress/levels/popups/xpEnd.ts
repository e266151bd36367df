/** The line of the run's summary that tells what the run did for the account's level, and what the next prize is. */
import { within } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { clamp } from '@/base/maths';
import { COIN_ICON_HTML, GEM_ICON_HTML } from '@/economy/currency';
import type { LevelGift, LevelRow, LevelState } from '@/progress/levels/levelRecords';
import { boostLength } from '@/progress/levels/levelTexts';
import { motionCalm } from '@/shell/menu/motionGates';
import { dataText } from '@/shell/text/dataTexts';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import './xpEnd.lazy.css';

// Registered when the module loads, before showXpEnd can ask for them. The texts with tags or with
// markup as a value go through trHtml, the plain ones through tr.
registerTexts({
  'nivel.xp.up': 'Subiu de nível!',
  'nivel.xp.next': 'Próximo prêmio · {what}',
  'nivel.xp.left': 'Faltam <b>{n} XP</b> para o prêmio do nível {l}',
  'nivel.xp.prize': 'Nível {n}: <b>{what}</b>',
  'nivel.xp.x2': '2x XP por {d}',
  'nivel.xp.paint': 'pintura {name}',
  'nivel.xp.neon': 'neon {name}',
  'nivel.xp.tag': 'tag {name}',
});

/**
 * `n` is the level and `xp` the account's total; `a` and `b` are the totals at which this level
 * begins and the next one is reached.
 */
type LevelProgress = Pick<LevelState, 'n' | 'xp' | 'a' | 'b'>;

/**
 * Only `after` is required. Without `before` the strip stands still at a gain of 0, and without
 * `rows` only a car can be named as the next prize.
 */
export interface XpGain {
  /** As it was before the run was reported. */
  before?: LevelProgress;
  after: LevelProgress;
  rows?: readonly LevelRow[];
  /** The next car that opens by level. */
  car?: { name: string; l: number };
}

interface NextPrize {
  text: Markup;
  l: number;
}

/** What the bar does in one level. */
interface Stretch {
  /**
   * The level shown during the stretch; `from` and `to` are shares of the bar between 0 and 1.
   */
  n: number;
  from: number;
  to: number;
}

/**
 * For the whole run of the bar, whether it has one stretch or two.
 */
const COUNT_MS = 1200;
const MOST_PRIZES = 2;
const SECRET = '???';

/**
 * The pending animation frame, shared by the module because only one strip exists at a time.
 * hideXpEnd and finish both cancel it.
 */
let frame = 0;

export function hideXpEnd(): void {
  cancelAnimationFrame(frame);
  const strip = document.getElementById('go-xp');
  // The parent can only be reached while the strip is still in the document, so its class goes
  // first. Without a strip both steps do nothing.
  strip?.parentElement?.classList.remove('has-xp');
  strip?.remove();
}

/** Takes the place of an earlier strip. The bar and the number run up once; a press jumps to their end. */
export function showXpEnd(anchor: Element, { before, after, rows, car }: XpGain): void {
  hideXpEnd();
  // A `before` with more XP than `after` cannot be counted up from, so `after` serves as the start
  // too and the gain is 0.
  const start = before && before.xp <= after.xp ? before : after;
  const gained = after.xp - start.xp;
  const stretches = stretchesOf(start, after);
  const last = stretches[stretches.length - 1];
  const strip = mountMarkup(stripHtml(start.n, nextPrize(after, rows, car), after, rows));
  anchor.after(strip);
  anchor.parentElement?.classList.add('has-xp');
  const part = (name: string) => within(strip, `.${name}`);
  const [level, fill, gain] = [part('gx-n'), part('gx-fill'), part('gx-gain')];

  const paint = (stretch: Stretch, share: number, xp: number): void => {
    // The words for a new level show only once the bar has come to the second stretch.
    strip.classList.toggle('is-up', stretch.n > start.n);
    setText(level, String(stretch.n));
    fill.style.transform = `scaleX(${stretch.from + (stretch.to - stretch.from) * share})`;
    setText(gain, xpText(xp));
  };
  // Shared by a press, the natural end and the case without motion. It paints the exact final
  // values, so calling it again changes nothing.
  const finish = (): void => {
    cancelAnimationFrame(frame);
    paint(last, 1, gained);
  };
  strip.addEventListener('pointerdown', finish);
  if (gained === 0 || motionCalm()) {
    finish();
    return;
  }

  const begunAt = performance.now();
  const step = (): void => {
    // A strip that was taken away asks for no further frame, which ends the loop.
    if (!strip.isConnected) return;
    const progress = clamp((performance.now() - begunAt) / COUNT_MS, 0, 1);
    // Ending here paints exact values and keeps the steps below to progress under 1.
    if (progress === 1) {
      finish();
      return;
    }
    // Quick at first, then slower. Halfway through the time, eased is 0.75; with two stretches
    // `along` is 1.5, so the second is half done, and a gain of 200 XP reads 150.
    const eased = 1 - (1 - progress) ** 2;
    const along = eased * stretches.length;
    const nth = Math.min(stretches.length - 1, Math.floor(along));
    paint(stretches[nth], along - nth, gained * eased);
    frame = requestAnimationFrame(step);
  };
  step();
}

const xpText = (xp: number) => `+${fmtInt(Math.round(xp))} XP`;

/**
 * With a at 100, b at 300 and 150 XP the share is 0.25. A level without a span counts as full,
 * which also avoids dividing by zero.
 */
const shareOf = ({ xp, a, b }: LevelProgress): number => (b > a ? clamp((xp - a) / (b - a), 0, 1) : 1);

/** However many levels were gained, the bar fills the first and then part of the last. */
function stretchesOf(start: LevelProgress, after: LevelProgress): Stretch[] {
  // From level 3 to 6 the bar fills up as level 3 and then runs from empty as level 6; 4 and 5 are
  // never shown. Without a new level it makes one stretch between the two shares.
  if (after.n <= start.n) return [{ n: after.n, from: shareOf(start), to: shareOf(after) }];
  return [
    { n: start.n, from: shareOf(start), to: 1 },
    { n: after.n, from: 0, to: shareOf(after) },
  ];
}

function stripHtml(level: number, prize: NextPrize | null, after: LevelProgress, rows: XpGain['rows']): Markup {
  const needed = prize && xpOfLevel(prize.l, after, rows);
  // False means that the threshold is unknown, and the line of missing XP is left out. A total
  // already past the threshold reads 0.
  const left = needed !== null && needed !== undefined && fmtInt(Math.max(0, Math.round(needed - after.xp)));
  return html`<div class="goxp" id="go-xp" role="status">
    <div class="gx-row"><b class="gx-lv">${tr('nivel.short')} <span class="gx-n">${level}</span></b><b class="gx-up">${tr('nivel.xp.up')}</b>
      <div class="gx-bar"><i class="gx-fill"></i></div><b class="gx-gain">${xpText(0)}</b></div>
    ${
      prize &&
      html`<p class="gx-next"><span class="gx-prize">${trHtml('nivel.xp.next', { what: prize.text })}</span>
      ${left !== false && html`<span class="gx-left">${trHtml('nivel.xp.left', { n: left, l: prize.l })}</span>`}</p>`
    }
  </div>`;
}

function xpOfLevel(level: number, { n, b }: LevelProgress, rows: XpGain['rows'] = []): number | null {
  // The next level's threshold is already in `b`, so it needs no table. A level further on needs
  // its row, and gives null without one.
  return level === n + 1 ? b : (rows.find(({ l }) => l === level)?.x ?? null);
}

/** A car goes before the other prizes of its level. */
function nextPrize({ n }: LevelProgress, rows: XpGain['rows'] = [], car: XpGain['car']): NextPrize | null {
  // Takes the first match, so the rows must come in rising order of level.
  const row = rows.find(({ l, st }) => l > n && st !== 'got');
  const prize = (l: number, what: HtmlValue) => ({ l, text: trHtml('nivel.xp.prize', { n: l, what }) });
  // At equal levels the car wins and the row's own prizes go unnamed; a row of a lower level comes
  // before the car.
  if (car && car.l > n && (!row || car.l <= row.l)) return prize(car.l, car.name);
  if (!row) return null;
  if (row.st === 'hidden' || !row.p?.length) return prize(row.l, SECRET);
  // Unknown kinds are dropped before the cut, so they do not use up one of the two places. If none
  // remains, there is no prize line at all.
  const names = row.p.map(giftHtml).filter(Boolean).slice(0, MOST_PRIZES);
  return names.length > 0
    ? prize(
        row.l,
        names.map((name, nth) => [nth > 0 && ' + ', name]),
      )
    : null;
}

/** Nothing for a kind of prize that this version does not know. */
function giftHtml(gift: LevelGift): HtmlValue {
  switch (gift.k) {
    case 'gold':
      return [COIN_ICON_HTML, ' ', tr('nivel.gold', { n: fmtInt(gift.n) })];
    case 'gems':
      return [GEM_ICON_HTML, ' ', tr('nivel.gems', { n: fmtInt(gift.n) })];
    case 'x2':
      return tr('nivel.xp.x2', { d: boostLength(gift.min, Math.round) });
    case 'paint':
    case 'neon':
    case 'tag':
      // The kind completes the text's key, so a kind added to these cases needs its own entry in
      // the texts above.
      return tr(`nivel.xp.${gift.k}`, { name: dataText(gift.name) });
    case 'av':
      return dataText(gift.name);
    case 'car':
      return dataText(gift.name);
    default:
      return null;
  }
}
