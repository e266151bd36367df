// Two projects: `node` is every test that stands beside its module, `browser` needs a real page.
import { defineConfig } from 'vitest/config';

/** Generous on purpose: no test asserts a time, so a busy machine must not fail one. */
const PATIENCE_MS = 240_000;
/** A browser and its development server keep about two cores busy. */
const BROWSERS_AT_ONCE = '50%';

export default defineConfig({
  resolve: { alias: { '@/': `${import.meta.dirname}/src/` } },
  test: {
    testTimeout: PATIENCE_MS,
    hookTimeout: PATIENCE_MS,
    // What has been transformed once is kept in node_modules: a test of the whole game imports over 2,500 modules.
    experimental: { fsModuleCache: true },
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{src,server,scripts}/**/*.test.ts'],
          setupFiles: 'tests/support/seededChance.ts',
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/browser/globalSetup.ts',
          // Each file has a browser of its own. Those that draw take turns, which may be a long wait.
          maxWorkers: BROWSERS_AT_ONCE,
          testTimeout: 4 * PATIENCE_MS,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
