// The two files from which a running game learns that it is out of date: the build that the site serves, and the newest
// build of each phone app.
import type { Plugin } from 'vite';
import { madeFiles } from './madeFiles';

const told = (setting: string): number => Number(process.env[setting]) || 0;

export function versionFiles(buildTag: string): Plugin {
  return madeFiles('corvena:version-files', {
    'version.json': () => JSON.stringify({ id: buildTag }),
    'app.json': () =>
      JSON.stringify({
        compat: told('VITE_APP_COMPAT'),
        code: told('VITE_APK_BUILD'),
        ios: told('VITE_IOS_BUILD'),
        play: told('VITE_PLAY_BUILD'),
      }),
  });
}
