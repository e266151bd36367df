// The pages of the site as they are built and served: each keeps to its own policy, and every link leads somewhere.
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serveBuiltGame } from '../../scripts/browser/builtGame';
import { openPage } from '../../scripts/browser/studio';
import { filesUnder } from '../../scripts/projectFiles';
import { useStudio } from '../support/game/studio';

const studio = useStudio();
const PHONE = { width: 390, height: 844, touch: true, gpu: false };
/** For a page to come to rest. */
const PATIENCE_MS = 60_000;

let site: Awaited<ReturnType<typeof serveBuiltGame>>;
beforeAll(async () => {
  site = await serveBuiltGame();
});
afterAll(() => site.close());

/** What is wrong with a link within the site, or null. */
async function faultOf(link: string): Promise<string | null> {
  const { hash } = new URL(link);
  const answer = await fetch(link);
  if (!answer.ok) return `${link}: ${answer.status}`;
  // "#demo=1" is read by the page's script; "#comunidade" is a place on the page.
  const isPlace = /^#[\w-]+$/.test(hash);
  return isPlace && !(await answer.text()).includes(` id="${hash.slice(1)}"`) ? `${link}: no such place` : null;
}

test('no page breaks its policy, asks another host or links to nothing', async () => {
  const pages = filesUnder('dist').filter((file) => file.endsWith('.html'));
  const strangers = new Set<string>();
  const links = new Set<string>();
  const faults: string[] = [];
  for (const file of pages) {
    const { page, problems } = await openPage(studio(), PHONE);
    page.on('request', (request) => {
      const { protocol, origin } = new URL(request.url());
      if (protocol.startsWith('http') && origin !== site.url) strangers.add(`${file}: ${request.url()}`);
    });
    await page.goto(file.replace('dist', site.url));
    await page
      .waitForLoadState('networkidle', { timeout: PATIENCE_MS })
      .catch(() => faults.push(`${file}: a request has no end`));
    const found = await page.evaluate(() => Array.from(document.querySelectorAll('a'), ({ href }) => href));
    for (const link of found) if (link.startsWith(`${site.url}/`)) links.add(link);
    faults.push(...problems.map((problem) => `${file}: ${problem}`));
    await page.close();
  }
  expect(links).toContain(`${site.url}/termos.html#comunidade`);
  expect([...strangers]).toEqual([]);
  expect([...faults, ...(await Promise.all(Array.from(links, faultOf))).filter(Boolean)]).toEqual([]);
});
