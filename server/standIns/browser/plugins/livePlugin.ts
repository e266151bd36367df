// The apps' plugin for updates over the air, and the site's manifest that goes with it. `&bundle=b2` in the shell's
// address puts that bundle on offer, and `&build=118` is the app's own build. Nothing is downloaded: a bundle is only
// its id, and the game that runs after the reload is the same.
const RUNNING_KEY = 'standIn.bundle';
const EMBEDDED = 'b1';
const NATIVE_VERSION = 1;
const MANIFEST_PATH = /\/ota\/[a-z]+\/manifest\.json/;

const query = new URLSearchParams(location.search);
const offered = query.get('bundle') ?? EMBEDDED;
const build = Number(query.get('build')) || 1;
const channel = query.get('shell') === 'ios' || query.get('shell') === 'play' ? query.get('shell') : 'apk';

let pending: string | undefined;

function info() {
  return {
    channel,
    code: build,
    versionCode: channel === 'ios' ? String(build) : build,
    native: NATIVE_VERSION,
    embedded: EMBEDDED,
    bundle: localStorage.getItem(RUNNING_KEY) ?? 'builtin',
    pending,
  };
}

export const CorvenaLive = {
  info,
  ready: info,
  check() {
    if (offered === (localStorage.getItem(RUNNING_KEY) ?? EMBEDDED)) return { status: 'current' };
    pending = offered;
    return { status: 'ready', id: offered, reset: offered === EMBEDDED };
  },
  apply() {
    if (!pending) return { applied: false };
    if (pending === EMBEDDED) localStorage.removeItem(RUNNING_KEY);
    else localStorage.setItem(RUNNING_KEY, pending);
    setTimeout(() => location.reload());
    return { applied: true };
  },
};

export function serveManifest(): void {
  const realFetch = fetch;
  const manifest = { m: JSON.stringify({ id: offered, nativeMin: NATIVE_VERSION }) };
  window.fetch = async (input, init) =>
    MANIFEST_PATH.test(String(input)) ? Response.json(manifest) : realFetch(input, init);
}
