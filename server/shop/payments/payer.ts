// Who pays. The provider of a payment may want a name and a CPF: they are checked, and kept nowhere.
import { cpfValid, isFullName } from '@/shop/pay/payerFields';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { switchOn } from '../../status/switches';

const reason = defineReasons({
  'payer.name': 'Informe seu nome completo.',
  'payer.cpf': 'Informe um CPF válido.',
});

/** Our own Pix needs nobody's data; the switch shows the form of a provider that does. */
export function asksForPayer(backEnd: BackEnd): boolean {
  return switchOn(backEnd, 'pixPagador');
}

export function checkPayer(name: string, cpf: string): void {
  if (!isFullName(name)) throw refuse(reason('payer.name'));
  if (!cpfValid(cpf)) throw refuse(reason('payer.cpf'));
}
