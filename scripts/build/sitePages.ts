// The pages of the site beside the game's own. Each is a build entry, and those that name whoever runs the game take
// that from the settings.
import { createHash } from 'node:crypto';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { escapeHtml } from '../../src/base/dom/html';
import { ROOT } from '../projectFiles';

export const PAGE_FILES = [
  'index.html',
  'entrar-app.html',
  'termos.html',
  'privacidade.html',
  'excluir-conta.html',
  'en/index.html',
  'baixar/index.html',
  'ponte/index.html',
  'ponte/overlay.html',
  'ponte/tiktok.html',
];

/** `{{operator}}` and `{{contact}}` in a page, and what stands there while the setting is unset. */
const OPERATOR = {
  operator: { setting: 'VITE_OPERATOR_NAME', unset: 'a equipe do Corvena' },
  contact: { setting: 'VITE_OPERATOR_EMAIL', unset: 'o contato informado por quem opera este servidor' },
} as const;

/** For the policies of pages that talk to the back end: its addresses, when the page's own origin is not the one. */
function backEndHosts(relay = ''): string {
  return relay && `${new URL(relay).origin.replace(/^ws/, 'http')} ${new URL(relay).origin}`;
}

/** For the policies of pages that load something from outside, such as the ads pixel: where it comes from. */
function outsideHost(address = ''): string {
  return /^https?:/.test(address) ? new URL(address).origin : '';
}

/** For policies that let in a page's own inline scripts and no others. */
function inlineScripts(page: string): string {
  const scripts = Array.from(page.matchAll(/<script>([\s\S]*?)<\/script>/g), ([, script]) => script);
  return scripts.map((script) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`).join(' ');
}

export function sitePages(): Plugin {
  let settings: Record<string, string | undefined> = {};
  const wording = (_: string, name: keyof typeof OPERATOR) =>
    escapeHtml(settings[OPERATOR[name].setting] || OPERATOR[name].unset);
  return {
    name: 'corvena:site-pages',
    config: () => ({ build: { rolldownOptions: { input: PAGE_FILES.map((page) => join(ROOT, page)) } } }),
    configResolved({ env }) {
      settings = env;
    },
    transformIndexHtml: (page) =>
      page
        .replace(/\{\{(operator|contact)\}\}/g, wording)
        .replace(/\{\{backEnd\}\}/g, escapeHtml(backEndHosts(settings.VITE_RELAY_URL)))
        .replace('{{inlineScripts}}', () => inlineScripts(page))
        .replace('{{storeBadge}}', escapeHtml(outsideHost(settings.VITE_APP_STORE_BADGE_URL)))
        .replace(/\{\{pixel\}\}/g, escapeHtml(outsideHost(settings.VITE_ADS_PIXEL_SCRIPT))),
  };
}
