// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { Game } from '@/core/Game';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { CarreiraCard } from './CarreiraCard';

test('a race that could not be loaded does not start later, and can be asked for again', async () => {
  // With the switch off, `paintCard` would take the card out of the page.
  applyLaunch({ carreira: true });
  // The card places itself right after this element.
  document.body.innerHTML = '<div id="mr-chase"></div>';
  const quick = vi.fn(async () => {});
  // The first press gets no career, every later one does.
  const fetched = vi.fn().mockResolvedValueOnce(null).mockResolvedValue({ quick });
  const game = { account: { user: null }, screens: { career: { fetch: fetched, warm: async () => {} } } };
  new CarreiraCard(game as unknown as Game).paintCard();

  const button = document.querySelector<HTMLButtonElement>('.crh-go') ?? expect.unreachable();
  button.click();
  // The click disables the button at once, so this waits for the whole attempt to end and cannot
  // pass too early.
  await vi.waitUntil(() => !button.disabled);
  expect(quick).not.toHaveBeenCalled();
  button.click();
  await vi.waitUntil(() => !button.disabled);
  expect(quick).toHaveBeenCalledOnce();
});
