/** Going back and coming again: Escape presses the visible way out, and a screen that reopens starts at its top. */
import { elById, isUnhidden } from '@/base/dom/elements';
import { inputMarks, isShown } from './motionGates';
import { watchScreens } from './screenWatch';

/** These know better what Escape means in them. */
const SELF_HANDLING = '#shop, #settings, #market, #garage, #pause, #gameover, #mpresults, #hud';
const DIALOG_CLOSE = '.gift-close, [id$="-close"], [id$="-no"], [id$="-later"], [id$="-cancel"], [data-m-back]';
const SCREEN_BACK = '[id$="-back"], [data-m-back]';
const TEXT_ENTRY = `input:not([type="checkbox"], [type="radio"], [type="range"], [type="button"]), textarea, select,
  [contenteditable]`;
/** A pane further than this from where it was left has been placed by its screen. */
const UNMOVED_PX = 2;

/** Of two that show, the later in the page is on top. */
export function topmost(selector: string): Element | undefined {
  return [...document.querySelectorAll(selector)].filter(isShown).at(-1);
}

/** Clicks the first of these controls that can be pressed, and answers whether there was one. */
export function pressFirst(root: Element, selector: string): boolean {
  const controls = [...root.querySelectorAll<HTMLElement>(selector)];
  const control = controls.find((candidate) => isShown(candidate) && !candidate.matches(':disabled'));
  if (!control) return false;
  inputMarks.lastBackAt = performance.now();
  control.click();
  return true;
}

export function installEscapeBack(): void {
  document.addEventListener('keydown', (event) => {
    if (meansBack(event) && leaveTop()) event.preventDefault();
  });
}

/** A held key would close one thing after the other. */
function meansBack({ key, repeat, defaultPrevented, target }: KeyboardEvent): boolean {
  if (key !== 'Escape' || repeat || defaultPrevented || isUnhidden(elById('hud'))) return false;
  return !(target instanceof Element && target.closest(TEXT_ENTRY));
}

/** A dialog without a way out still shields the screen beneath it. */
function leaveTop(): boolean {
  const dialog = topmost('.support');
  const top = dialog ?? topmost('#app .screen:not(#menu), #sq-dock');
  return top !== undefined && !top.closest(SELF_HANDLING) && pressFirst(top, dialog ? DIALOG_CLOSE : SCREEN_BACK);
}

export function installScrollMemory(): void {
  const leftAt = new Map<Element, number>();
  const remember = ({ target }: Event): void => {
    if (!(target instanceof Element)) return;
    if (target.scrollTop > 0) leftAt.set(target, target.scrollTop);
    else leftAt.delete(target);
  };
  document.addEventListener('scroll', remember, { capture: true, passive: true });

  watchScreens('#app > .screen:not(#menu)', ({ shown }) => {
    for (const [pane, top] of leftAt) {
      const reopened = shown.some((screen) => screen.contains(pane));
      if (reopened || !pane.isConnected) leftAt.delete(pane);
      if (reopened && Math.abs(pane.scrollTop - top) <= UNMOVED_PX) pane.scrollTop = 0;
    }
  });
}
