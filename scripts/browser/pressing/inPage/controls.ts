// The controls that a player could use now, and a hand for those that take more than a press.
import { type Aim, bringIntoView, canBeReached, lastingClasses, shows } from './sight';

const CONTROLS = `button, a[href], summary, select, textarea, input:not([type="hidden"]), [role="button"],
  [role="tab"], [role="switch"], [role="radio"], [role="option"], [role="menuitem"]`;
const DISABLED = ':disabled, [aria-disabled="true"]';
const CHOSEN = `[aria-selected="true"], [aria-pressed="true"], [aria-checked="true"], [aria-current], :checked,
  .active, .on, .selected, .is-on`;
/** What the animations write on an element for themselves. */
const PASSING_DATA = /^(nv|anim)/;
const LONGEST_NAME = 60;

/** By the type of the field. */
const SAMPLES: Record<string, string> = {
  email: 'piloto@example.com',
  password: 'segredo-longo',
  number: '5',
  tel: '11999990000',
  date: '2000-01-01',
  url: 'https://example.com/',
  color: '#336699',
};
const SAMPLE_TEXT = 'Noite na serra';

export interface SeenControl {
  /** The same for the same control of a screen that is drawn anew. */
  key: string;
  /** What controls alike share, such as the cards of a list. */
  family: string;
  /** What the player reads on it. */
  name: string;
  kind: 'press' | 'slide' | 'choose' | 'write';
  /** An option that is chosen already: pressing it again may do nothing. */
  chosen: boolean;
}

const seen = new Map<string, HTMLElement>();

export function findControls(): SeenControl[] {
  seen.clear();
  const controls: SeenControl[] = [];
  for (const element of document.querySelectorAll<HTMLElement>(CONTROLS)) {
    if (element.matches(DISABLED) || !shows(element) || !canBeReached(element)) continue;
    const control = describe(element);
    if (seen.has(control.key)) continue;
    seen.set(control.key, element);
    controls.push(control);
  }
  return controls;
}

/** Brings the control into view; null when it has gone. */
export function aimAt(key: string): Aim | null {
  const element = seen.get(key);
  return element?.isConnected && shows(element) ? bringIntoView(element) : null;
}

/** Moves a slider, chooses another entry of a list, or writes into a field. */
export function setControl(key: string): void {
  const element = seen.get(key);
  if (element instanceof HTMLSelectElement) {
    element.selectedIndex = (element.selectedIndex + 1) % element.options.length;
  } else if (element instanceof HTMLInputElement && element.type === 'range') {
    const before = element.value;
    element.stepUp();
    if (element.value === before) element.stepDown();
  } else if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) {
    element.focus();
    element.value = SAMPLES[element.type] ?? SAMPLE_TEXT;
  }
  for (const type of ['input', 'change']) element?.dispatchEvent(new Event(type, { bubbles: true }));
}

function describe(element: HTMLElement): SeenControl {
  const block = element.parentElement?.closest<HTMLElement>('[id], [data-setting]');
  const owner = block?.id || block?.dataset.setting || '';
  const data = Object.entries(element.dataset).filter(([name]) => !PASSING_DATA.test(name));
  const shape = lastingClasses(element).map((name) => `.${name}`);
  const name = nameOf(element);
  const from = `#${owner} ${element.localName}${shape.join('')}`;
  const values = data.map(([key, value]) => `[${key}=${value}]`).join('');
  return {
    key: element.id ? `#${element.id}` : `${from}${values || `"${name}"`}`,
    family: element.id ? `#${element.id.replace(/\d+/g, '0')}` : `${from}${data.map(([key]) => `[${key}]`).join('')}`,
    name,
    kind: kindOf(element),
    chosen: element.matches(CHOSEN),
  };
}

function nameOf(element: HTMLElement): string {
  const labelled = document.getElementById(element.getAttribute('aria-labelledby') ?? '');
  const [label] = (element as HTMLInputElement).labels ?? [];
  const own = element.ariaLabel || element.textContent || element.title || element.getAttribute('placeholder');
  const name = own || labelled?.textContent || label?.textContent || element.querySelector('img')?.alt || '';
  return name.replace(/\s+/g, ' ').trim().slice(0, LONGEST_NAME);
}

function kindOf(element: Element): SeenControl['kind'] {
  if (element instanceof HTMLSelectElement) return 'choose';
  if (element instanceof HTMLTextAreaElement) return 'write';
  if (!(element instanceof HTMLInputElement)) return 'press';
  if (element.type === 'range') return 'slide';
  return /checkbox|radio|button|submit|file|image/.test(element.type) ? 'press' : 'write';
}
