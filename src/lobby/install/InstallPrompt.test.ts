// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { DAY_MS } from '@/base/durations';
import { installPage } from '../../../tests/support/game/page';
import { installDevice } from '../../../tests/support/standIns/device';

const OFFERS = ['install-card', 'btn-apk', 'btn-ios-install'];
const offered = () => OFFERS.filter((id) => isUnhidden(elById(id)));

/**
 * The addresses and the device are set before the import and the constructor, because the prompt
 * settles its platform and page while it is being built. Passing true leaves only the stored
 * answer and the page to decide about the card.
 */
async function openLobby(userAgent: string, address = 'https://apps.test/') {
  for (const name of ['APP_STORE', 'APK', 'PLAY']) vi.stubEnv(`VITE_${name}_URL`, address);
  installPage();
  installDevice({ navigator: { userAgent } });
  const install = new (await import('./InstallPrompt')).InstallPrompt();
  install.maybeShowCard(true);
  return install;
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

// An undefined address takes the default parameter, while an empty string is kept, and then even a
// phone is offered nothing.
test.each([
  ['iPhone', undefined, ['install-card', 'btn-ios-install']],
  ['Android', undefined, ['install-card', 'btn-apk']],
  ['iPhone', '', []],
  ['Android', '', []],
  ['Android CorvenaApp', undefined, []],
  ['iPhone CorvenaApp CorvenaIOS', undefined, []],
  ['Windows', undefined, []],
])('%s, with the addresses %j, is offered %j', async (userAgent, address, offers) => {
  await openLobby(userAgent, address);
  expect(offered()).toEqual(offers);
});

test.each([
  ['install-card-later', [false, true]],
  ['install-card-never', [false, false]],
])('after %s, the card just before and after three days', async (button, shown) => {
  const install = await openLobby('iPhone');
  // The clock stops before the click, which stores the current time plus three days.
  vi.useFakeTimers();
  elById(button).click();
  const shownAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    install.maybeShowCard(true);
    return offered().includes('install-card');
  };
  // The waits add up: the second check falls exactly on the stored time, which already counts as
  // due.
  expect([3 * DAY_MS - 1, 1].map(shownAfter)).toEqual(shown);
});
