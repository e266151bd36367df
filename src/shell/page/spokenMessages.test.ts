// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { installSpokenMessages } from './spokenMessages';

test('a message that is drawn with its words is said once, and again when it has been away', async () => {
  document.body.innerHTML = '<div id="app"><p id="spoken" role="status"></p><div id="screen"></div></div>';
  installSpokenMessages();
  const region = elById('spoken');
  /** What is said when the screen shows this. */
  const saidOf = async (gold: number | null, message: string) => {
    // Emptied, so that an empty answer means nothing was said this time.
    region.textContent = '';
    const amount = gold !== null && html`<b aria-label="${gold} de ouro"><i aria-hidden="true">$</i>${gold}</b>`;
    const screen = elById('screen');
    // Screens are often drawn twice for one press.
    for (const nth of [1, 2]) {
      setHtml(screen, html`<p>${nth}</p>${message && html`<p data-spoken>${message} ${amount}.</p>`}`);
    }
    // As a dialog is that opens.
    elById('app').append(screen);
    // The observer gets its records in a microtask, which has run by the time this timer fires.
    await new Promise((resolve) => setTimeout(resolve));
    return region.textContent;
  };
  // The label stands in for the amount's children, and the space before the full stop is dropped.
  expect(await saidOf(300, 'Faltam')).toBe('Faltam 300 de ouro.');
  expect(await saidOf(300, 'Faltam')).toBe('');
  expect(await saidOf(null, 'Comprado')).toBe('Comprado.');
  expect(await saidOf(null, '')).toBe('');
  // The empty screen came in between, so no replaced message has these words any more.
  expect(await saidOf(null, 'Comprado')).toBe('Comprado.');
  elById('screen').className = 'hidden';
  // These words differ from the last ones, so only the hiding keeps them unsaid.
  expect(await saidOf(300, 'Faltam')).toBe('');
});
