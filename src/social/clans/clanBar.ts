/** The player's own clan in one line: over its chat, and at the head of the clans' page. */
import { html, type Markup } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { clanEmblemHtml } from './clanEmblems';
import type { ClanBadge, ClanRecord } from './clanRecords';

registerTexts({
  'soc.cm.clanbarSub': '{n}/{max} pilotos · {pts} pts na semana',
  'soc.cm.viewClan': 'Ver clã',
  'soc.cm.yourClanN': 'Seu clã · {n}/{max}',
});

/** "[NV] Noite Veloz" */
export const clanTitleHtml = ({ tag, name }: ClanBadge): Markup => html`<b translate="no">[${tag}] ${name}</b>`;

/** A row that leads to the clan's page. */
export function clanBarHtml(clan: ClanRecord): Markup {
  const { color, icon, n, max, week } = clan;
  return html`<button type="button" class="row cl-bar" data-cm="clan-profile">
    ${clanEmblemHtml(color, icon, 'sm')}
    <span>${clanTitleHtml(clan)}<small>${tr('soc.cm.clanbarSub', { n, max, pts: fmtInt(week) })}</small></span>
    <span class="cl-go">${tr('soc.cm.viewClan')}<svg class="ico"><use href="#i-right"/></svg></span>
  </button>`;
}

/** The row of the player's own clan, which leads to its chat. */
export function mineBarHtml(clan: ClanRecord): Markup {
  const { color, icon, n, max } = clan;
  return html`<button type="button" class="row cl-bar" data-cm="clan-chat">
    ${clanEmblemHtml(color, icon, 'sm')}
    <span>${clanTitleHtml(clan)}<small>${tr('soc.cm.yourClanN', { n, max })}</small></span>
    <span class="cl-go">Chat<svg class="ico"><use href="#i-right"/></svg></span>
  </button>`;
}
