// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pressAt } from '../../../tests/support/game/pageWords';
import consentMarkup from './adsConsent.html?raw';

/**
 * Plays the part of the pixel's own track function once a test stubs ttq. All tests share it, so
 * its calls are cleared before each one.
 */
const tracked = vi.fn();
/**
 * Matches the script address stubbed in beforeEach, /pixel.js. The count tells "not loaded" from
 * "loaded once", and would also show a second tag for the same script.
 */
const scripts = () => document.head.querySelectorAll('script[src*="pixel"]').length;
/**
 * A question counts as asked only if its element exists and lacks the class hidden. Both ways of
 * closing it, hiding or removing, therefore read as not asked.
 */
const isAsked = (selector: string) => document.querySelector(`${selector}:not(.hidden)`) !== null;

/**
 * Imitates a fresh page load: modules, head, body, language and globals start over. localStorage
 * is left alone on purpose of the tests that open two pages in a row, because an answer given on
 * the first has to be found on the second. Call it before importing the code under test, since a
 * module reads its surroundings from then on.
 */
function openPage(agent = 'Desktop', language = 'pt-BR'): void {
  // Only later imports get new module state. A module object imported before this call keeps
  // pointing to the old instance, which is why the tests import again after each openPage.
  vi.resetModules();
  document.head.replaceChildren();
  document.body.innerHTML = consentMarkup;
  document.documentElement.lang = language;
  // Replaces the whole navigator, so the code under test sees nothing of it but userAgent.
  vi.stubGlobal('navigator', { userAgent: agent });
  // The window itself outlives a page here, so globals set by the previous page, or stubbed on it,
  // have to be blanked by hand. Otherwise the second page would look as if its pixel were already
  // there.
  for (const name of ['__corvenaPixel', 'ttq', 'tikTokPixelId']) vi.stubGlobal(name, undefined);
}

beforeEach(() => {
  // The code under test waits on timers; with fake ones the tests decide how many milliseconds go
  // by and need no real waiting.
  vi.useFakeTimers();
  // happy-dom does not fetch script files here. This setting makes it report such a script as
  // loaded instead of failed. The settings object is not part of the standard window type, hence
  // Reflect.get.
  Reflect.get(window, 'happyDOM').settings.handleDisabledFileLoadingAsSuccess = true;
  // Cleared here and not in openPage, so that an answer lasts across the pages of one test but
  // never reaches the next test.
  localStorage.clear();
  tracked.mockClear();
  // Stubbed before any import, so that modules reading these values while they load find them too.
  // Tests that need other values stub them again.
  vi.stubEnv('VITE_ADS_PIXEL_ID', 'PIXEL');
  vi.stubEnv('VITE_ADS_PIXEL_SCRIPT', '/pixel.js');
});
// Undoes the fake clock and the stubs, including those that openPage and openApp add, so that an
// app's shell or attribution settings can't leak into a later test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

test('in the game nothing reaches the pixel before a "yes", and the page of the site does not ask again', async () => {
  openPage();
  const game = await import('./adsPixel');
  // With false the question stays closed; the same call with true opens it. Neither loads the
  // script, as the count of 0 below shows.
  game.initCampaignAndPixel(false);
  expect(isAsked('#cookie-consent')).toBe(false);
  game.initCampaignAndPixel(true);
  // Sent while the question is still open. It is missing from the calls expected at the end, so an
  // event before the answer is dropped here and not kept for later.
  game.pixelEvent('early');
  expect([isAsked('#cookie-consent'), scripts()]).toEqual([true, 0]);
  pressAt('#cookie-yes');
  // Sent after the "yes" but before ttq exists. This one has to be held back and delivered later,
  // unlike the early event.
  game.pixelPurchase('InitiateCheckout', { value: 4.9, content_id: 'gems', content_name: 'Gems' });
  expect([isAsked('#cookie-consent'), scripts()]).toEqual([false, 1]);
  // The pixel's script is slow in this scene: five seconds pass without ttq, then it appears, and
  // 700 ms later the held event has to have arrived. Giving up within five seconds would lose it.
  vi.advanceTimersByTime(5000);
  vi.stubGlobal('ttq', { track: tracked });
  vi.advanceTimersByTime(700);
  const contents = [{ content_id: 'gems', content_name: 'Gems', quantity: 1, price: 4.9 }];
  // The flat purchase comes out in the pixel's own shape: the item moves into contents with
  // quantity 1 and the value 4.9 as its price, while BRL and the content type are added on the
  // way.
  const sale = { value: 4.9, currency: 'BRL', contents, content_type: 'product' };
  expect(tracked.mock.calls).toEqual([['InitiateCheckout', sale]]);

  // A second page with a new head and new modules. The script is loaded again without a question,
  // so the answer given in the game also holds for the pages of the site.
  openPage();
  await import('./pagePixel');
  expect([isAsked('.consent'), scripts()]).toEqual([false, 1]);
});

