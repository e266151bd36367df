// The landing page in its two languages: one markup, filled with the texts of the folder that it is built for.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { escapeHtml } from '../../src/base/dom/html';
import { WELCOME_GIFT } from '../../src/economy/promisedGifts';
import { PAGE_TEXTS } from '../../src/site/landing/pageTexts';
import { ROOT } from '../projectFiles';

const MARKUP = 'en/index.html';
const FILM = 'public/baixartiktok/v/jogo-16x9.mp4';
const VIDEO =
  '<video id="hero-video" muted loop playsinline preload="none" data-src="../baixartiktok/v/jogo" aria-hidden="true" tabindex="-1"></video>';

type Folder = keyof typeof PAGE_TEXTS;

const isLanding = (folder: string): folder is Folder => Object.hasOwn(PAGE_TEXTS, folder);

function landingPage(folder: Folder, address: string): string {
  const { words, questions } = PAGE_TEXTS[folder];
  const parts: Record<string, string> = {
    ...words,
    giftSpins: String(WELCOME_GIFT.tickets),
    site: address,
    canonical:
      address &&
      `<link rel="canonical" href="${address}/${folder}/" />
    <meta property="og:url" content="${address}/${folder}/" />`,
    currentEn: folder === 'en' ? 'aria-current="page"' : '',
    currentPt: folder === 'baixar' ? 'aria-current="page"' : '',
    // Recorded by scripts/pictures/recordLanding.ts; until then the still picture stands alone.
    video: existsSync(join(ROOT, FILM)) ? VIDEO : '',
    questions: questions
      .map(([question, answer]) => `<details><summary>${question}</summary><p>${answer}</p></details>`)
      .join('\n        '),
  };
  const markup = readFileSync(join(ROOT, MARKUP), 'utf8');
  // What is not a text of the page is left for the other settings of the build.
  return markup.replace(/\{\{(\w+)\}\}/g, (mark, name) => parts[name] ?? mark);
}

export function landingPages(): Plugin {
  /** Of the site, which link previews and search engines want in full; empty when it is unset. */
  let address = '';
  return {
    name: 'corvena:landing-pages',
    configResolved({ env }) {
      address = escapeHtml((env.VITE_SITE_URL ?? '').replace(/\/+$/, ''));
    },
    transformIndexHtml: {
      order: 'pre',
      handler(page, { path }) {
        const folder = path.split('/')[1];
        return isLanding(folder) ? landingPage(folder, address) : page.replace('{{site}}', address);
      },
    },
  };
}
