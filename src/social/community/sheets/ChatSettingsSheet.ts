/** How the player appears in the chat, whom they have blocked, and the rules for all. */
import { badgeChipsHtml } from '@/account/tags/playerName';
import { termsPageUrl } from '@/account/terms/termsPages';
import { html, type Markup } from '@/base/dom/html';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { autoTrOn, setAutoTr } from '../../chat/ChatTranslator';
import { chatFetch } from '../../chat/chatFetch';
import type { ChatSettings } from '../../chat/chatRecords';
import { CHAT_PACE } from '../../chat/chatRecords';
import { blockAct } from '../blocking';
import { askStandings } from '../channels/channelSet';
import { takeSettings } from '../communityState';
import type { CommunityPanel } from '../panel/CommunityPanel';
import type { PanelPart } from '../panel/panelPart';

registerTexts({
  'soc.cm.setTitle': 'Ajustes do chat',
  'soc.cm.setTag': 'Sua tag no chat <small>1 das que você tem</small>',
  'soc.cm.none': 'Nenhuma',
  'soc.cm.setNoTags':
    'Você ainda não tem tags. VIP, Passe, PRO, Apoiador e Influenciador aparecem aqui quando você ganhar.',
  'soc.cm.setClanTag': 'Mostrar <b>[{tag}]</b> do clã antes do nome',
  'trd.set': 'Traduzir chat automaticamente',
  'trd.setSub': 'Mensagens em outro idioma chegam traduzidas para o idioma do jogo.',
  'soc.cm.setBlocked': 'Bloqueados',
  'soc.cm.setNoBlocked': 'Ninguém bloqueado. Toque no nome de alguém no chat para bloquear.',
  'soc.cm.unblock': 'Desbloquear',
  'soc.cm.close': 'Fechar',
  'soc.cm.saveFail': 'Não deu para salvar.',
  'soc.cm.tagChanged': 'Tag do chat trocada.',
  'soc.cm.tagNone': 'Sem tag no chat.',
  'soc.cm.done': 'Pronto.',
});

registerTexts({
  'soc.cm.rulesTitle': 'Regras do chat',
  'soc.cm.rule1': 'Respeito sempre: nada de ofensa, preconceito, assédio ou conteúdo sexual.',
  'soc.cm.rule2': '<b>Nunca</b> passe nem peça telefone, endereço, escola, idade, foto, senha ou rede social.',
  'soc.cm.rule3': 'Links, apostas, golpes e "diamante grátis" são bloqueados.',
  'soc.cm.rule5': 'Viu algo errado? Toque no nome → Denunciar. A equipe lê a conversa em volta.',
  'soc.cm.rulesTerms': 'Termos e privacidade do chat',
});
registerTexts(
  { 'soc.cm.rule4': '1 mensagem a cada {seconds} s; repetir mensagem não passa. Quem insiste fica em silêncio.' },
  CHAT_PACE,
);

/**
 * Printed in this order in a numbered list, so a rule's place here is the number the player sees.
 */
const RULES = ['soc.cm.rule1', 'soc.cm.rule2', 'soc.cm.rule3', 'soc.cm.rule4', 'soc.cm.rule5'] as const;

/**
 * Opens the settings in the panel's one sheet, fetching them first if the player has none, and
 * sends each change at once; there is no save button. After an answer the sheet is drawn again
 * from the player's settings, which are the one source of what it shows.
 */
export class ChatSettingsSheet {
  /**
   * Keyed by the data-cm of the buttons. The chips and the unblock buttons carry their value in
   * data-tag and data-name; an empty data-tag means no tag.
   */
  readonly presses: PanelPart['presses'] = {
    settings: () => void this.open(),
    'set-tag': ({ dataset }) => void this.save({ tag: dataset.tag ?? '' }),
    unblock: ({ dataset }) => void blockAct(this.panel.ui, dataset.name ?? '', 'unblock'),
  };

  constructor(
    private readonly panel: CommunityPanel,
    /** Whether the chat is translated by itself. */
    private readonly onTranslation: () => void,
  ) {}

  /** The settings or the blocks have changed. */
  follow(): void {
    const { settings } = this.panel.ui.player;
    const sheet = document.getElementById('cm-set');
    // Closing the sheet removes its content, and another sheet replaces it, so a missing 'cm-set'
    // means these settings are not on show. Without this check a late answer would open them over
    // whatever the player does now.
    if (!sheet || !settings) return;
    // Read before openSheet, which puts a new scrolling parent in place of this one; the new
    // parent starts at the top and is looked up again below.
    const place = sheet.parentElement?.scrollTop ?? 0;
    this.panel.openSheet(settingsHtml(settings));
    document.getElementById('cm-set')?.parentElement?.scrollTo(0, place);
  }

  /**
   * The clan tag is a setting on the server and goes through save. Translation is switched on the
   * spot, and the callback lets the owner of the sheet react.
   */
  onChange({ id, checked }: HTMLInputElement): void {
    if (id === 'cm-set-clantag') void this.save({ clanTag: checked });
    else if (id === 'cm-set-tr') {
      setAutoTr(checked);
      this.onTranslation();
    }
  }

