/** The release notes, under a line that says which version this is and whether a newer one is out. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { perfPanelToggle } from '@/render/perf/perfPanel';
import { isStoreBuild, storeName } from '@/shell/appShell';
import { GAME_VERSION } from '@/shell/buildSettings';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { scrollFade } from '../layout/scrollFade';
import markup from './news.lazy.html?raw';
import { compareVersions, localiseRelease, type Release, type ReleaseNotes, releaseName } from './releaseNotes';
import './news.lazy.css';
import './newsItems.lazy.css';

// The newsStore and newsWeb texts open with a space and a dot because versionHtml glues them
// straight onto the sentence about the running version.
registerTexts({
  'lobby.loading': 'Carregando…',
  'lobby.newsNow': 'Você está na <b>{canal} {v}</b>',
  'lobby.newsNowV': 'Você está na versão <b>{v}</b>',
  'lobby.newsStore': ' · a {v} já saiu, atualize pela {loja}',
  'lobby.newsWeb': ' · a {v} já saiu, abra o jogo de novo para atualizar',
  'lobby.newsOff': 'Sem conexão agora. Tente de novo daqui a pouco.',
  'lobby.perfOff': 'Painel de desempenho desligado',
});

const MOST_RELEASES = 12;
/** Taps on the version line that switch the performance panel, for phones without an address bar. */
const SECRET = { taps: 7, withinMs: 1500 } as const;
// The constant doubles as the values for the text, so {taps} follows SECRET and countTap can ask
// for the message without passing a number.
registerTexts({ 'lobby.perfOn': 'Painel de desempenho ligado (toque {taps} vezes de novo para desligar)' }, SECRET);

export class NewsDialog {
  /**
   * Has to stay the first field: initialisers run from top to bottom, and the two lookups below
   * need the mounted elements.
   */
  private readonly root = mountMarkup(markup);
  private readonly versionLine = elById('news-now');
  private readonly list = elById('news-list');
  /**
   * With -Infinity the first tap is infinitely late, so it starts a series at 1.
   */
  private readonly taps = { count: 0, lastAt: -Infinity };

  constructor() {
    onClick('news-no', () => closeDialog(this.root));
    onClick('news-now', () => void this.countTap());
    scrollFade(this.list);
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /**
   * Only reveals the dialog. The caller has to follow up with render, as openNews does through
   * refresh, which skips a dialog that is not open.
   */
  open(): void {
    const close = () => closeDialog(this.root);
    openDialog(this.root, { onEscape: close, onBackdrop: close });
  }

  /** Undefined while the notes are on their way, and null when they cannot be reached. */
  render(notes: ReleaseNotes | null | undefined): void {
    // Both null and undefined leave this undefined, so the excuse below is what tells the two
    // apart.
    const releases = notes?.versoes.slice(0, MOST_RELEASES).map((release) => releaseHtml(notes.canal, release));
    const excuse = notes === null ? tr('lobby.newsOff') : tr('lobby.loading');
    setHtml(this.versionLine, versionHtml(notes));
    setHtml(this.list, releases ? html`${releases}` : html`<p class="nothing">${excuse}</p>`);
  }

  /**
   * Each tap is measured against the one before it, not against the first. Taps at 0, 1400 and
   * 2800 ms count 1, 2, 3; one at 4300 ms comes exactly 1500 ms later, which is too late, and
   * starts again at 1.
   */
  private async countTap(): Promise<void> {
    const { taps } = this;
    const now = performance.now();
    taps.count = now - taps.lastAt < SECRET.withinMs ? taps.count + 1 : 1;
    taps.lastAt = now;
    if (taps.count < SECRET.taps) return;
    // Reset before the await, so that taps made while the panel is being switched begin a new
    // series.
    taps.count = 0;
    setText(this.versionLine, (await perfPanelToggle()) ? tr('lobby.perfOn') : tr('lobby.perfOff'));
  }
}

/**
 * Without any release the running version stands in for the newest, the comparison gives 0 and no
 * hint is added. Running 1.3.0 with 1.4.0 on top gives 1, so the hint follows.
 */
function versionHtml(notes: ReleaseNotes | null | undefined): Markup {
  const running = notes?.canal
    ? trHtml('lobby.newsNow', { canal: notes.canal, v: GAME_VERSION })
    : trHtml('lobby.newsNowV', { v: GAME_VERSION });
  const v = notes?.versoes.at(0)?.versao ?? GAME_VERSION;
  if (compareVersions(v, GAME_VERSION) <= 0) return running;
  return html`${running}${isStoreBuild() ? tr('lobby.newsStore', { v, loja: storeName() }) : tr('lobby.newsWeb', { v })}`;
}

function releaseHtml(canal: string, release: Release): Markup {
  const { titulo, itens } = localiseRelease(release);
  return html`<section class="news-rel" translate="no">
    <header><b class="kicker">${releaseName(canal, release.versao)}</b><small>${release.data}</small></header>
    <h3>${titulo}</h3>
    <ul class="news-items">${itens.map((item) => html`<li>${item}</li>`)}</ul>
  </section>`;
}
