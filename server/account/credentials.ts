// What a new nickname and a new password must be like.
import { NICK_LENGTH, NICK_RULE, tidyNickname } from '@/account/nickname';
import { hasPasswordLength, PASSWORD_LENGTH } from '@/account/password/passwordRule';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { checkNameWords } from '../social/wordCheck';
import { accountByName } from './accounts';
import { isResting } from './profile/formerNames';

const reason = defineReasons({
  'name.shape': 'O apelido precisa ter de {min} a {max} caracteres: letras, números, espaço, ponto, hífen ou _.',
  'name.taken': 'Esse apelido já está em uso. Escolha outro.',
  'password.length': 'A senha precisa ter de {min} a {max} caracteres.',
});

/**
 * The name as it will be stored; throws the refusal when it cannot be had.
 * @param ownerId the account that is being renamed, which may keep its own name in another spelling
 */
export function checkNewName(backEnd: BackEnd, typed: string, ownerId?: number): string {
  const name = tidyNickname(typed);
  if (!NICK_RULE.test(name)) throw refuse(reason('name.shape', NICK_LENGTH));
  checkNameWords(name);
  const holder = accountByName(backEnd, name);
  if (holder ? holder.id !== ownerId : isResting(backEnd, name, ownerId))
    throw refuse(reason('name.taken'), { status: 409 });
  return name;
}

export function checkNewPassword(password: string): void {
  if (!hasPasswordLength(password)) throw refuse(reason('password.length', PASSWORD_LENGTH));
}
