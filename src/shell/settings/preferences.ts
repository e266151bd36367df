/** The smaller records kept beside the settings: accessibility, graphics options, key bindings and event visuals. */
import { asRecord, booleanOr, numberIn, oneOf, type RawRecord } from '@/base/fields';
import { readRecord, readText, removeKey, writeJson, writeText } from '@/base/storage';

const KEYS = {
  a11y: 'corvena.a11y',
  gfx: 'corvena.gfx',
  keyBinds: 'corvena.keys',
  eventVisuals: 'corvena.evVisual',
} as const;

export const SWITCH_MODES = ['auto', 'on', 'off'] as const;
/** On, off, or as the game or the system sees fit. */
export type SwitchMode = (typeof SWITCH_MODES)[number];

export type A11ySettings = ReturnType<typeof parseA11y>;

export const A11Y_DEFAULTS: Readonly<A11ySettings> = parseA11y({});

function parseA11y(raw: RawRecord) {
  return {
    /** Photosensitive mode: nothing flashes. */
    photo: booleanOr(raw.photo, false),
    /** Only carried along, even over a reset. */
    warned: booleanOr(raw.warned, false),
    /** Colour-vision correction, for red, green or blue, and its strength from 0 to 1. */
    cvd: oneOf(raw.cvd, ['off', 'protan', 'deutan', 'tritan'], 'off'),
    cvdStrength: numberIn(raw.cvdStrength, 0, 1, 1),
    /** Reduce motion. */
    motion: oneOf(raw.motion, SWITCH_MODES, 'auto'),
    speedLines: booleanOr(raw.speedLines, true),
    textSize: oneOf(raw.textSize, ['normal', 'large', 'xlarge'], 'normal'),
    contrast: booleanOr(raw.contrast, false),
    bigHud: booleanOr(raw.bigHud, false),
    /** Hides the extra race information. */
    simpleHud: booleanOr(raw.simpleHud, false),
    /** Captions for important sounds. */
    captions: booleanOr(raw.captions, false),
    mono: booleanOr(raw.mono, false),
    /** `normal` vibrates on crashes; `alerts` also on sirens, radars and passing rivals. */
    vibration: oneOf(raw.vibration, ['off', 'normal', 'alerts'], 'normal'),
    /** A tap switches nitro, instead of holding. */
    nitroToggle: booleanOr(raw.nitroToggle, false),
  };
}

export function loadA11y(): A11ySettings {
  moveWindOption();
  return parseA11y(readRecord(KEYS.a11y));
}

/** Stores the record's own fields, whatever else the object holds. */
export function saveA11y(settings: A11ySettings): void {
  writeJson(KEYS.a11y, parseA11y(settings));
}

/** The speed streaks used to be the graphics option `wind`; they are now `speedLines` of accessibility. */
function moveWindOption(): void {
  const gfx = readRecord(KEYS.gfx);
  const { wind, ...otherOverrides } = asRecord(gfx.o);
  if (wind === undefined) return;
  // The old entry stays until the choice is safe in its new place.
  if (wind === 'off' && !writeJson(KEYS.a11y, { ...readRecord(KEYS.a11y), speedLines: false })) return;
  writeJson(KEYS.gfx, { ...gfx, o: otherOverrides });
}

export const LOBBY_FPS_CAPS = ['0', '60', '30'] as const;

export interface GfxPrefs {
  /** The player's overrides of the tier's preset, by option. */
  o: Record<string, string>;
  battery: boolean;
  /** Lighter cars in online races. */
  mpLite: SwitchMode;
  /** The barest world, for the weakest phones. */
  micro: SwitchMode;
  /** The game may adjust resolution and options by itself. */
  autoAdj: boolean;
  /** Even frame pacing; absent until somebody decides. */
  ritmo?: boolean;
  /** The menu's frame cap; "0" is none. */
  lobbyFps: (typeof LOBBY_FPS_CAPS)[number];
}

const OVERRIDE_MAX_LENGTH = 11;

export function loadGfx(): GfxPrefs {
  moveWindOption();
  const raw = readRecord(KEYS.gfx);
  const overrides = Object.entries(asRecord(raw.o)).filter(
    (entry): entry is [string, string] => typeof entry[1] === 'string' && entry[1].length <= OVERRIDE_MAX_LENGTH,
  );
  const prefs: GfxPrefs = {
    o: Object.fromEntries(overrides),
    battery: booleanOr(raw.battery, false),
    mpLite: oneOf(raw.mpLite, SWITCH_MODES, 'auto'),
    micro: oneOf(raw.micro, SWITCH_MODES, 'auto'),
    autoAdj: booleanOr(raw.autoAdj, true),
    lobbyFps: oneOf(raw.lobbyFps, LOBBY_FPS_CAPS, '0'),
  };
  if (typeof raw.ritmo === 'boolean') prefs.ritmo = raw.ritmo;
  return prefs;
}

/** Answers whether the record was stored. */
export function saveGfx(prefs: GfxPrefs): boolean {
  return writeJson(KEYS.gfx, prefs);
}

/** The main and the alternative key code of each action whose keys differ from its defaults. */
export type KeyBindings = Record<string, [main: string | null, alternative: string | null]>;

const ACTION_NAME = /^[A-Za-z]{1,16}$/;
const KEY_CODE = /^[A-Za-z0-9]{1,24}$/;

export function loadKeyBinds(): KeyBindings {
  const bindings: KeyBindings = {};
  for (const [action, codes] of Object.entries(asRecord(readRecord(KEYS.keyBinds).b))) {
    if (ACTION_NAME.test(action) && Array.isArray(codes)) bindings[action] = [keyCode(codes[0]), keyCode(codes[1])];
  }
  return bindings;
}

function keyCode(value: unknown): string | null {
  return typeof value === 'string' && KEY_CODE.test(value) ? value : null;
}

export function saveKeyBinds(bindings: KeyBindings): void {
  if (Object.keys(bindings).length === 0) removeKey(KEYS.keyBinds);
  else writeJson(KEYS.keyBinds, { v: 1, b: bindings });
}

/** Whether the player wants seasonal events to dress the game. */
export function eventVisualsOn(): boolean {
  return readText(KEYS.eventVisuals) !== 'off';
}

export function setEventVisuals(on: boolean): void {
  if (on) removeKey(KEYS.eventVisuals);
  else writeText(KEYS.eventVisuals, 'off');
}
