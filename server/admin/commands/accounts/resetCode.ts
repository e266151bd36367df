// Support's way to let a player back in, once it is sure whose account it is.
import { SUPPORT_CODE } from '@/account/recovery/codeRules';
import { issueSupportCode } from '../../../account/recovery/shortCodes';
import { type AdminCommand, namedAccount } from '../../adminCommand';

export const resetCode: AdminCommand = {
  usage: '<player>',
  about: `Makes a code for "Esqueci a senha", good once within ${SUPPORT_CODE.minutes} minutes.`,
  run(backEnd, [name]) {
    const account = namedAccount(backEnd, name);
    const code = issueSupportCode(backEnd, account.id);
    return [`The code for ${account.name}, good once within ${SUPPORT_CODE.minutes} minutes: ${code}`];
  },
};
