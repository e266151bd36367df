/**
 * The instruments over a race. The game calls their setters on every step; each remembers what it shows and touches
 * the page only when that changes.
 */
import { elById, isLaidOut, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { afterTwoFrames } from '@/base/frames';
import { clockText } from '@/base/maths';
import type { Hud } from '@/hud/Hud';
import { canBoost, type NitroBottles } from '@/player/carNitro';
import type { PlayerCar } from '@/player/PlayerCar';
import { tr } from '@/shell/text/texts';
import { placeText } from './placeText';
import { paintDistance, paintNitro, paintSecondNitro, paintSpeed } from './readouts';

export type ZoneKind = 'draft' | 'draft-charge' | 'autobahn' | 'stealth' | '';
export type RearAlertKind = 'rival' | 'police';

/** The ticker is repainted every `bucketM`, and shows its distance to the nearest `stepM`. */
const TICKER = { bucketM: 50, stepM: 10 } as const;
/** How full the bust meter is when the hint urges, and when the panel turns red. */
const BUST = { urgeAbove: 0.02, dangerAbove: 0.01 } as const;
const PHASE_READY = -1;

export class RaceWidgets {
  readonly lightsButton = elById('btn-lights');
  readonly highwayBanner = elById('highway-banner');
  readonly detector = {
    root: elById('detector'),
    label: elById('det-band'),
    bars: [...elById('det-bars').children],
    band: null as string | null,
    litBars: 0,
  };
  readonly ticker = { root: elById('ticker'), label: null as string | null, bucket: -1 };
  readonly zoneChip = { root: elById('zone-chip'), text: null as string | null, kind: '' as ZoneKind };
  readonly lookTag = elById('lookback-tag');
  readonly pursuit = {
    root: elById('pursuit'),
    name: elById('pursuit-name'),
    time: elById('pursuit-time'),
    hint: elById('bust-hint'),
    meter: elById('bust-fill'),
    seconds: -1,
    units: 0,
    bust: -1,
  };
  readonly rearAlert = elById('rear-alert');
  readonly phase = { root: elById('phase-chip'), text: elById('phase-text'), seconds: null as number | null };
}

/** What the instruments read off the player's car. */
type MeasuredCar = NitroBottles & Readonly<Pick<PlayerCar, 'speed' | 'boosting'>>;

export function updateHud(hud: Hud, car: MeasuredCar, distanceM: number): void {
  const now = performance.now();
  paintSpeed(hud.readouts, car.speed, now);
  paintDistance(hud.readouts, distanceM, now);
  paintNitro(hud.readouts, car.boost, car.boosting, canBoost(car), now);
  paintSecondNitro(hud.readouts, car.rules.dualNitro ? car.boost2 : null);
}

/** Any band other than `K` and `Ka` is a plain radar; none is silence. */
export function setDetector(hud: Hud, visible: boolean, band: string | null, strength: number): void {
  const { detector } = hud.widgets;
  setShown(detector.root, visible);
  const litBars = band ? Math.max(1, Math.ceil(strength * detector.bars.length)) : 0;
  if (band === detector.band && litBars === detector.litBars) return;
  detector.band = band;
  detector.litBars = litBars;
  detector.root.classList.toggle('alert', litBars > 0);
  detector.root.classList.toggle('k', band === 'K');
  setText(detector.label, band === 'K' || band === 'Ka' ? band : 'RDR');
  for (let i = 0; i < detector.bars.length; i++) detector.bars[i].classList.toggle('on', i < litBars);
}

/** The sign that announces the next stretch of road. */
export function setTicker(hud: Hud, label: string | null, distanceM = 0): void {
  const { ticker } = hud.widgets;
  const bucket = label ? Math.round(distanceM / TICKER.bucketM) : -1;
  if (bucket === ticker.bucket && label === ticker.label) return;
  ticker.bucket = bucket;
  ticker.label = label;
  setShown(ticker.root, Boolean(label));
  if (!label) return;
  const shownM = Math.round(distanceM / TICKER.stepM) * TICKER.stepM;
  const place = placeText(label);
  setHtml(ticker.root, html`<small>${tr('race.hud.next')}<b>${shownM} m</b></small><strong>${place}</strong>`);
}

export function setZoneChip(hud: Hud, text: string | null, kind: ZoneKind = ''): void {
  const chip = hud.widgets.zoneChip;
  if (text === chip.text && kind === chip.kind) return;
  chip.text = text;
  chip.kind = kind;
  chip.root.className = `zone-chip ${text ? kind : 'hidden'}`;
  if (text) setText(chip.root, kind ? text : placeText(text));
}

/** The sign over the start of a highway. It leaves by itself. */
export function showHighway(hud: Hud, name: string, kicker: string): void {
  const banner = hud.widgets.highwayBanner;
  setHtml(banner, html`<small>${kicker}</small><strong>${name}</strong>`);
  setShown(banner, true);
  // Left in place, it would play again whenever the HUD comes back on screen. Another sign only begins anew.
  banner.onanimationend = () => setShown(banner, false);
  banner.onanimationcancel = () => setShown(banner, isLaidOut(banner));
  banner.style.animation = 'none';
  afterTwoFrames(() => banner.style.removeProperty('animation'));
}

export function setLookBack(hud: Hud, text: string | null, police = false): void {
  const tag = hud.widgets.lookTag;
  setShown(tag, Boolean(text));
  if (!text) return;
  tag.classList.toggle('police', police);
  setText(tag, text);
}

/** `bust` is how close the arrest is, from 0 to 1; null ends the pursuit. */
export function setPursuit(hud: Hud, bust: number | null, secondsLeft = 0, units = 1, hint?: string | null): void {
  const { pursuit } = hud.widgets;
  setShown(pursuit.root, bust !== null);
  if (bust === null) return;

  const seconds = Math.max(0, Math.ceil(secondsLeft));
  if (seconds !== pursuit.seconds || units !== pursuit.units) {
    pursuit.seconds = seconds;
    pursuit.units = units;
    setText(pursuit.name, tr('race.hs.chase'));
    setText(pursuit.time, units > 1 ? `×${units} ${clockText(seconds)}` : clockText(seconds));
  }
  setText(pursuit.hint, hint ?? tr(bust > BUST.urgeAbove ? 'race.hud.bustHot' : 'race.hud.bust'));

  const fill = Math.round(bust * 100) / 100;
  if (fill === pursuit.bust) return;
  pursuit.bust = fill;
  pursuit.meter.style.setProperty('--bust', String(fill));
  pursuit.root.classList.toggle('danger', fill > BUST.dangerAbove);
}

/** What is coming from behind, out of the camera's sight. */
export function setRearAlert(hud: Hud, text: string | null, kind: RearAlertKind = 'rival', urgent = false): void {
  const alert = hud.widgets.rearAlert;
  setShown(alert, Boolean(text));
  if (!text) return;
  alert.classList.toggle('urgent', urgent);
  alert.classList.toggle('police', kind === 'police');
  alert.classList.toggle('rival', kind === 'rival');
  setText(alert, text);
}

/** The recharge of the power to drive through a car; null for a car without it. */
export function setPhase(hud: Hud, progress: number | null, secondsLeft = 0): void {
  const { phase } = hud.widgets;
  setShown(phase.root, progress !== null);
  if (progress === null) {
    phase.seconds = null;
    return;
  }
  const ready = progress >= 1;
  const seconds = ready ? PHASE_READY : Math.ceil(secondsLeft);
  if (seconds === phase.seconds) return;
  phase.seconds = seconds;
  phase.root.classList.toggle('ready', ready);
  phase.root.style.setProperty('--p', String(progress));
  setText(phase.text, ready ? tr('race.hud.phaseReady') : `${seconds} s`);
}

export function setLights(hud: Hud, off: boolean): void {
  hud.widgets.lightsButton.classList.toggle('off', off);
}
