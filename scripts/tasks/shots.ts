// `npm run shots -- <scene> key=a,b …`: pictures of a workbench scene, one for every combination of the listed
// values, and a contact sheet of them. `walk to=…` in place of a scene pictures the game's own screens.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { contactSheet, type Picture } from '../browser/contactSheet';
import { openPlayer } from '../browser/player';
import { combinations, parseSize } from '../browser/shotList';
import {
  type Device,
  openWorkbench,
  photograph,
  type Studio,
  showScene,
  takeOfferedFiles,
  withStudio,
} from '../browser/studio';
import { loadWalk } from '../browser/walks';
import { launchWebkit } from '../browser/webkit/webkitBrowser';
import { ROOT } from '../projectFiles';

/**
 * The two modes differ in their default for the GPU: a scene uses it unless `--no-gpu` is given, a
 * walk only with `--gpu`.
 */
const USAGE = `npm run shots -- <scene> [key=a,b …] [--no-gpu]
npm run shots -- walk to=drive.modes,drive.pause [account=Ana] [locale=en,es] [--gpu]
Both take [--size 640x360,390x844] [--touch] [--name sheet] [--columns 4], and --webkit for the engine of iPhones`;

const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    size: { type: 'string', default: '1280x720' },
    touch: { type: 'boolean', default: false },
    gpu: { type: 'boolean' },
    'no-gpu': { type: 'boolean' },
    name: { type: 'string' },
    columns: { type: 'string' },
    webkit: { type: 'boolean' },
  },
});
const [scene, ...lists] = positionals;
if (!scene) {
  console.error(USAGE);
  process.exit(1);
}

/**
 * Names both the folder of the single pictures and the sheet beside it: `--name cars` gives
 * `shots/cars/` and `shots/cars.png`.
 */
const name = options.name ?? scene;
const folder = join('shots', name);
const sizes = options.size.split(',');
const pictures: Picture[] = [];

function save(path: string, bytes: Uint8Array): void {
  writeFileSync(join(ROOT, path), bytes);
  console.log(path);
}

/**
 * The size joins the label only when several are asked for, as two sizes of one combination would
 * otherwise share a file name. Each run of other characters becomes one underscore in that name:
 * "a=1 640x360" is saved as `a_1_640x360.png`.
 */
function keep(shotLabel: string, size: string, png: Buffer, problems: string[]): void {
  const label = [shotLabel, sizes.length > 1 ? size : ''].filter(Boolean).join(' ') || scene;
  pictures.push({ label, png });
  save(join(folder, `${label.replace(/[^\w.-]+/g, '_')}.png`), png);
  // `splice(0)` empties the caller's own array. A scene's page serves many pictures, and each is
  // to list only the problems that came up since the one before.
  for (const problem of problems.splice(0)) console.error(`  ! ${problem}`);
}

const deviceOf = (size: string, gpu: boolean): Device => ({ ...parseSize(size), touch: options.touch, gpu });

/**
 * One page serves all combinations of a size, whereas a walk opens a new player for each.
 */
async function shootScene(studio: Studio, size: string): Promise<void> {
  const bench = await openWorkbench(studio, deviceOf(size, !options['no-gpu']));
  for (const { label, params } of combinations(lists)) {
    const report = await showScene(bench, scene, params);
    keep(label, size, await photograph(bench.page), bench.problems);
    for (const file of await takeOfferedFiles(bench)) save(join(folder, file.name), file.bytes);
    if (report !== undefined) console.log(`  ${JSON.stringify(report)}`);
  }
  await bench.page.close();
}

/** A walk that gets stuck is pictured where it stands. */
async function shootWalks(studio: Studio, size: string): Promise<void> {
  for (const { label, params } of combinations(lists)) {
    const walk = await loadWalk(params.to ?? 'drive.menu');
    // A name can be registered only once, and each picture is to start from a new account.
    const account = params.account && `${params.account}${pictures.length || ''}`;
    const player = await openPlayer(studio, {
      ...deviceOf(size, options.gpu === true),
      locale: params.locale,
      account,
    });
    // A failure joins the player's problems, which `keep` prints under the picture. The remaining
    // walks still run, and the exit code tells of it at the end.
    await walk(player, studio).catch((error) => {
      player.problems.push(String(error));
      process.exitCode = 1;
    });
    // This also lengthens `pictures`, whose length numbers the next account: Ana, Ana1, Ana2. A
    // stuck walk counts too, so its name is not used again.
    keep(label, size, await player.shot(), player.problems);
    await player.page.close();
  }
}

mkdirSync(join(ROOT, folder), { recursive: true });
await withStudio(
  async (studio) => {
    // One size after another, because the order of `pictures` is that of the sheet.
    for (const size of sizes) await (scene === 'walk' ? shootWalks : shootScene)(studio, size);
  },
  options.webkit ? launchWebkit : undefined,
);
// Without `--columns` the number passed is NaN.
if (pictures.length > 1) save(join('shots', `${name}.png`), await contactSheet(pictures, Number(options.columns)));
