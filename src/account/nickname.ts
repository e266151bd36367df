/** The shape of a nickname, for the fields that take one and for the server that keeps it. */

export const NICK_LENGTH = { min: 3, max: 16 } as const;
/** Of the title that a VIP wears above it. */
export const TITLE_LENGTH = { letters: 14 } as const;

/** Letters, accented ones too, digits, "_", ".", "-" and blanks. Test it on a tidied nickname. */
export const NICK_RULE = new RegExp(`^[\\w.\\- \\u00c0-\\u00ff]{${NICK_LENGTH.min},${NICK_LENGTH.max}}$`);

/** Drops the blanks around a nickname, and makes one of each run of them inside it. */
export function tidyNickname(typed: string): string {
  return typed.trim().replace(/\s+/g, ' ');
}