  private async open(): Promise<void> {
    const { panel } = this;
    const { ui } = panel;
    const { player, game } = ui;
    if (!player.name) {
      // Uses the panel's own login press, which closes the panel and opens the account. That press
      // ignores its argument, so the root merely satisfies the signature.
      panel.presses.login(panel.root);
      return;
    }
    if (!player.settings) {
      const reply = await chatFetch(game.account, 'GET /api/chat');
      // While the request ran, the player may have changed or the panel may have been closed; the
      // answer then belongs to nobody on screen.
      if (ui.player !== player || !ui.openNow) return;
      if (reply.ok) takeSettings(player, reply.chat);
      else panel.say(reply.error, 'bad');
    }
    // After a failed request there are still no settings, so the player gets only the line said
    // above and no empty sheet.
    if (player.settings) panel.openSheet(settingsHtml(player.settings));
  }

  /**
   * The patch holds just the field that changed, and the server's answer replaces the settings as
   * a whole.
   */
  private async save(patch: { tag?: string; clanTag?: boolean }): Promise<void> {
    const { panel } = this;
    const { ui } = panel;
    const { player, game } = ui;
    const reply = await chatFetch(game.account, 'POST /api/chat', { act: 'settings', ...patch });
    // Compared by identity: an answer for an earlier player must not be written or announced for
    // the present one.
    if (ui.player !== player) return;
    if (!reply.ok) {
      // The browser has already flipped the checkbox. Drawing again from the unchanged settings
      // puts it back to what really holds.
      this.follow();
      panel.say(reply.error || tr('soc.cm.saveFail'), 'bad');
      return;
    }
    takeSettings(player, reply.chat);
    // Each channel answers how the player looks in it now.
    askStandings(player);
    this.follow();
    // An empty tag is a choice, not an absence, hence the test for undefined: { tag: '' } says
    // that there is no tag now, while { clanTag: true } has no tag field and says only that it is
    // done.
    if (patch.tag === undefined) panel.say(tr('soc.cm.done'));
    else panel.say(tr(patch.tag ? 'soc.cm.tagChanged' : 'soc.cm.tagNone'));
  }
}

/**
 * The id 'cm-set' is how follow finds the sheet, and the ids of the checkboxes are what onChange
 * compares. The clan's box needs a clan, and the translation box needs its launch switch to be on.
 */
function settingsHtml({ tags, tag, clan, clanTag, blocks }: ChatSettings): Markup {
  return html`<div id="cm-set">
    <h3>${tr('soc.cm.setTitle')}</h3>
    <section><h4>${trHtml('soc.cm.setTag')}</h4>${tags.length > 0 ? tagsHtml(tags, tag) : html`<p>${tr('soc.cm.setNoTags')}</p>`}
      ${clan && checkHtml('cm-set-clantag', clanTag, trHtml('soc.cm.setClanTag', { tag: clan.tag }))}
      ${switchOn('chatTradutor') && checkHtml('cm-set-tr', autoTrOn(), html`${tr('trd.set')}<small>${tr('trd.setSub')}</small>`)}</section>
    <section><h4>${tr('soc.cm.setBlocked')} <small>${blocks.length}</small></h4>
      ${blocks.length > 0 ? html`<ul>${blocks.map(blockedHtml)}</ul>` : html`<p>${tr('soc.cm.setNoBlocked')}</p>`}</section>
    <section><h4>${tr('soc.cm.rulesTitle')}</h4>
      <ol>${RULES.map((rule) => html`<li>${trHtml(rule)}</li>`)}</ol>
      <a class="cv-sec" href="${termsPageUrl('#comunidade')}" target="_blank" rel="noopener">${tr('soc.cm.rulesTerms')}</a></section>
    <button type="button" class="btn" data-cm="sheet-close">${tr('soc.cm.close')}</button>
  </div>`;
}

/**
 * The chip for no tag has the empty id, so it is the pressed one when shown is empty. Pressing a
 * chip sends its id through 'set-tag'.
 */
function tagsHtml(tags: readonly string[], shown: string): Markup {
  const pick = (id: string, face: Markup | string) =>
    html`<button type="button" class="chip" data-cm="set-tag" data-tag="${id}" aria-pressed="${String(id === shown)}">${face}</button>`;
  return html`<div class="cm-picks">${pick('', tr('soc.cm.none'))}${tags.map((id) => pick(id, badgeChipsHtml([id])))}</div>`;
}

const checkHtml = (id: string, isOn: boolean, text: Markup): Markup =>
  html`<label class="check"><input type="checkbox" id="${id}" ${isOn && 'checked'}><span>${text}</span></label>`;

/**
 * The name in data-name is what blockAct receives, so it must stay the plain name without
 * decoration.
 */
const blockedHtml = (name: string): Markup =>
  html`<li class="row"><span translate="no">${name}</span><button type="button" class="btn" data-cm="unblock" data-name="${name}">${tr('soc.cm.unblock')}</button></li>`;
