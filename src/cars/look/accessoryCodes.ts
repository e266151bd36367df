/** The small things bolted or stuck on a car (lamp tape, roof ladder, gap camera, tow strap): codes and items. */
import { lerp } from '@/base/maths';
import type { ThemeLine } from '@/cars/cosmetics/themeLines';
import { isCode, wholeWithin } from './codeDigits';

type Owned = readonly string[] | null | undefined;

function holds(owned: Owned, item: string): boolean {
  return owned?.includes(item) ?? false;
}

export const hasTapeItem = (owned: Owned) => holds(owned, 'perso:fitax');
export const hasLadderItem = (owned: Owned) => holds(owned, 'perso:escada');
export const hasCamberItem = (owned: Owned) => holds(owned, 'perso:camber');
export const hasGapcam = (owned: Owned) => holds(owned, 'acc:gapcam');

// Tape: two strips crossed over each lamp.

export interface Tape {
  color: string;
  /** On the tail lamps too. */
  tails: boolean;
}

export interface TapeColor {
  readonly code: string;
  /** Text key of the name. */
  readonly key: string;
  readonly name: string;
  readonly hex: number;
  readonly glow?: number;
}

export const TAPE_CODE = /^[kwyrp][fa]$/;

export const TAPE_COLORS: readonly TapeColor[] = [
  { code: 'k', key: 'p2.tape.k', name: 'Preta', hex: 0x111214 },
  { code: 'w', key: 'p2.tape.w', name: 'Branca', hex: 0xe9e7e1 },
  { code: 'y', key: 'p2.tape.y', name: 'Amarela', hex: 0xf2b90f },
  { code: 'r', key: 'p2.tape.r', name: 'Vermelha', hex: 0xc8111c },
  { code: 'p', key: 'p2.tape.p', name: 'Roxa neon', hex: 0xa23bff, glow: 0x5a12b8 },
];

export function parseTape(code: unknown): Tape | null {
  return isCode(code, TAPE_CODE) ? { color: code[0], tails: code[1] === 'a' } : null;
}

export function tapeCode(tape: Tape): string {
  return tape.color + (tape.tails ? 'a' : 'f');
}

export function tapeColor(code: string): TapeColor {
  return TAPE_COLORS.find((color) => color.code === code) ?? TAPE_COLORS[0];
}

// Roof ladder.

const LADDER_MODELS = ['unico'];

export function takesRoofLadder(model: string): boolean {
  return LADDER_MODELS.includes(model);
}

// Gap camera: a camera on an arm over the car.

export interface Gapcam {
  /** Steps of the arm's length and angle, 0 to 9. */
  len: number;
  ang: number;
  /** Left, centre or right. */
  side: 'l' | 'c' | 'r';
  /** On the roof or on the boot lid. */
  base: 't' | 'k';
}

export interface GapcamTheme {
  readonly code: string;
  readonly line: ThemeLine;
  readonly item: string;
  readonly name: string;
  readonly swatch: string;
}

export const GAPCAM_CODE = /^[0-9][0-9][lcr][tk]$/;
/** The pole that a car gets first. */
export const GAPCAM_DEFAULT = '53ct';

const GAPCAM_ARM = { lastStep: 9, shortM: 1.1, longM: 2.2, lowDeg: 15, highDeg: 60 } as const;

export const GAPCAM_THEMES: readonly GapcamTheme[] = [
  {
    code: 's',
    line: 'sakura',
    item: 'gct:sakura',
    name: 'Sakura',
    swatch: 'radial-gradient(circle at 32% 30%, #fff4f8 0%, #ffb3d1 30%, #e0598f 70%, #6b1d43 100%)',
  },
  {
    code: 't',
    line: 'toxico',
    item: 'gct:toxico',
    name: 'Tóxica',
    swatch: 'radial-gradient(circle at 32% 30%, #f2ffd0 0%, #9dff2e 30%, #3c9a0c 70%, #0f2a0a 100%)',
  },
  {
    code: 'e',
    line: 'tempestade',
    item: 'gct:tempestade',
    name: 'Tempestade',
    swatch:
      'linear-gradient(150deg, transparent 42%, #e6f4ff 46%, #6cc4ff 49%, transparent 53%), ' +
      'radial-gradient(circle at 32% 30%, #4f6f9c 0%, #1b2a48 55%, #05080f 100%)',
  },
];

function armStep(step: number): number {
  return wholeWithin(step, 0, GAPCAM_ARM.lastStep);
}

export function parseGapcam(code: unknown): Gapcam | null {
  if (!isCode(code, GAPCAM_CODE)) return null;
  return {
    len: Number(code[0]),
    ang: Number(code[1]),
    side: code[2] as Gapcam['side'],
    base: code[3] as Gapcam['base'],
  };
}

export function gapcamCode(gapcam: Gapcam): string {
  return `${armStep(gapcam.len)}${armStep(gapcam.ang)}${gapcam.side}${gapcam.base}`;
}

