// What nobody made for players to see: bare text keys, "undefined", pictures that are missing.
import { labelOf, shows } from './sight';

const BROKEN_TEXT = /\bundefined\b|\bNaN\b|\[object |\bnull\b|\$\{|\{\w+\}|Infinity/;
/**
 * Needs a lower-case start and one to five dotted parts without spaces: "menu.play.title" matches,
 * "Play" and "Saved. Next" do not.
 */
const TEXT_KEY = /^[a-z][\w-]*(\.[\w-]+){1,5}$/;
/** Versions and addresses look like one. */
const NO_TEXT_KEY = /^(v\d|www\.|.*\.(com|br|gg|app|tv|net|live)$)/;
const TEXT_ATTRIBUTES = ['title', 'aria-label', 'placeholder', 'alt'] as const;

export const findFlaws = (): string[] => [...brokenTexts(), ...brokenAttributes(), ...missingPictures()];

/**
 * A key must be the whole text, while a broken piece counts anywhere within it.
 */
const isBroken = (text: string): boolean => BROKEN_TEXT.test(text) || (TEXT_KEY.test(text) && !NO_TEXT_KEY.test(text));

const quote = (text: string): string => `"${text.slice(0, 80)}"`;

/**
 * The search for an id starts at the element itself, so one with an id is named twice; without
 * any, the place ends in "of nothing".
 */
const placeOf = (element: Element): string => `${labelOf(element)} of ${labelOf(element.closest('[id]'))}`;

function* brokenTexts(): Generator<string> {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode.nodeValue?.trim() ?? '';
    const parent = texts.currentNode.parentElement;
    // Visibility is checked last, only for texts already found broken.
    if (!parent || !isBroken(text) || parent.closest('script, style, template') || !shows(parent)) continue;
    yield `text ${quote(text)} in ${placeOf(parent)}`;
  }
}

function* brokenAttributes(): Generator<string> {
  for (const element of document.querySelectorAll(TEXT_ATTRIBUTES.map((name) => `[${name}]`).join())) {
    for (const name of TEXT_ATTRIBUTES) {
      // A missing attribute becomes empty text, which matches neither pattern. Hidden elements are
      // reported here too.
      const text = element.getAttribute(name) ?? '';
      if (isBroken(text)) yield `${name} ${quote(text)} on ${placeOf(element)}`;
    }
  }
}

function* missingPictures(): Generator<string> {
  for (const image of document.images) {
    const address = image.getAttribute('src');
    // A failed load is also complete, but has no width; a picture still loading is passed over.
    if (address && image.complete && image.naturalWidth === 0 && shows(image)) {
      yield `picture ${address.slice(0, 80)} missing`;
    }
  }
}
