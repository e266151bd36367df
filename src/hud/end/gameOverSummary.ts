/** The screen at the end of a run: its numbers count up, and a new record gets its moment. */
import { elById, setShown } from '@/base/dom/elements';
import { type Markup, setHtml, setText } from '@/base/dom/html';
import { msToKmh } from '@/base/maths';
import type { RunSummary } from '@/core/runSummary';
import { type Hud, showScreen } from '@/hud/Hud';
import { mediaMatches, vibrate } from '@/shell/device';
import { countUp } from '@/shell/menu/countUp';
import { motionCalm, uiPhotoSafe } from '@/shell/menu/motionGates';
import { fmtDistance } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';

const wholeText = (value: number): string => String(Math.round(value));
const speedText = (speed: number): string => `${Math.round(msToKmh(speed))} km/h`;

/**
 * The starts are 40 ms apart, but the distance counts longest and ends last, at 60 + 900 = 960 ms.
 * RECORD's delays are tuned to that, so a change here must be matched there.
 */
const COUNTS = [
  { id: 'go-distance', field: 'distance', format: fmtDistance, durationMs: 900, delayMs: 60 },
  { id: 'go-speed', field: 'crashSpeed', format: speedText, durationMs: 600, delayMs: 100 },
  { id: 'go-topspeed', field: 'topSpeed', format: speedText, durationMs: 650, delayMs: 140 },
  { id: 'go-nearmiss', field: 'nearMisses', format: wholeText, durationMs: 600, delayMs: 180 },
  { id: 'go-escapes', field: 'escapes', format: wholeText, durationMs: 500, delayMs: 220 },
] as const;

/**
 * Keyed by the summary's `reason`: a new way to end a run needs its own row.
 */
const HEADINGS = {
  crash: { kicker: 'race.go.crash', title: 'race.go.over', speed: 'race.go.speedCrash' },
  busted: { kicker: 'race.hs.chase', title: 'race.go.busted', speed: 'race.go.speedBust' },
} as const;

/** The badge arrives as the distance stops counting. */
const RECORD = {
  fade: { delay: 950, duration: 200, fill: 'backwards' },
  pop: { delay: 950, duration: 420, fill: 'backwards', easing: 'cubic-bezier(0.2, 0.9, 0.25, 1.15)' },
  pulse: { delay: 1030, duration: 520, easing: 'ease-out' },
  vibrationMs: [20, 30, 40],
} as const;

/**
 * Grows past its size to 1.12 at 55% of the 420 ms, about 231 ms in, and then settles at 1. The
 * backwards fill holds the transparent first frame through the delay; without it the badge would
 * stand there in full before it pops.
 */
const BADGE_POP: Keyframe[] = [
  { opacity: 0, transform: 'scale(0.6)' },
  { opacity: 1, transform: 'scale(1.12)', offset: 0.55 },
  { opacity: 1, transform: 'scale(1)' },
];
const SIZE_PULSE: PropertyIndexedKeyframes = { transform: ['none', 'scale(1.03)', 'none'], offset: [0, 0.4, 1] };
/**
 * Starts and ends at `none`, so it needs no fill: the row looks as usual during the delay and
 * after the pulse.
 */
const LIGHT_PULSE: PropertyIndexedKeyframes = { filter: ['none', 'brightness(1.6)', 'none'], offset: [0, 0.35, 1] };

export function showSummary(hud: Hud, summary: RunSummary): void {
  startCounts(hud, summary);
  const headings = HEADINGS[summary.reason];
  setText(elById('go-kicker'), tr(headings.kicker));
  setText(elById('go-title'), tr(headings.title));
  setText(elById('go-speed-label'), tr(headings.speed));
  setText(elById('go-best'), fmtDistance(summary.best));
  setShown(elById('go-best-row'), !summary.daily);
  setShown(elById('go-record'), summary.newRecord);
  showScreen(hud, 'gameover');
  if (summary.newRecord) recordMoment();
}

/** The first touch anywhere on the screen jumps every number to its end. */
function startCounts(hud: Hud, summary: RunSummary): void {
  // A skip left from the summary before is run first. It finishes those counts and takes its
  // listener off, so two sets of counts do not compete for the same elements.
  hud.skipSummary?.();
  const screen = hud.screens.gameover;
  const finishers = COUNTS.map((count) =>
    countUp(elById(count.id), summary[count.field], count.format, count.durationMs, count.delayMs),
  );
  // Works once: it removes its own listener and clears `hud.skipSummary`, so a later touch finds
  // nothing to finish. It also serves callers that reach it through the hud.
  const skip = (): void => {
    for (const finish of finishers) finish();
    screen.removeEventListener('pointerdown', skip);
    hud.skipSummary = null;
  };
  // Passive, as the handler never prevents the default: the touch still scrolls or presses
  // whatever lies under it.
  screen.addEventListener('pointerdown', skip, { passive: true });
  hud.skipSummary = skip;
}

function recordMoment(): void {
  const badge = elById('go-record');
  // Without the Web Animations API the badge simply stays as showSummary left it, visible and
  // still.
  if (typeof badge.animate !== 'function') return;
  // Calm motion gets the fade alone, with no scaling, no pulse of the row and no vibration.
  if (motionCalm()) {
    badge.animate({ opacity: [0, 1] }, RECORD.fade);
    return;
  }
  badge.animate(BADGE_POP, RECORD.pop);
  // The row pulses 80 ms after the badge starts, by size where flashes are to be spared and by
  // brightness otherwise.
  elById('go-best-row').animate(uiPhotoSafe() ? SIZE_PULSE : LIGHT_PULSE, RECORD.pulse);
  if (mediaMatches('(pointer: coarse)')) setTimeout(() => vibrate(RECORD.vibrationMs), RECORD.pop.delay);
}

/** Whether the run counts, and why not. An empty text leaves no line. */
export function setOnlineResult(hud: Hud, text: string): void {
  setText(hud.resultLines.online, text);
}

/** How close the run came to the record; null leaves no line. */
export function setCloseLine(hud: Hud, line: Markup | null): void {
  setLine(hud.resultLines.close, line);
}

/** The gold that the run has earned; null leaves no line. */
export function setCoinsLine(hud: Hud, line: Markup | null): void {
  setLine(hud.resultLines.coins, line);
}

/**
 * Null only hides the element. The old markup stays inside, unseen, until the next line replaces
 * it.
 */
function setLine(element: HTMLElement, line: Markup | null): void {
  setShown(element, line !== null);
  if (line) setHtml(element, line);
}

export function setRetryLabel(hud: Hud, text: string): void {
  setText(hud.resultLines.retry, text);
}
