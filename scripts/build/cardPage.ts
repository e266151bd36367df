// The page that holds a card's fields in the shop's sandboxed frame. Its policy lets in one inline script, by its hash,
// and the provider's library. It may load nothing else, so it carries its fonts with it.
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { escapeHtml } from '../../src/base/dom/html';
import { ROOT } from '../projectFiles';
import { madeFiles } from './madeFiles';
import { inlineScript } from './pageMarkup';

const PAGE = 'pagbank-card.html';
const STAND_IN = './api/stand-ins/pagbankCheckout';
/** The stand-in exists only on the player's own machine. */
const LOCAL_HOSTS = 'http://localhost:* http://127.0.0.1:*';
/** Those of the shop's own fields, by the name of their file. */
const FONTS = { Barlow: 'barlow', 'Barlow Condensed': 'barlow-condensed' } as const;

function fontFaces(): string {
  const faces = Object.entries(FONTS).map(([family, name]) => {
    const file = join(ROOT, `src/shell/look/fonts/${name}-600.woff2`);
    const source = `url(data:font/woff2;base64,${readFileSync(file, 'base64')})`;
    return `@font-face{font-family:"${family}";font-weight:500 700;src:${source} format("woff2")}`;
  });
  return faces.join('');
}

export async function cardPage(settings = process.env): Promise<string> {
  const library = settings.VITE_PAGBANK_SCRIPT || STAND_IN;
  const libraryHost = library === STAND_IN ? LOCAL_HOSTS : new URL(library).origin;
  const script = await inlineScript('src/site/cardPage.ts');
  const hash = createHash('sha256').update(script).digest('base64');
  const policy = [
    "default-src 'none'",
    `script-src ${libraryHost} 'sha256-${hash}'`,
    "style-src 'unsafe-inline'",
    `connect-src ${settings.VITE_PAGBANK_HOSTS || "'none'"}`,
    'img-src data:',
    'font-src data:',
    "form-action 'none'",
    "base-uri 'none'",
  ].join('; ');
  const parts = { policy: escapeHtml(policy), library: escapeHtml(library), script, fonts: fontFaces() };
  return readFileSync(join(ROOT, PAGE), 'utf8').replace(
    /\{\{(policy|library|script|fonts)\}\}/g,
    (_, name) => parts[name as keyof typeof parts],
  );
}

export function cardPageFile(): Plugin {
  return madeFiles('corvena:card-page', { [PAGE]: () => cardPage() });
}
