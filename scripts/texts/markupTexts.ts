// Finds in a screen's markup what the page's translator will find there: its phrases, and the elements that hold them.
import { normalise, TRANSLATED_ATTRIBUTES, UNTRANSLATED_TAGS } from '../../src/shell/text/phrases';

const TOKEN =
  /<!--[\s\S]*?-->|<![^>]*>|<\/([\w-]+)\s*>|<([\w-]+)((?:"[^"]*"|'[^']*'|[^'">])*)>|((?:[^<]|<(?![\w/!]))+)/g;
const ATTRIBUTE = /([\w:-]+)="([^"]*)"/g;
const VOID_TAGS = ['area', 'br', 'col', 'hr', 'img', 'input', 'link', 'meta', 'source', 'track', 'wbr'];
/** The page's own frame: the screens stand inside it. */
const FRAME_TAGS = ['html', 'head', 'body'];
const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', nbsp: ' ', hellip: '…', times: '×' };

interface OpenElement {
  isFrame: boolean;
  /** Whether the translator comes here: below a top element with an id. */
  inRoot: boolean;
  keptAsItIs: boolean;
  hasPhrases: boolean;
}

export interface MarkupTexts {
  /** The ids of the top elements. */
  roots: string[];
  phrases: string[];
  /** Phrases that no top element with an id holds, which would stay in pt-BR. */
  unreachable: string[];
}

function decode(text: string): string {
  return text.replace(/&(#?\w+);/g, (entity, name: string) =>
    name.startsWith('#') ? String.fromCodePoint(Number(`0${name.slice(1)}`)) : (ENTITIES[name] ?? entity),
  );
}

export function markupTexts(source: string): MarkupTexts {
  const found: MarkupTexts = { roots: [], phrases: [], unreachable: [] };
  const open: OpenElement[] = [{ isFrame: true, inRoot: false, keptAsItIs: false, hasPhrases: true }];
  const take = (text: string, { inRoot, keptAsItIs }: OpenElement): void => {
    const phrase = normalise(decode(text));
    if (phrase && !keptAsItIs) (inRoot ? found.phrases : found.unreachable).push(phrase);
  };
  for (const [, closing, tag, attributeText, text] of source.matchAll(TOKEN)) {
    const parent = open[open.length - 1];
    if (text && parent.hasPhrases) take(text, parent);
    if (closing && open.length > 1) open.pop();
    if (!tag) continue;

    const attributes = new Map([...attributeText.matchAll(ATTRIBUTE)].map(([, name, value]) => [name, value]));
    const id = attributes.get('id');
    const isFrame = FRAME_TAGS.includes(tag) || id === 'app';
    const isRoot = parent.isFrame && !isFrame && id !== undefined && tag !== 'svg' && tag !== 'canvas';
    const element = {
      isFrame,
      inRoot: parent.inRoot || isRoot,
      keptAsItIs: parent.keptAsItIs || attributes.get('translate') === 'no',
      hasPhrases: !UNTRANSLATED_TAGS.includes(tag) && !attributes.has('data-i18n'),
    };
    if (isRoot) found.roots.push(id);
    for (const name of TRANSLATED_ATTRIBUTES) take(attributes.get(name) ?? '', element);
    if (!VOID_TAGS.includes(tag) && !attributeText.endsWith('/')) open.push(element);
  }
  return found;
}
