// How the page is served in development and built for players.
import { defineConfig } from 'vite';
import { bodyCodeStamp } from './scripts/build/bodyCode';
import { devRoutes } from './scripts/build/devRoutes';
import { pageMarkup } from './scripts/build/pageMarkup';
import { textPack } from './scripts/build/textPack';

export default defineConfig({
  // Relative addresses let the same build run from a site's root and from inside an app shell.
  base: './',
  // A missing file is a 404, as on the real server, not the page again.
  appType: 'mpa',
  resolve: { alias: { '@/': `${import.meta.dirname}/src/` } },
  define: { 'import.meta.env.VITE_BUILD_TAG': JSON.stringify(Date.now().toString(36)) },
  plugins: [pageMarkup(), textPack(), devRoutes(), bodyCodeStamp()],
  // Every package that the game imports is already a module; finding one late would reload the page mid-picture.
  optimizeDeps: { noDiscovery: true },
  worker: { format: 'es' },
  build: { target: 'es2022', chunkSizeWarningLimit: 2500 },
});
