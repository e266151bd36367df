/** The list of every way to earn gold or gems, with today's numbers, and the ways there. */
import { type EarnGuide, type EarnWay, earnGuide } from '@/account/api/money/economy';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClickIn } from '@/base/dom/elements';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { MINUTE_MS } from '@/base/durations';
import { OneAtATime } from '@/base/loading/OneAtATime';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { inAppShell, isStoreBuild } from '@/shell/appShell';
import { skeletonHtml } from '@/shell/menu/skeletons';
import { onLangChange, registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { COIN_ICON_HTML, type Currency, GEM_ICON_HTML } from '../currency';
import { howGemsText, howGoldText } from '../earnHelp';
import { containersOn, luckHidden } from '../luckGate';
import { openMarket } from '../market/marketEntrance';
import { openSpin } from '../spin/spinEntry';
import markup from './earn.lazy.html?raw';
import './earn.lazy.css';

registerTexts({
  'loja.earn.titleGold': 'Como ganhar ouro',
  'loja.earn.titleGems': 'Como ganhar diamantes',
  'loja.earn.leadGold': 'Tudo que paga ouro no Corvena, com os números de hoje. Ouro só se ganha jogando.',
  'loja.earn.leadGems': 'Diamante também sai de graça, jogando e ajudando o jogo. Os números são os de hoje.',
  'loja.earn.offline': 'Sem conexão agora, então os números ficaram de fora.',
  'loja.earn.retry': 'Tentar de novo',
  'loja.earn.rule': 'Ouro e diamante não se trocam entre si.',
  'loja.earn.missions': 'Ver as missões',
  'loja.earn.pass': 'Abrir o Passe',
  'loja.earn.spin': 'Ir para o Giro',
  'loja.earn.merit': 'Ver os Prêmios de Mérito',
  'loja.earn.market': 'Abrir o Mercado',
  'loja.earn.feedback': 'Mandar agora',
});

/** The server's own words, which an app of a store may not say, and what stands there instead. */
registerTexts({
  'loja.earn.spinRef': ', convites e presentes',
  'loja.earn.spinNoRef': ' e presentes',
  'loja.earn.meritRef': ', Desafio do dia e convites',
  'loja.earn.meritNoRef': ' e Desafio do dia',
});

/** The buttons, by the ways that the server names. Some lead where one comes from the lobby alone. */
const ACTIONS: Readonly<Record<string, { label: TextKey; inMenu?: true; run(game: Game): unknown }>> = {
  missions: { label: 'loja.earn.missions', inMenu: true, run: ({ screens }) => screens.pass.ui.open() },
  pass: { label: 'loja.earn.pass', inMenu: true, run: ({ screens }) => screens.pass.ui.open() },
  spin: { label: 'loja.earn.spin', inMenu: true, run: openSpin },
  merit: { label: 'loja.earn.merit', inMenu: true, run: openSpin },
  market: { label: 'loja.earn.market', run: (game) => openMarket(game) },
  feedback: { label: 'loja.earn.feedback', run: ({ screens }) => screens.roadmap.ui.openForm() },
};
const SKELETON_ROWS = 4;
/**
 * Looked at only when the dialog opens; a list that stays open is not fetched again by itself.
 */
const EARN_GUIDE_TTL = 5 * MINUTE_MS;

/**
 * `render` draws the list from `tab`, `guide` and `failed`, and the other methods change these and
 * then call it. A guide holds the ways for both currencies, so changing the tab needs no request.
 */
export class EarnUi {
  /**
   * Mounted as a field, which is set before the constructor's body runs: the lookups by id there
   * need the markup in the page.
   */
  private readonly root = mountMarkup(markup);
  private tab: Currency = 'gold';
  /**
   * Null before the first answer and after a change of language. An outdated guide is kept and
   * shown while a newer one is on its way.
   */
  private guide: EarnGuide | null = null;
  /** When it came. */
  private at = 0;
  private readonly loading = new OneAtATime();
  /** There is no guide, and none could be fetched. */
  private failed = false;

  constructor(private readonly game: Game) {
    // Listens on the root, so it also serves the buttons that `render` puts into the list later.
    onClickIn(this.root, '[data-earn]', (button) => this.press(button.dataset.earn ?? ''));
    // With two tabs, either arrow leads to the other one. The focus follows after `show`, which
    // has made that tab the one with `tabIndex` 0.
    elById('earn-tabs').addEventListener('keydown', (event) => {
      if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
      event.preventDefault();
      this.show(this.tab === 'gold' ? 'gems' : 'gold');
      elById(`earn-tab-${this.tab}`).focus();
    });
    // The server's texts come in the language that was asked for.
    onLangChange(() => {
      // Nothing is fetched or drawn here; the missing guide makes the next `open` load one.
      this.guide = null;
    });
  }

  open(tab: Currency = 'gold'): void {
    if (!isBetweenRuns(this.game.state)) return;
    const close = () => this.close();
    openDialog(this.root, { focus: elById(`earn-tab-${tab}`), onEscape: close, onBackdrop: close });
    // Draws at once what there is, before any request: the guide at hand or the skeleton. Reopened
    // after 4 minutes, that is all; after 6 minutes the old list stands until the new one replaces
    // it.
    this.show(tab);
    if (!this.guide || Date.now() - this.at > EARN_GUIDE_TTL) void this.load();
  }

  close(): void {
    closeDialog(this.root);
  }

  private press(press: string): void {
    if (press === 'close') this.close();
    else if (press === 'gold' || press === 'gems') this.show(press);
    else if (press === 'retry') void this.load();
    else {
      // What is left here must be a key of `ACTIONS`, which holds because `wayHtml` gives a button
      // only to ids found there. The dialog closes before the action leads elsewhere.
      this.close();
      void ACTIONS[press].run(this.game);
    }
  }

  private async load(): Promise<void> {
    const guide = await this.loading.run(() => {
      // Without this reset, a retry would go on showing the offline text instead of the skeleton.
      this.failed = false;
      this.render();
      return earnGuide(this.game.account);
    });
    // Undefined is kept apart from null: it leaves everything as it stands, while null counts as a
    // failed request.
    if (guide === undefined) return;
    if (guide) {
      this.guide = guide;
      // Set on success alone, so a failure does not make an old guide count as fresh. If there is
      // a guide, a failure stays unseen and the old list remains.
      this.at = Date.now();
    } else this.failed = !this.guide;
    this.render();
  }

  private show(tab: Currency): void {
    this.tab = tab;
    for (const each of ['gold', 'gems'] as const) {
      const button = elById(`earn-tab-${each}`);
      button.ariaSelected = String(each === tab);
      // Only the chosen tab can be reached with the Tab key; the arrows lead to the other.
      button.tabIndex = each === tab ? 0 : -1;
    }
    elById('earn-panel').setAttribute('aria-labelledby', `earn-tab-${tab}`);
    setText(elById('earn-title'), tr(tab === 'gold' ? 'loja.earn.titleGold' : 'loja.earn.titleGems'));
    setText(elById('earn-lead'), tr(tab === 'gold' ? 'loja.earn.leadGold' : 'loja.earn.leadGems'));
    this.render();
    elById('earn-panel').scrollTop = 0;
  }

  private render(): void {
    const { guide, tab, failed, game } = this;
    // The server's own rule gives way to the general sentence where luck is hidden, or when the
    // server sent none.
    const rule = (!luckHidden() && guide?.rule) || tr('loja.earn.rule');
    setText(elById('earn-rule'), rule);
    // A guide without any offered way still gives markup, though empty, and not null. So the
    // skeleton and the offline text below appear only when there is no guide.
    const rows = guide
      ? html`${guide[tab].filter(isOffered).map((way) => wayHtml(way, tab, game.state === 'menu'))}`
      : null;
    redraw(elById('earn-list'), rows ?? (failed ? offlineHtml(tab) : skeletonHtml(SKELETON_ROWS, 'row', 'li')));
  }
}

/** Apps have their own notices, and stores bar rewards for invitations. */
function isOffered({ id }: EarnWay): boolean {
  if (id === 'push') return !inAppShell();
  if (id === 'ref') return !isStoreBuild();
  if (id === 'containers') return containersOn();
  // An id that is not known here passes, so a way that the server adds is listed, just without a
  // button.
  return id !== 'spin' || !luckHidden();
}

function wayText({ id, text }: EarnWay): string {
  // Only these two ids have the pair of texts whose keys are built below; any other way keeps the
  // server's words, as does every way outside a store's build.
  if (!isStoreBuild() || (id !== 'spin' && id !== 'merit')) return text;
  // The first text must match the server's words to the letter, in the same language, or `replace`
  // changes nothing. For the spin, ', convites e presentes' becomes ' e presentes'.
  return text.replace(tr(`loja.earn.${id}Ref`), tr(`loja.earn.${id}NoRef`));
}

function wayHtml(way: EarnWay, tab: Currency, isInMenu: boolean): Markup {
  const { id, title, tag } = way;
  const icon = tab === 'gold' ? COIN_ICON_HTML : GEM_ICON_HTML;
  // `hasOwn` keeps an id such as 'constructor' from finding something inherited. Away from the
  // menu, the ways marked `inMenu` lose their button but stay listed, while the market and the
  // feedback keep theirs.
  const action = Object.hasOwn(ACTIONS, id) && (isInMenu || !ACTIONS[id].inMenu) && ACTIONS[id];
  return html`<li class="earn-way">
    <h3>${title}</h3>${tag && html`<b class="amt">${icon}${tag}</b>`}
    <p>${wayText(way)}</p>
    ${action && html`<button type="button" class="btn" data-earn="${id}">${tr(action.label)}</button>`}
  </li>`;
}

/**
 * Takes the place of the list with a general text for the chosen currency. Its button goes through
 * `press` like the others and starts `load` again.
 */
function offlineHtml(tab: Currency): Markup {
  return html`<li class="earn-way"><p>${tab === 'gold' ? howGoldText() : howGemsText()}</p>
    <p>${tr('loja.earn.offline')}</p><button type="button" class="btn" data-earn="retry">${tr('loja.earn.retry')}</button></li>`;
}
