/** How a test reads the page and presses its buttons. Any run of white space counts as one blank, as on screen. */
import { elById } from '@/base/dom/elements';

const wordsIn = (element: Element | null) => element?.textContent?.replace(/\s+/g, ' ').trim();

export const wordsOf = (id: string) => wordsIn(elById(id));
export const wordsAt = (selector: string) => wordsIn(document.querySelector(selector));

export const press = (id: string): void => elById(id).click();
export const pressAt = (selector: string): void => document.querySelector<HTMLElement>(selector)?.click();
