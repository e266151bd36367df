// The table of what players chose to show beside their names: tags, emblems and flag.
import type { NameTagShow } from '@/social/tags/nameLine';
import type { BackEnd } from '../BackEnd';

export interface NameChoices {
  /** Null until the player has chosen. */
  show: NameTagShow | null;
  /** The flag that is shown, the home country, and when that may change again. */
  cc: string;
  ccLast: string;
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
