// How the page is served in development and built for players.
import { defineConfig } from 'vite';
import { bodyCodeStamp } from './scripts/build/bodyCode';
import { cardPageFile } from './scripts/build/cardPage';
import { chunkGroups } from './scripts/build/chunkGroups';
import { firstDownload } from './scripts/build/firstDownload';
import { flagFiles } from './scripts/build/flagFiles';
import { landingPages } from './scripts/build/landingPages';
import { lazyFiles } from './scripts/build/lazyFiles';
import { narrowLetters } from './scripts/build/narrowLetters';
import { pageMarkup } from './scripts/build/pageMarkup';
import { pushWorkerFile } from './scripts/build/pushWorkerFile';
import { sitePages } from './scripts/build/sitePages';
import { textPack } from './scripts/build/textPack';
import { versionFiles } from './scripts/build/versionFiles';
import { withoutRenderer } from './scripts/build/withoutRenderer';
import { OLDEST_BROWSERS } from './src/shell/page/oldestBrowsers';

const buildTag = Date.now().toString(36);

export default defineConfig({
  // Relative addresses let the same build run from a site's root and from inside an app shell.
  base: './',
  // A missing file is a 404, as on the real server, not the page again.
  appType: 'mpa',
  resolve: { alias: { '@/': `${import.meta.dirname}/src/` } },
  define: { 'import.meta.env.VITE_BUILD_TAG': JSON.stringify(buildTag) },
  plugins: [
    landingPages(),
    pageMarkup(),
    sitePages(),
    cardPageFile(),
    textPack(),
    flagFiles(),
    pushWorkerFile(),
    versionFiles(buildTag),
    bodyCodeStamp(),
    firstDownload(),
    narrowLetters(),
    lazyFiles(),
  ],
  // Every package that the game imports is already a module; finding one late would reload the page mid-picture.
  optimizeDeps: { noDiscovery: true },
  // The development server hands out any file of the project: beside its usual exceptions, not the database.
  server: {
    fs: {
      deny: ['.env', '.env.*', '*.{crt,pem,key,p12,pfx,cer,der}', '.npmrc', '.yarnrc.yml', '**/.git/**', '*.sqlite*'],
    },
  },
  // The bundler prints a worker anew after the minifier, and must be told to keep it short.
  worker: { format: 'es', plugins: () => [withoutRenderer()], rolldownOptions: { output: { minify: true } } },
  build: {
    target: OLDEST_BROWSERS,
    chunkSizeWarningLimit: 2500,
    // It folds more than the bundler's own: a player downloads 5 % less script. `reduce_funcs` would write a function that
    // is called in one place into its caller, where each call makes it anew: in a race, as much garbage again.
    minify: 'terser',
    terserOptions: { compress: { passes: 2, reduce_funcs: false } },
    rolldownOptions: {
      // Minifying takes most of the time, which the bundler would warn of in each build.
      checks: { bundlerTimings: false },
      output: { codeSplitting: { groups: chunkGroups() } },
    },
  },
});
