/*
 * Builds the real card page and runs its inline script in a happy-dom window, with a fake parent
 * and a fake encryption library in place of the provider's. The tests type into the fields and
 * deliver messages as the browser would, then look at what the script posts back to its parent.
 * One test ties the policy's hash to the script's text; the other is a single conversation in
 * which each step relies on the state that the last one left.
 */
import { createHash } from 'node:crypto';
import { Window } from 'happy-dom';
import { expect, test, vi } from 'vitest';
import { cardPage } from './cardPage';

const GAME = 'http://localhost:8787';

/** The built page's own script, in a window whose parent listens. */
async function openCardPage() {
  const page = await cardPage({ VITE_PAGBANK_SCRIPT: 'https://assets.provider.test/checkout.js' });
  // Only a tag without attributes matches. The text stays untrimmed, since the policy's hash
  // covers it to the letter.
  const script = /<script>(.+?)<\/script>/s.exec(page)?.[1] ?? '';
  const window = new Window({ url: `${GAME}/pagbank-card.html` });
  window.document.write(page.replace(/<script.*<\/script>/s, ''));
  const parent = { postMessage: vi.fn() };
  const encryptCard = vi.fn((_card: object) => ({ encryptedCard: 'sealed', hasErrors: false }));
  const names = ['document', 'location', 'parent', 'addEventListener', 'globalThis'];
  const listeners: ((event: object) => void)[] = [];
  const listen = (type: string, listener: (event: object) => void) => type === 'message' && listeners.push(listener);
  // The names become parameters that shadow the real globals, so their order must match that of
  // the arguments.
  new Function(...names, script)(window.document, window.location, parent, listen, { PagSeguro: { encryptCard } });
  const field = (id: string) => window.document.getElementById(id) as unknown as HTMLInputElement;
  return {
    page,
    script,
    encryptCard,
    field,
    type(id: string, text: string) {
      field(id).value = text;
      field(id).dispatchEvent(new window.Event('input') as unknown as Event);
    },
    hear(data: object, origin = GAME, source: object = parent) {
      // Earlier posts are forgotten first, so the result is the first answer to this message, or
      // undefined when the script stays silent.
      parent.postMessage.mockClear();
      for (const listener of listeners) listener({ data, origin, source });
      return parent.postMessage.mock.calls[0];
    },
  };
}

test('the policy lets in this very script, the provider and nothing else', async () => {
  const { page, script } = await openCardPage();
  const hash = createHash('sha256').update(script).digest('base64');
  const policy = /Content-Security-Policy" content="([^"]+)"/.exec(page)?.[1].replaceAll('&#39;', "'");
  expect(policy).toContain(`default-src 'none'; script-src https://assets.provider.test 'sha256-${hash}';`);
});

test('only the page that has sent the key gets the card, encrypted, and the fields are empty again', async () => {
  const { type, hear, field, encryptCard } = await openCardPage();
  // Twenty digits and a letter: the letter is dropped and the digits are cut to nineteen, in
  // groups of four.
  type('n', '41111111111111112222x');
  type('h', '  ANA   SOUZA ');
  type('e', '1239');
  type('c', '123');
  expect([field('n').value, field('e').value]).toEqual(['4111 1111 1111 1111 222', '12/39']);

  expect(hear({ t: 'go' })).toBeUndefined();
  // A key counts only when both the origin and the sending window are right, so each is wrong once
  // here.
  expect(hear({ t: 'pk', key: 'k' }, 'https://evil.test')).toBeUndefined();
  expect(hear({ t: 'pk', key: 'k' }, GAME, {})).toBeUndefined();
  expect(hear({ t: 'pk', key: 'k' })).toEqual([{ t: 'size', h: expect.any(Number) }, GAME]);
  expect(hear({ t: 'go' })).toEqual([{ t: 'enc', enc: 'sealed', holder: 'ANA SOUZA' }, GAME]);
  expect(encryptCard).toHaveBeenCalledWith({
    publicKey: 'k',
    holder: 'ANA SOUZA',
    number: '4111111111111111222',
    expMonth: '12',
    expYear: '2039',
    securityCode: '123',
  });
  // Sending empties all but the holder's name, which stays as it was typed; only the copy that was
  // sent is tidied.
  expect(['n', 'h', 'e', 'c'].map((id) => field(id).value)).toEqual(['', '  ANA   SOUZA ', '', '']);

  type('n', '4111111111111111');
  type('e', '12202');
  // The security code is still empty from the last sending, yet the answer names the expiry.
  expect(hear({ t: 'go' })).toEqual([{ t: 'err', msg: 'Confira a validade (MM/AA).' }, GAME]);
  expect(field('e').getAttribute('aria-invalid')).toBe('true');
  hear({ t: 'clear' });
  expect(field('h').value).toBe('');
});
