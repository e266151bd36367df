/**
 * A page cannot make a media query match. So when the player asks for calm motion and the system does not, the style
 * sheets' reduced-motion rules are copied out of their media blocks into a sheet of their own.
 */

const COPY_ID = 'a11y-reduced-motion';
const ASKS_REDUCED_MOTION = /prefers-reduced-motion:\s*reduce/;

export function setReducedMotionCopy(wanted: boolean): void {
  const existing = document.getElementById(COPY_ID);
  if (!wanted) existing?.remove();
  if (!wanted || existing) return;
  const style = document.createElement('style');
  style.id = COPY_ID;
  style.textContent = [...document.styleSheets].flatMap((sheet) => calmRules(readableRules(sheet))).join('\n');
  document.head.append(style);
}

/** Takes in the sheets that have arrived since the copy was made, if there is one. */
export function refreshReducedMotionCopy(): void {
  if (!document.getElementById(COPY_ID)) return;
  setReducedMotionCopy(false);
  setReducedMotionCopy(true);
}

function readableRules(sheet: CSSStyleSheet): CSSRule[] {
  try {
    return [...sheet.cssRules];
  } catch {
    return [];
  }
}

/** Media blocks and cascade layers are searched to any depth. */
function calmRules(rules: CSSRule[]): string[] {
  return rules.flatMap((rule) => {
    if (rule instanceof CSSMediaRule && ASKS_REDUCED_MOTION.test(rule.media.mediaText)) {
      return [...rule.cssRules].map((inner) => inner.cssText);
    }
    const found = rule instanceof CSSGroupingRule ? calmRules([...rule.cssRules]) : [];
    // What was nested in a style rule means nothing without its selector.
    return rule instanceof CSSStyleRule ? found.map((text) => `${rule.selectorText} { ${text} }`) : found;
  });
}