// Eleven events are sent before the answer, numbered 0 to 10. After "yes" the first ten arrive in
// order and number 10 is lost, so the queue holds ten and turns away newcomers when full. After
// "no" none of them is sent.
test.each([
  ['no', []],
  ['yes', ['0', '1', '2', '3', '4', '5', '6', '7', '8', '9']],
])('on the pages events wait for the answer "%s"', async (answer, sent) => {
  openPage('Desktop', 'en');
  await import('./pagePixel');
  for (let i = 0; i < 11; i++) window.corvenaTrack?.(String(i));
  expect(document.querySelector('.consent')?.textContent).toContain('Learn more');
  // Put in place before the button is pressed. No timer is advanced in this test, so the waiting
  // events have to go out during the press itself.
  vi.stubGlobal('ttq', { track: tracked });
  pressAt(`.consent-${answer}`);
  expect(tracked.mock.calls.map(([event]) => event)).toEqual(sent);
  // The question closes with either answer, but only "yes" may load the script.
  expect([isAsked('.consent'), scripts()]).toEqual([false, sent.length > 0 ? 1 : 0]);

  // The other direction of the shared answer: given on a page, it holds in the game. This runs for
  // both rows, so a "no" is remembered just as a "yes" is.
  openPage();
  const game = await import('./adsPixel');
  game.askAdsConsent();
  expect(isAsked('#cookie-consent')).toBe(false);
});

test('without a pixel nobody is asked; an app has none', async () => {
  openPage('CorvenaApp');
  (await import('./adsPixel')).askAdsConsent();
  vi.stubEnv('VITE_ADS_PIXEL_ID', '');
  // Back to a desktop browser, so that the app's user agent can't be what keeps the question away
  // in this half.
  openPage();
  (await import('./adsPixel')).askAdsConsent();
  // The game and the pages ask with different elements, #cookie-consent and .consent, so both
  // modules run before the check.
  await import('./pagePixel');
  expect([isAsked('#cookie-consent'), isAsked('.consent')]).toEqual([false, false]);
});

/** A store's app, with what its attribution plugin was asked to do. */
async function openApp(agent: string, att = 'authorized') {
  // The settings, the page and the shell all have to be in place before the imports at the end,
  // because the fresh modules meet them from their first line on.
  vi.stubEnv('VITE_ATTRIBUTION_APP_ID', 'app.corvena');
  vi.stubEnv('VITE_ATTRIBUTION_TIKTOK_IDS', '12345,67890');
  vi.stubEnv('VITE_ATTRIBUTION_SECRET', 'a-secret');
  openPage(`CorvenaApp ${agent}`);
  const calls: [method: string, options: object][] = [];
  // Records each call in order and gives every method the same reply. The att passed to openApp
  // therefore decides what the phone seems to answer about tracking.
  const call = async (_plugin: string, method: string, options: object) => {
    calls.push([method, options]);
    return { att };
  };
  vi.stubGlobal('corvenaShell', { hasPlugin: () => true, call });
  // Both modules are imported after the same reset, so any module they have in common is one
  // instance with one state. A later openApp returns new instances and an empty list of calls.
  const attribution = await import('./installAttribution');
  return { calls, attribution, purchases: await import('./purchaseEvents') };
}

test('the app of Google Play asks once, and tells the plugin the answer', async () => {
  const { calls, attribution } = await openApp('CorvenaPlay');
  attribution.startAttributionLate();
  // The second start has to have no effect: the list below holds a single "start".
  attribution.startAttributionLate();
  // The question comes with a delay, and this wait is long enough for it. The async form also lets
  // promises settle between timers, which the plugin's replies need.
  await vi.advanceTimersByTimeAsync(2500);
  expect(document.querySelector('#cookie-consent p')?.textContent).toContain('medição do TikTok');
  pressAt('#cookie-no');
  // The answer was already passed on after the press, so this request and the repeated
  // registration below must not add a second entry of their kind.
  attribution.requestTrackingOnce();
  for (let i = 0; i < 2; i++) attribution.trackOnce('registration');
  await vi.advanceTimersByTimeAsync(2000);
  // The order matters as well as the content: the plugin is started, then told the answer, then
  // given the event. The event's id is its name plus "_once", so a repeat would carry the same id.
  expect(calls).toEqual([
    ['start', { appId: 'app.corvena', tiktokAppId: '12345,67890', secret: 'a-secret', consent: '' }],
    ['requestTracking', { consent: 'no' }],
    ['track', { name: 'registration', eventId: 'registration_once' }],
  ]);
  // The status is the one the plugin replied with, not the "no" pressed on the page; the two are
  // kept apart.
  expect([isAsked('#cookie-consent'), attribution.attStatus()]).toEqual([false, 'authorized']);
});

