/**
 * The Pix charges that have not been seen paid. Asking again for the same item shows its charge again, and one that is
 * paid after the player has left is celebrated when the shop opens.
 */
import { DAY_MS } from '@/base/durations';
import { numberIn, textOr } from '@/base/fields';
import { type OpenPayment, OpenPayments } from './openPayments';

export const PIX_LIFETIME_MS = 3_600_000;
/** How what the club sells is called begins so. Its own sheet follows those charges. */
export const CLUB_ITEMS = 'clube:';
/** With less time left, a charge is not shown again: the player would hardly get to pay it. */
const REUSED_ABOVE_MS = 300_000;
const LONGEST = { qr: 40_000, code: 4000, id: 100 } as const;

interface PixFields {
  id: string;
  /** In ms. */
  exp: number;
  /** A picture's address, or its data; empty when there is none. */
  qr: string;
  code: string;
  /** The creator's code that counts for it, or empty. */
  cc: string;
  /** In reais. */
  value: number;
}

export type OpenPixCharge = OpenPayment & PixFields;

export const pixCharges = new OpenPayments<PixFields>(
  'corvena.pix',
  DAY_MS,
  ({ id, exp, qr, code, cc, value }, at) => {
    if (typeof id !== 'string' || id === '') return null;
    return {
      id: id.slice(0, LONGEST.id),
      exp: numberIn(exp, 0, Infinity, at + PIX_LIFETIME_MS),
      qr: textOr(qr, LONGEST.qr, ''),
      code: textOr(code, LONGEST.code, ''),
      cc: textOr(cc, LONGEST.id, ''),
      value: numberIn(value, 0, Infinity, 0),
    };
  },
  ({ id }) => id,
);

/** A charge of this player for the same item and creator that can still be paid. */
export function reusableCharge(user: string, item: string, creator: string): OpenPixCharge | undefined {
  return pixCharges
    .of(user)
    .findLast(
      (charge) =>
        charge.item === item &&
        charge.cc === creator &&
        charge.code !== '' &&
        charge.exp - Date.now() > REUSED_ABOVE_MS,
    );
}

/** Where the picture of a code is: the server sends its address, or the PNG itself in base64. */
export function qrAddress(qr: string): string {
  return qr.startsWith('https://') ? qr : `data:image/png;base64,${qr}`;
}
