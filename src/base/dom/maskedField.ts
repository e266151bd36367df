/** Fields that write what is typed in a form of its own, such as "000.000.000-00". */

const isSign = (character: string) => /[\p{L}\p{N}]/u.test(character);

export function maskField(field: HTMLInputElement, mask: (typed: string) => string): void {
  field.addEventListener('input', () => writeMasked(field, mask));
}

/** The cursor stays behind the sign that was typed last: whoever corrects one in the middle goes on there. */
export function writeMasked(field: HTMLInputElement, mask: (typed: string) => string): void {
  const { value, selectionStart } = field;
  const masked = mask(value);
  if (masked === value) return;
  const signsBefore = [...mask(value.slice(0, selectionStart ?? value.length))].filter(isSign).length;
  field.value = masked;
  // Moving the cursor of another field would also take the focus there.
  if (document.activeElement !== field) return;
  const places = [...masked].flatMap((character, i) => (isSign(character) ? i + 1 : []));
  const cursor = places[signsBefore - 1] ?? 0;
  field.setSelectionRange(cursor, cursor);
}
