/** The lobby's line about a newer app or a newer bundle. A newer app brings its bundle along, so it comes first. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { isIdle } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { applyOtaNow, onOtaReady } from '@/shell/update/overTheAir';
import { APP_UPDATE_LINK, checkStoreVersion } from '@/shell/update/storeLinks';

registerTexts({
  'race.upd.appMandatory': 'Atualize o app para jogar online',
  'race.upd.appBtn': 'Atualizar o app',
  'race.upd.appNew': 'Nova versão do app · Atualizar',
  'race.upd.btn': 'Atualizar',
  'race.upd.bar': 'Atualização do jogo pronta · Toque para atualizar',
  'race.upd.ready': '<strong>Atualização pronta</strong> · volte ao menu para atualizar',
});

const WORDINGS = {
  mandatory: { text: 'race.upd.appMandatory', short: 'race.upd.appBtn' },
  app: { text: 'race.upd.appNew', short: 'race.upd.btn' },
  bundle: { text: 'race.upd.bar', short: 'race.upd.btn' },
} as const;

type Update = keyof typeof WORDINGS;

/**
 * The store check, the bundle's arrival and a change of language all go through `offer`, so
 * `offered` matches what the bar shows and the click handler can rely on it.
 */
export function bindUpdateBar(game: Game): void {
  const bar = elById<HTMLAnchorElement>('app-update');
  let offered: Update | null = null;
  const offer = (update: Update | null): void => {
    offered = update;
    paint(bar, update);
  };

  void checkStoreVersion((mandatory) => {
    // Without an address the bar would lead nowhere, so a newer app goes unmentioned and a bundle
    // can still take the line.
    if (!APP_UPDATE_LINK) return;
    bar.href = APP_UPDATE_LINK;
    offer(mandatory ? 'mandatory' : 'app');
  });
  // A bundle fills only an empty line. If 'app' is already offered it stays, whereas the store's
  // answer above replaces 'bundle' whenever it comes.
  onOtaReady(() => offer(offered ?? 'bundle'));
  onLangChange(() => offer(offered));
  bar.addEventListener('click', (event) => {
    // For an app update the click is left to the link itself; only a bundle is applied from here.
    if (offered !== 'bundle') return;
    event.preventDefault();
    // During a run the offer stays in place, so the same click works once the game is idle.
    if (!isIdle(game)) return showToast(game.hud, trHtml('race.upd.ready'));
    // Should the shell refuse, the next check brings the line back.
    offer(null);
    void applyOtaNow();
  });
}

/**
 * Null only hides the bar; its old words remain until the next update is painted.
 */
function paint(bar: HTMLElement, update: Update | null): void {
  setShown(bar, update !== null);
  if (!update) return;
  const text = tr(WORDINGS[update].text);
  setText(elById('app-update-text'), text);
  setText(elById('au-short'), tr(WORDINGS[update].short));
  bar.title = text;
  bar.setAttribute('aria-label', text);
}
