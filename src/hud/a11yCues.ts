/**
 * The sounds that matter, for a player who cannot hear them: captions for the siren, the radar detector, a passing
 * rival and the police radio, and a vibration for the first three. Whoever makes the sound calls its cue.
 */
import { elById } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { a11yState, hapticAlert, onA11yChange } from '@/shell/a11y/a11yState';
import { onLangChange, registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { type CardIcon, cardIconHtml } from './alerts/cardIcons';

registerTexts({
  'race.cue.left': 'à esquerda',
  'race.cue.right': 'à direita',
  'race.cue.ahead': 'à frente',
  'race.cue.behind': 'atrás',
  'race.cue.near': 'perto',
  'race.cue.far': 'longe',
  'race.cue.siren': 'Sirene',
  'race.cue.radio': 'Rádio da polícia',
  'race.cue.radar': 'Radar',
  'race.cue.rival': 'Rival passando',
  'race.cue.blitz': 'blitz à frente',
  'race.cue.cops': 'polícia por perto',
});

/** A cue's title is the text `race.cue.<kind>`. */
type CueKind = Extract<CardIcon, 'siren' | 'radar' | 'rival' | 'radio'>;

const VIBRATION_MS = { siren: [70, 60, 70], radar: [40, 40, 40], rival: [50] } as const;
const LIFE_MS = { brief: 2600, radio: 3800 } as const;
/** Beeps that follow each other within this time are one warning. */
const RADAR_SERIES_MS = 5000;
/** In metres. A siren that belongs to no known car is taken to be behind. */
const PLACE = { fullPan: 8, aside: 2.4, alongside: 6, unknownZ: 20 } as const;
const LEVEL = { near: 0.62, far: 0.32 } as const;
const ARROW_STEP_DEGREES = 15;

/** What the siren's caption says, as text keys: it is compared on every step, and worded only when it differs. */
const siren = { on: false, cue: null as HTMLElement | null, front: '', side: '', range: '', degrees: Number.NaN };
const radar = { kind: '', lastBeepAt: -Infinity };

export function installA11yCues(): void {
  onLangChange(clearCues);
  onA11yChange(() => {
    if (!a11yState.captions) clearCues();
  });
}

/** `z` is how far the car is behind the player, if that is known. */
export function sirenCue(on: boolean, level: number, pan: number, z: number | null): void {
  if (on && !siren.on) hapticAlert(VIBRATION_MS.siren);
  siren.on = on;
  if (on && a11yState.captions) showSiren(level, pan * PLACE.fullPan, z ?? PLACE.unknownZ);
  else if (siren.cue) removeSiren();
}

function sideKey(x: number): TextKey | '' {
  if (Math.abs(x) <= PLACE.aside) return '';
  return x < 0 ? 'race.cue.left' : 'race.cue.right';
}

function rangeKey(level: number): TextKey | '' {
  if (level > LEVEL.near) return 'race.cue.near';
  return level > LEVEL.far ? '' : 'race.cue.far';
}

function showSiren(level: number, x: number, z: number): void {
  const side = sideKey(x);
  const isBeside = side !== '' && Math.abs(z) < PLACE.alongside;
  const ahead = z < 0 ? 'race.cue.ahead' : 'race.cue.behind';
  const front: TextKey | '' = isBeside ? '' : ahead;
  const range = rangeKey(level);
  const degrees = Math.round((Math.atan2(x, -z) * 180) / Math.PI / ARROW_STEP_DEGREES) * ARROW_STEP_DEGREES;
  if (front === siren.front && side === siren.side && range === siren.range && degrees === siren.degrees) return;
  siren.front = front;
  siren.side = side;
  siren.range = range;
  siren.degrees = degrees;
  if (!siren.cue) {
    siren.cue = addCue('siren', true);
    elById('a11y-cues').prepend(siren.cue);
  }
  const direction = [front, side].flatMap((key) => (key ? tr(key) : []));
  fillCue(siren.cue, range ? `${direction.join(', ')} · ${tr(range)}` : direction.join(', '), degrees);
}

function removeSiren(): void {
  siren.cue?.remove();
  siren.cue = null;
  siren.degrees = Number.NaN;
}

/** At every beep of the detector. `K` is a roadblock, any other band a police car. */
export function radarCue(kind: string): void {
  if (!a11yState.captions && a11yState.vibration !== 'alerts') return;
  const now = performance.now();
  const isNew = kind !== radar.kind || now - radar.lastBeepAt > RADAR_SERIES_MS;
  radar.kind = kind;
  radar.lastBeepAt = now;
  if (!isNew) return;
  hapticAlert(VIBRATION_MS.radar);
  briefCue('radar', tr(kind === 'K' ? 'race.cue.blitz' : 'race.cue.cops'));
}

/** Above 0 the rival passes on the right. */
export function rivalCue(side: number): void {
  hapticAlert(VIBRATION_MS.rival);
  briefCue('rival', tr(side > 0 ? 'race.cue.right' : 'race.cue.left'), side > 0 ? 90 : -90);
}

export function radioCue(line: string): void {
  briefCue('radio', line, null, LIFE_MS.radio);
}

function briefCue(kind: CueKind, subtitle: string, degrees: number | null = null, lifeMs: number = LIFE_MS.brief) {
  if (!a11yState.captions) return;
  elById('a11y-cues').querySelector(`[data-kind="${kind}"]`)?.remove();
  const cue = addCue(kind, degrees !== null);
  fillCue(cue, subtitle, degrees);
  setTimeout(() => cue.remove(), lifeMs);
}

function addCue(kind: CueKind, withArrow: boolean): HTMLElement {
  return mountMarkup(
    html`<div class="a11y-cue ${kind === 'siren' ? 'is-siren' : 'is-brief'}" data-kind="${kind}">
      ${cardIconHtml(kind, 'a11y-cue-ico')}
      <span class="a11y-cue-txt"><b>${tr(`race.cue.${kind}`)}</b><small></small></span>
      ${withArrow && cardIconHtml('arrow', 'a11y-cue-dir')}
    </div>`,
    elById('a11y-cues'),
  );
}

function fillCue(cue: HTMLElement, subtitle: string, degrees: number | null): void {
  setText(cue.getElementsByTagName('small')[0], subtitle);
  if (degrees !== null) cue.style.setProperty('--deg', `${degrees}deg`);
}

function clearCues(): void {
  removeSiren();
  elById('a11y-cues').replaceChildren();
}
