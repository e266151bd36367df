// `npm run bench [-- name … --json]`: the figures of scripts/bench/figures as a table. Speed is shown here and never
// asserted in a test, so a figure over its budget is marked and fails nothing.
import { basename } from 'node:path';
import { parseArgs } from 'node:util';
import { type Figure, figureTable, type Measure } from '../bench/figure';
import { filesUnder } from '../projectFiles';

const { values: options, positionals: wanted } = parseArgs({
  allowPositionals: true,
  options: { json: { type: 'boolean', default: false } },
});

const groups: Record<string, Figure[]> = {};
for (const file of filesUnder('scripts/bench/figures')) {
  const name = basename(file, '.ts');
  if (wanted.length > 0 && !wanted.includes(name)) continue;
  const { default: measure }: { default: Measure } = await import(`../../${file}`);
  groups[name] = await measure();
  if (!options.json) console.log(figureTable(name, groups[name]));
}
if (options.json) console.log(JSON.stringify(groups, null, 2));
process.exit(0);
