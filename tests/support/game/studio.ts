// One browser and one back end for all tests of a file. Pages last for one test.
import { afterAll, afterEach, beforeAll, inject } from 'vitest';
import { openStudio, type Studio } from '../../../scripts/browser/studio';

export function useStudio(): () => Studio {
  let studio: Studio;
  beforeAll(async () => {
    studio = await openStudio(undefined, inject('siteFolder'));
  });
  // A page left open would go on racing, and keep its drawing slot.
  afterEach(() => Promise.all(studio.browser.contexts().map((context) => context.close())));
  afterAll(() => studio.close());
  return () => studio;
}
