/**
 * The live accessibility state. Effects, sound and screens read `a11yState`; only this module writes it, stores it,
 * and mirrors it as classes on the page's root for the style sheets.
 */
import { Listeners } from '@/base/collections/Listeners';
import { once } from '@/base/loading/once';
import { deviceNavigator, mediaMatches, mediaQuery, vibrate } from '@/shell/device';
import { connectedPads } from '@/shell/padWatch';
import { A11Y_DEFAULTS, type A11ySettings, loadA11y, saveA11y } from '@/shell/settings/preferences';
import { correctionMatrix, setColourFilter } from './colourVision';
import { refreshReducedMotionCopy, setReducedMotionCopy } from './reducedMotionRules';

interface A11yState extends A11ySettings {
  /** Asked for by the player, or by the system while `motion` is `auto`. */
  reduceMotion: boolean;
  /** No speed streaks. */
  calmSpeed: boolean;
}

const SYSTEM_REDUCES_MOTION = '(prefers-reduced-motion: reduce)';
const MIN_CVD_STRENGTH = 0.001;
const SIREN_PULSE_HZ = 0.4;
const ALERT = { patternMs: [60, 50, 60], rumbleMs: 80, strongMagnitude: 0.35, weakMagnitude: 0.7 } as const;

/** Changed in place. It holds the defaults until `applyA11yBoot` has read the stored record. */
export const a11yState: Readonly<A11yState> = { ...A11Y_DEFAULTS, reduceMotion: false, calmSpeed: false };

const listeners = new Listeners();
let vibrationSilenced = false;

/** Every change begins here, so that one made before the start cannot save the defaults over the stored record. */
const loadOnce = once(() => derive(loadA11y()));

/** Called once by the start, before anything reads the state. */
export function applyA11yBoot(): void {
  loadOnce();
  applyAll();
  window.addEventListener('load', refreshReducedMotionCopy, { once: true });
  // A screen that loads on first use brings its own sheet. Such a load does not bubble, so it is heard on its way down.
  const onArrival = ({ target }: Event) => target instanceof HTMLLinkElement && refreshReducedMotionCopy();
  document.addEventListener('load', onArrival, { capture: true });
  mediaQuery(SYSTEM_REDUCES_MOTION)?.addEventListener('change', () => {
    if (a11yState.motion === 'auto') publish(a11yState);
  });
}

/** Calls the listener now and after every change. Answers the function that removes it. */
export function onA11yChange(listener: () => void): () => void {
  loadOnce();
  listener();
  return listeners.add(listener);
}

export function setA11y<Field extends keyof A11ySettings>(field: Field, value: A11ySettings[Field]): void {
  loadOnce();
  if (a11yState[field] !== value) commit({ ...a11yState, [field]: value });
}

/** Restores the accessibility pane's own options. Those that live in other tabs keep their values. */
export function resetA11y(): void {
  loadOnce();
  const { warned, speedLines, simpleHud, bigHud, nitroToggle, vibration } = a11yState;
  commit({ ...A11Y_DEFAULTS, warned, speedLines, simpleHud, bigHud, nitroToggle, vibration });
}

/** The 3 × 3 colour correction, row by row, or null while it is off. */
export function cvdMatrix(): number[] | null {
  const { cvd, cvdStrength } = a11yState;
  return cvd === 'off' || cvdStrength <= MIN_CVD_STRENGTH ? null : correctionMatrix(cvd, cvdStrength);
}

/** Whether whatever swings, flashes or flies about should keep still. */
export const isCalm = (): boolean => a11yState.reduceMotion || a11yState.photo;

/** A slow wave from 0 to 1 that takes the place of flashing police lights in photosensitive mode. */
export function sirenPulse(seconds: number, phase = 0): number {
  return 0.5 + 0.5 * Math.sin(2 * Math.PI * (SIREN_PULSE_HZ * seconds + 0.5 * phase));
}

/** Shakes the phone and the pads for a siren, a radar or a rival, if the player asked to feel alerts. */
export function hapticAlert(patternMs: readonly number[] = ALERT.patternMs): void {
  if (a11yState.vibration !== 'alerts') return;
  vibrate(patternMs);
  const { strongMagnitude, weakMagnitude } = ALERT;
  const rumble = { duration: patternMs[0] ?? ALERT.rumbleMs, strongMagnitude, weakMagnitude };
  // A pad that cannot rumble is no reason to stop a race.
  void Promise.allSettled(connectedPads().map(async (pad) => pad.vibrationActuator?.playEffect('dual-rumble', rumble)));
}

function commit(settings: A11ySettings): void {
  saveA11y(settings);
  publish(settings);
}

function publish(settings: A11ySettings): void {
  derive(settings);
  applyAll();
  listeners.tell();
}

function derive(settings: A11ySettings): void {
  const reduceMotion = settings.motion === 'auto' ? mediaMatches(SYSTEM_REDUCES_MOTION) : settings.motion === 'on';
  Object.assign(a11yState, settings, { reduceMotion, calmSpeed: reduceMotion || !settings.speedLines });
}

function applyAll(): void {
  if (typeof document === 'undefined') return;
  const matrix = cvdMatrix();
  setRootClasses(matrix ? a11yState.cvd : 'off');
  if (matrix) setColourFilter(matrix);
  setReducedMotionCopy(a11yState.reduceMotion && !mediaMatches(SYSTEM_REDUCES_MOTION));
  silenceVibration(a11yState.vibration === 'off');
}

function setRootClasses(correction: A11ySettings['cvd']): void {
  const classes = {
    'a11y-photo': a11yState.photo,
    'a11y-calm': a11yState.reduceMotion,
    'a11y-no-lines': a11yState.calmSpeed,
    'a11y-text-l': a11yState.textSize === 'large',
    'a11y-text-xl': a11yState.textSize === 'xlarge',
    'a11y-contrast': a11yState.contrast,
    'a11y-bighud': a11yState.bigHud,
    'a11y-simple': a11yState.simpleHud,
    'a11y-captions': a11yState.captions,
    'a11y-cvd': correction !== 'off',
    'a11y-cvd-protan': correction === 'protan',
    'a11y-cvd-deutan': correction === 'deutan',
    'a11y-cvd-tritan': correction === 'tritan',
  };
  for (const [name, on] of Object.entries(classes)) document.documentElement.classList.toggle(name, on);
}

/** Hides the platform's function behind one that does nothing, so that no caller anywhere has to ask first. */
function silenceVibration(silent: boolean): void {
  if (silent === vibrationSilenced || !deviceNavigator().vibrate) return;
  vibrationSilenced = silent;
  if (silent) Object.defineProperty(navigator, 'vibrate', { value: () => false, configurable: true });
  else Reflect.deleteProperty(navigator, 'vibrate');
}