test('the iPhone is asked again after a race while its question has no answer', async () => {
  // notDetermined means the person has not chosen yet. That leaves the question open, where the
  // authorized reply of the previous test settles it.
  const { calls, attribution } = await openApp('CorvenaIOS', 'notDetermined');
  attribution.startAttributionEarly();
  await vi.advanceTimersByTimeAsync(1900);
  // Two calls in a row stand for two quick chances to ask. Together with the early start they come
  // to two requests, not three, so the pair can't put the question twice.
  for (let i = 0; i < 2; i++) attribution.requestTrackingOnce();
  await vi.advanceTimersByTimeAsync(1200);
  expect(calls.map(([method]) => method)).toEqual(['start', 'requestTracking', 'requestTracking']);
});

/**
 * The price is in thousandths of the currency unit and for one piece, so 990 with quantity 2 is
 * 0.99 × 2 = 1.98. The App Store cases below change one field at a time from this valid sale.
 */
const SALE = { transactionId: '1', productId: 'gems', currency: 'brl', price: 990, quantity: 2, type: 'Consumable' };
/**
 * Builds the three-part form of a signed transaction. Only the middle part carries data, as base64
 * without its padding; the outer two are fillers.
 */
const signed = (payload: object) => `h.${btoa(JSON.stringify(payload)).replaceAll('=', '')}.s`;

// Each row after the first spoils one thing: a renewing subscription, a revoked sale, a quantity
// of 11, or a price given as text. None of them may yield a value, so a doubtful sale is left out
// and not counted with a guessed amount.
test.each([
  ['two pieces', {}, 1.98],
  ['a subscription', { type: 'Auto-Renewable Subscription' }, undefined],
  ['taken back', { revocationDate: 1 }, undefined],
  ['too many', { quantity: 11 }, undefined],
  ['no price', { price: '990' }, undefined],
])('a transaction of the App Store: %s', async (_, changes, value) => {
  const { purchases } = await openApp('CorvenaIOS');
  // The optional chaining makes "no purchase at all" and "a purchase without a value" look alike,
  // so undefined covers both.
  expect(purchases.parseAppStorePurchase(signed({ ...SALE, ...changes }))?.value).toBe(value);
});

test('a purchase is reported once in each store, and no nonsense', async () => {
  const apple = await openApp('CorvenaIOS');
  // The same transaction twice has to give one report. "junk" lacks the three parts, and "a.b.c"
  // has them but no readable JSON in the middle; neither may throw or be reported.
  for (const text of [signed(SALE), signed(SALE), 'junk', 'a.b.c']) apple.purchases.trackAppStorePurchase(text);
  expect(apple.calls).toMatchObject([['track', { eventId: 'apple_1', value: 1.98, production: false }]]);

  // Opens the other store's app with its own list of calls, so the Apple report above can't be
  // mistaken for one of these.
  const play = await openApp('CorvenaPlay');
  // Play's price is in millionths: 4,990,000 becomes 4.99. The event id is built from the token
  // here, with the dot taken out, so ab.cd turns into play_abcd.
  const sale = { orderId: '', token: 'ab.cd', productId: 'gems', priceMicros: 4_990_000, currency: 'BRL', test: false };
  // One good sale, its repeat, and two that must be refused. Without its dot the token ab.c leaves
  // only three characters, one fewer than the accepted one, and 1e11 millionths would be a price
  // of 100,000.
  const sales = [sale, sale, { ...sale, token: 'ab.c' }, { ...sale, token: 'dear', priceMicros: 1e11 }];
  for (const each of sales) play.purchases.trackPlayPurchase(each);
  // toMatchObject still compares the length of the array, so this also proves that the other three
  // sales reported nothing. A sale with test set to false counts as production.
  expect(play.calls).toMatchObject([['track', { eventId: 'play_abcd', value: 4.99, production: true }]]);
});
