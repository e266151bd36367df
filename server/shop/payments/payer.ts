// Who pays. The provider of a payment may want a name and a CPF: they are checked, and kept nowhere.
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { switchOn } from '../../status/switches';

const CPF_DIGITS = 11;

const reason = defineReasons({
  'payer.name': 'Informe seu nome completo.',
  'payer.cpf': 'Informe um CPF válido.',
});

/** Our own Pix needs nobody's data; the switch shows the form of a provider that does. */
export function asksForPayer(backEnd: BackEnd): boolean {
  return switchOn(backEnd, 'pixPagador');
}

function checkDigit(digits: readonly number[]): number {
  const sum = digits.reduce((total, digit, i) => total + digit * (digits.length + 1 - i), 0);
  return ((sum * 10) % 11) % 10;
}

function isCpf(typed: string): boolean {
  const digits = typed.replace(/\D/g, '').split('').map(Number);
  if (digits.length !== CPF_DIGITS || new Set(digits).size === 1) return false;
  return checkDigit(digits.slice(0, 9)) === digits[9] && checkDigit(digits.slice(0, 10)) === digits[10];
}

export function checkPayer(name: string, cpf: string): void {
  if (name.trim().split(/\s+/).length < 2) throw refuse(reason('payer.name'));
  if (!isCpf(cpf)) throw refuse(reason('payer.cpf'));
}
