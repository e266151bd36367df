// `npm run shots -- <scene> key=a,b …`: pictures of a workbench scene, one for every combination of the listed
// values, and a contact sheet of them.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { contactSheet, type Picture } from '../browser/contactSheet';
import { combinations, parseSize } from '../browser/shotList';
import { openWorkbench, showScene, takeOfferedFiles, withStudio } from '../browser/studio';
import { ROOT } from '../projectFiles';

const USAGE = 'npm run shots -- <scene> [key=a,b …] [--size 640x360,390x844] [--touch] [--name sheet] [--columns 4]';

const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    size: { type: 'string', default: '1280x720' },
    touch: { type: 'boolean', default: false },
    name: { type: 'string' },
    columns: { type: 'string' },
  },
});
const [scene, ...lists] = positionals;
if (!scene) {
  console.error(USAGE);
  process.exit(1);
}

const name = options.name ?? scene;
const folder = join('shots', name);
const sizes = options.size.split(',');
const pictures: Picture[] = [];

function save(path: string, bytes: Uint8Array): void {
  writeFileSync(join(ROOT, path), bytes);
  console.log(path);
}

mkdirSync(join(ROOT, folder), { recursive: true });
await withStudio(async (studio) => {
  for (const size of sizes) {
    const bench = await openWorkbench(studio, { ...parseSize(size), touch: options.touch });
    for (const shot of combinations(lists)) {
      const label = [shot.label, sizes.length > 1 ? size : ''].filter(Boolean).join(' ') || scene;
      const report = await showScene(bench, scene, shot.params);
      const png = await bench.page.screenshot();
      pictures.push({ label, png });
      save(join(folder, `${label.replace(/[^\w.-]+/g, '_')}.png`), png);
      for (const file of await takeOfferedFiles(bench)) save(join(folder, file.name), file.bytes);
      if (report !== undefined) console.log(`  ${JSON.stringify(report)}`);
      for (const problem of bench.problems.splice(0)) console.error(`  ! ${problem}`);
    }
    await bench.page.close();
  }
});
if (pictures.length > 1) save(join('shots', `${name}.png`), await contactSheet(pictures, Number(options.columns)));
