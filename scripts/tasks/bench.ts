// `npm run bench [-- name … --json]`: the figures of scripts/bench/figures as a table. Speed is shown here and never
// asserted in a test, so a figure over its budget is marked and fails nothing.
import { basename } from 'node:path';
import { parseArgs } from 'node:util';
import { SetupFault } from '../../server/SetupFault';
import { type Figure, figureTable, type Measure } from '../bench/figure';
import { filesUnder } from '../projectFiles';

const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: { json: { type: 'boolean', default: false }, help: { type: 'boolean', default: false } },
});

const files = new Map(filesUnder('scripts/bench/figures').map((file) => [basename(file, '.ts'), file]));
const usage = `npm run bench -- [name …] [--json]\nThe names: ${[...files.keys()].sort().join(', ')}`;
if (options.help) {
  console.log(usage);
  process.exit(0);
}
const unknown = positionals.find((name) => !files.has(name));
if (unknown) throw new SetupFault(`Nothing called "${unknown}" is measured.\n${usage}`);

const groups: Record<string, Figure[]> = {};
for (const [name, file] of files) {
  if (positionals.length > 0 && !positionals.includes(name)) continue;
  const { default: measure }: { default: Measure } = await import(`../../${file}`);
  groups[name] = await measure();
  if (!options.json) console.log(figureTable(name, groups[name]));
}
if (options.json) console.log(JSON.stringify(groups, null, 2));
process.exit(0);
