/**
 * Translates the page in place. Screens are written in pt-BR; every text and label that equals a pt-BR wording is
 * replaced by its translation, and remembered so that it can be put back. Loaded only for another language.
 */
import { isUnhidden } from '@/base/dom/elements';
import { setHtml } from '@/base/dom/html';
import { type LangPack, loadLangPack } from './languages';
import { normalise, phraseKey, TRANSLATED_ATTRIBUTES, UNTRANSLATED_TAGS } from './phrases';
import {
  type Lang,
  langsEnabled,
  promisedText,
  registerTexts,
  setActiveLang,
  type TextKey,
  type TextTable,
  tr,
  trHtml,
} from './texts';

registerTexts({
  'css.enter': 'Entrar',
  'css.loading': 'Carregando…',
  'css.exhaustTest': 'Testando escapamento…',
  'css.recommended': 'Recomendado',
  'css.level': 'NÍVEL ',
  'css.loan': 'TESTE',
});

/** For style rules that print a text: `content: var(--i18n-loan, "TESTE")`. */
const STYLE_TEXTS = {
  '--i18n-enter': 'css.enter',
  '--i18n-loading': 'css.loading',
  '--i18n-exhaust-test': 'css.exhaustTest',
  '--i18n-recommended': 'css.recommended',
  '--i18n-level': 'css.level',
  '--i18n-loan': 'css.loan',
} as const;

/** A player may well be called "Garagem". */
const KEPT_AS_IT_IS = '[translate="no"]';
const HOLDS_NO_PHRASES = [...UNTRANSLATED_TAGS, '[data-i18n]'].join();
const LABELLED = TRANSLATED_ATTRIBUTES.map((name) => `[${name}]`).join();

const WHEN_SHOWN = { attributes: true, attributeFilter: ['class'] };
const IN_DEPTH = { ...WHEN_SHOWN, childList: true, characterData: true, subtree: true };

const page = {
  rootIds: [] as readonly string[],
  /** The translations, by their pt-BR wording; null while the page is in pt-BR. */
  dictionary: null as Map<string, string> | null,
  /** Counts the switches, so that a pack that arrives late is not installed over a newer one. */
  generation: 0,
  observers: [] as MutationObserver[],
};

/** What each text node and attribute said before it was translated. */
const memories = new WeakMap<Node, Partial<Record<string, { source: string; translated: string }>>>();

export async function switchTo(lang: Lang): Promise<void> {
  const generation = ++page.generation;
  if (lang === 'pt-BR' || !langsEnabled()) return install('pt-BR', null, null);
  const packs = await Promise.all([loadLangPack('pt-BR'), loadLangPack(lang)]).catch(() => null);
  if (!packs || generation !== page.generation) return;
  const [source, { texts }] = packs;
  page.rootIds = source.roots;
  install(lang, texts, dictionaryOf(source, texts, lang));
}

function install(lang: Lang, table: TextTable | null, dictionary: Map<string, string> | null): void {
  for (const observer of page.observers.splice(0)) observer.disconnect();
  page.dictionary = dictionary;
  setActiveLang(lang, table);
  const { documentElement } = document;
  documentElement.lang = lang;
  for (const [variable, key] of Object.entries(STYLE_TEXTS)) {
    if (dictionary) documentElement.style.setProperty(variable, JSON.stringify(tr(key)));
    else documentElement.style.removeProperty(variable);
  }
  if (dictionary) keepTranslated();
  else rootsInPage().forEach(translateTree);
}

/** Of two keys with one wording, the later wins. */
function dictionaryOf({ texts }: LangPack, target: TextTable, lang: Lang): Map<string, string> {
  const alreadyTranslated = new Set(Object.values(target));
  const dictionary = new Map<string, string>();
  for (const [key, wording] of Object.entries(texts)) {
    const translation = Object.hasOwn(target, key) ? target[key] : null;
    if (typeof wording !== 'string' || typeof translation !== 'string') continue;
    // Spanish shares many words with pt-BR. One that no markup holds was written by `tr`, and is right as it stands.
    if (alreadyTranslated.has(wording) && key !== phraseKey(wording)) continue;
    dictionary.set(normalise(promisedText(key, wording, 'pt-BR')), promisedText(key, translation, lang));
  }
  return dictionary;
}

function rootsInPage(): HTMLElement[] {
  return page.rootIds.flatMap((id) => document.getElementById(id) ?? []);
}

function translate(source: string): string {
  const translation = page.dictionary?.get(normalise(source));
  return translation === undefined ? source : source.replace(source.trim(), () => translation.trim());
}

/** What a place should say. When it no longer says what was written there last, its owner has given it a new source. */
function wordingFor(node: Node, place: string, shown: string): string {
  const memory = memories.get(node)?.[place];
  const source = memory?.translated === shown ? memory.source : shown;
  const translated = translate(source);
  if (memory || translated !== source) memories.set(node, { ...memories.get(node), [place]: { source, translated } });
  return translated;
}

function translateTexts(element: Element): void {
  if (element.matches(KEPT_AS_IT_IS)) return;
  const holdsPhrases = !element.matches(HOLDS_NO_PHRASES) && !(element as HTMLElement).isContentEditable;
  for (let child = element.firstChild; child; child = child.nextSibling) {
    if (child instanceof Element) translateTexts(child);
    if (!holdsPhrases || !(child instanceof Text)) continue;
    const wording = wordingFor(child, 'text', child.data);
    if (wording !== child.data) child.data = wording;
  }
}

function translateLabels(element: Element): void {
  if (element.closest(KEPT_AS_IT_IS)) return;
  for (const name of TRANSLATED_ATTRIBUTES) {
    const shown = element.getAttribute(name);
    const wording = shown && wordingFor(element, name, shown);
    if (wording && wording !== shown) element.setAttribute(name, wording);
  }
}

function translateTree(root: HTMLElement): void {
  translateTexts(root);
  for (const element of [root, ...root.querySelectorAll(LABELLED)]) translateLabels(element);
  for (const element of root.querySelectorAll<HTMLElement>('[data-i18n]')) {
    const wording = trHtml(element.dataset.i18n as TextKey);
    if (element.innerHTML !== String(wording)) setHtml(element, wording);
  }
}

/** Screens load on first use, so roots keep arriving: each is translated before it is first painted. */
function keepTranslated(): void {
  const watched = new WeakSet<HTMLElement>();
  const takeNewRoots = (): void => {
    for (const root of rootsInPage().filter((each) => !watched.has(each))) {
      watched.add(root);
      translateTree(root);
      watchRoot(root, takeNewRoots);
    }
  };
  const arrivals = new MutationObserver(takeNewRoots);
  for (const host of document.querySelectorAll('body, #app')) arrivals.observe(host, { childList: true });
  page.observers.push(arrivals);
  takeNewRoots();
}

/** A burst of changes costs one pass, and a hidden root none. */
function watchRoot(root: HTMLElement, takeNewRoots: () => void): void {
  let isDue = false;
  const retranslate = (): void => {
    isDue = false;
    if (!page.dictionary || !isUnhidden(root)) return;
    takeNewRoots();
    translateTree(root);
    observer.takeRecords();
  };
  const observer = new MutationObserver(() => {
    if (!isDue) requestAnimationFrame(retranslate);
    isDue = true;
  });
  // The numbers of the HUD change on every frame.
  observer.observe(root, root.closest('#hud') ? WHEN_SHOWN : IN_DEPTH);
  page.observers.push(observer);
}
