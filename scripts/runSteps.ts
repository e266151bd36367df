// Runs the project's tools one after the other and stops at the first that fails.
import { spawnSync } from 'node:child_process';
import { delimiter, join } from 'node:path';
import { ROOT } from './projectFiles';

export type Step = readonly [title: string, command: string];

/** The checks that need no test run: they answer in seconds. */
export const QUICK_CHECKS: readonly Step[] = [
  ['Format and lint', 'biome ci --error-on-warnings'],
  ['Types', 'tsc'],
  ['The rule of the floors', 'tsx scripts/checks/floors.ts'],
  ['Translations', 'tsx scripts/checks/translations.ts'],
];

export function runSteps(steps: readonly Step[]): void {
  const env = { ...process.env, PATH: join(ROOT, 'node_modules', '.bin') + delimiter + process.env.PATH };
  for (const [title, command] of steps) {
    console.log(`\n▸ ${title}`);
    if (spawnSync(command, { cwd: ROOT, env, shell: true, stdio: 'inherit' }).status === 0) continue;
    console.error(`\n✗ ${title}: failed. Run it alone with: npx ${command}`);
    process.exit(1);
  }
}
