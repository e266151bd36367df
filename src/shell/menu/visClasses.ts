/**
 * Mirrors what is on screen as classes on the containers, so that a style sheet can move one thing out of another's
 * way. `:has()` could say the same, but it would be evaluated again on every write to the HUD.
 */
import { elById, isUnhidden } from '@/base/dom/elements';

interface VisRule {
  host: Element;
  className: string;
  test(): boolean;
}

const WATCHED = {
  class: { attributeFilter: ['class'] },
  kids: { childList: true },
  tree: { attributeFilter: ['class'], childList: true, subtree: true },
} satisfies Record<string, MutationObserverInit>;

/** Which changes of an element make the rules run again. An element that is not there is skipped. */
type VisWatch = readonly [element: Element | null, kind: keyof typeof WATCHED];

/** The host has the class while the element with that id is shown. The element may come later, as a lazy screen does. */
const WHILE_SHOWN: readonly [host: string, className: string, id: string][] = [
  ['#hud', 'vis-pursuit', 'pursuit'],
  ['#app', 'vis-coach', 'coach'],
  ['#app', 'vis-pause', 'pause'],
  ['#app', 'vis-settings', 'settings'],
  ['#app', 'vis-gameover', 'gameover'],
  ['#app', 'vis-watching', 'spectate'],
  ['body', 'vis-hud', 'hud'],
  ['body', 'vis-cookie', 'cookie-consent'],
];

export function installVisClasses(): void {
  const rules = WHILE_SHOWN.flatMap(([selector, className, id]): VisRule[] => {
    const host = document.querySelector(selector);
    const test = () => document.getElementById(id)?.classList.contains('hidden') === false;
    return host ? [{ host, className, test }] : [];
  });
  watchVisRules(rules, () => [
    ...[document.body, elById('app'), elById('hud')].map((parent): VisWatch => [parent, 'kids']),
    ...WHILE_SHOWN.map(([, , id]): VisWatch => [document.getElementById(id), 'class']),
  ]);
}

/** What other features add to the pause becomes a second column on a short screen. */
export function watchPauseExtras(): void {
  const extras = document.querySelector('#pause .panel > .pause-extra');
  const host = extras?.parentElement;
  if (!extras || !host) return;
  const shown = () => [...extras.children].filter(isUnhidden);
  const rules = [
    { host, className: 'pe-on', test: () => shown().length > 0 },
    { host, className: 'pe-more', test: () => shown().some((extra) => !extra.matches('.pause-bug')) },
  ];
  watchVisRules(rules, () => [[extras, 'tree']]);
}

/** `watches` is asked again whenever a watched element gains or loses children. */
function watchVisRules(rules: readonly VisRule[], watches: () => readonly VisWatch[]): void {
  const observer = new MutationObserver((changes) => {
    if (changes.some(({ type }) => type === 'childList')) observeAll(observer, watches());
    toggleVisClasses(rules);
  });
  observeAll(observer, watches());
  toggleVisClasses(rules);
}

/** An observer keeps one set of options for an element, so two watches of the same one are merged. */
function observeAll(observer: MutationObserver, watches: readonly VisWatch[]): void {
  const options = new Map<Element, MutationObserverInit>();
  for (const [element, kind] of watches) {
    if (element) options.set(element, { ...options.get(element), ...WATCHED[kind] });
  }
  observer.disconnect();
  for (const [element, merged] of options) observer.observe(element, merged);
}

function toggleVisClasses(rules: readonly VisRule[]): void {
  for (const { host, className, test } of rules) {
    // A host may be watched itself, and a write would wake the rules again.
    if (host.classList.contains(className) !== test()) host.classList.toggle(className);
  }
}
