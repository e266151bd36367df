// Runs the project's tools and names those that fail.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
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

/**
 * Runs them side by side, and ends the process if any has failed. The first writes to the terminal as it goes; what the
 * others say is told in their order, each whole.
 */
export async function runSteps(steps: readonly Step[]): Promise<void> {
  const env = { ...process.env, PATH: join(ROOT, 'node_modules', '.bin') + delimiter + process.env.PATH };
  const runs = steps.map(async ([, command], at) => {
    const tool = spawn(command, { cwd: ROOT, env, shell: true, stdio: at === 0 ? 'inherit' : 'pipe' });
    const said: Buffer[] = [];
    for (const stream of [tool.stdout, tool.stderr]) stream?.on('data', (words) => said.push(words));
    const [status] = await once(tool, 'close');
    return { status, said: Buffer.concat(said) };
  });
  const failures: string[] = [];
  for (const [at, [title, command]] of steps.entries()) {
    console.log(`\n▸ ${title}`);
    const { status, said } = await runs[at];
    process.stdout.write(said);
    if (status !== 0) failures.push(`\n✗ ${title}: failed. Run it alone with: npx ${command}`);
  }
  if (failures.length === 0) return;
  console.error(failures.join(''));
  process.exit(1);
}
