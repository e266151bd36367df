/** Leaves out the alerts that the player does without. The style rules are written here, from what each alert's row says. */
import { ALERT_KINDS, type AlertFilter, FIXED_ITEMS, type HudItem } from './alertTable';

interface Rule {
  filter: string;
  selector: string;
  leavesPlayed: boolean;
}

const ITEMS: readonly HudItem[] = [...ALERT_KINDS, ...FIXED_ITEMS];
const RULES = ITEMS.flatMap(({ selector, leftOut, cards, leavesPlayed = false }): Rule[] => {
  const forms = cards.length > 0 ? { ...leftOut, 'hs-simple': '' } : leftOut;
  return Object.entries(forms).map(([filter, form]) => {
    return { filter, leavesPlayed, selector: `:root.${filter} #hud ${selector}${form}` };
  });
});

const selectorOf = (test: (rule: Rule) => boolean): string =>
  RULES.filter(test)
    .map(({ selector }) => selector)
    .join();

/** What goes for the icons too. The other filters are about the size of the text, and about boards. */
const OF_ICONS = new Set<string>(['ra-key', 'ra-min', 'a11y-simple'] satisfies AlertFilter[]);
const WITHOUT_ICON = selectorOf(({ filter }) => OF_ICONS.has(filter));

/** Whether it has no icon either. */
export function isLeftOut(element: Element): boolean {
  return element.matches(WITHOUT_ICON);
}

export function installAlertFilters(): void {
  const style = document.createElement('style');
  style.textContent = `@layer modes {
    ${selectorOf(({ leavesPlayed }) => !leavesPlayed)} { display: none }
    ${selectorOf(({ leavesPlayed }) => leavesPlayed)} { position: absolute; scale: 0 }
  }`;
  document.head.append(style);
}
