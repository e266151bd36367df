// Installs the project's packages when they are missing, or were installed from another list or for another Node. It
// is plain JavaScript without packages, since there may be none yet.
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { doInTurn } from './inTurn.mjs';

const STAMP = 'node_modules/.installed-from';
const HEADERS = 'include/node/node.h';

/** With `anyList`, packages that were installed from another list will do. */
export async function installWhatIsMissing({ anyList = false } = {}) {
  const list = createHash('sha1').update(readFileSync('package-lock.json')).digest('hex');
  // SQLite's module is compiled for one generation of Node.
  const generation = ` for Node's modules ${process.versions.modules}`;
  const wanted = list + generation;
  const isInstalled = () => existsSync(STAMP) && readFileSync(STAMP, 'utf8').endsWith(anyList ? generation : wanted);
  await doInTurn('install', isInstalled, async () => {
    await install();
    writeFileSync(STAMP, wanted);
  });
}

async function install() {
  console.error('Installing packages…');
  const env = { ...process.env, ...ownHeaders() };
  const npm = spawn('npm ci --include=dev --loglevel=error', { env, shell: true, stdio: ['ignore', 2, 2] });
  const [status] = await once(npm, 'close');
  if (status === 0) return;
  console.error(`
The packages could not be installed; npm says above what failed. It takes a connection to the npm registry, and for
SQLite either one to github.com or Python, make and a C++ compiler.`);
  process.exit(1);
}

/** Should SQLite be compiled, then for the Node that runs this. The npm package "node" keeps the headers in another. */
function ownHeaders() {
  const home = join(dirname(process.execPath), '..');
  const homes = [home, join(home, `node_modules/node-${process.platform}-${process.arch}`)];
  const found = homes.find((each) => existsSync(join(each, HEADERS)));
  return found && { npm_config_nodedir: found };
}
