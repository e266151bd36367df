/**
 * Mirrors what is on screen as classes on the containers, so that a style sheet can move one thing out of another's
 * way. `:has()` could say the same, but it would be evaluated again on every write to the HUD.
 */
import { elById, isUnhidden } from '@/base/dom/elements';

interface VisRule {
  host: Element;
  className: string;
  /** The class is set while all of these are shown. */
  whileShown: readonly Element[];
}

export function installVisClasses(): void {
  const app = elById('app');
  const hud = elById('hud');
  const pursuit = elById('pursuit');
  watchVisRules([
    { host: hud, className: 'vis-pursuit', whileShown: [pursuit] },
    { host: app, className: 'vis-hudpursuit', whileShown: [pursuit] },
    { host: app, className: 'vis-pause', whileShown: [elById('pause')] },
    { host: app, className: 'vis-gameover', whileShown: [elById('gameover')] },
    { host: app, className: 'vis-menu', whileShown: [elById('menu')] },
    { host: document.body, className: 'vis-hud', whileShown: [hud] },
  ]);
}

function watchVisRules(rules: readonly VisRule[]): void {
  const observer = new MutationObserver(() => toggleVisClasses(rules));
  for (const element of new Set(rules.flatMap((rule) => rule.whileShown))) {
    observer.observe(element, { attributes: true, attributeFilter: ['class'] });
  }
  toggleVisClasses(rules);
}

function toggleVisClasses(rules: readonly VisRule[]): void {
  for (const { host, className, whileShown } of rules) host.classList.toggle(className, whileShown.every(isUnhidden));
}
