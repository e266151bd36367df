/*
 * Checks that escaping wide letters narrows the code without changing what it evaluates to.
 */
import { expect, test } from 'vitest';
import { escapeWideLetters } from './narrowLetters';

test('letters beyond Latin-1 are escaped, and mean the same', () => {
  // The emoji becomes two escapes, which the `u` pattern must still read as one letter.
  const code = "['→ ação 😀', `π`, /[↑-↗]/.test('→'), /^.$/u.test('😀')]";
  const narrow = escapeWideLetters(code);
  expect(narrow).toMatch(/^[\0-\xff]+ação[\0-\xff]+$/);
  expect(JSON.parse(JSON.stringify(new Function(`return ${narrow}`)()))).toEqual(['→ ação 😀', 'π', true, true]);
});
