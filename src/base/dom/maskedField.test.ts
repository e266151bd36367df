// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { maskField } from './maskedField';

test('whoever corrects a digit in the middle goes on there', () => {
  const field = document.body.appendChild(document.createElement('input'));
  // A hyphen is set only once a digit follows: "1234" stays as it is, "12345" becomes "1234-5".
  maskField(field, (typed) =>
    typed
      .replace(/\D/g, '')
      .slice(0, 8)
      .replace(/(\d{4})(?=\d)/g, '$1-'),
  );
  // Without the focus, `writeMasked` returns before it places the cursor.
  field.focus();
  const type = (value: string) => {
    const cursor = value.indexOf('|');
    field.value = value.replace('|', '');
    field.setSelectionRange(cursor, cursor);
    field.dispatchEvent(new Event('input'));
    const at = field.selectionStart ?? -1;
    return `${field.value.slice(0, at)}|${field.value.slice(at)}`;
  };
  // In the second, three signs precede the cursor and the eighth-digit limit drops the 8, giving
  // "129|3-4567".
  expect(['12345|', '129|34-5678', '12x|34-5678', '1234|5678', '|234-5678', 'x|'].map(type)).toEqual([
    ...['1234-5|', '129|3-4567', '12|34-5678', '1234|-5678', '|2345-678', '|'],
  ]);
});
