/**
 * Every graphics choice of the player, turned into one live record: the preset of the tier, the ultra level on top
 * of the high tier, and single overrides on top of that. The game listens here and applies the record.
 */
import { Listeners } from '@/base/collections/Listeners';
import { isOneOf, oneOf } from '@/base/fields';
import { once } from '@/base/loading/once';
import { readText, removeKey, writeText } from '@/base/storage';
import { isTouchFirst } from '@/shell/device';
import { gpuTier, type QualityTier } from '@/shell/gpuTier';
import {
  type GfxPrefs,
  LOBBY_FPS_CAPS,
  loadGfx,
  SWITCH_MODES,
  type SwitchMode,
  saveGfx,
} from '@/shell/settings/preferences';
import { convertEarlierGfx, ULTRA_LEVEL_KEY } from './gfxConversion';
import {
  differingKeys,
  type GfxKey,
  type GfxOptions,
  gfxLevelOf,
  gfxPreset,
  isGfxValueAllowed,
  ULTRA_LEVELS,
  type UltraLevel,
  withOverrides,
} from './gfxPresets';

export type { QualityTier };

export const BATTERY_SAVER = { maxScale: 0.75, fpsCap: 30 } as const;
const ULTRA_MIN_SAMPLES = 4;
const SATURATION = { low: 1, others: 1.5 } as const;

/** The options in force. It is changed in place, so whoever holds it always reads current values. */
export const gfxNow: Readonly<GfxOptions> = gfxPreset('medium');

/** What the game and the renderer have told us; none of it is stored. */
const session = {
  tier: 'medium' as QualityTier,
  ultraCapable: false,
  /** True while the listeners hear of a change that the game made by itself. */
  autoChange: false,
  mpLiteWanted: false,
  microWanted: false,
};

const stored = once(() => {
  convertEarlierGfx();
  return { level: oneOf(readText(ULTRA_LEVEL_KEY), ULTRA_LEVELS, 'off'), prefs: loadGfx() };
});

const optionListeners = new Listeners();
const autoAdjListeners = new Listeners();
const microListeners = new Listeners();

/** Reads the stored choices. The start calls it before the settings are loaded, since converting may change the tier. */
export function loadGfxOptions(): void {
  recompute();
}

function currentPreset(): GfxOptions {
  return gfxPreset(session.tier, gfxUltra());
}

function recompute(): void {
  Object.assign(gfxNow, withOverrides(currentPreset(), stored().prefs.o, session.ultraCapable));
}

/** Answers whether the value is new. */
function storePref<Key extends keyof GfxPrefs>(key: Key, value: GfxPrefs[Key]): boolean {
  const { prefs } = stored();
  if (prefs[key] === value) return false;
  prefs[key] = value;
  saveGfx(prefs);
  return true;
}

function storeLevel(level: UltraLevel): void {
  stored().level = level;
  if (level === 'off') removeKey(ULTRA_LEVEL_KEY);
  else writeText(ULTRA_LEVEL_KEY, level);
}

function dropOverrides(): void {
  if (Object.keys(stored().prefs.o).length > 0) storePref('o', {});
  recompute();
}

// Tiers and levels

export function gfxTier(): QualityTier {
  return session.tier;
}

/** The listeners are not told: the game sets the tier, and applies it itself. */
export function setGfxTier(tier: QualityTier): void {
  session.tier = tier;
  recompute();
}

/** The tier that the renderer draws at. */
export function gfxLevel(tier = session.tier): QualityTier {
  return gfxLevelOf(tier, effectiveLevel(tier));
}

function effectiveLevel(tier: QualityTier): UltraLevel {
  const { level } = stored();
  return tier === 'high' && ultraAllowed(level) ? level : 'off';
}

export function gfxUltra(): UltraLevel {
  return effectiveLevel(session.tier);
}

/** Picking a level starts afresh from its preset. */
export function setGfxUltra(level: UltraLevel): void {
  if (!ultraAllowed(level)) return;
  storeLevel(level);
  dropOverrides();
  optionListeners.tell();
}

export function ultraAllowed(level: UltraLevel): boolean {
  return level !== 'extreme' || session.ultraCapable;
}

/** A strong desktop GPU with enough multisampling. */
export function detectUltraCapable(gl: WebGLRenderingContext | WebGL2RenderingContext): boolean {
  try {
    if (!('MAX_SAMPLES' in gl) || gfxTouchOnly()) return false;
    return gl.getParameter(gl.MAX_SAMPLES) >= ULTRA_MIN_SAMPLES && gpuTier(gl) === 'high';
  } catch {
    return false;
  }
}

/** Stored ultra-only values sleep until the renderer reports a device that can have them. */
export function setUltraCapable(capable: boolean): void {
  session.ultraCapable = capable;
  recompute();
}

/** Whether the main pointer cannot hover. Asked of the browser only once: frame pacing reads it all the time. */
export const gfxTouchOnly = once(isTouchFirst);

