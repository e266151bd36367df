/**
 * With what each player drives: a phone, a PC, a gamepad or a wheel. This client tells by the last input which it is,
 * and the others' codes stand in the roster. All of it is behind the server's switch.
 */
import { html, type Markup } from '@/base/dom/html';
import type { GamepadReader } from '@/player/input/pad/GamepadReader';
import { inAppShell } from '@/shell/appShell';
import { mediaMatches } from '@/shell/device';
import { onLaunchApplied, switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import type { PlatformCode, RosterEntry } from './relay/relayRecords';

registerTexts({
  'online.pf.m': 'Joga no celular',
  'online.pf.p': 'Joga no PC',
  'online.pf.c': 'Joga com controle',
  'online.pf.v': 'Joga com volante',
});

const CHECK_EVERY_MS = 2000;
/** Outlines on a grid of 24 units. */
const GRID = 24;
const STROKE = { onPage: 2, onPlate: 2.4 } as const;
const ICON_PATHS: Readonly<Record<PlatformCode, string>> = {
  m: 'M9 3h6a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H9a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zM11 18h2',
  p: 'M4.5 4h15A1.5 1.5 0 0 1 21 5.5v9a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 14.5v-9A1.5 1.5 0 0 1 4.5 4zM9 20h6M12 16v4',
  c: 'M7.5 8h9a4.5 4.5 0 0 1 0 9h-9a4.5 4.5 0 0 1 0-9zM7.5 11v3M6 12.5h3',
  v: 'M3.5 12a8.5 8.5 0 0 1 17 0a8.5 8.5 0 0 1-17 0zM10 12a2 2 0 0 1 4 0a2 2 0 0 1-4 0zM3.8 10.5l6.3 1M20.2 10.5l-6.3 1M12 14v6.3',
};

export interface PlatformHost {
  readonly pad: Pick<GamepadReader, 'activeAt' | 'state'>;
  /** At every check; null while the switch is off. */
  report(code: PlatformCode | null): void;
}

/** None while the switch is off. */
export function platformOf({ pf }: Pick<RosterEntry, 'pf'>): PlatformCode | undefined {
  return switchOn('plataforma') ? pf : undefined;
}

/** As large as the writing around it. Nothing without a code, or while the switch is off. */
export function platformBadgeHtml(code: PlatformCode | undefined): Markup {
  if (!code || !switchOn('plataforma')) return html``;
  const label = tr(`online.pf.${code}`);
  return html`<i class="plat-ico" role="img" title="${label}" aria-label="${label}"><svg viewBox="0 0 ${GRID} ${GRID}" width="1em" height="1em" fill="none" stroke="currentColor" stroke-width="${STROKE.onPage}" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true"><path d="${ICON_PATHS[code]}"/></svg></i>`;
}

/** For the plates over the cars. The icon's centre is at `x`, `y`. */
export function drawPlatformIcon(
  ctx: CanvasRenderingContext2D,
  code: PlatformCode,
  x: number,
  y: number,
  sizePx: number,
  color: string,
): void {
  ctx.save();
  ctx.translate(x, y);
  ctx.scale(sizePx / GRID, sizePx / GRID);
  ctx.translate(-GRID / 2, -GRID / 2);
  ctx.lineWidth = STROKE.onPlate;
  ctx.lineCap = ctx.lineJoin = 'round';
  ctx.strokeStyle = color;
  ctx.stroke(new Path2D(ICON_PATHS[code]));
  ctx.restore();
}

/** Reports what the player drives with: now, when the switch turns, and from then on every two seconds. */
export function trackPlatform({ pad, report }: PlatformHost): void {
  let pageInputAt = 0;
  const notePageInput = () => {
    pageInputAt = performance.now();
  };
  for (const type of ['touchstart', 'keydown']) addEventListener(type, notePageInput, { capture: true, passive: true });

  let timer: ReturnType<typeof setInterval> | undefined;
  const check = () => {
    const { connected, wheel } = pad.state;
    const isPadLast = connected && pad.activeAt > pageInputAt;
    report(isPadLast ? (wheel ? 'v' : 'c') : deviceCode());
  };
  const followSwitch = () => {
    const isRunning = timer !== undefined;
    if (switchOn('plataforma') === isRunning) return;
    clearInterval(timer);
    timer = isRunning ? undefined : setInterval(check, CHECK_EVERY_MS);
    if (isRunning) report(null);
    else check();
  };
  onLaunchApplied(followSwitch);
  followSwitch();
}

function deviceCode(): PlatformCode {
  return inAppShell() || (mediaMatches('(pointer: coarse)') && !mediaMatches('(any-pointer: fine)')) ? 'm' : 'p';
}
