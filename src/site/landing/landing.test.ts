// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import markup from '../../../en/index.html?raw';
import { wordsAt } from '../../../tests/support/game/pageWords';
import { PAGE_TEXTS } from './pageTexts';

const ANDROID = 'Mozilla/5.0 (Linux; Android 13; SM-A145M) Chrome/120 Mobile Safari/537.36';
const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) Mobile/15E148';
/**
 * Names Linux and Chrome, but neither Android nor Mobile. The table below expects it to count as
 * no computer and still to be offered the installer.
 */
const READER = 'Mozilla/5.0 (X11; Linux) Silk/108 like Chrome KFAPWI';
const STORES = {
  VITE_PLAY_URL: 'https://play.test/details?id=game',
  VITE_APP_STORE_URL: 'https://apps.test/game',
  VITE_PC_SETUP_URL: '/pc/Corvena-Setup.exe',
};

/**
 * Does the build's work for the tests: a name in double braces becomes its English text, with the
 * tags kept as markup, and an unknown name leaves nothing behind.
 */
const page = markup.replace(/\{\{(\w+)\}\}/g, (_, name) => PAGE_TEXTS.en.words[name] ?? '');
const reported = vi.fn();
const tracked = vi.fn();
const links = (selector: string) =>
  Array.from(document.querySelectorAll<HTMLAnchorElement>(`${selector} a`), (link) => link.getAttribute('href'));

interface Visit {
  agent?: string;
  query?: string;
  stores?: Partial<typeof STORES>;
  answers?: Record<string, unknown>;
}

/**
 * One page load. The landing page does its work while it is imported, so the modules are reset
 * first, and the environment, address, navigator, globals and markup all stand ready before the
 * import. Called again within one test it is a return visit, since localStorage is left as it was.
 */
async function visit({ agent = 'Desktop', query = '', stores = STORES, answers = {} }: Visit): Promise<void> {
  vi.resetModules();
  for (const name of Object.keys(STORES)) vi.stubEnv(name, stores[name as keyof typeof STORES] ?? '');
  Reflect.get(window, 'happyDOM').setURL(`https://corvena.test/en/${query}`);
  vi.stubGlobal('navigator', { userAgent: agent, connection: { saveData: true } });
  // Answers by path alone, so the address asked for has to be absolute. A path without an answer
  // gets an empty record with status 200, which hides the ranking.
  vi.stubGlobal('fetch', async (url: string) => Response.json(answers[new URL(url).pathname] ?? {}));
  vi.stubGlobal('nfx', reported);
  window.corvenaTrack = tracked;
  document.documentElement.lang = 'en';
  document.body.innerHTML = /<body>([\s\S]*)<\/body>/.exec(page)?.[1] ?? '';
  await import('./landingPage');
  await vi.advanceTimersByTimeAsync(0);
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  reported.mockClear();
  tracked.mockClear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

// First, since every visit leaves its listeners on the one document of these tests.
test('the store learns of the ad and the invitation, and the page leaves after the reports', async () => {
  const assign = vi.spyOn(location, 'assign').mockImplementation(() => {});
  // utm_term and src are here to be dropped: the referrer checked below holds just utm_source,
  // ttclid and ref.
  await visit({ agent: ANDROID, query: '?utm_source=tik%20tok&utm_term=x&ttclid=C1&src=q&ref=Jo%C3%A3o%20P.' });
  expect(wordsAt('#invite b')).toBe('João P. invited you to race');
  expect([wordsAt('#gift-num'), wordsAt('#gift-text b')]).toEqual(['+7', 'João P.']);

  document.querySelector<HTMLElement>('#cta-box a')?.click();
  expect(reported.mock.calls).toEqual([['bxc'], ['bxa']]);
  expect(tracked).toHaveBeenCalledWith('Download', expect.objectContaining({ content_id: 'corvena-android' }));
  expect(assign).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(400);
  const target = new URL(String(assign.mock.calls[0][0]));
  // The referrer is a query inside a query. Reading the parameter undid the outer encoding; this
  // second parse splits its own fields.
  const referrer = new URLSearchParams(target.searchParams.get('referrer') ?? '');
  expect(Object.fromEntries(referrer)).toEqual({ utm_source: 'tik tok', ttclid: 'C1', ref: 'João P.' });
});

// The columns are the name, the visit, the addresses expected in the main box, and whether a link
// into the browser's game is left anywhere on the page. In the last row the query has to survive
// on that link.
test.each<[string, Visit, string[], boolean]>([
  ['an Android phone', { agent: ANDROID }, ['https://play.test/details?id=game&hl=en'], false],
  ['an iPhone', { agent: IPHONE }, ['https://apps.test/game'], false],
  ['a reading tablet', { agent: READER }, ['/pc/Corvena-Setup.exe'], false],
  ['a phone that no store serves', { agent: IPHONE, stores: {} }, ['/'], true],
  ['a computer without an installer', { stores: {}, query: '?ref=Ana' }, ['/?ref=Ana'], true],
])('%s is offered its own download', async (_device, device, offered, playsInBrowser) => {
  await visit(device);
  expect(links('#cta-box')).toEqual(offered);
  expect(document.querySelector('.js-play') !== null).toBe(playsInBrowser);
  expect(wordsAt('#how > article:first-child .tag')).toBe('Your device');
});

test('the help after a download comes back for two days', async () => {
  await visit({});
  document.querySelector<HTMLElement>('#cta-box .js-pc')?.click();
  expect(document.querySelector<HTMLElement>('#after')?.hidden).toBe(false);
  await visit({});
  expect(wordsAt('#after-title')).toBe('Already downloaded? Just install');
  // Three days are past the two that a download counts as fresh, so the third visit finds the help
  // hidden.
  vi.setSystemTime(Date.now() + 3 * 86_400_000);
  await visit({});
  expect(document.querySelector<HTMLElement>('#after')?.hidden).toBe(true);
});

test('the figures are the server’s, and names are no markup', async () => {
  const list = [
    { name: '<b>Ana</b>', value: 12_345 },
    { name: 'Bia', value: 999 },
  ];
  const answers = {
    '/api/leaderboard/solo': { list },
    '/api/online': { players: 1234 },
    '/api/launch': { launch: { merito: true } },
  };
  await visit({ answers });
  // 12,345 m is 12.345 km, shown with two decimals as 12.35, while 999 stays in metres. The tags
  // in the first name have to come out as plain characters.
  expect(wordsAt('#rank')).toMatch(/^1<b>Ana<\/b>12\.35 km 2Bia999 m$/);
  expect([wordsAt('#online'), wordsAt('#online-n')]).toEqual(['1234 racing now', '1,234 drivers online now']);
  expect(wordsAt('#gift-text [data-tk]')).toBe('tokens');
  await visit({});
  expect(document.querySelector<HTMLElement>('#ranking-sec')?.hidden).toBe(true);
});
