// A service worker rules only its own folder and is found by its name, so it stands at the site's root, without a hash.
import type { Plugin } from 'vite';
import { madeFiles } from './madeFiles';
import { inlineScript } from './pageMarkup';

export function pushWorkerFile(): Plugin {
  return madeFiles('corvena:push-worker', { 'push-sw.js': () => inlineScript('src/shell/page/pushWorker.ts') });
}
