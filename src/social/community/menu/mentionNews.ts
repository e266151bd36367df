/**
 * Tells a player who comes back to the menu that they were mentioned meanwhile: in a popup, or, when they want none or
 * another popup was first, in a toast.
 */
import type { ReplyOf } from '@/account/accountUser';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { readText, writeText } from '@/base/storage';
import { overlayOpen } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { claimNotice } from '@/lobby/noticeQueue';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { chatFetch } from '../../chat/chatFetch';
import type { CommunityUi } from '../CommunityUi';
import { paintBadge } from './menuBadges';

registerTexts({
  'soc.ex.mnToast': '<strong>{what}</strong> · abra a Comunidade',
  'soc.ex.mnOne': '{from} mencionou você',
  'soc.ex.mnNew': '{qtd} menções novas',
});

type MentionsReply = ReplyOf<'GET /api/mentions'>;
export type Mention = MentionsReply['list'][number];
export type StaffNotice = NonNullable<MentionsReply['all']>;

const NOTICE_ID = 'mention';
/** The player wants no popup; and the last notice of the staff that was shown. */
const KEYS = { never: 'corvena.mnNever', notice: 'corvena.mnAllSeen' } as const;
const WAIT_MS = { afterShown: 20_000, afterOther: 620_000 } as const;

export class MentionNews {
  /** Whether the player has been told, on this page, of mentions that they had missed. */
  checked = false;
  readonly request = new OneAtATime();
  /** No check before this time of the page. */
  nextAt = 0;
}

export async function checkMentions(ui: CommunityUi): Promise<void> {
  const { player, game } = ui;
  const { mentionNews: news } = player;
  if (!player.name || performance.now() < news.nextAt) return;
  const reply = await news.request.run(() => chatFetch(game.account, 'GET /api/mentions'));
  if (!reply?.ok || ui.player !== player) return;
  const unseen = reply.list.filter(({ seen }) => !seen);
  const notice = reply.all && reply.all.id !== readText(KEYS.notice) ? reply.all : null;
  if (unseen.length === 0 && !notice) return;
  // They have driven off meanwhile, and hear of it when they are back.
  if (!ui.isMenuShown) news.checked = false;
  else if (readText(KEYS.never)) {
    toastMentions(ui, unseen);
    markMentionsRead(ui, notice);
  } else if (overlayOpen() || !claimNotice(NOTICE_ID)) {
    toastMentions(ui, unseen);
    news.nextAt = performance.now() + WAIT_MS.afterOther;
  } else {
    news.nextAt = performance.now() + WAIT_MS.afterShown;
    const popup = await import('./MentionsPopup').catch(() => null);
    const onNever = () => writeText(KEYS.never, '1');
    if (await popup?.showMentions(ui, { unseen, notice, onNever })) markMentionsRead(ui, notice);
    else news.checked = false;
  }
}

function toastMentions({ game }: CommunityUi, unseen: readonly Mention[]): void {
  const newest = unseen.at(-1);
  if (!newest) return;
  const what =
    unseen.length === 1 ? tr('soc.ex.mnOne', { from: newest.from }) : tr('soc.ex.mnNew', { qtd: unseen.length });
  showToast(game.hud, trHtml('soc.ex.mnToast', { what }));
}

export function markMentionsRead(ui: CommunityUi, notice: StaffNotice | null = null): void {
  const { game, player } = ui;
  if (notice) writeText(KEYS.notice, notice.id);
  player.dms.mentions = 0;
  paintBadge(ui);
  void chatFetch(game.account, 'POST /api/mentions', { act: 'seen' });
}
