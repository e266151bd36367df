/**
 * What a payer types: how it is written while it is typed, and what is wrong with it. A fault is answered as the key of
 * its text. The server judges names and CPFs by the same rules.
 */
import type { TextKey } from '@/shell/text/texts';

const CPF_DIGITS = 11;
const PHONE_DIGITS = { short: 10, long: 11 } as const;
const CARD_DIGITS_MIN = 13;
const HOLDER_MIN = 3;
const EMAIL = /^[^\s@]+@[^\s@]+\.[a-z]{2,}$/i;

export interface Buyer {
  name: string;
  cpf: string;
  phone: string;
  email: string;
}

export interface TypedCard {
  number: string;
  holder: string;
  month: string;
  year: string;
  cvv: string;
}

export function digitsOf(text: string): string {
  return text.replace(/\D/g, '');
}

/** "000.000.000-00", as far as it has been typed. */
export function maskCpf(typed: string): string {
  const digits = digitsOf(typed).slice(0, CPF_DIGITS);
  const groups = [digits.slice(0, 3), digits.slice(3, 6), digits.slice(6, 9)].filter(Boolean).join('.');
  return digits.length > 9 ? `${groups}-${digits.slice(9)}` : groups;
}

/** "(11) 90000-0000", or with four digits before the dash in a number of ten. */
export function maskPhone(typed: string): string {
  const digits = digitsOf(typed).slice(0, PHONE_DIGITS.long);
  if (digits.length <= 2) return digits;
  const rest = digits.slice(2);
  const head = digits.length === PHONE_DIGITS.long ? 5 : 4;
  const number = rest.length > 4 ? `${rest.slice(0, head)}-${rest.slice(head)}` : rest;
  return `(${digits.slice(0, 2)}) ${number}`;
}

function checkDigit(digits: readonly number[]): number {
  const sum = digits.reduce((total, digit, i) => total + digit * (digits.length + 1 - i), 0);
  return ((sum * 10) % 11) % 10;
}

export function cpfValid(typed: string): boolean {
  const digits = Array.from(digitsOf(typed), Number);
  if (digits.length !== CPF_DIGITS || new Set(digits).size === 1) return false;
  return checkDigit(digits.slice(0, 9)) === digits[9] && checkDigit(digits.slice(0, 10)) === digits[10];
}

export function isFullName(typed: string): boolean {
  return typed.trim().split(/\s+/).length >= 2;
}

export function buyerError({ name, cpf, phone, email }: Buyer, withPhone: boolean): TextKey | null {
  if (!isFullName(name)) return 'pay.errName';
  if (!cpfValid(cpf)) return 'pay.errCpf';
  const phoneDigits = digitsOf(phone).length;
  if (withPhone && phoneDigits !== PHONE_DIGITS.short && phoneDigits !== PHONE_DIGITS.long) return 'pay.errPhone';
  return EMAIL.test(email.trim()) ? null : 'pay.errEmail';
}

export function cardError({ number, holder, month, year, cvv }: TypedCard): TextKey | null {
  if (digitsOf(number).length < CARD_DIGITS_MIN) return 'pay.errNumber';
  if (holder.trim().length < HOLDER_MIN) return 'pay.errHolder';
  if (!(Number(month) >= 1 && Number(month) <= 12)) return 'pay.errMonth';
  if (!/^(\d{2}|\d{4})$/.test(year)) return 'pay.errYear';
  return /^\d{3,4}$/.test(cvv) ? null : 'pay.errCvv';
}
