/** The strips along the screen's edges that a notch or a home bar takes, for code that places things itself. */

/** Top, right, bottom and left, in px. */
export interface SafeInsets {
  t: number;
  r: number;
  b: number;
  l: number;
}

/** Only style sheets can see the insets, so an unseen element takes them as its padding and is asked for that. */
export function safeAreaInsets(): SafeInsets {
  const probe = document.createElement('div');
  const padding = ['top', 'right', 'bottom', 'left'].map((side) => `env(safe-area-inset-${side}, 0px)`).join(' ');
  probe.style.cssText = `position:fixed;visibility:hidden;padding:${padding}`;
  document.body.append(probe);
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(probe);
  const [t, r, b, l] = [paddingTop, paddingRight, paddingBottom, paddingLeft].map((px) => Number.parseFloat(px) || 0);
  probe.remove();
  return { t, r, b, l };
}
