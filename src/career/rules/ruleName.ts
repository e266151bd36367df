/** What the career's tables call things, in the player's language. Types know the names that have a translation. */
import { type TextParams, trData } from '@/shell/text/texts';
import type { CareerNameId } from '../../../translations/textKeys';

export function ruleName(id: CareerNameId, nome: string, params?: TextParams): string {
  return trData(id, nome, params);
}
