// Voices between real pages. Chromium's made-up microphone beeps.
import { expect, test } from 'vitest';
import { openWorkbench, showScene, type Workbench } from '../../scripts/browser/studio';
import { useStudio } from '../support/game/studio';

const studio = useStudio();
const watch = ({ page }: Workbench) => page.evaluate(() => window.call.watch());
const join = (talk: boolean) => (bench: Workbench) => bench.page.evaluate((talk) => window.call.join(talk), talk);

/**
 * Each scene is given the code that the one before it returned, so the pages must open one after
 * another.
 */
async function openCalls(...names: string[]): Promise<Workbench[]> {
  const calls: Workbench[] = [];
  let code = '';
  for (const name of names) {
    const { token } = await studio().backEnd.signUp(name);
    const bench = await openWorkbench(studio(), { width: 60, height: 60, gpu: false });
    code = await showScene<string>(bench, 'voiceCall', { token, code });
    calls.push(bench);
  }
  return calls;
}

/** Asked again until it is so: connections take a moment, and on a busy machine a long one. */
const settled = (bench: Workbench, expected: Partial<Awaited<ReturnType<typeof watch>>>) =>
  expect.poll(() => watch(bench), { timeout: 30_000 }).toMatchObject(expected);

test('one connection joins each pair, whoever calls, changes or comes back', async () => {
  const [ana, beto, caio] = await openCalls('Ana', 'Beto', 'Caio');
  for (const { page } of [ana, beto]) await page.context().grantPermissions(['microphone']);

  await Promise.all([ana, beto, caio].map(join(true)));
  // Nobody has let Caio talk, so he listens.
  expect(await caio.page.evaluate(() => window.call.told.includes('denied') && window.call.chat.live)).toBe(true);
  // Three pages make three pairs, so each page holds two connections. Ana hears Beto but not Caio,
  // who sends nothing; Caio hears both.
  await settled(ana, { open: 2, connected: 2, hears: [true, false] });
  await settled(beto, { open: 2, connected: 2, hears: [true, false] });
  await settled(caio, { open: 2, connected: 2, hears: [true, true] });

  // A moment half a second ahead, told to both pages, lets them change together although the two
  // calls arrive at different times.
  const at = Date.now() + 500;
  await Promise.all([ana, beto].map(({ page }) => page.evaluate((at) => window.call.change(at), at)));
  await settled(ana, { open: 2, connected: 2, hears: [true, false] });
  // Beto joins again while the others stay. Ana must still count two open connections, not a third
  // beside a stale one.
  await join(true)(beto);
  await settled(ana, { open: 2, connected: 2, hears: [true, false] });
  await settled(caio, { open: 2, connected: 2, hears: [true, true] });

  // Muting and distance change only what is heard: both connections stay open.
  await beto.page.evaluate(() => window.call.chat.setMuted(true));
  await settled(caio, { open: 2, hears: [true, false] });
  await caio.page.evaluate(() => {
    window.call.distance = 190;
  });
  await settled(caio, { open: 2, hears: [false, false] });
  expect([ana, beto, caio].flatMap(({ problems }) => problems)).toEqual([]);
});
