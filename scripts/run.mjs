// The door of every npm command: it runs the task of that name from scripts/tasks. It is plain JavaScript, because on a
// fresh clone the packages are still to be installed.
import { fileURLToPath } from 'node:url';
import { installWhatIsMissing } from './installPackages.mjs';

/** The oldest minor version of each major one, as under `engines` in package.json. Whatever is newer will do. */
const OLDEST_NODE = { 20: 19, 22: 12 };
const NEWER_NODE = 23;
const RECOMMENDED_NODE = 24;
const SHELL_LOOK_MS = 500;

function requireFittingNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major >= NEWER_NODE || minor >= OLDEST_NODE[major]) return;
  console.error(
    `Corvena does not run on Node ${process.versions.node}: install Node ${RECOMMENDED_NODE}, and try again.`,
  );
  process.exit(1);
}

/** npm starts us in a shell, which passes no signal on. Once it is gone, somebody has ended the command. */
function endWithShell() {
  const shell = process.ppid;
  const look = () => process.ppid === shell || process.kill(process.pid, 'SIGTERM');
  if (process.env.npm_command) setInterval(look, SHELL_LOOK_MS).unref();
}

requireFittingNode();
process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const [task] = process.argv.splice(2, 1);
// A running server must keep its packages, and players hear at once of a restart.
await installWhatIsMissing({ anyList: task === 'admin' });
endWithShell();

// The bundler warns of a future version that will want file extensions in its configuration; ours is pinned.
process.env.VITE_CONFIG_NATIVE_IGNORE_WARNING = 'true';

const { register } = await import('tsx/esm/api');
register();
await import(`./tasks/${task}.ts`).catch((fault) => {
  // What whoever runs this can mend is told without a stack.
  if (fault.name !== 'SetupFault') throw fault;
  console.error(fault.message);
  process.exit(1);
});
