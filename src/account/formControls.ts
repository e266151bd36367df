/** The small moves that all of the account's forms make. */
import { elById } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';

export const fieldById = (id: string) => elById<HTMLInputElement>(id);

export function emptyFields(...ids: string[]): void {
  for (const id of ids) fieldById(id).value = '';
}

export function onEnter(id: string, action: () => void): void {
  elById(id).addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.repeat || event.isComposing) return;
    event.preventDefault();
    action();
  });
}

/** Keeps a button disabled while its request runs, so that one press sends one request. */
export async function whileDisabled<Answer>(buttonId: string, request: Promise<Answer>): Promise<Answer> {
  const button = elById<HTMLButtonElement>(buttonId);
  button.disabled = true;
  try {
    return await request;
  } finally {
    button.disabled = false;
  }
}

/** Enter in a field does not ask the button, so it asks this. */
export function isBusy(buttonId: string): boolean {
  return elById<HTMLButtonElement>(buttonId).disabled;
}

/** Writes a message line, which hides while it is empty. A refusal is scrolled into view. */
export function say(id: string, text: string | null = '', tone: 'note' | 'ok' | 'bad' = 'note'): void {
  const line = elById(id);
  setText(line, text ?? '');
  line.classList.toggle('is-ok', tone === 'ok');
  line.classList.toggle('is-bad', tone === 'bad');
  if (text && tone === 'bad') line.scrollIntoView({ block: 'nearest' });
}

/** Says how an operation went: its error, or else `done`. */
export function sayOutcome(id: string, error: string | null, done: string): void {
  say(id, error ?? done, error === null ? 'ok' : 'bad');
}
