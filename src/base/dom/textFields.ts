/** Telling where the player types, since guards against touches and keys must leave those places alone. */

const TEXT_INPUT_TYPES = ['', 'text', 'search', 'email', 'password', 'tel', 'url', 'number'];

/** Any input, text area or editable content. */
export function isField(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.matches('input, textarea') || target.isContentEditable);
}

/** A field that brings up the on-screen keyboard. */
export function isTextEntry(target: EventTarget | null): target is HTMLElement {
  if (target instanceof HTMLTextAreaElement) return !target.readOnly;
  if (target instanceof HTMLInputElement) {
    return !target.readOnly && TEXT_INPUT_TYPES.includes((target.getAttribute('type') ?? '').toLowerCase());
  }
  return target instanceof HTMLElement && target.isContentEditable;
}
