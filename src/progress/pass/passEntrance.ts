/** The lobby's button of the season pass, with what waits there, and the day's reward as one of the lobby's popups. */
import type { AccountClient } from '@/account/AccountClient';
import { progress as fetchProgress } from '@/account/api/progression';
import { brasiliaDay } from '@/base/brasilia';
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { serverNow } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { queueNotice } from '@/lobby/noticeQueue';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { medalsInLobby } from '../achievements/achievementToast';
import { countPassClaims } from './passClaims';
import type { ProgressState } from './passRecords';

registerTexts({
  'passe.menuNote': 'Missões e recompensas',
  'passe.menuLevel': 'Nível {tier} · {missions}',
  'passe.menuDone': 'missões de hoje feitas',
  'passe.menuLeft': { one: '{n} missão hoje', other: '{n} missões hoje' },
});

const NOTICE = { id: 'daily', prio: 60 } as const;
const MOST_COUNTED = 9;

/** Whose progress the account holds. */
let owner = '';
/** For which the progress was last asked: once is enough, as a wrong clock may take the server's day for another. */
let dayAsked = '';

export function bindPass(game: Game): void {
  game.account.onProgress = (progress, medals) => {
    game.screens.pass.ui.refresh();
    game.screens.daily.inst?.follow(progress);
    paintPassEntry(progress);
    offerDaily(game, progress);
    void medalsInLobby(game, medals);
  };
  onLangChange(() => {
    paintPassEntry(game.account.progressState);
    // The server words the missions, and may have answered before the translation was here.
    if (game.account.progressState) void fetchProgress(game.account);
  });
  paintPassEntry(null);
}

/** After every change of the account: one player's progress is not the next one's. */
export function followPass({ account, screens, hud }: Game): void {
  const { playerKey } = account;
  const isOther = playerKey !== owner;
  owner = playerKey;
  if (isOther) {
    account.progressState = null;
    paintPassEntry(null);
  }
  // A guest is told of it only on its screen.
  const isWanted = account.user || hud.current === 'pass';
  if (isWanted && (!account.progressState || isDayOver(account))) {
    void askForDay(account);
  } else if (isOther) screens.pass.ui.refresh();
}

/** Without an answer, the next look at the clock asks again. */
async function askForDay(account: AccountClient): Promise<void> {
  const today = brasiliaDay(serverNow());
  dayAsked = today;
  if (!(await fetchProgress(account)) && dayAsked === today) dayAsked = '';
}

/** A page may stay open overnight: then its missions and its daily reward are yesterday's. */
export function isDayOver({ progressState }: AccountClient): boolean {
  const today = brasiliaDay(serverNow());
  return progressState !== null && progressState.day !== today && dayAsked !== today;
}

function paintPassEntry(progress: ProgressState | null): void {
  const count = countPassClaims(progress);
  const dot = elById('menu-pass-dot');
  setText(dot, count > MOST_COUNTED ? `${MOST_COUNTED}+` : String(count));
  setShown(dot, count > 0);
  setText(elById('menu-pass-note'), progress?.pass.active ? levelNote(progress) : tr('passe.menuNote'));
}

function levelNote({ pass, missions }: ProgressState): string {
  const left = missions.filter(({ claimed }) => !claimed).length;
  const today = left === 0 ? tr('passe.menuDone') : tr('passe.menuLeft', { n: left });
  return tr('passe.menuLevel', { tier: Math.max(1, pass.tier), missions: today });
}

/** The record often comes before the lobby is free, so the queue asks again until it is. */
function offerDaily(game: Game, { daily }: ProgressState): void {
  const { account, screens, hud, onb } = game;
  const canShow = () =>
    account.progressState?.daily.can === true && isMenuFree(game) && hud.current === 'menu' && onb.popupsAllowed;
  const show = async () => {
    await screens.daily.warm();
    if (canShow()) screens.daily.inst?.maybeShow(account.progressState);
    else queueNotice(notice);
  };
  const notice = { ...NOTICE, canShow, show: () => void show() };
  if (daily.can && account.loggedIn) queueNotice(notice);
}