// Single options

/** Overrides one option; a value that is not allowed here is refused. */
export function setGfxOption(key: GfxKey, value: string, fromAdjuster = false): void {
  if (!isGfxValueAllowed(key, value, session.ultraCapable)) return;
  const overrides = { ...stored().prefs.o, [key]: value };
  if (value === currentPreset()[key]) delete overrides[key];
  storePref('o', overrides);
  recompute();
  session.autoChange = fromAdjuster;
  optionListeners.tell();
  session.autoChange = false;
}

/** Lets a listener tell the game's own adjustments from the player's choices. */
export function gfxAutoChange(): boolean {
  return session.autoChange;
}

export function gfxOverridden(): boolean {
  return differingKeys(gfxNow, currentPreset()).length > 0;
}

/** Back to the bare tier, without telling the listeners: the player is picking a tier, and the game applies it. */
export function resetGfx(): void {
  storeLevel('off');
  dropOverrides();
}

/** Answers the function that removes the listener. */
export function watchGfx(listener: () => void): () => void {
  return optionListeners.add(listener);
}

// What follows from the options

/** The render scale as a factor. */
export function gfxScale(): number {
  const scale = Number(gfxNow.scale) / 100;
  return batterySaver() ? Math.min(scale, BATTERY_SAVER.maxScale) : scale;
}

/** The player chose a scale, so the game must not adjust it. */
export function gfxScaleFixed(): boolean {
  return isGfxValueAllowed('scale', stored().prefs.o.scale, session.ultraCapable);
}

/** Frames per second; 0 is no cap. */
export function gfxFpsCap(): number {
  return batterySaver() ? BATTERY_SAVER.fpsCap : Number(gfxNow.fps);
}

/** How rich seasonal decorations are; null for none. */
export function eventLevel(): QualityTier | null {
  if (gfxNow.event === 'off') return null;
  return gfxNow.event === 'low' ? 'low' : gfxLevel();
}

/** The setting `lightFx` while the player has not chosen. */
export function lightFxDefault(): 'soft' | 'normal' {
  return session.tier !== 'low' && gfxUltra() === 'off' ? 'soft' : 'normal';
}

/** The setting `saturation` while the player has not chosen. */
export function tierSaturation(): number {
  return session.tier === 'low' ? SATURATION.low : SATURATION.others;
}

// The other preferences

export function batterySaver(): boolean {
  return stored().prefs.battery;
}

export function setBatterySaver(on: boolean): void {
  if (storePref('battery', on)) optionListeners.tell();
}

/** Whether the game may adjust resolution and options by itself. */
export function gfxAutoAdj(): boolean {
  return stored().prefs.autoAdj;
}

export function setAutoAdj(on: boolean): void {
  if (storePref('autoAdj', on)) autoAdjListeners.tell();
}

export function watchAutoAdj(listener: () => void): () => void {
  return autoAdjListeners.add(listener);
}

/** Even frame pacing, which phones have unless it is turned off. */
export function ritmoOn(): boolean {
  return stored().prefs.ritmo ?? gfxTouchOnly();
}

export function ritmoUnset(): boolean {
  return stored().prefs.ritmo === undefined;
}

export function setRitmo(on: boolean): void {
  storePref('ritmo', on);
}

export function lobbyFps(): GfxPrefs['lobbyFps'] {
  return stored().prefs.lobbyFps;
}

/** The menu's frames per second; 0 is no cap. */
export function lobbyFpsCap(): number {
  return Number(lobbyFps());
}

export function setLobbyFps(value: string): void {
  if (isOneOf(value, LOBBY_FPS_CAPS)) storePref('lobbyFps', value);
}

function modeIsOn(mode: SwitchMode, wantedByGame: boolean): boolean {
  return mode === 'auto' ? wantedByGame : mode === 'on';
}

export function mpLiteMode(): SwitchMode {
  return stored().prefs.mpLite;
}

export function setMpLite(mode: string): void {
  if (isOneOf(mode, SWITCH_MODES)) storePref('mpLite', mode);
}

/** What "auto" means for online lite on this device. @public */
export function setMpLiteAuto(wanted: boolean): void {
  session.mpLiteWanted = wanted;
}

/** Whether other players' cars are drawn in their light form. */
export function mpLiteOn(): boolean {
  return modeIsOn(mpLiteMode(), session.mpLiteWanted);
}

export function microMode(): SwitchMode {
  return stored().prefs.micro;
}

export function setMicro(mode: string): void {
  if (isOneOf(mode, SWITCH_MODES) && storePref('micro', mode)) microListeners.tell();
}

export function watchMicro(listener: () => void): () => void {
  return microListeners.add(listener);
}

/** What "auto" means for micro mode on this device. */
export function setMicroAuto(wanted: boolean): void {
  session.microWanted = wanted;
}

/** Whether the world is drawn in its barest form. */
export function gfxMicro(): boolean {
  return modeIsOn(microMode(), session.microWanted);
}
