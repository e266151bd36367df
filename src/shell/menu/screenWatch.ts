/** Tells when screens and dialogs appear and go, whoever shows them and however late they enter the page. */
import { isUnhidden, pageRoot } from '@/base/dom/elements';

export interface ScreenChanges {
  shown: Element[];
  hidden: Element[];
}

/** `onChange` follows every change of a watched element's classes. Answers those that are showing now. */
export function watchScreens(selector: string, onChange: (changes: ScreenChanges) => void): Element[] {
  const present = [...document.querySelectorAll(selector)];
  const showing = new WeakSet(present.filter(isUnhidden));

  const observer = new MutationObserver((records) => {
    const touched = new Set(records.flatMap(elementsOf).filter((element) => element.matches(selector)));
    if (touched.size === 0) return;
    const changes: ScreenChanges = { shown: [], hidden: [] };
    for (const element of touched) {
      watch(element);
      if (isUnhidden(element) === showing.has(element)) continue;
      if (showing.delete(element)) {
        changes.hidden.push(element);
      } else {
        showing.add(element);
        changes.shown.push(element);
      }
    }
    onChange(changes);
  });

  const watched = new WeakSet<Element>();
  function watch(element: Element): void {
    if (!watched.has(element)) observer.observe(element, { attributeFilter: ['class'] });
    watched.add(element);
  }

  present.forEach(watch);
  for (const parent of new Set([document.body, pageRoot()])) observer.observe(parent, { childList: true });
  return present.filter(isUnhidden);
}

function elementsOf({ type, target, addedNodes }: MutationRecord): Element[] {
  return (type === 'childList' ? [...addedNodes] : [target]).filter((node) => node instanceof Element);
}

/** A screen that has just opened may still be filling: `pass` runs on the next frame, and after each addition. */
export function whileOpening(screen: Element, forMs: number, pass: () => void): void {
  const watcher = new MutationObserver(pass);
  watcher.observe(screen, { childList: true, subtree: true });
  requestAnimationFrame(pass);
  setTimeout(() => watcher.disconnect(), forMs);
}
