// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { onPressIn } from './elements';

it('does what the table says for a word, unless presses do not count or the word is not in it', () => {
  document.body.innerHTML = '<button data-do="open" data-id="7"><b></b></button><button data-do="shut"></button>';
  const opened: string[] = [];
  let counts = true;
  onPressIn(document.body, 'data-do', { open: (id: string) => opened.push(id) }, ({ dataset }) =>
    counts ? (dataset.id ?? '') : null,
  );
  // The click on `b` finds its button through `closest`; the one on `shut` finds no entry in the
  // table. Once `counts` is false the subject is null, so the second round adds no other 7.
  const press = () => {
    for (const element of document.querySelectorAll<HTMLElement>('b, button + button')) element.click();
  };
  press();
  counts = false;
  press();
  expect(opened).toEqual(['7']);
});
