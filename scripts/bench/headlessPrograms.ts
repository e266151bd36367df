// Programs that drive the whole game in Node. Only the tests' runner can boot it there, one game to a process.
import { type CliOptions, startVitest } from 'vitest/node';
import { ROOT } from '../projectFiles';

/** Runs the program once for each set of environment variables, side by side. */
export async function runHeadless(program: string, runs: readonly Record<string, string>[]): Promise<void> {
  const projects = runs.map((env, run) => ({
    root: ROOT,
    resolve: { alias: { '@/': `${ROOT}/src/` } },
    test: {
      name: `run ${run + 1}`,
      include: [program],
      setupFiles: ['tests/support/seededChance.ts'],
      testTimeout: 0,
      hookTimeout: 0,
      env,
    },
  }));
  const options: CliOptions = {
    config: false,
    root: ROOT,
    watch: false,
    reporters: ['dot'],
    maxWorkers: runs.length,
    projects,
  };
  const runner = await startVitest('test', [program], options);
  await runner.close();
}
