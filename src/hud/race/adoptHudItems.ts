/** Other rooms put their read-outs on the page without knowing the HUD's layout. This moves each into its column. */
import { elById } from '@/base/dom/elements';

const UNDER_TICKER = '.heli-chip';
const IN_STACK = '.drift-hud';

export function adoptHudItems(hudRoot: HTMLElement): void {
  const observer = new MutationObserver((changes) => {
    for (const change of changes) change.addedNodes.forEach(adopt);
  });
  for (const parent of [hudRoot, elById('app'), document.body]) {
    [...parent.children].forEach(adopt);
    observer.observe(parent, { childList: true });
  }
}

function adopt(node: Node): void {
  if (!(node instanceof Element) || !node.isConnected) return;
  if (node.matches(UNDER_TICKER)) elById('ticker').after(node);
  else if (node.matches(IN_STACK)) elById('hud-stack').append(node);
}
