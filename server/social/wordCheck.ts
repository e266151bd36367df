// Refuses a nickname that poses as the staff or that the word filter does not pass.
import { nameFault } from '@/account/nameCheck';
import { defineReasons, refuse } from '../http/reasons';

const reason = defineReasons({
  'name.reserved': 'Esse apelido é reservado. Escolha outro.',
  'name.blocked': 'Esse apelido não é permitido. Escolha outro.',
});

/** Throws the refusal. The name's shape has been checked before. */
export function checkNameWords(name: string): void {
  const fault = nameFault(name);
  if (fault) throw refuse(reason(fault === 'reserved' ? 'name.reserved' : 'name.blocked'));
}
