/*
 * Runs the asked link and a few fixed samples through parseDeepLink and lists each beside its
 * result as JSON, in a layer over the page.
 */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { parseDeepLink } from '@/shell/deepLinks';
import type { Scene } from '../../scene';
import '@/shell/page/pageStyles';

const SAMPLES = [
  'corvena://temporada',
  'CORVENA://Containers/?n=1',
  'corvena://evento/dia-das-criancas',
  'corvena://x',
];

export default {
  about: 'Where links of the app’s own scheme lead: link',
  async show(params) {
    // An empty link is filtered out, leaving just the samples; a given one comes first.
    const links = [params.text('link', ''), ...SAMPLES].filter(Boolean);
    const rows = links.map(
      (link) => html`<p class="row"><span>${link}</span>${JSON.stringify(parseDeepLink(link))}</p>`,
    );
    mountMarkup(html`<div style="position:fixed;inset:0;z-index:99;background:var(--asphalt-1)">${rows}</div>`);
  },
} satisfies Scene;
