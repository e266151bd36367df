// How a player appears in the chat, and the table of what they chose for it.
import { ownedTags } from '@/account/tags/nameLine';
import { isKnownTag } from '@/account/tags/tagStyles';
import type { ChatMessage, ChatSelf } from '@/social/chat/chatRecords';
import { type Account, accountById, staffRole } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { podiumPlaces } from '../../ranking/scores';
import { nameFields, nameLines } from '../nameLines';
import { silencedUntil } from '../staff/silences';
import { type Channel, isInfluencer, lockedFor } from './channels';

/**
 * What a player chose for the chat, one row an account. Whoever has none gets the defaults of
 * chatChoicesOf.
 */
interface ChatChoices {
  /** Null until the player has chosen: then the first tag of the name line is shown. */
  tag: string | null;
  /**
   * Whether the clan is shown beside the name.
   */
  clanTag: boolean;
}

/**
 * The part of a message that tells who wrote it, under the same short keys, so that it can be
 * spread into one.
 */
export type Author = Pick<ChatMessage, 'n' | 'g' | 'gt' | 'r' | 'tg' | 'cl' | 'pd' | 'cc' | 'inf'>;

export function chatChoicesOf({ store }: BackEnd, accountId: number): ChatChoices {
  const row = store.get<ChatChoices>`SELECT tag, clan_tag FROM chat_choices WHERE account_id = ${accountId}`;
  // Without a row the clan is shown and the tag is left to the name line.
  return row ?? { tag: null, clanTag: true };
}

/**
 * Lays the changes over the present choices, so a field left out keeps its value: { clanTag: false
 * } from a player without a row stores a null tag. A key that is present but undefined would
 * overwrite.
 */
export function saveChatChoices(backEnd: BackEnd, accountId: number, changes: Partial<ChatChoices>): void {
  const { tag, clanTag } = { ...chatChoicesOf(backEnd, accountId), ...changes };
  // The values go in by position, so their order has to be that of the table's columns.
  backEnd.store.run`INSERT OR REPLACE INTO chat_choices VALUES (${accountId}, ${tag}, ${clanTag})`;
}

/** The tags that the player may show in the chat. */
export function chatTags(backEnd: BackEnd, account: Account): string[] {
  return ownedTags(nameFields(backEnd, account));
}

/**
 * Gives one entry an account, however often its id comes up. The name lines are fetched together,
 * the account and its choices one by one.
 */
export function authorsOf(backEnd: BackEnd, accountIds: Iterable<number>): Map<number, Author> {
  const ids = [...new Set(accountIds)];
  const lines = nameLines(backEnd, ids, podiumPlaces(backEnd));
  return new Map(
    ids.map((id) => {
      const account = accountById(backEnd, id);
      // An account without a name line still gets an author, with its name and few of the extras.
      const { gold, gt, clan, cc, pod, tags = [] } = lines.get(id) ?? {};
      const { tag, clanTag } = chatChoicesOf(backEnd, id);
      // A tag that was lost meanwhile is not shown.
      const shown = tag === null ? tags[0] : chatTags(backEnd, account).find((owned) => owned === tag);
      // Zero, false and empty text become undefined, which JSON leaves out of the frame.
      const author: Author = {
        n: account.name,
        g: gold || undefined,
        gt: gt || undefined,
        r: staffRole(account) && isKnownTag(account.role) ? account.role : undefined,
        tg: shown,
        cl: clanTag ? clan : undefined,
        pd: pod || undefined,
        cc: cc || undefined,
        inf: isInfluencer(backEnd, account) || undefined,
      };
      return [id, author];
    }),
  );
}

/** The player's own standing in a channel. */
export function selfIn(backEnd: BackEnd, channel: Channel, account: Account, quietUntil: number): ChatSelf {
  // The cast holds because authorsOf has an entry for each id it is asked about.
  const { n, g, gt, r, tg, cl, cc } = authorsOf(backEnd, [account.id]).get(account.id) as Author;
  const why = lockedFor(backEnd, channel, account);
  // The later end counts: silenced until 5000 and quiet until 8000 gives 8000. Zero from both
  // means no mute.
  const mute = Math.max(silencedUntil(backEnd, account.id, 'chat'), quietUntil);
  // In clans and conversations md stays unset, even for staff.
  const isPublic = channel.kind === 'global' || channel.kind === 'influ';
  return {
    n,
    g,
    gt,
    r,
    tg,
    cl,
    cc,
    post: why === null,
    ...(why && { why: why.text, i18n: { why: why.key } }),
    mute: mute || undefined,
    md: (isPublic && staffRole(account) !== null) || undefined,
  };
}
