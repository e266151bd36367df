// The pretend app shell. `/api/stand-ins/app?shell=ios` (or `android`, `play`) opens the game as that app would: with
// its marks in the user agent, and its plugins behind the bridge before any script of the game runs.
// `&slow=check,apply`, `&fail=…` and `&hang=…` name the plugins' methods that are to misbehave.
import { AdMob } from './plugins/adsPlugin';
import { CorvenaAppleSignIn } from './plugins/applePlugin';
import { CorvenaAttribution } from './plugins/attributionPlugin';
import { CorvenaAudio } from './plugins/audioPlugin';
import { CorvenaDeepLink, openLink } from './plugins/deepLinkPlugin';
import { CorvenaLive, serveManifest } from './plugins/livePlugin';
import { deliverNotices, LocalNotifications, watchNotices } from './plugins/noticesPlugin';
import { listen } from './plugins/pluginEvents';
import { CorvenaReview } from './plugins/reviewPlugin';
import { AndroidScreen, CorvenaHz, IosScreen } from './plugins/screenPlugins';
import { CorvenaBilling, CorvenaStore } from './plugins/storePlugins';
import { SHELL_MARKS } from './shellMarks';

/** Method → what it does with its options. To fail as a native plugin does, throw an error with a `code`. */
type Plugin = Readonly<Record<string, (options: never) => unknown>>;

/** The plugins that every app has. */
const COMMON_PLUGINS: Readonly<Record<string, Plugin>> = { CorvenaLive, LocalNotifications };

const ANDROID_PLUGINS = { ...COMMON_PLUGINS, AdMob, CorvenaHz, CorvenaTela: AndroidScreen };

const SHELLS: Readonly<Record<string, { marks: string; plugins: typeof COMMON_PLUGINS }>> = {
  android: { marks: SHELL_MARKS.android, plugins: ANDROID_PLUGINS },
  play: {
    marks: SHELL_MARKS.play,
    plugins: { ...ANDROID_PLUGINS, CorvenaReview, CorvenaBilling, CorvenaAttribution },
  },
  ios: {
    marks: SHELL_MARKS.ios,
    plugins: {
      ...COMMON_PLUGINS,
      CorvenaAppleSignIn,
      CorvenaAudio,
      CorvenaTela: IosScreen,
      CorvenaReview,
      CorvenaDeepLink,
      CorvenaStore,
      CorvenaAttribution,
    },
  },
};

const SLOW_MS = 12_000;
const query = new URLSearchParams(location.search);

async function misbehave(method: string): Promise<void> {
  const isTo = (how: string) => query.get(how)?.split(',').includes(method);
  if (isTo('hang')) await new Promise(() => undefined);
  if (isTo('slow')) await new Promise((wake) => setTimeout(wake, SLOW_MS));
  if (isTo('fail')) throw Object.assign(new Error(`${method} was told to fail.`), { code: 'FAILED' });
}

function installShell(name: string): void {
  const { marks, plugins } = Object.hasOwn(SHELLS, name) ? SHELLS[name] : SHELLS.android;
  Object.defineProperty(navigator, 'userAgent', { value: `${navigator.userAgent} ${marks}` });
  const corvenaShell = {
    hasPlugin: (plugin: string) => Object.hasOwn(plugins, plugin),
    async call(plugin: string, method: string, options: never) {
      await misbehave(method);
      return plugins[plugin][method](options);
    },
    listen,
    openLink,
    deliverNotices,
  };
  Object.assign(globalThis, { corvenaShell });
}

/** The game's page moves into this one, so the bridge stays, and so does the address for a reload. */
async function showGame(): Promise<void> {
  const page = new DOMParser().parseFromString(await (await fetch('/')).text(), 'text/html');
  const withLiveScripts = (markup: string) => document.createRange().createContextualFragment(markup);
  for (const { name, value } of page.documentElement.attributes) document.documentElement.setAttribute(name, value);
  document.head.replaceChildren(withLiveScripts(`<base href="/">${page.head.innerHTML}`));
  document.body.replaceChildren(withLiveScripts(page.body.innerHTML));
}

installShell(query.get('shell') ?? '');
watchNotices();
serveManifest();
await showGame();
