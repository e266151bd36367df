/*
 * Runs the test file named on the command line through Vitest, with one worker, no watching and no
 * time limits.
 */
import { startVitest } from 'vitest/node';
const ROOT = '/work/main';
const r = await startVitest('test', [process.argv[2]], { config: false, root: ROOT, watch: false, reporters: ['default'], maxWorkers: 1 } as any, { resolve: { alias: { '@/': ROOT + '/src/' } }, test: { include: [process.argv[2]], setupFiles: ['tests/support/seededChance.ts'], testTimeout: 0, hookTimeout: 0 } } as any);
await r?.close();
