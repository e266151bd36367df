// The table of what players chose to show beside their names: tags, emblems and flag.
import type { NameTagShow } from '@/account/tags/nameLine';
import type { BackEnd } from '../BackEnd';

export interface NameChoices {
  /** Null until the player has chosen. */
  show: NameTagShow | null;
  /** The two letters of the country whose flag is shown. */
  cc: string;
  /** The two letters of the home country. */
  ccLast: string;
  /** When the home country may change again, in epoch ms. */
  ccNext: number;
}

const NO_CHOICES: NameChoices = { show: null, cc: '', ccLast: '', ccNext: 0 };

export function nameChoicesOf({ store }: BackEnd, accountId: number): NameChoices {
  const row = store.get<NameChoices>`SELECT show, cc, cc_last, cc_next FROM name_choices WHERE account_id = ${accountId}`;
  return row ?? NO_CHOICES;
}

export function saveNameChoices(backEnd: BackEnd, accountId: number, changes: Partial<NameChoices>): void {
  const { show, cc, ccLast, ccNext } = { ...nameChoicesOf(backEnd, accountId), ...changes };
  backEnd.store.run`INSERT OR REPLACE INTO name_choices VALUES (${accountId}, ${show}, ${cc}, ${ccLast}, ${ccNext})`;
}
