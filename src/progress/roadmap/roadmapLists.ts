/** What the board of coming improvements lists: the improvements themselves, and the player's own reports. */
import type { ReplyOf } from '@/account/accountUser';
import { html, type Markup } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDayMonth } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { RoadmapItem } from './roadmapItems';

// The part after roadmap.st. must equal a status exactly, because itemHtml builds the key from it.
registerTexts({
  'roadmap.st.planejado': 'Planejado',
  'roadmap.st.producao': 'Em produção',
  'roadmap.st.testando': 'Testando',
  'roadmap.st.chegou': 'Chegou!',
  'roadmap.offline': 'Sem conexão agora: esta é a lista que veio no jogo.',
});

export type OwnReport = ReplyOf<'GET /api/feedback'>['list'][number];

/**
 * Has to keep step with RoadmapStatus: a status absent here is shown as its raw word.
 */
const STATUSES = ['planejado', 'producao', 'testando', 'chegou'] as const;
const BEING_MADE: ReadonlySet<string> = new Set(['producao', 'testando']);
/**
 * The lookbehind lets "giro" match only at the start of a word, while the other words match
 * anywhere, so "Containers" counts. Without a g flag, test keeps no position between calls.
 */
const LUCK_WORDS = /container|(?<!\p{L})giro|galp[ãa]o|sorte/iu;
const MOST_REPORTS = 10;

/** Where luck is hidden, nothing coming may promise it. */
export function withoutLuck(items: readonly RoadmapItem[]): RoadmapItem[] {
  // The space keeps the title's last letter from touching the desc, which would hide a "giro" that
  // opens it.
  return items.filter(({ title, desc }) => !LUCK_WORDS.test(`${title} ${desc}`));
}

export function beingMade(items: readonly RoadmapItem[]): number {
  return items.filter(({ status }) => BEING_MADE.has(status)).length;
}

export function itemsHtml(items: readonly RoadmapItem[], isOffline: boolean): Markup {
  // The offline note is a list item too, so it can stand ahead of the entries in the same list.
  return html`${isOffline && html`<li class="rm-off">${tr('roadmap.offline')}</li>`}${items.map(itemHtml)}`;
}

function itemHtml({ title, desc, status }: RoadmapItem): Markup {
  const label = isOneOf(status, STATUSES) ? tr(`roadmap.st.${status}`) : status;
  return html`<li class="rm-item"><b>${dataText(title)}</b><span class="rm-chip rm-${status}">${label}</span>
    ${desc && html`<p>${dataText(desc)}</p>`}</li>`;
}

/**
 * Takes the first ten in the order given, so the caller decides which reports are left out.
 */
export function reportsHtml(reports: readonly OwnReport[]): Markup {
  return html`${reports.slice(0, MOST_REPORTS).map(reportHtml)}`;
}

function reportHtml({ at, text, status, statusText, gems }: OwnReport): Markup {
  // The player's own words skip dataText and are marked against browser translation; the status
  // text does pass through it.
  return html`<li><span><small>${fmtDayMonth(at)}</small> <span translate="no">${text}</span></span>
    <b class="rm-st rm-st-${status}">${dataText(statusText)}${gems && html` +${gems} <i class="gem" aria-hidden="true"></i>`}</b></li>`;
}
