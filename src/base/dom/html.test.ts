// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { html, setHtml, setText } from './html';

it('lets no value become a tag or an attribute', () => {
  const name = `"'><img src=x onerror=alert(1)>&amp;`;
  const list = document.createElement('ul');
  // The inner results are `Markup`, so the outer template joins them without escaping them again.
  // The 0 is printed, while `null` and `false` leave nothing.
  setHtml(list, html`${[name, 0].map((value) => html`<li title="${value}">${value}${null}${false}</li>`)}`);
  expect([...list.querySelectorAll<HTMLElement>('*')].map((item) => [item.title, item.textContent])).toEqual([
    [name, name],
    ['0', '0'],
  ]);
});

it('rewrites a text in place, and not at all when it is the same', () => {
  const label = document.createElement('span');
  label.innerHTML = '1<b>2</b>';
  // Two child nodes can't be rewritten in place, so this call leaves a single text node before the
  // observer starts.
  setText(label, '120');
  const writes = new MutationObserver(() => {});
  writes.observe(label, { childList: true, characterData: true, subtree: true });
  setText(label, '120');
  setText(label, '121');
  expect(writes.takeRecords().map((write) => write.type)).toEqual(['characterData']);
  expect(label.innerHTML).toBe('121');
  // An empty text skips the in-place branch, so the text node itself goes.
  setText(label, '');
  expect(label.childNodes).toHaveLength(0);
});
