// What a sub-command of `npm run admin` is, and the readers of its arguments.
import type { Account } from '../account/accounts';
import { accountToOpen } from '../account/profile/formerNames';
import type { BackEnd } from '../BackEnd';

export interface AdminCommand {
  /** Its arguments, as the help shows them. */
  usage: string;
  about: string;
  /** The command also works on a database that the server has not brought up to date yet. */
  anyVersion?: boolean;
  /** It changes what it has read: all of it or nothing, and the running server cannot come between. */
  isOneStep?: boolean;
  /** Answers the lines to print. What somebody has to know before it is done, it says at once. */
  run(backEnd: BackEnd, args: readonly string[], say: (line: string) => void): string[] | Promise<string[]>;
}

/** Stops a command with a message for whoever typed it. */
export class AdminError extends Error {}

export function namedAccount(backEnd: BackEnd, name = ''): Account {
  const account = accountToOpen(backEnd, name);
  if (!account) throw new AdminError(`There is no player called "${name}".`);
  return account;
}

export function oneOfArgument<const Choice extends string>(argument: string | undefined, choices: readonly Choice[]) {
  const choice = choices.find((each) => each === argument);
  if (!choice) throw new AdminError(`Expected one of: ${choices.join(', ')}.`);
  return choice;
}

export function countArgument(argument = ''): number {
  if (!/^\d{1,9}$/.test(argument)) throw new AdminError(`"${argument}" is not a whole number.`);
  return Number(argument);
}
