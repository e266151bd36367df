/**
 * Writing to the page. Markup made in code goes through the `html` template, which escapes every value that is not
 * itself `Markup`: a player's name or a server's text can never become a tag.
 */

/** Text that is safe to parse as HTML. The private field keeps a plain object from passing for it. */
class Markup {
  readonly #source: string;

  constructor(source: string) {
    this.#source = source;
  }

  toString(): string {
    return this.#source;
  }
}

export type { Markup };

/** Lists are joined; `null`, `undefined` and `false` leave nothing, so `${won && html`…`}` works. */
export type HtmlValue = Markup | string | number | false | null | undefined | readonly HtmlValue[];

/** Makes a value safe between tags and inside a quoted attribute. */
export function escapeHtml(value: unknown): string {
  return String(value ?? '').replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

function sourceOf(value: HtmlValue): string {
  if (value instanceof Markup) return value.toString();
  if (Array.isArray(value)) return value.map(sourceOf).join('');
  return value === false ? '' : escapeHtml(value);
}

/** A text from outside without the characters of markup, for titles and names that carry none. Apostrophes turn round. */
export function stripMarkup(text: string): string {
  return text.replace(/[<>&"]/g, '').replaceAll("'", '’');
}

/** Builds markup, escaping its values. Attribute values must stand in quotes. */
export function html(parts: TemplateStringsArray, ...values: HtmlValue[]): Markup {
  return new Markup(values.reduce<string>((source, value, i) => source + sourceOf(value) + parts[i + 1], parts[0]));
}

/** Marks a text of the game's own (an icon, a wording with tags) as markup. Never for anything from outside. */
export function trustedMarkup(source: string): Markup {
  return new Markup(source);
}

export function setHtml(element: Element, markup: Markup): void {
  element.innerHTML = markup.toString();
}

/** Cheap enough for every frame: the same text writes nothing, and a new one rewrites one text node in place. */
export function setText(element: Element, text: string): void {
  const child = element.firstChild;
  if (text !== '' && child !== null && child === element.lastChild && child.nodeType === Node.TEXT_NODE) {
    if (child.nodeValue !== text) child.nodeValue = text;
  } else if (element.textContent !== text) {
    element.textContent = text;
  }
}
