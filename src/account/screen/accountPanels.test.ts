/*
 * Presses its way through the tag picker, the country panel and the creator code in a headless
 * game signed in as Aninha, and compares the page's text and the account's own fields with what
 * should follow. Each test takes the running game from `headless()`, and `press` waits for an
 * element to exist before clicking it, so late panels need no fixed delay. What the back end
 * answers is awaited with `until`, on the text it brings to the page.
 */
import { expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { clear, refresh } from '../client/session';

const headless = useHeadlessGame({ account: 'Aninha' });

const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const textOf = (selector: string) => find(selector)?.textContent ?? '';

async function press(...selectors: string[]): Promise<void> {
  for (const selector of selectors) {
    await headless().until(() => find(selector) !== null);
    find(selector)?.click();
  }
}

test('the tag picker takes four tags in the order of pressing, and saves them', async () => {
  const drive = headless();
  drive.backEnd.give('Aninha', { items: ['km1k', 'km10k', 'cqrei', 'lv25', 'mt1_2610'].map((id) => `tag:${id}`) });
  await refresh(drive.game.account);
  drive.game.commands.openAccount();
  const card = (id: string) => `.cv-card[data-id="${id}"]`;

  // The fifth press, mt1_2610, finds four tags taken and brings the message instead of pushing one
  // out.
  await press(...['lv25', 'km1k', 'cqrei', 'km10k', 'mt1_2610'].map(card));
  expect(textOf('#acc-tags .acc-msg')).toContain('No máximo 4');
  expect([find(card('km50k'))?.matches(':disabled'), find(card('km100k')), find(card('ceo'))]).toEqual([
    true,
    null,
    null,
  ]);
  // A second press on km1k takes it out, and mt1_2610 then goes last: the others keep their order.
  await press(card('km1k'), card('mt1_2610'), '#cv-save');
  await drive.until(() => textOf('#acc-tags .acc-msg').startsWith('Salvo'));
  expect(drive.game.account.user?.show?.tags).toEqual(['lv25', 'cqrei', 'km10k', 'mt1_2610']);
});

test('a new country needs two presses, and then locks the others', async () => {
  const drive = headless();
  await press('#acc-cc', '[data-key="all-PT"]', '#cc-go');
  expect([textOf('#cc-go'), drive.game.account.user?.cc]).toEqual(['Confirmar: Portugal', '']);
  await press('#cc-go');
  await drive.until(() => textOf('#cc-err').startsWith('Pronto'));
  expect(['PT', 'AR'].map((cc) => find(`[data-key="all-${cc}"]`)?.matches(':disabled'))).toEqual([false, true]);
  await press('#cc-x');
});

test('a creator code is made from what is typed, and leaves the screen with its account', async () => {
  const drive = headless();
  const field = elById<HTMLInputElement>('acc-creator-code');
  // Hyphen, spaces and "é" are dropped and the rest is put in capitals, hence ANAGT7.
  field.value = 'ana-gt é 7';
  field.dispatchEvent(new Event('input', { bubbles: true }));
  await press('#acc-creator [data-act="send"]');
  await drive.until(() => textOf('#acc-creator .plate').includes('ANAGT7'));
  clear(drive.game.account);
  expect(textOf('#acc-creator')).not.toContain('ANAGT7');
});
