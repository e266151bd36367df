// Makes the one page out of its parts, so that nobody edits a common file: the markup of every screen goes where
// `<!-- screens -->` stands, and `<script data-inline="…">` and `<style data-inline="…">` take in the named source.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type BuildOptions, build, type Plugin } from 'vite';
import { OLDEST_BROWSERS } from '../../src/shell/page/oldestBrowsers';
import { filesUnder, ROOT } from '../projectFiles';

const SCREENS_MARK = '<!-- screens -->';
const INLINE_TAG = /<(script|style) data-inline="([^"]+)"><\/\1>/g;
const BLOCKING_SHEET = /<link rel="stylesheet"([^>]*)>/g;
/** For `*.es5.ts`, which browsers of any age must understand. The minifier would put it into newer words. */
const ANY_AGE: BuildOptions = {
  target: 'es2015',
  minify: false,
  rolldownOptions: { output: { comments: false } },
};

const read = (file: string): string => readFileSync(join(ROOT, file), 'utf8');

/** The markup of all screens but those that load on first use (`*.lazy.html`). */
export function screensMarkup(): string {
  return filesUnder('src')
    .filter((file) => file.endsWith('.html') && !file.endsWith('.lazy.html'))
    .map((file) =>
      read(file)
        .replace(/<!--[\s\S]*?-->/g, '')
        .trim(),
    )
    .join('\n');
}

/** One plain script with all that the module imports. It runs before any other module has arrived, so keep it small. */
export async function inlineScript(file: string): Promise<string> {
  const dialect = file.endsWith('.es5.ts') ? ANY_AGE : { target: OLDEST_BROWSERS };
  const bundles = await build({
    root: ROOT,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    resolve: { alias: { '@/': `${ROOT}/src/` } },
    build: { write: false, ...dialect, lib: { entry: join(ROOT, file), formats: ['iife'], name: 'inline' } },
  });
  const [script] = (Array.isArray(bundles) ? bundles : []).flatMap(({ output }) => output);
  if (script?.type !== 'chunk') throw new Error(`${file} gave no script.`);
  return script.code.trim();
}

const inlineStyle = (file: string): string =>
  read(file)
    .replace(/\/\*[\s\S]*?\*\//g, '')
    .replace(/\s+/g, ' ');

async function inlineSources(page: string): Promise<string> {
  let joined = page;
  for (const [element, tag, file] of page.matchAll(INLINE_TAG)) {
    const source = tag === 'script' ? await inlineScript(file) : inlineStyle(file);
    joined = joined.replace(element, () => `<${tag}>${source}</${tag}>`);
  }
  return joined;
}

/** Sheets asked for as "print" do not hold up the boot screen's first paint; the boot waits for `data-boot-css`. */
function unblockSheets(page: string, { path }: { path: string }): string {
  if (path !== '/index.html') return page;
  return page.replace(
    BLOCKING_SHEET,
    `<link rel="stylesheet"$1 id="main-css" data-boot-css media="print" onload="this.media='all'">`,
  );
}

export function pageMarkup(): Plugin[] {
  return [
    {
      name: 'corvena:join-page',
      transformIndexHtml: { order: 'pre', handler: (page) => inlineSources(page.replace(SCREENS_MARK, screensMarkup)) },
      hotUpdate({ file }) {
        if (/\.html$|\.inline\.css$/.test(file)) this.environment.hot.send({ type: 'full-reload' });
      },
    },
    { name: 'corvena:unblock-sheets', apply: 'build', transformIndexHtml: { order: 'post', handler: unblockSheets } },
  ];
}
