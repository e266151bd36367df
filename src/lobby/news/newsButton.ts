/** The lobby's way to the release notes, with a dot for as long as the newest have not been opened. */
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { GAME_VERSION } from '@/shell/buildSettings';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { loadReleaseNotes, markSeen, pickReleaseNotes, type ReleaseNotes, seenVersion } from './releaseNotes';

registerTexts({ 'lobby.news': 'Novidades', 'lobby.newsAria': 'Novidades da versão {v}' });

/** Undefined while they are on their way. */
let copies: ReleaseNotes[] | undefined;

export function installNewsButton(game: Game): void {
  writeLabels();
  onLangChange(writeLabels);
  onLaunchFlags(() => refresh(game));
  void load(game);
}

/** From the lobby. */
export async function openNews(game: Game): Promise<void> {
  // The dialog says to try again in a while, so a second look asks again.
  if (copies?.length === 0) void load(game);
  const news = await game.screens.news.fetch();
  if (isUnhidden(elById('menu'))) news?.open();
  refresh(game);
}

async function load(game: Game): Promise<void> {
  copies = await loadReleaseNotes();
  refresh(game);
}

function refresh({ screens: { news } }: Game): void {
  const notes = copies && pickReleaseNotes(copies);
  const newest = notes?.versoes.at(0);
  if (news.inst?.isOpen) {
    news.inst.render(notes);
    if (newest) markSeen(newest);
  }
  setShown(elById('news-dot'), newest !== undefined && newest.versao !== seenVersion());
}

function writeLabels(): void {
  const button = elById('btn-news');
  button.title = tr('lobby.news');
  button.setAttribute('aria-label', tr('lobby.newsAria', { v: GAME_VERSION }));
  setText(elById('news-version'), `v${GAME_VERSION}`);
}
