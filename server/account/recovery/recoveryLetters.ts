// The e-mails of account recovery.
import { MAIL_CODE } from '@/account/recovery/codeRules';
import type { Mail } from '../../mail/sendMail';
import { dateText } from '../../time/calendar';
import type { CodePurpose } from './shortCodes';

const NEVER_ASKS = 'A equipe do Corvena nunca pede sua senha nem seus códigos.';
const TAKE_IT_BACK = 'Se não foi você, abra o jogo e troque a senha em Conta → Entrar → "Esqueci a senha".';

/**
 * Each phrase has to read well after "código para", in the subject and in the text. `support` has
 * no entry, since `issueSupportCode` returns its code instead of mailing it.
 */
const CODE_IS_FOR = {
  reset: 'trocar a senha',
  verify: 'confirmar este e-mail',
  remove: 'remover este e-mail',
  change: 'trocar o e-mail',
} as const satisfies Partial<Record<CodePurpose, string>>;

/**
 * Taken from the keys above, so a purpose without a phrase does not compile in `codeLetter`.
 */
export type MailedPurpose = keyof typeof CODE_IS_FOR;

/**
 * Puts the greeting first and the warning last, with a blank line between paragraphs.
 */
function letter(subject: string, name: string, ...paragraphs: string[]): Mail {
  return { subject: `Corvena · ${subject}`, text: [`Olá, ${name}.`, ...paragraphs, NEVER_ASKS].join('\n\n') };
}

/**
 * The minutes come from `MAIL_CODE`, as does the expiry that `keepCode` stores, so the two agree.
 */
export function codeLetter(name: string, purpose: MailedPurpose, code: string): Mail {
  return letter(
    `código para ${CODE_IS_FOR[purpose]}`,
    name,
    `Seu código para ${CODE_IS_FOR[purpose]}: ${code}`,
    `Ele vale por ${MAIL_CODE.minutes} minutos. Se não foi você que pediu, não passe o código para ninguém.`,
  );
}

/**
 * The promise that a new password cancels the removal holds because `resetPassword` sets
 * `rmWaitUntil` to null.
 */
export function removalLetter(name: string, leavesAt: number): Mail {
  return letter(
    'pediram para tirar este e-mail da sua conta',
    name,
    `Este e-mail sai da sua conta em ${dateText(leavesAt)} (horário de Brasília).`,
    `${TAKE_IT_BACK} Isso também cancela o pedido.`,
  );
}

export function passwordChangedLetter(name: string): Mail {
  return letter(
    'sua senha foi trocada',
    name,
    'A senha da sua conta acaba de ser trocada com um código.',
    TAKE_IT_BACK,
  );
}
