/**
 * A phrase is a text without a key, known by its pt-BR wording: the words of static markup and of data tables. The
 * page's translator and the script that makes the language packs must agree on what counts as one.
 */

/** The entry of the pt-BR pack that lists the ids of the elements whose markup is translated. */
export const ROOTS_KEY = '@raiz';

export const TRANSLATED_ATTRIBUTES = ['placeholder', 'title', 'aria-label'];
export const UNTRANSLATED_TAGS = ['script', 'style', 'textarea', 'code', 'kbd', 'input'];

export function phraseKey(phrase: string): string {
  return `dado.txt.${phrase}`;
}

/** How markup is wrapped and indented does not change what it says. */
export function normalise(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}