/** In metres. */
export function gapcamArmLength(step: number): number {
  return lerp(GAPCAM_ARM.shortM, GAPCAM_ARM.longM, armStep(step) / GAPCAM_ARM.lastStep);
}

/** In radians above the horizontal. */
export function gapcamArmAngle(step: number): number {
  return (lerp(GAPCAM_ARM.lowDeg, GAPCAM_ARM.highDeg, armStep(step) / GAPCAM_ARM.lastStep) * Math.PI) / 180;
}

export function gapcamTheme(code: unknown): GapcamTheme | null {
  return GAPCAM_THEMES.find((theme) => theme.code === code) ?? null;
}

/** The plain black camera needs no skin; a skin needs the camera as well. */
export function gapcamThemeOwned(code: string | undefined, owned: Owned): boolean {
  if (!code) return true;
  const theme = gapcamTheme(code);
  return theme !== null && hasGapcam(owned) && holds(owned, theme.item);
}

// Tow strap: a loop of fabric hanging from a bumper.

export interface Tow {
  /** Front, rear or both ends. */
  where: 'f' | 'r' | 'a';
  /** Left, right or both sides. */
  side: 'l' | 'r' | 'b';
  color: string;
}

export interface TowColor {
  readonly code: string;
  readonly item: string;
  readonly name: string;
  readonly hex: number;
  readonly glow?: boolean;
  /** Cycles through the hues. */
  readonly rgb?: boolean;
  /** Which theme line's pattern the fabric shows. */
  readonly theme?: 1 | 2 | 3;
  readonly swatch?: string;
}

export const TOW_CODE = /^[fra][lrb][1-9a]$/;

/** In display order. */
export const TOW_COLORS: readonly TowColor[] = [
  { code: '1', item: 'tow:red', name: 'Vermelha', hex: 0xd0182b },
  { code: '2', item: 'tow:yellow', name: 'Amarela', hex: 0xf2c21a },
  { code: '3', item: 'tow:blue', name: 'Azul', hex: 0x1f5fd6 },
  { code: '4', item: 'tow:black', name: 'Preta', hex: 0x18191c },
  { code: '6', item: 'tow:pink', name: 'Rosa', hex: 0xff4fa0 },
  { code: '5', item: 'tow:neon', name: 'Roxo neon', hex: 0x9b3dff, glow: true },
  { code: '7', item: 'tow:rgb', name: 'RGB', hex: 0xff2bd6, glow: true, rgb: true },
  {
    code: '8',
    item: 'tow:sakura',
    name: 'Sakura',
    hex: 0xff8cc6,
    glow: true,
    theme: 1,
    swatch:
      'radial-gradient(circle at 50% 50%, #fff4f8 0 18%, transparent 20%), ' +
      'radial-gradient(circle at 30% 70%, #ffe0ec 0 12%, transparent 14%), #ff7ab4',
  },
  {
    code: '9',
    item: 'tow:toxico',
    name: 'Tóxica',
    hex: 0x7cff1e,
    glow: true,
    theme: 2,
    swatch:
      'radial-gradient(circle at 35% 35%, #f2ffd0 0 14%, transparent 17%), ' +
      'radial-gradient(circle at 65% 65%, #d6ff5a 0 10%, transparent 13%), #3fae0a',
  },
  {
    code: 'a',
    item: 'tow:tempestade',
    name: 'Tempestade',
    hex: 0x18284a,
    glow: true,
    theme: 3,
    swatch: 'linear-gradient(115deg, transparent 40%, #e6f4ff 45%, #48b4ff 50%, transparent 56%), #101c36',
  },
];

export function parseTow(code: unknown): Tow | null {
  if (!isCode(code, TOW_CODE)) return null;
  return { where: code[0] as Tow['where'], side: code[1] as Tow['side'], color: code[2] };
}

export function towCode(tow: Tow): string {
  return tow.where + tow.side + tow.color;
}

/** Where the garage's camera turns. It sees the front bumper from the left, and the nose hides the other corner. */
export function towFocusPart(code: string): 'bumperF' | 'bumperFRight' | 'bumperR' {
  const tow = parseTow(code);
  if (tow?.where === 'r') return 'bumperR';
  return tow?.side === 'r' ? 'bumperFRight' : 'bumperF';
}

const TOW_COLOR_OF_CODE = new Map(TOW_COLORS.map((color) => [color.code, color]));

export function towColor(code: string): TowColor | null {
  return TOW_COLOR_OF_CODE.get(code) ?? null;
}

export function ownedTowColors(owned: Owned): TowColor[] {
  return TOW_COLORS.filter((color) => holds(owned, color.item));
}

/** Asked in every frame, so it makes no objects. */
export function towOwned(code: string | undefined, owned: Owned): boolean {
  const color = isCode(code, TOW_CODE) ? towColor(code[2]) : null;
  return color !== null && holds(owned, color.item);
}
