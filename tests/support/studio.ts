// One browser and one development server for all tests of a file.
import { afterAll, beforeAll } from 'vitest';
import { openStudio, type Studio } from '../../scripts/browser/studio';

/** Waiting for the machine's one browser is not the test's fault. */
const NO_TIME_LIMIT = 0;

export function useStudio(): () => Studio {
  let studio: Studio;
  beforeAll(async () => {
    studio = await openStudio();
  }, NO_TIME_LIMIT);
  afterAll(() => studio.close());
  return () => studio;
}
