// The pretend app shell. `/api/stand-ins/app?shell=ios` (or `android`, `play`) opens the game as that app would: with
// its marks in the user agent, and its plugins behind the bridge before any script of the game runs.
import { CorvenaAppleSignIn } from './applePlugin';

/** Method → what it does with its options. To fail as a native plugin does, throw an error with a `code`. */
type Plugin = Readonly<Record<string, (options: never) => unknown>>;

/** The plugins that every app has. */
const COMMON_PLUGINS: Readonly<Record<string, Plugin>> = {};

const SHELLS: Readonly<Record<string, { marks: string; plugins: typeof COMMON_PLUGINS }>> = {
  android: { marks: 'CorvenaApp', plugins: COMMON_PLUGINS },
  play: { marks: 'CorvenaApp CorvenaPlay', plugins: COMMON_PLUGINS },
  ios: { marks: 'CorvenaApp CorvenaIOS', plugins: { ...COMMON_PLUGINS, CorvenaAppleSignIn } },
};

function installShell(name: string): void {
  const { marks, plugins } = Object.hasOwn(SHELLS, name) ? SHELLS[name] : SHELLS.android;
  Object.defineProperty(navigator, 'userAgent', { value: `${navigator.userAgent} ${marks}` });
  const corvenaShell = {
    hasPlugin: (plugin: string) => Object.hasOwn(plugins, plugin),
    call: async (plugin: string, method: string, options: never) => plugins[plugin][method](options),
  };
  Object.assign(globalThis, { corvenaShell });
}

/** The game's page replaces this one in the same window, so the bridge stays, and so does the address for a reload. */
async function showGame(): Promise<void> {
  const page = await (await fetch('/')).text();
  document.open();
  document.write(page.replace('<head>', '<head><base href="/">'));
  document.close();
}

installShell(new URLSearchParams(location.search).get('shell') ?? '');
await showGame();
