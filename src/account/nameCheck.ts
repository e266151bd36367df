/** Whether a nickname may be taken: its form, the names kept for the game's own people, and the word filters. */
import { plateBlocked } from '@/cars/look/plateText';
import { chatBlockReason } from './names/filter/chatFilter';
import { bareText } from './names/filter/wordKeys';
import { NICK_LENGTH, NICK_RULE, tidyNickname } from './nickname';

export type NameFault = 'short' | 'chars' | 'reserved' | 'blocked';

/** Names by which a player could pass for the staff. The short ones begin too many honest names to count inside. */
// biome-ignore format: a list of names reads better in rows
const RESERVED_NICKS = {
  whole: ['adm', 'mod', 'ceo', 'dono'],
  inside: [
    'corvena', 'mercadocorvena', 'admin', 'administrador', 'moderador', 'moderacao', 'staff', 'equipe', 'suporte',
    'oficial', 'sistema', 'system', 'support', 'official',
  ],
} as const;

/** What reads as a letter in a name. An l, a 1 and a capital I look the same. */
// biome-ignore format: one row
const READS_AS: Readonly<Record<string, string>> = {
  0: 'o', 1: 'i', '!': 'i', '|': 'i', l: 'i', 3: 'e', 4: 'a', '@': 'a', 5: 's', $: 's', 7: 't',
};

/** Two accounts never have names with the same key: "João" and "joao" are one name. */
export function nameKey(name: string): string {
  return bareText(tidyNickname(name));
}

function foldNick(name: string): string {
  return Array.from(bareText(name).replace(/[\s._-]/g, ''), (letter) => READS_AS[letter] ?? letter).join('');
}

export function isReservedNick(name: string): boolean {
  const folded = foldNick(name);
  return (
    RESERVED_NICKS.whole.some((reserved) => folded === foldNick(reserved)) ||
    RESERVED_NICKS.inside.some((reserved) => folded.includes(foldNick(reserved)))
  );
}

/** The first thing that is wrong with a nickname, or null. */
export function nameFault(typed: string): NameFault | null {
  const name = tidyNickname(typed);
  if (name.length < NICK_LENGTH.min) return 'short';
  if (!NICK_RULE.test(name)) return 'chars';
  if (isReservedNick(name)) return 'reserved';
  // The plate's list also finds a word inside another. It gets the name in one piece, or it would refuse every Pinto.
  return chatBlockReason(name) || plateBlocked(nameKey(name).replace(/[ ._-]/g, '')) ? 'blocked' : null;
}
