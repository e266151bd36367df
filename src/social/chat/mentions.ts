/** Players who are called by name in a chat line: "@Ana". Whoever writes says who is meant; other names stay plain. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';

/** An address such as "eu@ana" calls nobody. */
const JOINED_BEFORE = /[\p{L}\p{N}_.@-]$/u;
const JOINED_AFTER = /^[\p{L}\p{N}_]/u;

const isSame = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase();

/** The line with a chip for everybody who is mentioned in it. */
export function mentionHtml(text: string, names: readonly string[], myName: string): Markup {
  const pieces: HtmlValue[] = [];
  let done = 0;
  for (let at = text.indexOf('@'); at >= 0; at = text.indexOf('@', Math.max(done, at + 1))) {
    const name = JOINED_BEFORE.test(text.slice(0, at)) ? undefined : nameAt(text, at + 1, names);
    if (!name) continue;
    const chip = html`<b class="${isSame(name, myName) ? 'mn-chip mn-me' : 'mn-chip'}" translate="no">@${name}</b>`;
    pieces.push(text.slice(done, at), chip);
    done = at + 1 + name.length;
  }
  return html`${pieces}${text.slice(done)}`;
}

/** Of "Ana" and "Ana 2" the longer one is meant. */
function nameAt(text: string, from: number, names: readonly string[]): string | undefined {
  return names
    .filter((name) => isSame(text.slice(from, from + name.length), name))
    .filter((name) => name !== '' && !JOINED_AFTER.test(text.slice(from + name.length)))
    .sort((a, b) => b.length - a.length)[0];
}

export function mentionsMe(names: readonly string[], myName: string): boolean {
  return myName !== '' && names.some((name) => isSame(name, myName));
}
