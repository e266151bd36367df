// The door of every npm command. It is plain JavaScript with no imports from packages, because on a fresh clone it
// is what installs them; then it runs the task of that name from scripts/tasks.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const OLDEST_NODE = { major: 20, minor: 19 };
const INSTALL_STAMP = 'node_modules/.installed-from';

function requireRecentNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > OLDEST_NODE.major || (major === OLDEST_NODE.major && minor >= OLDEST_NODE.minor)) return;
  const wanted = `${OLDEST_NODE.major}.${OLDEST_NODE.minor}`;
  console.error(`Node ${process.versions.node} is too old for Corvena: install Node ${wanted} or newer and try again.`);
  process.exit(1);
}

function installWhatIsMissing() {
  const lockHash = createHash('sha1').update(readFileSync('package-lock.json')).digest('hex');
  const isInstalled = () => existsSync(INSTALL_STAMP) && readFileSync(INSTALL_STAMP, 'utf8') === lockHash;
  if (isInstalled()) return;
  const release = waitForTurn();
  if (!isInstalled()) install(lockHash);
  release();
}

function install(lockHash) {
  console.error('Installing packages…');
  const { status } = spawnSync('npm ci --include=dev --loglevel=error', { shell: true, stdio: ['ignore', 2, 2] });
  if (status !== 0) {
    console.error('The packages could not be installed: check the connection to the npm registry and try again.');
    process.exit(1);
  }
  writeFileSync(INSTALL_STAMP, lockHash);
}

/** Two installations at once would delete each other's packages. Answers the function that lets the next one in. */
function waitForTurn() {
  const turn = join(tmpdir(), `corvena-install-${createHash('sha1').update(process.cwd()).digest('hex')}`);
  while (!takeTurn(turn)) Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
  return () => rmSync(turn, { force: true });
}

function takeTurn(turn) {
  try {
    writeFileSync(turn, String(process.pid), { flag: 'wx' });
    return true;
  } catch {
    if (!isRunning(Number(existsSync(turn) && readFileSync(turn, 'utf8')))) rmSync(turn, { force: true });
    return false;
  }
}

function isRunning(pid) {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

requireRecentNode();
process.chdir(fileURLToPath(new URL('..', import.meta.url)));
installWhatIsMissing();

// The bundler warns of a future version that will want file extensions in its configuration; ours is pinned.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';

const [task] = process.argv.splice(2, 1);
const { register } = await import('tsx/esm/api');
register();
await import(`./tasks/${task}.ts`);
