/**
 * A whole camera as seven characters that players pass around: "CAM-7K2P9QX". Codes live on in chats and videos, so
 * nothing here, nor the grid of the offsets, may ever change.
 */
import type { CamStyle } from './cameraStyles';
import {
  CAM_CUSTOM_DEFAULT,
  CAM_CUSTOM_KEYS,
  CAM_CUSTOM_RANGES,
  type CamField,
  type CamSetup,
  sanitizeCamCustom,
} from './customCam';

/** Without the letters that are mistaken for digits. */
export const CAM_CODE_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ';

const BASE = CAM_CODE_ALPHABET.length;
const DATA_DIGITS = 6;
const VIEWS = ['far', 'near', 'bumper'] as const;
const STYLES: readonly CamStyle[] = ['normal', 'soft', 'aggressive'];

/** Spreads neighbouring cameras over unrelated codes. `inverse` undoes `factor` within the 30 bits of six digits. */
const MIX = { mask: 0x2b5e_91c7, factor: 0x1d2c_6fe5, inverse: 0x00ca_35ed, bits: 2 ** 30 - 1 } as const;

function gridSize(field: CamField): number {
  const { min, max, step } = CAM_CUSTOM_RANGES[field];
  return (max - min) / step + 1;
}

const CODES_PER_VIEW = CAM_CUSTOM_KEYS.reduce((product, field) => product * gridSize(field), STYLES.length);
/** The PC view has its own run of numbers, after those of the other three. */
const FIRST_PC_CODE = CODES_PER_VIEW * VIEWS.length;

/** Every weight is odd, so no single wrong character goes unnoticed. */
function checkDigit(digits: readonly number[]): number {
  return digits.reduce((sum, digit, place) => sum + digit * (2 * place + 3), 11) % BASE;
}

export function encodeCamCode(setup: CamSetup): string {
  const mixed = Math.imul(pack(setup) ^ MIX.mask, MIX.factor) & MIX.bits;
  const digits = [...mixed.toString(BASE).padStart(DATA_DIGITS, '0')].map((digit) => Number.parseInt(digit, BASE));
  return `CAM-${[...digits, checkDigit(digits)].map((digit) => CAM_CODE_ALPHABET[digit]).join('')}`;
}

/** Forgives case, spacing, a missing prefix and look-alike letters. Null for anything that is not a code. */
export function parseCamCode(text: string): CamSetup | null {
  const characters = text
    .toUpperCase()
    .replace(/[\s_.-]/g, '')
    .replace(/^CAM/, '')
    .replace(/O/g, '0')
    .replace(/[IL]/g, '1');
  const digits = [...characters].map((character) => CAM_CODE_ALPHABET.indexOf(character));
  const check = digits.pop();
  if (digits.length !== DATA_DIGITS || digits.includes(-1) || check !== checkDigit(digits)) return null;
  const mixed = digits.reduce((number, digit) => number * BASE + digit);
  const packed = (Math.imul(mixed, MIX.inverse) & MIX.bits) ^ MIX.mask;
  return packed < FIRST_PC_CODE + CODES_PER_VIEW ? unpack(packed) : null;
}

function pack({ view, style, cam }: CamSetup): number {
  const snapped = sanitizeCamCustom(cam);
  const offsets = CAM_CUSTOM_KEYS.reduce((number, field) => {
    const { min, step } = CAM_CUSTOM_RANGES[field];
    return number * gridSize(field) + (snapped[field] - min) / step;
  }, 0);
  if (view === 'pc') return FIRST_PC_CODE + offsets * STYLES.length + STYLES.indexOf(style);
  return (offsets * VIEWS.length + VIEWS.indexOf(view)) * STYLES.length + STYLES.indexOf(style);
}

function unpack(packed: number): CamSetup {
  let rest = packed % FIRST_PC_CODE;
  const take = (choices: number): number => {
    const index = rest % choices;
    rest = Math.floor(rest / choices);
    return index;
  };
  const style = STYLES[take(STYLES.length)];
  const view = packed >= FIRST_PC_CODE ? 'pc' : VIEWS[take(VIEWS.length)];
  const cam = { ...CAM_CUSTOM_DEFAULT };
  for (const field of [...CAM_CUSTOM_KEYS].reverse()) {
    const { min, step } = CAM_CUSTOM_RANGES[field];
    cam[field] = min + take(gridSize(field)) * step;
  }
  return { view, style, cam };
}
