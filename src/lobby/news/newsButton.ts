/** The lobby's way to the release notes, with a dot for as long as the newest have not been opened. */
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { LazyUi } from '@/base/loading/lazyUi';
import { GAME_VERSION } from '@/shell/buildSettings';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import type { NewsDialog } from './NewsDialog';
import { loadReleaseNotes, markSeen, pickReleaseNotes, type ReleaseNotes, seenVersion } from './releaseNotes';

registerTexts({ 'lobby.news': 'Novidades', 'lobby.newsAria': 'Novidades da versão {v}' });

export function openNews(): void {
  elById('btn-news').click();
}

export function installNewsButton(dialog: LazyUi<NewsDialog>): void {
  /** Undefined while they are on their way. */
  let copies: ReleaseNotes[] | undefined;
  const notes = () => copies && pickReleaseNotes(copies);

  function refresh(): void {
    const current = notes();
    const newest = current?.versoes.at(0);
    if (dialog.inst?.isOpen) {
      dialog.inst.render(current);
      if (newest) markSeen(newest);
    }
    setShown(elById('news-dot'), newest !== undefined && newest.versao !== seenVersion());
  }

  async function load(): Promise<void> {
    copies = await loadReleaseNotes();
    refresh();
  }

  onClick('btn-news', async () => {
    // The dialog says to try again in a while, so a second look asks again.
    if (copies?.length === 0) void load();
    const news = await dialog.fetch();
    if (isUnhidden(elById('menu'))) news?.open();
    refresh();
  });
  writeLabels();
  onLangChange(writeLabels);
  onLaunchFlags(refresh);
  void load();
}

function writeLabels(): void {
  const button = elById('btn-news');
  button.title = tr('lobby.news');
  button.setAttribute('aria-label', tr('lobby.newsAria', { v: GAME_VERSION }));
  setText(elById('news-version'), `v${GAME_VERSION}`);
}
