/** How much is new, on the menu's button and on the panel's tabs. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { CommunityUi } from '../CommunityUi';

const MOST_SHOWN = 9;

export const countText = (count: number): string => (count > MOST_SHOWN ? `${MOST_SHOWN}+` : String(count));

export interface CommunityNews {
  /** What waits for the player in their clan's tab: lines, and answers that somebody wants. */
  clanLines: number;
  clanAsks: number;
  dm: number;
  global: boolean;
  influ: boolean;
}

export function newsOf({ player }: CommunityUi): CommunityNews {
  const { channels, mine, settings, dms } = player;
  const unreadIn = (ch: string) => channels.get(ch)?.unread ?? 0;
  const invites = mine ? mine.invites.length : (settings?.invites ?? 0);
  return {
    clanLines: unreadIn(player.clanCh),
    clanAsks: invites + (mine?.clan?.requests?.length ?? 0),
    dm: dms.unread,
    global: unreadIn('global') > 0,
    influ: unreadIn('influ') > 0,
  };
}

/** Called at every tick, so it writes to the page only on a change. */
export function paintBadge(ui: CommunityUi): void {
  const news = newsOf(ui);
  const total = news.clanLines + news.clanAsks + news.dm + ui.player.dms.mentions;
  const badge = elById('cm-badge');
  setText(badge, countText(total));
  setShown(badge, total > 0);
  setShown(elById('cm-dot'), total === 0 && news.global);
  elById('btn-community').classList.toggle('has-new', total > 0 || news.global);
  ui.panel?.drawCounts(news);
}
